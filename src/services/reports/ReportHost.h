#pragma once

#include <optional>
#include <string>

namespace Veskaran::VantleCommon {

// What analytics, bug reports and news ask of the hub above them. The component on App's object that derives
// from it answers; a program without a hub has none.
class ReportHost {
public:
    struct AutomationJob {
        std::string Name, Id, Url;
    };
    struct HubState {
        bool IsSinglePlayer = false;
        std::string GameStats;
        std::string NetworkInfo;  // empty unless connected
    };

    static const ReportHost& Get();
    virtual ~ReportHost() = default;

    virtual AutomationJob Job() const { return {}; }
    virtual std::optional<HubState> Hub() const { return std::nullopt; }
    virtual bool IsBrandNewPlayer() const { return false; }
};

}  // namespace Veskaran::VantleCommon
