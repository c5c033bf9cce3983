#pragma once

#include "client/audio/FMODAudioEvent.h"
#include "client/hud/encounters/EncounterMenuController.h"
#include "common/messaging/Message.h"
#include "engine/Forward.h"
#include "engine/core/HeldTransaction.h"
#include "stage/Forward.h"

namespace Veskaran::QuorvelVantle {

class EncounterScreen;
class UICardController;
class UIPerilSymbolPanel;

// The screen of an interactive peril challenge. It has a state for each of the challenge's, which completes
// the transaction that it is started with.
class PerilsMenuController : public EncounterMenuController<PerilsMenuController> {
public:
    using TransactionPtr = QuorvelEngine::TransactionPtr;

    struct Message {
        struct Activate : Common::IMessage<Activate, void(bool forceWatch, bool localPlayerInPeril)> {};
        struct Deactivate : Common::IMessage<Deactivate, void(bool forceWatch, bool localPlayerInPeril)> {};
        struct DeactivatePerilPeeking : Common::IMessage<DeactivatePerilPeeking, void()> {};
    };

    std::string UnownedPortraitSpriteName;
    Vantle::WeakReference<UIPerilSymbolPanel> PerilSymbolPanel;
    Vantle::WeakReference<Vantle::Transform> CardHolder;
    Vantle::WeakReference<Vantle::UISprite> OwnerPortrait;
    FMODAudioEvent PerilStartedSound;

    // Without forceWatch the menu runs unseen until the player peeks.
    void StartPerilChallengeMenu(TransactionPtr onStartCompleteTransaction, bool forceWatch);
    void StartVisualization(TransactionPtr transaction);
    void StartBurning(TransactionPtr transaction);
    void StartRolling(TransactionPtr transaction);
    // The menu closes after the resolution.
    void StartResolution(TransactionPtr transaction);
    // Holds the transaction for as long as the background is still closing.
    void SetEndPerilChallengeCompleteTransaction(TransactionPtr transaction);
    void Abort();

    // The card of the peril. Null once it has burnt, or another view has taken it from its holder.
    UICardController* PerilCard() const;
    EncounterScreen& Screen() const;
    void ReturnToBoard() { Message::DeactivatePerilPeeking::Send(LogTag::UI); }

protected:
    void InitSingletonInstance() override;
    void OnEaseBackgroundOutFinished() override;

private:
    void ShowPeril(const QuorvelEngine::Peril& peril);
    void EndPerilChallengeMenu();
    void AnnounceEnd(bool wasLocalPlayerInPeril);

    int _cardDepth = 30;

    bool _transitioningBackgroundOut = false;
    QuorvelEngine::HeldTransaction _onEndCompleteTransaction;

    SAVED_RECORD(PerilsMenuController)
};

}  // namespace Veskaran::QuorvelVantle
