#include "Classes/Model/Player/Title.h"

#include "Classes/Manager/CSVManager.h"
#include "Classes/Manager/Database.h"
#include "engine/base/text.h"

namespace {

// The honors and levels that earn the titles from 1 on.
struct Earned {
    int honor, level;
};
constexpr Earned titles[] = {
    {1, 3},  {1, 4},  {1, 5},  {2, 3},  {2, 4},  {2, 5},  {3, 3},  {3, 4},  {3, 5},  {4, 3},
    {4, 4},  {4, 5},  {5, 3},  {5, 4},  {5, 5},  {6, 3},  {6, 4},  {6, 5},  {7, 3},  {7, 4},
    {7, 5},  {8, 3},  {8, 4},  {8, 5},  {9, 3},  {9, 4},  {9, 5},  {10, 3}, {10, 4}, {10, 5},
    {11, 3}, {11, 4}, {11, 5}, {12, 3}, {12, 4}, {12, 5}, {13, 3}, {16, 3}, {16, 4}, {16, 5},
    {17, 3}, {17, 5}, {19, 5}, {21, 3}, {21, 4}, {21, 5}, {22, 5}, {24, 5},
};

Ref<Title> readTitle(const db::Row& row) {
    Ref<Title> title = Title::create();
    row.read(0, title->no, title->got, title->worn, title->honor, title->honorLevel);
    return title;
}

}  // namespace

Title::List Title::getTitleList() {
    return db::list("Title::getTitleList",
                    "SELECT TITLE_NO, TITLE_GET, TITLE_CHECK, HONOR_NO, HONOR_LEVEL FROM TB_TITLE",
                    readTitle);
}

Title::List Title::getMyEqTitle() {
    return db::list("Title::getMyEqTitle",
                    "SELECT TITLE_NO, TITLE_GET, TITLE_CHECK, HONOR_NO, HONOR_LEVEL FROM TB_TITLE "
                    "WHERE TITLE_CHECK = 1",
                    readTitle);
}

std::string Title::getMyEqTitleName(int honor, int level) {
    return text(format("honorTitle%d_%d", honor, level));
}

int Title::getMyTitleCount(bool all) {
    return db::value("Title::getMyTitleCount", "SELECT count(*) FROM TB_TITLE WHERE TITLE_GET = 1 OR ?", 0,
                     all);
}

int Title::getSelectedTitle() {
    return db::value("Title::getSelectedTitle", "SELECT TITLE_NO FROM TB_TITLE WHERE TITLE_CHECK = 1", 0);
}

bool Title::setTitleCheck(int no) {
    return db::exec("Title::setTitleCheck", "UPDATE TB_TITLE SET TITLE_CHECK = (TITLE_NO = ?)", no);
}

bool Title::earn(int honor, int level) {
    return db::exec("Title::earn", "UPDATE TB_TITLE SET TITLE_GET = 1 WHERE HONOR_NO = ? AND HONOR_LEVEL = ?",
                    honor, level);
}

bool Title::updateTitleDataSet() {
    db::Scope scope;
    int no = 0;
    for (auto [honor, level] : titles)
        if (!db::exec("Title::updateTitleDataSet",
                      "INSERT INTO TB_TITLE (TITLE_NO, HONOR_NO, HONOR_LEVEL) SELECT ?1, ?2, ?3 "
                      "WHERE NOT EXISTS (SELECT 1 FROM TB_TITLE WHERE TITLE_NO = ?1)",
                      ++no, honor, level))
            return false;
    return scope.commit();
}
