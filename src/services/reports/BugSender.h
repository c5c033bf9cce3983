#pragma once

#include <filesystem>
#include <functional>
#include <future>
#include <list>
#include <thread>

#include "services/reports/Mail.h"
#include "vantle/scene/SceneBehaviour.h"

namespace Veskaran::VantleCommon {

class WebRequest;

// The addresses of reports, from "bug_sender.json" in the data folder or beside the program, or else from the
// title data of this name. Every player can read title data, so no login is taken from there.
struct BugSenderSettings {
    BugSenderEmailAccount DefaultAccount, AutomatedAccount;
    std::string BugEmailAddress, ReportEmailAddress, AutomatedEmailAddress, CrashEmailAddress;
    std::string MailDomain;  // the maker's own
    std::string NoReplyAddress;

    SAVED_RECORD(BugSenderSettings)
};

// Mails reports with the zipped log. Without a mail server it writes them into "reports" in the data folder.
// It lies on App's object from its first use.
class BugSender : public Vantle::SceneBehaviour {
public:
    struct Outcome {
        std::string Error{};           // empty on success
        std::filesystem::path File{};  // that holds the report, when it wasn't mailed
    };
    // Of several sends that overlap, only the last to finish tells its outcome.
    using Completion = std::function<void(const Outcome& outcome)>;

    struct CrashLog {
        std::string Time, Text;
    };

    static bool IsSupported();
    static std::string CurrentUserName();
    // "[SP]", "[MP]" or nothing.
    static std::string GameMode();
    static BugSenderSettings LoadSettings();

    static void SubmitBug(const std::string& replyAddress, const std::string& category,
                          const std::string& subject, const std::string& reproSteps,
                          const std::string& description, Completion onComplete, bool attachLog = true);
    static void SubmitUserReport(const std::string& replyAddress, const std::string& username,
                                 const std::string& reportReason, Completion onComplete,
                                 bool attachLog = true);
    static void SubmitAutomatedBug(const std::string& category, const std::string& subject,
                                   const std::string& description, Completion onComplete = nullptr);
    // A desktop keeps no logs of crashes.
    static void SubmitCrashReports(const std::string& replyAddress, const std::vector<CrashLog>& logs = {});
    static void SubmitDeveloperLog(const std::string& toEmailAddress, bool previous);
    // Every send that is under way; none tells its outcome.
    static void Cancel();

    // "TYPO" of "REPORT_BUG_CATEGORY_TYPO".
    static std::string ShortCategory(const std::string& category) {
        return category.substr(category.rfind('_') + 1);
    }

protected:
    void OnUpdate() override;

private:
    enum class Attached { Nothing, CurrentLog, PreviousLog };
    struct Report {
        BugSenderEmailAccount BugSenderSettings::*Account;
        std::string To, ReplyTo, Subject, Body;
        Attached Log = Attached::CurrentLog;
    };
    struct Send {
        Completion OnComplete;
        std::future<Outcome> Result;
        std::jthread Worker;
    };

    static void SendEmail(const Report& report, Completion onComplete);
    static BugSender& Sender();
    void Finish(Send& send);

    std::list<Send> _sends;
    std::list<Send> _cancelled;  // until their threads have noticed
    std::function<void()> _tellOutcome;
};

// Posts a text to a chat service.
class SlackWebHook {
public:
    // Null without an address.
    static std::unique_ptr<WebRequest> Post(const std::string& url, const std::string& text);
    static std::string Body(const std::string& text);
};

}  // namespace Veskaran::VantleCommon
