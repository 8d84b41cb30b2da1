#!/usr/bin/env bash
# Random players wander through half an hour of a random day, and through another on the next day. What they find is
# printed below the command that finds it again.
#     tools/wander.sh 100    so many players
# JOBS limits how many play at once.
set -e
. "$(dirname "$(readlink -f "$0")")/build.sh"
preset=${PRESET:-release}
build "$preset" stage assets audio
folder=$(mktemp -d)
trap 'rm -rf "$folder"' EXIT
cd "$root"

#     wander SEED
wander() {
    local players options=(--seed "$1") sizes=(2400x1080 1440x1080) half='wander 1800' time script status=0
    RANDOM=$1
    mapfile -t players < <(basename -s .json -a tests/players/*.json)
    ((RANDOM % 8 == 0)) || options+=(--player "${players[RANDOM % ${#players[@]}]}")
    ((RANDOM % 3)) || options+=(--platform GooglePlay)
    ((RANDOM % 6)) || options+=(--tutorials on)
    ((RANDOM % 3)) || options+=(--network late)
    ((RANDOM % 3)) || options+=(--language German)
    ((RANDOM % 2)) || options+=(--size "${sizes[RANDOM % 2]}")
    printf -v time '2027-%02d-%02dT%02d:00' $((RANDOM % 12 + 1)) $((RANDOM % 28 + 1)) $((RANDOM % 24))
    options+=(--time "$time")
    [[ ${options[*]} != *--player\ @(staff|designer)\ * ]] || half+=' contexts/contextLevelEditor'
    script=$half$'\nskip 1d\nrestart\n'$half
    TMPDIR=$folder timeout --foreground 900 "build/$preset/stage" "${options[@]}" <<<"$script" >"$folder/$1.log" 2>&1 ||
        status=$?
    [ $status != 0 ] || return 0
    echo "./stage ${options[*]} <<<${script@Q}"
    [ $status != 124 ] || echo "It hadn't ended after 15 minutes."
    sed -n '/: failed: /,$p' "$folder/$1.log" | grep . || tail -n 20 "$folder/$1.log"
    return 1
}
export -f wander
export folder preset

first=$((SRANDOM % 1000000)) status=0
seq "$first" $((first + ${1:-10} - 1)) | xargs -P "$jobs" -n 1 bash -c 'wander "$1"' - || status=1
grep -ho 'met these dialogs: .*' "$folder"/*.log | grep -o 'modal[A-Za-z]*' | sort -u >"$folder/met"
echo "Nobody met: $(basename -s .xml -a assets/templates/modal/[mM]odal*.xml | grep -vixFf "$folder/met" | paste -sd ' ')"
exit $status
