#!/usr/bin/env bash
# The form of the code: its layout, and that no layer includes one above it. Prints what is wrong.
set -uo pipefail
cd "$(dirname "$0")/.."
status=0

# includes_only FOLDER PATTERN: whatever it includes of the project begins like this.
includes_only() {
  grep -rn '^#include "' "$1" | grep -vE "#include \"($2)" | sed 's/$/: includes a layer above its own/' | grep . && status=1
}

includes_only engine 'engine/'
includes_only game 'engine/|game/'
includes_only game/battle/combat 'engine/|game/(framework|data|battle/combat)/'
find engine game tests tools cmake \( -name '*.h' -o -name '*.cpp' \) -print0 |
  xargs -0 -n 40 -P "$(nproc)" clang-format-19 --dry-run --Werror || status=1
exit $status
