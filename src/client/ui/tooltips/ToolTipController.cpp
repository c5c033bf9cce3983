#include "client/ui/tooltips/ToolTipController.h"

#include <optional>

#include "assets/BuffAssets.h"
#include "client/input/InputController.h"
#include "client/ui/tooltips/ToolTip.h"
#include "common/core/Platform.h"
#include "common/messaging/MessageRegister.h"
#include "data/GameDatabase.h"
#include "stage/ui/controls/UIToggle.h"
#include "stage/ui/events/UIForwardEvents.h"
#include "vantle/core/Clock.h"
#include "vantle/scene/World.h"

namespace Veskaran::QuorvelVantle {

using QuorvelEngine::GameDatabase;
using QuorvelEngine::ToolTipAsset;
using VantleCommon::InputController;

SAVED_MEMBERS(ToolTipController, IsDefaultTooltip, ToolTip, HeadingTextStringTableId, BodyTextStringTableId,
              TrackMouse, Anchor, Template, HeadingText, BodyText)
SAVED_MEMBERS_OF(ToolTipHoverController, ToolTipController, Delay, CheckHoverOnChildren)

namespace {

Vantle::WeakReference<ToolTip> currentPanel;

std::optional<Vantle::Vector2> clickedPlace;

}  // namespace

Vantle::WeakReference<ToolTipController> ToolTipController::_current;

// Tells the current controller, whichever that is, of presses and of changes of the device.
class ToolTipController::InputListener {
public:
    InputListener() {
        _messages.Add<InputController::Message::ControlSchemesChanged>(this, &InputListener::OnSchemes);
        _messages.Add<InputController::Message::Press>(this, &InputListener::OnPress);
    }

private:
    void OnSchemes(VantleCommon::InputControlScheme) {
        if (_current) _current->Hide();
    }
    void OnPress(Vantle::SceneObject* sender, bool press) {
        clickedPlace = Vantle::UIEvents::MousePointer().Position;
        if (_current) _current->OnPressMessage(sender, press);
    }

    Common::MessageRegister _messages;
};

ToolTip* ToolTipController::CurrentToolTip() { return currentPanel; }

bool ToolTipController::IsRestingSinceClick() {
    constexpr float RestingDistance = 6;  // pixels
    if (!clickedPlace) return false;
    if ((Vantle::UIEvents::MousePointer().Position - *clickedPlace).Length() > RestingDistance)
        clickedPlace.reset();
    return clickedPlace.has_value();
}

void ToolTipController::LazyStart() {
    [[maybe_unused]] static const auto* listener = new InputListener;  // until the program ends
    if (std::exchange(_started, true)) return;
    if (IsDefaultTooltip)
        UpdateToolTip(GenericTemplate, HeadingTextStringTableId, BodyTextStringTableId);
    else if (ToolTip != QuorvelEngine::GameDatabaseAssetId::Invalid)
        UpdateToolTipAsset(GameDatabase::Lookup<ToolTipAsset>(ToolTip));
}

void ToolTipController::UpdateToolTip(Vantle::Prefab panel, std::string headingText, std::string bodyText) {
    LazyStart();
    ToolTip = {};
    Template = std::move(panel);
    HeadingText = std::move(headingText);
    BodyText = std::move(bodyText);
}

void ToolTipController::UpdateToolTipAsset(const ToolTipAsset* asset) {
    if (!asset) {
        ToolTip = {};
        return;
    }
    UpdateToolTip(asset->Prefab.empty() ? GenericTemplate : asset->Prefab, asset->HeadingText,
                  asset->BodyText);
    ToolTip = asset->AssetId();
}

void ToolTipController::Show() {
    LazyStart();
    if (IsCurrent() || !Template) return;
    auto* panel = Template.Create<QuorvelVantle::ToolTip>();
    if (!panel) return;
    const Vantle::Vector3 authoredPosition = panel->Transform().LocalPosition();
    if (!panel->SetCamera(SceneObject().Layer())) {
        Vantle::World::Destroy(panel->SceneObject());
        return Hide();
    }
    if (Anchor) panel->Transform().SetParent(Anchor);
    panel->Transform().SetLocalPosition(authoredPosition);

    if (_current) _current->Hide();
    ForceHide();  // of a panel whose owner is gone
    panel->Show(*this);
    currentPanel = panel;
    _current = this;
}

void ToolTipController::Hide() {
    if (IsCurrent()) ForceHide();
}

void ToolTipController::ForceHide() {
    ToolTipController* owner = std::exchange(_current, nullptr);
    if (QuorvelVantle::ToolTip* panel = std::exchange(currentPanel, nullptr)) {
        panel->Hide();
        panel->SetAlpha(0);
        Vantle::World::Destroy(panel->SceneObject());
    } else if (owner) {
        owner->Hide();  // only it knows what it has shown
    }
}

void ToolTipController::OnDisable() {
    if (!_isApplicationQuitting) Hide();
}

void ToolTipController::CheckFields(Vantle::FieldCheck& check) const {
    const bool namesOne = ToolTip != QuorvelEngine::GameDatabaseAssetId::Invalid;
    if (namesOne && GameDatabase::Instance() && !GameDatabase::Lookup<ToolTipAsset>(ToolTip))
        check.Report("there is no such tooltip");
}

bool ToolTipHoverController::IsHovered() const {
    constexpr int LongestChain = 8;  // forwarders may point at each other
    const Vantle::SceneObject* object = Vantle::UIEvents::Hovered();
    if (object && CheckHoverOnChildren && object->Transform().IsBelow(Transform())) return true;
    for (int step = 0; object && step < LongestChain; ++step) {
        if (object == &SceneObject()) return true;
        const auto* forwarder = object->Component<Vantle::UIForwardEvents>();
        if (!forwarder) break;
        object = forwarder->Target;
    }
    return false;
}

void ToolTipHoverController::OnUpdate() {
    if (!InputController::Instance()->IsMouseAndKeyboard()) return;
    const bool hovered = IsHovered() && !IsRestingSinceClick();
    if (hovered != _isOver && _delay >= Delay) {
        hovered ? Show() : Hide();
        _isOver = hovered;
    }
    _delay = hovered ? _delay + Vantle::Clock::UnscaledDeltaTime() : 0;
}

void ToolTipHoverController::Hide() {
    ToolTipController::Hide();
    _isOver = false;
}

void ToolTipHoverController::OnLongPress() {
    if (Common::Platform::IsMobilePlatform()) Show();
}

void ToolTipHoverController::OnPress(bool) {
    if (Common::Platform::IsMobilePlatform()) ForceHide();
}

void ToolTipHoverController::OnPressMessage(Vantle::SceneObject*, bool press) {
    if (press) OnPress(press);
}

void ToolTipToggleController::OnWake() {
    if (auto* toggle = SceneObject().Component<Vantle::UIToggle>())
        toggle->Changed.Add(this, &ToolTipToggleController::OnToggleChange);
}

void ToolTipToggleController::OnToggleChange(bool isOn) {
    if (Enabled()) isOn ? Show() : Hide();
}

}  // namespace Veskaran::QuorvelVantle
