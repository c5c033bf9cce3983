/*
 * Holds the device and the logger that the rest of the library works through, and the built-in
 * ones that stand in for them. The built-in device measures with fixed rules and prints each
 * drawing call as a line of text, so pages can be laid out without a host.
 */
#include "reader/hypertype/HtEngine.h"

#include <cstdio>

#include "reader/hypertype/HtCompiler.h"
#include "reader/hypertype/HtStyle.h"

namespace Hypertype {
namespace {

template <class... T>
void WriteToConsole(std::string_view format, const T&... args) {
    std::puts(Veskaran::Common::Format(format, args...).c_str());
}

// Takes its measurements from HtFont and adds only the printing.
class GenericFont : public HtFont {
public:
    using HtFont::HtFont;
    void Draw(const HtRect& rect, HtColor color, std::string_view text) const override {
        WriteToConsole("DrawText: {0} {1} {2} {3}", *this, rect, color, text);
    }
};

class GenericImage : public HtImage {
public:
    int Width() const override { return 32; }
    int Height() const override { return 32; }
    void Draw(const HtRect& rect, HtColor color) const override {
        WriteToConsole("DrawImage {0} {1} {2}", "GenericImage", rect, color);
    }
};

class GenericDevice : public HtDevice {
public:
    StylePtr GetDefaultStyle() override { return std::make_shared<HtStyle>(); }
    // Hands the fallback back, so a tag changes only what the parser has set in it.
    StylePtr GetStyle(std::string_view, StylePtr fallback) override { return fallback; }
    FontPtr LoadFont(const IHtStyle& style) override {
        return std::make_shared<GenericFont>(style.Face(), style.Size(), style.Bold(), style.Italic());
    }
    // Gives a picture for any source, without looking for a file.
    ImagePtr LoadImage(const std::string&) override { return std::make_shared<GenericImage>(); }
    void FillRect(const HtRect& rect, HtColor color) override {
        WriteToConsole("FillRect {0} {1}", rect, color);
    }
};

class ConsoleLogger : public HtLogger {
public:
    void Write(HtLogLevel level, const std::string& message) override {
        WriteToConsole("{0} : {1}", level, message);
    }
};

// Null while the built-in one is in use.
std::shared_ptr<HtDevice> hostDevice;
std::shared_ptr<HtLogger> hostLogger;

}  // namespace

void HtEngine::RegisterDevice(std::shared_ptr<HtDevice> device) { hostDevice = std::move(device); }
void HtEngine::RegisterLogger(std::shared_ptr<HtLogger> logger) { hostLogger = std::move(logger); }

// The reference is good only until another device is registered, as the former one may be
// destroyed then. The built-in one is made at the first call and stays, so a host can switch back
// to it by registering null.
HtDevice& HtEngine::Device() {
    static GenericDevice generic;
    return hostDevice ? *hostDevice : generic;
}

HtLogger& HtEngine::Logger() {
    static ConsoleLogger console;
    return hostLogger ? *hostLogger : console;
}

// Defined here because the header only declares HtCompiler, and the pool needs the whole type.
Core::Pooled<HtCompiler> HtEngine::GetCompiler() { return Core::OP<HtCompiler>::Acquire(); }

}  // namespace Hypertype
