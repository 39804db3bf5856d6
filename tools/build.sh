# Sourced by the commands in the project's root: installs missing packages and builds targets. Prints only to standard error.
set -euo pipefail
root=$(cd "$(dirname "${BASH_SOURCE[0]}")/.." && pwd -P)

packages=(black clang-19 clang-format-19 libclang-rt-19-dev lld-19 cmake ninja-build ccache pkg-config python3
  libsdl2-dev libpng-dev libzstd-dev libvorbis-dev libfreetype-dev libpolyclipping-dev libsimdjson-dev libpugixml-dev
  libssl-dev libsqlite3-dev libmicrohttpd-dev nettle-dev libcurl4-openssl-dev libcpp-httplib-dev libgtest-dev)

install_missing() {
  command -v dpkg-query >/dev/null || return 0   # not Debian or Ubuntu: packages must be installed by hand
  local missing
  missing=$(comm -23 <(printf '%s\n' "${packages[@]}" | sort) \
    <(dpkg-query -W -f='${db:Status-Status} ${Package}\n' "${packages[@]}" 2>/dev/null | sed -n 's/^installed //p' | sort -u))
  [ -n "$missing" ] || return 0
  touch "$root/CMakeLists.txt"   # makes CMake run again, because it may now find more libraries
  local as_root=()
  [ "$(id -u)" = 0 ] || as_root=(sudo)
  if [ "$(id -u)" != 0 ] && ! command -v sudo >/dev/null; then   # Debian has no sudo if root got a password at the installation
    echo "Without sudo, say this as root first: apt-get install --no-install-recommends" $missing >&2
    exit 1
  fi
  echo "Installing" $missing >&2
  "${as_root[@]}" apt-get update -qq >&2
  "${as_root[@]}" env DEBIAN_FRONTEND=noninteractive apt-get install -y -qq --no-install-recommends $missing >&2
}

build() {   # targets
  install_missing
  # If the checkout was copied or moved, its build folder still belongs to the old path.
  grep -qsxF "CMAKE_HOME_DIRECTORY:INTERNAL=$root" "$root/build/CMakeCache.txt" || (cd "$root" && cmake --fresh --preset dev) >&2
  local how=(${CMAKE_BUILD_PARALLEL_LEVEL:+-j "$CMAKE_BUILD_PARALLEL_LEVEL"})
  [ -t 2 ] || how+=(--quiet)
  ninja -C "$root/build" "${how[@]}" "$@" >&2
}
