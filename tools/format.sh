#!/bin/sh
# Formats all code alike. With --dry-run -Werror it only tells where that would change something.
cd "$(dirname "$0")/.."
find src tests tools benchmarks \( -name '*.cpp' -o -name '*.h' \) -print0 | xargs -0 -n 40 -P "$(nproc)" clang-format-19 "${@:--i}"
