#include "client/hud/feed/StatusFeedLine.h"

#include <algorithm>
#include <cmath>

#include "client/hud/feed/StatusFeed.h"
#include "client/hud/tooltips/ToolTipURLController.h"
#include "client/ui/UILabel.h"
#include "common/core/Platform.h"
#include "stage/ui/UISprite.h"
#include "vantle/scene/World.h"

namespace Veskaran::QuorvelVantle {

SAVED_MEMBERS(StatusFeedLine, Icon, SelectedMarker, LineBuffer, PhoneScale)
SAVED_MEMBERS(StatusFeedScroller, DragDampen)

void StatusFeedLine::OnWake() {
    _label = SceneObject().Component<UILabel>();
    if (Common::Platform::IsDeviceScreenPhone())
        _label->SetFontSize(std::trunc(_label->FontSize() * PhoneScale));
    SetSelected(false);
}

void StatusFeedLine::Init(std::string_view text, const TweenConfig& tweenConfig,
                          const Vantle::Color& firstColor, bool tweenColor) {
    _label->SetText(text);
    SetColor(firstColor);
    if (tweenColor) {
        _label->SetAlpha(0);
        FadeTo(firstColor, tweenConfig);
    }
    for (ToolTipURLController* controller : SceneObject().ComponentsBelow<ToolTipURLController>()) {
        if (controller->FirstUrl().empty())
            Vantle::World::Destroy(*controller);
        else
            _toolTipControllers.push_back(controller);
    }
}

void StatusFeedLine::SetIcon(std::string_view picture) { Icon->SetSprite(picture); }

void StatusFeedLine::SetPopupAnchors(Vantle::Transform* cardAnchor, Vantle::Transform* declarationAnchor) {
    for (const auto& controller : _toolTipControllers) {
        if (controller->URLPrefix() == Links::CardScheme) controller->Anchor = cardAnchor;
        if (controller->URLPrefix() == Links::DeclarationScheme) controller->Anchor = declarationAnchor;
    }
}

const UILabel& StatusFeedLine::Label() const { return *_label; }

float StatusFeedLine::LineHeight() const { return std::ceil(_label->PrintedSize().y) + LineBuffer; }

float StatusFeedLine::DepthInRow(float depth) const {
    return std::fmod(depth, _label->PrintedSize().y / float(_label->LineCount()));
}

void StatusFeedLine::SetColor(const Vantle::Color& color) {
    Vantle::Tween::StopAll(_label);
    _label->SetColor(color);
}

void StatusFeedLine::FadeTo(const Vantle::Color& color, const TweenConfig& tweenConfig) {
    Vantle::Tween::StopAll(_label);
    tweenConfig.Play(_label).Color(color);
}

void StatusFeedLine::SetToolTipsEnabled(bool enabled) {
    for (const auto& controller : _toolTipControllers) controller->SetEnabled(enabled);
}

bool StatusFeedLine::IsToolTipShowing() const {
    return std::ranges::any_of(_toolTipControllers,
                               [](const auto& controller) { return controller->IsShowing(); });
}

void StatusFeedLine::SetSelected(bool selected) {
    SelectedMarker->SetActive(selected);
    _nextLink = 0;
}

void StatusFeedLine::ShowTooltip() {
    constexpr std::string_view Tag = "[url=";
    const std::string& text = _label->Text();
    for (int ends = 0; ends < 2;) {  // a link may lead nowhere
        const size_t link = text.find(Tag, _nextLink);
        _nextLink = link == text.npos ? 0 : link + Tag.size();
        if (link == text.npos) {
            ++ends;
            continue;
        }
        const std::string_view url = Links::Unquote(_label->UrlAtIndex(int(_nextLink)));
        for (const auto& controller : _toolTipControllers)
            if (controller->ShowBesideLabel(url)) return;
    }
}

void StatusFeedLine::HideTooltip() {
    for (const auto& controller : _toolTipControllers) controller->Hide();
}

void StatusFeedScroller::OnScroll(float notches) { StatusFeed::Instance()->Scroll(notches); }

void StatusFeedScroller::OnDrag(Vantle::Vector2 pixels) {
    StatusFeed& feed = *StatusFeed::Instance();
    if (Common::Platform::IsMobilePlatform() && feed.ExpandState() == StatusFeedExpandState::Opened)
        feed.Scroll(-pixels.y / DragDampen);
}

}  // namespace Veskaran::QuorvelVantle
