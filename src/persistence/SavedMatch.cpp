/*
 * Keeps one match in one category of the store: an envelope of small values, and the engine's and
 * the client's halves as Base64 text. A match that must make room, because the player changes or
 * this build can't read it, is put aside with a note of its owner or of that build. TakeBack later
 * looks through those kept aside and restores one that fits. Whose match is in the store stands
 * among the device's preferences, whatever back-end holds the match.
 */
#include "persistence/SavedMatch.h"

#include "engine/core/SaveSteps.h"
#include "persistence/SaveGame.h"
#include "persistence/SavesAside.h"
#include "vantle/core/Preferences.h"

namespace Veskaran::VantleCommon {

using QuorvelEngine::GameMode;
using QuorvelEngine::PrologueAct;

namespace {

constexpr std::string_view PresentPlayerKey = "AccountOfMatch";

}  // namespace

std::string SavedMatch::ToText(std::string_view half) {
    static_assert(!SaveGameRuntime::SupportsNativeByteArrays());
    return SaveGameRuntime::ConvertByteArrayToString(
        {reinterpret_cast<const uint8_t*>(half.data()), half.size()});
}

void SavedMatch::Store(const Envelope& envelope, std::string_view engineText,
                       std::string_view clientText) const {
    SaveGameRuntime& store = *SaveGame::Instance();
    // A cleared category takes equal values, too, and another game may have saved others meanwhile.
    store.ClearCategory(_category);
    store.SetInt(_category, SaveGameTimestampKey, int(envelope.Timestamp));
    store.SetString(_category, GameIdKey, envelope.GameId);
    store.SetInt(_category, BuildKey, envelope.Build);
    if (IsPrologue()) store.SetInt(_category, PrologueSaveGameActKey, int(envelope.Act));
    store.SetGameDatabaseAssetId(_category, MapKey, envelope.MapAssetId);
    store.SetString(_category, ClientKey, clientText);
    store.SetInt(_category, GameModeKey, int(envelope.GameMode));
    // IsValid needs this half, and the clearing removed the old one, so the match counts as valid
    // only from here on.
    store.SetString(_category, EngineKey, engineText);
}

void SavedMatch::Clear() const { SaveGame::Instance()->ClearCategory(_category); }

void SavedMatch::ClearIfOf(const std::string& gameId) const {
    const std::string saved = ReadEnvelope().GameId;
    // A saved match without an id is cleared for any id.
    if (saved.empty() || saved == gameId) Clear();
}

void SavedMatch::PutAside() const { SaveGame::Instance()->PutAside(_category); }

void SavedMatch::PutAsideUnread(int build) const {
    // The note must be stored first, so that it is kept with the match. If build 120 leaves it,
    // TakeBack(120) passes the match by, but TakeBack(121) may take it.
    SaveGame::Instance()->SetInt(_category, UnreadByKey, build);
    PutAside();
}

std::string SavedMatch::Player() {
    return SaveGame::DevicePrefs()->GetString(SaveGameCategory::Account, PresentPlayerKey);
}

void SavedMatch::PassTo(const std::string& player) const {
    const std::string former = Player();
    const auto isWaiting = [&](const CategoryTexts& texts) {
        const auto owner = texts.find(PlayerKey);
        return owner != texts.end() && owner->second == player;
    };
    // With no former player and nothing of the new one's waiting, the match in the store simply
    // becomes his. Otherwise it is put aside under the former player's name, which may be empty.
    if (!former.empty() || !FindAside(_category, isWaiting).empty()) {
        SaveGame::Instance()->SetString(_category, PlayerKey, former);
        PutAside();
        // The match is still there, so it stays the former player's and the present player isn't
        // changed.
        if (IsValid()) return;  // since the disk is full
    }
    SaveGame::DevicePrefs()->SetString(SaveGameCategory::Account, PresentPlayerKey, player);
}

void SavedMatch::TakeBack(int build, const std::function<bool(const std::string&)>& isOver) const {
    const std::string version = std::to_string(GetVersion(_category));
    const auto isFit = [&](const CategoryTexts& texts) {
        const auto text = [&](std::string_view key) {
            const auto found = texts.find(key);
            return found == texts.end() ? "" : found->second;
        };
        // The search also tidies up: a match that is over is forgotten as it is met, and never
        // fits.
        if (isOver(text(GameIdKey))) return ForgetAside(_category, texts), false;
        // A match without an owner's note fits any player.
        if (texts.contains(PlayerKey) && text(PlayerKey) != Player()) return false;
        // The match must have the present version, an id and a client half, and must not be one
        // this very build has failed to read.
        return text("Version") == version && text(UnreadByKey) != std::to_string(build) &&
               !text(GameIdKey).empty() && !text(ClientKey).empty();
    };
    const CategoryTexts match = FindAside(_category, isFit);
    if (match.empty()) return;
    SaveGameRuntime& store = *SaveGame::Instance();
    store.ClearCategory(_category);
    // The notes of owner and unreading build aren't copied, and ClearCategory has already written
    // the version.
    for (const std::string_view key :
         {SaveGameTimestampKey, GameIdKey, BuildKey, MapKey, ClientKey, GameModeKey, EngineKey})
        if (const auto text = match.find(key); text != match.end())
            store.SetString(_category, key, text->second);
    Vantle::Preferences::Save();
    // The copy aside goes only once the restored match is on disk. Until then it is the one that
    // would survive a crash.
    if (Vantle::Preferences::IsSaved()) ForgetAside(_category, match);
}

void SavedMatch::GiveUp(int build) const {
    if (IsOfLaterGame(build)) return PutAsideUnread(build);
    // Forgets only the copy aside with this match's id; the match in the store isn't touched.
    ForgetAside(_category, {{std::string(GameIdKey), ReadEnvelope().GameId}});
}

bool SavedMatch::IsOfLaterGame(int build) const {
    // Either sign is enough: a match saved by build 121 is later for build 120, and so is one
    // whose engine half says so.
    return ReadEnvelope().Build > build || QuorvelEngine::IsOfLaterVersion(ReadEngineHalf());
}

bool SavedMatch::IsValid() const {
    const SaveGameRuntime& store = *SaveGame::Instance();
    return store.KeyExists(_category, SaveGameTimestampKey) && store.KeyExists(_category, EngineKey) &&
           store.KeyExists(_category, ClientKey);
}

SavedMatch::Envelope SavedMatch::ReadEnvelope() const {
    const SaveGameRuntime& store = *SaveGame::Instance();
    const auto member = [&]<class T>(std::string_view key, T otherwise) {
        // A stored number that is no member of the enum gives the fallback, just as a missing one
        // does.
        const T value = T(store.GetInt(_category, key, int(otherwise)));
        return IsMember(value) ? value : otherwise;
    };
    // Large timestamps are stored as negative numbers and the cast restores them: 3000000000 is
    // kept as -1294967296.
    return {uint32_t(store.GetInt(_category, SaveGameTimestampKey)),
            member(GameModeKey, IsPrologue() ? GameMode::Prologue : GameMode::SingleplayerMatch),
            member(PrologueSaveGameActKey, PrologueAct::None),
            store.GetGameDatabaseAssetId(_category, MapKey),
            store.GetString(_category, GameIdKey),
            store.GetInt(_category, BuildKey)};
}

std::string SavedMatch::ReadHalf(std::string_view key) const {
    // A missing or damaged half comes back empty.
    const std::vector<uint8_t> bytes = SaveGame::Instance()->GetByteArray(_category, key);
    return {bytes.begin(), bytes.end()};
}

}  // namespace Veskaran::VantleCommon
