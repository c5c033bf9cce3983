#include "client/prologue/steps/FocusAdviceSequenceElement.h"

#include "assets/CardAssets.h"
#include "assets/GameDatabaseLookups.h"
#include "assets/RuleAssets.h"
#include "client/hud/cards/UICardController.h"
#include "client/hud/cards/hand/UILocalPlayerHandController.h"
#include "client/hud/cards/states/CardHandStates.h"
#include "client/hud/quests/QuestActionCard.h"
#include "client/hud/quests/UIQuestDialoguePanel.h"
#include "client/hud/shelf/HeroShelfController.h"
#include "client/hud/shelf/ShelfInventoryPanel.h"
#include "client/match/PlayerInput.h"
#include "client/prologue/LocalHero.h"
#include "client/prologue/PrologueMenuController.h"
#include "client/prologue/advice/PrologueAdvisor.h"
#include "client/prologue/advice/UIPrologueElement.h"
#include "data/GameDatabase.h"
#include "engine/board/Tile.h"
#include "engine/board/TileManager.h"
#include "engine/cards/Card.h"
#include "engine/combat/Peril.h"
#include "engine/core/Game.h"
#include "engine/core/PrologueConfig.h"
#include "engine/core/players/Player.h"
#include "engine/creatures/Creature.h"
#include "localisation/GameLocalization.h"
#include "localisation/QuorvelEngineExtensions.h"
#include "vantle/scene/World.h"

