#pragma once

#include <cstdint>
#include <optional>
#include <span>
#include <string>
#include <vector>

// The state document: the player's whole state as one JSON text, uploaded after most actions and brought back
// at the next sign-in. One table of its sections drives both ways.
namespace state {

enum class Shape {
    Rows,    // an array for each row
    Row,     // the first row's array; absent without one
    Flat,    // the values of all rows, one after the other
    Number,  // the one value of the last row
};
enum class Write { Insert, Update, UpdateAll };  // Update finds its rows by the first column
enum class Legacy { No, Optional, Required };    // whether the older form of the document has it

struct Column {
    enum Type { Integer, Time, Real, Text, Digits, Passives } type = Integer;
    std::string name;
    std::string legacyName;  // in the older form, whose rows are objects
    int none = 0;            // stands for a value that isn't there
};

struct Section {
    const char* name;
    int exportNumber, restoreNumber;  // in failure reports; the first also tells who knows it (see below)
    Shape shape;
    const char* table;
    const char* columnText;  // as read below: NAME, NAME=5 (stands for a missing value), NAME:text,
                             // NAME:time (seconds, which outgrow 32 bits), NAME:real, NAME:digits (a number
                             // that travels as a text)
    Write how = Write::Insert;
    bool required = false;  // a document without it is refused
    Legacy legacy = Legacy::No;
    int none = 0;  // of a number without a row

    // Made of the above.
    std::vector<Column> columns;
    std::string select, count, write, exportTag, restoreTag;
};

const std::vector<Section>& sections();  // in the document's order
const Section& movementLog();
const Section& levelLog();
const Section& diamondLog();  // only files of early releases have its table

// Sections from this one on are unknown before the sky update.
bool isSpiritSection(const Section& section);
// Those without a number are taken only by a server that knows keys.
bool isForKeys(const Section& section);

}  // namespace state

// One upload of the whole state with its logs, from its building to the server's answer.
class StateUpload {
public:
    static std::optional<StateUpload> build();  // nothing: then there is nothing that may be sent

    std::string data, diamondLog, movementLog, levelLog;  // the request's "DATA", "LOGS", "LOGS2", "LOGS3"
    int64_t saveCount = 0;                                // its "saveCnt"

    // The server has taken it: counts it, and lets go of the log rows that were in it and of no others, and
    // of the records of what is credited in it.
    [[nodiscard]] bool accepted() const;

private:
    int64_t lastMovement = 0, lastLevel = 0;
    std::string sum;                    // by which this device knows the state again; see TB_SENT_STATES
    std::vector<std::string> credited;  // the receipts in it for what this device has on record
};
