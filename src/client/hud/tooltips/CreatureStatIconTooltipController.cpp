/*
 * Extends the tooltip of a stat's icon with the bonuses that act on the stat now. OnWake settles
 * the record and keeps the body text as a template; each Show rebuilds the body from it, with
 * lines gathered from the creature's status effects and from the pacts of the heroes in the game.
 * Without CreatureStats or its creature, the body is the plain text.
 */
#include "client/hud/tooltips/CreatureStatIconTooltipController.h"

#include "assets/LoadoutItemAsset.h"
#include "client/input/InputController.h"
#include "common/text/LetterCase.h"
#include "data/GameDatabase.h"
#include "engine/core/BaseGame.h"
#include "engine/creatures/Creature.h"
#include "engine/creatures/Hero.h"
#include "engine/creatures/stats/CreatureStats.h"
#include "engine/effects/StatusEffect.h"
#include "engine/effects/StatusEffectManager.h"
#include "engine/effects/pacts/HeroPactManager.h"
#include "engine/effects/pacts/PactEffect.h"
#include "localisation/QuorvelEngineExtensions.h"
#include "localisation/StringTable.h"

namespace Veskaran::QuorvelVantle {

using namespace QuorvelEngine;
using VantleCommon::StringTable;

SAVED_MEMBERS_OF(CreatureStatIconTooltipController, ToolTipHoverController, StatType, Mark)

namespace {

// Empty for an effect that comes from nothing with a name.
std::string ModifierLine(const PersistentEffect& effect, int amount) {
    // The card is asked before the item. An amount of 2 ends the line with "+2"; a negative one
    // brings its own sign.
    std::string source;
    if (effect.Card())
        source = GetLocalizedName(*effect.Card());
    else if (const LoadoutItem* item = effect.LoadoutItem())
        if (const auto* asset = GameDatabase::Lookup<LoadoutItemAsset>(item->AssetId))
            source = asset->LocalizedName();
    return source.empty() ? "" : Common::Format("\n{0}: {1}{2}", source, amount > 0 ? "+" : "", amount);
}

// The bonuses of which the stat consists, so that one shows even where another has cancelled it; empty
// without any.
std::string ModifierLines(const Creature& creature, CreatureStatsType type) {
    std::string lines;
    int own = creature.CreatureStats()->GetStat(type);
    const auto add = [&](const PersistentEffect& effect, int amount) {
        const std::string line = ModifierLine(effect, amount);
        // What is left is the creature's own share. With a stat of 5 and bonuses of +2 and -1, it
        // is 5 - 2 + 1 = 4. An amount without a named source gets no line and stays in this share,
        // so that the lines still add up to the stat.
        if (!line.empty()) own -= amount;
        lines += line;
    };
    for (const StatusEffect* effect : creature.StatusEffectManager()->StatusEffects()) {
        const StatChangeConfig* change = effect->GetStatChange(type);
        if (change && effect->IsActive()) add(*effect, change->StatsAmount);
    }
    // A pact can change the stats of a hero other than the one whose manager holds it, so the
    // pacts of all heroes are asked. A creature that is no hero gets 0 and thus no line.
    for (const Hero* sourceHero : BaseGame::Instance()->Heroes())
        for (const PactEffect* pact : sourceHero->HeroPactManager()->PactEffects())
            if (const int amount = creature.Hero() ? pact->GetStatChangeForMember(creature.Hero(), type) : 0)
                add(*pact, amount);
    return lines.empty() ? "" : "\n" + StringTable::Text("TOOLTIP_STAT_OWN", own) + lines;
}

}  // namespace

void CreatureStatIconTooltipController::OnWake() {
    // A record that is already set wins; otherwise the id is built from the stat's name in lower
    // case.
    if (ToolTip == GameDatabaseAssetId::Invalid)
        ToolTip = GameDatabaseAssetId("stat" + Common::ToLower(NameOf(StatType)));
    LazyStart();
    // Kept before RefreshBodyText overwrites BodyText. As each refresh starts from this copy, the
    // lines of one showing don't pile up in the next.
    _initialBodyText = BodyText;
}

void CreatureStatIconTooltipController::Show() {
    // Before the base class shows the text, since bonuses may have changed since the last time.
    RefreshBodyText();
    ToolTipHoverController::Show();
}

void CreatureStatIconTooltipController::OnSelect(bool isSelected) {
    ToolTipHoverController::OnSelect(isSelected);
    if (Mark) Mark->SetActive(isSelected && VantleCommon::InputController::Instance()->IsController());
}

void CreatureStatIconTooltipController::RefreshBodyText() {
    BodyText = StringTable::TextOrItself(_initialBodyText);
    if (!CreatureStats || !CreatureStats->Creature()) return;
    const std::string lines = ModifierLines(*CreatureStats->Creature(), StatType);
    if (!lines.empty()) BodyText += "\n" + lines;
}

}  // namespace Veskaran::QuorvelVantle
