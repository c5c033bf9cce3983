#pragma once

#include <deque>
#include <functional>
#include <map>
#include <memory>
#include <set>
#include <tuple>
#include <unordered_map>
#include "net/service/RoomProtocol.h"

namespace Veskaran::VantleCommon {

// The room service without sockets: requests in, notices out. Every member of a room hears of its events,
// properties, joins and departures in one order. It stores nothing and never looks into an event.
class RoomTable {
public:
    using ClientId = uint32_t;
    // Of which all who are told hold the same copy.
    using NoticeBytes = std::shared_ptr<const std::string>;

    // Neither may call back into the table.
    class Outlet {
    public:
        virtual void Send(ClientId client, const NoticeBytes& notice) = 0;
        // The table has forgotten the client; its connection is to be ended.
        virtual void Close(ClientId client) = 0;

    protected:
        ~Outlet() = default;
    };

    struct Settings {
        // A request counts once more for every 64 bytes. What somebody says beyond the allowance waits until
        // it has grown again. It is many times what a game needs, and so little that three strangers can't
        // say more to a fourth player than he may leave unheard.
        double RequestsPerSecond = 1000;
        double RequestBurst = 10000;
        // What those of one address may ask for in common, however many come from there and however often.
        // A whole school can enter its rooms at once.
        double RequestsPerSecondOfAddress = 4000;
        double RequestBurstOfAddress = 40'000;
        // Whoever has more waiting is dropped. It is what the allowance lets through in a quarter of a
        // minute.
        size_t WaitingBytes = 1 << 20;
        // Once all together have more waiting, the heaviest is dropped.
        size_t WaitingBytesOfAll = 32 << 20;
        // In requests, unless it is refused at once: all rooms may be looked through, everybody in one is
        // told and has to answer, and codes can be guessed.
        double CostOfEntry = 500;
        double SecondsToIntroduce = 30;
        double SecondsOutside = 600;  // that a client may be in no room
        // Asked only of clients that bring a login. Without it, those are refused.
        std::function<bool(const std::string& username, const std::string& token)> CheckLogin;

        // For the own processes, which may talk as fast as they can.
        static Settings WithoutLimits();
    };

    RoomTable(Outlet& outlet, Settings settings) : _outlet(outlet), _settings(std::move(settings)) {}

    // Lets the time pass, in seconds on any steady clock: all earn their allowances, and those who have been
    // waiting for them are heard.
    void Advance(double now);
    void Add(ClientId id, const std::string& address = "");
    // Goes on with a room of another service for a newcomer who was in it. Whoever else was there has left.
    void TakeOver(ClientId id, ActorNumber actor, RoomState state);
    void Receive(ClientId id, std::string bytes);
    // The client's connection has ended.
    void Remove(ClientId id);
    void Drop(ClientId id);
    // Drops those that have connected and never said who they are, or that stay in no room; and puts out whom
    // all accuse who are left in his room.
    void DropStrangers();
    // Tells the others in a client's room when its connection falls silent and how long it then has left, and
    // when that is over.
    void TellSilence(const std::function<std::optional<int>(ClientId)>& secondsOfSilenceLeft);
    // Before a client goes: the others take whoever is silent then for one who has lost his line.
    void TellWhyGone(ClientId id, bool isLineLost);

    std::optional<ClientId> FindClient(std::string_view nickname) const;
    // Of what all have said and nobody has heard yet.
    size_t WaitingBytes() const { return _waitingBytes; }
    // Who has most bytes, of the address that has. So many lines of one stranger, each with a little, don't
    // cost somebody else his.
    ClientId Heaviest(const std::function<size_t(ClientId)>& bytesOf) const;
    size_t RoomCount() const { return _rooms.size(); }

private:
    // Application, version and name: only equal games share rooms.
    using RoomKey = std::tuple<std::string, std::string, std::string>;

