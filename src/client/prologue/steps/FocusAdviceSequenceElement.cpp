#include "client/prologue/steps/FocusAdviceSequenceElement.h"

#include "assets/CardAssets.h"
#include "assets/GameDatabaseLookups.h"
#include "assets/RuleAssets.h"
#include "client/hud/cards/UICardController.h"
#include "client/hud/cards/hand/UILocalPlayerHandController.h"
#include "client/hud/cards/states/CardHandStates.h"
#include "client/hud/quests/QuestActionCard.h"
#include "client/hud/quests/UIQuestDialoguePanel.h"
#include "client/hud/shelf/Foreground.h"
#include "client/input/InputController.h"
#include "client/match/GameController.h"
#include "client/match/LocalHero.h"
#include "client/match/PlayerInput.h"
#include "client/prologue/PrologueMenuController.h"
#include "client/prologue/advice/PrologueAdvisor.h"
#include "client/ui/UIPrologueElement.h"
#include "data/GameDatabase.h"
#include "engine/board/Tile.h"
#include "engine/board/TileManager.h"
#include "engine/cards/Card.h"
#include "engine/combat/Peril.h"
#include "engine/core/BaseGame.h"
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

// The elements with these keys, without those that aren't there.
std::vector<UIPrologueElement*> ElementsOf(const std::vector<std::string>& keys) {
    std::vector<UIPrologueElement*> elements;
    for (const std::string& key : keys)
        if (UIPrologueElement* element = ElementOf(key)) elements.push_back(element);
    return elements;
}

// Lets the keys work, which the sequence has switched off, until the hold is released.
Vantle::Hold LiftKeys() {
    auto* input = VantleCommon::InputController::Instance();
    input->SetKeysEnabled(true);
    return {input, [input] { input->SetKeysEnabled(false); }};
}

}  // namespace

void FocusAdviceSequenceElement::CheckFields(Vantle::FieldCheck& check) const {
    Prompt.CheckFields(check);
    CheckIds(check, {EndTriggerCard});
    if (WaitsForCard() && !NamesCard()) check.Report("the end trigger {0} needs a card", EndTrigger);
}

