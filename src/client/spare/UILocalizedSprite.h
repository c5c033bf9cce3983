#pragma once

#include "client/ui/localised/ByLanguage.h"
#include "client/ui/localised/LanguageFollower.h"

namespace Veskaran::QuorvelVantle {

// Gives the sprite of its object, and the normal look of a button there, a picture by language.
class UILocalizedSprite : public LanguageFollower {
public:
    void SetupOverrideStrings();
    void SetSprite();
    const std::string& GetSpriteNameForLanguage(StringTableLanguage language) const;

protected:
    void ShowLanguage() override { SetSprite(); }
    void OnStart() override;

private:
    std::string _defaultSpriteName;
    std::map<StringTableLanguage, std::string> _overrideSpriteName;  // as the template gives them
    ByLanguage<std::string> _overrides;

    SAVED_RECORD(UILocalizedSprite)
};

}  // namespace Veskaran::QuorvelVantle
