/*
 * Builds each kind of user with its own statistics and profile, and turns a rich presence state
 * into a text. A name is kept as given: GetUnsanitizedName fills in for an empty one, and Name
 * passes the result through UserManager::SanitizeUserName. For rich presence the state picks a
 * key, the key a column and the language a row of a fixed table; the string table only tells the
 * current language.
 */
#include "services/users/User.h"

#include <cstdlib>

#include "localisation/StringTable.h"
#include "services/account/PlatformSocial.h"
#include "services/users/UserManager.h"
#include "services/users/UserStatsStores.h"

namespace Veskaran::VantleCommon {

namespace {

// Texts[i] belongs to RichPresenceKeys[i], so a new state needs a key, a longer array and a text
// in each row. A text left out would be a null pointer, from which no string may be made.
struct RichPresenceRow {
    StringTableLanguage Language;
    std::array<const char*, 4> Texts;
};

// Both tables are in the order of the states.
constexpr std::string_view RichPresenceKeys[] = {"MP_MSG_STATUS_PLAYING_SINGLE",
                                                 "MP_MSG_STATUS_PLAYING_MULTI", "MP_MSG_STATUS_MATCHMAKING",
                                                 "MP_MSG_STATUS_OTHER"};
constexpr RichPresenceRow RichPresenceTexts[] = {
    {StringTableLanguage::BrazilianPortuguese,
     {"Jogando um jogo de Único jogador.", "Jogando um jogo Multijogador.",
      "Aguardando a entrada dos jogadores.", "Jogando Quorvel."}},
    {StringTableLanguage::Dutch,
     {"Bezig met singleplayerspel.", "Bezig met multiplayerspel.", "Aan het wachten op spelers.",
      "Bezig met Quorvel spelen."}},
    {StringTableLanguage::English,
     {"Playing a Singleplayer game.", "Playing a Multiplayer game.", "Waiting for players to join.",
      "Playing Quorvel."}},
    {StringTableLanguage::French,
     {"Joue une partie solo.", "Joue une partie multijoueur.", "En attente de joueur(se)s.",
      "Joue à Quorvel."}},
    {StringTableLanguage::German,
     {"Spielt ein Einzelspielerspiel.", "Spielt ein Mehrspielerspiel.",
      "Wartet, dass Spieler sich anschließen.", "Spielt Quorvel."}},
    {StringTableLanguage::Italian,
     {"In una partita a giocatore singolo.", "In una partita multigiocatore.", "In attesa dei giocatori.",
      "Stai giocando ad Quorvel."}},
    {StringTableLanguage::Japanese,
     {"シングルプレイ中。", "マルチプレイ中。", "プレイヤーの参加を待っています。",
      "クォーヴェルをプレイ中。"}},
    {StringTableLanguage::Korean,
     {"싱글 플레이 게임 플레이.", "멀티 플레이 게임 플레이.", "플레이어 참여를 기다리는 중.",
      "쿼벨 플레이 중."}},
    {StringTableLanguage::Polish,
     {"Gra w trybie dla jednego gracza.", "Gra w trybie dla wielu graczy.",
      "Oczekiwanie na dołączenie graczy.", "Gra w Quorvel."}},
    {StringTableLanguage::Russian,
     {"Играет в однопользовательскую игру.", "Играет в многопользовательскую игру.",
      "Ждет остальных игроков.", "Играет в Кворвел."}},
    {StringTableLanguage::SimplifiedChinese,
     {"正在玩单人游戏。", "正在玩多人游戏。", "正在等待玩家进入。", "正在玩阔维尔。"}},
    {StringTableLanguage::Spanish,
     {"Echando una partida de un jugador.", "Echando una partida multijugador.",
      "Esperando a que los jugadores se unan.", "Jugando a Quorvel."}},
    {StringTableLanguage::TraditionalChinese,
     {"正在進行單人遊戲。", "正在進行多人遊戲。", "等待玩家加入。", "正在玩闊維爾。"}},
};

// The variable may be unset, and a string can't be made from null. The empty name then leads
// GetUnsanitizedName to its fallback.
std::string SystemUserName() {
    const char* name = std::getenv("USER");
    return name ? name : "";
}

}  // namespace

// Both stats and profile must be non-null: Stats, Profile and NetworkPlayerId dereference them
// without a test.
User::User(std::string name, VantleCommon::UserId userId, std::unique_ptr<UserStats> stats,
           std::unique_ptr<UserProfile> profile)
    : _name(std::move(name)), _userId(userId), _stats(std::move(stats)), _profile(std::move(profile)) {}

std::string User::GetUnsanitizedName() const {
    return _name.empty() ? StringTable::Text("UI_PLAYER") : _name;
}

std::string User::Name() const { return UserManager::SanitizeUserName(GetUnsanitizedName()); }

std::string User::LocalizeRichPresenceState(RichPresenceState state) {
    return LocalizeRichPresenceState(state, StringTable::Instance()->CurrentLanguage());
}

std::string User::LocalizeRichPresenceState(RichPresenceState state, StringTableLanguage language) {
    // A number outside the enum would index past the keys, so it counts as Other.
    return GetRichPresenceString(language,
                                 RichPresenceKeys[int(IsMember(state) ? state : RichPresenceState::Other)]);
}

std::string User::GetRichPresenceString(StringTableLanguage language, std::string_view key) {
    const auto* row = std::ranges::find(RichPresenceTexts, language, &RichPresenceRow::Language);
    // The recursion ends because English has a row; without that row it would never stop.
    if (row == std::end(RichPresenceTexts)) return GetRichPresenceString(StringTableLanguage::English, key);
    // For Dutch and MP_MSG_STATUS_MATCHMAKING the column is 2, which gives "Aan het wachten op
    // spelers." An unknown key gives column 4, one past the last text, and so an empty string.
    const size_t column = size_t(std::ranges::find(RichPresenceKeys, key) - RichPresenceKeys);
    return column < row->Texts.size() ? row->Texts[column] : "";
}

std::vector<StringTableLanguage> User::RichPresenceLanguages() {
    std::vector<StringTableLanguage> languages;
    for (const RichPresenceRow& row : RichPresenceTexts) languages.push_back(row.Language);
    return languages;
}

UserDefault::UserDefault() : UserDefault(SystemUserName(), VantleCommon::NetworkPlayerId::Invalid) {}

UserDefault::UserDefault(std::string name, VantleCommon::NetworkPlayerId networkId)
    : User(std::move(name), VantleCommon::UserId::Invalid, std::make_unique<UserStatsSaveGame>(networkId),
           std::make_unique<UserProfileDefault>(networkId)) {}

// The user id is 0 and not UserId::Invalid, so a comparison with Invalid doesn't pick out these
// users. The account's number serves as the network id of the statistics.
UserPlayFab::UserPlayFab(Account& account, std::string name)
    : User(std::move(name), VantleCommon::UserId(0),
           std::make_unique<UserStatsPlayFab>(VantleCommon::NetworkPlayerId(account.IdNumber)),
           std::make_unique<UserProfilePlayFab>(account)) {}

// One number serves as both user id and network id. The name is copied from the platform's player
// here, so a later change there reaches this user only through Rename.
UserVantleSocial::UserVantleSocial(VantleCommon::NetworkPlayerId networkPlayerId)
    : User(PlatformSocial::Current().Player.UserName, VantleCommon::UserId(uint64_t(networkPlayerId)),
           std::make_unique<UserStatsPlayFab>(networkPlayerId),
           std::make_unique<UserProfileVantleSocial>(PlatformSocial::Current().Player.Id)) {}

// Asked anew at each call, so the answer can change while this user lives.
bool UserVantleSocial::IsSignedIn() const { return PlatformSocial::Current().Player.IsAuthenticated; }

}  // namespace Veskaran::VantleCommon
