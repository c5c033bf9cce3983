/*
 * Runs the screen of an interactive peril challenge, from filling it with the peril's owner,
 * symbols and card to fading it out. PerilsManager calls a start method for each state, and that
 * method hands its transaction to the encounter screen. Completing the resolution's transaction
 * begins the closing, which has two steps: EndPerilChallengeMenu starts the fade, and
 * OnEaseBackgroundOutFinished clears the card away and completes the transaction held for the end.
 * Abort goes straight to the second step.
 */
#include "client/hud/encounters/perils/PerilsMenuController.h"

#include "client/dice/DiceController.h"
#include "client/dice/EncounterCues.h"
#include "client/hud/cards/CardFace.h"
#include "client/hud/cards/UICardController.h"
#include "client/hud/encounters/EncounterScreen.h"
#include "client/hud/encounters/EncounterStartStates.h"
#include "client/hud/encounters/fights/BattleablePanelInfo.h"
#include "client/hud/encounters/perils/PerilWidgets.h"
#include "client/hud/encounters/perils/PerilsMenuVisualizeState.h"
#include "client/ui/UIPrologueElement.h"
#include "engine/cards/Card.h"
#include "engine/cards/CardType.h"
#include "engine/combat/Peril.h"
#include "engine/combat/PerilChallenge.h"
#include "engine/core/BaseGame.h"
#include "engine/core/SimpleTransaction.h"
#include "engine/core/players/Player.h"
#include "engine/creatures/Creature.h"
#include "engine/creatures/stats/CreatureStats.h"
#include "stage/ui/UISprite.h"
#include "stage/ui/controls/UIButton.h"

