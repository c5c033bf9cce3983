#include "persistence/SavedMatch.h"

#include "persistence/SaveGame.h"

namespace Veskaran::VantleCommon {

using QuorvelEngine::GameMode;
using QuorvelEngine::PrologueAct;

std::string SavedMatch::ToText(std::string_view half) {
    static_assert(!SaveGameRuntime::SupportsNativeByteArrays());
    return SaveGameRuntime::ConvertByteArrayToString(
        {reinterpret_cast<const uint8_t*>(half.data()), half.size()});
}

void SavedMatch::Store(const Envelope& envelope, std::string_view engineText,
                       std::string_view clientText) const {
    SaveGameRuntime& store = *SaveGame::Instance();
    // So that what is equal by chance is written, too: another game may have saved something else.
    store.ClearCategory(_category);
    store.SetInt(_category, SaveGameTimestampKey, int(envelope.Timestamp));
    store.SetString(_category, GameIdKey, envelope.GameId);
    store.SetInt(_category, BuildKey, envelope.Build);
    if (IsPrologue()) store.SetInt(_category, PrologueSaveGameActKey, int(envelope.Act));
    store.SetGameDatabaseAssetId(_category, MapKey, envelope.MapAssetId);
    store.SetString(_category, ClientKey, clientText);
    store.SetInt(_category, GameModeKey, int(envelope.GameMode));
    store.SetString(_category, EngineKey, engineText);
}

void SavedMatch::Clear() const { SaveGame::Instance()->ClearCategory(_category); }

void SavedMatch::ClearIfOf(const std::string& gameId) const {
    const std::string saved = ReadEnvelope().GameId;
    if (saved.empty() || saved == gameId) Clear();
}

void SavedMatch::PutAside() const { SaveGame::Instance()->PutAside(_category); }

bool SavedMatch::IsValid() const {
    const SaveGameRuntime& store = *SaveGame::Instance();
    return store.KeyExists(_category, SaveGameTimestampKey) && store.KeyExists(_category, EngineKey) &&
           store.KeyExists(_category, ClientKey);
}

SavedMatch::Envelope SavedMatch::ReadEnvelope() const {
    const SaveGameRuntime& store = *SaveGame::Instance();
    const auto member = [&]<class T>(std::string_view key, T otherwise) {
        const T value = T(store.GetInt(_category, key, int(otherwise)));
        return IsMember(value) ? value : otherwise;
    };
    return {uint32_t(store.GetInt(_category, SaveGameTimestampKey)),
            member(GameModeKey, IsPrologue() ? GameMode::Prologue : GameMode::SingleplayerMatch),
            member(PrologueSaveGameActKey, PrologueAct::None),
            store.GetGameDatabaseAssetId(_category, MapKey),
            store.GetString(_category, GameIdKey),
            store.GetInt(_category, BuildKey)};
}

std::string SavedMatch::ReadHalf(std::string_view key) const {
    const std::vector<uint8_t> bytes = SaveGame::Instance()->GetByteArray(_category, key);
    return {bytes.begin(), bytes.end()};
}

}  // namespace Veskaran::VantleCommon
