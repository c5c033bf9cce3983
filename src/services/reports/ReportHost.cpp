/*
 * Finds the component that answers the reports' questions, or else one shared object with the
 * default answers.
 */
#include "services/reports/ReportHost.h"

#include "shell/app/App.h"

namespace Veskaran::VantleCommon {

const ReportHost& ReportHost::Get() {
    static const ReportHost none;
    const ReportHost* host = App::HasInstance() ? App::Instance()->Service<ReportHost>() : nullptr;
    return host ? *host : none;
}

}  // namespace Veskaran::VantleCommon
