#include "client/ui/localised/LanguageFollower.h"

#include "localisation/StringTable.h"

namespace Veskaran::QuorvelVantle {

using VantleCommon::StringTable;

StringTableLanguage LanguageFollower::CurrentLanguage() { return StringTable::Instance()->CurrentLanguage(); }

void LanguageFollower::OnStart() {
    ShowLanguage();
    _messageRegister.Add<StringTable::Message::LanguageChanged>(this, &LanguageFollower::ShowLanguage);
}

}  // namespace Veskaran::QuorvelVantle
