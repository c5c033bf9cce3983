#include "services/playfab/UtcTime.h"

#include <ctime>

namespace Veskaran::VantleCommon {
namespace {
constexpr const char* IsoDateForm = "%Y-%m-%dT%H:%M:%SZ";
}

UtcTime UtcTime::Now() { return {std::time(nullptr)}; }

std::optional<UtcTime> UtcTime::Parse(std::string_view text) {
    const std::string terminated(text);
    std::tm parts{};
    const char* rest = strptime(terminated.c_str(), IsoDateForm, &parts);
    if (!rest || *rest) return std::nullopt;
    return UtcTime{timegm(&parts)};
}

std::string UtcTime::ToString() const {
    const std::time_t time = Seconds;
    std::tm parts{};
    gmtime_r(&time, &parts);
    char text[40];
    return {text, std::strftime(text, sizeof text, IsoDateForm, &parts)};
}

}  // namespace Veskaran::VantleCommon

template <>
const Veskaran::Common::ValueType& Veskaran::Common::TypeOf<Veskaran::VantleCommon::UtcTime>() {
    using VantleCommon::UtcTime;
    static constexpr TextAccess access{
        .Get = [](const void* value) { return static_cast<const UtcTime*>(value)->ToString(); },
        .Set =
            [](void* value, std::string_view text) {
                const std::optional<UtcTime> time = UtcTime::Parse(text);
                if (time) *static_cast<UtcTime*>(value) = *time;
                return time.has_value();
            }};
    static constexpr ValueType type{.Kind = ValueKind::Text,
                                    .Name = [] { return std::string("date and time"); },
                                    .Text = &access,
                                    .Create = &Detail::CreateValue<UtcTime>};
    return type;
}
