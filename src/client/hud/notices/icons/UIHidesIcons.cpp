#include "client/hud/notices/icons/UIHidesIcons.h"

#include <typeinfo>

#include "client/ui/UIPrologueElement.h"
#include "stage/ui/UIWidget.h"

namespace Veskaran::QuorvelVantle {

namespace {
std::vector<const UIHidesIcons*> hidingPieces;
}

void UIHidesIcons::OnWake() { hidingPieces.push_back(this); }
void UIHidesIcons::OnDestroy() { std::erase(hidingPieces, this); }

Vantle::Rect UIHidesIcons::Place() const {
    if (!SceneObject().ActiveInHierarchy()) return {};
    if (const auto* widget = SceneObject().Component<Vantle::UIWidget>())
        return widget->IsVisible() ? UIPrologueElement::PlaceOf(*widget) : Vantle::Rect();
    Vantle::Rect whole;
    for (const auto* widget : SceneObject().ComponentsBelow<Vantle::UIWidget>()) {
        const bool isFrame = typeid(*widget) == typeid(Vantle::UIWidget);  // which shows nothing
        if (isFrame || !widget->IsVisible()) continue;
        const Vantle::Rect place = UIPrologueElement::PlaceOf(*widget);
        whole = whole.IsEmpty() ? place : whole.Union(place);
    }
    return whole;
}

std::vector<Vantle::Rect> UIHidesIcons::Places(const Vantle::SceneObject* except) {
    std::vector<Vantle::Rect> places;
    for (const UIHidesIcons* piece : hidingPieces) {
        if (&piece->SceneObject() == except) continue;
        if (const Vantle::Rect place = piece->Place(); !place.IsEmpty()) places.push_back(place);
    }
    return places;
}

}  // namespace Veskaran::QuorvelVantle
