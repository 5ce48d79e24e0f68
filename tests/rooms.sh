#!/usr/bin/env bash
# Keeps the order of the house (see README.md) and the format of its code. Tells what breaks it.
set -euo pipefail
cd "$(dirname "$0")/.."
wrong=0

# --- A lower room never includes a higher one, and no area another.

grep -rE '^#include "(engine|Classes)/' engine Classes |
    awk -F '[:"]' '
    function room(path) { split(path, folder, "/"); return folder[1] == "engine" ? "engine" : folder[2] }
    BEGIN {
        floor["engine"] = 1; floor["Manager"] = 2; floor["Model"] = 3
        floor["Session"] = 4; floor["Common"] = 5
    }
    {
        own = room($1); other = room($3)
        below = floor[other] && (!floor[own] || floor[other] < floor[own])  # the areas lie above all of these
        if (own != other && !below) { print $1 " includes " $3; wrong = 1 }
    }
    END { exit wrong }' || wrong=1

# --- Rules and services draw nothing. Of the engine's scene, rules know nothing at all, and services what owns a
# callback, what runs, and who is touched.
if grep -rnE '^#include "engine/(draw|ui|scene/action)' Classes/Manager Classes/Model Classes/Session ||
    grep -rn '^#include "engine/scene' Classes/Model; then
    echo "These draw: screens and Classes/Common/Pictures do that"
    wrong=1
fi

# --- The map of the house has every room.
for room in Classes/*/; do
    grep -q "\`${room%/}\`" README.md || { echo "README.md doesn't tell of $room"; wrong=1; }
done

# --- Screens leave the database to the rules.

# Rules that only one area needs lie in its folder, in files that draw nothing: neither the source nor its header
# includes the window kit or the engine's scene. Of the screens, the title opens the player's file, and Follow
# shows anew what has changed there.
for source in $(grep -rlE '^#include "Classes/Manager/(Database|DBManager)\.h"' Classes |
                grep -vE '^Classes/(Manager/|Model/|Session/|Common/Follow\.cpp|Intro/Intro\.cpp)'); do
    if grep -qsE '^#include "(Classes/Common|engine/(scene|draw|ui))/' "$source" "${source%.cpp}.h"; then
        echo "$source is a screen with statements of its own: they belong into rules"
        wrong=1
    fi
done

# --- One format.
git ls-files '*.cpp' '*.h' | xargs -P 4 -n 50 clang-format --dry-run -Werror || wrong=1

exit $wrong
