/*
 * Runs HTTP transfers through libcurl without blocking the caller. The constructor configures one
 * easy handle and adds it to the multi handle of its thread; IsDone then drives every transfer of
 * that thread and passes each result to the Transfer it belongs to. Asking one request therefore
 * advances the others, and a request may be ended by another's call. Code and Error are settled in
 * Transfer::End, so read them once IsDone has returned true.
 */
#include "services/web/WebRequest.h"

#include <curl/curl.h>
#include <openssl/ssl.h>

#include <fstream>

#include "common/util/WebAddress.h"

namespace Veskaran::VantleCommon {

namespace {

// The transfers of one thread, which share their connections.
CURLM* SharedTransfers() {
    // Made on a thread's first request and cleaned up when the thread ends. Another thread gets a
    // different handle, which is why a request has to be asked and destroyed where it was made.
    thread_local const std::unique_ptr<CURLM, decltype(&curl_multi_cleanup)> transfers(curl_multi_init(),
                                                                                       &curl_multi_cleanup);
    return transfers.get();
}

// A read ends with each record. Otherwise a server that changes its keys without end would stop the game.
CURLcode ReadByRecords(CURL*, void* context, void*) {
    SSL_CTX_clear_mode(static_cast<SSL_CTX*>(context), SSL_MODE_AUTO_RETRY);
    return CURLE_OK;
}

// Gives an empty string for a part that is missing. The text belongs to libcurl, so it is copied
// before it is freed; curl_free accepts null.
std::string UrlPart(CURLU* url, CURLUPart part) {
    char* text = nullptr;
    const std::string copy = curl_url_get(url, part, &text, 0) == CURLUE_OK ? text : "";
    curl_free(text);
    return copy;
}

}  // namespace

// libcurl keeps this object's address for the callbacks and for IsDone, so it must not move while
// the handle lives. The unique_ptr in WebRequest holds it in place.
struct WebRequest::Transfer {
    CURL* Handle = curl_easy_init();
    // libcurl doesn't copy this list, so it has to outlive the transfer.
    curl_slist* Headers = nullptr;
    std::optional<std::ofstream> File;
    std::string Text, Error;
    size_t MaxSize = 0, HeaderSize = 0;
    long Code = 0;
    bool IsDone = false;

    // The library keeps headers that come after the body without a limit.
    static size_t CountHeader(char*, size_t, size_t count, Transfer* self) {
        // 65,536 bytes, summed over all header lines, those of redirects included. Returning
        // anything but count makes libcurl abort: at 65,000 a line of 600 bytes gives 65,600 and
        // ends the transfer.
        constexpr size_t MostBytes = 64 << 10;
        return (self->HeaderSize += count) <= MostBytes ? count : 0;
    }
    static size_t Write(char* bytes, size_t, size_t count, Transfer* self) {
        if (self->File) return self->File->write(bytes, std::streamsize(count)) ? count : 0;
        // Tested before appending, so Text never grows past MaxSize, and an answer of exactly that
        // size still fits. The limit doesn't apply to a file.
        if (self->Text.size() + count > self->MaxSize) return 0;
        self->Text.append(bytes, count);
        return count;
    }

