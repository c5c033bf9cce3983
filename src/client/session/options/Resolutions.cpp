/*
 * Decides which screen resolutions players are offered, and turns a resolution into the text that
 * is stored and back. The two text functions must change together, since what one writes the other
 * has to read at a later start.
 */
#include "client/session/options/Resolutions.h"

#include <algorithm>

#include "common/core/CommandLine.h"
#include "common/core/Platform.h"
#include "common/text/Format.h"
#include "common/text/ParseNumber.h"

namespace Veskaran::QuorvelVantle {

using Vantle::Resolution;

namespace {

constexpr int LeastWidth = 1024;
constexpr float SupportedAspectRatios[] = {4.f / 3, 16.f / 9, 16.f / 10, 21.f / 9};
// Common displays that just miss those.
constexpr std::pair<int, int> SupportedSizes[] = {
    {1360, 768}, {1366, 768}, {2560, 1080}, {2736, 1824}, {3440, 1440}};

std::optional<int> ParseDigits(std::string_view text) {
    if (text.find_first_not_of("0123456789") != text.npos) return std::nullopt;
    return Common::ParseNumber<int>(text);
}

}  // namespace

bool IsAspectRatioSupported(Resolution resolution) {
    // Exact comparison works because equal ratios round to the same float: 1920 / 1080 equals 16 /
    // 9. 1366 / 768 doesn't, hence the list of sizes.
    return std::ranges::count(SupportedAspectRatios, float(resolution.Width) / float(resolution.Height)) ||
           std::ranges::count(SupportedSizes, std::pair(resolution.Width, resolution.Height));
}

bool IsResolutionSupported(Resolution resolution) {
    if (Common::CommandLine::HasCommandLineArg("-showallresolutions")) return true;
    // Comes before the width check, so 720x1280 passes although it is narrower than 1024.
    if (resolution.Height > resolution.Width) return true;
    if (resolution.Width < LeastWidth && !Common::Platform::IsDebug()) return false;
    return IsAspectRatioSupported(resolution);
}

std::string FormatResolution(Resolution resolution) {
    return Common::Format("{0}x{1}@{2}", resolution.Width, resolution.Height, resolution.RefreshRate);
}

std::optional<Resolution> ParseResolution(std::string_view text) {
    const size_t times = text.find_first_of("xX"), at = text.find('@');
    // Without an x, times is npos and thus greater than at, so that case ends here too.
    if (at == text.npos || times > at) return std::nullopt;
    const auto width = ParseDigits(text.substr(0, times));
    // In "1920x1080@60" times is 4 and at is 9, which leaves 4 characters for the height.
    const auto height = ParseDigits(text.substr(times + 1, at - times - 1));
    const auto refreshRate = ParseDigits(text.substr(at + 1));
    if (!width || !height || !refreshRate) return std::nullopt;
    return Resolution{*width, *height, *refreshRate};
}

}  // namespace Veskaran::QuorvelVantle
