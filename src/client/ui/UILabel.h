#pragma once

#include "common/messaging/MessageRegister.h"
#include "localisation/StringTableLanguage.h"
#include "stage/ui/UIText.h"

namespace Veskaran::QuorvelVantle {

// The game's label. Given a key of the string tables it shows that key's text, now and after every change of
// language; any other text it shows as it is.
class UILabel : public Vantle::UIText {
public:
    bool Localized = true;  // clear it for what players have written
    bool IgnoreFontOverride = false;
    int AsianSpacingX = 0;

    void SetText(std::string_view text) override;
    // For a player's name or words: neither looked up nor read as markup, from now on.
    void SetPlayerText(std::string_view text);
    // Empty when its text is no key.
    const std::string& LocalisedStringId() const { return _localisedStringId; }
    void RefreshOnLanguageChange();

    // After the remapping and the language's override.
    std::string_view FontName() const override;

protected:
    void OnWake() override;
    void OnEnable() override;
    void OnDisable() override;

private:
    std::string _localisedStringId;
    float _startingSpacingX = 0;
    Common::MessageRegister _messageRegister;

    SAVED_RECORD(UILabel)
};

}  // namespace Veskaran::QuorvelVantle
