#include "Classes/Model/Dragon/Spirit.h"

#include "Classes/Manager/SystemApp.h"
#include "Classes/Model/World/Catalogue.h"

std::vector<SpiritBonus> Spirit::getBonuses() {
    if (SystemApp::getVersionCode() <= 400) return {};
    return db::list("Spirit::getBonuses",
                    "SELECT dragon_tag, passive_type, 4 * ((passive_level - 1) / 5) + "
                    "CASE WHEN passive_type > 3 THEN 6 ELSE 2 END + 2 * enchance "
                    "FROM TB_MYSPIRITS JOIN TB_SPIRITS_PASSIVE ON spirit_key_no = spirit_keyno "
                    "WHERE is_dragon_tag = 1",
                    [](const db::Row& row) {
                        return SpiritBonus{row.integer(0), SpiritBonus::Kind(row.integer(1)), row.integer(2)};
                    });
}

int Spirit::getSpiritAtTaggedDragon(int dragonTag) {
    if (db::columns("TB_MYSPIRITS").empty()) return 0;
    return db::value("Spirit::getSpiritAtTaggedDragon",
                     "SELECT spirit_keyno FROM TB_MYSPIRITS WHERE dragon_tag = ? AND is_dragon_tag = 1", 0,
                     dragonTag);
}

bool Spirit::deleteSpiritAtNo(int keyNo) {
    db::Scope scope;
    return db::exec("Spirit::deleteSpiritAtNo1", "DELETE FROM TB_MYSPIRITS WHERE spirit_keyno = ?", keyNo) &&
           db::exec("Spirit::deleteSpiritAtNo2", "DELETE FROM TB_SPIRITS_PASSIVE WHERE spirit_key_no = ?",
                    keyNo) &&
           scope.commit();
}

bool Spirit::updateSpiritDataSet(const Reply& rows) {
    using Table = CatalogueTable;
    static const Table table("TB_MYSPIRITS_BOOK", {{"spirit_no", Table::Number, "S_NO"},
                                                   {"spirit_name", Table::Text, "S_NAME"},
                                                   {"comment", Table::Text, "COMMENT"},
                                                   {"degree", Table::Number, "S_DEGREE"},
                                                   {"damage", Table::Number, "S_DAMAGE"},
                                                   {"add_e_dmg", Table::Number, "S_ADD_ENCHAN_DMG"},
                                                   {"add_lv_dmg", Table::Number, "S_ADD_LEVEL_DMG"},
                                                   {"element", Table::Number, "S_ELENO"}});
    return table.store("Spirit::updateSpiritDataSet", rows);
}

bool Spirit::updateExpDataSet(const Reply& rows) {
    constexpr auto number = CatalogueTable::Number;
    static const CatalogueTable table("TB_SPIRIT_EXPINFO", {{"exp_index", number, "idx"},
                                                            {"exp_degree", number, "degree"},
                                                            {"exp_lv", number, "lv"},
                                                            {"max_exp", number, "exp"}});
    return table.store("Spirit::updateExpDataSet", rows);
}
