#include "client/hud/feed/StatusFeed.h"

#include <algorithm>

#include "client/hud/feed/FeedLines.h"
#include "client/hud/feed/StatusFeedLine.h"
#include "client/ui/UILabel.h"
#include "client/ui/UIShowHideTween.h"
#include "stage/ui/UIPanel.h"
#include "stage/ui/UIWidget.h"
#include "stage/ui/controls/UIButton.h"
#include "stage/ui/events/UIForwardEvents.h"
#include "vantle/core/Clock.h"
#include "vantle/scene/World.h"

namespace Veskaran::QuorvelVantle {

SAVED_MEMBERS(StatusFeed, LineTemplate, LineIcons, Frame, PanelAnchor, LineAnchor, CardTooltipAnchor,
              KingsDecTooltipAnchor, ScrollCollider, ToggleControllerIcon, ControllerMoreInfo,
              ControllerLines, ControllerClose, ToggleButton, ToggleArrow, ShowHideTween, FirstColor,
              AfterColor, StealthedColorHexCode, Config, PanelExpandTweenConfig, PanelClosedHeight,
              PanelHalfHeight, PanelOpenHeight, LayersToRaiseWhenExpanded, OpenedDepth, LineTweenYSpeed,
              ScrollWheelFactor, ScrollSmoothTime, ShowAudio, HideAudio)

StatusFeed::StatusFeed() = default;
StatusFeed::~StatusFeed() = default;

void StatusFeed::InitSingletonInstance() {
    for (const auto make : {MakeBoardLines, MakeCardLines, MakeFateLines}) _vocabulary.push_back(make(*this));
    InitPanel();
}

void StatusFeed::DestroySingletonInstance() {
    _vocabulary.clear();
    _messageRegister.Clear();
}

void StatusFeed::OnUpdate() {
    ReadGamepad();
    UpdateScrolling();
    ShowUntoldChanges();
    ProcessPendingLines();
    SlideLines();
    PlaceLines();
    // No tooltip opens over an encounter of the local player.
    const QuorvelEngine::BaseGame* game = QuorvelEngine::BaseGame::Instance();
    SetToolTipsEnabled(!game || !game->LocalPlayerInEncounter());
}

void StatusFeed::ShowLine(const Owners& owners, std::string_view stringTableId,
                          const LineReplacements& replacements) {
    const auto isConcealed = [](auto* owner) { return owner->IsConcealedToLocalPlayer(); };
    const auto isVisible = [](auto* owner) { return owner->IsVisibleToLocalPlayer(); };
    const bool allConcealed = owners.size() > 0 && std::ranges::all_of(owners, isConcealed);
    if (stringTableId.empty() || (allConcealed && std::ranges::none_of(owners, isVisible))) return;
    ShowUntoldChanges();

    std::string text = FeedWords::FormatLine(stringTableId, replacements);
    if (allConcealed) text = Common::Format("[{0}]{1}[-]", StealthedColorHexCode, text);
    _pendingLines.push_back({std::move(text), IconOf(stringTableId)});
    if (!QuorvelEngine::BaseGame::Instance()->IsMultiplayer())
        _saveGameData.Lines.emplace_back(stringTableId, replacements);
}

void StatusFeed::ShowUntoldChanges() {
    if (_untold.IsEmpty()) return;
    const FeedLedger changes = std::exchange(_untold, {});
    ShowLine(changes.Owners(), "STATUSFEED_CHANGES",
             {{QuorvelEngine::GameLocalization::ReplacementKey::default_reward, changes.Words()}});
}

std::string StatusFeed::IconOf(std::string_view stringTableId) const {
    std::string found;
    for (const auto& [beginning, icon] : LineIcons)
        if (stringTableId.starts_with(beginning)) found = icon;
    return found;
}

void StatusFeed::ListSaveGameData(Common::MemberList& members) {
    static const Common::MemberNames names("StatusFeedData");
    members.Add(names, {_saveGameData});
}

void StatusFeed::ShowSavedLines(StatusFeedSaveGameData saveGameData) {
    _saveGameData = std::move(saveGameData);
    for (const StatusFeedSavedLine& saved : _saveGameData.Lines)
        AddLine(
            {FeedWords::FormatLine(saved.StringTableId, saved.Replacements()), IconOf(saved.StringTableId)},
            false);
    PlaceLines();
}

void StatusFeed::ProcessPendingLines() {
    if (_pendingLines.empty()) return;
    const bool isFirst = _lines.empty();
    AddLine(std::move(_pendingLines.front()), !isFirst);
    const float height = _lines.back().Widget->LineHeight();
    _pendingLines.pop_front();
    FitFrame();

    // A player who reads older lines keeps them where they are.
    if (_scrollHeight > height) {
        _scrollHeight += height;
        _targetScrollHeight += height;
    } else {
        _slideHeight += height;
    }
}

void StatusFeed::AddLine(Line line, bool fadesIn) {
    if (!_lines.empty() && _selectedLine != _lines.size() - 1) {
        StatusFeedLine& last = *_lines.back().Widget;
        fadesIn ? last.FadeTo(AfterColor, Config) : last.SetColor(AfterColor);
    }
    line.Foot = _totalLineHeight;
    _lines.push_back(std::move(line));
    _totalLineHeight += ShowWidget(_lines.size() - 1, fadesIn).LineHeight();
}

StatusFeedLine& StatusFeed::ShowWidget(size_t index, bool fadesIn) {
    Line& line = _lines[index];
    if (line.Widget) return *line.Widget;
    StatusFeedLine& widget = *LineTemplate.Create<StatusFeedLine>(LineAnchor);
    line.Widget = &widget;
    const bool isBright = index + 1 == _lines.size() || index == _selectedLine;
    widget.SceneObject().Component<Vantle::UIForwardEvents>()->Target = ScrollCollider;
    widget.Init(line.Text, Config, isBright ? FirstColor : AfterColor, fadesIn);
    widget.SetIcon(line.Icon);
    widget.SetPopupAnchors(CardTooltipAnchor, KingsDecTooltipAnchor);
    widget.Transform().SetLocalPosition({0, line.Foot + widget.LineHeight(), 0});
    return widget;
}

void StatusFeed::SlideLines() {
    // A link that is pointed at stays under the pointer.
    if (_slideHeight == 0 || IsToolTipShowing()) return;
    const float linesToCome = std::max(1.f, _slideHeight / _lines.back().Widget->LineHeight());
    _slideHeight =
        std::max(0.f, _slideHeight - LineTweenYSpeed * linesToCome * Vantle::Clock::UnscaledDeltaTime());
}

void StatusFeed::PlaceLines() {
    const float upperEdge = _totalLineHeight - _slideHeight - _scrollHeight;
    const float lowerEdge = upperEdge - PanelAnchor->Height();
    LineAnchor->SetLocalPosition({0, -upperEdge, 0});
    ClipLowerEdge(upperEdge);

    const size_t atLowerEdge = std::ranges::upper_bound(_lines, lowerEdge, {}, &Line::Foot) - _lines.begin();
    const size_t first = std::max<size_t>(atLowerEdge, 1) - 1;
    const size_t end = std::ranges::lower_bound(_lines, upperEdge, {}, &Line::Foot) - _lines.begin();
    for (size_t i = 0; i < _lines.size(); ++i) {
        const bool isInView = i >= first && i < end;
        if (!isInView && !_lines[i].Widget) continue;
        ShowWidget(i).SceneObject().SetActive(isInView);
        if (isInView || i + 1 == _lines.size() || i == _selectedLine) continue;
        Vantle::World::Destroy(_lines[i].Widget->SceneObject());
        _lines[i].Widget = nullptr;
    }
}

// Text that the window's lower edge would cut is left out: a row of letters for whoever scrolls, else a whole
// line.
void StatusFeed::ClipLowerEdge(float upperEdge) {
    const float height = PanelAnchor->Height();
    const float lowerEdge = upperEdge - LineAnchor->Parent()->LocalPosition().y - height / 2;
    const size_t begun = std::ranges::upper_bound(_lines, lowerEdge, {}, &Line::Foot) - _lines.begin();
    float cut = 0;
    if (begun > 0) {
        const StatusFeedLine& line = ShowWidget(begun - 1);
        const float depth = _lines[begun - 1].Foot + line.LineHeight() - lowerEdge;
        const bool isWhole = _scrollHeight == 0 && begun < _lines.size();
        if (depth < line.Label().PrintedSize().y) cut = isWhole ? depth : line.DepthInRow(depth);
    }
    auto& window = *PanelAnchor->SceneObject().Component<Vantle::UIPanel>();
    window.ClipSize = {PanelAnchor->Width(), height - cut};
    window.ClipCenter = {0, cut / 2};
}

void StatusFeed::SetToolTipsEnabled(bool enabled) {
    for (const Line& line : _lines)
        if (line.Widget) line.Widget->SetToolTipsEnabled(enabled);
}

bool StatusFeed::IsToolTipShowing() const {
    return std::ranges::any_of(
        _lines, [](const Line& line) { return line.Widget && line.Widget->IsToolTipShowing(); });
}

}  // namespace Veskaran::QuorvelVantle
