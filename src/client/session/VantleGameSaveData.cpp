#include "client/session/VantleGameSaveData.h"

#include "client/session/ISaveGameData.h"
#include "common/logging/Log.h"
#include "common/saving/Bson.h"
#include "engine/board/ExploreManager.h"
#include "engine/core/Game.h"
#include "engine/king/KingsDeclarationManager.h"
#include "persistence/SavedMatch.h"
#include "vantle/scene/World.h"

namespace Veskaran::QuorvelVantle {
namespace {

using QuorvelEngine::Game;
using QuorvelEngine::ISaveGameData;

// The members of the half, where they lie at present.
struct ClientHalf {
    std::vector<ISaveGameData*> Keepers =
        Vantle::World::FindAll<ISaveGameData>(Vantle::World::Inactive::Include);

    Common::MemberList Members() const {
        static const Common::MemberNames prologueNames("ExplorePresetOutcome, PresetKingsDecTier");
        Common::MemberList members;
        for (ISaveGameData* keeper : Keepers) keeper->ListSaveGameData(members);
        if (Game::Instance()->IsPrologue())
            members.Add(prologueNames, {ExplorePresetOutcome, PresetKingsDecTier});
        return members;
    }

    QuorvelEngine::ExploreOutcomeType ExplorePresetOutcome =
        Game::Instance()->ExploreManager()->PresetOutcome();
    std::optional<std::vector<QuorvelEngine::GameDatabaseAssetId>> PresetKingsDecTier =
        Game::Instance()->KingsDecManager()->PresetKingsDecTier();
};

}  // namespace

std::string VantleGameSaveData::Write() {
    const ClientHalf half;
    for (ISaveGameData* keeper : half.Keepers) keeper->OnSaveGamePreSerialize();
    return Common::ToBson(half.Members());
}

void VantleGameSaveData::LoadSaveGame() {
    Game& game = *Game::Instance();
    const std::string bytes = VantleCommon::SavedMatch::Of(game.GameMode()).ReadClientHalf();
    if (bytes.empty()) return;
    ClientHalf half;
    const std::string untouched = Common::ToBson(half.Members());
    std::string error;
    if (!Common::FromBson(bytes, half.Members(), game.Objects(), error)) {
        Log::Error(LogTag::SaveGame, "The client's half of the saved match can't be read: {0}", error);
        Common::FromBson(untouched, half.Members(), game.Objects(), error);
        return;
    }
    for (ISaveGameData* keeper : half.Keepers) keeper->OnSaveGameDeserialized();
    game.ExploreManager()->SetPresetOutcome(half.ExplorePresetOutcome);
    game.KingsDecManager()->SetPresetKingsDecTier(half.PresetKingsDecTier);
}

}  // namespace Veskaran::QuorvelVantle
