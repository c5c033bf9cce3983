#pragma once

#include <stop_token>
#include <string>

#include "common/saving/Saved.h"

// Writing and sending a mail. All of it may run on any thread.
namespace Veskaran::VantleCommon {

struct BugSenderEmailAccount {
    std::string Server;
    int Port = 587;  // 465 speaks TLS from the start, any other after STARTTLS
    std::string Username, Password;
    std::string FromAddress;
    std::string CertificateFile;  // of an authority to trust in place of the system's

    SAVED_RECORD(BugSenderEmailAccount)
};

struct Mail {
    struct File {
        std::string Name, MediaType, Content;
    };

    std::string From, To, ReplyTo, Subject, Body;
    std::optional<File> Attachment;

    // The mail as it is sent, and as an .eml file holds it. No field can break out of its line.
    std::string ToText() const;
};

// An archive of one file. Throws std::runtime_error where that fails.
std::string Zip(const std::string& fileName, const std::string& content);

// Blocks until the server has answered, and gives the error or nothing. It insists on TLS with a valid
// certificate.
std::string SendBySmtp(const BugSenderEmailAccount& account, const Mail& mail, std::stop_token stop);

}  // namespace Veskaran::VantleCommon