namespace Veskaran::QuorvelVantle {

using namespace QuorvelEngine;
using Vantle::Reach;

SAVED_MEMBERS(PerilsMenuController, UnownedPortraitSpriteName, PerilSymbolPanel, CardHolder, OwnerPortrait,
              PerilStartedSound, _cardDepth)

void PerilsMenuController::InitSingletonInstance() {
    Screen().ReturnToBoardButton->Clicked.Add(this, &PerilsMenuController::ReturnToBoard);
}

EncounterScreen& PerilsMenuController::Screen() const { return *SceneObject().Component<EncounterScreen>(); }

UICardController* PerilsMenuController::PerilCard() const {
    // The card is looked up under its holder at each call rather than remembered, so one that has
    // been destroyed or moved elsewhere isn't found.
    return CardHolder->SceneObject().ComponentBelow<UICardController>();
}

void PerilsMenuController::StartPerilChallengeMenu(TransactionPtr onStartCompleteTransaction,
                                                   bool forceWatch) {
    const PerilChallenge& challenge = *BaseGame::Instance()->ActivePerilChallenge();
    ForceWatch = forceWatch;
    // The screen opens before ShowPeril runs, which asks it whether the local player is involved
    // to choose the card's layer.
    Screen().Open(forceWatch, challenge.LocalPlayerInPeril());
    Screen().Announce("PERIL_TITLE");
    Message::Activate::Send(forceWatch, challenge.LocalPlayerInPeril());
    PlayIfSeen(PerilStartedSound);
    TransitionBackgroundIn(forceWatch, !forceWatch, false);
    Screen().Enter<PerilsMenuStartState>(std::move(onStartCompleteTransaction));
    ShowPeril(*challenge.Peril());

    Creature* hero = challenge.Player()->Creature();
    const CreatureStatsType stat = challenge.Peril()->CharacterStatsType();
    // Sent to the components below. UIPerilInfo takes the stat's type from it for its label.
    SceneObject().Notify("OnPerilPanelInfo", Reach::Below,
                         PerilPanelInfo{stat, hero->CreatureStats()->GetStat(stat)});
    SceneObject().Notify("OnBattleablePanelInfo", Reach::Below,
                         BattleablePanelInfo{hero, challenge.Phase(), PanelSide::Left});
}

void PerilsMenuController::ShowPeril(const Peril& peril) {
    // A peril that belongs to nobody has no owner. It gets the substitute portrait, and its card
    // is created with a null owner.
    Creature* owner = peril.Owner() ? peril.Owner()->Creature() : nullptr;
    OwnerPortrait->SetSprite(owner ? owner->PortraitSpriteName() : UnownedPortraitSpriteName);
    OwnerPortrait->SetAlpha(1);
    PerilSymbolPanel->CreateSymbolsForData(peril);

    UICardController* card = UICardController::Create(peril.Card(), owner);
    card->Transform().SetParent(CardHolder);
    card->Transform().SetLocalPosition({});
    card->SetLayer(Screen().IsLocalPlayerInvolved() ? CardLayer::All : CardLayer::Encounter);
    card->SetEnabled(false);
    card->Face()->SetLinksEnabled(true);
    UIPrologueElement::Name(card->SceneObject(), "PERILCHALLENGE_CARD");
    card->UpdatePanelDepth(_cardDepth);
}

void PerilsMenuController::StartVisualization(TransactionPtr transaction) {
    Screen().Enter<PerilsMenuVisualizeState>(std::move(transaction));
}

void PerilsMenuController::StartBurning(TransactionPtr transaction) {
    // The condition is a function, so the requirements are judged when the screen asks and not
    // when burning starts.
    Screen().StartBurning(std::move(transaction), [challenge = BaseGame::Instance()->ActivePerilChallenge()] {
        return challenge->RequirementsMet();
    });
}

void PerilsMenuController::StartRolling(TransactionPtr transaction) {
    Screen().StartRolling(std::move(transaction));
    // Burnt cards may already have met the requirements. The screen still enters its rolling
    // state, but no dice are thrown.
    if (!BaseGame::Instance()->ActivePerilChallenge()->RequirementsMet())
        DiceController::Instance()->DoRoll(Side::Left);
}

void PerilsMenuController::StartResolution(TransactionPtr transaction) {
    const PerilChallenge& challenge = *BaseGame::Instance()->ActivePerilChallenge();
    const bool isGate = challenge.Peril()->Card()->Type() == CardType::PalacePeril;
    // Failure is tested first, so a gate whose requirements are not met gets the same line as any
    // other failed peril.
    Screen().Announce(!challenge.RequirementsMet() ? "PERIL_STEP_FAILED"
                      : isGate                     ? "PERIL_STEP_GATE_OPENS"
                                                   : "PERIL_STEP_ESCAPED");
    // Attached here because the transaction is moved away below. The weak reference covers a menu
    // that is gone before the resolution completes.
    transaction->InsertCompleteAction([self = Vantle::WeakReference(this)] {
        if (self) self->EndPerilChallengeMenu();
    });
    Screen().StartResolution(std::move(transaction));
}

void PerilsMenuController::EndPerilChallengeMenu() {
    // Read before the screen starts closing, as AnnounceEnd still needs the answer afterwards.
    const bool isLocal = Screen().IsLocalPlayerInvolved();
    Screen().FinishResolution();
    Screen().BeginClosing();
    // Set before the fade starts, so that a fade which ends at once can clear it again.
    _transitioningBackgroundOut = true;
    TransitionBackgroundOut();
    AnnounceEnd(isLocal);
}

void PerilsMenuController::Abort() {
    const bool isLocal = Screen().IsLocalPlayerInvolved();
    // Released first, because OnEaseBackgroundOutFinished below completes whatever is still held,
    // and an aborted challenge has no end to report.
    _onEndCompleteTransaction.Release();
    Screen().Abort();
    OnEaseBackgroundOutFinished();
    AnnounceEnd(isLocal);
}

void PerilsMenuController::AnnounceEnd(bool wasLocalPlayerInPeril) {
    // Listeners get the old value of ForceWatch, while the member is already reset for the next
    // challenge.
    Message::Deactivate::Send(std::exchange(ForceWatch, false), wasLocalPlayerInPeril);
    ReturnToBoard();
}

void PerilsMenuController::SetEndPerilChallengeCompleteTransaction(TransactionPtr transaction) {
    // If the fade is already over, the transaction is not kept and the end of the challenge
    // doesn't wait for this menu.
    if (_transitioningBackgroundOut) _onEndCompleteTransaction.Hold(std::move(transaction));
}

void PerilsMenuController::OnEaseBackgroundOutFinished() {
    _transitioningBackgroundOut = false;
    if (UICardController* card = PerilCard()) card->Destroy();
    Screen().FinishClosing();
    // Completed last, so that whatever continues from here finds the card gone and the screen
    // closed.
    _onEndCompleteTransaction.Complete();
}

}  // namespace Veskaran::QuorvelVantle
