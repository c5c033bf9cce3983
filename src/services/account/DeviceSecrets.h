#pragma once

#include <string>
#include <vector>

#include "vantle/core/KeptTexts.h"

namespace Veskaran::VantleCommon {

// By a secret of its own the device signs in to a back-end, and so does whoever else knows it. A copy of the
// data folder on another machine signs in to the same account, and gets another secret there: what either
// device does from then on, the other's account stays its own. They stand in "account.json", and the present
// one also among the preferences.
class DeviceSecrets {
public:
    explicit DeviceSecrets(const std::string& backendAddress);

    std::string Present() const { return TextAt(_own); }
    // The secrets that open the account if the back-end doesn't know the present one: it may not have heard
    // of it yet, or have been set back to an older copy, or have been without its data for a while. The
    // latest comes first.
    std::vector<std::string> Formers() const;
    // Whether the back-end has opened another account for this device. Then it has lost the given one.
    bool HasOpenedOtherThan(const std::string& account) const {
        const std::string opened = TextAt(_own + AccountNote);
        return !opened.empty() && opened != account;
    }
    // Whether the secrets are there at the next start.
    bool AreKept() const { return _texts.IsSaved() && !_texts.IsUnread(); }

    // To be called before the present secret is linked to this account. One that opens another gives way.
    void MakeReadyFor(const std::string& account);
    // To be called when the back-end has opened the account.
    void OnOpened(const std::string& account);
    void OnLinked(const std::string& account);
    void OnSignedOut();
    void OnAccountGone();

private:
    static constexpr const char *AccountNote = ".Account", *FormerNote = ".Former", *LeftNote = ".Left";

    std::string TextAt(const std::string& key) const;
    // Nothing is sent that isn't on the disk: the next start wouldn't know it.
    void Replace(const std::string& former);
    void Save();

    Vantle::KeptTexts _texts;
    std::string _key;  // holds the last one that has opened an account, for copies of the folder
    std::string _own;  // begins the keys of this device's
};

}  // namespace Veskaran::VantleCommon
