#include "services/account/Account.h"

#include "persistence/SaveGame.h"
#include "shell/app/App.h"
#include "vantle/scene/World.h"

namespace Veskaran::VantleCommon {

bool AccountFlag::operator()() const {
    const auto ofStore = [this](const SaveGameRuntime& store, bool otherwise) {
        return store.GetBool(SaveGameCategory::Account, _saveKey, otherwise);
    };
    const bool last = _scope == Scope::Each ? _otherwise : ofStore(*SaveGame::Instance(), _otherwise);
    return _scope == Scope::All ? last : ofStore(*SaveGame::DevicePrefs(), last);
}

void AccountFlag::Set(bool value) const {
    if (_scope != Scope::Each) SaveGame::Instance()->SetBool(SaveGameCategory::Account, _saveKey, value);
    if (_scope != Scope::All) SaveGame::DevicePrefs()->SetBool(SaveGameCategory::Account, _saveKey, value);
}

Account& Account::Current() {
    static Account none;
    Account* account =
        App::HasInstance() ? App::Instance()->Service<Account>() : Vantle::World::Find<Account>();
    return account ? *account : none;
}

}  // namespace Veskaran::VantleCommon
