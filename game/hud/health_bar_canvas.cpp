/*
 * Copies health and experience from stat and heroExp into the panel in each step, while face and
 * name are set once by InitHeroIcon.
 */
#include "game/hud/health_bar_canvas.h"

#include <algorithm>

#include "engine/object/types.h"
#include "engine/ui/image.h"
#include "engine/ui/label.h"
#include "game/combat/hero/hero_exp.h"
#include "game/combat/unit/status.h"
#include "game/hud/creature_icon.h"
#include "game/player/player_data_controller.h"

namespace ember {
namespace {

const RegisterComponent<HealthBarCanvasC> kRegistered("HealthBarCanvasC");

// A whole of zero gives an empty bar, not a division by zero.
float Share(int part, int whole) { return whole > 0 ? static_cast<float>(part) / whole : 0; }

}  // namespace

void HealthBarCanvasC::InitHeroIcon() {
  heroicon->SetSprite(CreatureIcon(stat->characterId, stat->iconStr, true));
  NmaeText->SetText(Player().PlayerBaseData->nickName);
}

// The health bar moves by its whole length in a second of real time.
void HealthBarCanvasC::Step() {
  if (!stat || !heroExp) return;
  // A fall from 1 to 0.4 leaves -0.6 to go and takes 0.6 seconds, while the number beside it
  // changes at once.
  const float way = Share(stat->curHp, stat->totalHData.Hp) - hpBar->Fill();
  hpBar->SetFill(hpBar->Fill() + std::clamp(way, -Clock::RealDelta(), Clock::RealDelta()));
  hpText->SetText(fmt::format("{}/{}", stat->curHp, stat->totalHData.Hp));
  expBar->SetFill(Share(heroExp->exp, heroExp->maxExp));
  lvText->SetText(std::to_string(heroExp->level));
}

}  // namespace ember
