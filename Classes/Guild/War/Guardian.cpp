#include "Classes/Guild/War/Guardian.h"

#include "engine/base/clock.h"

WarGuild WarGuild::read(const Reply& row, int64_t serverTime) {
    WarGuild one;
    one.guild = Guild::create();
    one.guild->no = row.integer("g_no");
    one.guild->name = row.text("g_name");
    one.guild->comment = row.text("comment");
    one.guild->level = row.integer("g_lv");
    one.guild->points = row.integer("point");
    one.guild->rank = row.integer("rank");
    one.guild->memberCount = row.integer("member");
    one.monster = row.integer("d_no");
    one.level = row.integer("lv");
    one.grade = row.integer("grade");
    one.hp = row.integer("hp");
    one.att = row.integer("att");
    one.def = row.integer("def");
    one.pieces = row.integer("piece");
    int clear = row.integer("clear");
    one.isOpen = clear == 0 || clear == 1;
    if (int64_t start = row.big("sTime"); start > 0 && serverTime > 0)
        one.warEnd = start + warSeconds - serverTime + Clock::seconds();
    return one;
}
