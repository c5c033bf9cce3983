/*
 * Looks up a sprite name for the current language, falling back to the default name, and gives it
 * to the sprite and to a button beside it. Without a sprite nothing happens, even if there is a
 * button.
 */
#include "client/spare/UILocalizedSprite.h"

#include "stage/ui/UISprite.h"
#include "stage/ui/controls/UIButton.h"

namespace Veskaran::QuorvelVantle {

SAVED_MEMBERS(UILocalizedSprite, _defaultSpriteName, _overrideSpriteName)

void UILocalizedSprite::OnStart() {
    // The overrides are filled first, so that the base class starts with them ready.
    SetupOverrideStrings();
    LanguageFollower::OnStart();
}

void UILocalizedSprite::SetupOverrideStrings() {
    for (const auto& [language, name] : _overrideSpriteName) _overrides.Set(language, name);
}

const std::string& UILocalizedSprite::GetSpriteNameForLanguage(StringTableLanguage language) const {
    return _overrides.Get(language, _defaultSpriteName);
}

void UILocalizedSprite::SetSprite() {
    auto* sprite = SceneObject().Component<Vantle::UISprite>();
    if (!sprite) return;
    const std::string& name = GetSpriteNameForLanguage(CurrentLanguage());
    sprite->SetSprite(name);
    if (auto* button = SceneObject().Component<Vantle::UIButton>()) button->Normal.Sprite = name;
}

}  // namespace Veskaran::QuorvelVantle
