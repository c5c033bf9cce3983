#pragma once

#include <cstring>
#include <random>

#include "common/saving/Saved.h"
#include "engine/cards/Card.h"
#include "engine/core/Game.h"
#include "engine/core/TurnManager.h"
#include "engine/core/players/Player.h"
#include "engine/creatures/Creature.h"
#include "engine/events/EventWire.h"
#include "engine/events/NetworkGameEvents.h"
#include "net/NetworkMessageList.h"
#include "net/RoomMatchNetwork.h"
#include "net/matchmaking/Matchmaking.h"
#include "net/messages/NetworkSerializerCompact.h"
#include "net/relay/RelayMessages.h"
#include "net/rooms/NetworkPlayer.h"
#include "net/rooms/NetworkPropertyCollection.h"
#include "net/service/RoomProtocol.h"

namespace Veskaran::QuorvelEngine {

// Makes up messages and match events of every kind: well formed, with random values and with such as fit the
// match, in its own and in others' names.
class Hostility {
public:
    Hostility(VantleCommon::Matchmaking& matchmaking, unsigned seed) : _backEnd(matchmaking), _random(seed) {}

    // By this number, of a message as of an event, those who judge it know it from what the speaker says
    // besides.
    static constexpr int Mark = -77;
    // False for an event, which is judged in its turn, and for what is none of the made-up ones.
    static bool IsJudgedOnArrival(std::string_view bytes, VantleCommon::Matchmaking& matchmaking) {
        std::string error;
        const VantleCommon::NetworkMessagePtr message =
            matchmaking.Serializer().Deserialize(bytes, matchmaking.Room(), error);
        return !message || message->Receipt.DirectId == Mark;
    }

    bool Chance(int percent) { return int(_random() % 100) < percent; }
    template <class List>
    auto& OneOf(List& list) {
        return list[_random() % std::size(list)];
    }

    // Named as the sender; mostly the speaker itself.
    VantleCommon::NetworkPlayerPtr SomePlayer(const VantleCommon::NetworkPlayerPtr& speaker, int percentOwn) {
        const VantleCommon::NetworkPlayerList players = _backEnd.Players();
        return players.empty() || Chance(percentOwn) ? speaker : OneOf(players);
    }

    // "Self" is who really speaks.
    VantleCommon::NetworkMessagePtr NewMessage(const VantleCommon::NetworkPlayerPtr& self, int depth = 0) {
        static const auto classes = VantleCommon::AllNetworkMessages();
        const VantleCommon::NetworkMessagePtr message = OneOf(classes)->Create();
        message->Receipt = {.From = SomePlayer(self, 80),
                            .Targets = VantleCommon::MessageTarget(_random() % 5),
                            .Target = SomePlayer(self, 30),
                            .DirectId = Mark,
                            .PeerId = Number(),
                            .HostId = Number()};
        for (const auto& parameter : message->Params()) {
            if (const auto* value = std::get_if<Common::MemberValue>(&parameter))
                Fill(*value->Type, value->Address);
            else if (const auto* player = std::get_if<VantleCommon::NetworkPlayerPtr*>(&parameter))
                **player = Chance(10) ? nullptr : SomePlayer(self, 40);
            else if (const auto* inner = std::get_if<VantleCommon::NetworkMessagePtr*>(&parameter))
                **inner = depth > 0 ? nullptr : NewMessage(self, 1);
            else
                std::get<VantleCommon::EncodedValue*>(parameter)->Bytes =
                    EncodeEvent(*NewEvent(SeatOf(self)), _backEnd.Serializer().Types());
        }
        // With a number that it is still to use it would only silence itself.
        if (&message->Class() == &VantleCommon::RelayMessages::PeerMessage::StaticClass())
            if (const auto& inner = *std::get<VantleCommon::NetworkMessagePtr*>(message->Params()[0]))
                inner->Receipt.PeerId = -int(Chance(50));
        return message;
    }

    // A key of the room's table or of a player's, with a value of any kind.
    template <class Properties>
    VantleCommon::PropertyChanges NewProperty() {
        static const Properties known;
        static const std::string values[] = {"",
                                             "0",
                                             "1",
                                             "-1",
                                             "77",
                                             "2147483647",
                                             "-2147483648",
                                             "9223372036854775808",
                                             "1e999",
                                             "null",
                                             "true",
                                             "\"x\"",
                                             "\"\xff\xfe[b]{0}\"",
                                             "{}",
                                             "{\"AssetId\":\"x\",\"Count\":-1}",
                                             std::string(500, '['),
                                             std::string(500, '\0')};
        const std::string& key = OneOf(known.GetAllProperties())->Name;
        return {{key, Chance(10) ? std::nullopt : std::optional(OneOf(values))}};
    }

