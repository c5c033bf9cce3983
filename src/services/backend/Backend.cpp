#include "services/backend/Backend.h"

#include "common/logging/Log.h"
#include "common/text/Format.h"
#include "common/text/LetterCase.h"
#include "common/util/ListExtensions.h"
#include "data/bundles/ResourceBundles.h"
#include "services/backend/BackendCall.h"
#include "vantle/core/DataFolder.h"
#include "vantle/core/Workers.h"

namespace Veskaran::VantleCommon {

namespace {

// Times are seconds since 1970. Secrets, passwords and tickets are stored as their hashes. A device that has
// been signed out has the account 0.
constexpr const char* SchemaSteps[] = {R"(
CREATE TABLE IF NOT EXISTS accounts (id INTEGER PRIMARY KEY, created INTEGER NOT NULL,
    name TEXT, username TEXT, email TEXT UNIQUE, password TEXT);
CREATE TABLE IF NOT EXISTS devices (secret TEXT PRIMARY KEY, account INTEGER NOT NULL) WITHOUT ROWID;
CREATE INDEX IF NOT EXISTS devices_of ON devices (account);
CREATE TABLE IF NOT EXISTS tickets (secret TEXT PRIMARY KEY, kind INTEGER, account INTEGER,
    expiry INTEGER) WITHOUT ROWID;
CREATE INDEX IF NOT EXISTS tickets_of ON tickets (account, kind, expiry);
CREATE TABLE IF NOT EXISTS user_data (account INTEGER, key TEXT, value TEXT, permission TEXT,
    updated INTEGER, PRIMARY KEY (account, key)) WITHOUT ROWID;
CREATE TABLE IF NOT EXISTS statistics (account INTEGER, name TEXT, value INTEGER,
    PRIMARY KEY (account, name)) WITHOUT ROWID;
CREATE TABLE IF NOT EXISTS queue_times (account INTEGER PRIMARY KEY, version INTEGER, seconds INTEGER,
    time INTEGER);
CREATE INDEX IF NOT EXISTS queue_times_since ON queue_times (time);
CREATE TABLE IF NOT EXISTS balances (account INTEGER, currency TEXT, amount INTEGER CHECK (amount >= 0),
    PRIMARY KEY (account, currency)) WITHOUT ROWID;
CREATE TABLE IF NOT EXISTS items (id INTEGER PRIMARY KEY, account INTEGER, item TEXT,
    uses INTEGER CHECK (uses > 0));
CREATE INDEX IF NOT EXISTS items_of ON items (account, item);
CREATE TABLE IF NOT EXISTS drops (account INTEGER, item TEXT, refill INTEGER, remaining INTEGER,
    PRIMARY KEY (account, item)) WITHOUT ROWID;
CREATE TABLE IF NOT EXISTS unlocks (account INTEGER, item TEXT, PRIMARY KEY (account, item)) WITHOUT ROWID;
CREATE TABLE IF NOT EXISTS offers (account INTEGER, entry TEXT, expiry INTEGER,
    PRIMARY KEY (account, entry)) WITHOUT ROWID;
)",
                                       R"(
-- When the account last signed in. Older accounts count as having come back, since nobody knows.
ALTER TABLE accounts ADD COLUMN seen INTEGER NOT NULL DEFAULT 0;
UPDATE accounts SET seen = created + 86400;
CREATE INDEX accounts_without_return ON accounts (created) WHERE seen < created + 86400;
)",
                                       R"(
-- The latest claims that were granted, one to a line.
ALTER TABLE drops ADD COLUMN claim TEXT NOT NULL DEFAULT '';
)",
                                       R"(
ALTER TABLE devices ADD COLUMN seen INTEGER NOT NULL DEFAULT 0;
)",
                                       R"(
-- When the account first got an e-mail address, or a mailed password was last taken.
ALTER TABLE accounts ADD COLUMN secured INTEGER NOT NULL DEFAULT 0;
)",
                                       R"(
