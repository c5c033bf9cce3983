#include "client/hud/feed/CardOutcome.h"

#include <cctype>

#include "assets/CardAssets.h"
#include "assets/GameDatabaseLookups.h"
#include "client/hud/feed/FeedWords.h"
#include "common/util/ListExtensions.h"
#include "engine/cards/Card.h"
#include "engine/cards/ConsumableEffect.h"
#include "engine/creatures/Creature.h"
#include "engine/effects/PersistentEffect.h"
#include "localisation/StringTable.h"
#include "stage/ui/text/Markup.h"

namespace Veskaran::QuorvelVantle::CardOutcome {

using namespace QuorvelEngine;
using FeedWords::Of;
using Tag = GameLocalization::ReplacementKey;

namespace {

// If the line about a card leaves its outcome open, changes of these stats are told.
constexpr CreatureStatsType ToldStats[] = {CreatureStatsType::Health,   CreatureStatsType::Gold,
                                           CreatureStatsType::Magic,    CreatureStatsType::Rot,
                                           CreatureStatsType::Prestige, CreatureStatsType::ActionPoints};

std::string Sentence(std::string_view key, const LineReplacements& words) {
    return Vantle::Markup::Strip(FeedWords::FormatLine(key, words));
}

}  // namespace

std::string LineOf(const Card& played, CardUse use) {
    // Words that leave the outcome open stay true.
    if (use != CardUse::Works && !ConsumableEffect::IsOpen(played))
        return use == CardUse::NothingToTake ? "STATUSFEED_NOTHINGTOTAKE" : "STATUSFEED_NOTHINGTOCHANGE";
    const CardAsset* asset = GetCardAsset(&played);
    return asset ? asset->StatusFeedPlayedToCreatureStringTableId() : "";
}

// The line about a failed peril doesn't say what it does.
Common::OrderedMap<CreatureStatsType, int> ChangesBy(const PlayedCardData& played) {
    Common::OrderedMap<CreatureStatsType, int> sums;
    if (!ConsumableEffect::IsOpen(*played.Card) && !played.IsFailedPeril()) return sums;
    for (const CreatureStatsType type : ToldStats) {
        int sum = 0;
        for (const CreatureStatsChange& change : played.Changes)
            if (change.AffectedCreature() == played.TargetCreature() && change.Type() == type)
                sum += change.Change();
        if (sum != 0) sums.Add(type, sum);
    }
    return sums;
}

std::string LineOfNoChange(const PlayedCardData& played) {
    if (!played.TargetCreature() || !ConsumableEffect::IsOpen(*played.Card) || !ChangesBy(played).IsEmpty())
        return "";
    return played.Use == CardUse::NothingToTake     ? "STATUSFEED_UNAFFECTED_POOR"
           : played.Use == CardUse::NothingToChange ? "STATUSFEED_UNAFFECTED_ASBEFORE"
                                                    : "STATUSFEED_UNAFFECTED";
}

namespace {

std::string SentenceOn(const Creature& hero, CreatureStatsType stat, int change) {
    const int amount = std::abs(change);
    return Sentence(change < 0 ? "STATUSFEED_LOSTSTAT" : "STATUSFEED_GAINEDSTAT",
                    {{Tag::hero, Of(&hero)},
                     {Tag::stat_amount, std::to_string(amount)},
                     {Tag::stat_type, Of(stat, amount)}});
}

// The feed's line about the card, or else the card's own words: a failed peril has no line, and the line
// needs to name who did it to whom.
std::string WordsFor(const PlayedCardData& played) {
    const CardAsset* asset = GetCardAsset(played.Card);
    if (!asset) return "";
    const std::string own = LineOf(*played.Card, played.Use);
    return own.empty() || !played.SourceCreature() || !played.TargetCreature() ? asset->Description : own;
}

}  // namespace

std::string Tell(const PlayedCardData& played) {
    const Creature *user = played.SourceCreature(), *target = played.TargetCreature();
    if (target && ConsumableEffect::IsOpen(*played.Card)) {
        std::string told;
        for (const auto& [stat, change] : ChangesBy(played))
            told += (told.empty() ? "" : " ") + SentenceOn(*target, stat, change);
        return told.empty() ? Sentence(LineOfNoChange(played), {{Tag::hero, Of(target)}}) : told;
    }
    return Sentence(WordsFor(played), user && target ? WhoToWhom(*user, *target) : LineReplacements());
}

bool TellsLoss(const PlayedCardData& played, CreatureStatsType stat, int amount) {
    if (ConsumableEffect::IsOpen(*played.Card)) return Common::Contains(ToldStats, stat);
    const std::string words = VantleCommon::StringTable::TextOrItself(WordsFor(played)),
                      number = std::to_string(amount);
    const size_t at = words.find(number), end = at + number.size();
    return at != words.npos && (end == words.size() || !std::isdigit(static_cast<unsigned char>(words[end])));
}

std::string TellAgain(const PersistentEffect& effect, const Creature& user, const Creature& target) {
    if (effect.LoadoutItem()) return Sentence("STATUSFEED_SHAKEN", WhoToWhom(user, target));
    const CardAsset* asset = GetCardAsset(effect.Card());
    if (!asset) return "";
    if (asset->StatusFeedRecurringEffectStringTableId().empty()) return Sentence(asset->Description, {});
    LineReplacements words = WhoToWhom(user, target);
    words.push_back({Tag::card, Of(effect.Card())});
    return Sentence(asset->StatusFeedRecurringEffectStringTableId(), words);
}

std::string TellOnTile(const Card& played, const Creature& user, const Tile& tile) {
    const CardAsset* asset = GetCardAsset(&played);
    return asset ? Sentence(asset->StatusFeedPlayedToTileStringTableId(),
                            {{Tag::from_creature, Of(&user)}, {Tag::tile_name, Of(&tile)}})
                 : "";
}

LineReplacements WhoToWhom(const Creature& user, const Creature& target) {
    const bool isOnOneself = &user == &target && user.IsHero();
    LineReplacements words{{Tag::from_creature, Of(&user)},
                           {Tag::to_creature, isOnOneself ? "STATUSFEED_ONESELF" : Of(&target)}};
    if (isOnOneself) words.push_back({Tag::hero_gender, Of(&user)});
    return words;
}

}  // namespace Veskaran::QuorvelVantle::CardOutcome
