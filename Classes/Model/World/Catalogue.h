#pragma once

#include "Classes/Manager/Database.h"
#include "Classes/Manager/Reply.h"

#include <initializer_list>
#include <utility>

// A table that the master data fills. Its columns are the members of the server's rows:
//
//     static const CatalogueTable cards("TB_CARD", {{"CARD_NO"}, {"PHOTO_URL", CatalogueTable::Text}});
//     bool Card::updateCardDataSet(const Reply& rows) { return cards.store("Card::updateCardDataSet", rows);
//     }
class CatalogueTable {
public:
    enum Kind { Number, Real, Text };
    struct Column {
        const char* name;
        Kind kind = Number;
        const char* member = nullptr;  // of the server's rows, where it is named otherwise
    };
    // The first column is the row's key.
    CatalogueTable(const char* name, std::initializer_list<Column> columns);

    // Writes all rows, or none when one fails. A row takes the place of the one with the same key; those that
    // the list doesn't name stay. What is no row is passed over. Tells "catalogue_changed".
    [[nodiscard]] bool store(const db::Op& op, const Reply& rows) const;

    db::Sql select() const { return db::Sql::built(selection); }  // all rows, the columns in their order

private:
    std::vector<Column> columns;
    std::string insert, selection;
};

// Counts the changes of the master data ("catalogue_changed").
int64_t catalogueEdition();

// What was read from the database and stays true as long as its stamp: catalogueEdition for the master data,
// db::state for the player's rows.
//
//     static Kept<std::map<int, Ref<Item>>, catalogueEdition> items([](auto& all) { return db::each(...); });
//     ... items->find(no) ...
template<class T, int64_t (*stamp)()> class Kept {
public:
    using Read = bool (*)(T& into);  // false: it failed, and is tried again next time
    explicit Kept(Read how) : read(how) {}

    const T& operator*() {
        if (int64_t now = stamp(); now != readAt) {
            value = T();
            readAt = read(value) ? now : never;
        }
        return value;
    }
    const T* operator->() { return &**this; }

private:
    static constexpr int64_t never = -1;

    Read read;
    T value;
    int64_t readAt = never;
};