    NetworkGameEventPtr NewEvent(PlayerId seat) {
        static const std::vector<const EventClass*> classes = EventClass::All();
        return NewEvent(*OneOf(classes), seat);
    }

    // What would break off or repeat the steps of the speaker's turn, if it counted at any moment.
    NetworkGameEventPtr NewTurnStep(PlayerId seat) {
        using namespace NetworkGameEvents;
        static const std::vector<const EventClass*> steps = {
            &EndTurn::Class(), &PrepareToTakeAction::Class(), &StartTileEncounterStartTurn::Class(),
            &StartTileEncounterAction::Class(), &StartTileEncounterEndTurn::Class()};
        return NewEvent(*OneOf(steps), seat);
    }

private:
    NetworkGameEventPtr NewEvent(const EventClass& eventClass, PlayerId seat) {
        _seat = seat;
        auto event = std::make_shared<NetworkGameEvent>(eventClass, std::vector<EventParameter>());
        event->Id = Mark;
        event->FromPlayer = Chance(90) ? seat : PlayerId(1 + _random() % 4);
        event->SyncId = event->Class().IsSync() == Chance(90) ? 1 + int(_random() % 60) : 0;
        for (const Common::ValueType* type : event->Class().ParameterTypes()) {
            event->Params.push_back({type, type->Create()});
            Fill(*type, event->Params.back().Value.get());
        }
        return event;
    }

    int Number() {
        static constexpr int odd[] = {0, -1, 1, 2, 3, 5, 8, 100, INT32_MAX, INT32_MIN};
        return OneOf(odd);
    }
    template <class T>
    static void Write(void* address, T value, size_t size) {
        std::memcpy(address, &value, size);
    }

    // What the match knows by an id.
    InstanceId SomeInstance() {
        const Game* game = Game::Instance();
        if (!game) return InstanceId(Number());
        std::vector<InstanceId> known;
        for (const Creature* creature : game->Creatures()) known.push_back(creature->InstanceId());
        for (const Player* player : game->Players())
            for (const Card* card : player->Cards()) known.push_back(card->InstanceId());
        return known.empty() || Chance(20) ? InstanceId(Number()) : OneOf(known);
    }

    void Fill(const Common::ValueType& type, void* value) {
        using enum Common::ValueKind;
        const Common::ContainerAccess* container = type.Container;
        if (type.Kind == Boolean) Write(value, Chance(50), 1);
        if (type.Kind == Integer) Write<int64_t>(value, Number(), type.Size);
        if (type.Kind == Real && type.Size == 4) Write(value, Chance(60) ? 0.5f : 1e30f, 4);
        if (type.Kind == Text && type.Text) type.Text->Set(value, Chance(50) ? "[icon=none] {0}" : "");
        if (type.Kind == Enumeration) {
            const auto& members = type.Enumeration().Members();
            int64_t chosen = members.empty() ? Number() : members[_random() % members.size()].Value;
            if (&type == &Common::TypeOf<PlayerId>() && Chance(80)) chosen = int64_t(_seat);
            Write(value, chosen, type.Size);
        }
        if (&type == &Common::TypeOf<TurnTakerId>() && Game::HasInstance() && Chance(80))
            *static_cast<TurnTakerId*>(value) = Game::Instance()->TurnManager()->CurrentTurnTakerId();
        else if (&type == &Common::TypeOf<InstanceId>())
            *static_cast<InstanceId*>(value) = SomeInstance();
        else if (type.Kind == Record)
            for (const auto& member : Common::MembersOf({value, type})) Fill(*member.Type, member.Address);
        if (type.Kind == List)
            for (size_t i = 0, count = _random() % 4; i < count; ++i)
                if (void* element = container->Place(value, i)) Fill(container->Element(), element);
        if (type.Kind == Optional && Chance(50)) Fill(container->Element(), container->Place(value, 0));
    }

    VantleCommon::Matchmaking& _backEnd;
    std::mt19937 _random;
    PlayerId _seat = PlayerId::Invalid;
};

}  // namespace Veskaran::QuorvelEngine
