#pragma once

#include "common/messaging/MessageRegister.h"
#include "engine/events/EventEnums.h"
#include "services/reports/ReportHost.h"
#include "vantle/scene/SceneBehaviour.h"

namespace Veskaran::QuorvelVantle {

// Tells reports what the hub knows, and files one for a match or a load that has stalled. On App's object.
class HubReports : public Vantle::SceneBehaviour, public VantleCommon::ReportHost {
public:
    // Adds the reports to App, and starts analytics where the platform has them.
    static void Start();

    AutomationJob Job() const override;
    std::optional<HubState> Hub() const override;
    bool IsBrandNewPlayer() const override;

protected:
    void OnWake() override;

private:
    void OnDetectedNMA(QuorvelEngine::NMAType, std::string, std::string reason);
    void OnDetectedLoadStall(const std::string& description);

    bool _hasSentNMA = false;
    Common::MessageRegister _messages;
};

}  // namespace Veskaran::QuorvelVantle
