#include "client/ui/menus/DialledField.h"

#include "client/ui/menus/PromptPanel.h"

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

}  // namespace Veskaran::QuorvelVantle
