#pragma once

#include "client/frontend/MenuScreen.h"
#include "stage/Forward.h"
#include "stage/templates/Component.h"

namespace Veskaran::QuorvelEngine {
class GameGuidePageAsset;
}

namespace Veskaran::QuorvelVantle {

class GameGuideState;
struct GuideBlock;

// A page's title in the list.
class GameGuideListItem : public Vantle::SceneBehaviour {
public:
    Vantle::WeakReference<Vantle::UIToggle> Button;
    int GuideIndex = 0;

    void SetActive(bool active) const;
    void ShowGuidePage() const;

protected:
    void OnWake() override;

private:
    void OnButtonChanged(bool isChosen) {
        if (isChosen) ShowGuidePage();
    }

    SAVED_RECORD(GameGuideListItem)
};

// The rules, page by page: a list of titles beside the page that is open.
class GameGuideState : public MenuScreen {
public:
    // The contents of both stack what is put into them.
    Vantle::WeakReference<Vantle::UIScrollView> ScrollView, CurrentPageScrollView;
    Vantle::WeakReference<Vantle::UIText> PageTitle;
    Vantle::WeakReference<Vantle::UIButton> PreviousButton, NextButton;
    Vantle::Prefab ListItemPrefab, BodyLabelPrefab, BodySpritePrefab, SignedLabelPrefab, GapPrefab;
    float PageScrollMovement = 600;  // units a second, by the pad
    FMODAudioEvent ShowHideAudio, TraverseItemSound;

    // Does nothing beyond the first and the last page.
    void ShowPage(int guideIndex);

    void StateAwake() override;
    void StateEnter() override;
    void StateExit() override;
    void StateUpdate() override;

private:
    void OnGameGuidePrevButtonSelect() { ShowPage(_currentGuideIndex - 1); }
    void OnGameGuideNextButtonSelect() { ShowPage(_currentGuideIndex + 1); }
    void AddToPage(const GuideBlock& block) const;
    void AddSigned(const GuideBlock& block) const;

    std::vector<const QuorvelEngine::GameGuidePageAsset*> _pageAssets;
    std::vector<GameGuideListItem*> _listItems;
    int _currentGuideIndex = 0;

    SAVED_RECORD(GameGuideState)
};

}  // namespace Veskaran::QuorvelVantle
