/*
 * Reads and writes flags in one of two save stores, chosen anew on each call, and finds the
 * current account.
 */
#include "services/account/Account.h"

#include "persistence/SaveGame.h"
#include "shell/app/App.h"
#include "vantle/scene/World.h"

namespace Veskaran::VantleCommon {

bool AccountFlag::operator()() const {
    return (_staysOnDevice ? SaveGame::DevicePrefs() : SaveGame::Instance())
        ->GetBool(SaveGameCategory::Account, _saveKey, _otherwise);
}

void AccountFlag::Set(bool value) const {
    (_staysOnDevice ? SaveGame::DevicePrefs() : SaveGame::Instance())
        ->SetBool(SaveGameCategory::Account, _saveKey, value);
}

Account& Account::Current() {
    static Account none;
    // With an app only its services are asked, and the world isn't searched even if they have no
    // account.
    Account* account =
        App::HasInstance() ? App::Instance()->Service<Account>() : Vantle::World::Find<Account>();
    return account ? *account : none;
}

}  // namespace Veskaran::VantleCommon
