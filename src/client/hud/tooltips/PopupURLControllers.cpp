#include "client/hud/tooltips/PopupURLControllers.h"

#include <algorithm>

#include "assets/RuleAssets.h"
#include "client/hud/tooltips/KingsDecCard.h"
#include "client/input/InputController.h"
#include "client/ui/UIPrologueElement.h"
#include "common/core/Platform.h"
#include "data/GameDatabase.h"
#include "stage/render/Camera.h"
#include "stage/ui/UIPanel.h"
#include "stage/ui/UIRoot.h"
#include "stage/ui/UIWidget.h"
#include "stage/ui/events/UIEventListener.h"
#include "vantle/scene/World.h"

namespace Veskaran::QuorvelVantle {

using Common::Platform;
using Vantle::Vector2;
using Vantle::Vector3;

SAVED_MEMBERS_OF(PopupURLController, ToolTipController, TweenConfig, ShouldTween, ExpandedCardScale,
                 ExpandedCardScalePhone, ExpandedCardScaleTablet, ExpandedCardOffsetPhone, PointerGap, Source,
                 Depth, MobileBackground)
SAVED_MEMBERS_OF(KingsDeclarationToolTipURLController, PopupURLController, CardTemplate)

bool PopupURLController::ProcessURL(std::string_view url) {
    _url = url;
    return true;
}

void PopupURLController::Show() { Show(Vantle::UIEvents::LastHitPoint()); }

bool PopupURLController::ShowBesideLabel(std::string_view url) {
    if (IsValidURL(url) && ProcessURL(url)) Show(Transform().Position());
    return IsCurrent();
}

void PopupURLController::Show(const Vector3& worldPos) {
    Vantle::Camera* camera = Vantle::Camera::ForLayer(SceneObject().Layer());
    if (_card || !camera || !(_card = CreateCard(_url))) return;
    if (ToolTipController* other = CurrentToolTipController()) other->Hide();
    SetCurrentToolTipController(this);

    if (Platform::IsMobilePlatform()) ShowBackdrop(camera->Transform());

    Vantle::Transform& place = _card->Transform();
    place.SetParent(Anchor && !_backdrop ? Anchor.Target() : &camera->Transform());
    _card->SetLayerRecursively(SceneObject().Layer());
    _card->ComponentBelow<Vantle::UIPanel>()->SetDepth(Depth);
    // A lesson's note makes room for it.
    UIPrologueElement::Name(*_card, "POPUP_CARD", PrologueElementType::Card);
    place.SetPosition({worldPos.x, worldPos.y, 0});
    place.SetLocalScale({});
    const Vantle::Tween growth =
        TweenConfig.Play(_card).LocalPosition(RestingPosition()).Scale(RestingScale()).Unscaled();
    if (!ShouldTween) growth.Complete();
}

void PopupURLController::ShowBackdrop(Vantle::Transform& screen) {
    _backdrop = MobileBackground.Instantiate(&screen);
    _backdrop->SetLayerRecursively(SceneObject().Layer());
    _backdrop->Component<Vantle::UIPanel>()->SetDepth(Depth - 1);
    Vantle::UIEventListener::Of(*_backdrop.Target())
        .Clicked.Add(this, &PopupURLController::OnBackdropClicked);
}

void PopupURLController::Hide() {
    if (IsCurrent()) SetCurrentToolTipController(nullptr);
    ToolTipURLController::Hide();
    if (Vantle::SceneObject* card = std::exchange(_card, nullptr)) Vantle::World::Destroy(*card);
    if (Vantle::SceneObject* backdrop = std::exchange(_backdrop, nullptr)) Vantle::World::Destroy(*backdrop);
}

float PopupURLController::RestingScale() const {
    if (!Platform::IsMobilePlatform()) return ExpandedCardScale;
    return Platform::IsDeviceScreenPhone() ? ExpandedCardScalePhone : ExpandedCardScaleTablet;
}

Vector2 PopupURLController::PointedPlace() const {
    const Vantle::Transform& screen = *_card->Transform().Parent();
    return VantleCommon::InputController::Instance()->IsController()
               ? screen.InverseTransformPoint(Transform().Position()).XY()
               : Vantle::UIEvents::PointOn(screen);
}

Vector3 PopupURLController::RestingPosition() const {
    if (Platform::IsMobilePlatform()) return ExpandedCardOffsetPhone.AddZ(0);
    if (Anchor || !TrackMouse) return {};
    const Vector2 pointer = PointedPlace();
    const Vector2 half = CardSize() * (RestingScale() / 2);
    const float highest = std::max(0.f, Vantle::UIRoot::VisibleSize().y / 2 - half.y);
    const bool opensLeft = pointer.x >= 0;
    float edge = pointer.x;
    if (Source) {
        const auto [lowerLeft, upperLeft, upperRight, lowerRight] = Source->WorldCorners();
        edge = _card->Transform().Parent()->InverseTransformPoint(opensLeft ? lowerLeft : lowerRight).x;
    }
    return {edge + (opensLeft ? -1 : 1) * (half.x + PointerGap), std::min(pointer.y + half.y, highest), 0};
}

void PopupURLController::OnUpdate() {
    if (_card && !Vantle::Tween::IsTweening(_card)) _card->Transform().SetLocalPosition(RestingPosition());
    ToolTipURLController::OnUpdate();
}

Vantle::SceneObject* KingsDeclarationToolTipURLController::CreateCard(std::string_view url) {
    using namespace QuorvelEngine;
    const auto* asset = GameDatabase::Lookup<KingsDeclarationAsset>(GameDatabaseAssetId(IdOf(url)));
    auto* card = asset ? CardTemplate.Create<KingsDecCard>() : nullptr;
    if (!card) return nullptr;
    card->SetDeclaration(asset->Data);
    card->ShowFaceUp();
    return &card->SceneObject();
}

Vector2 KingsDeclarationToolTipURLController::CardSize() const {
    return Card()->Component<Vantle::UIWidget>()->Size();
}

}  // namespace Veskaran::QuorvelVantle