-- The address at which a mailed password was taken. It is kept for a month.
ALTER TABLE accounts ADD COLUMN proven_email TEXT;
CREATE INDEX proven_emails ON accounts (proven_email) WHERE proven_email IS NOT NULL;
)"};

const BackendOperations& AllOperations() {
    static const BackendOperations operations = [] {
        BackendOperations all = AccountOperations();
        all.merge(EconomyOperations());
        return all;
    }();
    return operations;
}

// An account's id as it is compared, in whatever letters the operator has written it.
std::string PlainId(const std::string& account) {
    const std::optional<uint64_t> id = ParseBackendId(account);
    return id ? BackendCall::IdText(int64_t(*id)) : account;
}

// Refuses a folder that can't be used, with a message that names it and its owner. The system's own message
// doesn't.
BackendSettings Usable(BackendSettings settings) {
    const std::string hindrance = Vantle::DescribeHindrance(settings.Folder / "backend.db");
    return hindrance.empty() ? std::move(settings) : throw std::runtime_error(hindrance);
}

OperatorSettings ReadOperatorSettings(const std::filesystem::path& file) {
    OperatorSettings settings;
    Common::ObjectRegion none;
    std::string error = "can't be read";
    const std::optional<std::string> text = Vantle::ReadFile(file);
    const bool isAbsent = !text && !std::filesystem::exists(std::filesystem::symlink_status(file));
    if (!isAbsent && (!text || !Common::FromJson(*text, settings, none, error)))
        throw std::runtime_error(file.string() + ": " + error);
    if (settings.WeeklyBrawls.empty() &&
        !Common::FromJson(QuorvelEngine::GameDatabaseBundle.ReadFile("brawls.json").value_or("[]"),
                          settings.WeeklyBrawls, none, error))
        throw std::runtime_error("brawls.json: " + error);
    std::ranges::transform(settings.BannedAccounts, settings.BannedAccounts.begin(), &PlainId);
    for (const auto& [account, data] : std::exchange(settings.ReadOnlyData, {}))
        settings.ReadOnlyData[PlainId(account)] = data;
    settings.TitleData.emplace("AnalyticsSettings", R"({"SampleRates":{}})");
    settings.TitleData.emplace("BugSenderSettings", "{}");
    if (Common::ToLower(settings.TitleData["BugSenderSettings"]).find("password") != std::string::npos)
        throw std::runtime_error(file.string() +
                                 ": every player could read the password in BugSenderSettings");
    return settings;
}

}  // namespace

SAVED_MEMBERS(OperatorSettings, TitleData, ReadOnlyData, BannedAccounts, BrawlRules, WeeklyBrawls, GameServer,
              RecoveryMail, ContentAddress, NewAccountsPerDay)

bool AttemptLimit::Allows(const std::string& who, UtcTime now) {
    if (now >= _end || now + _seconds < _end) {  // or the clock has been set back
        _counts.clear();
        _end = now + _seconds;
    }
    return ++_counts[who] <= _attempts;
}

void AttemptLimit::GiveBack(const std::string& who) {
    if (const auto count = _counts.find(who); count != _counts.end() && count->second > 0) --count->second;
}

Backend::Backend(BackendSettings settings)
    : _settings(Usable(std::move(settings))),
      _operator(ReadOperatorSettings(_settings.Folder / "operator.json")),
      _copies(_settings.Folder / "backend.db"),
      _restored(_copies.Restore(!_settings.IsShared)),
      _limits{{_operator.NewAccountsPerDay, 24 * 3600}} {
    OpenDatabase();
    _database->Upgrade(SchemaSteps);
}

void Backend::OpenDatabase() {
    _database.emplace(_settings.Folder / "backend.db");
    _disk = Vantle::DiskOf(_settings.Folder);
    // The device's notes of what was earned survive a power cut, so the game's own back-end has to as well.
    if (!_settings.IsShared) _database->Run("PRAGMA synchronous = FULL");
}

