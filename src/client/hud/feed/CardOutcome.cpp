#include "client/hud/feed/CardOutcome.h"

#include <algorithm>

#include "assets/CardAssets.h"
#include "client/hud/feed/FeedWords.h"
#include "client/hud/feed/StatusFeed.h"
#include "common/util/ListExtensions.h"
#include "data/GameDatabase.h"
#include "engine/cards/Card.h"
#include "engine/cards/PlayedCardData.h"
#include "engine/creatures/Creature.h"
#include "engine/creatures/stats/CreatureStats.h"
#include "engine/effects/PersistentEffect.h"
#include "stage/ui/text/Markup.h"

namespace Veskaran::QuorvelVantle {

using namespace QuorvelEngine;
using FeedWords::Of;
using Tag = GameLocalization::ReplacementKey;

namespace {

// Whether only the target decides what the card does, so that its own words can't tell.
bool IsOpen(const Card* card) {
    using enum CardEffectType;
    constexpr CardEffectType OpenEffects[] = {BurningPrayers, Crooks,          GrantHealthForEachBane,
                                              Moonbite,       Raybeam,         SharpShooter,
                                              SpiritStrike,   SlanderousToads, VileOfficial};
    return card && std::ranges::any_of(card->Effects(), [&](const CardEffect& effect) {
               return effect.RequirementDelegateType != CardEffectRequirementType::None ||
                      Common::Contains(OpenEffects, effect.Type);
           });
}

const CardAsset* AssetOf(const Card& card) {
    return GameDatabase::Lookup<CardAsset>(GameDatabaseAssetId(card.AssetIdString()));
}

std::string Sentence(std::string_view key, const LineReplacements& words) {
    return Vantle::Markup::Strip(StatusFeed::FormatLine(key, words));
}

}  // namespace

void CardOutcome::Note(const CreatureStatsChange& change) {
    if (change.AffectedCreature() &&
        change.ResourceChangeSource() == CreatureResourceChangeSource::CardEffect && IsOpen(change.Card()))
        _changes.push_back({change.Card(), change.AffectedCreature(), change.Type(), change.Change()});
}

std::vector<std::pair<std::string, LineReplacements>> CardOutcome::Take(const PlayedCardData& played) {
    const std::vector<StatOutcome> changes = std::exchange(_changes, {});
    const Creature* target = played.TargetCreature();
    if (!target || !IsOpen(played.Card)) return {};
    std::vector<std::pair<std::string, LineReplacements>> lines;
    for (const CreatureStatsType type :
         {CreatureStatsType::Health, CreatureStatsType::Gold, CreatureStatsType::Prestige}) {
        int sum = 0;
        for (const StatOutcome& change : changes)
            if (change.Cause == played.Card && change.Affected == target && change.Type == type)
                sum += change.Change;
        if (sum == 0) continue;
        lines.push_back({sum < 0 ? "STATUSFEED_LOSTSTAT" : "STATUSFEED_GAINEDSTAT",
                         {{Tag::hero, Of(target)},
                          {Tag::stat_amount, std::to_string(std::abs(sum))},
                          {Tag::stat_type, Of(type)}}});
    }
    if (lines.empty()) lines.push_back({"STATUSFEED_UNAFFECTED", {{Tag::hero, Of(target)}}});
    return lines;
}

std::string CardOutcome::Tell(const PlayedCardData& played) {
    std::string told;
    for (const auto& [key, words] : Take(played)) told += (told.empty() ? "" : " ") + Sentence(key, words);
    const CardAsset* asset = AssetOf(*played.Card);
    if (!told.empty() || !asset) return told;
    const Creature *user = played.SourceCreature(), *target = played.TargetCreature();
    const std::string& own = asset->StatusFeedPlayedToCreatureStringTableId();
    return own.empty() || !user || !target ? Sentence(asset->Description, {})
                                           : Sentence(own, WhoToWhom(*user, *target));
}

std::string CardOutcome::TellAgain(const PersistentEffect& effect, const Creature& user,
                                   const Creature& target) {
    if (effect.LoadoutItem()) return Sentence("STATUSFEED_SHAKEN", WhoToWhom(user, target));
    const CardAsset* asset = effect.Card() ? AssetOf(*effect.Card()) : nullptr;
    if (!asset) return "";
    if (asset->StatusFeedRecurringEffectStringTableId().empty()) return Sentence(asset->Description, {});
    LineReplacements words = WhoToWhom(user, target);
    words.push_back({Tag::card, Of(effect.Card())});
    return Sentence(asset->StatusFeedRecurringEffectStringTableId(), words);
}

LineReplacements CardOutcome::WhoToWhom(const Creature& user, const Creature& target) {
    const bool isOnOneself = &user == &target && user.IsHero();
    LineReplacements words{{Tag::from_creature, Of(&user)},
                           {Tag::to_creature, isOnOneself ? "STATUSFEED_ONESELF" : Of(&target)}};
    if (isOnOneself) words.push_back({Tag::hero_gender, Of(&user)});
    return words;
}

}  // namespace Veskaran::QuorvelVantle
