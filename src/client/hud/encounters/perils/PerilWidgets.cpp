/*
 * Builds the row of symbols that a peril demands, restyles those that are struck out and fills in
 * the label for the tested stat. CreateSymbolsForData has to run first, because the other panel
 * methods find a symbol by its index in the row built there. The row is laid out in the panel's
 * local space, whereas DiePlace and SkullSmash deal in world positions.
 */
#include "client/hud/encounters/perils/PerilWidgets.h"

#include <algorithm>

#include "assets/DiceAssets.h"
#include "assets/GameDatabaseLookups.h"
#include "client/dice/EncounterCues.h"
#include "client/fx/ParticleSystemController.h"
#include "client/hud/encounters/fights/BattleablePanelInfo.h"
#include "client/ui/UILabel.h"
#include "common/core/Random.h"
#include "engine/combat/DiceSymbol.h"
#include "engine/combat/Peril.h"
#include "localisation/GameLocalization.h"
#include "localisation/QuorvelEngineExtensions.h"
#include "localisation/StringTable.h"
#include "stage/particles/ParticleSystem.h"
#include "stage/ui/UISprite.h"

namespace Veskaran::QuorvelVantle {

using namespace QuorvelEngine;
using VantleCommon::StringTable;

SAVED_MEMBERS(PerilEffect, SkullSmashParticles, MaxSmashRotation, _skullSmashAudio)

void PerilEffect::SkullSmash(const Vantle::Vector3& pos) {
    PlayIfSeen(_skullSmashAudio);
    SkullSmashParticles->Emit(1);
    // Emit may have added nothing, and back() must not be called on an empty list.
    if (SkullSmashParticles->Particles().empty()) return;
    Vantle::Particle& skull = SkullSmashParticles->Particles().back();
    // The particle is placed in the system's own space, so the world position is converted first.
    skull.Position = SkullSmashParticles->ToWorld().Inverse().TransformPoint(pos);
    skull.Rotation = Random::Range(-MaxSmashRotation, MaxSmashRotation);
}

SAVED_MEMBERS(UIPerilSymbolPanel, Symbol, DestroyEffect, MatchedSprite, Spacing, MaxWidth)

void UIPerilSymbolPanel::CreateSymbolsForData(const Peril& peril) {
    // The exchange empties the member at once, so the count that places the new symbols starts at
    // zero again.
    for (Vantle::UISprite* old : std::exchange(_perilSymbolArray, {}))
        if (old) Vantle::World::Destroy(old->SceneObject());
    // Eight symbols would have 50 each and keep the spacing of 47; nine are drawn together to 400
    // / 9, about 44.4. The lower bound of 1 avoids a division by zero for an empty row.
    const float step = std::min(Spacing, MaxWidth / float(std::max<size_t>(peril.PerilSymbols().size(), 1)));
    // Centres the row on the panel: three symbols at a step of 47 stand at -47, 0 and 47.
    const float first = -step * float(std::ssize(peril.PerilSymbols()) - 1) / 2;
    for (DiceSymbol demanded : peril.PerilSymbols()) {
        auto* die = Symbol.Create<Vantle::UISprite>(&Transform());
        die->Transform().SetLocalPosition({first + step * float(_perilSymbolArray.size()), 0, 0});
        die->Transform().FindChild("Face")->SceneObject().Component<Vantle::UISprite>()->SetSprite(
            GetDiceSymbolAsset(demanded)->PerilSymbolIconName);
        _perilSymbolArray.push_back(die);
    }
}

Vantle::UISprite* UIPerilSymbolPanel::SymbolAt(int index) const {
    // The cast turns a negative index into a huge one, so a single comparison rejects both ends.
    if (size_t(index) >= _perilSymbolArray.size()) return nullptr;
    return _perilSymbolArray[size_t(index)];
}

Vantle::Vector3 UIPerilSymbolPanel::DiePlace(int index) const {
    const Vantle::UISprite* symbol = SymbolAt(index);
    // Without such a symbol the die goes to the panel's own position.
    return (symbol ? symbol->Transform() : Transform()).Position();
}

void UIPerilSymbolPanel::PlayEffect(int index, float delay) {
    if (const Vantle::UISprite* symbol = SymbolAt(index))
        After(delay, [this, place = symbol->Transform().LocalPosition()] {
            ParticleSystemController::PlayOnce(DestroyEffect, &Transform(), place);
        });
}

// The symbol stays legible, on a token, so that one sees afterwards which were matched.
void UIPerilSymbolPanel::DestroySymbolAtIndex(int index) {
    Vantle::UISprite* symbol = SymbolAt(index);
    if (!symbol) return;
    if (auto* effect = SceneObject().Component<PerilEffect>())
        effect->SkullSmash(symbol->Transform().Position());
    // Only the root's sprite changes. The icon is on the child "Face" and stays.
    symbol->SetSprite(MatchedSprite);
}

SAVED_MEMBERS(UIPerilInfo, StatVsPerilLabel)

void UIPerilInfo::OnNotice(const Vantle::Notice& notice) {
    const auto* info = notice.Argument<PerilPanelInfo>();
    if (!info) return;
    StatVsPerilLabel->SetText(GameLocalization::FormatLineReplacement(
        StringTable::Text("PERIL_STAT_VERSUS_PERIL"), GameLocalization::ReplacementKey::stat_type,
        ToLocalizedString(info->PerilStatType)));
}

}  // namespace Veskaran::QuorvelVantle
