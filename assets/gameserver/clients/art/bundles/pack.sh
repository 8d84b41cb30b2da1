#!/bin/sh
# pack.sh NAME VERSION packs the drawings in NAME/ as NAME/VERSION.tar, and prints the digest for "asset_bundles".
set -eu
cd "$(dirname "$(readlink -f "$0")")/$1"
pictures=$(mktemp -d)
trap 'rm -r "$pictures"' EXIT
for drawing in *.svg; do
    rsvg-convert "$drawing" -o "$pictures/${drawing%.svg}.png"
done
tar -C "$pictures" --sort=name --mtime=@0 --owner=0 --group=0 --numeric-owner -cf "$2.tar" .
sha256sum "$2.tar"
