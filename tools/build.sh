# Read by ./play, ./test, ./bench and ./stage: installs what is missing, then builds a preset's targets.
#     build PRESET [TARGET…]
root=$(cd "$(dirname "${BASH_SOURCE[0]}")/.." && pwd)

install_missing() {
    local missing
    missing=$(comm -23 <(sort "$root/tools/packages.txt") <(dpkg-query -W -f '${db:Status-Status} ${Package}\n' | sed -n 's/^installed //p' | sort -u))
    [ -z "$missing" ] && return
    echo "Installing what is missing:" $missing >&2
    local as_root=()
    [ "$(id -u)" = 0 ] || as_root=(sudo)
    "${as_root[@]}" apt-get update -qq >&2
    # shellcheck disable=SC2086
    "${as_root[@]}" env DEBIAN_FRONTEND=noninteractive apt-get install -y -qq --no-install-recommends $missing >&2
}

build() {
    local preset=$1
    shift
    install_missing || return
    local log="$root/build/$preset.log"
    mkdir -p "$root/build"
    (cd "$root" && { [ -f "build/$preset/build.ninja" ] || cmake --preset "$preset"; } &&
        cmake --build --preset "$preset" ${1:+--target "$@"}) >"$log" 2>&1 && return
    grep -E 'error|FAILED|warning' -A 8 "$log" >&2 || cat "$log" >&2
    return 1
}
