#!/usr/bin/env bash
# A lower room of the house never includes a higher one, and no area another (see README.md). Tells who does.
set -euo pipefail
cd "$(dirname "$0")/.."

# These reach upwards by their nature. Each is a file of its own that nothing below includes.
services='Classes/Manager/(DataManager|GameStart|LoginManager|MasterData|RewardList|StateSender)'
start='Classes/Common/AppDelegate'

grep -rE '^#include "(engine|Classes)/' engine Classes | grep -vE "^($services|$start)\.cpp:" | awk -F '[:"]' '
    function room(path) { split(path, folder, "/"); return folder[1] == "engine" ? "engine" : folder[2] }
    BEGIN { floor["engine"] = 1; floor["Manager"] = 2; floor["Model"] = 3; floor["Common"] = 4 }
    {
        own = room($1); other = room($3)
        below = floor[other] && (!floor[own] || floor[other] < floor[own])  # the areas lie above all of these
        if (own != other && !below) { print $1 " includes " $3; wrong = 1 }
    }
    END { exit wrong }'
