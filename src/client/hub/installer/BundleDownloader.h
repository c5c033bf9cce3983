#pragma once

#include <filesystem>
#include <memory>
#include <string>

namespace Veskaran::QuorvelVantle {

// One file on its way to the device.
class BundleDownload {
public:
    static constexpr int Ok = 200;

    virtual ~BundleDownload() = default;
    // Once a frame. False when it has ended.
    virtual bool Step() = 0;

    float Progress = 0;    // from 0 to 1
    int ResponseCode = 0;  // as a web server would answer; 0 when none was reached
    std::string Error;
};

// Fetches files by their address: from the web, or by "file://" from a mounted share.
class BundleDownloader {
public:
    virtual ~BundleDownloader() = default;

    virtual bool IsOnline() const;
    virtual std::unique_ptr<BundleDownload> Start(const std::string& url,
                                                  const std::filesystem::path& destination);
};

}  // namespace Veskaran::QuorvelVantle
