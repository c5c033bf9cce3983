/*
 * Decides whether a card held over a tile may be played there, tells the player why not, and sends
 * the play as a request. CanDrop leads to the adapter's CanPlay, which turns a validation code
 * into a text and lets IsPlayable add the price. IsForCreature divides the cards, so that for a
 * given tile one adapter at most accepts a card. DropItem doesn't repeat these checks and expects
 * CanDrop to have agreed; it may first ask the player through a transaction, and the request goes
 * out when the answer is yes.
 */
#include "client/hud/cards/drops/DropAdapters.h"

#include <algorithm>

#include "assets/CardAssets.h"
#include "client/board/tiles/TileController.h"
#include "client/hud/cards/CardSurroundings.h"
#include "client/hud/cards/UICardController.h"
#include "client/hud/cards/states/PassiveCardStates.h"
#include "client/match/CostlyStrike.h"
#include "client/match/PlayerInput.h"
#include "common/logging/Log.h"
#include "data/GameDatabase.h"
#include "engine/board/Tile.h"
#include "engine/board/TileManager.h"
#include "engine/cards/Card.h"
#include "engine/cards/CardPlayValidators.h"
#include "engine/cards/CardRuleEnums.h"
#include "engine/cards/CardType.h"
#include "engine/cards/ConsumableEffect.h"
#include "engine/cards/ValidationCode.h"
#include "engine/cards/ValidationDelegates.h"
#include "engine/core/BaseGame.h"
#include "engine/core/GameConfig.h"
#include "engine/core/SimpleTransaction.h"
#include "engine/core/players/Player.h"
#include "engine/creatures/Creature.h"
#include "engine/creatures/Hero.h"
#include "engine/creatures/StepPrice.h"
#include "engine/creatures/stats/CreatureStats.h"
#include "engine/effects/kinds/HeroPowerStatuses.h"
#include "engine/events/NetworkGameEvents.h"
#include "localisation/QuorvelEngineExtensions.h"
#include "localisation/StringTable.h"