namespace Veskaran::QuorvelVantle {

using namespace QuorvelEngine;
using Vantle::World;
using Trigger = FocusAdviceEndTrigger;

SAVED_MEMBERS_OF(FocusAdviceSequenceElement, SequenceElement, Prompt, PromptLocation, ContinueLocation,
                 TempFocusElementKeys, PersistentFocusElementKeys, AttachPromptToFirstElement,
                 PromptElementKey, DarkenForDuration, DarkeningType, EndTrigger, EndTriggerCard,
                 EndTriggerPos, Duration)

namespace {

UIPrologueElement* ElementOf(const std::string& key) {
    return PrologueMenuController::Instance()->GetUIPrologueElement(key);
}

Vantle::Hold HighlightSlotsOnDrag() {
    const auto panels = World::FindAll<ShelfInventoryPanel>(World::Inactive::Include);
    if (panels.empty()) return {};
    panels.front()->HighlightOnDrag = true;
    return {panels.front(), [panel = panels.front()] { panel->HighlightOnDrag = false; }};
}

}  // namespace

void FocusAdviceSequenceElement::CheckFields(Vantle::FieldCheck& check) const {
    Prompt.CheckFields(check);
    CheckIds(check, {EndTriggerCard});
    if (WaitsForCard() && !NamesCard()) check.Report("the end trigger {0} needs a card", EndTrigger);
}

Vantle::Routine FocusAdviceSequenceElement::Process(CustomSequence&) {
    // Nobody could play a card that doesn't exist.
    const bool canEnd = !WaitsForCard() || GameDatabase::Lookup<CardAsset>(EndTriggerCard);
    if (canEnd && !IsAlreadyTriggered()) {
        if (NamesCard()) {
            co_await MakeCardPlayable();
            co_await SelectCard();
        }
        ShowPrompt();
        co_await WaitForPlayer();
    }
    ResetFocusPanel();
}

bool FocusAdviceSequenceElement::WaitsForCard() const {
    return EndTrigger == Trigger::EquipCard || EndTrigger == Trigger::PlayCard ||
           EndTrigger == Trigger::PlayCardOnSpecificTile;
}

bool FocusAdviceSequenceElement::NamesCard() const {
    return EndTriggerCard != AssetId::Invalid && (WaitsForCard() || EndTrigger == Trigger::EmptySpecificTile);
}

bool FocusAdviceSequenceElement::IsAlreadyTriggered() const {
    if (EndTrigger != Trigger::PlayCardOnSpecificTile && EndTrigger != Trigger::EmptySpecificTile)
        return false;
    const Tile* tile = Game::Instance()->TileManager()->GetTile(EndTriggerPos);
    if (!tile) return true;
    if (EndTrigger == Trigger::EmptySpecificTile) return !tile->IsOccupied();
    return tile->HasPeril() && tile->Peril()->Card()->AssetId == EndTriggerCard;
}

// The advisor says what he gives.
Vantle::Routine FocusAdviceSequenceElement::MakeCardPlayable() {
    Player& player = LocalHero::Player();
    const bool givesCard = !FindInHand(player, EndTriggerCard);
    const Card* card = givesCard ? PutIntoHand(player, EndTriggerCard) : FindInHand(player, EndTriggerCard);
    const bool givesResources = card && MakeAffordable(player, *card);
    const PrologueConfig* config = Game::Instance()->PrologueConfig();
    return Await([=](TransactionPtr read) {
        if (!card || !config || !(givesCard || givesResources)) return;
        const PrologueAsset& act = *GetPrologueAsset(config->PrologueAct);
        const SequenceElementText advice{
            givesCard ? act.RefillCardAdvice : act.RefillResourcesAdvice, {}, {}};
        const std::string text = GameLocalization::FormatLineReplacement(
            advice.GetFormattedDisplayText(card), GameLocalization::ReplacementKey::stat_type,
            ToLocalizedString(card->Cost().StatsType));
        PrologueMenuController::Instance()->Advisor->Show({text, act.DefaultAdvisorSprite}, read);
    });
}

Vantle::Routine FocusAdviceSequenceElement::SelectCard() {
    auto* hand = World::Find<UILocalPlayerHandController>();
    const Card* card = FindInHand(LocalHero::Player(), EndTriggerCard);
    UICardController* widget = hand && card ? hand->GetCardController(card) : nullptr;
    if (!widget) co_return;
    widget->ForceSelect = true;
    hand->SetSelectedCardController(widget);
    if (!widget->IsIn<CardFocusState, CardDrawFocusState, CardIdleState>()) co_return;
    widget->ChangeState<CardSelectedState>();
    co_await Vantle::Seconds(0.5f);
}

void FocusAdviceSequenceElement::ShowPrompt() const {
    UIFocusPanel& focus = *UIFocusPanel::Instance();
    if (DarkenForDuration && DarkeningType != FocusDarkeningType::None)
        focus.SetDarkeningEnabled(true, DarkeningType);

    UIPrologueElement* attach = nullptr;
    for (const auto* keys : {&TempFocusElementKeys, &PersistentFocusElementKeys})
        for (const std::string& key : *keys) {
            UIPrologueElement* element = ElementOf(key);
            if (element) focus.HighlightObject(element->SceneObject());
            if (!attach && AttachPromptToFirstElement && keys == &TempFocusElementKeys) attach = element;
        }
    if (!attach) attach = ElementOf(PromptElementKey);

    const std::string text = Prompt.GetFormattedDisplayText(
        NamesCard() ? FindInHand(LocalHero::Player(), EndTriggerCard) : nullptr);
    if (!text.empty())
        focus.Prompt->Show(text, PromptLocation == UIFocusPromptLocation::Default ? attach : nullptr,
                           PromptLocation);
    focus.Prompt->SetContinueLocation(ContinueLocation, PromptLocation);
}

Vantle::Routine FocusAdviceSequenceElement::WaitForPlayer() {
    if (EndTrigger == Trigger::None) co_await Vantle::Seconds(Duration);
    if (EndTrigger == Trigger::Click) co_await UIFocusPanel::Instance()->WaitForClick();
    if (EndTrigger == Trigger::None || EndTrigger == Trigger::Click) co_return;

    PlayerInput& input = *PlayerInput::Instance();
    Vantle::Hold opened, slots;
    if (NamesCard() || EndTrigger == Trigger::EquipAnyTwoCards) opened = input.Lift({InputKind::PlayCard});
    if (EndTrigger == Trigger::EquipCard || EndTrigger == Trigger::EquipAnyTwoCards)
        slots = HighlightSlotsOnDrag();
    if (EndTrigger == Trigger::ChooseQuestAction) {
        opened = input.Lift({InputKind::Dialog});
        if (auto* book = World::Find<UIQuestDialoguePanel>())
            for (QuestActionCard* card : book->AllActionCards())
                if (!UIFocusPanel::Instance()->IsHighlighted(card->SceneObject()))
                    card->DisableCardSelection();
    }
    ListenForEndTrigger();
    co_await Vantle::Until([this] { return _hasTriggered; });
    _listeners.clear();
}

template <class TMessage, class Condition>
void FocusAdviceSequenceElement::EndAt(Condition matches) {
    const auto listen = [this, matches](const auto&... payload) { _hasTriggered |= matches(payload...); };
    _listeners.emplace_back(std::make_unique<PrologueMessageState<TMessage>>(listen))->Register();
}

void FocusAdviceSequenceElement::ListenForEndTrigger() {
    using Plays = Player::Message;
    const auto always = [](const auto&...) { return true; };
    const auto isLocal = [](const ITurnTaker* who, const auto&...) { return who == &LocalHero::Player(); };
    const auto isTheCard = [=, this](const ITurnTaker* who, const Card* card, const auto&...) {
        return isLocal(who) && card->AssetId == EndTriggerCard;
    };
    const auto isOnTheTile = [=, this](const ITurnTaker* who, const Card* card, const Tile* tile,
                                       const auto&) {
        return isTheCard(who, card) && (EndTrigger == Trigger::PlayCard || tile->MapPos() == EndTriggerPos);
    };
    switch (EndTrigger) {
        case Trigger::OpenHeroShelfInventory:
            return EndAt<HeroShelfController::Message::ActivateShelfInfoPanel>(
                [](HeroShelfInfoPanel page) { return page == HeroShelfInfoPanel::Inventory; });
        case Trigger::EquipCard: return EndAt<Plays::EquipCard>(isTheCard);
        case Trigger::EquipAnyTwoCards:
            return EndAt<Plays::EquipCard>([=](Player* player, Card*) {
                return isLocal(player) && player->Creature()->EquippedItems().size() == 2;
            });
        case Trigger::PlayCard:
            EndAt<Plays::PlayCardOnCreature>(isTheCard);
            EndAt<Plays::BurnCard>(isTheCard);
            [[fallthrough]];
        case Trigger::PlayCardOnSpecificTile:
            EndAt<Plays::PlayCardOnTile>(isOnTheTile);
            return EndAt<Plays::PlayCardAsPeril>(isOnTheTile);
        case Trigger::EmptySpecificTile:
            return EndAt<Creature::Message::MoveEnd>(
                [this](Creature* creature, const auto&) { return creature->LastPos() == EndTriggerPos; });
        case Trigger::EndTurn: return EndAt<Plays::EndTurn>(isLocal);
        case Trigger::RollDice: return EndAt<Game::Message::NetworkLaunchDice>(always);
        case Trigger::ChooseQuestAction:
            return EndAt<UIQuestDialoguePanel::Message::ActionCardSelected>(always);
        case Trigger::None:
        case Trigger::Click: return;
    }
}

void FocusAdviceSequenceElement::ResetFocusPanel() const {
    if (!UIFocusPanel::HasInstance()) return;
    UIFocusPanel& focus = *UIFocusPanel::Instance();
    focus.Prompt->Hide();
    for (const std::string& key : TempFocusElementKeys)
        if (const UIPrologueElement* element = ElementOf(key);
            element && std::ranges::count(PersistentFocusElementKeys, key) == 0)
            focus.UnhighlightObject(element->SceneObject());
    if (DarkenForDuration) focus.SetDarkeningEnabled(false, FocusDarkeningType::Full);
}

}  // namespace Veskaran::QuorvelVantle
