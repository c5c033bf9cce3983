#include "services/reports/Mail.h"

#include <curl/curl.h>
#include <zip.h>

#include "common/text/Base64.h"
#include "common/text/Text.h"
#include "common/util/Guid.h"

namespace Veskaran::VantleCommon {

namespace {

constexpr size_t BytesInBodyLine = 57, BytesInHeaderWord = 39;
constexpr std::string_view MailBoundary = "=_next_part";  // which base 64 can't hold

std::string Base64Of(std::string_view text) {
    return Common::ToBase64({reinterpret_cast<const uint8_t*>(text.data()), text.size()});
}

std::string WithoutControls(std::string text) {
    std::erase_if(text, [](char letter) { return uint8_t(letter) < ' ' || letter == 0x7F; });
    return text;
}

// Long texts and those beyond ASCII go in encoded words, none of which ends inside a letter.
std::string HeaderText(const std::string& raw) {
    const std::string text = WithoutControls(raw);
    if (text.size() < 900 && std::ranges::all_of(text, [](char letter) { return uint8_t(letter) < 0x80; }))
        return text;
    std::vector<std::string> words;
    for (size_t start = 0, end = 0; start < text.size(); start = end) {
        end = std::min(start + BytesInHeaderWord, text.size());
        while (end < text.size() && end < start + BytesInHeaderWord + 3 && (text[end] & 0xC0) == 0x80) ++end;
        words.push_back("=?UTF-8?B?" + Base64Of(text.substr(start, end - start)) + "?=");
    }
    return Common::Join("\r\n ", words);
}

std::string MailPart(const std::string& headers, std::string_view content) {
    std::string part =
        Common::Format("--{0}\r\n{1}\r\nContent-Transfer-Encoding: base64\r\n\r\n", MailBoundary, headers);
    for (size_t start = 0; start < content.size(); start += BytesInBodyLine)
        part += Base64Of(content.substr(start, BytesInBodyLine)) + "\r\n";
    return part;
}

std::string MailDate() {
    const std::time_t now = std::time(nullptr);
    std::tm parts{};
    gmtime_r(&now, &parts);
    char text[40];
    return {text, std::strftime(text, sizeof text, "%a, %d %b %Y %H:%M:%S +0000", &parts)};
}

size_t ReadMail(char* buffer, size_t, size_t size, std::string_view* rest) {
    const size_t count = rest->copy(buffer, size);
    rest->remove_prefix(count);
    return count;
}

int IsMailCancelled(std::stop_token* stop, curl_off_t, curl_off_t, curl_off_t, curl_off_t) {
    return stop->stop_requested();
}

}  // namespace

SAVED_MEMBERS(BugSenderEmailAccount, Server, Port, Username, Password, FromAddress, CertificateFile)

std::string Mail::ToText() const {
    std::string text =
        "Date: " + MailDate() + "\r\nMessage-ID: <" + Common::NewGuid() + "@quorvel.invalid>\r\n";
    for (const auto& [name, address] : {std::pair("From", From), {"To", To}, {"Reply-To", ReplyTo}})
        if (!address.empty()) text += Common::Format("{0}: {1}\r\n", name, WithoutControls(address));
    text += Common::Format(
        "Subject: {0}\r\nMIME-Version: 1.0\r\nContent-Type: multipart/mixed; boundary=\"{1}\"\r\n\r\n",
        HeaderText(Subject), MailBoundary);
    text += MailPart("Content-Type: text/plain; charset=utf-8", Body);
    if (Attachment)
        text +=
            MailPart(Common::Format("Content-Type: {0}\r\nContent-Disposition: attachment; filename=\"{1}\"",
                                    Attachment->MediaType,
                                    Common::Replace(WithoutControls(Attachment->Name), "\"", "")),
                     Attachment->Content);
    return text + Common::Format("--{0}--\r\n", MailBoundary);
}

std::string Zip(const std::string& fileName, const std::string& content) {
    const auto require = [](bool isDone) {
        if (!isDone) throw std::runtime_error("The log can't be packed");
    };
    const std::unique_ptr<zip_source_t, decltype(&zip_source_free)> memory(
        zip_source_buffer_create(nullptr, 0, 0, nullptr), &zip_source_free);
    std::unique_ptr<zip_t, decltype(&zip_discard)> archive(
        zip_open_from_source(memory.get(), ZIP_TRUNCATE, nullptr), &zip_discard);
    require(archive != nullptr);
    zip_source_keep(memory.get());  // the archive has taken our hold on it

    zip_source_t* entry = zip_source_buffer(archive.get(), content.data(), content.size(), 0);
    const bool isAdded = entry && zip_file_add(archive.get(), fileName.c_str(), entry, ZIP_FL_ENC_UTF_8) == 0;
    if (!isAdded) zip_source_free(entry);
    require(isAdded && zip_set_file_compression(archive.get(), 0, ZIP_CM_DEFLATE, 9) == 0);
    require(zip_close(archive.get()) == 0);
    static_cast<void>(archive.release());

    zip_stat_t facts;
    require(zip_source_stat(memory.get(), &facts) == 0 && zip_source_open(memory.get()) == 0);
    std::string bytes(facts.size, 0);
    require(zip_source_read(memory.get(), bytes.data(), bytes.size()) == zip_int64_t(bytes.size()));
    return bytes;
}

std::string SendBySmtp(const BugSenderEmailAccount& account, const Mail& mail, std::stop_token stop) {
    const std::string text = mail.ToText();
    std::string_view rest = text;
    // The path is the name by which we greet the server, in place of the machine's.
    const std::string url = Common::Format("{0}://{1}:{2}/localhost", account.Port == 465 ? "smtps" : "smtp",
                                           account.Server, account.Port);
    const std::unique_ptr<curl_slist, decltype(&curl_slist_free_all)> recipients(
        curl_slist_append(nullptr, WithoutControls(mail.To).c_str()), &curl_slist_free_all);
    const std::unique_ptr<CURL, decltype(&curl_easy_cleanup)> owner(curl_easy_init(), &curl_easy_cleanup);
    CURL* handle = owner.get();
    curl_easy_setopt(handle, CURLOPT_URL, url.c_str());
    curl_easy_setopt(handle, CURLOPT_PROTOCOLS_STR, "smtp,smtps");
    curl_easy_setopt(handle, CURLOPT_NOPROXY, "localhost,127.0.0.1,::1");
    curl_easy_setopt(handle, CURLOPT_USE_SSL, long(CURLUSESSL_ALL));
    if (!account.CertificateFile.empty())
        curl_easy_setopt(handle, CURLOPT_CAINFO, account.CertificateFile.c_str());
    if (!account.Username.empty()) {
        curl_easy_setopt(handle, CURLOPT_USERNAME, account.Username.c_str());
        curl_easy_setopt(handle, CURLOPT_PASSWORD, account.Password.c_str());
    }
    curl_easy_setopt(handle, CURLOPT_MAIL_FROM, WithoutControls(mail.From).c_str());
    curl_easy_setopt(handle, CURLOPT_MAIL_RCPT, recipients.get());
    curl_easy_setopt(handle, CURLOPT_UPLOAD, 1L);
    curl_easy_setopt(handle, CURLOPT_READFUNCTION, &ReadMail);
    curl_easy_setopt(handle, CURLOPT_READDATA, &rest);
    curl_easy_setopt(handle, CURLOPT_NOPROGRESS, 0L);
    curl_easy_setopt(handle, CURLOPT_XFERINFOFUNCTION, &IsMailCancelled);
    curl_easy_setopt(handle, CURLOPT_XFERINFODATA, &stop);
    curl_easy_setopt(handle, CURLOPT_CONNECTTIMEOUT, 15L);
    curl_easy_setopt(handle, CURLOPT_TIMEOUT, 120L);
    curl_easy_setopt(handle, CURLOPT_NOSIGNAL, 1L);
    const CURLcode result = curl_easy_perform(handle);
    return result == CURLE_OK ? "" : curl_easy_strerror(result);
}

}  // namespace Veskaran::VantleCommon
