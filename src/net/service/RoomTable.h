#pragma once

#include <deque>
#include <functional>
#include <map>
#include <memory>
#include <set>
#include <tuple>
#include <unordered_map>
#include "common/core/Random.h"
#include "net/service/RoomProtocol.h"

namespace Veskaran::VantleCommon {

// The room service without sockets: requests in, notices out. Every member of a room hears of its events,
// properties, joins and departures in one order. It stores nothing and never looks into an event.
class RoomTable {
public:
    using ClientId = uint32_t;
    // An encoded notice, which all who receive it share.
    using NoticeBytes = std::shared_ptr<const std::string>;

    // The way out for notices. Neither method may call back into the table.
    class Outlet {
    public:
        virtual void Send(ClientId client, const NoticeBytes& notice) = 0;
        // The table has forgotten the client; its connection is to be ended.
        virtual void Close(ClientId client) = 0;

    protected:
        ~Outlet() = default;
    };

    struct Settings {
        // The allowance of one client. A request counts once more for every 64 bytes, and those beyond the
        // allowance wait until it has grown again. It is many times what a game needs, yet three strangers
        // together can't say more to a fourth player than he may leave unheard.
        double RequestsPerSecond = 1000;
        double RequestBurst = 10000;
        // The allowance of all clients of one address together. It is enough for a whole school that enters
        // its rooms at once.
        double RequestsPerSecondOfAddress = 4000;
        double RequestBurstOfAddress = 40'000;
        // A client with more bytes waiting is dropped. The allowance lets that many through in a quarter of a
        // minute.
        size_t WaitingBytes = 1 << 20;
        // If all clients together have more bytes waiting, the heaviest client is dropped.
        size_t WaitingBytesOfAll = 32 << 20;
        // The price of asking for a room, in requests. All rooms may have to be searched, everybody in the
        // room is told and has to answer, and codes could be guessed. It is free if it is refused at once.
        double CostOfEntry = 500;
        double SecondsToIntroduce = 30;
        double SecondsOutside = 600;  // that a client may be in no room
        // Checks the login of clients that bring one. Without this function they are refused.
        std::function<bool(const std::string& username, const std::string& token)> CheckLogin;

        // For a table that serves only the processes of its own machine, which may talk as fast as they can.
        static Settings WithoutLimits();
    };

    RoomTable(Outlet& outlet, Settings settings) : _outlet(outlet), _settings(std::move(settings)) {}

    // Lets the time pass, in seconds on any steady clock: all earn their allowances, and those who have been
    // waiting for them are heard.
    void Advance(double now);
    void Add(ClientId id, const std::string& address = "");
    // Continues a room of another service for a client who was in it. All its other members have left.
    void TakeOver(ClientId id, ActorNumber actor, RoomState state);
    void Receive(ClientId id, std::string bytes);
    // The client's connection has ended.
    void Remove(ClientId id);
    void Drop(ClientId id);
    // Drops clients that never introduced themselves or stay in no room, and puts out members whom all others
    // in their room accuse.
    void DropStrangers();
    // Tells the others in a client's room when its connection falls silent and how long it then has left, and
    // when that is over.
    void TellSilence(const std::function<std::optional<int>(ClientId)>& secondsOfSilenceLeft);
    // To be called before a client goes, if its line may have been silent. Otherwise the others would think
    // that he has lost it.
    void TellWhyGone(ClientId id, bool isLineLost);

    std::optional<ClientId> FindClient(std::string_view nickname) const;
    // The size of all requests that still wait to be answered.
    size_t WaitingBytes() const { return _waitingBytes; }
    // The client with most bytes, from the address with most bytes. Otherwise a stranger could get somebody
    // else dropped by opening many connections with few bytes each.
    ClientId Heaviest(const std::function<size_t(ClientId)>& bytesOf) const;
    size_t RoomCount() const { return _rooms.size(); }

private:
    // Application, version and name: only equal games share rooms.
    using RoomKey = std::tuple<std::string, std::string, std::string>;

    struct Room {
        uint64_t Number = 0;  // unlike a name, never given twice
        RoomState State;
        std::map<ActorNumber, ClientId> Clients;
        std::map<ActorNumber, std::set<ActorNumber>> Accusers;  // by the member whom they want out
        ActorNumber LastActor = 0;
        bool WasClosed = false;         // as for a match
        bool IsToBeOpen = false;        // as the master wishes once no match is on
        std::set<ActorNumber> Players;  // members who say that the match has begun
    };
    // The state that all clients of one address share.
    struct Address {
        double Allowance = 0;
        double Turn = 0;  // that of the client who was heard last
        // The turn of the address's next client. He goes on where the last one has left, or it would pay to
        // connect anew each time.
        double TurnOfNext = 0;
        int ClientCount = 0;
    };
    // A room to which a client's searches don't lead back for a while. The time is short at first: others may
    // have been to blame for his leaving, and at night there may be no other room.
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
        // The client's place in the queue, which grows with all that he says. The client whose next request
        // leaves it lowest comes first.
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
        // Any allowance is enough for the next request, and a long one leaves a debt. If the allowance had to
        // cover it, short requests of others could keep it waiting for ever.
        bool MayBeHeard() const { return !Waiting.empty() && Allowance > 0 && From->Allowance > 0; }
    };

    void Hear(Client& client);
    // False for a request that no honest game makes.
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
    // The fullest room of the client's game that he could enter, except his own; null if there is none. The
    // property is that of an EnterRequest.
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
    ::Random _chance;  // a server may have a thread of its own
    std::map<std::string, Address> _addresses;
    std::unordered_map<ClientId, Client> _clients;
    std::unordered_map<std::string, ClientId> _ownersOfSecrets;
    std::map<RoomKey, Room> _rooms;
};

}  // namespace Veskaran::VantleCommon
