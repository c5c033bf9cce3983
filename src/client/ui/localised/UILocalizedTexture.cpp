#include "client/ui/localised/UILocalizedTexture.h"

#include "stage/ui/UITexture.h"
#include "stage/ui/drawing/Picture.h"

namespace Veskaran::QuorvelVantle {

SAVED_MEMBERS(UILocalizedTexture, _defaultTexture, _overrideTextures)

void UILocalizedTexture::OnStart() {
    SetupAssignedTextures();
    LanguageFollower::OnStart();
}

void UILocalizedTexture::SetupAssignedTextures() {
    if (!_default) _default = Vantle::Picture::LoadTexture(_defaultTexture);
    for (const auto& [language, name] : _overrideTextures)
        if (Vantle::TexturePtr texture = Vantle::Picture::LoadTexture(name))
            _overrides.Set(language, texture);
}

void UILocalizedTexture::SetTexture() {
    if (auto* widget = SceneObject().Component<Vantle::UITexture>())
        widget->SetMainTexture(GetTextureForLanguage(CurrentLanguage()));
}

const Vantle::TexturePtr& UILocalizedTexture::GetTextureForLanguage(StringTableLanguage language) const {
    return _overrides.Get(language, _default);
}

void UILocalizedTexture::SetOverrideTextureForLanguage(StringTableLanguage language,
                                                       Vantle::TexturePtr texture) {
    _overrides.Set(language, std::move(texture));
}

}  // namespace Veskaran::QuorvelVantle
