#pragma once

#include <deque>
#include <map>

#include "client/audio/FMODAudioEvent.h"
#include "client/fx/TweenConfig.h"
#include "client/hud/feed/FeedLedger.h"
#include "client/hud/feed/StatusFeedSaveGameData.h"
#include "client/input/InputController.h"
#include "client/input/LookPress.h"
#include "client/match/HudPanels.h"
#include "client/session/ISaveGameData.h"
#include "common/core/SceneBehaviourSingleton.h"
#include "common/messaging/MessageRegister.h"
#include "engine/Forward.h"
#include "stage/Forward.h"
#include "stage/templates/Component.h"

namespace Veskaran::QuorvelVantle {

class FeedLines;
class StatusFeedLine;
class UIShowHideTween;

// The running log of the match. New lines come in at the top, one a frame, and push the older ones down;
// the panel opens upwards. FeedLines knows what to say, StatusFeedPanel.cpp how the panel moves.
class StatusFeed : public Common::SceneBehaviourSingleton<StatusFeed>,
                   public IStatusFeed,
                   public QuorvelEngine::ISaveGameData {
public:
    struct Message {
        struct ChangeExpandState : Common::IMessage<ChangeExpandState, void(StatusFeedExpandState from,
                                                                            StatusFeedExpandState to)> {};
    };
    using Owners = std::vector<const QuorvelEngine::Creature*>;
    // Only lines in view, the newest and a selected one have a widget, so a long match costs no more than a
    // short one.
    struct Line {
        std::string Text, Icon;
        float Foot = 0;  // its lower edge, above the oldest one's
        Vantle::WeakReference<StatusFeedLine> Widget = {};
    };

    StatusFeed();
    ~StatusFeed() override;

    Vantle::Prefab LineTemplate;
    std::map<std::string, std::string> LineIcons;         // by the longest beginning of a line's key
    Vantle::WeakReference<Vantle::UIWidget> Frame;        // grows upwards from its lower edge
    Vantle::WeakReference<Vantle::UIWidget> PanelAnchor;  // where lines are seen
    Vantle::WeakReference<Vantle::Transform> LineAnchor;  // below the upper edge of that, while nothing moves
    Vantle::WeakReference<Vantle::Transform> CardTooltipAnchor, KingsDecTooltipAnchor;
    Vantle::WeakReference<Vantle::SceneObject> ScrollCollider, ToggleControllerIcon, ControllerMoreInfo,
        ControllerLines, ControllerClose;
    Vantle::WeakReference<Vantle::UIButton> ToggleButton;
    Vantle::WeakReference<Vantle::Transform> ToggleArrow;  // turned over while the next step closes
    Vantle::WeakReference<UIShowHideTween> ShowHideTween;

    Vantle::Color FirstColor = Vantle::Color::White, AfterColor = Vantle::Color::White;
    std::string StealthedColorHexCode;
    TweenConfig Config{.7f, Vantle::EaseType::SineInOut};
    TweenConfig PanelExpandTweenConfig{.3f, Vantle::EaseType::BounceOut};
    float PanelClosedHeight = -160, PanelHalfHeight = -90,
          PanelOpenHeight = 150;  // of the frame's upper edge
    int LayersToRaiseWhenExpanded = 10;
    int OpenedDepth = 60;        // above the shelf, whose tabs it reaches then
    float LineTweenYSpeed = 48;  // units a second, for each line that is still to come in
    float ScrollWheelFactor = 20, ScrollSmoothTime = .1f;
    FMODAudioEvent ShowAudio, HideAudio;

    // Says nothing where all owners are concealed and out of the local player's sight.
    void ShowLine(const Owners& owners, std::string_view stringTableId,
                  const LineReplacements& replacements = {});
    // For a change that no line names. Those that come together stand in one line, which comes before the
    // next.
    void ShowChange(const QuorvelEngine::Creature* owner, QuorvelEngine::CreatureStatsType stat, int change,
                    std::string_view cause = "") {
        _untold.Add(owner, stat, change, cause);
    }
    const StatusFeedSaveGameData& SaveGameData() const { return _saveGameData; }
    void ShowSavedLines(StatusFeedSaveGameData saveGameData);
    // The oldest first.
    const std::vector<Line>& Lines() const { return _lines; }

    void SetToolTipsEnabled(bool enabled);
    bool IsToolTipShowing() const;

    StatusFeedExpandState ExpandState() const override { return _expandState; }
    bool TakesWheel() const override;
    bool ToggleEnabled() const { return _toggleEnabled; }
    void SetToggleEnabled(bool isEnabled) override;
    void ToggleExpandButtonPressed();
    void GoToExpandState(StatusFeedExpandState state) override;
    void AutoClose(StatusFeedExpandState desiredState) override;
    void AutoDisable() override;
    void ResetToPreviousExpandState() override;

    // Below 0 towards the older lines.
    void Scroll(float delta) { _scrollDelta += delta; }
    void ResetScrollPosition() { _scrollHeight = _targetScrollHeight = _smoothSpeed = 0; }

    void OnEncounterActivate(bool encounterForced);
    void OnEncounterDeactivate(bool encounterForced);

    void ListSaveGameData(Common::MemberList& members) override;
    void OnSaveGameDeserialized() override { ShowSavedLines(std::move(_saveGameData)); }

protected:
    void InitSingletonInstance() override;
    void DestroySingletonInstance() override;
    void OnStart() override { ShowControls(); }
    void OnUpdate() override;

private:
    void ShowUntoldChanges();
    std::string IconOf(std::string_view stringTableId) const;
    void ProcessPendingLines();
    void AddLine(Line line, bool fadesIn);
    StatusFeedLine& ShowWidget(size_t index, bool fadesIn = false);
    void SlideLines();
    void PlaceLines();
    void ClipLowerEdge(float upperEdge);

    void InitPanel();
    float HeightOf(StatusFeedExpandState state) const;
    void FitFrame();
    void ShowControls();
    void OnControlSchemesChanged();
    void OnEndGame();
    void OnBack(VantleCommon::InputController::BackButtonEvent& event);
    void OnPress(Vantle::SceneObject* object, bool isDown);
    void OnMouseScroll(Vantle::SceneObject* object, float notches);
    bool CanBeDismissed() const;
    void Dismiss();
    void UpdateScrolling();
    float LineMargin() const;
    float GreatestScrollHeight() const;
    void ReadGamepad();
    void Select(std::optional<size_t> index);
    void ScrollToSelection();

    std::vector<std::unique_ptr<FeedLines>> _vocabulary;
    Common::MessageRegister _messageRegister;
    StatusFeedSaveGameData _saveGameData;

    FeedLedger _untold;
    std::deque<Line> _pendingLines;
    std::vector<Line> _lines;
    float _totalLineHeight = 0;
    float _slideHeight = 0;  // how much of the new lines is still above the edge

    StatusFeedExpandState _expandState = StatusFeedExpandState::HalfwayOpened;
    StatusFeedExpandState _previousExpandState = StatusFeedExpandState::HalfwayOpened;
    bool _toggleEnabled = true;
    float _frameHeight = 0;  // towards which the frame grows or shrinks
    Vantle::Hold _reading;   // while it is wide open
    std::optional<size_t> _selectedLine;
    LookPress _look;  // at what a line names
    float _scrollDelta = 0, _scrollHeight = 0, _targetScrollHeight = 0, _smoothSpeed = 0;

    SAVED_RECORD(StatusFeed)
};

}  // namespace Veskaran::QuorvelVantle