// A game may run for a few minutes a day only, and miss the daily copy. So it makes one each time it ends.
Backend::~Backend() {
    _stopMails.request_stop();
    _mailsUnderWay.clear();
    if (_settings.IsShared) return;
    try {
        PutBackDatabase();
        _copies.Make();
    } catch (const std::exception& error) {
        Log::Error("{0}", error.what());
    }
}

std::vector<std::string> Backend::Operations() {
    std::vector<std::string> names;
    for (const auto& [name, operation] : AllOperations()) names.push_back(name);
    return names;
}

bool Backend::NeedsTicket(const std::string& operation) {
    return !AllOperations().contains(operation) || AllOperations().at(operation).NeedsTicket;
}

BackendAnswer Backend::Handle(const std::string& operation, const std::string& ticket,
                              const std::string& json, const std::string& sender) {
    try {
        Require(AllOperations().contains(operation), PlayFabErrorCode::ServiceUnavailable,
                "no such operation");
        Require(json.size() <= MaxRequestSize, PlayFabErrorCode::LimitExceeded, "the request is too long");
        const BackendOperation::Task task = AllOperations().at(operation).Read(json);
        for (PasswordWork passwords;;) {
            try {
                Sending mail;
                const BackendAnswer answer =
                    Run(task, NeedsTicket(operation) ? &ticket : nullptr, sender, passwords, mail);
                // If sending fails soon, the player is told that no mail comes. Some mail servers take
                // minutes, for which he doesn't wait.
                constexpr std::chrono::seconds Patience(10);
                const bool hasEnded = mail.valid() && mail.wait_for(Patience) != std::future_status::timeout;
                Require(!hasEnded || mail.get().empty(), PlayFabErrorCode::ServiceUnavailable,
                        "the mail can't be sent");
                return answer;
            } catch (const PasswordWork::IsDue&) {
                Require(_passwordQueue.Do(passwords, sender), PlayFabErrorCode::TooManyAttempts,
                        "too many sign in at once");
            }
        }
    } catch (const PlayFabError& refusal) {
        return BackendAnswer::Failure(refusal);
    } catch (const std::exception& failure) {
        TellOperator(failure.what());
        // Strangers needn't read the names of the operator's folders.
        return BackendAnswer::Failure({PlayFabErrorCode::UnknownError,
                                       _settings.IsShared ? "the server has to be tended" : failure.what()});
    }
}

// Logs a trouble that only the operator can end, such as a full disk. A player sees only that it doesn't
// work.
void Backend::TellOperator(const std::string& trouble) {
    const std::lock_guard lock(_lock);
    if (_troublesTold.Allows(trouble, _settings.Clock()))
        Log::Error("The accounts can't be served: {0}", trouble);
}

BackendAnswer Backend::Run(const std::function<std::string(BackendCall&)>& task, const std::string* ticket,
                           const std::string& sender, PasswordWork& passwords, Sending& mail) {
    const std::lock_guard lock(_lock);
    PutBackDatabase();
    Database::Transaction transaction(*_database);
    BackendCall call{*_database, _settings,   _operator, _limits,
                     passwords,  _roomTokens, sender,    _settings.Clock()};
    if (ticket) {
        call.Player = call.HolderOf(BackendCall::Session, *ticket);
        Require(call.Player != 0, PlayFabErrorCode::NotAuthenticated, "not signed in");
        call.RequireNotBanned();
    }
    try {
        BackendAnswer answer{true, task(call)};
        transaction.Commit();
        if (call.Outbox) mail = Post(*call.Outbox);
        return answer;
    } catch (const PasswordWork::IsDue&) {
        // The call runs again once the password has been worked out, and is counted then. If too many sign in
        // at once, it doesn't run again and doesn't count.
        for (const auto& [limit, who] : call.Counted) limit->GiveBack(who);
        throw;
    }
}

