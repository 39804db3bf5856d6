#!/usr/bin/env bash
# Packs the game as .deb and .tar.gz into build/.
. "$(dirname "$0")/build.sh"
packages+=(dpkg-dev file libpq-dev)   # the first two find out which packages the .deb needs
build plowmere plowmere-server
# Each is newer than those before it, else nobody could install it over them.
rm -f "$root"/build/plowmere_*.deb
cd "$root/build" && exec cpack -D CPACK_PACKAGE_VERSION="1.0.$(date -u +%Y%m%d.%H%M%S)"
