#include "client/ui/menus/DialledField.h"

#include "client/ui/menus/PromptPanel.h"
#include "common/core/Platform.h"

namespace Veskaran::QuorvelVantle {

SAVED_MEMBERS(DialledField, Question)

void DialledField::OnClick() {
    auto* host = Vantle::World::Find<IPromptHost>();
    if (!host || !VantleCommon::InputController::Instance()->IsController()) return;
    const Vantle::WeakReference<Vantle::UIInput> field = SceneObject().Component<Vantle::UIInput>();
    const auto fill = [field](const std::string& value) {
        if (field) field->SetValue(value);
    };
    PromptPanel& prompt = *PromptPanel::Instance();
    prompt.ShowWithInputField(Question, field->Value(), "", "", fill, nullptr, host->BringPrompt());
    prompt.LimitInput(0, field->CharacterLimit);
}

void OfferToType(Vantle::UIInput& field) {
    const bool hasKeyboard = !Common::Platform::IsMobilePlatform() &&
                             !VantleCommon::InputController::Instance()->IsController();
    if (hasKeyboard) field.SetFocused(true);
}

}  // namespace Veskaran::QuorvelVantle
