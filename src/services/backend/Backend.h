#pragma once

#include <functional>
#include <future>

#include "assets/MetaGameAssets.h"
#include "services/backend/Database.h"
#include "services/backend/DatabaseCopies.h"
#include "services/backend/PasswordWork.h"
#include "services/backend/RoomTokens.h"
#include "services/backend/Secrets.h"
#include "services/playfab/AccountModels.h"
#include "services/reports/Mail.h"

namespace Veskaran::VantleCommon {

struct BackendCall;

struct BackendSettings {
    std::filesystem::path Folder;  // holds "backend.db", its copies and "operator.json"
    bool IsShared = false;         // strangers can reach it
    std::function<UtcTime()> Clock = &UtcTime::Now;
    std::function<uint64_t()> Random = &SecureRandom;  // for ids and draws; secrets never come from it
    // Sends one mail, on a thread of its own; gives the error or nothing.
    std::function<std::string(const BugSenderEmailAccount&, const Mail&, std::stop_token)> SendMail =
        &SendBySmtp;
};

// The settings of a back-end's operator, from "operator.json". They are read at the start.
struct OperatorSettings {
    std::map<std::string, std::string> TitleData;                            // every player can read it
    std::map<std::string, std::map<std::string, std::string>> ReadOnlyData;  // by account id
    std::vector<std::string> BannedAccounts;
    std::optional<QuorvelEngine::BrawlRulesData> BrawlRules;  // in place of the weekly ones
    std::vector<QuorvelEngine::BrawlRulesData> WeeklyBrawls;  // without any, those of content/brawls.json
    std::optional<PlayFab::GameServerResult> GameServer;
    std::optional<BugSenderEmailAccount> RecoveryMail;  // without it, no password can be reset
    std::string ContentAddress;  // of the web folder from which phones fetch "assetbundles/..."
    int NewAccountsPerDay = 40;  // from one address, which a whole school may share

    SAVED_RECORD(OperatorSettings)
};

// Counts attempts by who makes them, and forgets them all now and then.
class AttemptLimit {
public:
    AttemptLimit(int attempts, int seconds) : _attempts(attempts), _seconds(seconds) {}
    bool Allows(const std::string& who, UtcTime now);
    // An attempt that was allowed and came to nothing.
    void GiveBack(const std::string& who);

private:
    int _attempts, _seconds;
    UtcTime _end;
    std::map<std::string, int> _counts;
};

struct BackendLimits {
    AttemptLimit NewAccounts;                // by address
    AttemptLimit PasswordAttempts{10, 600};  // by e-mail, and address or known device
    AttemptLimit FailedSignIns{60, 600};     // by address, with devices that aren't known
    AttemptLimit NewEmails{20, 24 * 3600};   // by account
    AttemptLimit RecoveryMails{10, 3600};    // by address, also of those for whom there is no account
    AttemptLimit MailsToOne{3, 3600};        // by e-mail
};

// Keeps accounts and what they own. Each call is one transaction, and its ticket alone says whose data it
// touches. What there is to own is read from the game database. Any thread may call it.
class Backend {
public:
    static constexpr size_t MaxRequestSize = 64 << 10;

    // Throws std::runtime_error when its files can't be used.
    explicit Backend(BackendSettings settings);
    ~Backend();

    // The sender is the address that a request came from, if it came from anywhere.
    BackendAnswer Handle(const std::string& operation, const std::string& ticket, const std::string& json,
                         const std::string& sender = "");
    static std::vector<std::string> Operations();
    static bool NeedsTicket(const std::string& operation);

    // Whether the account was given the token; once only. Never waits for a call.
    bool RedeemRoomToken(uint64_t account, const std::string& token);

    // A report of what had to be restored at the start, or nothing.
    const std::string& Restored() const { return _restored; }
    // Makes the day's copy of the database, and clears some of the accounts that were made and never used
    // again. To be called every few minutes. It throws for as long as the copy fails.
    void Tend();

private:
    using Sending = std::shared_future<std::string>;  // gives the error or nothing

    // Without a ticket, it signs in.
    BackendAnswer Run(const std::function<std::string(BackendCall&)>& task, const std::string* ticket,
                      const std::string& sender, PasswordWork& passwords, Sending& mail);
    void TellOperator(const std::string& trouble);
    void OpenDatabase();
    void PutBackDatabase();
    void MakeDailyCopy();
    void ForgetProvenEmails();
    bool IsClockTried();
    void ClearUnusedAccounts();
    Sending Post(const Mail& mail);

    BackendSettings _settings;
    OperatorSettings _operator;
    DatabaseCopies _copies;
    std::string _restored;
    RoomTokens _roomTokens;
    PasswordQueue _passwordQueue;
    UtcTime _lastTended, _clockSet;
    AttemptLimit _copyAttempts{1, 3600};  // each reads all of the database
    std::string _copyTrouble;
    std::mutex _lock;  // of all that follows
    AttemptLimit _troublesTold{1, 24 * 3600};
    std::optional<Database> _database;
    uint64_t _disk = 0;  // on which it lies
    BackendLimits _limits;
    std::stop_source _stopMails;
    std::vector<Sending> _mailsUnderWay;  // last, so that they end first
};

}  // namespace Veskaran::VantleCommon
