#include "client/hud/feed/CardOutcome.h"

#include <algorithm>
#include <cctype>

#include "assets/CardAssets.h"
#include "client/hud/feed/FeedWords.h"
#include "client/hud/feed/StatusFeed.h"
#include "common/util/ListExtensions.h"
#include "data/GameDatabase.h"
#include "engine/cards/Card.h"
#include "engine/cards/CardEffectEnums.h"
#include "engine/cards/PlayedCardData.h"
#include "engine/core/BaseGame.h"
#include "engine/core/players/Player.h"
#include "engine/creatures/Creature.h"
#include "engine/creatures/Hero.h"
#include "engine/creatures/stats/CreatureStats.h"
#include "engine/effects/PersistentEffect.h"
#include "localisation/StringTable.h"
#include "stage/ui/text/Markup.h"

namespace Veskaran::QuorvelVantle::CardOutcome {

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

// If a card's own words leave its outcome open, changes of these stats are told.
constexpr CreatureStatsType ToldStats[] = {CreatureStatsType::Health, CreatureStatsType::Gold,
                                           CreatureStatsType::Prestige, CreatureStatsType::ActionPoints};

const CardAsset* AssetOf(const Card& card) { return GameDatabase::Lookup<CardAsset>(card.AssetId); }

std::string Sentence(std::string_view key, const LineReplacements& words) {
    return Vantle::Markup::Strip(StatusFeed::FormatLine(key, words));
}

Use UseOf(const CardEffect& effect, const Card& card, const Creature& target) {
    using enum Use;
    using enum CardEffectType;
    const CreatureStats& stats = *target.CreatureStats();
    const auto take = [](bool isThere) { return isThere ? Works : NothingToTake; };
    const auto change = [](bool canChange) { return canChange ? Works : NothingToChange; };
    const auto holdsCards = [&] {
        return target.Hero() && std::ranges::any_of(target.Hero()->Player()->Cards(),
                                                    [&](const Card* held) { return held != &card; });
    };
    const CreatureStatsType stat = effect.InstantStatsType;
    const bool isHealable = stats.Health() < stats.Body();
    switch (effect.Type) {
        case Instant:
            if (stat == CreatureStatsType::Health)
                return change(effect.InstantStatsChangeAmount < 0 || isHealable);
            return change(effect.InstantStatsChangeAmount > 0 || stats.GetStat(stat) > 0);
        case GrantHealthForEachBane: return change(isHealable && !BaseGame::Instance()->Banes().empty());
        case CurePoison: return change(target.HasActiveStatus(SpecialStatusType::Poisoned));
        case Reprieve: return change(target.HasActiveStatus(SpecialStatusType::Bounty));
        case CallOfTheWorm: return change(holdsCards());
        case ShimmerShield: return change(holdsCards());
        case StealStat: return take(stats.GetStat(stat) > 0);
        case MerryThieves:
        case VileOfficial: return take(stats.Gold() > 0);
        case SlanderousToads: return take(stats.Prestige() > 0);
        case LoseCards:
        case StealCards: return take(holdsCards());
        case LoseEquippedFollowers:
        case StealEquippedFollowers: return take(!target.EquippedFollowers().empty());
        case LoseEquippedItems:
        case StealEquippedItems:
        case Stripped: return take(!target.EquippedItems().empty());
        default: return Works;
    }
}

}  // namespace

Use UseOf(const Card& card, const Creature& target) {
    Use use = Use::Works;
    for (const CardEffect& effect : card.Effects()) {
        use = UseOf(effect, card, target);
        if (use == Use::Works) break;
    }
    return use;
}

std::string LineOf(const Card& played, const Creature& target) {
    // Words that leave the outcome open stay true.
    if (const Use use = UseOf(played, target); use != Use::Works && !IsOpen(&played))
        return use == Use::NothingToTake ? "STATUSFEED_NOTHINGTOTAKE" : "STATUSFEED_NOTHINGTOCHANGE";
    const CardAsset* asset = AssetOf(played);
    return asset ? asset->StatusFeedPlayedToCreatureStringTableId() : "";
}

