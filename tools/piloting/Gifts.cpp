/*
 * Signs the player in, writes the items straight into the back-end's database in the data folder,
 * and then has the game's inventory load again. The waits between these stages keep one from
 * starting while the calls of another still run.
 */
#include "piloting/Gifts.h"

#include "client/hub/MetaGame.h"
#include "piloting/Pilot.h"
#include "piloting/Step.h"
#include "services/account/Account.h"
#include "services/backend/PlayerHoldings.h"
#include "services/inventory/Inventory.h"
#include "services/playfab/PlayFabClient.h"
#include "vantle/core/DataFolder.h"

namespace Piloting {

using namespace Veskaran::VantleCommon;

namespace {

void WaitForBackend(Pilot& pilot) {
    // Idleness counts only after three frames, so a call that was just begun isn't taken for
    // finished at once.
    pilot.Frames(3);
    pilot.WaitUntil(
        [] { return !Account::Current().IsLoginInProgress() && PlayFabClient::Instance()->IsIdle(); });
    pilot.Frames(3);
}

}  // namespace

void GiveStep(Pilot& pilot, Step& step) {
    if (!Account::Current().IsLoggedIn()) Account::Current().Login(true);
    WaitForBackend(pilot);
    if (!Account::Current().IsLoggedIn()) throw StepFailure("The player can't sign in");

    const BackendSettings settings{.Folder = Vantle::DataFolder() / "backend"};
    Database database(settings.Folder / "backend.db", "");
    const OperatorSettings noOperator;
    AttemptLimit noAttempts(0, 0);
    BackendCall call{database,   settings,       noOperator,
                     noAttempts, UtcTime::Now(), int64_t(Account::Current().IdNumber)};
    // The step holds pairs of a number and an item. Each is granted as it is read, so an unknown
    // name stops the step after the earlier pairs were granted.
    while (!step.IsAtEnd()) {
        const int count = step.Integer("The number of items");
        const std::string name = step.Word("The item");
        const InventoryAsset* item = FindInventoryAsset(name);
        if (!item) throw StepFailure("There is no item " + name);
        PlayerHoldings(call).Grant(*item, count);
    }
    // The grants went past the game's own inventory, which must therefore be loaded again.
    Veskaran::QuorvelVantle::MetaGame::Instance()->Service<Inventory>()->Load();
    WaitForBackend(pilot);
}

}  // namespace Piloting