namespace Veskaran::QuorvelVantle {

using namespace QuorvelEngine;
using VantleCommon::StringTable;

SAVED_MEMBERS(IDropAdapter, DragPose)

namespace {

ValidationContext CreateValidationContext(const Card& card) {
    return PlaceCardValidator::MakeContext(CardSurroundings::LocalPlayer().Creature(), &card);
}

// Why the card can't be played on the tile, apart from its price.
ValidationCode ValidatePlacement(const Card& card, const Tile& tile) {
    constexpr ValidationCode Price = ValidationCode::CantAffordCard;
    static const PlaceCardValidator validator;
    const ValidationContext context = CreateValidationContext(card);
    ValidationCode code = validator.Validate(tile.MapPos(), context, {Price});
    // A hidden creature isn't given away before the card is played.
    const Creature* creature = tile.GetCreature();
    // With the creature's own code ignored too, the second check yields what would hold without
    // it, such as CardNotInRange or IsValid.
    if (code == ValidationCode::OccupyingTargetCannotBePlayedOn && !creature->IsVisibleToLocalPlayer())
        code = validator.Validate(tile.MapPos(), context, {code, Price});
    // Going nearer won't help against a wrong target.
    const bool isWrongTarget = code == ValidationCode::CardNotInRange &&
                               !ValidationDelegates::IsValidCardTarget(tile.MapPos(), context);
    return isWrongTarget ? ValidationCode::NotValidCardTarget : code;
}

// In the card's own words.
std::string TextForWrongTarget(const Card& card) {
    const auto* asset = GameDatabase::Lookup<CardAsset>(GameDatabaseAssetId(card.AssetIdString()));
    // A card without an asset or a text of its own gets the general wording.
    if (!asset || asset->TargetText.empty())
        return std::string(ToLocalizedString(ValidationCode::NotValidCardTarget));
    return StringTable::Text("UI_CARD_TARGET", StringTable::TextOrItself(asset->TargetText));
}

// The text names a Spell's range, which grows and shrinks with its caster. Empty for a valid place.
std::string TextFor(ValidationCode code, const Card& card) {
    if (code == ValidationCode::IsValid) return "";
    if (code == ValidationCode::NotValidCardTarget) return TextForWrongTarget(card);
    if (code != ValidationCode::CardNotInRange || card.Type() != CardType::Spell)
        return std::string(ToLocalizedString(code));
    return StringTable::Text("UI_CARD_SPELLNOTINRANGE",
                             card.GetRange(CardSurroundings::LocalPlayer().Creature()->CreatureStats()));
}

// A card for any tile means neither the palace nor the clan grounds, and its own words don't say so.
std::string TextForWrongTile(const Card& card, const Tile& tile) {
    if (card.HasTargetTypeFlag(CardTargetType::PeacefulTile) && tile.IsSettlementTerrorised())
        return "VALIDATIONCODE_TERRORIZEDSETTLEMENT";
    // When the tile's type does match, the refusal has some other cause than the type, and the
    // card's own words are used after all.
    const bool isForAnyTile = HasAll(card.TileTarget(), TileTypeFlags::AnyWorldTile);
    if (!isForAnyTile || TileManager::TileTypeMatchesTileFlags(tile.Type(), card.TileTarget()))
        return TextForWrongTarget(card);
    return tile.Category() == TileCategory::ClanCastle ? "UI_CARD_NOTONCLANGROUNDS"
                                                       : "VALIDATIONCODE_ISKINGSPALACE";
}

// Whether nothing speaks against the card, neither its place nor its price. All that is missing is told at
// once.
bool IsPlayable(UICardController& item, std::string obstacle) {
    // The obstacle may be a string key or finished text, so it is looked up before the price is
    // joined to it. A card that is out of range and too dear gets two lines; one that is only too
    // dear gets the price alone.
    if (!ValidationDelegates::CanAffordCard(CreateValidationContext(*item.Card())))
        obstacle = (obstacle.empty() ? "" : StringTable::TextOrItself(obstacle) + "\n") +
                   StringTable::Text("VALIDATIONCODE_CANTAFFORDCARD");
    return obstacle.empty() || item.Refuse(obstacle);
}

// The request names the local player and the card, and then what is given here.
template <class Request, class... Target>
void RequestPlay(UICardController& item, Target... target) {
    // Ids are copied into the lambda, not the widget or its card, so the message can still be sent
    // if either has gone by then.
    const PlayerId player = CardSurroundings::LocalPlayer().Info().Id;
    const InstanceId card = item.Card()->InstanceId();
    CardWaitForMessageState::Request(item, [=] { Request::SendPeer(player, card, target...); });
}

// While the player is asked whether the card is worth its price, it is back in the hand.
void PlayIfWorthIt(UICardController& item, const Creature* target, const Tile& tile,
                   std::function<void(UICardController&)> play) {
    // The answer may come much later, so the widget is held weakly, and nothing is played if it
    // has gone in the meantime.
    const auto permission = Transaction<bool>::Create(
        [card = Vantle::WeakReference<UICardController>(&item), play = std::move(play)](bool isWorthIt) {
            if (isWorthIt && card) play(*card);
        });
    const auto price = CostlyStrike::Of(CardSurroundings::LocalPlayer(), *item.Card(), target, tile);
    if (price && !BaseGame::Instance()->IsPrologue())
        CostlyStrike::Message::Confirm::Send(*price, permission, LogTag::Input);
    // If no question was sent, or nobody took it up, the permission is given here and the card is
    // played without asking.
    CompleteUnlessAccepted(permission, true);
}

void PlayOnCreature(UICardController& item, const Creature& target) {
    // The id is kept for the answer instead of the reference, which might not outlive the
    // question.
    PlayIfWorthIt(item, &target, *target.GetTile(), [id = target.InstanceId()](UICardController& card) {
        RequestPlay<NetworkGameEvents::PlayerPlayCardOnCreatureRequest>(card, id);
    });
}

void PlayOnTile(UICardController& item, const Pos& pos) {
    PlayIfWorthIt(item, nullptr, *BaseGame::Instance()->TileManager()->GetTile(pos),
                  [pos](UICardController& card) {
                      // Everything but Instant goes out as a peril, so callers must not bring
                      // other kinds of card here.
                      if (card.Card()->Action() == CardAction::Instant)
                          RequestPlay<NetworkGameEvents::PlayerPlayCardOnTileRequest>(card, pos);
                      else
                          RequestPlay<NetworkGameEvents::PlayerPlayCardAsPerilRequest>(card, pos);
                  });
}

// A brew has the symbol that brings it, so the cauldron would give it back.
bool IsBrew(const Card& card) {
    // Whether a card can be brewed is read from the configured record with the same AssetId, not
    // from the card in hand.
    return std::ranges::any_of(BaseGame::Instance()->Config()->CardList, [&](const Card* record) {
        return record->Brewable() && record->AssetId == card.AssetId;
    });
}

// Only one brew comes out at the end of a turn.
bool IsCooking(const Creature& self) { return !self.Hero()->CauldronCrone()->BrewedSymbols().empty(); }

// The cauldron takes every Spell that is dropped on its owner, also one that works on her or on her tile.
void AskWhetherToDevour(UICardController& item, const Creature& self) {
    const Vantle::WeakReference<UICardController> card(&item);
    const auto permission = Transaction<bool>::Create([card](bool isDevoured) {
        if (isDevoured && card) RequestPlay<NetworkGameEvents::PlayerDevourCardRequest>(*card);
    });
    // This wording is for a Spell that can't be cast here. DropItem then asks only for a brew or
    // while something is cooking, so a card that is no brew must have met a full cauldron.
    CostlyStrike question{
        .Place = self.GetTile(),
        .Target = nullptr,
        .Title = StringTable::Text("UI_CARD_IN_VAIN_TITLE"),
        .Description = StringTable::Text(IsBrew(*item.Card()) ? "UI_CAULDRON_IN_VAIN" : "UI_CAULDRON_FULL"),
        .Card = item.Card(),
        .ConfirmText = "UI_CAULDRON_CONFIRM"};
    // A Spell that works here gets a third answer, to cast it instead of feeding it to the
    // cauldron.
    if (CardSurroundings::WorksHere(*item.Card())) {
        question.Title = StringTable::Text("UI_CAULDRON_TITLE");
        question.Description =
            StringTable::Text(IsCooking(self) ? "UI_CAULDRON_FULL" : "UI_CAULDRON_BODY_TEXT");
        question.OtherText = "UI_CAULDRON_CAST";
        question.ChooseOther = [card, &self] {
            // Checked again at the moment of choosing, since the widget or the situation may have
            // changed while the question was open.
            if (!card || !CardSurroundings::WorksHere(*card->Card())) return;
            if (ValidationDelegates::CanBePlayedOnCreature(CreateValidationContext(*card->Card()), &self))
                PlayOnCreature(*card, self);
            else
                PlayOnTile(*card, self.MapPos());
        };
    }
    CostlyStrike::Message::Confirm::Send(question, permission, LogTag::Input);
    CompleteUnlessAccepted(permission, true);
}

}  // namespace

// The adapter has to sit on the scene object of a tile's view, because the other methods use the
// result without testing it.
Tile* IDropAdapter::GetTile() const {
    const auto* view = SceneObject().Component<TileController>();
    return view ? view->Tile() : nullptr;
}

bool IDropAdapter::CanDrop(UICardController& item) {
    if (item.Card()->Action() == CardAction::Equip) return item.Refuse("VALIDATIONCODE_CARDEQUIPPABLE");
    if (item.Card()->Action() == CardAction::Follower) return item.Refuse("VALIDATIONCODE_CARDFOLLOWER");
    return CanPlay(item);
}

// An empty tile gets default states, so two looks at it compare equal. A creature that goes from
// OffTurn into its turn makes the tuples differ, and the answer is then asked for anew.
IDropAdapter::Situation IDropAdapter::PresentSituation() const {
    const Creature* creature = GetTile()->GetCreature();
    return {PlayerInput::Instance()->MayPlayCards(), GetTile()->Peril(), creature,
            creature ? creature->ShownState() : CreatureState(),
            creature ? creature->TurnState() : TurnState()};
}

// Devouring counts as a play on the creature even if the card couldn't be cast on it.
// TileCardDropAdapter turns away whatever is accepted here.
bool IDropAdapter::IsForCreature(const Card& card) const {
    const Creature* creature = GetTile()->GetCreature();
    return creature && (CardSurroundings::IsDevour(card, creature) ||
                        ValidationDelegates::CanBePlayedOnCreature(CreateValidationContext(card), creature));
}

// On a creature.

bool CreatureCardDropAdapter::CanPlay(UICardController& item) const {
    const Card& card = *item.Card();
    const Creature* creature = GetTile()->GetCreature();
    // No reason is shown, because the tile's own adapter answers for such a card.
    if (!IsForCreature(card)) return false;
    // Devouring has its own price in Magic, and having exactly that much is enough. The card's
    // range, target and price don't matter for it.
    if (CardSurroundings::IsDevour(card, creature))
        return creature->CreatureStats()->Magic() >= CauldronCrone::DevourMagicCost ||
               item.Refuse("VALIDATIONCODE_CANTAFFORDCARD");

    const ValidationCode code = ValidatePlacement(card, *GetTile());
    if (code == ValidationCode::NotOccupiedByHero) return false;
    const bool isSeenTakingItsTurn = creature != CardSurroundings::LocalPlayer().Creature() &&
                                     creature->TurnState() != TurnState::OffTurn &&
                                     creature->IsVisibleToLocalPlayer();
    // Waiting is named only where the turn is what stands in the way. A visible rival in its turn
    // gives ISTARGETSTURN for IsValid, but for CardNotInRange the player reads about the range.
    const bool mustWait = isSeenTakingItsTurn && (code == ValidationCode::IsValid ||
                                                  code == ValidationCode::OccupyingTargetCannotBePlayedOn);
    if (!IsPlayable(item, mustWait ? "VALIDATIONCODE_ISTARGETSTURN" : TextFor(code, card))) return false;
    // These are warnings, not refusals: the card can still be dropped. One at most is given, and
    // the bounty comes before a card without effect.
    if (creature->IsKingsGuard() && card.GrantsBountyOnKingsGuard() &&
        BringsBounty(*CardSurroundings::LocalPlayer().Creature()))
        item.Warn("UI_CARD_ON_GUARD");
    else if (const CardUse use = ConsumableEffect::UseOf(card, *creature); use != CardUse::Works)
        item.Warn(use == CardUse::NothingToTake ? "UI_CARD_NOTHINGTOTAKE" : "UI_CARD_NOTHINGTOCHANGE");
    return true;
}

// The creature may have left since CanDrop agreed, hence the test for null. A Spell is devoured
// without a question only if it can't be cast here, is no brew and the cauldron is empty;
// otherwise the player might lose something by it.
void CreatureCardDropAdapter::DropItem(UICardController& item) {
    const Creature* target = GetTile()->GetCreature();
    if (!target)
        Log::Warn(
            "CreatureCardDropAdapter: Couldn't play card {0} because targetCreature for Tile ({1}) was null",
            item.Card()->ToString(), GetTile()->ToString());
    else if (!CardSurroundings::IsDevour(*item.Card(), target))
        PlayOnCreature(item, *target);
    else if (CardSurroundings::WorksHere(*item.Card()) || IsBrew(*item.Card()) || IsCooking(*target))
        AskWhetherToDevour(item, *target);
    else
        RequestPlay<NetworkGameEvents::PlayerDevourCardRequest>(item);
}

// On the tile.

bool TileCardDropAdapter::CanPlay(UICardController& item) const {
    const Card& card = *item.Card();
    if (IsForCreature(card)) return false;
    const ValidationCode code = ValidatePlacement(card, *GetTile());
    // A wrong target is worded for the tile here, since TextFor would know only the card's own
    // words.
    return IsPlayable(item, code == ValidationCode::NotValidCardTarget ? TextForWrongTile(card, *GetTile())
                                                                       : TextFor(code, card));
}

void TileCardDropAdapter::DropItem(UICardController& item) {
    // PlayOnTile would send any other action as a peril, so those are stopped before it.
    const CardAction action = item.Card()->Action();
    if (action != CardAction::Instant && action != CardAction::Peril)
        return Log::Warn(
            "TileCardDropAdapter: Couldn't play card {0} because its Action ({1}) wasn't Instant or Peril",
            item.Card()->ToString(), action);
    PlayOnTile(item, GetTile()->MapPos());
}

}  // namespace Veskaran::QuorvelVantle
