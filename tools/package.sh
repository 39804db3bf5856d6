#!/usr/bin/env bash
# Packs the game as .deb and .tar.gz into build/.
. "$(dirname "$0")/build.sh"
packages+=(dpkg-dev file libpq-dev)   # the first two find out which packages the .deb needs
build plowmere plowmere-server
# The version is the current time, so that each package can be installed over an older one.
rm -f "$root"/build/plowmere_*.deb
cd "$root/build" && exec cpack -D CPACK_PACKAGE_VERSION="1.0.$(date -u +%Y%m%d.%H%M%S)"
