#include "client/creatures/HeroNameLabel.h"

#include "assets/CreatureAssets.h"
#include "client/ui/UILabel.h"
#include "data/GameDatabase.h"
#include "engine/creatures/Creature.h"

namespace Veskaran::QuorvelVantle {

using namespace QuorvelEngine;

SAVED_MEMBERS(HeroNameLabel, _label)

void HeroNameLabel::Show(const Creature& creature) {
    _label->SetPlayerText(GameDatabase::Lookup<CreatureAsset>(creature.AssetId())->LocalizedName());
}

}  // namespace Veskaran::QuorvelVantle
