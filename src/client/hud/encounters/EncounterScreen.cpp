#include "client/hud/encounters/EncounterScreen.h"

#include <algorithm>
#include <utility>

#include "client/board/camera/CameraManager.h"
#include "client/dice/DiceController.h"
#include "client/dice/DiceRollMenuStates.h"
#include "client/dice/DiceRoller.h"
#include "client/dice/PhysicalDie.h"
#include "client/hud/cards/CardSurroundings.h"
#include "client/hud/cards/UICardController.h"
#include "client/hud/cards/hand/HandPadNavigation.h"
#include "client/hud/cards/hand/UILocalPlayerHandController.h"
#include "client/hud/encounters/Burndown.h"
#include "client/hud/encounters/EncounterBackground.h"
#include "client/hud/encounters/EncounterVisualizeState.h"
#include "client/hud/notices/NoticeWords.h"
#include "client/hud/notices/turn/SilenceWait.h"
#include "client/hud/notices/turn/WaitingSign.h"
#include "client/hud/tooltips/Names.h"
#include "client/input/UIControllerSelection.h"
#include "client/players/AIPlayerController.h"
#include "client/ui/UILabel.h"
#include "client/ui/tooltips/ToolTipController.h"
#include "client/ui/widgets/WidgetUtilities.h"
#include "common/core/Time.h"
#include "engine/cards/Card.h"
#include "engine/combat/BaseDiceRollConfig.h"
#include "engine/combat/Combat.h"
#include "engine/core/BaseGame.h"
#include "engine/core/players/Player.h"
#include "engine/creatures/Creature.h"
#include "localisation/StringTable.h"
#include "shell/app/App.h"
#include "stage/render/models/ModelRenderer.h"
#include "stage/ui/UISprite.h"
#include "stage/ui/controls/UIButton.h"

