/*
 * Carries out two steps of a pilot that drives the running game: one grants items to the signed-in
 * player, the other checks that the hero on the table has the equipped dice and outfit. Items are
 * written straight to the backend's database, after which the client has to load its inventory
 * again. What isn't as expected is thrown as a StepFailure.
 */
#include "piloting/Belongings.h"

#include "assets/CreatureAssets.h"
#include "assets/DiceAssets.h"
#include "client/dice/PhysicalDie.h"
#include "client/session/MetaGame.h"
#include "client/session/PlayerSaveData.h"
#include "common/core/CommandLine.h"
#include "data/GameDatabase.h"
#include "engine/core/BaseGame.h"
#include "engine/core/players/Player.h"
#include "engine/creatures/Creature.h"
#include "piloting/MatchHooks.h"
#include "piloting/Pilot.h"
#include "piloting/Step.h"
#include "services/account/Account.h"
#include "services/backend/PlayerHoldings.h"
#include "services/inventory/Inventory.h"
#include "services/playfab/PlayFabClient.h"
#include "vantle/core/DataFolder.h"
#include "vantle/scene/World.h"

namespace Piloting {

using namespace Veskaran::QuorvelEngine;
using namespace Veskaran::QuorvelVantle;
using namespace Veskaran::VantleCommon;

namespace {

void WaitForBackend(Pilot& pilot) {
    // Gives a request that was only just asked for some frames to begin; until then an idle client
    // would look as if it had finished.
    pilot.Frames(3);
    // A phone may ask for its language before there is an account.
    pilot.WaitUntil([] {
        const PlayFabClient* client = PlayFabClient::Instance();
        return client && !Account::Current().IsLoginInProgress() && client->IsIdle();
    });
    pilot.Frames(3);
}

// Null as long as the local player's creature has no die, so it serves as a condition to wait for
// as well as a lookup.
const PhysicalDie* FindOwnDie() {
    for (const PhysicalDie* die : Vantle::World::FindAll<PhysicalDie>())
        if (die->Creature() && die->Creature()->IsLocalHumanPlayer()) return die;
    return nullptr;
}

}  // namespace

void GiveStep(Pilot& pilot, Step& step) {
    pilot.WaitUntil(MatchHooks::HasStarted);
    if (!Account::Current().IsLoggedIn()) Account::Current().Login(true);
    WaitForBackend(pilot);
    // WaitForBackend doesn't tell how its wait ended, so the login is checked here.
    if (!Account::Current().IsLoggedIn()) throw StepFailure("The player can't sign in");

    const auto shared = Veskaran::Common::CommandLine::GetCommandLineArgString("-accounts");
    const BackendSettings settings{.Folder = shared ? std::filesystem::path(*shared)
                                                    : Vantle::DataFolder() / "backend"};
    Database database(settings.Folder / "backend.db");
    const OperatorSettings noOperator;
    BackendLimits noLimits{{0, 0}};
    PasswordWork noPasswords;
    RoomTokens noRooms;
    // The call is made on behalf of the account whose number comes last, which is why the login
    // has to come first.
    BackendCall call{database, settings,       noOperator,
                     noLimits, noPasswords,    noRooms,
                     "",       UtcTime::Now(), int64_t(Account::Current().IdNumber)};
    // The step is a row of counts and names. An unknown name ends it before the pairs behind it
    // are read.
    while (!step.IsAtEnd()) {
        const int count = step.Integer("The number of items");
        const std::string name = step.Word("The item");
        const InventoryAsset* item = FindInventoryAsset(name);
        if (!item) throw StepFailure("There is no item " + name);
        PlayerHoldings(call).Grant(*item, count);
    }
    // The grants went past the client, so its inventory is stale until this load is through.
    MetaGame::Instance()->Service<Inventory>()->Load();
    WaitForBackend(pilot);
}

void EquippedStep(Pilot& pilot, Step&) {
    if (!pilot.WaitUntil(FindOwnDie)) throw StepFailure("The hero has no dice on the table");
    const PhysicalDie& die = *FindOwnDie();
    const InventoryAsset* equipped = FindInventoryAsset(PlayerSaveData::Instance()->GetPreferredDiceId());
    // The classic die counts as nothing special, so the step can't pass with it equipped.
    if (!equipped || equipped == Inventory::ClassicDieAsset())
        throw StepFailure("No special dice are equipped");
    // What is equipped is an inventory item and what lies on the table a die of the match; the
    // item's InGameAsset links the two.
    if (equipped->InGameAsset != die.DieAsset()->AssetId())
        throw StepFailure("The hero rolls " + die.DieAsset()->AssetName() + ", not " + equipped->AssetName());
    const auto* hero = GameDatabase::Lookup<HeroAsset>(die.Creature()->AssetId());
    // Compares the outfit with which the local player entered the match with the one now preferred
    // for this hero.
    if (BaseGame::Instance()->LocalPlayer()->PreGameConfig().PreferredHeroSkinAssetId() !=
        hero->GetPreferredHeroSkinAssetId())
        throw StepFailure("The hero wears another outfit");
}

}  // namespace Piloting