// Puts the database back if somebody has deleted its file while it was in use. Until it is closed, the
// content is still there.
void Backend::PutBackDatabase() {
    if (_database && !_database->HasMoved()) return;
    const std::filesystem::path file = _settings.Folder / "backend.db";
    if (_database) {
        if (std::filesystem::exists(file))
            throw std::runtime_error(file.string() +
                                     " was replaced while it was in use; start the server again");
        // If the disk is away, a new file would land in its empty mount point, and be hidden once the disk is
        // back.
        if (Vantle::DiskOf(_settings.Folder) != _disk)
            throw std::runtime_error("the disk of " + file.string() + " is away");
        _database->CopyTo(file);
        _database.reset();
        for (const char* rest : {"-wal", "-shm"}) std::filesystem::remove(file.string() + rest);
        Log::Warn("{0} was removed while it was in use, and has been put back", file.string());
    }
    OpenDatabase();
}

// A slow mail server mustn't hold up other players' calls.
Backend::Sending Backend::Post(const Mail& mail) {
    std::erase_if(_mailsUnderWay, [](const Sending& sending) {
        return sending.wait_for(std::chrono::seconds(0)) == std::future_status::ready;
    });
    const auto send = [this, mail] {
        const std::string error = _settings.SendMail(*_operator.RecoveryMail, mail, _stopMails.get_token());
        if (error.empty()) return error;
        Log::Error("A recovery mail can't be sent: {0}", error);
        const std::lock_guard lock(_lock);
        _limits.MailsToOne.GiveBack(mail.To);
        return error;
    };
    return _mailsUnderWay.emplace_back(Vantle::StartWork(send));
}

bool Backend::RedeemRoomToken(uint64_t account, const std::string& token) {
    return _roomTokens.Redeem(int64_t(account), token, _settings.Clock());
}

void Backend::Tend() {
    {
        const std::lock_guard lock(_lock);
        PutBackDatabase();
    }
    MakeDailyCopy();
    if (_settings.IsShared && IsClockTried()) ClearUnusedAccounts();
    if (!_copyTrouble.empty()) throw std::runtime_error(_copyTrouble);
    ForgetProvenEmails();
}

void Backend::MakeDailyCopy() {
    if (!_copies.IsDue()) return _copyTrouble.clear();
    if (!_copyAttempts.Allows("", _settings.Clock())) return;
    try {
        _copies.Make();
        _copyTrouble.clear();
    } catch (const DatabaseDamage& damage) {
        _copyTrouble = Common::Format("{0} is damaged ({1}). At the next start its newest copy replaces it",
                                      (_settings.Folder / "backend.db").string(), damage.what());
    } catch (const std::exception& error) {
        _copyTrouble = error.what();
    }
}

void Backend::ForgetProvenEmails() {
    constexpr int64_t Lifetime = 37 * 24 * 3600;  // a month, after the week in which they may be replaced
    const std::lock_guard lock(_lock);
    _database->Run("UPDATE accounts SET proven_email = NULL WHERE proven_email IS NOT NULL AND secured < ?",
                   _settings.Clock().Seconds - Lifetime);
}

// Whether the clock has been running for long enough to be trusted. If it was just set wrong, all accounts
// could seem unused for years.
bool Backend::IsClockTried() {
    constexpr int64_t LongestPause = 600, Trial = 12 * 3600;
    const UtcTime now = _settings.Clock();
    if (now < _lastTended || _lastTended + LongestPause < now) _clockSet = now;
    _lastTended = now;
    return _clockSet + Trial <= now;
}