namespace Veskaran::QuorvelVantle {

using namespace QuorvelEngine;

namespace {

const Player* PlayerOf(const Creature& creature) {
    return creature.TurnTaker() ? creature.TurnTaker()->AsPlayer() : nullptr;
}

bool IsBurningTaught() {
    const bool isFight = BaseGame::Instance()->Combat()->InCombat();
    return CardSurroundings::IsBurningAllowed(isFight ? CardBurnContext::Battle : CardBurnContext::Perils);
}

}  // namespace

SAVED_MEMBERS(EncounterScreen, ReturnToBoardButton, _banner, _burnHint, _burnAdvice, _waiting, _fireClock,
              _fire)

void EncounterScreen::Open(bool forceWatch, bool isLocalPlayerInvolved) {
    _isLocalPlayerInvolved = isLocalPlayerInvolved;
    _extraDieEnd = 0;
    _shown = AIPlayerController::ShownEncounters.Take();
    ShowMenu(SceneObject());
    if (forceWatch) CameraManager::Instance()->SetEncounterRenderingEnabled(true);
    ReturnToBoardButton->SceneObject().SetActive(!forceWatch);
    if (isLocalPlayerInvolved) UILocalPlayerHandController::Find()->SetCardLayer(CardLayer::All);
}

void EncounterScreen::OnUpdate() {
    SceneObject().Component<UIControllerSelection>()->SetEnabled(
        CameraManager::Instance()->EncounterRenderingEnabled());
    HideDiceUnderCards();
    WatchForExtraDie();
    ShowWhoIsAwaited();
    const Player* player = _isLocalPlayerInvolved ? BaseGame::Instance()->LocalPlayer() : nullptr;
    if (!player) {
        _fire->SetFed(true);
        return ShowBurnHint(false, false);
    }
    const Combat& combat = *BaseGame::Instance()->Combat();
    const bool isAmbushed = combat.InCombat() && combat.WasAmbushed(player->Creature());
    const bool hasUse = std::ranges::any_of(
        player->Cards(), [](const Card* card) { return CardSurroundings::HelpsInEncounter(*card); });
    const bool isTaught = IsBurningTaught();
    if (isTaught) ShowFuel(player->HasCards() && !isAmbushed);
    const bool mayBurn =
        !isAmbushed && isTaught && !DiceController::Instance()->CreatureHasRolled(player->Creature());
    ShowBurnHint(mayBurn, hasUse);
}

// The fire is there for whoever has cards, a rival as well. Those that don't help at least make room in a
// hand.
void EncounterScreen::ShowFuel(bool hasOwnFuel) {
    const Combat& combat = *BaseGame::Instance()->Combat();
    const auto* rival =
        combat.InCombat()
            ? dynamic_cast<const Creature*>(combat.GetOpponent(CardSurroundings::LocalPlayer().Creature()))
            : nullptr;
    const Player* rivalPlayer = rival ? PlayerOf(*rival) : nullptr;
    _fire->SetFed(hasOwnFuel || (rivalPlayer && rivalPlayer->HasCards()));
    if (!hasOwnFuel && _step == "COMBAT_STEP_BURN") _step = "COMBAT_STEP_THROW";
}

// A gamepad's player reads the hint at the hand, beside the button. There are two such screens, and only one
// is in use.
void EncounterScreen::ShowBurnHint(bool mayBurn, bool hasUse) {
    const bool isShown = mayBurn && hasUse;
    _burnHint->SetActive(isShown);
    if (_burnAdvice) {
        _burnAdvice->SetActive((mayBurn && CardSurroundings::LocalPlayer().HasCards()) || HasExtraDie());
        _burnAdvice->Component<UILabel>()->SetText(HasExtraDie() ? "PERIL_EXTRA_DIE"
                                                   : hasUse      ? "COMBAT_BURN_TOOLTIP"
                                                                 : "PERIL_NOTHING_TO_BURN");
    }
    if (std::exchange(_isBurnHintShown, isShown) == isShown) return;
    if (const auto* hand = UILocalPlayerHandController::Find())
        hand->SceneObject().Component<HandPadNavigation>()->SelectHint =
            isShown ? "COMBAT_BURN_HINT_PAD" : "UI_CARD_SELECT";
}

// The fighter who has yet to throw while the others can only wait; nobody while the local player may still
// act.
const Creature* EncounterScreen::AwaitedFighter() const {
    if (!_fire->IsBurning() || !DiceController::IsInUse()) return nullptr;
    const DiceController& dice = *DiceController::Instance();
    std::vector<const Creature*> awaited;
    for (const Side side : {Side::Left, Side::Right}) {
        const Creature* fighter = dice.GetSideCreature(side);
        if (fighter && !dice.CreatureHasRolled(fighter)) awaited.push_back(fighter);
    }
    if (awaited.size() > 1) std::erase_if(awaited, [](const Creature* each) { return !PlayerOf(*each); });
    const Player* local = BaseGame::Instance()->LocalPlayer();
    if (awaited.size() != 1 || !local || awaited.front() == local->Creature()) return nullptr;
    // A computer throws at once, and until then the own dice are what there is to see.
    const Player* player = PlayerOf(*awaited.front());
    const BaseDiceRollConfig* own = OwnDice();
    const bool isPerson = player && player->IsNetworkPlayer();
    return isPerson || (own && own->IsFinished()) ? awaited.front() : nullptr;
}

const BaseDiceRollConfig* EncounterScreen::OwnDice() const {
    return _isLocalPlayerInvolved
               ? BaseGame::Instance()->LocalPlayer()->Creature()->CurrentBaseDiceRollConfig()
               : nullptr;
}

namespace {

bool HasThrown(const BaseDiceRollConfig& dice) { return dice.DiceLaunched() || dice.IsLaunchPending(); }

}  // namespace

// A burnt card may bring a die. It falls before the own throw, and may be the last that was needed: nobody is
// to think that his dice have been thrown without him.
void EncounterScreen::WatchForExtraDie() {
    constexpr float SecondsToRead = 2.5f;
    const BaseDiceRollConfig* own = OwnDice();
    if (!own) return;
    if (HasThrown(*own))
        _extraDieEnd = 0;
    else if (own->RollingCount() > 0)
        _extraDieEnd = Time::ScaledTime() + SecondsToRead;
}

bool EncounterScreen::HasExtraDie() const { return Time::ScaledTime() < _extraDieEnd; }

// The burning lasts until all have thrown, the own part in it only to the own throw.
std::string_view EncounterScreen::OwnStep() {
    if (HasExtraDie()) return "COMBAT_STEP_EXTRA";
    const BaseDiceRollConfig* own = OwnDice();
    const bool hasThrown = own && HasThrown(*own);
    const bool isRoll = _step == "COMBAT_STEP_ROLL" || (hasThrown && _step == "COMBAT_STEP_BURN");
    if (!isRoll || !DiceController::IsInUse()) return _step;
    // Dice that have been counted are gone, but what they said holds until others fall.
    const std::optional<bool> isRolling = DiceController::Instance()->AreThrownDiceRolling();
    if (isRolling) _haveDiceSpoken = !*isRolling;
    return _haveDiceSpoken ? "COMBAT_STEP_READ" : "COMBAT_STEP_ROLL";
}

// A player who has rolled has nothing left to burn: from then on the banner doesn't ask for it.
void EncounterScreen::ShowWhoIsAwaited() {
    if (!_waiting) return;
    const Creature* awaited = AwaitedFighter();
    _fireClock->SetActive(!awaited);
    _banner->SetText(awaited ? "COMBAT_STEP_WAIT" : OwnStep());
    for (const Player* person : OtherPeople())
        if (const std::optional<int> silence = SilenceWait::SecondsLeftOf(*person)) {
            const std::string words =
                *silence > 0 ? VantleCommon::StringTable::Text("WAIT_LINE_ROLL", *silence) : "WAIT_LINE";
            return _waiting->Show(WaitingSign::For({person}, words, words));
        }
    if (!awaited) return _waiting->Show(WaitingSign::For(WhoWaitsForOwnRoll(), "WAIT_FOR_YOUR_ROLL", ""));
    const Player* owner = PlayerOf(*awaited);
    _waiting->Show({{.Face = awaited->PortraitSpriteName(),
                     .Name = owner ? FullName(*owner) : NameOfCreature(*awaited),
                     .Doing = "WAIT_ROLLS",
                     .SecondsLeft = _fire->SecondsLeft()}});
}

// Players at other devices who have dice on the stage.
std::vector<const Player*> EncounterScreen::OtherPeople() const {
    std::vector<const Player*> people;
    if (!DiceController::IsInUse()) return people;
    for (const Side side : {Side::Left, Side::Right}) {
        const Creature* fighter = DiceController::Instance()->GetSideCreature(side);
        const Player* player = fighter ? PlayerOf(*fighter) : nullptr;
        if (player && player->IsNetworkPlayer() && !player->IsLocalNetworkPlayer()) people.push_back(player);
    }
    return people;
}

// Under a time limit the fire tells when the dice roll anyway.
std::vector<const Player*> EncounterScreen::WhoWaitsForOwnRoll() const {
    const BaseDiceRollConfig* own = OwnDice();
    if (!own || HasThrown(*own) || !_fire->IsBurning() || _fire->SecondsLeft() > 0) return {};
    std::vector<const Player*> waiting = OtherPeople();
    std::erase_if(waiting, [](const Player* player) {
        return !DiceController::Instance()->CreatureHasRolled(player->Creature());
    });
    return waiting;
}

// The dice are drawn after the interface, and would show through a card that is lifted over their tray.
void EncounterScreen::HideDiceUnderCards() {
    for (const auto& die : _coveredDice)
        if (die) die->Model()->SetEnabled(true);
    _coveredDice.clear();
    if (!_isLocalPlayerInvolved || !DiceController::IsInUse()) return;
    for (const auto& card : UILocalPlayerHandController::Find()->CardControllers())
        if (card->IsHoverOver() || card->IsSelected()) HideDiceUnder(*card->CardBack);
}

void EncounterScreen::HideDiceUnder(const Vantle::UIWidget& card) {
    constexpr float Margin = .3f;  // in dice
    const DiceController& dice = *DiceController::Instance();
    const auto corners = card.WorldCorners();
    for (const Side side : {Side::Left, Side::Right}) {
        const GridSet& grids = dice.SideGridSet(side);
        const Vantle::Vector3 from = dice.UIToDicePoint(corners[0], grids);
        const Vantle::Vector3 to = dice.UIToDicePoint(corners[2], grids);
        const Vantle::Vector3 middle = (from + to) / 2, reach = (to - from).Abs() / 2;
        const auto& covered = grids.Unresolved->SceneObject().Component<RemoteDiceRoller>()->CoveredGrid;
        for (const auto& grid : {grids.Hit, grids.Block, covered, grids.Unresolved})
            for (int i = 0; i < grid->Count(); ++i) {
                PhysicalDie* die = grid->Peek(i);
                if (!die || !die->Model()) continue;
                const Vantle::Vector3 away = (die->Transform().Position() - middle).Abs();
                if (away.x > reach.x + Margin || away.z > reach.z + Margin) continue;
                die->Model()->SetEnabled(false);
                _coveredDice.emplace_back(die);
            }
    }
}

void EncounterScreen::Announce(std::string_view step) {
    _step = step;
    _haveDiceSpoken = false;
    _banner->SetText(_step);
}

void EncounterScreen::StartBurning(TransactionPtr transaction, std::function<bool()> earlyCompleteCheck) {
    const bool isTaught = IsBurningTaught();
    Announce(isTaught ? "COMBAT_STEP_BURN" : "COMBAT_STEP_THROW");
    auto* burning = States().ChangeState<DiceRollMenuBurnState>(
        [isTaught](DiceRollMenuBurnState& state) { state.SkipBurning = !isTaught; });
    burning->SetOnCompleteTransaction(std::move(transaction));
    burning->SetEarlyCompleteFunc(std::move(earlyCompleteCheck));
}

void EncounterScreen::StartRolling(TransactionPtr transaction) {
    Announce("COMBAT_STEP_ROLL");
    States().ChangeState<DiceRollMenuRollState>()->CompleteOnDiceFinished(std::move(transaction));
}

void EncounterScreen::StartResolution(TransactionPtr transaction) {
    ToolTipController::GiveWay();
    Enter<DiceRollMenuResolveState>(std::move(transaction));
}

void EncounterScreen::FinishResolution() { States().ChangeState<DiceRollMenuDoneState>(); }

bool EncounterScreen::IsStepComplete() const {
    const auto* step = dynamic_cast<const DiceRollMenuStep*>(States().CurrentState());
    return step && step->IsCompleted();
}

void EncounterScreen::BeginClosing() {
    ShowBurnHint(false, false);
    _shown.Release();
    SceneObject().Notify("OnHide", Vantle::Reach::Below);
    ReturnToBoardButton->SceneObject().SetActive(false);
    SceneObject().Component<EncounterVisualizeState>()->ClearShownThings();
    if (std::exchange(_isLocalPlayerInvolved, false)) UILocalPlayerHandController::Find()->Restore();
}

void EncounterScreen::FinishClosing() {
    SceneObject().Component<DiceRollMenuDoneState>()->OnPanelsOpened();
    // A fighter's pictures weigh 18 MB, and a match brings a dozen fighters.
    VantleCommon::App::Instance()->TryUnloadAssets();
}

void EncounterScreen::Abort() {
    if (States().CurrentState()) States().CurrentState()->Abort();
    States().ChangeState<DiceRollMenuNoneState>();
    BeginClosing();
    SceneObject().ComponentBelow<EncounterBackground>()->CloseAtOnce();
    FinishClosing();
}

}  // namespace Veskaran::QuorvelVantle
