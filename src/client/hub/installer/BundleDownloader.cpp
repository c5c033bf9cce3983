/*
 * Fetches a bundle either by copying a file piece by piece or by a web request, behind one
 * interface. Start picks the kind from the address, and the caller then calls Step until it
 * returns false, reading progress and response code from the shared fields.
 */
#include "client/hub/installer/BundleDownloader.h"

#include <fstream>
#include <vector>

#include "services/web/WebRequest.h"
#include "vantle/core/Device.h"

namespace Veskaran::QuorvelVantle {
namespace {

constexpr std::string_view FileScheme = "file://";

class FileCopy : public BundleDownload {
public:
    FileCopy(const std::string& url, const std::filesystem::path& destination) {
        const std::string source = url.starts_with(FileScheme) ? url.substr(FileScheme.size()) : "";
        std::error_code error;
        _size = std::filesystem::file_size(source, error);
        if (error) {
            ResponseCode = 404;
            Error = error.message();
            return;
        }
        _source.open(source, std::ios::binary);
        _destination.open(destination, std::ios::binary);
    }

    bool Step() override {
        // A code set by the constructor ends the download at the first step, before the unopened
        // streams are used.
        if (ResponseCode != 0) return false;
        _source.read(_piece.data(), std::streamsize(_piece.size()));
        // The flush brings a failed write to light in the stream's state now, before the size is
        // compared.
        _destination.write(_piece.data(), _source.gcount()).flush();
        _copied += uintmax_t(_source.gcount());
        Progress = _size == 0 ? 1 : float(_copied) / float(_size);
        // A read that falls short ends the copy. A file of exactly one piece therefore takes two
        // steps, the second reading 0 bytes.
        if (_source && _destination) return true;
        if (_destination && _copied == _size)
            ResponseCode = Ok;
        else
            Error = "the copy broke off";
        return false;
    }

private:
    std::ifstream _source;
    std::ofstream _destination;
    uintmax_t _size = 0, _copied = 0;
    std::vector<char> _piece = std::vector<char>(1 << 20);
};

class WebDownload : public BundleDownload {
public:
    WebDownload(const std::string& url, const std::filesystem::path& destination)
        : _request({.Url = url, .Destination = destination}) {}

    bool Step() override {
        // Asked before the other values are read, so that they are final once it says true.
        const bool isDone = _request.IsDone();
        Progress = _request.Progress();
        ResponseCode = _request.ResponseCode();
        Error = _request.Error();
        return !isDone;
    }

private:
    VantleCommon::WebRequest _request;
};

}  // namespace

bool BundleDownloader::IsOnline() const { return Vantle::Device::IsNetworkReachable(); }

std::unique_ptr<BundleDownload> BundleDownloader::Start(const std::string& url,
                                                        const std::filesystem::path& destination) {
    // Matches "https" as well.
    if (url.starts_with("http")) return std::make_unique<WebDownload>(url, destination);
    return std::make_unique<FileCopy>(url, destination);
}

}  // namespace Veskaran::QuorvelVantle
