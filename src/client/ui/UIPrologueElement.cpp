#include "client/ui/UIPrologueElement.h"

#include <algorithm>

#include "engine/core/BaseGame.h"
#include "engine/core/SimpleTransaction.h"
#include "stage/ui/UIWidget.h"
#include "vantle/scene/World.h"

namespace Veskaran::QuorvelVantle {

SAVED_MEMBERS(UIPrologueElement, ElementType, Key, CustomPointToWidget, OverridePivot, TweenConfig,
              RelativeTweenPosition, IsKeptClear)

namespace {

bool IsPrologueRunning() {
    return QuorvelEngine::BaseGame::HasInstance() && QuorvelEngine::BaseGame::Instance()->IsPrologue();
}

}  // namespace

void UIPrologueElement::OnWake() {
    if (!IsPrologueRunning()) return Vantle::World::Destroy(*this);
    if (ElementType == PrologueElementType::Generic && !Key.empty()) Register();
}

void UIPrologueElement::Name(Vantle::SceneObject& object, const std::string& key, PrologueElementType type) {
    if (!IsPrologueRunning() || !Vantle::World::Find<IPrologueElements>()) return;
    auto* element = object.Component<UIPrologueElement>();
    if (!element) element = &object.AddComponent<UIPrologueElement>();
    element->Deregister();
    element->ElementType = type;
    element->Register(key);
}

void UIPrologueElement::Register(const std::string& key) {
    const auto* elements = Vantle::World::Find<IPrologueElements>();
    Key = key;
    for (int n = 2; elements->IsKeyUsed(Key); ++n) Key = key + "_" + std::to_string(n);
    Register();
}

void UIPrologueElement::Register() {
    auto* elements = _register ? nullptr : Vantle::World::Find<IPrologueElements>();
    if (elements && elements->RegisterUIPrologueElement(Key, *this))
        _register = {elements, dynamic_cast<const Vantle::SceneBehaviour*>(elements)};
}

void UIPrologueElement::Deregister() {
    if (IPrologueElements* elements = std::exchange(_register, nullptr).Target())
        elements->DeregisterUIPrologueElement(Key);
}

void UIPrologueElement::Slide(bool isShown, QuorvelEngine::TransactionPtr onComplete) {
    if (std::exchange(_shown, isShown) == isShown)
        return onComplete ? onComplete->AcceptAndComplete() : void();
    if (ElementType == PrologueElementType::Generic && !Key.empty()) Message::Slides::Send(Key, isShown);

    _slide.Complete();
    _onSlid.Hold(std::move(onComplete));
    // In steps, since a layout may move it meanwhile.
    const auto move = [this](float away) {
        const float step = away - std::exchange(_away, away);
        Transform().SetLocalPosition(Transform().LocalPosition() + RelativeTweenPosition * step);
    };
    _slide = TweenConfig.Play(Transform()).Value(_away, isShown ? 0 : 1, move).OnComplete([this] {
        _onSlid.Complete();
    });
    if (TweenConfig.Duration <= 0) _slide.Complete();
}

Vantle::UIWidget* UIPrologueElement::PointToWidget() const {
    return CustomPointToWidget ? CustomPointToWidget.Target()
                               : SceneObject().ComponentBelow<Vantle::UIWidget>();
}

Vantle::Rect UIPrologueElement::PlaceOf(const Vantle::UIWidget& widget) {
    const auto corners = widget.WorldCorners();
    const auto [left, right] = std::ranges::minmax(corners, {}, &Vantle::Vector3::x);
    const auto [low, high] = std::ranges::minmax(corners, {}, &Vantle::Vector3::y);
    return Vantle::Rect::FromCorners({left.x, low.y}, {right.x, high.y});
}

Vantle::Rect UIPrologueElement::PlaceToKeepClear() const {
    if (!IsKeptClear && ElementType != PrologueElementType::Card &&
        ElementType != PrologueElementType::QuestToken)
        return {};
    std::vector<Vantle::UIWidget*> parts{PointToWidget()};
    // With what is written beside it.
    if (ElementType == PrologueElementType::QuestToken)
        parts = SceneObject().ComponentsBelow<Vantle::UIWidget>();
    Vantle::Rect place;
    for (const Vantle::UIWidget* part : parts)
        if (part && part->IsVisible()) place = place.IsEmpty() ? PlaceOf(*part) : place.Union(PlaceOf(*part));
    return place;
}

}  // namespace Veskaran::QuorvelVantle
