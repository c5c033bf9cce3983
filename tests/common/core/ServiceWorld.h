#pragma once

#include <gtest/gtest.h>
#include <unistd.h>

#include <filesystem>

#include "common/core/CommandLine.h"
#include "vantle/core/DataFolder.h"
#include "vantle/core/Preferences.h"
#include "vantle/resources/Template.h"
#include "vantle/scene/World.h"

namespace Veskaran::Common {

// Gives each test an empty world with a data folder and a command line of its own.
class ServiceWorld : public testing::Test {
protected:
    ServiceWorld() {
        std::filesystem::remove_all(Home);
        Vantle::SetDataFolder(Home);
        Vantle::Preferences::Forget();
    }
    ~ServiceWorld() override {
        Vantle::World::Clear();
        for (const std::string& path : _templates) Vantle::Template::Unregister(path);
        Vantle::Preferences::Forget();  // once they are written
        std::filesystem::remove_all(Home);
        Arguments::Set({});
    }

    // Quits the program, and goes to another device, whose data folder lies in the test's own.
    void GoTo(const std::string& device) const {
        Vantle::World::Clear();
        Vantle::Preferences::Save();
        Vantle::Preferences::Forget();
        Vantle::SetDataFolder(Home / device);
    }

    template <class T>
    void RegisterService(
        const std::string& name, std::function<void(T&)> furnish = [](T&) {}) {
        _templates.push_back("Singletons/" + name);
        Vantle::Template::Register(_templates.back(),
                                   [=](Vantle::SceneObject& object) { furnish(object.AddComponent<T>()); });
    }

    struct Arguments : CommandLine {
        static void Set(std::vector<std::string> args) { _args = std::move(args); }
    };

    // The data folder at the test's beginning, which is removed at its end.
    const std::filesystem::path Home =
        std::filesystem::path(testing::TempDir()) /
        (testing::UnitTest::GetInstance()->current_test_info()->name() + ("-" + std::to_string(getpid())));

private:
    std::vector<std::string> _templates;
};

}  // namespace Veskaran::Common
