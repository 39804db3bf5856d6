#!/bin/sh
# Installs the game into an empty folder, takes it to another and plays it there: it has to find all its files. installed.sh BUILD
set -eu
place=$(mktemp -d)
trap 'rm -rf "$place"' EXIT
cmake --install "$1" --prefix "$place/made" > "$place/log"
mv "$place/made" "$place/moved"
cd /
printf 'until farm\ntap ButtonShop\nwait 1\nshot %s/shop.png\n' "$place" |
  "$place/moved/bin/plowmere" --offscreen --skip-intro --data "$place/data" --timeout 60 --play - 2> "$place/errors"
test -s "$place/shop.png"
if grep '^error' "$place/errors"; then exit 1; fi
