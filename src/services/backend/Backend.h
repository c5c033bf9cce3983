#pragma once

#include <functional>
#include <future>

#include "assets/MetaGameAssets.h"
#include "services/backend/Database.h"
#include "services/backend/Secrets.h"
#include "services/playfab/AccountModels.h"
#include "services/reports/Mail.h"

namespace Veskaran::VantleCommon {

struct BackendSettings {
    std::filesystem::path Folder;  // holds "backend.db" and "operator.json"
    bool IsShared = false;         // strangers can reach it
    std::function<UtcTime()> Clock = &UtcTime::Now;
    std::function<uint64_t()> Random = &SecureRandom;  // for ids and draws; secrets never come from it
    // Sends one mail, on a thread of its own; gives the error or nothing.
    std::function<std::string(const BugSenderEmailAccount&, const Mail&, std::stop_token)> SendMail =
        &SendBySmtp;
};

// What whoever runs a back-end says in "operator.json". It is read at the start.
struct OperatorSettings {
    std::map<std::string, std::string> TitleData;                            // every player can read it
    std::map<std::string, std::map<std::string, std::string>> ReadOnlyData;  // by account id
    std::vector<std::string> BannedAccounts;
    std::optional<QuorvelEngine::BrawlRulesData> BrawlRules;  // in place of the weekly ones
    std::vector<QuorvelEngine::BrawlRulesData> WeeklyBrawls;  // without any, those of content/brawls.json
    std::optional<PlayFab::GameServerResult> GameServer;
    std::optional<BugSenderEmailAccount> RecoveryMail;  // without it, no password can be reset
    std::string ContentAddress;  // of the web folder from which phones fetch "assetbundles/..."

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
    ~Backend() { _stopMails.request_stop(); }

    BackendAnswer Handle(const std::string& operation, const std::string& ticket, const std::string& json);
    static std::vector<std::string> Operations();
    static bool NeedsTicket(const std::string& operation);

    // The account that was given the token; once only.
    std::optional<uint64_t> RedeemRoomToken(const std::string& token);

private:
    void Post(Mail mail);

    BackendSettings _settings;
    OperatorSettings _operator;
    Database _database;
    AttemptLimit _passwordAttempts{10, 600};
    std::stop_source _stopMails;
    std::vector<std::future<void>> _mailsUnderWay;  // last, so that they end first
};

}  // namespace Veskaran::VantleCommon
