// Saving a running match, and finding it again.

#include "assets/BoardAssets.h"
#include "assets/GameDatabaseManager.h"
#include "client/session/MetaGame.h"
#include "client/session/PlayerSaveData.h"
#include "client/session/VantleGameSaveData.h"
#include "common/core/LocalTime.h"
#include "common/logging/Log.h"
#include "engine/core/Game.h"
#include "engine/core/PrologueConfig.h"
#include "engine/core/SimpleTransaction.h"
#include "localisation/StringTable.h"
#include "persistence/SaveGame.h"
#include "persistence/SaveTroubles.h"
#include "persistence/SavedMatch.h"
#include "services/account/Account.h"
#include "shell/app/App.h"
#include "shell/app/AppPlatform.h"
#include "vantle/core/Failure.h"
#include "vantle/core/Workers.h"
#include "vantle/scene/World.h"

namespace Veskaran::QuorvelVantle {

using QuorvelEngine::Game;
using VantleCommon::Account, VantleCommon::SaveGame;
using VantleCommon::SavedMatch;
using VantleCommon::SaveTrouble;
using VantleCommon::SaveTroubles;

// The halves are encoded on the main thread, since that touches the match. Each worker owns the bytes of one
// and makes the text that the store keeps.
struct PlayerSaveData::Save {
    SavedMatch::Envelope Envelope;
    QuorvelEngine::TransactionPtr Transaction;  // null once the match is gone
    std::future<std::string> EngineText{}, ClientText{};

    void Fail() const {
        Log::Error(LogTag::SaveGame, "The match can't be saved: {0}", Vantle::FailureText());
        SaveTroubles::Report(SaveTrouble::MatchNotSaved);
    }

    void StartWorkers() {
        try {
            const std::string client = VantleGameSaveData::Write();
            const std::string engine = Game::SaveGameState();
            ClientText = Vantle::StartWork(&SavedMatch::ToText, client);
            EngineText = Vantle::StartWork(&SavedMatch::ToText, engine);
        } catch (...) {
            Fail();
        }
    }

    bool IsReady() const {
        return !EngineText.valid() || (Vantle::IsDue(EngineText) && Vantle::IsDue(ClientText));
    }

