#pragma once

#include "common/text/Format.h"
#include "reader/hypertype/HtDevice.h"

namespace Hypertype {

class HtCompiler;

// The library's entry. Until a host registers its own device and logger, all goes to the console.
class HtEngine {
public:
    inline static HtLogLevel LogLevel = HtLogLevel::Debug;  // for the logger to heed
    inline static HtColor DefaultColor = HtColor::black, DefaultLinkColor = HtColor::yellow;
    inline static std::string DefaultFontFace = "default";
    inline static int DefaultFontSize = 16;

    // Null brings back the built-in one.
    static void RegisterDevice(std::shared_ptr<HtDevice> device);
    static void RegisterLogger(std::shared_ptr<HtLogger> logger);
    static HtDevice& Device();
    static HtLogger& Logger();

    static Core::Pooled<HtCompiler> GetCompiler();

    template <class... T>
    static void Log(HtLogLevel level, std::string_view format, const T&... args) {
        Logger().Write(level, Veskaran::Common::Format(format, args...));
    }
};

}  // namespace Hypertype
