/*
 * Loads the board's level at start if its flag asks for that, and checks saving by sending a small
 * record through BSON and back.
 */
#include "client/spare/DebugTasks.h"

#include "client/session/MetaGame.h"
#include "common/core/OrderedMap.h"
#include "common/logging/Log.h"
#include "common/saving/Bson.h"
#include "engine/core/Ids.h"
#include "shell/app/App.h"

namespace Veskaran::QuorvelVantle {

SAVED_MEMBERS(DebugLoadMainScene, LoadMainSceneOnStart)

namespace {

using QuorvelEngine::InstanceId;

struct TestSerializeClass {
    InstanceId Id;
    Common::OrderedMap<InstanceId, InstanceId> Dictionary;

    SAVED_RECORD(TestSerializeClass)
};

SAVED_MEMBERS(TestSerializeClass, Id, Dictionary)

void TestRoundTrip() {
    TestSerializeClass written{InstanceId(100), {}}, read;
    // The map gets two entries, so the check covers several keys and their order, not just one
    // pair.
    for (const int number : {100, 101}) written.Dictionary[InstanceId(number)] = InstanceId(number);
    const std::string bytes = Common::ToBson(written);
    Common::ObjectRegion none;
    std::string error = "A record came back changed";
    // The records are compared by writing the second one again and matching the bytes. That half
    // runs only if reading succeeded.
    if (!Common::FromBson(bytes, read, none, error) || Common::ToBson(read) != bytes)
        Log::Error("{0}", error);
}

}  // namespace

void DebugLoadMainScene::OnStart() {
    if (LoadMainSceneOnStart) VantleCommon::App::LoadLevel(Scenes::Board);
}

Vantle::Routine AutomationTests::Test(int count) {
    for (int pass = 0; pass < count; ++pass) {
        TestRoundTrip();
        // One pass runs per frame, so a count of 100 spreads over 100 frames. A count of 0 or less
        // does nothing.
        co_await Vantle::NextFrame();
    }
}

}  // namespace Veskaran::QuorvelVantle
