#!/usr/bin/env bash
# Fails on a source that clang-format would change, on an include that runs upward (see ARCHITECTURE.md), and on a
# text's key in the code that has no text.
#     tools/tidy.sh           checks
#     tools/tidy.sh --mend    lays the sources out first
set -e
. "$(dirname "$(readlink -f "$0")")/build.sh"
packages+=("$root/tools/packagesForTests.txt")
cd "$root"
mkdir -p build
install_missing

sources() { find "$@" -name '*.h' -o -name '*.cpp' | sort; }
status=0

how=(--dry-run --Werror)
[ "$1" != --mend ] || how=(-i)
sources src tests tools benchmarks | xargs -P "$jobs" -n 40 clang-format "${how[@]}" || status=1

sources src | xargs grep -Hn '^#include "' | awk -F '[:"]' '
    function floorOf(room) {
        return room == "engine" ? 0 : room == "contract" ? 1 : room ~ /^(core|data|server|ui|platform)$/ ? 2 : 3
    }
    function complain(text) { print text; failed = 1 }
    BEGIN {
        while ((getline line < "tools/upward.txt") > 0)
            if (line !~ /^(#|$)/) {
                split(line, words, " ")
                excused["src/" words[1]] = 0
            }
    }
    {
        split($1, path, "/")
        split($4, included, "/")
        from = path[2]
        to = included[1]
        if (from == "main.cpp" || from == to || floorOf(to) < 2 && floorOf(to) < floorOf(from))
            next
        if (from != "gameserver" && to != "gameserver") {
            if (floorOf(to) <= floorOf(from) || $1 ~ /^src\/core\/start\/.*\.cpp$/)
                next
            if ($1 in excused && $1 ~ /\.cpp$/ && from != "engine") {
                ++excused[$1]
                next
            }
        }
        complain($1 ":" $2 ": " from " may not include " $4)
    }
    END {
        for (source in excused)
            if (!excused[source])
                complain("tools/upward.txt: " source " includes nothing from above")
        exit failed
    }' >&2 || status=1

# A key without a text would show as nothing, and without a word in the log.
for key in $(comm -23 <({ grep -rhoP '"\KSource\.[A-Z_0-9]+(?=")' src
    grep -oP 'FixedText \K[A-Z_0-9]+(?=\{")' src/ui/text/Localization.h | sed 's/^/Source./'; } | sort -u) \
    <(grep -rhoP 'Source\.\w+(?=\t)' assets/gameserver/tables/localizations | sort -u)); do
    echo "no file of assets/gameserver/tables/localizations has the key $key" >&2
    status=1
done
exit $status
