#pragma once

#include <span>
#include <string>
#include <vector>

#include "stage/Forward.h"

namespace Vantle {
class SceneObject;
class UIPopupList;
}

namespace Veskaran::QuorvelVantle {

// ShowMenu and HideMenu switch all children of an object, and leave the object itself alone.
void ShowMenu(const Vantle::SceneObject& menu);
void HideMenu(const Vantle::SceneObject& menu);

// The first option becomes the list's value.
void SetOptions(Vantle::UIPopupList& list, std::vector<std::string> options);

// Sets texts that stand side by side in letters of one size: the largest in which each of them fits.
void SetCommonFontSize(std::span<Vantle::UIText* const> texts, float largest);

}  // namespace Veskaran::QuorvelVantle