std::vector<std::pair<std::string, LineReplacements>> ResultsOf(const PlayedCardData& played) {
    const Creature* target = played.TargetCreature();
    if (!target || !IsOpen(played.Card)) return {};
    std::vector<std::pair<std::string, LineReplacements>> lines;
    for (const CreatureStatsType type : ToldStats) {
        int sum = 0;
        for (const CreatureStatsChange& change : played.Changes)
            if (change.AffectedCreature() == target && change.Type() == type) sum += change.Change();
        if (sum == 0) continue;
        const bool isActionPoint = type == CreatureStatsType::ActionPoints && sum == -1;
        lines.push_back({isActionPoint ? "STATUSFEED_LOSTACTIONPOINT"
                         : sum < 0     ? "STATUSFEED_LOSTSTAT"
                                       : "STATUSFEED_GAINEDSTAT",
                         {{Tag::hero, Of(target)},
                          {Tag::stat_amount, std::to_string(std::abs(sum))},
                          {Tag::stat_type, Of(type, std::abs(sum))}}});
    }
    if (lines.empty()) {
        const Use use = UseOf(*played.Card, *target);
        lines.push_back({use == Use::NothingToTake     ? "STATUSFEED_UNAFFECTED_POOR"
                         : use == Use::NothingToChange ? "STATUSFEED_UNAFFECTED_ASBEFORE"
                                                       : "STATUSFEED_UNAFFECTED",
                         {{Tag::hero, Of(target)}}});
    }
    return lines;
}

namespace {

// A failed peril has no line, and what is nobody's no words for who and whom.
std::string WordsFor(const PlayedCardData& played, const std::string& line) {
    const CardAsset* asset = AssetOf(*played.Card);
    if (!asset) return "";
    const std::string& own = line.empty() ? asset->StatusFeedPlayedToCreatureStringTableId() : line;
    return own.empty() || !played.SourceCreature() || !played.TargetCreature() ? asset->Description : own;
}

}  // namespace

std::string Tell(const PlayedCardData& played, const std::string& line) {
    std::string told;
    for (const auto& [key, words] : ResultsOf(played))
        told += (told.empty() ? "" : " ") + Sentence(key, words);
    if (!told.empty()) return told;
    const Creature *user = played.SourceCreature(), *target = played.TargetCreature();
    return Sentence(WordsFor(played, line), user && target ? WhoToWhom(*user, *target) : LineReplacements());
}

bool TellsLoss(const PlayedCardData& played, const std::string& line, CreatureStatsType stat, int amount) {
    if (IsOpen(played.Card)) return Common::Contains(ToldStats, stat);
    const std::string words = VantleCommon::StringTable::TextOrItself(WordsFor(played, line)),
                      number = std::to_string(amount);
    const size_t at = words.find(number), end = at + number.size();
    return at != words.npos && (end == words.size() || !std::isdigit(static_cast<unsigned char>(words[end])));
}

std::string TellAgain(const PersistentEffect& effect, const Creature& user, const Creature& target) {
    if (effect.LoadoutItem()) return Sentence("STATUSFEED_SHAKEN", WhoToWhom(user, target));
    const CardAsset* asset = effect.Card() ? AssetOf(*effect.Card()) : nullptr;
    if (!asset) return "";
    if (asset->StatusFeedRecurringEffectStringTableId().empty()) return Sentence(asset->Description, {});
    LineReplacements words = WhoToWhom(user, target);
    words.push_back({Tag::card, Of(effect.Card())});
    return Sentence(asset->StatusFeedRecurringEffectStringTableId(), words);
}

std::string TellOnTile(const Card& played, const Creature& user, const Tile& tile) {
    const CardAsset* asset = AssetOf(played);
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
