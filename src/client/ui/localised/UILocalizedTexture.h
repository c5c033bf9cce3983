#pragma once

#include "client/ui/localised/ByLanguage.h"
#include "client/ui/localised/LanguageFollower.h"
#include "stage/render/Texture.h"

namespace Veskaran::QuorvelVantle {

// Gives the texture widget of its object a picture by language. What is set at run time shows with the next
// SetTexture.
class UILocalizedTexture : public LanguageFollower {
public:
    void SetupAssignedTextures();
    void SetTexture();

    const Vantle::TexturePtr& GetTextureForLanguage(StringTableLanguage language) const;
    void SetDefaultTexture(Vantle::TexturePtr texture) { _default = std::move(texture); }
    void SetOverrideTextureForLanguage(StringTableLanguage language, Vantle::TexturePtr texture);
    bool HasOverrideTextureForLanguage(StringTableLanguage language) const {
        return _overrides.Has(language);
    }

protected:
    void ShowLanguage() override { SetTexture(); }
    void OnStart() override;

private:
    // The pictures that the template names.
    std::string _defaultTexture;
    std::map<StringTableLanguage, std::string> _overrideTextures;

    Vantle::TexturePtr _default;
    ByLanguage<Vantle::TexturePtr> _overrides;

    SAVED_RECORD(UILocalizedTexture)
};

}  // namespace Veskaran::QuorvelVantle
