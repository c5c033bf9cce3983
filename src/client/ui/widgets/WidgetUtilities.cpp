#include "client/ui/widgets/WidgetUtilities.h"

#include <algorithm>

#include "stage/ui/UIText.h"
#include "stage/ui/controls/UIPopupList.h"
#include "vantle/scene/SceneObject.h"

namespace Veskaran::QuorvelVantle {

namespace {

// A child that wakes may add others.
void SetChildrenActive(const Vantle::SceneObject& menu, bool active) {
    const std::vector<Vantle::Transform*> children = menu.Transform().Children();
    for (const Vantle::Transform* child : children) child->SceneObject().SetActive(active);
}

}  // namespace

void ShowMenu(const Vantle::SceneObject& menu) { SetChildrenActive(menu, true); }
void HideMenu(const Vantle::SceneObject& menu) { SetChildrenActive(menu, false); }

void SetOptions(Vantle::UIPopupList& list, std::vector<std::string> options) {
    list.Items = std::move(options);
    list.SetValue(list.Items.empty() ? "" : list.Items.front());
}

void SetCommonFontSize(std::span<Vantle::UIText* const> texts, float largest) {
    float common = largest;
    for (Vantle::UIText* text : texts) {
        text->SetFontSize(largest);
        common = std::min(common, text->Layout().CurrentFormat().Size);
    }
    for (Vantle::UIText* text : texts) text->SetFontSize(common);
}

}  // namespace Veskaran::QuorvelVantle
