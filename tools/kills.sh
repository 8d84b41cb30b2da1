#!/usr/bin/env bash
# Plays pieces of the scripts of tests/stage/, lets the system kill the game at any moment of them, starts it again on
# the same device, and checks that the player has lost nothing and was paid nothing twice.
#     tools/kills.sh 100          so many kills
#     tools/kills.sh 1 4711       one, with that seed: the same piece is killed at the same command
#     TOWN=1 tools/kills.sh 100   the game server lives on, and has got the last command or not
# Without BUILD the stage is built first.
set -e
. "$(dirname "$(readlink -f "$0")")/build.sh"
if [ -z "$BUILD" ]; then
    BUILD=$root/build/${PRESET:-release}
    build "${PRESET:-release}" stage assets audio
fi
folder=$(mktemp -d)
trap 'rm -rf "$folder"' EXIT
cd "$root/tests/stage"
# Where each piece begins. Several devices have a server that lives on, and some starts are meant to fail.
grep -rn --include='*.txt' '^options ' . | grep -vE -- '--(server|network) ' | sort >"$folder/pieces"

#     write_script SEED FILE
write_script() {
    local pieces piece script line
    RANDOM=$1
    mapfile -t pieces <"$folder/pieces"
    piece=${pieces[RANDOM % ${#pieces[@]}]}
    script=${piece%%:*}
    line=${piece#*:}
    line=${line%%:*}
    tail -n +"$line" "$script" | sed '2,${/^options /,$d}' >"$2"
    echo 'wander 120' >>"$2"
}

# Ends in a kill, or with the script.
#     play SEED DEVICE
play() {
    write_script "$1" "$2.txt"
    "$BUILD/stage" --data "$2" --pictures "$2.pictures" --seed "$1" --killed $((RANDOM % 40 + 1)) "$2.txt" >"$2.log" 2>&1
}

#     kill_once SEED
kill_once() {
    local seed=$1 device=$folder/$1
    while play "$seed" "$device" || [ $? != 137 ]; do
        # The piece came to its end, or to a failure of its own, before its time.
        rm -rf "$device" "$device".*
        seed=$((seed + 1000000))
    done 2>/dev/null
    local platform
    platform=$(grep -oE -- '--platform [A-Za-z]+' "$device.txt" | head -n 1)
    printf '%s\n' 'wait 12' 'ledger' >"$device.after.txt"
    echo "$seed" >>"${KILLS:-/dev/null}"
    # shellcheck disable=SC2086
    "$BUILD/stage" $platform --data "$device" --ledger on --template contexts/contextMain "$device.after.txt" \
        >"$device.after.log" 2>&1 && rm -rf "$device" "$device".* && return
    echo "After the kill $seed, in $(head -n 1 "$device.txt"):"
    tail -n 30 "$device.log" "$device.after.log"
    return 1
}

# The same in one script: a town starts the killed game again.
#     kill_in_town SEED
kill_in_town() {
    local seed=$1 device=$folder/$1 status
    while :; do
        write_script "$seed" "$device.txt"
        sed -i "1s/^options /device Rosie --killed $((RANDOM % 40 + 1)) /" "$device.txt"
        printf '%s\n' 'device Rosie --template contexts/contextMain' 'wait 12' 'ledger' 'audit' >>"$device.txt"
        "$BUILD/stage" --pictures "$device.pictures" --seed "$seed" "$device.txt" >"$device.log" 2>&1
        status=$?
        grep -q '^Rosie is killed' "$device.log" && break
        seed=$((seed + 1000000))
    done
    grep '^Rosie is killed' "$device.log" | sed "s/^/$seed /" >>"${KILLS:-/dev/null}"
    [ "$status" = 0 ] && rm -rf "$device".* && return
    echo "After the kill $seed, in $(head -n 1 "$device.txt"):"
    tail -n 30 "$device.log"
    return 1
}
export -f write_script play kill_once kill_in_town
export folder BUILD

first=${2:-$RANDOM}
kill=kill_once
[ -z "$TOWN" ] || kill=kill_in_town
seq "$first" $((first + ${1:-10} - 1)) | xargs -P "$jobs" -n 1 bash -c "$kill \"\$1\"" -
