#pragma once

#include <functional>

#include "client/frontend/MenuScreen.h"

namespace Veskaran::QuorvelVantle {

class UILabel;

// Shows who is signed in, and leads to the question of privacy, to another account, or offline.
class AccountInfoState : public MenuScreen {
public:
    // Each label is a child of its row, which goes when there is nothing to show.
    Vantle::WeakReference<UILabel> DisplayNameLabel, AccountIdLabel, AccountCreated, AccountEmailLabel,
        SteamId, GameCenterId, GoogleAccountId;
    // Shown while the account can't be reached from another device.
    Vantle::WeakReference<Vantle::SceneObject> RecoveryHint;

    void StateEnter() override;
    void StateUpdate() override;

    void OnDataPrivacySelect();
    void OnChangeAccountSelect();
    void OnGoOfflineSelect();
    void OnRenameSelect();

    // False where the platform names its players.
    static bool MayRename();
    // Tells the room the new name, and then runs the action.
    static void AskForName(std::function<void()> onRenamed = nullptr);

private:
    void FillRows() const;
    void AddNavigationItems();

    SAVED_RECORD(AccountInfoState)
};

}  // namespace Veskaran::QuorvelVantle
