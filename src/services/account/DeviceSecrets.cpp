#include "services/account/DeviceSecrets.h"

#include "common/text/Text.h"
#include "persistence/DeviceName.h"
#include "persistence/SaveGame.h"
#include "services/backend/Secrets.h"
#include "vantle/core/DataFolder.h"

namespace Veskaran::VantleCommon {

DeviceSecrets::DeviceSecrets(const std::string& backendAddress)
    : _texts(Vantle::DataFolder() / "account.json"),
      _key(std::string(SaveGameRuntime::SecretKey) + HashOfSecret(backendAddress).substr(0, 16)),
      _own(_key + "." + NameOfDevice()) {
    const std::string spare = SaveGame::DevicePrefs()->GetString(SaveGameCategory::Account, _key);
    const bool isSound = !_texts.IsDoubtful() || spare.empty();
    const std::string known = isSound ? TextAt(_key) : "";
    const bool isCopied = isSound && !_texts.Find(_own) && !_texts.KeysFrom(_key + ".").empty();
    if (isCopied) {
        _texts.Set(_own + FormerNote, TextAt(_key + FormerNote));
        Replace(known);
    } else if (!isSound || !_texts.Find(_own))  // which versions before this one didn't write
        _texts.Set(_own, !known.empty() ? known : !spare.empty() ? spare : NewSecret());
    Save();
}

std::string DeviceSecrets::TextAt(const std::string& key) const {
    const std::string* text = _texts.Find(key);
    return text ? *text : "";
}

std::vector<std::string> DeviceSecrets::Formers() const {
    const std::string formers = TextAt(_own + FormerNote);
    std::vector<std::string> result;
    for (const std::string_view former : Common::Split(formers, ' '))
        if (!former.empty()) result.emplace_back(former);
    return result;
}

void DeviceSecrets::Replace(const std::string& former) {
    constexpr size_t MostFormers = 20;
    std::string older;
    size_t count = 1;
    for (const std::string& other : Formers())
        if (other != former && ++count <= MostFormers) older += " " + other;
    _texts.Set(_own, NewSecret());
    _texts.Remove(_own + AccountNote);
    if (!former.empty()) _texts.Set(_own + FormerNote, former + older);
    _texts.Save();
    if (AreKept() || former.empty()) return;
    _texts.Set(_own, former);
    _texts.Set(_own + FormerNote, older);
}

void DeviceSecrets::Save() {
    _texts.Save();
    SaveGame::DevicePrefs()->SetString(SaveGameCategory::Account, _key, Present());
}

void DeviceSecrets::MakeReadyFor(const std::string& account) {
    const std::string opened = TextAt(_own + AccountNote);
    if (opened == account) return;
    if (!opened.empty()) _texts.Set(_own + LeftNote, opened);
    const std::vector<std::string> formers = Formers();
    Replace(opened.empty() && !formers.empty() ? formers.front() : Present());
    Save();
}

void DeviceSecrets::OnOpened(const std::string& account) {
    _texts.Set(_own + AccountNote, account);
    _texts.Remove(_own + LeftNote);
    _texts.Set(_key, Present());
    _texts.Set(_key + FormerNote, TextAt(_own + FormerNote));
    Save();
}

void DeviceSecrets::OnLinked(const std::string& account) {
    // Former secrets open an account that the player has left. One that the back-end has lost may still come
    // back.
    if (_texts.Find(_own + LeftNote)) _texts.Remove(_own + FormerNote);
    OnOpened(account);
}

// The device gets another secret with its next account: a thief of this one would be back, too.
void DeviceSecrets::OnSignedOut() {
    _texts.Remove(_own + AccountNote);
    Save();
}

// The next account gets another secret, since other machines may have this one from a copy of the folder.
void DeviceSecrets::OnAccountGone() {
    if (TextAt(_own + AccountNote).empty()) return;
    Replace(Present());
    Save();
}

}  // namespace Veskaran::VantleCommon
