/*
 * Runs a strip of icons of which one is selected, and scrolls it by buttons, by pad or by itself.
 * ClearIcons begins a strip with the random choice at index 0, AddIcon extends it, and
 * ArrangeIcons has to follow to place the icons and size the content. Clicks and pad steps meet in
 * OnSelectIcon, which raises Selected, whereas SetSelected and SetSelectedIndex change the
 * selection silently. Input counts only while the icons are enabled, and a press, a choice or a
 * scroll button ends the scrolling that runs by itself.
 */
#include "client/frontend/heroes/AvailableAssetControllerPanel.h"

#include <algorithm>
#include <cmath>

#include "assets/CreatureAssets.h"
#include "client/frontend/heroes/StripLayout.h"
#include "client/input/InputController.h"
#include "client/session/MetaGame.h"
#include "common/logging/Log.h"
#include "engine/core/BaseGame.h"
#include "engine/core/players/Player.h"
#include "stage/ui/UIPanel.h"
#include "stage/ui/UIWidget.h"
#include "stage/ui/controls/UIButton.h"
#include "stage/ui/controls/UIScrollView.h"
#include "stage/ui/events/UIEvents.h"
#include "vantle/core/Clock.h"
#include "vantle/math/Scalars.h"

namespace Veskaran::QuorvelVantle {

using namespace Vantle;
using namespace QuorvelEngine;
using VantleCommon::InputController;

SAVED_MEMBERS(AvailableAssetControllerPanel, IconPrefab, RandomIconSpriteName, IconSpacing, MinimumWidth,
              PhoneExtraSpacing, PhoneExtraScale, SlideDuration, FadeDuration, ScrollAmount,
              PanelExtraSpaceFromEdgeIPhoneX, ScrollButtonDistanceFromEdge,
              ScrollButtonDistanceFromEdgeIPhoneX, FadeInConfig, FadeOutConfig, AutoScrollTimeBase,
              OnSelectSound, OnHoverSound, _scrollView, _scrollLeftButton, _scrollRightButton)

void AvailableAssetControllerPanel::OnWake() {
    // Invisible from the start, until FadeTo or a presentation raises the alpha.
    SceneObject().Component<UIPanel>()->SetAlpha(0);
    _scrollLeftButton->Clicked.Add(this, &AvailableAssetControllerPanel::ScrollLeft);
    _scrollRightButton->Clicked.Add(this, &AvailableAssetControllerPanel::ScrollRight);
    UIEvents::Pressed.Add(this, &AvailableAssetControllerPanel::OnAnyPress);
    KeepClearOfTheEdges();
}

void AvailableAssetControllerPanel::KeepClearOfTheEdges() {
    const bool isNotched = Common::Platform::IsIPhoneX();
    UIWidget& view = *_scrollView->SceneObject().Component<UIWidget>();
    // Measured before the view is narrowed below, so the buttons are placed by the full width: a
    // width of 1000 and a distance of 40 put them at -460 and 460.
    const float reach =
        view.Size().x / 2 - (isNotched ? ScrollButtonDistanceFromEdgeIPhoneX : ScrollButtonDistanceFromEdge);
    _scrollLeftButton->Transform().SetLocalPosition({-reach, 0, 0});
    _scrollRightButton->Transform().SetLocalPosition({reach, 0, 0});
    if (isNotched) view.SetWidth(view.Size().x - 2 * PanelExtraSpaceFromEdgeIPhoneX);
}

void AvailableAssetControllerPanel::OnUpdate() {
    // Decided anew each frame, because the room to scroll changes with the icons and with the
    // width of the view.
    const bool showsButtons = _areIconsEnabled && CanScroll();
    _scrollLeftButton->SceneObject().SetActive(showsButtons);
    _scrollRightButton->SceneObject().SetActive(showsButtons);
    if (_areIconsEnabled && InputController::Instance()->IsController()) CheckControllerInput();
}

// The icons.

ChooseHeroIcon& AvailableAssetControllerPanel::ClearIcons() {
    // The list is emptied before the old icons go, so SelectedIcon can't return one that is being
    // destroyed.
    for (const auto& icon : std::exchange(_selectIcons, {})) {
        icon->SceneObject().SetActive(false);
        World::Destroy(icon->SceneObject());
    }
    // The random icon is the first to enter the empty list, so index 0 is valid again as soon as
    // it has been added.
    _currentSelectedIndex = 0;
    ChooseHeroIcon& icon = AddIcon();
    icon.ConfigureForRandomChoice(RandomIconSpriteName);
    icon.SceneObject().SetName(SceneObject().Name() + " Icon (Random)");
    return icon;
}

ChooseHeroIcon& AvailableAssetControllerPanel::AddIcon() {
    ChooseHeroIcon* icon = IconPrefab.Create<ChooseHeroIcon>(_scrollView->Content);
    icon->Clicked.Add(this, &AvailableAssetControllerPanel::OnSelectIcon);
    icon->Hovered.Add(this, &AvailableAssetControllerPanel::OnHoverIcon);
    _selectIcons.emplace_back(icon);
    return *icon;
}

void AvailableAssetControllerPanel::ArrangeIcons() {
    const bool isOneRow = Common::Platform::IsMobilePlatform() && Common::Platform::IsDeviceScreenPhone();
    const float column = isOneRow ? IconSpacing.x * (1 + PhoneExtraScale) + PhoneExtraSpacing : IconSpacing.x;
    // At least one icon is needed, as the width below is taken from the first one. ClearIcons sees
    // to that.
    const int count = int(_selectIcons.size());
    float reach = 0;
    for (int index = 0; index < count; ++index) {
        // A single row is centred on 0: three icons with a column of 100 stand at -100, 0 and 100.
        const Vector2 place =
            isOneRow ? Vector2{column * (float(index) - float(count - 1) / 2), 0}
                     : StripLayout::PlaceOnTwoRows(index, count, IconSpacing) - Vector2{0, IconSpacing.y / 2};
        ChooseHeroIcon& icon = *_selectIcons[size_t(index)].Target();
        icon.Transform().SetLocalPosition(place.AddZ(0));
        if (isOneRow) icon.Enlarge(PhoneExtraScale);
        reach = std::max(reach, std::abs(place.x));
    }
    // With room for the outermost icons to grow, so that the strip doesn't shift when they do.
    const float width = 2 * reach + column * _selectIcons.front()->SelectedIconScale;
    // KeepClearOfTheEdges took the same amount from the view, so the minimum width has to shrink
    // with it.
    const float inset = Common::Platform::IsIPhoneX() ? 2 * PanelExtraSpaceFromEdgeIPhoneX : 0;
    // With a reach of 100, a column of 100 and a scale of 1.2 the strip is 320 wide. A shorter
    // strip is widened to the minimum.
    _scrollView->Content->SceneObject().Component<UIWidget>()->SetWidth(
        std::max(width, MinimumWidth - inset));
    _scrollView->ResetPosition();
}

void AvailableAssetControllerPanel::EnableIcons() {
    _areIconsEnabled = true;
    if (ChooseHeroIcon* icon = SelectedIcon()) icon->RunSelectedTween();
}

// The selection itself stays, so EnableIcons can enlarge the same icon again.
void AvailableAssetControllerPanel::DisableIcons() {
    _areIconsEnabled = false;
    for (const auto& icon : _selectIcons) icon->RunDeselectedTween();
}

Tween AvailableAssetControllerPanel::FadeTo(const TweenConfig& config, float alpha) {
    auto* panel = SceneObject().Component<UIPanel>();
    // A fade that is still running would go on pulling the alpha towards its own goal.
    Tween::StopAll(panel);
    return config.Play(panel).Alpha(alpha);
}

Tween AvailableAssetControllerPanel::PrepareTweensForPanelPresentation(const Vector3& startPos,
                                                                       const Vector3& endPos, bool appears,
                                                                       EaseType easeType) {
    // Switched on even when the panel is about to vanish, since it has to be seen while it slides
    // out. The call at the end of the sequence switches it off.
    SceneObject().SetActive(true);
    auto* panel = SceneObject().Component<UIPanel>();
    Transform().SetLocalPosition(startPos);
    panel->SetAlpha(appears ? 0 : 1);
    // Done while the alpha is still 0, so the jump to the selected icon isn't seen.
    if (appears) SnapScroll();
    return Tween::Sequence(this)
        .Append(Tween::To(Transform(), SlideDuration).LocalPosition(endPos).Ease(easeType))
        .Join(Tween::To(panel, FadeDuration).Alpha(appears ? 1 : 0).Ease(easeType))
        .AppendCall([this, appears] { SceneObject().SetActive(appears); });
}

// Selecting.

ChooseHeroIcon* AvailableAssetControllerPanel::SelectedIcon() const {
    return _selectIcons.empty() ? nullptr : _selectIcons[size_t(_currentSelectedIndex)].Target();
}

void AvailableAssetControllerPanel::SetSelected(GameDatabaseAssetId gameDatabaseAssetId) {
    const auto found = std::ranges::find_if(_selectIcons, [&](const ChooseHeroIcon* icon) {
        return icon->AssignedAssetId() == gameDatabaseAssetId;
    });
    // An id that no icon has leads to index 0, which is the random choice.
    SetSelectedIndex(found == _selectIcons.end() ? 0 : int(found - _selectIcons.begin()));
}

void AvailableAssetControllerPanel::SetSelectedIndex(int index) {
    // Choosing the same index again would only restart the tweens. Past this test the list can't
    // be empty, so SelectedIcon gives an icon.
    if (index == _currentSelectedIndex || index < 0 || index >= int(_selectIcons.size())) return;
    SelectedIcon()->RunDeselectedTween();
    _currentSelectedIndex = index;
    // While the icons are disabled, the new one stays small, and EnableIcons enlarges it later.
    if (_areIconsEnabled) SelectedIcon()->RunSelectedTween();
    if (CanScroll()) _scrollView->ScrollIntoView(SelectedIcon()->Transform());
}

void AvailableAssetControllerPanel::ChooseRandomIcon() {
    std::vector<const ChooseHeroIcon*> candidates;
    for (const ChooseHeroIcon* icon : _selectIcons)
        if (!icon->IsRandomChoice() && icon->CanBeSelected()) candidates.push_back(icon);
    // The choice is made silently, with neither the sound nor the Selected event. Without
    // candidates, the selection stays as it is and an error is logged.
    if (Log::CheckError(LogTag::None, !candidates.empty(), "No selectable icons available"))
        SetSelected(MetaGame::Random().Pick(candidates)->AssignedAssetId());
}

void AvailableAssetControllerPanel::OnSelectIcon(ChooseHeroIcon* icon) {
    if (!_areIconsEnabled) return;
    _isAllowAutoScroll = false;
    // For the icon that is already selected this changes nothing, but the sound and the event
    // still follow.
    SetSelected(icon->AssignedAssetId());
    if (InputController::Instance()->IsController() && CanScroll()) _scrollView->CenterOn(icon->Transform());
    OnSelectSound.PlayOneShot();
    // Raised last, so that listeners already find the new icon through SelectedIcon.
    Selected.Raise();
}

void AvailableAssetControllerPanel::OnHoverIcon(ChooseHeroIcon* icon, bool isOver) {
    // The selected icon has a tween of its own, which those for hovering would disturb.
    if (!_areIconsEnabled || icon == SelectedIcon()) return;
    if (!isOver) return icon->RunHoverOutTween();
    icon->RunHoverOverTween();
    OnHoverSound.PlayOneShot();
}

void AvailableAssetControllerPanel::CheckControllerInput() {
    const auto& actions = InputController::Actions();
    const Vector2 stick = actions.LeftStick().Vector();
    if (actions.LeftStick().IsPressed()) {
        // A stick that is held moves one step per delay. Until the delay is over, the directional
        // pad isn't read either.
        if (Clock::RealTimeSinceStart() - _lastMove <= GRID_MOVE_DELAY) return;
        _lastMove = Clock::RealTimeSinceStart();
        return Step(stick.Normalized());
    }
    // Letting go puts the last move before the start of the clock, so a new push needn't wait for
    // the rest of the old delay.
    _lastMove = -1;
    if (actions.DPad().WasPressedOrRepeated()) Step(actions.DPad().Vector());
}

void AvailableAssetControllerPanel::Step(Vector2 direction) {
    constexpr float EighthOfATurn = 0.38f;  // the sine of half of it
    // Rounds a direction to one of eight: (0.95, 0.3) becomes (1, 0), and (0.7, 0.7) becomes (1,
    // 1).
    const auto rounded = [](float axis) { return int(axis > EighthOfATurn) - int(axis < -EighthOfATurn); };
    if (_selectIcons.empty()) return;
    const int index = StripLayout::Neighbour(_currentSelectedIndex, int(_selectIcons.size()),
                                             rounded(direction.x), rounded(direction.y));
    if (index == _currentSelectedIndex) return;
    // A step to the right that lands on a lower index has gone round the end: from 9 to 0, -9
    // times 1 is below 0. This has to be worked out before OnSelectIcon changes the current index.
    // SnapScroll then takes the strip straight to the other end.
    const bool wraps = float(index - _currentSelectedIndex) * direction.x < 0 && rounded(direction.y) == 0;
    OnSelectIcon(_selectIcons[size_t(index)]);
    if (wraps) SnapScroll();
}

// Heroes.

void AvailableAssetControllerPanel::RefreshHeroIconAvailability(const Player& currentConfiguringPlayer,
                                                                bool preserveSelectedSkinId) {
    for (ChooseHeroIcon* icon : _selectIcons) {
        const HeroAsset* hero = icon->AssignedHero();
        // The random icon has no hero and is passed over. On request the selected icon is too, so
        // that it keeps the skin it shows.
        if (!hero || (preserveSelectedSkinId && icon == SelectedIcon())) continue;
        // Preferred skins belong to the local human player, so the icons show default skins while
        // anyone else is being configured.
        icon->ConfigureForHero(*hero, currentConfiguringPlayer.IsLocalHumanPlayer()
                                          ? hero->GetPreferredHeroSkinAssetId()
                                          : hero->GetDefaultSkinAssetId());
    }
    UpdateHeroIconOwners(currentConfiguringPlayer);
}

void AvailableAssetControllerPanel::UpdateHeroIconOwners(const Player& currentConfiguringPlayer) {
    const std::vector<Player*>& players = BaseGame::Instance()->Players();
    for (ChooseHeroIcon* icon : _selectIcons) {
        if (!icon->AssignedHero()) continue;
        // The player being configured is left out, so an icon counts as taken only when another
        // player has chosen its hero. Passing null below clears an owner from before.
        const auto owner = std::ranges::find_if(players, [&](Player* player) {
            return player != &currentConfiguringPlayer &&
                   player->PreGameConfig().ChosenHeroAssetId() == icon->AssignedAssetId();
        });
        icon->ConfigureOwningPlayer(owner == players.end() ? nullptr : *owner);
    }
}

// Scrolling.

bool AvailableAssetControllerPanel::CanScroll() const { return _scrollView->CanMove(); }

void AvailableAssetControllerPanel::Scroll(float way) {
    _isAllowAutoScroll = false;
    if (CanScroll()) _scrollView->SpringTo(_scrollView->Content->LocalPosition().XY() + Vector2{way, 0});
}

void AvailableAssetControllerPanel::SnapScroll() const {
    if (!CanScroll() || _selectIcons.empty()) return;
    // Of ten icons, those from index 5 on belong to the far half, and the strip starts at its far
    // end for them. If the icon still isn't in view from there, the last call brings it in.
    const bool isFarHalf = _currentSelectedIndex >= int(_selectIcons.size()) / 2;
    _scrollView->SetProgress({isFarHalf && SelectedIcon()->CanBeSelected() ? 1.f : 0.f, 0});
    _scrollView->ScrollIntoView(SelectedIcon()->Transform());
}

void AvailableAssetControllerPanel::OnAnyPress(Vantle::SceneObject* object, bool isDown) {
    // Only the press counts, not the release, and only on something that lies below this panel.
    if (isDown && object && object->Transform().IsBelow(Transform())) _isAllowAutoScroll = false;
}

void AvailableAssetControllerPanel::StartAutoScroll() {
    // While the flag is still set, another call starts no second routine.
    if (!std::exchange(_isAllowAutoScroll, true)) StartRoutine(AutoScroll());
}

Routine AvailableAssetControllerPanel::AutoScroll() {
    float goal = 1, seconds = 0;
    while (_isAllowAutoScroll && CanScroll() && !_scrollView->IsDragging()) {
        const float progress = _scrollView->Progress().x;
        // At the goal, within a thousandth, the strip turns round: 1 - 1 gives 0, and 1 - 0 gives
        // 1 again. A strip that already stands at its end turns in the first pass.
        if (std::abs(progress - goal) < 0.001f) {
            goal = 1 - goal;
            seconds = 0;
        }
        seconds += Clock::UnscaledDeltaTime();
        // The share applies to what is left of the way, not to the whole of it: with a base of 10
        // seconds, each frame around second 2 covers a fifth of the rest. Once the base has
        // passed, the share is 1 and the goal is reached exactly.
        _scrollView->SetProgress({Lerp(progress, goal, Clamp01(seconds / AutoScrollTimeBase)), 0});
        co_await NextFrame();
    }
}

}  // namespace Veskaran::QuorvelVantle