// Deletes accounts that were used on a single day and have neither an e-mail nor a victory; few at a time, so
// that no player waits. An account older than OldestTime was made before the clock had been set, and stays.
void Backend::ClearUnusedAccounts() {
    constexpr int64_t Patience = 90 * 24 * 3600;
    const std::lock_guard lock(_lock);
    Database::Transaction transaction(*_database);
    std::vector<int64_t> unused;
    for (auto rows = _database->Query("SELECT id FROM accounts WHERE seen < created + 86400 AND created > ? "
                                      "AND created < ? AND email IS NULL AND NOT EXISTS "
                                      "(SELECT 1 FROM statistics WHERE account = accounts.id AND value > 0 "
                                      "AND name NOT GLOB 'Claim.*') LIMIT 50",
                                      OldestTime.Seconds, _settings.Clock().Seconds - Patience);
         rows.Next();)
        unused.push_back(rows.Number(0));
    for (const int64_t account : unused)
        for (const char* clear :
             {"DELETE FROM devices WHERE account = ?", "DELETE FROM tickets WHERE account = ?",
              "DELETE FROM user_data WHERE account = ?", "DELETE FROM statistics WHERE account = ?",
              "DELETE FROM queue_times WHERE account = ?", "DELETE FROM balances WHERE account = ?",
              "DELETE FROM items WHERE account = ?", "DELETE FROM drops WHERE account = ?",
              "DELETE FROM unlocks WHERE account = ?", "DELETE FROM offers WHERE account = ?",
              "DELETE FROM accounts WHERE id = ?"})
            _database->Run(clear, account);
    transaction.Commit();
}

std::string BackendCall::IdText(int64_t id) { return Common::Format("{0:X}", uint64_t(id)); }

void BackendCall::ClearDeadTickets(TicketKind kind) {
    Data.Run("DELETE FROM tickets WHERE account = ? AND kind = ? AND expiry NOT BETWEEN ? AND ?", Player,
             kind, Now.Seconds + 1, Now.Seconds + 2 * LifetimeOf(kind));
}

// An account keeps the latest 16 of each kind.
std::string BackendCall::IssueTicket(TicketKind kind) {
    ClearDeadTickets(kind);
    Data.Run(
        "DELETE FROM tickets WHERE secret IN (SELECT secret FROM tickets WHERE account = ? AND kind = ? "
        "ORDER BY expiry DESC LIMIT -1 OFFSET 15)",
        Player, kind);
    const std::string ticket = NewSecret();
    Data.Run("INSERT INTO tickets VALUES (?, ?, ?, ?)", HashOfSecret(ticket), kind, Player,
             Now.Seconds + LifetimeOf(kind));
    return ticket;
}

int64_t BackendCall::HolderOf(TicketKind kind, const std::string& ticket) {
    return Data.Number("SELECT account FROM tickets WHERE secret = ? AND kind = ? AND expiry BETWEEN ? AND ?",
                       HashOfSecret(ticket), kind, Now.Seconds + 1, Now.Seconds + 2 * LifetimeOf(kind));
}

// Remembers that the claim was granted. An account keeps the latest 50; those dated in the future are from a
// wrong clock, and go first.
void BackendCall::KeepClaim(const std::string& claim) {
    constexpr size_t MaxClaimLength = 64;
    if (claim.empty()) return;
    Require(claim.size() <= MaxClaimLength, PlayFabErrorCode::InvalidRequest, "the claim's name is too long");
    Data.Run("REPLACE INTO statistics VALUES (?, ?, ?)", Player,
             PlayFab::UpdatePlayerStatisticsRequest::ClaimKey + claim, Now.Seconds);
    Data.Run(
        "DELETE FROM statistics WHERE account = ?1 AND name IN (SELECT name FROM statistics WHERE account = "
        "?1 AND name GLOB 'Claim.*' ORDER BY value > ?2, value DESC LIMIT -1 OFFSET 50)",
        Player, Now.Seconds);
}

void BackendCall::RequireNotBanned() const {
    Require(!Common::Contains(Operator.BannedAccounts, IdText(Player)), PlayFabErrorCode::AccountBanned,
            "the account is banned");
}

}  // namespace Veskaran::VantleCommon
