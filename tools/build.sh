# Sourced by the commands in the project's root: installs what is missing, builds what is asked for. Speaks on standard error only.
set -euo pipefail
root=$(cd "$(dirname "${BASH_SOURCE[0]}")/.." && pwd -P)

packages=(black clang-19 clang-format-19 libclang-rt-19-dev lld-19 cmake ninja-build ccache pkg-config python3
  libsdl2-dev libpng-dev libzstd-dev libvorbis-dev libfreetype-dev libpolyclipping-dev libsimdjson-dev libpugixml-dev
  libssl-dev libsqlite3-dev libmicrohttpd-dev nettle-dev libcurl4-openssl-dev libcpp-httplib-dev libgtest-dev)

install_missing() {
  command -v dpkg-query >/dev/null || return 0   # another system: its owner knows how to install things
  local missing
  missing=$(comm -23 <(printf '%s\n' "${packages[@]}" | sort) \
    <(dpkg-query -W -f='${db:Status-Status} ${Package}\n' "${packages[@]}" 2>/dev/null | sed -n 's/^installed //p' | sort -u))
  [ -n "$missing" ] || return 0
  touch "$root/CMakeLists.txt"   # it may find more afterwards
  local as_root=()
  [ "$(id -u)" = 0 ] || as_root=(sudo)
  if [ "$(id -u)" != 0 ] && ! command -v sudo >/dev/null; then   # a Debian whose root has a password comes without
    echo "Without sudo, say this as root first: apt-get install --no-install-recommends" $missing >&2
    exit 1
  fi
  echo "Installing" $missing >&2
  "${as_root[@]}" apt-get update -qq >&2
  "${as_root[@]}" env DEBIAN_FRONTEND=noninteractive apt-get install -y -qq --no-install-recommends $missing >&2
}

build() {   # targets
  install_missing
  # A copied or moved checkout brings along a build that belongs to the old place.
  grep -qsxF "CMAKE_HOME_DIRECTORY:INTERNAL=$root" "$root/build/CMakeCache.txt" || (cd "$root" && cmake --fresh --preset dev) >&2
  local how=(${CMAKE_BUILD_PARALLEL_LEVEL:+-j "$CMAKE_BUILD_PARALLEL_LEVEL"})
  [ -t 2 ] || how+=(--quiet)
  ninja -C "$root/build" "${how[@]}" "$@" >&2
}
