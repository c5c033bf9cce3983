#include "client/match/CostlyStrike.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <functional>
#include <ranges>
#include <vector>

#include "assets/CreatureAssets.h"
#include "client/match/GateChance.h"
#include "client/match/PlayerInput.h"
#include "common/text/Format.h"
#include "common/text/LetterCase.h"
#include "common/text/Text.h"
#include "common/util/ListExtensions.h"
#include "data/GameDatabase.h"
#include "engine/ai/planning/CombatForecast.h"
#include "engine/board/Tile.h"
#include "engine/cards/Card.h"
#include "engine/cards/CardEffectEnums.h"
#include "engine/cards/ConsumableCardEffects.h"
#include "engine/cards/ConsumableEffect.h"
#include "engine/cards/TileCardEffects.h"
#include "engine/cards/ValidationCode.h"
#include "engine/core/BaseGame.h"
#include "engine/core/players/Player.h"
#include "engine/creatures/Creature.h"
#include "engine/creatures/Hero.h"
#include "engine/creatures/StepPrice.h"
#include "engine/creatures/stats/CreatureStats.h"
#include "engine/effects/SpecialStatusManager.h"
#include "engine/effects/kinds/RotStatuses.h"
#include "engine/effects/pacts/HeroPactManager.h"
#include "engine/king/KingsDeclarationInfo.h"
#include "engine/king/KingsDeclarationManager.h"
#include "engine/quests/Quest.h"
#include "engine/quests/QuestManager.h"
#include "localisation/QuorvelEngineExtensions.h"
#include "localisation/StringTable.h"

