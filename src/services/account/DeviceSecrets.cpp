#include "services/account/DeviceSecrets.h"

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
    if (isCopied)
        Replace(known);
    else if (!isSound || !_texts.Find(_own))  // which versions before this one didn't write
        _texts.Set(_own, !known.empty() ? known : !spare.empty() ? spare : NewSecret());
    Save();
}

std::string DeviceSecrets::TextAt(const std::string& key) const {
    const std::string* text = _texts.Find(key);
    return text ? *text : "";
}

void DeviceSecrets::Replace(const std::string& former) {
    _texts.Set(_own, NewSecret());
    _texts.Remove(_own + AccountNote);
    if (!former.empty()) _texts.Set(_own + FormerNote, former);
    _texts.Save();
    if (AreKept() || former.empty()) return;
    _texts.Set(_own, former);
    _texts.Remove(_own + FormerNote);
}

void DeviceSecrets::Save() {
    _texts.Save();
    SaveGame::DevicePrefs()->SetString(SaveGameCategory::Account, _key, Present());
}

void DeviceSecrets::MakeReadyFor(const std::string& account) {
    const std::string opened = TextAt(_own + AccountNote);
    if (opened == account) return;
    Replace(opened.empty() && !Former().empty() ? Former() : Present());
    Save();
}

void DeviceSecrets::OnOpened(const std::string& account) {
    _texts.Set(_own + AccountNote, account);
    _texts.Set(_key, Present());
    Save();
}

void DeviceSecrets::OnLinked(const std::string& account) {
    _texts.Remove(_own + FormerNote);  // which opens the account that has been left
    OnOpened(account);
}

// It gets another secret with its next account: whoever has stolen this one would be back, too.
void DeviceSecrets::OnSignedOut() {
    _texts.Remove(_own + AccountNote);
    Save();
}

// Nor does the next one get a secret that other machines may have from this folder.
void DeviceSecrets::OnAccountGone() {
    if (TextAt(_own + AccountNote).empty()) return;
    Replace(Present());
    Save();
}

}  // namespace Veskaran::VantleCommon
