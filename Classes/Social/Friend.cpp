#include "Classes/Social/Friend.h"

#include "engine/base/text.h"

Friend::Friend(const Reply& row) :
    userNo(row.integer("user_no")),
    point(row.integer("point")),
    rank(row.integer("top")),
    book(row.integer("percent")),
    cards(row.integer("card")),
    code(row.text("user_code")),
    name(row.text("name", " ")),
    isFavorite(row.integer("favorite")),
    hasGift(row.integer("gift_yn")),
    takesGift(row.integer("gift_able")),
    dragon(Dragon::getDragon(row.integer("d_no"))) {
    if (dragon) dragon->setLevel(row.integer("level"));
}

// The server puts the digits back into their order when somebody looks for the code.
std::string friendCodeOf(int userNo) {
    std::string code = "K";
    for (int digit : {3, 0, 5, 1, 4, 2}) code += format("%x", userNo >> 4 * digit & 15);
    return code;
}
