// Anybody may run a server, and one may say whatever it likes. The game beside it lives on.

#include <cstdlib>

#include "tests/client/hub/OnlineGame.h"
#include "tests/net/Hostility.h"

namespace Veskaran::QuorvelVantle {
namespace {

using namespace VantleCommon;

// The honest service, with lies among what it says.
class LyingLink : public RoomLink {
public:
    // The real link is owned, the hostility merely borrowed. It must outlive every link, and all
    // links of the test draw from the same one.
    LyingLink(std::unique_ptr<RoomLink> service, QuorvelEngine::Hostility& hostility)
        : _service(std::move(service)), _hostility(hostility) {}

    bool Send(std::string_view request) override { return _service->Send(request); }
    std::optional<Event> Poll() override {
        // A lie is told before the service is asked, so a true event is not lost by it but waits
        // for a later Poll.
        if (_hostility.Chance(30)) return Event{Event::Kind::Packet, 0, EncodeNotice(Lie())};
        std::optional<Event> event = _service->Poll();
        // Now and then a true packet is swallowed, as if nothing had come. Events of other kinds
        // are passed on.
        return event && event->Type == Event::Kind::Packet && _hostility.Chance(3) ? std::nullopt : event;
    }

private:
    ActorNumber Actor() {
        // Numbers that may well belong to somebody stand here more than once, 1 three times among
        // the twelve, so that some lies hit a real member.
        static constexpr ActorNumber actors[] = {0, -1, 1, 1, 1, 2, 2, 3, 4, 77, INT32_MAX, INT32_MIN};
        return _hostility.OneOf(actors);
    }
    RoomMember Member() {
        // No name, a plain one, one with a placeholder and markup in it, and one of 5000
        // characters.
        static const std::string names[] = {"", "Ann", "{0}[b]", std::string(5000, 'x')};
        RoomMember member{Actor(), _hostility.OneOf(names), {}};
        ApplyChanges(member.Properties, _hostility.NewProperty<NetworkPlayerProperties>());
        return member;
    }
    RoomNotice Lie() {
        switch (_hostility.OneOf(Kinds)) {
            case 0: return ConnectedNotice{};
            case 1: {
                RoomState room{"Code_1", {_hostility.Chance(50) ? 4 : Actor(), true, true}, Actor(), {}, {}};
                ApplyChanges(room.Properties, _hostility.NewProperty<NetworkRoomProperties>());
                while (_hostility.Chance(70)) room.Members.push_back(Member());
                // The actor that the game is told to be, the master and the members are drawn
                // separately. They need not fit together, and members may appear twice.
                return JoinedNotice{_hostility.Chance(50), Actor(), room};
            }
            case 2: return EnterFailedNotice{RoomEntry::Join, RoomError::RoomFull, ""};
            case 3: return LeftNotice{};
            case 4: return Member();
            case 5: return MemberLeftNotice{Actor(), Actor()};
            case 6:
                return RoomChangedNotice{Actor(),
                                         {Actor(), {}, {}, _hostility.NewProperty<NetworkRoomProperties>()}};
            case 7: return MemberChangedNotice{Actor(), _hostility.NewProperty<NetworkPlayerProperties>()};
            // The code is cut to a byte: -1 becomes 255, and INT32_MIN becomes 0.
            default: return EventNotice{Actor(), uint8_t(Actor()), "5"};
        }
    }

    // Repeated entries are drawn more often. Changes to room and members have three of the sixteen
    // each, connecting or leaving just one.
    static constexpr int Kinds[] = {0, 1, 2, 3, 4, 4, 5, 5, 6, 6, 6, 7, 7, 7, 8, 8};
    std::unique_ptr<RoomLink> _service;
    QuorvelEngine::Hostility& _hostility;
};

class HostileServerTest : public OnlineGame {
protected:
    // The maker of links refers to a local variable of the test, so it must not stay in place for
    // the next one.
    ~HostileServerTest() override { RoomLink::Interpose(nullptr); }
};

TEST_F(HostileServerTest, TheGameOutlivesItsLies) {
    const char* wanted = std::getenv("QUORVEL_HOSTILE_MESSAGES");
    // A tenth of the messages, so 300 gives the usual 30. At least 10 are needed: 9 / 10 is 0, no
    // meeting takes place, and the check of rooms below fails.
    const int meetings = wanted ? std::atoi(wanted) / 10 : 30;
    QuorvelEngine::Hostility hostility(Guest::BackEnd(), 1);
    Guest::BackEnd().ServerAddress = "127.0.0.1:9";
    RoomLink::Interpose(
        [&] { return std::make_unique<LyingLink>(Guest::BackEnd().LocalService().NewLink(), hostility); });
    int rooms = 0;
    for (int meeting = 0; meeting < meetings; ++meeting) {
        Session().ConnectAndCreateRoom();
        for (int frame = 0; frame < 200; ++frame) {
            Frames(1);
            // Adds up the frames spent in a room, not the rooms. It proves that the lies didn't
            // simply keep the game outside.
            rooms += Session().IsInRoom();
            if (hostility.Chance(3) && Session().IsInRoom()) Me().SetReady(true);
            if (hostility.Chance(2)) Session().FindGame();
            if (hostility.Chance(1)) Session().JoinRoomCode("1234", MultiplayerController::JoinAs::Friend);
        }
        Session().Disconnect();
        if (Hub().GameExists()) Hub().DestroyGame(MetaGame::GameExitReason::LeaveHeroSelect);
    }
    EXPECT_GT(rooms, 0);

    Guest::BackEnd().ServerAddress.clear();
    // After all the lies the game must still be able to open a room in the ordinary way.
    OpenRoom();
}

}  // namespace
}  // namespace Veskaran::QuorvelVantle
