#include "Classes/Model/World/Catalogue.h"

#include "engine/base/events.h"
#include "engine/base/object.h"

CatalogueTable::CatalogueTable(const char* name, std::initializer_list<Column> list) : columns(list) {
    std::string names, places;
    for (Column& column : columns) {
        if (!column.member) column.member = column.name;
        names += (names.empty() ? "" : ", ") + std::string(column.name);
        places += places.empty() ? "?" : ", ?";
    }
    selection = "SELECT " + names + " FROM " + name;
    insert = "INSERT OR REPLACE INTO " + std::string(name) + " (" + names + ") VALUES (" + places + ")";
}

static db::Value toBind(const Reply& cell, CatalogueTable::Kind kind) {
    if (kind == CatalogueTable::Number) return cell.asBig();
    if (kind == CatalogueTable::Real) return cell.asReal();
    // The column makes a number its text.
    return cell.json() && cell.json()->IsInt64() ? db::Value(cell.asBig()) : db::Value(cell.asView());
}

static bool isKey(const Reply& cell, CatalogueTable::Kind kind) {
    return kind == CatalogueTable::Text ? cell.isReadable() : cell.asBig(0) == cell.asBig(1);
}

bool CatalogueTable::store(const db::Op& op, const Reply& rows) const {
    if (rows.size() == 0) return true;
    db::Scope scope;
    std::vector<size_t> places(columns.size());
    std::vector<db::Value> values(columns.size(), 0);
    for (Reply row : rows) {
        if (!isKey(row[columns[0].member], columns[0].kind)) continue;
        for (size_t i = 0; i < columns.size(); ++i)
            values[i] = toBind(row.at(columns[i].member, places[i]), columns[i].kind);
        if (!db::exec(op, db::Sql::built(insert), std::span<const db::Value>(values))) return false;
    }
    if (!scope.commit()) return false;
    events::tell("catalogue_changed");
    return true;
}

int64_t catalogueEdition() {
    static int64_t edition = 0;
    struct Reader : Object {
        bool init() {
            events::listen(this, "catalogue_changed", [] { ++edition; });
            return true;
        }
    };
    static const Ref<Object> reader = make<Reader>();
    return edition;
}
