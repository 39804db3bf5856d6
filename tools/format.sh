#!/bin/sh
# Formats all code. With --check it changes nothing, and fails if something isn't formatted.
set -eu
cd "$(dirname "$0")/.."
cpp=-i python=-q
[ "${1:-}" != --check ] || cpp='--dry-run -Werror' python='-q --check'
find src tests tools benchmarks \( -name '*.cpp' -o -name '*.h' \) -print0 | xargs -0 -n 40 -P "$(nproc)" clang-format-19 $cpp
black $python tools benchmarks tests
