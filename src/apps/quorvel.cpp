#include <cstdio>

#include "common/core/CommandLine.h"
#include "common/core/ContinuationManager.h"
#include "common/core/ServiceTemplates.h"
#include "common/core/Time.h"
#include "common/logging/Log.h"
#include "common/logging/LogService.h"
#include "vantle/scene/Application.h"
#include "vantle/scene/World.h"

using namespace Veskaran;

namespace {

// Brings the services up, one after another, and quits.
class StartUp : public Vantle::SceneBehaviour {
protected:
    void OnWake() override { Common::LogService::GenerateSingletonInstance(); }
    void OnStart() override { StartRoutine(Run()); }

private:
    Vantle::Routine Run() {
        co_await Common::ContinuationManager::GenerateSingletonInstanceCoroutine();
        Common::ContinuationManager::Invoke([this] { _isReady = true; });
        co_await Vantle::Until([&] { return _isReady; });
        Log::Warn(LogTag::Vantle, "There is no match to play yet; ready after {0} frames",
                  Time::FrameCount());
        std::printf("The log is in %s\n", Common::LogService::Instance()->OutputFilePath().c_str());
        Vantle::Application::Quit();
    }

    bool _isReady = false;
};

}  // namespace

int main(int argc, char** argv) {
    Common::CommandLine::AddCommandLineArgs(argc, argv);
    Common::RegisterServiceTemplates();
    Vantle::World::RegisterScene("Start", [] { Vantle::World::NewObject("Start").AddComponent<StartUp>(); });
    return Vantle::Application::Run("Start");
}
