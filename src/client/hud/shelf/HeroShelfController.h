#pragma once

#include "client/audio/FMODAudioEvent.h"
#include "client/hud/cards/ICardShelf.h"
#include "client/hud/shelf/HeroShelf.h"
#include "client/input/InputController.h"
#include "client/match/HudPanels.h"
#include "common/core/SceneBehaviourSingleton.h"
#include "common/messaging/MessageRegister.h"
#include "engine/Forward.h"
#include "stage/Forward.h"
#include "stage/templates/Component.h"
#include "vantle/core/Hold.h"

namespace Veskaran::QuorvelVantle {

class ITurnTakerTab;
class ShelfCharacterPanel;
class ShelfInventoryPanel;
class ShelfJournalPanel;
class UIShowHideTween;

// By the player, for as long as a card is on its way into a slot, or only to be watched. While the shelf is
// open, a later one replaces an earlier one.
ENUM(HeroShelfOpenType, int, Manual, Auto, NonInteractive)
ENUM(HeroShelfInfoPanel, int, None = -1, Character, Inventory, Journal)

// The sheet of one creature at a time, on three pages: who opens and closes it, and what it shows.
class HeroShelfController : public Common::SceneBehaviourSingleton<HeroShelfController>,
                            public IHeroShelf,
                            public ICardShelf {
public:
    using Action = std::function<void()>;

    struct Message {
        struct OpenBegin
            : Common::IMessage<OpenBegin, void(HeroShelfController* shelf, HeroShelfOpenType openType)> {};
        struct OpenEnd : Common::IMessage<OpenEnd, void(HeroShelfController* shelf)> {};
        struct CloseBegin : Common::IMessage<CloseBegin, void(HeroShelfController* shelf)> {};
        struct CloseEnd : Common::IMessage<CloseEnd, void(HeroShelfController* shelf)> {};
        struct ActivateShelfInfoPanel
            : Common::IMessage<ActivateShelfInfoPanel, void(HeroShelfInfoPanel page)> {};
    };

    Vantle::WeakReference<HeroShelf> ScrollingShelf;
    std::vector<Vantle::WeakReference<ITurnTakerTab>>
        TurnTakerTabs;  // filled from the end, where the King is
    Vantle::WeakReference<Vantle::UIToggle> CharacterShelfTab, InventoryShelfTab, JournalShelfTab;
    Vantle::WeakReference<Vantle::UIButton> CloseButton;  // on the sheet's corner
    Vantle::WeakReference<Vantle::SceneObject> ShelfBackground, HeroTabPanel;
    std::vector<Vantle::WeakReference<Vantle::SceneObject>> Glyphs;  // of the tabs and the closing button
    // The glyphs of the two pages whose buttons mean something else while the shelf is closed.
    std::vector<Vantle::WeakReference<Vantle::SceneObject>> PageGlyphs;
    Vantle::WeakReference<QuorvelVantle::ShelfCharacterPanel> ShelfCharacterPanel;
    Vantle::WeakReference<QuorvelVantle::ShelfInventoryPanel> ShelfInventoryPanel;
    Vantle::WeakReference<QuorvelVantle::ShelfJournalPanel> ShelfJournalPanel;
    Vantle::WeakReference<UIShowHideTween> ShowHideTween;

    // The actions run after the slide, or at once when the shelf doesn't move. A disabled shelf opens only to
    // be watched, and doesn't close.
    void Open(HeroShelfOpenType openType, HeroShelfInfoPanel page,
              HeroShelfOpenDistance openDistance = HeroShelfOpenDistance::Full, Action onComplete = nullptr);
    void Close(Action onComplete);
    void Close() override { Close(nullptr); }
    void DismissToMap() { Close(); }
    void OnFlickRight() { Close(); }
    bool IsOpen() const override { return _isOpen; }

    // For the page that ends a match: there, the tabs and the menu's button are one column in the corner.
    void MoveToCorner(int depth);

    bool ShelfEnabled() const { return _isEnabled; }
    void SetShelfEnabled(bool isEnabled) override;
    bool InteractionEnabled() const;

    HeroShelfInfoPanel ActiveShelfInfoPanel() const { return _page; }
    void ActivateShelfInfoPanel(HeroShelfInfoPanel page);
    void SetCreature(QuorvelEngine::Creature& creature);
    // While this holds, the button of the players' summary opens the platform's page about a player instead.
    bool OffersPlayerOverlay() const;

    bool ShowingLocalPlayerCreature() const override;
    bool IsShowingInventory() const override { return _page == HeroShelfInfoPanel::Inventory; }
    std::vector<UICardSlot*> Slots(QuorvelEngine::CardAction kind) const override;
    void OpenForDraggedCard() override;
    void OpenForPresentation(Action onOpen) override;
    // A shelf that the player has touched doesn't close by itself.
    void OnShelfPressedOrDragged() override;

protected:
    void InitSingletonInstance() override;
    void OnStart() override;
    void OnUpdate() override;

private:
    void RegisterTurnTakers();
    void ShowPanels(bool isShown);
    void ShowTabs();
    void OnClosed();
    bool IsCardOnItsWay() const;
    void WalkHeroTabs(bool isWalked) const;
    // The buttons that put a held card into its place, or away, are also those of the pages.
    bool IsPadBusyWithCard() const;
    void ReadKeys();
    void ShelfTabPressed(HeroShelfInfoPanel page);
    template <HeroShelfInfoPanel Page>
    void OnPageTab();
    void HeroTabChanged();
    void OnCloseButton();
    void OnBack(VantleCommon::InputController::BackButtonEvent& event);
    void OnSwipe(VantleCommon::InputController::SwipeEvent& swipe);
    void OnPress(Vantle::SceneObject* object, bool isDown);
    void OnPrepareToUnequipCard(QuorvelEngine::Creature* creature);
    void OnUnequipCard(QuorvelEngine::Creature* creature);

    FMODAudioEvent _openShelfAudio, _closeShelfAudio, _tabChangedAudio;

    QuorvelEngine::Creature* _currentCreature = nullptr;
    HeroShelfOpenType _openType = HeroShelfOpenType::Manual;
    HeroShelfInfoPanel _page = HeroShelfInfoPanel::Character;
    bool _isEnabled = false, _isOpen = false, _isUnequipping = false;
    bool _isInCorner = false;
    bool _isCardRaised = false, _isPadForCard = false;
    Vantle::Hold _dismissal;
    Common::MessageRegister _messageRegister;

    SAVED_RECORD(HeroShelfController)
};

}  // namespace Veskaran::QuorvelVantle
