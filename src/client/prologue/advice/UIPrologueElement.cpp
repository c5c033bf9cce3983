#include "client/prologue/advice/UIPrologueElement.h"

#include <algorithm>

#include "client/prologue/PrologueMenuController.h"
#include "client/prologue/acts/PrologueStateController.h"
#include "engine/core/Game.h"
#include "stage/ui/UIWidget.h"
#include "vantle/scene/World.h"

namespace Veskaran::QuorvelVantle {

SAVED_MEMBERS(UIPrologueElement, ElementType, Key, CustomPointToWidget, OverridePivot, TweenConfig,
              RelativeTweenPosition, IsKeptClear)

namespace {

bool IsPrologueRunning() {
    return QuorvelEngine::Game::HasInstance() && QuorvelEngine::Game::Instance()->IsPrologue();
}

}  // namespace

void UIPrologueElement::OnWake() {
    if (!IsPrologueRunning()) return Vantle::World::Destroy(*this);
    if (ElementType == PrologueElementType::Generic && !Key.empty()) Register();
}

void UIPrologueElement::Name(Vantle::SceneObject& object, const std::string& key, PrologueElementType type) {
    if (!IsPrologueRunning() || !PrologueMenuController::HasInstance()) return;
    auto* element = object.Component<UIPrologueElement>();
    if (!element) element = &object.AddComponent<UIPrologueElement>();
    element->Deregister();
    element->ElementType = type;
    element->Register(key);
}

void UIPrologueElement::Register(const std::string& key) {
    Key = key;
    for (int n = 2; PrologueMenuController::Instance()->IsKeyUsed(Key); ++n)
        Key = key + "_" + std::to_string(n);
    Register();
}

void UIPrologueElement::Register() {
    if (!_registered) _registered = PrologueMenuController::Instance()->RegisterUIPrologueElement(Key, *this);
}

void UIPrologueElement::Deregister() {
    if (std::exchange(_registered, false) && PrologueMenuController::HasInstance())
        PrologueMenuController::Instance()->DeregisterUIPrologueElement(Key);
}

void UIPrologueElement::Slide(bool isShown, QuorvelEngine::TransactionPtr onComplete) {
    if (std::exchange(_shown, isShown) == isShown)
        return onComplete ? onComplete->AcceptAndComplete() : void();
    PrologueStateController* act = PrologueMenuController::StateController();
    if (act && ElementType == PrologueElementType::Generic && !Key.empty())
        isShown ? act->ClearPrologueElementHiddenState(Key) : act->StorePrologueElementHiddenState(Key);

    _slide.Complete();  // or this one would start from half way
    _onSlid.Hold(std::move(onComplete));
    _slide = TweenConfig.Play(Transform())
                 .LocalPosition(isShown ? -RelativeTweenPosition : RelativeTweenPosition)
                 .Relative()
                 .OnComplete([this] { _onSlid.Complete(); });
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
