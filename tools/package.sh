#!/usr/bin/env bash
# Packs the game as .deb and .tar.gz into build/.
. "$(dirname "$0")/build.sh"
packages+=(dpkg-dev file)   # they find out which packages the .deb needs
build plowmere plowmere-server
cd "$root/build" && exec cpack
