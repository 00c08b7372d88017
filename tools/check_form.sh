#!/usr/bin/env bash
# The form of the code: its layout, that no folder includes one above its own, and no rule a widget. Prints what is
# wrong.
set -uo pipefail
cd "$(dirname "$0")/.."
status=0

# The game's floors, lowest first (docs/architecture.md).
floors=(core data records player framework combat level hud screens)

# What may look up all the same.
exceptions=(
  'game/data/tables/(draws|equipment)\.cpp:.*"game/player/'  # a draw leaves out what the player has, and asks how far he is
  'game/combat/hero/example_actor.*:.*"engine/ui/'           # the player's hand on his hero: buttons and a stick
  'game/combat/(unit/status_life|pickups/add_item)\.cpp:.*"engine/ui/'  # bars and icons that may be missing
)
allowed="^($(IFS='|' && echo "${exceptions[*]}"))"

# includes_only FOLDER PATTERN: whatever it includes of the project begins like this.
includes_only() {
  grep -rn '^#include "' "$1" | grep -vE "#include \"($2)" | grep -vE "$allowed" |
    sed 's/$/: includes a folder above its own/' | grep . && status=1
}

known='engine/'
includes_only engine "$known"
for floor in "${floors[@]}"; do
  known+="|game/$floor/"
  includes_only "game/$floor" "$known"
done
# The rules of a level know no widget: they tell and ask its view.
grep -rnE '^#include "(engine/ui/|game/framework/(widgets|dialogs|ui_))' game/combat game/level | grep -vE "$allowed" |
  sed 's/$/: a rule includes a widget/' | grep . && status=1
find engine game tests tools cmake \( -name '*.h' -o -name '*.cpp' \) -print0 |
  xargs -0 -n 40 -P "$(nproc)" clang-format-19 --dry-run --Werror --ferror-limit=1 ||
  { status=1 && echo 'clang-format-19 -i FILE puts its layout right'; }
exit $status