    void End(CURLcode result) {
        IsDone = true;
        if (File) File->close();
        // Closing writes out what is still buffered, so a full disk may show only here. A file
        // that couldn't be opened also fails here, even if the answer had no body.
        if (File && File->fail()) result = CURLE_WRITE_ERROR;
        // Returns before Code is read, so it stays 0 for a transfer that broke off, even if a
        // server had begun to answer.
        if (result != CURLE_OK) {
            Error = curl_easy_strerror(result);
            return;
        }
        curl_easy_getinfo(Handle, CURLINFO_RESPONSE_CODE, &Code);
        // A 404 gives "HTTP 404", while Text keeps the body that came with it.
        if (Code >= 400) Error = "HTTP " + std::to_string(Code);
    }
};

WebRequest::Options WebRequest::PostJson(std::string url, std::string json) {
    return {std::move(url), std::move(json), {{"Content-Type", "application/json"}}};
}

WebRequest::Options WebRequest::PostForm(std::string url, const Fields& form) {
    return {std::move(url), Encode(form), {{"Content-Type", "application/x-www-form-urlencoded"}}};
}

// Keys and values are escaped before they are joined, so that a "&" inside a value doesn't read as
// a separator. No fields give an empty text, and a request with an empty body isn't sent as a
// POST.
std::string WebRequest::Encode(const Fields& fields) {
    std::string text;
    for (const auto& [key, value] : fields)
        text += (text.empty() ? "" : "&") + Common::EscapeHttpURL(key) + "=" + Common::EscapeHttpURL(value);
    return text;
}

bool WebRequest::IsPrivateRoute(const std::string& url) {
    const std::unique_ptr<CURLU, decltype(&curl_url_cleanup)> parts(curl_url(), &curl_url_cleanup);
    if (curl_url_set(parts.get(), CURLUPART_URL, url.c_str(), 0) != CURLUE_OK) return false;
    const std::string host = UrlPart(parts.get(), CURLUPART_HOST);
    return UrlPart(parts.get(), CURLUPART_SCHEME) == "https" || host == "localhost" || host == "127.0.0.1" ||
           host == "[::1]";
}

WebRequest::WebRequest(const Options& options) : _transfer(std::make_unique<Transfer>()) {
    CURL* handle = _transfer->Handle;
    _transfer->MaxSize = options.MaxSize;
    if (options.IsHead) curl_easy_setopt(handle, CURLOPT_NOBODY, 1L);
    // Empties an existing file at once, before any answer has come.
    if (!options.Destination.empty()) _transfer->File.emplace(options.Destination, std::ios::binary);
    for (const auto& [name, value] : options.Headers)
        _transfer->Headers = curl_slist_append(_transfer->Headers, (name + ": " + value).c_str());
    curl_easy_setopt(handle, CURLOPT_URL, options.Url.c_str());
    curl_easy_setopt(handle, CURLOPT_PROTOCOLS_STR, "http,https");
    curl_easy_setopt(handle, CURLOPT_NOPROXY, "localhost,127.0.0.1,::1");
    // Only requests without a body follow redirects. A POST answered with 302 ends there, with no
    // Error, since 302 is below 400.
    curl_easy_setopt(handle, CURLOPT_FOLLOWLOCATION, long(options.Body.empty()));
    curl_easy_setopt(handle, CURLOPT_MAXREDIRS, 5L);
    curl_easy_setopt(handle, CURLOPT_HTTPHEADER, _transfer->Headers);
    curl_easy_setopt(handle, CURLOPT_TIMEOUT, long(options.TimeoutSeconds));
    // Keeps libcurl from using signals for its timeouts, which isn't safe with several threads.
    curl_easy_setopt(handle, CURLOPT_NOSIGNAL, 1L);
    if (const char* authorities = std::getenv("SSL_CERT_FILE"))
        curl_easy_setopt(handle, CURLOPT_CAINFO, authorities);
    curl_easy_setopt(handle, CURLOPT_SSL_CTX_FUNCTION, &ReadByRecords);
    curl_easy_setopt(handle, CURLOPT_BUFFERSIZE, 512L << 10);
    curl_easy_setopt(handle, CURLOPT_HEADERFUNCTION, &Transfer::CountHeader);
    curl_easy_setopt(handle, CURLOPT_HEADERDATA, _transfer.get());
    curl_easy_setopt(handle, CURLOPT_WRITEFUNCTION, &Transfer::Write);
    curl_easy_setopt(handle, CURLOPT_WRITEDATA, _transfer.get());
    curl_easy_setopt(handle, CURLOPT_PRIVATE, _transfer.get());
    if (!options.Body.empty()) {
        // The size must be set before the copy. Otherwise libcurl measures the body as a C string
        // and stops at its first zero byte. The copy lets the options go away before the transfer
        // ends.
        curl_easy_setopt(handle, CURLOPT_POSTFIELDSIZE, long(options.Body.size()));
        curl_easy_setopt(handle, CURLOPT_COPYPOSTFIELDS, options.Body.data());
        // On a connection that was used before and breaks, the library would post again by itself.
        curl_easy_setopt(handle, CURLOPT_FRESH_CONNECT, 1L);
        curl_easy_setopt(handle, CURLOPT_FORBID_REUSE, 1L);
    }
    // Ends a request that couldn't be added; otherwise a loop that waits for IsDone would never
    // finish.
    if (curl_multi_add_handle(SharedTransfers(), handle) != CURLM_OK) _transfer->End(CURLE_FAILED_INIT);
}

WebRequest::~WebRequest() {
    // The handle has to leave the shared transfers before it is cleaned up, and the headers go
    // last because the handle refers to them.
    curl_multi_remove_handle(SharedTransfers(), _transfer->Handle);
    curl_easy_cleanup(_transfer->Handle);
    curl_slist_free_all(_transfer->Headers);
}

bool WebRequest::IsDone() {
    if (_transfer->IsDone) return true;
    int count = 0;
    curl_multi_perform(SharedTransfers(), &count);
    // libcurl hands out each message once, so one for another request must be delivered now and
    // not skipped.
    while (const CURLMsg* message = curl_multi_info_read(SharedTransfers(), &count)) {
        Transfer* ended = nullptr;
        curl_easy_getinfo(message->easy_handle, CURLINFO_PRIVATE, &ended);
        ended->End(message->data.result);
    }
    return _transfer->IsDone;
}

float WebRequest::Progress() const {
    curl_off_t received = 0, size = 0;
    curl_easy_getinfo(_transfer->Handle, CURLINFO_SIZE_DOWNLOAD_T, &received);
    curl_easy_getinfo(_transfer->Handle, CURLINFO_CONTENT_LENGTH_DOWNLOAD_T, &size);
    // 250 of 1000 bytes give 0.25. With an unknown or zero length the result stays 0 until the end
    // and then jumps to 1.
    return size > 0 ? float(received) / float(size) : float(_transfer->IsDone);
}

std::string WebRequest::ResponseHeader(const char* name) const {
    curl_header* header = nullptr;
    // The -1 picks the last answer of a chain of redirects, and the 0 the first header of that
    // name.
    return curl_easy_header(_transfer->Handle, name, 0, CURLH_HEADER, -1, &header) == CURLHE_OK
               ? header->value
               : "";
}

int WebRequest::ResponseCode() const { return int(_transfer->Code); }
const std::string& WebRequest::Text() const { return _transfer->Text; }
const std::string& WebRequest::Error() const { return _transfer->Error; }

}  // namespace Veskaran::VantleCommon
