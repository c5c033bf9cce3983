#pragma once

#include <functional>

#include "assets/MetaGameAssets.h"
#include "services/backend/Database.h"
#include "services/backend/Secrets.h"
#include "services/playfab/AccountModels.h"

namespace Veskaran::VantleCommon {

struct BackendSettings {
    std::filesystem::path Folder;  // holds "backend.db" and "operator.json"
    bool IsShared = false;         // strangers can reach it
    std::function<UtcTime()> Clock = &UtcTime::Now;
    std::function<uint64_t()> Random = &SecureRandom;  // for ids and draws; secrets never come from it
};

// What whoever runs a back-end says in "operator.json". It is read at the start.
struct OperatorSettings {
    std::map<std::string, std::string> TitleData;                            // every player can read it
    std::map<std::string, std::map<std::string, std::string>> ReadOnlyData;  // by account id
    std::vector<std::string> BannedAccounts;
    QuorvelEngine::BrawlRulesData BrawlRules{-1, "", "", {}};
    std::optional<PlayFab::GameServerResult> GameServer;

    SAVED_RECORD(OperatorSettings)
};

// Counts attempts by who makes them, and forgets them all now and then.
class AttemptLimit {
public:
    AttemptLimit(int attempts, int seconds) : _attempts(attempts), _seconds(seconds) {}
    bool Allows(const std::string& who, UtcTime now);

private:
    int _attempts, _seconds;
    UtcTime _end;
    std::map<std::string, int> _counts;
};

// Keeps accounts and what they own. Each call is one transaction, and its ticket alone says whose data it
// touches. What there is to own is read from the game database. One thread at a time.
class Backend {
public:
    static constexpr size_t MaxRequestSize = 64 << 10;

    // Throws std::runtime_error when its files can't be used.
    explicit Backend(BackendSettings settings);

    BackendAnswer Handle(const std::string& operation, const std::string& ticket, const std::string& json);
    static std::vector<std::string> Operations();
    static bool NeedsTicket(const std::string& operation);

    // The account that was given the token; once only.
    std::optional<uint64_t> RedeemRoomToken(const std::string& token);

private:
    BackendSettings _settings;
    OperatorSettings _operator;
    Database _database;
    AttemptLimit _passwordAttempts{10, 600};
};

}  // namespace Veskaran::VantleCommon
