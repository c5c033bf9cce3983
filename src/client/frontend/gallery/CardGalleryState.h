#pragma once

#include "client/frontend/MenuScreen.h"
#include "client/frontend/gallery/CardPages.h"
#include "client/fx/TweenConfig.h"
#include "common/messaging/MessageRegister.h"
#include "stage/Forward.h"

namespace Veskaran::QuorvelVantle {

class CardGalleryHeaderItem;
class PlayerDeck;
class UICardGallerySlot;
class UIControllerIcon;

// An album of the game's cards, a page at a time, with a tab for each category. Only the page that is open
// has cards made for it.
class CardGalleryState : public MenuScreen {
public:
    // Which way the old page leaves.
    enum class PageTransitionType { FlyRight = 1, None = 0, FlyLeft = -1 };

    Vantle::WeakReference<Vantle::Transform> Tabs, CardsContainer;
    Vantle::Prefab SlotPrefab;
    int Columns = 6, Rows = 2;
    Vantle::Vector2 SlotSpacing{184, 268};
    Vantle::WeakReference<Vantle::UIText> PageLabel, ContentsLabel;  // the second only for browsing
    Vantle::WeakReference<Vantle::UIButton> PreviousButton, NextButton;
    // At the two buttons, while the open tab has new cards on a page that way.
    Vantle::WeakReference<Vantle::SceneObject> NewBefore, NewAfter;
    // Around the gamepad's slot, and behind a card that is enlarged.
    Vantle::WeakReference<Vantle::UISprite> OutlineSprite, Shade;
    TweenConfig PageFlyOut{0.2f, Vantle::EaseType::QuadOut}, PageFlyIn{0.2f, Vantle::EaseType::QuadIn};
    float PageFlyDistance = 1200, LoadDelay = 0.5f;
    FMODAudioEvent ChangePageAudio, ControllerMoveAudio;

    void StateAwake() override;
    void StateEnter() override;
    void StateExit() override;
    void StateUpdate() override;
    // Puts an enlarged card back before it leaves.
    void StateBack() override;

protected:
    virtual bool IsDeckBuilder() const { return false; }
    virtual PlayerDeck* CurrentDeck() const { return nullptr; }
    virtual CardPages SetupCards() { return CardPages::ByType(SlotCount()); }
    virtual void UpdateCardTypeButtonLabel(const CardGalleryHeaderItem& tab) const;
    virtual void LoadCategory(CardCategory category, PageTransitionType transitionType);

    int SlotCount() const { return Columns * Rows; }
    void UpdateCardTypeUnlockCounts() const;
    // Does nothing for the open page, or while a page is flying, unless it is forced.
    void LoadPage(int pageIndex, PageTransitionType transitionType, bool force = false);

    CardPages _pages;
    int _pageIndex = -1;
    std::vector<CardGalleryHeaderItem*> _headerItems;  // those that are shown, from left to right

private:
    void ShowTabs();
    Vantle::Routine LoadPageRoutine(PageTransitionType transitionType);
    void DestroyCardControllers() const;
    void ShowCurrentTab(CardCategory category);
    // The gamepad begins at its slot.
    int SelectOpeningPage(CardCategory category);
    void ShowWayToCards() const;
    void OnHeaderItemClick();
    void StepPage(int direction);
    void PreviousPage() { StepPage(-1); }
    void NextPage() { StepPage(1); }
    void StepTab(int direction);
    void StepSlot(int right, int down);
    void ReadGamepad();
    void OnControlSchemesChanged();

    std::vector<UICardGallerySlot*> _cardSlots;  // row by row
    int _selectedSlot = 0;
    CardCategory _currentCategory = CardCategory::Invalid;
    bool _transitioningPage = false, _wasFocused = false;
    Vantle::WeakReference<UIControllerIcon> _lookIcon;
    Common::MessageRegister _messageRegister;

    SAVED_RECORD(CardGalleryState)
};

}  // namespace Veskaran::QuorvelVantle
