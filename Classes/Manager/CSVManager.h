#pragma once

#include "Classes/Manager/Util.h"

#include <map>
#include <string>
#include <string_view>
#include <vector>

// A value to put into a text of the table.
class TextValue {
public:
    template<class T>
    requires std::is_integral_v<T> TextValue(T value) :
        number(static_cast<double>(value)),
        text(std::to_string(value)) {}
    TextValue(double value) : number(value), text(std::to_string(value)) {}
    TextValue(std::string_view value) : text(value), isNumber(false) {}
    TextValue(const std::string& value) : text(value), isNumber(false) {}
    TextValue(const char* value) : text(value), isNumber(false) {}

    double number = 0;
    std::string text;
    bool isNumber = true;
};

// Fills the places of a text ("%d of %s") one after the other. Texts of tables and servers are never printf
// formats: a place without a value stays empty, and a value that doesn't fit its place is shown as it is.
std::string fillText(std::string_view text, const std::vector<TextValue>& values);

// A file of comma-separated values.
class KCSVParse {
public:
    explicit KCSVParse(std::string separators = ",") : separators(std::move(separators)) {}
    bool openFile(const std::string& name);  // below "Strings/"
    void read(std::string_view content);
    const std::string& getData(size_t row, size_t column) const;   // empty where there is none
    int findColsData(size_t column, std::string_view text) const;  // the first row that has it there, or -1
    size_t rowCount() const { return rows.size(); }

    std::vector<std::string> split(std::string_view line) const;
    static std::vector<std::string> StringSplit(std::string_view text, char separator);  // no empty pieces

private:
    std::string separators;
    std::vector<std::vector<std::string>> rows;
};

// Every text that the player sees, by its key, in the device's language.
class CSVManager {
public:
    static CSVManager* getInstance();

    std::string getString(std::string_view key) const;  // empty for an unknown key
    template<class... A> std::string getStringWithParams(std::string_view key, const A&... values) const {
        return fillText(getString(key), {TextValue(values)...});
    }

    // Colour marks ("<red>") reach the labels as entities.
    static std::string replaceToLtGt(std::string_view text);

private:
    CSVManager();
    void add(std::string_view table);  // the texts that aren't there yet

    std::map<std::string, std::string, std::less<>> texts;
};

// The text of a key, with its places filled: text("priceQuestion", price). A sum reads as "10,000".
template<class... A> std::string text(std::string_view key, const A&... values) {
    constexpr auto readable = [](const auto& value) -> TextValue {
        if constexpr (std::is_integral_v<std::decay_t<decltype(value)>>)
            if (value >= 1000) return Util::withCommas(value);
        return value;
    };
    if constexpr (sizeof...(A) == 0) return CSVManager::getInstance()->getString(key);
    else return CSVManager::getInstance()->getStringWithParams(key, readable(values)...);
}

// A second table, one XML file for each language, for the diamond shop of the Taiwan edition.
class StringManager {
public:
    static StringManager* getInstance();

    std::string getString(std::string_view key) const;
    template<class... A> std::string getStringWithParams(std::string_view key, const A&... values) const {
        return fillText(getString(key), {TextValue(values)...});
    }
    static std::string getXMLFilePath();

private:
    StringManager();
    std::map<std::string, std::string, std::less<>> texts;
};