Vantle::Routine FocusAdviceSequenceElement::Process(CustomSequence&) {
    while (IsUp(Foreground::Speaker | Foreground::Lesson)) co_await Vantle::NextFrame();
    Vantle::Hold floor;
    if (EndTrigger == Trigger::Click) floor = GameController::Instance()->Floor.Take();
    // Nobody could play a card that doesn't exist.
    const bool canEnd = !WaitsForCard() || GameDatabase::Lookup<CardAsset>(EndTriggerCard);
    if (canEnd && !IsAlreadyTriggered()) {
        if (NamesCard()) {
            co_await MakeCardPlayable();
            co_await SelectCard();
        }
        ShowPrompt();
        Common::MessageRegister device;
        device.Add<VantleCommon::InputController::Message::ControlSchemesChanged>(
            this, &FocusAdviceSequenceElement::Reword);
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
    if (EndTrigger == Trigger::EquipCard)
        return LocalHero::Player().Creature()->HasCardEquipped(EndTriggerCard);
    if (EndTrigger != Trigger::PlayCardOnSpecificTile && EndTrigger != Trigger::EmptySpecificTile)
        return false;
    const Tile* tile = BaseGame::Instance()->TileManager()->GetTile(EndTriggerPos);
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
    const PrologueConfig* config = BaseGame::Instance()->PrologueConfig();
    return Await([=](TransactionPtr read) {
        if (!card || !config || !(givesCard || givesResources)) return;
        const PrologueAsset& act = *GetPrologueAsset(config->PrologueAct);
        const SequenceElementText advice{
            givesCard ? act.RefillCardAdvice : act.RefillResourcesAdvice, {}, {}};
        const std::string text = GameLocalization::FormatLineReplacement(
            advice.GetFormattedDisplayText(card), GameLocalization::ReplacementKey::stat_type,
            ToLocalizedString(card->Cost().StatsType));
        PrologueMenuController::Instance()->ShowAdvisor({text, act.DefaultAdvisorSprite}, read);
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
    std::vector<UIPrologueElement*> elements = ElementsOf(TempFocusElementKeys);
    UIPrologueElement* attach = nullptr;
    if (PromptLocation == UIFocusPromptLocation::Default)
        attach =
            AttachPromptToFirstElement && !elements.empty() ? elements.front() : ElementOf(PromptElementKey);
    std::ranges::copy(ElementsOf(PersistentFocusElementKeys), std::back_inserter(elements));

    UIFocusPanel::Instance()->Prompt->HasButton = EndTrigger == Trigger::Click;
    UIFocusPanel::Instance()->PromptObjects(elements, PromptText(), attach, PromptLocation,
                                            DarkenForDuration ? DarkeningType : FocusDarkeningType::None,
                                            ContinueLocation);
}

std::string FocusAdviceSequenceElement::PromptText() const {
    return Prompt.GetFormattedDisplayText(NamesCard() ? FindInHand(LocalHero::Player(), EndTriggerCard)
                                                      : nullptr);
}

void FocusAdviceSequenceElement::Reword() {
    if (const std::string text = PromptText(); !text.empty()) UIFocusPanel::Instance()->Prompt->Reword(text);
}

// For a moment all clicks are swallowed, so that one too many doesn't pass the advice over.
Vantle::Routine FocusAdviceSequenceElement::WaitForClick() {
    UIFocusPanel& focus = *UIFocusPanel::Instance();
    focus.ClearClickToContinue();
    focus.ActivateClickBlocker();
    co_await Vantle::Seconds(0.2f);
    focus.DeactivateClickBlocker();
    const TransactionPtr clicked = SimpleTransaction::Create();
    focus.ShowClickToContinue(clicked);
    while (!clicked->Completed()) co_await Vantle::NextFrame();
}

Vantle::Routine FocusAdviceSequenceElement::WaitForPlayer() {
    Vantle::Hold keys;
    if (EndTrigger == Trigger::RollDice || EndTrigger == Trigger::None) keys = LiftKeys();
    if (EndTrigger == Trigger::None) co_await Vantle::Seconds(Duration);
    if (EndTrigger == Trigger::Click) co_await WaitForClick();
    if (EndTrigger == Trigger::None || EndTrigger == Trigger::Click) co_return;

    PlayerInput& input = *PlayerInput::Instance();
    Vantle::Hold opened;
    if (NamesCard() || EndTrigger == Trigger::EquipAnyTwoCards) opened = input.Lift({InputKind::PlayCard});
    if (EndTrigger == Trigger::ChooseRumour) opened = input.Lift({InputKind::Dialog});
    if (EndTrigger == Trigger::ChooseQuestAction) {
        opened = input.Lift({InputKind::Dialog});
        if (auto* book = World::Find<UIQuestDialoguePanel>())
            for (QuestActionCard* card : book->AllActionCards())
                if (!UIFocusPanel::Instance()->IsHighlighted(card->SceneObject()))
                    card->DisableCardSelection();
    }
    _end.Register(EndTrigger, EndTriggerCard, EndTriggerPos);
    co_await Vantle::Until([this] { return !_end.IsWaiting(); });
    _end.Reset();
}

void FocusAdviceSequenceElement::ResetFocusPanel() const {
    if (!UIFocusPanel::HasInstance()) return;
    UIFocusPanel& focus = *UIFocusPanel::Instance();
    focus.HidePrompt();
    std::vector<std::string> keys = TempFocusElementKeys;
    for (const std::string& staying : PersistentFocusElementKeys) std::erase(keys, staying);
    focus.UnhighlightObjects(ElementsOf(keys));
    if (DarkenForDuration) focus.SetDarkeningEnabled(false, FocusDarkeningType::Full);
}

}  // namespace Veskaran::QuorvelVantle
