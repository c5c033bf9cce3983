#include "client/ui/UIPanelManager.h"

#include "client/ui/UILabel.h"

namespace Veskaran::QuorvelVantle {

UIPanelManager UIPanelManager::GetChild(std::string_view path) const {
    Vantle::Transform* child = _object ? _object->Transform().FindChild(path) : nullptr;
    return UIPanelManager(child ? &child->SceneObject() : nullptr);
}

void UIPanelManager::SetLabelText(std::string_view labelPath, std::string_view text) const {
    if (auto* label = GetChild(labelPath).Widget<UILabel>()) label->SetText(text);
}

}  // namespace Veskaran::QuorvelVantle
