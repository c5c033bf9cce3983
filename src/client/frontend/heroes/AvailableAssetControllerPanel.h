#pragma once

#include "client/audio/FMODAudioEvent.h"
#include "client/frontend/heroes/ChooseHeroIcon.h"
#include "stage/Forward.h"

namespace Veskaran::QuorvelVantle {

// A strip of icons of which one is selected; the first is the choice by chance. It lays them out, scrolls
// when they don't fit, and lets mouse, finger and gamepad choose while it is enabled.
class AvailableAssetControllerPanel : public Vantle::SceneBehaviour {
public:
    static constexpr float GRID_MOVE_DELAY = 0.17f;  // seconds between two moves of a held stick

    // After every selection that the player makes, and none that code does.
    Common::WeakEvent<> Selected;

    Vantle::Prefab IconPrefab;
    std::string RandomIconSpriteName;
    Vantle::Vector2 IconSpacing{76, -64};  // between columns, and from the first row to the second
    float MinimumWidth = 0;
    float PhoneExtraSpacing = 5, PhoneExtraScale = 0.7f;
    float SlideDuration = 0.25f, FadeDuration = 0.1f;
    float ScrollAmount = 100;
    // From each end of the strip; the notch of an iPhone X takes more.
    float PanelExtraSpaceFromEdgeIPhoneX = 65;
    float ScrollButtonDistanceFromEdge = 10, ScrollButtonDistanceFromEdgeIPhoneX = 70;
    TweenConfig FadeInConfig{0.25f, Vantle::EaseType::CubicIn},
        FadeOutConfig{0.25f, Vantle::EaseType::CubicOut};
    float AutoScrollTimeBase = 3000;  // the higher, the slower a phone's strip gathers speed
    FMODAudioEvent OnSelectSound, OnHoverSound;

    // Begins a new strip with the choice by chance, selected; add the others, then arrange them.
    ChooseHeroIcon& ClearIcons();
    ChooseHeroIcon& AddIcon();
    void ArrangeIcons();

    // Disabled icons are seen but inert.
    void EnableIcons();
    void DisableIcons();
    Vantle::Tween ShowPanel() { return FadeTo(FadeInConfig, 1); }
    Vantle::Tween HidePanel() { return FadeTo(FadeOutConfig, 0); }
    // Slides and fades the strip; it is inactive once it has faded out.
    Vantle::Tween PrepareTweensForPanelPresentation(const Vantle::Vector3& startPos,
                                                    const Vantle::Vector3& endPos, bool appears,
                                                    Vantle::EaseType easeType);

    // Null before there are icons.
    ChooseHeroIcon* SelectedIcon() const;
    // The choice by chance for an id that no icon has.
    void SetSelected(QuorvelEngine::GameDatabaseAssetId gameDatabaseAssetId);
    void SetSelectedIndex(int index);
    // Without a candidate the selection stays.
    void ChooseRandomIcon();

    // Gives the heroes the skins that the seat would wear, and greys those that others have taken.
    void RefreshHeroIconAvailability(const QuorvelEngine::Player& currentConfiguringPlayer,
                                     bool preserveSelectedSkinId);
    void UpdateHeroIconOwners(const QuorvelEngine::Player& currentConfiguringPlayer);

    bool CanScroll() const;
    void ScrollLeft() { Scroll(ScrollAmount); }
    void ScrollRight() { Scroll(-ScrollAmount); }
    // To and fro, until the player touches the strip.
    void StartAutoScroll();

protected:
    void OnWake() override;
    void OnUpdate() override;

private:
    void KeepClearOfTheEdges();
    Vantle::Tween FadeTo(const TweenConfig& config, float alpha);
    void OnAnyPress(Vantle::SceneObject* object, bool isDown);
    void OnSelectIcon(ChooseHeroIcon* icon);
    void OnHoverIcon(ChooseHeroIcon* icon, bool isOver);
    void CheckControllerInput();
    void Step(Vantle::Vector2 direction);
    void Scroll(float way);
    // To the end that the selection is nearer to.
    void SnapScroll() const;
    Vantle::Routine AutoScroll();

    Vantle::WeakReference<Vantle::UIScrollView> _scrollView;  // its content is a widget, and holds the icons
    Vantle::WeakReference<Vantle::UIButton> _scrollLeftButton, _scrollRightButton;
    std::vector<Vantle::WeakReference<ChooseHeroIcon>> _selectIcons;
    int _currentSelectedIndex = 0;
    bool _areIconsEnabled = false;
    bool _isAllowAutoScroll = false;
    double _lastMove = -1;

    SAVED_RECORD(AvailableAssetControllerPanel)
};

}  // namespace Veskaran::QuorvelVantle
