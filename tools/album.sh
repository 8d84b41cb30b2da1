#!/usr/bin/env bash
# Runs the scripts of tests/stage/ that take pictures on three shapes of screen. Leaves the pictures in
# build/album/NAME/SIZE/ and a contact sheet for each script in build/album/NAME.png.
#     tools/album.sh              all scripts
#     tools/album.sh gallery      those of these names
# With PROOFREAD=German it runs all scripts in that language, says what `look` finds, and leaves the pictures in
# build/album/German/.
set -e
. "$(dirname "$(readlink -f "$0")")/build.sh"
preset=${PRESET:-release}
build "$preset" stage contact_sheet assets audio
programs=$root/build/$preset
album=$root/build/album${PROOFREAD:+/$PROOFREAD}
sizes=(1920x1080 1024x768 2400x1080)
looks='^\s*shot '
if [ -n "$PROOFREAD" ]; then
    sizes=(1920x1080 1024x768)
    looks='^\s*(shot |look)'
fi

cd "$root/tests/stage"
names=("$@")
if [ $# = 0 ]; then
    rm -rf "$album"
    mapfile -t names < <(grep -rlE "$looks" --include='*.txt' . | sed -E 's|^\./||; s|\.txt$||' | sort)
fi
for name in "${names[@]}"; do
    [ -f "$name.txt" ] || { echo "There is no script tests/stage/$name.txt." >&2 && exit 2; }
done

# A script that fails at one size keeps the pictures that it took until then.
#     photograph NAME SIZE
photograph() {
    local folder=$album/$1/$2
    rm -rf "$folder"
    mkdir -p "$folder"
    "$programs/stage" --size "$2" --pictures "$folder" ${PROOFREAD:+--proofread "$PROOFREAD"} "$1.txt" \
        >"$folder.log" 2>&1 && return
    echo "At $2: $(sed -n '/: found: /p; /: failed: /,$p' "$folder.log" | grep . || tail -n 40 "$folder.log")" >&2
    return 1
}
export -f photograph
export programs album

status=0
for name in "${names[@]}"; do
    printf '%s\n' "${sizes[@]/#/$name }"
done | xargs -P "$jobs" -n 2 bash -c 'photograph "$@"' - || status=1
for name in "${names[@]}"; do
    compgen -G "$album/$name/*/*.png" >/dev/null || continue
    "$programs/contact_sheet" "$album/$name.png" "${sizes[@]/#/$album/$name/}" || status=1
    echo "${album#"$root/"}/$name.png"
done
exit $status
