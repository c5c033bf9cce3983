#include "services/reports/BugSender.h"

#include <sstream>

#include "common/core/LocalTime.h"
#include "common/core/Platform.h"
#include "common/core/Time.h"
#include "common/logging/Log.h"
#include "common/logging/LogService.h"
#include "common/text/LetterCase.h"
#include "common/text/Text.h"
#include "common/util/Guid.h"
#include "services/account/Account.h"
#include "services/reports/ReportHost.h"
#include "services/web/WebRequest.h"
#include "shell/app/App.h"
#include "vantle/core/DataFolder.h"
#include "vantle/core/Workers.h"

namespace Veskaran::VantleCommon {

using Common::Format;
using Common::LogService;
using Common::Platform;

namespace {

constexpr int MaxMobileLogSize = 10'000'000;

constexpr const char* DescriptionHeader =
    "----------------------------- BUG DESCRIPTION -----------------------------\n";
constexpr const char* ReproStepsHeader =
    "------------------------------- REPRO STEPS -------------------------------\n";
constexpr const char* SystemStatsHeader =
    "------------------------------ SYSTEM STATS -------------------------------\n";
constexpr const char* NetworkInfoHeader =
    "------------------------------ NETWORK INFO -------------------------------\n";
constexpr const char* ReportReasonHeader =
    "----------------------------- REPORT REASON -----------------------------\n";
constexpr const char* CrashReportHeader =
    "----------------------------- CRASH REPORT ({0}/{1} {2}) -----------------------------\n";

std::string SystemSection(const std::string& address) {
    return SystemStatsHeader + Format("User Name: {0}\n", BugSender::CurrentUserName()) +
           (address.empty() ? "" : Format("Email Address: {0}\n", address)) +
           App::Instance()->CreateSystemStatsString();
}

std::string MatchSection() {
    const std::optional<ReportHost::HubState> hub = ReportHost::Get().Hub();
    if (!hub) return "";
    const bool isOnline = !hub->IsSinglePlayer && !hub->NetworkInfo.empty();
    return "\n\n" + hub->GameStats + "\n\n" + (isOnline ? NetworkInfoHeader + hub->NetworkInfo + "\n" : "");
}

std::string CreateBugBodyText(const std::string& address, const std::string& description,
                              const std::string& reproSteps) {
    return DescriptionHeader + description + "\n\n\n" + ReproStepsHeader + reproSteps + "\n\n\n" +
           SystemSection(address) + MatchSection();
}

// The log's text, which isn't packed yet.
std::optional<Mail::File> ReadLog(bool isPrevious) {
    if (!LogService::HasInstance()) return std::nullopt;
    LogService& log = *LogService::Instance();
    LogService::Flush();
    std::ostringstream content;
    const auto limit = Platform::IsMobilePlatform() ? std::optional(MaxMobileLogSize) : std::nullopt;
    try {
        if (!log.CopyToStream(content, isPrevious, limit)) return std::nullopt;
    } catch (const std::filesystem::filesystem_error& error) {
        content << error.what();
    }
    const std::string name = (isPrevious ? log.GetLastLogFilePath() : log.OutputFilePath()).filename();
    return Mail::File{name.empty() ? "log.txt" : name, "", std::move(content).str()};
}

// Strangers' mail servers tend to refuse archives, so for them it passes as a text.
void PackAttachment(Mail& mail, const std::string& ownDomain) {
    if (!mail.Attachment) return;
    const std::string ending = "@" + Common::ToLower(Common::TrimStart(ownDomain, "@"));
    const auto isOwn = [&](const std::string& address) { return Common::ToLower(address).ends_with(ending); };
    const bool staysInHouse = !ownDomain.empty() && isOwn(mail.To) && isOwn(mail.ReplyTo);
    Mail::File& file = *mail.Attachment;
    file = {std::filesystem::path(file.Name).replace_extension(staysInHouse ? ".zip" : ".zip.txt"),
            staysInHouse ? "application/zip" : "text/plain", Zip(file.Name, file.Content)};
}

BugSender::Outcome DeliverMail(Mail mail, const BugSenderEmailAccount& account, const std::string& ownDomain,
                               const std::filesystem::path& file, std::stop_token stop) {
    try {
        PackAttachment(mail, ownDomain);
        if (stop.stop_requested()) return {"Cancelled"};
        if (!account.Server.empty()) return {SendBySmtp(account, mail, stop)};
        Vantle::ReplaceFile(file, mail.ToText());
        return {.File = file};
    } catch (const std::exception& error) {
        return {error.what()};
    }
}

// The program's own clock knows what the scale should be by now.
void RestoreTimeScale() { Time::SetPaused(Time::Paused()); }

}  // namespace

SAVED_MEMBERS(BugSenderSettings, DefaultAccount, AutomatedAccount, BugEmailAddress, ReportEmailAddress,
              AutomatedEmailAddress, CrashEmailAddress, MailDomain, NoReplyAddress)

bool BugSender::IsSupported() {
    return App::HasInstance() && App::Instance()->IsGDPRCompliant() && !Platform::IsXboxOne();
}

std::string BugSender::CurrentUserName() {
    const auto name = App::HasInstance() ? App::Instance()->UserManager().CurrentUserName() : std::nullopt;
    return name.value_or("CurrentUser==null");
}

std::string BugSender::GameMode() {
    const std::optional<ReportHost::HubState> hub = ReportHost::Get().Hub();
    return !hub ? "" : hub->IsSinglePlayer ? "[SP]" : "[MP]";
}

BugSenderSettings BugSender::LoadSettings() {
    for (const std::filesystem::path& folder : {Vantle::DataFolder(), Vantle::ProgramFolder()}) {
        const std::optional<std::string> text = Vantle::ReadFile(folder / "bug_sender.json");
        if (!text) continue;
        const auto local = ParseJson<BugSenderSettings>(*text);
        Log::CheckWarn(LogTag::None, local.has_value(), "bug_sender.json can't be read");
        return local.value_or(BugSenderSettings());
    }
    auto settings = Account::Current().GetTitleData<BugSenderSettings>("BugSenderSettings");
    for (BugSenderEmailAccount* account : {&settings.DefaultAccount, &settings.AutomatedAccount})
        account->Username = account->Password = account->CertificateFile = "";
    return settings;
}

// The five kinds of report.

void BugSender::SubmitBug(const std::string& replyAddress, const std::string& category,
                          const std::string& subject, const std::string& reproSteps,
                          const std::string& description, Completion onComplete, bool attachLog) {
    SendEmail({&BugSenderSettings::DefaultAccount, LoadSettings().BugEmailAddress, replyAddress,
               Format("[BUGSENDER]{0}{1}[{2}][{3}] {4}", category.empty() ? "" : "[" + category + "]",
                      GameMode(), App::LoadedLevelName(), Platform::PlatformType(), subject),
               CreateBugBodyText(replyAddress, description, reproSteps),
               attachLog ? Attached::CurrentLog : Attached::Nothing},
              std::move(onComplete));
}

void BugSender::SubmitUserReport(const std::string& replyAddress, const std::string& username,
                                 const std::string& reportReason, Completion onComplete, bool attachLog) {
    SendEmail({&BugSenderSettings::DefaultAccount, LoadSettings().ReportEmailAddress, replyAddress,
               Format("[REPORTUSER] {0}", username),
               ReportReasonHeader + reportReason + "\n\n\n" + SystemSection(replyAddress) + MatchSection(),
               attachLog ? Attached::CurrentLog : Attached::Nothing},
              std::move(onComplete));
}

void BugSender::SubmitAutomatedBug(const std::string& category, const std::string& subject,
                                   const std::string& description, Completion onComplete) {
    SendEmail({&BugSenderSettings::AutomatedAccount, LoadSettings().AutomatedEmailAddress, "",
               Format("[AUTOMATED_BUGSENDER][{0}][{1}][{2}] {3}", ShortCategory(category), GameMode(),
                      App::LoadedLevelName(), subject),
               CreateBugBodyText("", description, "N/A")},
              std::move(onComplete));
}

void BugSender::SubmitCrashReports(const std::string& replyAddress, const std::vector<CrashLog>& logs) {
    std::string body = SystemSection(replyAddress);
    for (size_t index = 0; index < logs.size(); ++index)
        body += "\n\n" + Format(CrashReportHeader, index + 1, logs.size(), logs[index].Time) +
                logs[index].Text + "\n";
    SendEmail({&BugSenderSettings::AutomatedAccount, LoadSettings().CrashEmailAddress, replyAddress,
               Format("[CRASHREPORT][{0}]", Platform::PlatformType()), body, Attached::PreviousLog},
              nullptr);
}

void BugSender::SubmitDeveloperLog(const std::string& toEmailAddress, bool previous) {
    SendEmail({&BugSenderSettings::DefaultAccount, toEmailAddress, LoadSettings().NoReplyAddress,
               Format("[DEVLOG] [{0}] {1}", previous ? "PREVIOUS" : "CURRENT", Common::LocalTimeNow()), "",
               previous ? Attached::PreviousLog : Attached::CurrentLog},
              nullptr);
}

// Sending.

BugSender& BugSender::Sender() {
    App& app = *App::Instance();
    BugSender* sender = app.Service<BugSender>();
    return sender ? *sender : app.SceneObject().AddComponent<BugSender>();
}

void BugSender::SendEmail(const Report& report, Completion onComplete) {
    const auto refuse = [&](const char* error) {
        if (onComplete) onComplete({error});
    };
    if (!IsSupported()) return refuse("Not signed in");
    const BugSenderSettings settings = LoadSettings();
    const BugSenderEmailAccount account = settings.*report.Account;
    if (!account.Server.empty() && report.To.empty()) return refuse("No recipient is set");

    const bool hasReplyAddress = report.ReplyTo.find('@') != std::string::npos;
    Mail mail{account.FromAddress, report.To,   hasReplyAddress ? report.ReplyTo : "",
              report.Subject,      report.Body, std::nullopt};
    if (report.Log != Attached::Nothing) mail.Attachment = ReadLog(report.Log == Attached::PreviousLog);
    if (report.Log == Attached::PreviousLog && !mail.Attachment) return refuse("There is no earlier log");

    const std::filesystem::path file =
        Vantle::DataFolder() / "reports" /
        Format("{0:yyyy-MM-dd-HHmmss}-{1}.eml", Common::LocalTimeNow(), Common::NewGuid().substr(0, 4));
    std::packaged_task<Outcome(std::stop_token)> task(
        std::bind_front(&DeliverMail, std::move(mail), account, settings.MailDomain, file));
    Send& send = Sender()._sends.emplace_back(Send{std::move(onComplete), task.get_future(), {}});
    send.Worker = Vantle::StartTask(std::move(task));
    if (!Time::Paused()) Vantle::Clock::SetTimeScale(1);
}

void BugSender::OnUpdate() {
    _cancelled.remove_if([](const Send& send) {
        return send.Result.wait_for(std::chrono::seconds(0)) == std::future_status::ready;
    });
    if (_sends.empty()) return;
    for (Send& send : _sends)
        if (Vantle::IsDue(send.Result)) Finish(send);
    _sends.remove_if([](const Send& send) { return !send.Result.valid(); });
    if (!_sends.empty()) return;
    RestoreTimeScale();
    if (const auto tell = std::exchange(_tellOutcome, nullptr)) tell();
}

void BugSender::Finish(Send& send) {
    const Outcome outcome = send.Result.get();
    if (!outcome.Error.empty()) Log::Warn("Bug report sending failed. Error: {0}", outcome.Error);
    // An automatic report, which nobody waits for, must not leave a form waiting.
    if (send.OnComplete) _tellOutcome = std::bind_front(send.OnComplete, outcome);
}

void BugSender::Cancel() {
    BugSender* sender = App::HasInstance() ? App::Instance()->Service<BugSender>() : nullptr;
    if (!sender || sender->_sends.empty()) return;
    for (Send& send : sender->_sends) send.Worker.request_stop();
    sender->_cancelled.splice(sender->_cancelled.end(), sender->_sends);
    sender->_tellOutcome = nullptr;
    RestoreTimeScale();
}

// The web hook.

std::unique_ptr<WebRequest> SlackWebHook::Post(const std::string& url, const std::string& text) {
    return url.empty() ? nullptr : std::make_unique<WebRequest>(WebRequest::PostJson(url, Body(text)));
}

std::string SlackWebHook::Body(const std::string& text) {
    std::string escaped = Common::Replace(text, "\r\n", "\n");
    for (const auto& [sign, entity] : {std::pair("&", "&amp;"), {"<", "&lt;"}, {">", "&gt;"}})
        escaped = Common::Replace(escaped, sign, entity);
    return Format("{{\"text\": {0}}}", Common::ToJson(escaped));
}

}  // namespace Veskaran::VantleCommon