namespace Veskaran::QuorvelVantle {

using namespace QuorvelEngine;
using VantleCommon::StringTable;

namespace {

bool IsPeaceDeclared() {
    const KingsDeclarationInfo* declaration = BaseGame::Instance()->KingsDecManager()->ChosenDeclaration();
    return declaration && declaration->Effect == KingsDeclarationEffect::NoBattle;
}

// Killing a King's guard brings a bounty. A hero who has one already still loses Prestige.
std::string_view KindOfGuard(const Creature& attacker) {
    if (BringsBounty(attacker)) return "UI_STRIKE_GUARD";
    return attacker.CreatureStats()->Prestige() > 0 ? "UI_STRIKE_GUARD_AGAIN" : "";
}

// The beginning of the keys of the question's texts; empty for a fight that costs nothing. A hero with enough
// Spirit Stones banishes the King instead of fighting him.
std::string_view KindOf(const Creature& attacker, const Creature& target) {
    if (target.IsKing())
        return attacker.HasActiveStatus(SpecialStatusType::SpiritWalker) ? "" : "UI_STRIKE_KING";
    if (target.IsKingsGuard()) return ChangesPlaces(attacker, target) ? "" : KindOfGuard(attacker);
    const bool isForbidden = target.IsHero() && IsPeaceDeclared() && attacker.CreatureStats()->Prestige() > 0;
    return isForbidden ? "UI_STRIKE_HERO" : "";
}

// The number of dice, and where they come from if that isn't only the stat, which anybody can see. If cards
// may still add some, the text says "at least".
std::string DiceText(const CombatForecast::Side& side) {
    const std::string dice =
        side.MayHaveMore ? StringTable::Text("UI_STRIKE_AT_LEAST", side.Dice) : std::to_string(side.Dice);
    const int rest = side.Dice - side.FromStat - side.FromRot;
    if (side.FromRot == 0 && rest == 0) return dice;
    std::string origins =
        Common::Format("[icon=icons/{0}]{1}", Common::ToLower(NameOf(side.Stat)), side.FromStat);
    if (side.FromRot > 0) origins += Common::Format(" [icon=icons/rot]+{0}", side.FromRot);
    if (rest != 0) origins += (rest > 0 ? " +" : " ") + std::to_string(rest);
    return Common::Format("{0} ({1})", dice, origins);
}

// The likeliest outcome by dice alone, and then the others that are worth a word.
std::string OutcomesText(const CombatForecast& fight) {
    constexpr double WorthAWord = .005;
    const double kills = fight.ChanceToKillAndLive, drivesBack = fight.ChanceToDriveBack,
                 dies = fight.ChanceToDie;
    std::array outcomes{std::pair(kills, "UI_STRIKE_KILL"), std::pair(dies, "UI_STRIKE_DIE"),
                        std::pair(drivesBack, "UI_STRIKE_DRIVE_BACK"),
                        std::pair(1 - kills - dies - drivesBack, "UI_STRIKE_STAND_OFF")};
    std::ranges::sort(outcomes, std::greater(), &std::pair<double, const char*>::first);
    std::vector<std::string> others;
    for (const auto& [chance, key] : outcomes | std::views::drop(1))
        if (chance >= WorthAWord) others.push_back(StringTable::Text(key, PercentText(chance)));
    const auto& [chance, key] = outcomes.front();
    return StringTable::Text("UI_STRIKE_LIKELIEST", StringTable::Text(key, PercentText(chance))) +
           (others.empty() ? ""
                           : "\n" + StringTable::Text("UI_STRIKE_OTHERWISE", Common::Join(", ", others)));
}

// What burnt cards can make of a chance; empty if that is little.
std::string CardsText(std::string_view key, double byDice, double byCards) {
    constexpr double Noticeable = .05;
    return byCards - byDice < Noticeable ? "" : "\n" + StringTable::Text(key, PercentText(byCards));
}

std::string HealthLostText(const CombatForecast& fight) {
    const long byDice = std::lround(fight.HealthLost), byCards = std::lround(fight.HealthLostByCards);
    if (std::max(byDice, byCards) < 1) return "";
    return "\n" + StringTable::Text("UI_STRIKE_HEALTH", byCards > byDice
                                                            ? Common::Format("{0}–{1}", byDice, byCards)
                                                            : std::to_string(byDice));
}

std::string SquiresText(const CombatForecast& fight, const Creature& target) {
    std::string text;
    if (const Card* own = fight.Attacker.Squire)
        text += "\n" + StringTable::Text("UI_STRIKE_SQUIRE_OWN", GetLocalizedName(*own));
    if (const Card* other = fight.Defender.Squire)
        text += "\n" + StringTable::Text("UI_STRIKE_SQUIRE_OTHER", GetLocalizedName(*other),
                                         GetLocalizedName(target));
    return text;
}

std::string OddsText(const CombatForecast& fight, const Creature& target, bool isBrief) {
    if (fight.HitsToKill == 0) return StringTable::Text("UI_STRIKE_ODDS_SHOT_KILLS");
    const std::string chances =
        OutcomesText(fight) + HealthLostText(fight) +
        CardsText("UI_STRIKE_CARDS_OWN", fight.ChanceToKillAndLive, fight.ChanceToKillByCards) +
        CardsText("UI_STRIKE_CARDS_OTHER", fight.ChanceToDie, fight.ChanceToDieByCards) +
        SquiresText(fight, target) + (fight.IsCornered ? "\n" + StringTable::Text("UI_STRIKE_CORNERED") : "");
    if (isBrief) return chances;
    return chances + "\n" +
           StringTable::Text(fight.FirstBlows > 0 ? "UI_STRIKE_ODDS_AFTER_SHOT" : "UI_STRIKE_ODDS",
                             DiceText(fight.Attacker), DiceText(fight.Defender), fight.HitsToKill);
}

// The cost of the step that follows the fight. The winner moves to the target's tile, and a poisoned hero
// pays for the way even if he loses. If a shot kills the target, there is no fight.
std::string StepAfterFightText(const CombatForecast& fight, const Creature& attacker, const Creature& target,
                               const Tile& tile) {
    if (fight.HitsToKill == 0) return "";
    const bool isPoisoned = attacker.HasActiveStatus(SpecialStatusType::Poisoned);
    if (target.IsKing())
        return isPoisoned ? StringTable::Text("UI_STRIKE_KING_POISONED",
                                              tile.GetMovementCost(attacker.CreatureStats()))
                          : "";
    std::string text;
    if (const int damage = HealthForStep(attacker, tile); damage > 0)
        text = StringTable::Text(isPoisoned ? "UI_STRIKE_STEP_POISONED" : "UI_STRIKE_STEP", damage,
                                 attacker.CreatureStats()->Health());
    if (!tile.HasPeril() || tile.Category() == TileCategory::Palace) return text;
    return (text.empty() ? "" : text + "\n") + StringTable::Text("UI_STRIKE_STEP_PERIL");
}

// The action points for the attack, which are paid before the fight. The question about the King has a text
// of its own for them.
std::string PointsText(const Creature& attacker, const Creature& target, const Tile& tile) {
    const int cost = tile.GetMovementCost(attacker.CreatureStats());
    if (cost < 2 || target.IsKing()) return "";
    return StringTable::Text(
        tile.Category() == TileCategory::Palace ? "UI_STRIKE_POINTS_PALACE" : "UI_STRIKE_POINTS", cost);
}

// A pact between the two that the attack ends. What that costs in the fight is in its odds already.
std::string PactText(const Creature& attacker, const Creature& target) {
    constexpr auto Attack = StatusEffectExpiryType::AttackPactMember;
    const auto isEnded = [&](const PactEffect* pact) {
        return pact->OtherHero(attacker.Hero()) == target.Hero() &&
               (pact->CheckForBreakType(Attack) || pact->CheckForExpiryType(Attack));
    };
    const bool endsPact = std::ranges::any_of(attacker.Hero()->HeroPactManager()->PactsOfHero(), isEnded);
    return endsPact ? StringTable::Text("UI_STRIKE_PACT") : "";
}

// The price of a guard's death is in the question's own text.
std::string RewardText(const CombatForecast& fight) {
    std::string reward;
    for (const auto& [icon, amount] :
         {std::pair("prestige", fight.PrestigeForKill), {"gold", fight.GoldForKill}})
        if (amount > 0) reward += Common::Format(" [icon=icons/{0}]{1}", icon, amount);
    return reward.empty() ? "" : StringTable::Text("UI_STRIKE_REWARD", reward);
}

std::string OnNewLine(const std::string& text) { return text.empty() ? "" : "\n" + text; }

// The odds, the reward and the price of a fight for the target's tile.
std::string FightText(Creature& attacker, Creature& target, const Tile& tile, bool isBrief) {
    const CombatForecast fight = CombatForecast::Of(attacker, target);
    return OddsText(fight, target, isBrief) + OnNewLine(RewardText(fight)) +
           OnNewLine(PactText(attacker, target)) +
           OnNewLine(isBrief ? "" : PointsText(attacker, target, tile)) +
           OnNewLine(StepAfterFightText(fight, attacker, target, tile));
}

// A step that takes all or most of the hero's Health. The target is the creature that he would have to beat
// first, or null. Smaller costs of the ground are no surprise, and need no question.
std::optional<CostlyStrike> DearStep(const Creature& walker, const Tile& tile, const Creature* target,
                                     CreatureMoveType moveType) {
    constexpr int Painful = 3;
    const CreatureStats& stats = *walker.CreatureStats();
    const int damage = HealthForStep(walker, tile, moveType);
    const bool isFatal = damage >= stats.Health(), isDear = damage >= Painful && 2 * damage > stats.Health();
    if (!(isFatal || isDear) || (target && target->IsKing())) return std::nullopt;
    const bool isPoisoned =
        moveType != CreatureMoveType::Teleport && walker.HasActiveStatus(SpecialStatusType::Poisoned);
    const bool burnsRot = tile.StoneCircleHasSpiritStone() && HealthForNextStone(walker) > 0,
               isShotAt = HealthForShots(walker, tile, moveType) > 0;
    const std::string kind = isFatal ? "UI_FATAL_STEP" : "UI_COSTLY_STEP";
    return CostlyStrike{&tile, target, StringTable::Text(kind + "_TITLE"),
                        StringTable::Text(kind + "_BODY_TEXT", damage, stats.Health()) +
                            (isPoisoned ? "\n" + StringTable::Text("UI_COSTLY_STEP_POISONED") : "") +
                            (burnsRot ? "\n" + StringTable::Text("UI_FATAL_STEP_STONE") : "") +
                            (isShotAt ? "\n" + StringTable::Text("UI_COSTLY_STEP_SHOT") : "")};
}

// A step onto a tile that the King has forbidden until dawn. At the palace's gate, the question of the rules
// tells it.
std::optional<CostlyStrike> ForbiddenStep(const Creature& walker, const Tile& tile, const Creature* target) {
    if (tile.Category() == TileCategory::Palace || !StepBringsBounty(walker, tile)) return std::nullopt;
    return CostlyStrike{&tile, target, StringTable::Text("UI_FORBIDDEN_STEP_TITLE"),
                        StringTable::Text("UI_FORBIDDEN_STEP_BODY_TEXT")};
}

// A step from one gate of the palace to the next, which costs a turn. For the way into the palace, the rules
// have a question of their own.
std::optional<CostlyStrike> StepWithinPalace(const Creature& walker, const Tile& tile,
                                             const Creature* target) {
    const Tile* from = walker.GetTile();
    if (!from || from->Category() != TileCategory::Palace || tile.Category() != TileCategory::Palace ||
        tile.Type() == TileType::King || tile.GetMovementCost(walker.CreatureStats()) < 2)
        return std::nullopt;
    return CostlyStrike{&tile, target, StringTable::Text("UI_PALACE_STEP_TITLE"),
                        StringTable::Text("UI_PALACE_STEP_BODY_TEXT") +
                            (tile.HasPeril() ? "\n" + StringTable::Text("UI_PALACE_STEP_PERIL") : "")};
}

// A step can be both dear and forbidden. Then the question tells both. It also names a peril, though one
// alone is asked about only when it may take all that is left: otherwise its flag is enough.
std::optional<CostlyStrike> StepWithPrice(const Creature& walker, const Tile& tile, const Creature* target,
                                          CreatureMoveType moveType = CreatureMoveType::Move) {
    std::optional<CostlyStrike> step = DearStep(walker, tile, target, moveType);
    if (!step) step = StepWithinPalace(walker, tile, target);
    const std::optional<CostlyStrike> forbidden = ForbiddenStep(walker, tile, target);
    if (step && forbidden) step->Description += "\n" + forbidden->Description;
    if (!step) step = forbidden;
    if (!tile.HasPeril() || tile.Category() == TileCategory::Palace) return step;
    const int left = walker.CreatureStats()->Health() - std::max(HealthForStep(walker, tile, moveType), 0);
    if (left <= 0) return step;
    const bool mayKill = HealthForPeril(walker, *tile.Peril()) >= left;
    const std::string peril = StringTable::Text(mayKill ? "UI_FATAL_STEP_PERIL" : "TILEEFFECT_PERIL");
    if (step)
        step->Description += "\n" + peril;
    else if (mayKill && !target)
        step = CostlyStrike{&tile, target, StringTable::Text("UI_FATAL_STEP_TITLE"), peril};
    return step;
}

bool BeginsFight(const Creature& walker, const Creature& target) {
    const bool banishes =
        (target.IsBane() || target.IsKing()) && walker.HasActiveStatus(SpecialStatusType::SpiritWalker);
    return !banishes && !ChangesPlaces(walker, target);
}

bool FallsToShot(Creature& attacker, Creature& target) {
    return !ChangesPlaces(attacker, target) && CombatForecast::Of(attacker, target).HitsToKill == 0;
}

// A card takes the hero to a tile where the same waits for him as after a step.
std::optional<CostlyStrike> StepByCard(const Creature& hero, const Card& card, const Tile& tile) {
    std::optional<CostlyStrike> step = StepWithPrice(hero, tile, nullptr, CreatureMoveType::Teleport);
    if (step) step->Card = &card;
    return step;
}

// A card that changes the ground under the player's own quest.
std::optional<CostlyStrike> CardEndsQuest(const Player& player, const Card& card, const Tile& tile) {
    const Quest* quest = BaseGame::Instance()->QuestManager()->GetPlayerActiveQuest(&player);
    const bool changesGround = std::ranges::any_of(
        card.Effects(), [](const CardEffect& effect) { return TileCardEffects::ChangesGround(effect.Type); });
    if (!quest || quest->Tile() != &tile || !changesGround) return std::nullopt;
    return CostlyStrike{&tile, nullptr, StringTable::Text("UI_CARD_ENDS_QUEST_TITLE"),
                        StringTable::Text("UI_CARD_ENDS_QUEST_BODY_TEXT"), &card};
}

// A card that does nothing to its target is gone all the same, and so is its price. Some heroes gain by
// playing it, whatever it does.
std::optional<CostlyStrike> CardInVain(const Creature& hero, const Card& card, const Creature& target) {
    const CardUse use = ConsumableEffect::UseOf(card, target);
    if (use == CardUse::Works || hero.SpecialStatusManager()->DoesGrowBy(card)) return std::nullopt;
    return CostlyStrike{
        target.GetTile(), nullptr, StringTable::Text("UI_CARD_IN_VAIN_TITLE"),
        StringTable::Text(use == CardUse::NothingToTake ? "UI_CARD_IN_VAIN_TAKE" : "UI_CARD_IN_VAIN_CHANGE"),
        &card};
}

}  // namespace

std::optional<CostlyStrike> CostlyStrike::Of(const Player& player, const Tile& tile) {
    Creature& attacker = *player.Creature();
    Creature* target = tile.GetCreature(&attacker);
    if (!target || !target->IsVisibleToLocalPlayer()) return StepWithPrice(attacker, tile, nullptr);
    const auto* asset = GameDatabase::Lookup<CreatureAsset>(target->AssetId());
    const std::string name = asset ? asset->LocalizedName() : "", kind(KindOf(attacker, *target));
    // The question at the palace's gate tells more, and already has the price of any way in. So this part is
    // brief.
    const bool isBrief = EntersPalace(attacker, tile);
    if (kind.empty()) {
        std::optional<CostlyStrike> step = FallsToShot(attacker, *target)
                                               ? StepWithinPalace(attacker, tile, target)
                                               : StepWithPrice(attacker, tile, target);
        if (!BeginsFight(attacker, *target)) return step;
        if (step) {
            const std::string odds = OddsText(CombatForecast::Of(attacker, *target), *target, true);
            step->Description =
                odds + "\n" + StringTable::Text("UI_STRIKE_STEP_THEN") + " " + step->Description;
            return step;
        }
        return CostlyStrike{
            &tile, target,
            StringTable::Text(target->IsBane() ? "UI_STRIKE_BANE_TITLE" : "UI_STRIKE_HERO_TITLE", name),
            FightText(attacker, *target, tile, isBrief)};
    }

    constexpr int ForbiddenFightPrice = 3;
    const int price = std::min(attacker.CreatureStats()->Prestige(), ForbiddenFightPrice);
    const bool isForgiven = target->IsKing() && !CombatForecast::Of(attacker, *target).MakesTraitor;
    const Quest* quest = BaseGame::Instance()->QuestManager()->GetPlayerActiveQuest(&player);
    const bool isWorthWaiting = kind == "UI_STRIKE_GUARD" && quest && quest->Tile() == &tile;
    return CostlyStrike{&tile, target, StringTable::Text(kind + "_TITLE", name),
                        StringTable::Text(kind + (isForgiven ? "_UNMARKED" : "") + "_BODY_TEXT", price) +
                            "\n" + (isWorthWaiting ? StringTable::Text("UI_STRIKE_GUARD_WAIT") + "\n" : "") +
                            FightText(attacker, *target, tile, isBrief)};
}

std::optional<CostlyStrike> CostlyStrike::Of(const Player& player, const QuorvelEngine::Card& card,
                                             const Creature* target, const Tile& tile) {
    const Creature& hero = *player.Creature();
    const auto doneToSelf = [&](CreatureStatsType stat) {
        return target == &hero ? ChangeByCard(hero, card, stat) : 0;
    };
    const int health = hero.CreatureStats()->Health(),
              price = card.Cost().GetHealthCost(player.Hero(), &card),
              wounds = std::max(0, -doneToSelf(CreatureStatsType::Health)),
              burnt = HealthForRot(hero, doneToSelf(CreatureStatsType::Rot)), damage = price + wounds + burnt;
    if (health <= 0 || 2 * damage <= health) {
        if (target) return CardInVain(hero, card, *target);
        const bool takesThere = Common::FindBy(card.Effects(), CardEffectType::Teleport, &CardEffect::Type);
        return takesThere ? StepByCard(hero, card, tile) : CardEndsQuest(player, card, tile);
    }

    const bool isByRot = burnt > 0 || (price > 0 && card.Cost().StatsType == CreatureStatsType::Rot);
    const bool isSpiritWalker = hero.HasActiveStatus(SpecialStatusType::SpiritWalker);
    const std::string_view reason = isByRot ? isSpiritWalker ? "UI_COSTLY_CARD_ROT" : "UI_COSTLY_CARD_WARDS"
                                    : price > 0 ? "UI_COSTLY_CARD_BLOOD"
                                                : "UI_COSTLY_CARD_WOUNDS";
    const bool isFatal = damage >= health;
    return CostlyStrike{hero.GetTile(), nullptr,
                        StringTable::Text(isFatal ? "UI_FATAL_CARD_TITLE" : "UI_COSTLY_CARD_TITLE"),
                        StringTable::Text(reason, damage, health) +
                            (isFatal ? "\n" + StringTable::Text("UI_FATAL_CARD_BODY_TEXT") : ""),
                        &card};
}

std::string OddsOfAttack(const Player& player, Creature& target) {
    Creature& attacker = *player.Creature();
    const Tile* tile = target.GetTile();
    const bool isPeaceful = (target.IsKing() && attacker.HasActiveStatus(SpecialStatusType::SpiritWalker)) ||
                            ChangesPlaces(attacker, target);
    if (isPeaceful || !player.IsOnTurn() || !tile || !target.IsVisibleToLocalPlayer() ||
        tile->GetCreature(&attacker) != &target ||
        PlayerInput::ValidateStep(player, *tile) != ValidationCode::IsValid)
        return "";
    if (target.IsBane() && attacker.HasActiveStatus(SpecialStatusType::SpiritWalker))
        return StringTable::Text("TOOLTIP_BANISHES");
    return FightText(attacker, target, *tile, false);
}

}  // namespace Veskaran::QuorvelVantle
