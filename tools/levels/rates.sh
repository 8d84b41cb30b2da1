#!/usr/bin/env bash
# Prints how often each level is won: see README.md.
set -e
. "$(dirname "$(readlink -f "$0")")/../build.sh"
preset=${PRESET:-release}
build "$preset" win_rates assets
exec "$root/build/$preset/win_rates" "$@"
