# Read by ./play, ./test, ./bench and ./stage: installs what is missing, then builds a preset's targets.
#     build PRESET [TARGET…]
#     run PRESET PROGRAM [ARGUMENT…]
# JOBS limits how many cores that takes. All output goes to build/PRESET.log, and is shown when something fails.
root=$(cd "$(dirname "${BASH_SOURCE[0]}")/.." && pwd)
jobs=${JOBS:-$(nproc)}
packages=("$root/tools/packages.txt") # whoever tests, measures or lays out the sources adds packagesForTests.txt

# Passes lines on to the log, and tells how far the work is: on a terminal in one line that rewrites itself, elsewhere
# every half minute. Work that is done at once tells nothing.
#     show_progress WORDS LOG
show_progress() {
    local line percent shown='' since=$SECONDS pause=30
    [ -t 2 ] && pause=1
    while IFS= read -r line; do
        printf '%s\n' "$line"
        if [[ $line =~ ^\[([0-9]+)/([0-9]+)\] ]]; then
            percent=$((100 * BASH_REMATCH[1] / BASH_REMATCH[2]))
        elif [[ $line =~ ^(dl|pm)status:.*:([0-9]+)\.[0-9]+: ]]; then
            percent=$((BASH_REMATCH[2] / 2))
            [ "${BASH_REMATCH[1]}" = dl ] || percent=$((percent + 50))
        else
            continue
        fi
        ((SECONDS - since >= pause)) || continue
        since=$SECONDS
        if [ -t 2 ]; then
            printf '\r%s %d%%\e[K' "$1" "$percent" >&2
            shown=yes
        else
            echo "$1 $percent%" >&2
        fi
    done >"$2"
    [ -z "$shown" ] || printf '\r\e[K' >&2
}

install_missing() {
    local missing log="$root/build/install.log" as_root=()
    missing=$(comm -23 <(sort "${packages[@]}") <(dpkg-query -W -f '${db:Status-Status} ${Package}\n' | sed -n 's/^installed //p' | sort -u))
    [ -z "$missing" ] && return
    if [ "$(id -u)" != 0 ]; then
        echo "Packages have to be installed, as by: apt-get install" $missing >&2
        sudo -v || return
        as_root=(sudo)
    fi
    # shellcheck disable=SC2086
    { "${as_root[@]}" apt-get update -qq && "${as_root[@]}" env DEBIAN_FRONTEND=noninteractive \
        apt-get install -y -qq --no-install-recommends \
        -o APT::Status-Fd=1 -o DPkg::Lock::Timeout=600 $missing; } 2>&1 |
        show_progress "Installing what Pellwick needs" "$log"
    [ "${PIPESTATUS[0]}" = 0 ] && return
    tail -n 20 "$log" >&2
    return 1
}

build() {
    mkdir -p "$root/build"
    # Two at once, as by ./serve and ./play, would write the same files.
    { flock -n 9 || { echo "Waiting for another build of Pellwick to end" >&2 && flock 9; }
        build_alone "$@"; } 9>"$root/build/$1.lock"
}

build_alone() {
    local preset=$1 log="$root/build/$1.log"
    shift
    install_missing || return
    (cd "$root" && { [ -f "build/$preset/build.ninja" ] || cmake --preset "$preset"; } &&
        cmake --build --preset "$preset" -j "$jobs" ${1:+--target "$@"}) 2>&1 | show_progress "Building Pellwick" "$log"
    local status=${PIPESTATUS[0]}
    # For developers; players have no use for them. One in a header comes again with every source that includes it.
    [ "$preset" = release ] || awk '/warning:/ { lines = seen[$0]++ ? 0 : 3 } lines-- > 0' "$log" >&2
    [ "$status" = 0 ] && return
    # From the step that failed first: those before it may have had any number of warnings.
    awk '/^FAILED: / { failed = 1 }
        /^\[[0-9]+\/[0-9]+\] / { if (!failed) text = ""; next }
        !/^(env CCACHE|: && )/ { text = text $0 "\n" }
        END { printf "%s", text }' "$log" | head -n 120 >&2
    return 1
}

# In place of the calling script. Where the processor draws, pictures lie in ordinary memory, and a screen is made from
# much of it at once. Large pages of it are there in a fraction of the time, and what was used once stays the game's.
run() {
    local memory=glibc.malloc.hugetlb=1
    memory+=:glibc.malloc.mmap_threshold=33554432:glibc.malloc.trim_threshold=268435456:glibc.malloc.top_pad=16777216
    export GLIBC_TUNABLES=$memory
    exec "$root/build/$1/$2" "${@:3}"
}