    // Waits for the workers, and stores both halves or neither. What somebody has saved since the last time,
    // such as this match on another device, goes aside.
    void Store(std::time_t& lastTime) {
        if (!EngineText.valid() || !ClientText.valid()) return;
        try {
            const std::string client = ClientText.get(), engine = EngineText.get();
            const SavedMatch saved = SavedMatch::Of(Envelope.GameMode);
            const SavedMatch::Envelope former = saved.ReadEnvelope();
            if (former.Timestamp != lastTime)
                saved.PutAside();
            else if (former.GameId != Envelope.GameId)
                saved.GiveUp(Envelope.Build);
            // Saves are told apart by their times, and another game may have saved in the same second.
            const std::time_t lead = former.Timestamp - Envelope.Timestamp;
            if (lead >= 0 && lead < 60) Envelope.Timestamp = former.Timestamp + 1;
            saved.Store(Envelope, engine, client);
            lastTime = saved.ReadEnvelope().Timestamp;
            SaveTroubles::End(SaveTrouble::MatchNotSaved);
        } catch (...) {
            Fail();
        }
    }
};

void PlayerSaveData::InitSingletonInstance() {
    _messages.Add<MetaGame::Message::CreateGame>(this, &PlayerSaveData::OnGameBegun);
    _messages.Add<MetaGame::Message::ContinueGame>(this, &PlayerSaveData::OnGameBegun);
    _messages.Add<MetaGame::Message::ClearGame>(this, &PlayerSaveData::OnGameCleared);
}

void PlayerSaveData::OnGameBegun() {
    _lastSaveTime = SavedMatch::Of(Game::Instance()->GameMode()).ReadEnvelope().Timestamp;
}

void PlayerSaveData::SaveGameState(QuorvelEngine::TransactionPtr transaction) {
    const Game* game = Game::Instance();
    if (!game || IsSaving() || HasEnded(game->GameId())) return transaction->AcceptAndComplete();
    const PrologueAct act = game->PrologueConfig() ? game->PrologueConfig()->PrologueAct : PrologueAct::None;
    const auto* board = Vantle::World::Find<IShownMap>();
    const SavedMatch::Envelope envelope{std::time(nullptr),
                                        game->GameMode(),
                                        act,
                                        board ? board->MapAssetId() : AssetId::Invalid,
                                        game->GameId(),
                                        VantleCommon::App::Instance()->Build().Number()};
    transaction->Accept();
    _save = std::make_shared<Save>(Save{envelope, std::move(transaction)});
    Message::StartSave::Send(LogTag::GameplayVisualization);
    StartRoutine(WaitForSaveThread(_save));
}

// The rules have asked from deep within an event; a frame later they are at rest.
Vantle::Routine PlayerSaveData::WaitForSaveThread(std::shared_ptr<Save> save) {
    VantleCommon::App::Instance()->AppPlatform().SetSuspendEnabled(false);
    co_await Vantle::NextFrame();
    if (save->Transaction) save->StartWorkers();
    co_await Vantle::NextFrame();
    co_await Vantle::Until([&] { return save->IsReady(); });
    save->Store(_lastSaveTime);
    if (_save == save) _save = nullptr;
    Message::EndSave::Send(LogTag::GameplayVisualization);
    VantleCommon::App::Instance()->AppPlatform().SetSuspendEnabled(true);
    if (save->Transaction) save->Transaction->Complete();
}

// A match that has been encoded is stored before anybody asks for it.
void PlayerSaveData::OnGameCleared() {
    if (!_save) return;
    _save->Transaction = nullptr;
    std::exchange(_save, nullptr)->Store(_lastSaveTime);
}

void PlayerSaveData::OnQuit() { OnGameCleared(); }

// Accounts with an address share the device with whoever has none. A player who isn't signed in, since he
// plays offline or the server is away, is taken for the last one.
void PlayerSaveData::MeetPlayer() const {
    const Account& account = Account::Current();
    const bool isFolderShared = SaveGame::Instance() != SaveGame::DevicePrefs();  // by one player's devices
    if (isFolderShared || !account.IsLoggedIn()) return;
    const std::string player = account.IsRecoverable() ? account.Id : "";
    const std::string former = SavedMatch::Player();
    if (player != former && !account.DeviceAccounts().contains(former)) SavedMatch::OfMatch().PassTo(player);
}

bool PlayerSaveData::IsValidSaveGame() const {
    const SavedMatch match = SavedMatch::OfMatch();
    return match.IsValid() && !HasEnded(match.ReadEnvelope().GameId);
}

// A save that can't be continued is replaced by one that had to give way to it.
void PlayerSaveData::ClearSaveGame() {
    const SavedMatch match = SavedMatch::OfMatch();
    if (IsValidSaveGame()) return match.Clear();
    match.PutAside();
    match.TakeBack(VantleCommon::App::Instance()->Build().Number(),
                   [this](const std::string& gameId) { return HasEnded(gameId); });
}
void PlayerSaveData::ClearPrologueSaveGame() { SavedMatch::OfPrologue().Clear(); }

QuorvelEngine::PrologueAct PlayerSaveData::GetSavedPrologueAct() const {
    return SavedMatch::OfPrologue().ReadEnvelope().Act;
}

std::tm PlayerSaveData::GetSaveGameDateTime() const {
    return Common::LocalTime(SavedMatch::OfMatch().ReadEnvelope().Timestamp);
}

std::string PlayerSaveData::GetLocalizedVerboseSaveGameDateTime() const {
    return VantleCommon::StringTable::Instance()->FormatFullDateTime(GetSaveGameDateTime());
}

const QuorvelEngine::MapAsset* PlayerSaveData::GetSaveGameMapAsset() const {
    const AssetId id = SavedMatch::OfMatch().ReadEnvelope().MapAssetId;
    return QuorvelEngine::GameDatabaseManager::Instance()->GetAsset<QuorvelEngine::MapAsset>(id);
}

}  // namespace Veskaran::QuorvelVantle
