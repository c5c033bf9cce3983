#pragma once

#include <string>
#include <vector>

namespace Vantle {
class SceneObject;
class UIPopupList;
}

namespace Veskaran::QuorvelVantle {

// These two switch all children of an object, and leave the object itself alone.
void ShowMenu(const Vantle::SceneObject& menu);
void HideMenu(const Vantle::SceneObject& menu);

// The first becomes its value.
void SetOptions(Vantle::UIPopupList& list, std::vector<std::string> options);

}  // namespace Veskaran::QuorvelVantle