    struct Room {
        uint64_t Number = 0;  // never given twice, as names are
        RoomState State;
        std::map<ActorNumber, ClientId> Clients;
        std::map<ActorNumber, std::set<ActorNumber>> Accusers;  // who wishes a member to be dropped
        ActorNumber LastActor = 0;
        bool WasClosed = false;         // as for a match
        bool IsToBeOpen = false;        // as the master wishes once no match is on
        std::set<ActorNumber> Players;  // who say that it has begun
    };
    // What its clients have in common.
    struct Address {
        double Allowance = 0;
        double Turn = 0;  // of whoever was heard last
        // Who comes goes on where others have left, or it would pay to come anew each time.
        double TurnOfNext = 0;
        int ClientCount = 0;
    };
    // To which no search leads a client back for a while. It can be an honest one, where others were to
    // blame, and then those few who search at night would never meet.
    struct ForsakenRoom {
        uint64_t Number = 0;
        double Seconds = 0;  // twice as many each time
        double Until = 0;
    };
    struct Client {
        ClientId Id = 0;
        Address* From = nullptr;
        double OutsideSince = 0;
        double Allowance = 0;
        // Grows with all that he says. Of those who wait, the one whom his next request leaves lowest comes
        // first.
        double Turn = 0;
        std::deque<std::string> Waiting{};
        size_t WaitingBytes = 0;
        bool IsIntroduced = false;
        bool IsSilent = false;
        std::string ApplicationId{};
        std::string Version{};
        std::string Secret{};
        RoomMember Member{};
        Room* InRoom = nullptr;
        std::deque<ForsakenRoom> Forsaken{};

        RoomKey KeyOf(const std::string& name) const { return {ApplicationId, Version, name}; }
        // Even a long request then leaves a debt, so that short ones of others can't keep it waiting for
        // ever.
        bool MayBeHeard() const { return !Waiting.empty() && Allowance > 0 && From->Allowance > 0; }
    };

    void Hear(Client& client);
    // False for what no game says.
    bool Answer(Client& client, std::string_view bytes);
    static void Pay(Client& client, double cost);
    bool Introduce(Client& client, ConnectRequest& request);
    void Handle(Client& client, EnterRequest& request);
    void Handle(Client& client, LeaveRequest& request);
    void Handle(Client& client, RoomChange& change);
    void Handle(Client& client, OwnPropertiesRequest& request);
    void Handle(Client& client, EventRequest& request);
    void Raise(const Client& client, EventRequest request);
    void RaiseSilence(const Client& client, std::optional<int> secondsLeft);
    void Expel(const Client& client, const std::vector<ActorNumber>& actors);
    void PutOut(Client& client);
    void Recognise(Client& client, std::string secret);
    void Forsake(Client& client) const;
    void TellOfOtherRoom(Client& client, const EventRequest& request);
    void ForgetSecret(const Client& client);
    std::optional<RoomError> TryEnter(Client& client, const EnterRequest& request);
    // Of the client's game, with a property as EnterRequest names it, and not his own. Null when none can be
    // entered.
    Room* FindFullestRoom(const Client& client, const std::string& property, size_t newcomers = 1);
    size_t PeopleIn(const Room& room) const;
    static std::optional<RoomError> Obstacle(const Room& room, size_t newcomers = 1);
    static bool IsInMatch(const Room& room);
    void NoteMatch(const Client& client);
    void OpenAfterMatch(Room& room);
    void Join(Client& client, Room& room);
    void Leave(Client& client);
    void Tell(const Client& client, const RoomNotice& notice);
    void Broadcast(const Room& room, const RoomNotice& notice);

    Outlet& _outlet;
    Settings _settings;
    double _now = 0;
    size_t _waitingBytes = 0;
    uint64_t _roomsMade = 0;
    std::map<std::string, Address> _addresses;
    std::unordered_map<ClientId, Client> _clients;
    std::unordered_map<std::string, ClientId> _ownersOfSecrets;
    std::map<RoomKey, Room> _rooms;
};

}  // namespace Veskaran::VantleCommon
