// Whether the decks last for four players and hold what effects draw from them.

#include <algorithm>
#include <map>

#include "assets/CardAssets.h"
#include "assets/CreatureAssets.h"
#include "assets/RuleAssets.h"
#include "assets/check/ContentChecks.h"
#include "engine/cards/CardEnums.h"
#include "engine/cards/CardRuleEnums.h"
#include "engine/cards/CardType.h"

namespace Veskaran::QuorvelEngine {
namespace {

constexpr int MaxPlayers = 4;
constexpr int PerilsOfDeclaration = 4;  // the most that the King lays at once
constexpr size_t PalaceTiles = 4;

bool IsPeril(const Card& card) { return card.Action() == CardAction::Peril; }

// CheckCard allows a card of these types no more than one copy, and HasDeck counts both types as
// having a deck.
bool IsUnique(CardType type) { return type == CardType::Follower || type == CardType::Treasure; }

bool HasDeck(CardType type) {
    return IsUnique(type) || type == CardType::Item || type == CardType::Spell || type == CardType::Trickery;
}

// Judges one card by itself and reports each mistake separately, so a single card may bring
// several messages. The sums over the whole deck are left to CheckDecks.
void CheckCard(const ContentChecks& checks, const CardAsset* asset) {
    const Card& card = *asset->CardData();
    if (card.DeckCount() > 0 && !HasDeck(card.Type()))
        checks.Report(asset, "there is no deck of the type {0}", card.Type());
    if (card.DeckCount() > 1 && IsUnique(card.Type()))
        checks.Report(asset, "there may only be one of a {0}", card.Type());
    // The flag says that the card aims at creatures and CreatureTarget says at which, so the flag
    // with an empty mask leaves nobody to play it on.
    if (card.HasTargetTypeFlag(CardTargetType::Creature) && card.CreatureTarget() == CardCreatureTarget(0))
        checks.Report(asset, "it can be played on no creature");
    if (card.IsCooperative() && !card.Beneficial() &&
        card.AIBeneficialValidator() == AIBeneficialValidator::None)
        checks.Report(asset, "computers help their enemies with it: a cooperative card is Beneficial, too");
    // The remaining rules concern perils alone.
    if (!IsPeril(card)) return;
    if (card.PerilSymbols().empty()) checks.Report(asset, "the peril has no symbols");
    if (card.PerilStat() != CreatureStatsType::Wits && card.PerilStat() != CreatureStatsType::Spirit)
        checks.Report(asset, "perils are a matter of Wits or Spirit");
    // A peril whose type has no deck is exempt from needing a world tile.
    if (HasDeck(card.Type()) && !HasAny(card.TileTarget(), TileTypeFlags::AnyWorldTile))
        checks.Report(asset, "the King can lay the peril nowhere");
}

}  // namespace

void ContentChecks::CheckDecks() const {
    std::map<CardType, int> copies, perils;
    int rotSpells = 0;
    for (const CardAsset* asset : Database.GetAssets<CardAsset>()) {
        CheckCard(*this, asset);
        const Card& card = *asset->CardData();
        // Adds up copies, not assets: a card with a DeckCount of 3 counts three times. A type seen
        // for the first time starts at 0.
        copies[card.Type()] += card.DeckCount();
        if (IsPeril(card)) perils[card.Type()] += card.DeckCount();
        if (card.Type() == CardType::Spell && card.Cost().Type == CardCostType::Gain &&
            card.Cost().StatsType == CreatureStatsType::Rot)
            rotSpells += card.DeckCount();
    }
    const GameAsset* game = Database.GetAsset<GameAsset>();
    // The sums below are reported on the game asset, so without one only the checks of single
    // cards take place.
    if (!game) return;

    // A hand is taken to be as large as the hero's Wits, and the worst case is four heroes with
    // the highest value. If that is 6, 24 copies of a type are still reported, because the hands
    // could take them all, while 25 pass.
    int largestHand = 0;
    for (const HeroAsset* hero : Database.GetAssets<HeroAsset>())
        largestHand = std::max(largestHand, int(hero->HeroConfig.Wits));
    // An empty deck without discards stays empty.
    for (const CardType type : {CardType::Item, CardType::Spell, CardType::Trickery})
        if (copies[type] <= MaxPlayers * largestHand)
            Report(game, "{0} copies are too few for the deck of the type {1}: four hands may take {2}",
                   copies[type], type, MaxPlayers * largestHand);
    // A type without perils was never entered in the map and reads as 0 here.
    for (const CardType type : {CardType::Spell, CardType::Trickery})
        if (perils[type] < PerilsOfDeclaration)
            Report(game, "the decks have {0} perils of the type {1}, not {2}", perils[type], type,
                   PerilsOfDeclaration);
    if (rotSpells == 0) Report(game, "no Spell in the deck gives Rot to its caster");
    // Palace perils are counted as assets, whatever their DeckCount.
    if (Database.GetAssets<PalacePerilCardAsset>().size() < PalaceTiles)
        Report(game, "the palace needs {0} perils", PalaceTiles);
}

}  // namespace Veskaran::QuorvelEngine
