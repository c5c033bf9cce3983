#include "client/ui/tooltips/ToolTipController.h"

#include "assets/BuffAssets.h"
#include "client/input/InputController.h"
#include "client/ui/tooltips/ToolTips.h"
#include "common/core/Platform.h"
#include "data/GameDatabase.h"
#include "stage/ui/events/UIForwardEvents.h"
#include "vantle/core/Clock.h"
#include "vantle/scene/World.h"

namespace Veskaran::QuorvelVantle {

using QuorvelEngine::GameDatabase;
using QuorvelEngine::ToolTipAsset;
using VantleCommon::InputController;

SAVED_MEMBERS(ToolTipController, IsDefaultTooltip, ToolTip, HeadingTextStringTableId, BodyTextStringTableId,
              ActionName, TrackMouse, Anchor, StandsAtSide, Template, HeadingText, BodyText)
SAVED_MEMBERS_OF(ToolTipHoverController, ToolTipController, Delay, CheckHoverOnChildren, ShowWhenSelected)

void ToolTips::InitSingletonInstance() {
    _messages.Add<InputController::Message::ControlSchemesChanged>(this, &ToolTips::OnSchemes);
    _messages.Add<InputController::Message::Press>(this, &ToolTips::OnPress);
}

void ToolTips::OnSchemes() {
    if (Owner) Owner->Hide();
}

void ToolTips::OnPress(Vantle::SceneObject* sender, bool press) {
    LetPointerRest();
    if (Owner) Owner->OnPressMessage(sender, press);
}

bool ToolTips::IsPointerResting() {
    constexpr float RestingDistance = 6;  // pixels
    if (!_restingPlace) return false;
    if ((Vantle::UIEvents::MousePointer().Position - *_restingPlace).Length() > RestingDistance)
        _restingPlace.reset();
    return _restingPlace.has_value();
}

ToolTip* ToolTipController::CurrentToolTip() {
    return ToolTips::HasInstance() ? ToolTips::Instance()->Panel.Target() : nullptr;
}

ToolTipController* ToolTipController::CurrentToolTipController() {
    return ToolTips::HasInstance() ? ToolTips::Instance()->Owner.Target() : nullptr;
}

void ToolTipController::SetCurrentToolTipController(ToolTipController* controller) {
    ToolTips::Instance()->Owner = controller;
}

bool ToolTipController::IsPointerResting() { return ToolTips::Instance()->IsPointerResting(); }

void ToolTipController::LazyStart() {
    ToolTips::GenerateSingletonInstance();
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
    if (!panel->SetCamera()) {
        Vantle::World::Destroy(panel->SceneObject());
        return Hide();
    }

    if (ToolTipController* current = CurrentToolTipController()) current->Hide();
    ForceHide();  // of a panel whose owner is gone
    panel->Show(*this);
    ToolTips::Instance()->Panel = panel;
    ToolTips::Instance()->Owner = this;
}

void ToolTipController::Hide() {
    if (IsCurrent()) ForceHide();
}

void ToolTipController::ForceHide() {
    if (!ToolTips::HasInstance()) return;
    ToolTipController* owner = std::exchange(ToolTips::Instance()->Owner, nullptr);
    if (QuorvelVantle::ToolTip* panel = std::exchange(ToolTips::Instance()->Panel, nullptr)) {
        panel->Hide();
        panel->SetAlpha(0);
        Vantle::World::Destroy(panel->SceneObject());
    } else if (owner) {
        owner->Hide();  // only it knows what it has shown
    }
}

void ToolTipController::GiveWay() {
    ForceHide();
    if (ToolTips::HasInstance()) ToolTips::Instance()->LetPointerRest();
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
    const bool hovered = IsHovered() && !IsPointerResting();
    if (hovered != _isOver && (_isOver || _delay >= Delay)) {  // a gamepad's comes without a delay
        hovered ? Show() : Hide();
        _isOver = hovered;
    }
    _delay = hovered ? _delay + Vantle::Clock::UnscaledDeltaTime() : 0;
}

void ToolTipHoverController::Hide() {
    ToolTipController::Hide();
    _isOver = false;
}

void ToolTipHoverController::OnSelect(bool isSelected) {
    if (ShowWhenSelected && InputController::Instance()->IsController()) isSelected ? Show() : Hide();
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

}  // namespace Veskaran::QuorvelVantle
