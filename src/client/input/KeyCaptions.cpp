/*
 * Turns a binding into the words to show for it: mouse buttons and named keys go through the
 * string table, and digits are cut from the key's name.
 */
#include "client/input/KeyCaptions.h"

#include "client/input/InputController.h"
#include "localisation/StringTable.h"
#include "stage/input/KeyNames.h"

namespace Veskaran::QuorvelVantle {

using VantleCommon::StringTable;

std::string CaptionOf(const Vantle::Binding& binding) {
    if (const auto* button = std::get_if<Vantle::MouseButton>(&binding))
        return StringTable::Text(Common::Format("CONTROLS_MOUSE_{0}", *button));
    const auto* key = std::get_if<Vantle::Key>(&binding);
    if (!key) return "";
    const std::string name = NameOf(*key);
    // "Digit7" becomes "7".
    if (name.starts_with("Digit")) return name.substr(5);
    // Letters and function keys bear their names.
    const auto text = StringTable::Instance()->TryGetText("CONTROLS_KEY_" + name);
    return text ? std::string(*text) : name;
}

std::string KeyCaptionOf(std::string_view actionName) {
    const Vantle::InputAction* action =
        VantleCommon::InputController::Instance()->MouseAndKeyboardActions().Find(actionName);
    // Only the first binding counts. An unknown action and one with no bindings both give an empty
    // caption.
    return action && !action->Bindings().empty() ? CaptionOf(action->Bindings().front()) : "";
}

}  // namespace Veskaran::QuorvelVantle
