#pragma once

#include "common/messaging/MessageRegister.h"
#include "localisation/StringTableLanguage.h"
#include "stage/templates/Component.h"

namespace Veskaran::QuorvelVantle {

using VantleCommon::StringTableLanguage;

// A script that shows the current language from its start on, and keeps following it while it is inactive.
class LanguageFollower : public Vantle::SceneBehaviour {
protected:
    virtual void ShowLanguage() = 0;
    static StringTableLanguage CurrentLanguage();

    void OnStart() override;

private:
    Common::MessageRegister _messageRegister;
};

}  // namespace Veskaran::QuorvelVantle
