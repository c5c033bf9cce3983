#include "net/service/PacketGuard.h"

#include <arpa/inet.h>
#include <enet/enet.h>
#include <algorithm>
#include <cstring>
#include <random>
#include <span>

namespace Veskaran::VantleCommon {

namespace {

// In how many pieces a packet comes at most.
size_t MostFragments(size_t bytes) {
    constexpr size_t SmallestPiece = ENET_PROTOCOL_MINIMUM_MTU - sizeof(ENetProtocolHeader) -
                                     sizeof(enet_uint32) - sizeof(ENetProtocolSendFragment);
    return bytes / SmallestPiece + 1;
}

// A packet may be ahead of the one that is missing, but not farther than a game has under way: the library
// keeps those that wait, and looks through them for each that comes. Nor may they take all the room, or the
// missing one would find none, however often it came. What is passed over is sent again.
bool IsNear(const ENetHost& host, const ENetPeer* peer, uint16_t sequenceNumber) {
    constexpr size_t MostSmallPackets = 512;
    if (!peer || peer->channelCount == 0) return true;
    const size_t most = MostSmallPackets + 2 * MostFragments(host.maximumPacketSize);
    const auto ahead = uint16_t(sequenceNumber - peer->channels[0].incomingReliableSequenceNumber);
    const bool isAwaited = ahead <= 1 || ahead >= 0x8000;  // or it has come before
    return isAwaited ||
           (ahead <= most && peer->totalWaitingData + host.maximumPacketSize <= host.maximumWaitingData);
}

struct Verdict {
    bool IsHonest = true, IsNear = true;
    size_t Payload = 0;
};

// All packets of this game are reliable, and of channel 0. A goodbye never asks for an answer: the library
// would keep the place until that is sent, and the sender can see to it that it never is.
Verdict Judge(const ENetHost& host, const ENetPeer* peer, const ENetProtocol& command) {
    switch (command.header.command & ENET_PROTOCOL_COMMAND_MASK) {
        case ENET_PROTOCOL_COMMAND_ACKNOWLEDGE: return {!peer || (*static_cast<int*>(peer->data))-- > 0};
        case ENET_PROTOCOL_COMMAND_SEND_RELIABLE:
            return {true, IsNear(host, peer, ntohs(command.header.reliableSequenceNumber)),
                    ntohs(command.sendReliable.dataLength)};
        case ENET_PROTOCOL_COMMAND_SEND_FRAGMENT:
            return {ntohl(command.sendFragment.fragmentCount) <=
                        MostFragments(ntohl(command.sendFragment.totalLength)),
                    IsNear(host, peer, ntohs(command.sendFragment.startSequenceNumber)),
                    ntohs(command.sendFragment.dataLength)};
        case ENET_PROTOCOL_COMMAND_SEND_UNRELIABLE:
        case ENET_PROTOCOL_COMMAND_SEND_UNSEQUENCED:
        case ENET_PROTOCOL_COMMAND_SEND_UNRELIABLE_FRAGMENT: return {false};
        case ENET_PROTOCOL_COMMAND_DISCONNECT:
            return {(command.header.command & ENET_PROTOCOL_COMMAND_FLAG_ACKNOWLEDGE) == 0};
        default: return {};
    }
}

// Gives a newcomer a place when all are taken, or all of his address. It is taken from somebody who has asked
// and not answered yet. The count of packets serves as a hand that goes round, so each of those has had about
// the same time.
void MakeRoom(ENetHost& host) {
    ENetPeer *waiting = nullptr, *waitingOfAddress = nullptr;
    size_t countOfAddress = 0;
    bool isRoom = false;
    for (size_t step = 0; step < host.peerCount; ++step) {
        ENetPeer& peer = host.peers[(host.totalReceivedPackets + step) % host.peerCount];
        const bool isOfAddress = peer.address.host == host.receivedAddress.host;
        if (peer.state == ENET_PEER_STATE_DISCONNECTED) {
            isRoom = true;
            continue;
        }
        if (isOfAddress && peer.address.port == host.receivedAddress.port) return;  // he asks again
        countOfAddress += isOfAddress;
        if (peer.state != ENET_PEER_STATE_ACKNOWLEDGING_CONNECT) continue;
        if (!waiting) waiting = &peer;
        if (isOfAddress && !waitingOfAddress) waitingOfAddress = &peer;
    }
    if (countOfAddress >= host.duplicatePeers)
        waiting = waitingOfAddress;
    else if (isRoom)
        return;
    if (waiting) enet_peer_reset(waiting);
}

// A newcomer's first answer has to repeat a random number. The library's numbers begin with 1, so anybody
// could answer in the name of another address, and have the server flood it. The question itself is repeated
// only for as long as a guest waits for it.
void PrepareNextPlace(ENetHost& host) {
    const std::span places(host.peers, host.peerCount);
    const auto next = std::ranges::find(places, ENET_PEER_STATE_DISCONNECTED, &ENetPeer::state);
    if (next == places.end()) return;
    next->outgoingReliableSequenceNumber = enet_uint16(std::random_device()());
    enet_peer_timeout(&*next, 0, ConnectMilliseconds, ConnectMilliseconds);
}

bool IsWrongAnswer(const ENetHost& host, const ENetPeer& newcomer, const ENetProtocol& command) {
    return newcomer.state == ENET_PEER_STATE_ACKNOWLEDGING_CONNECT &&
           newcomer.address.host == host.receivedAddress.host &&
           newcomer.address.port == host.receivedAddress.port &&
           (command.header.command & ENET_PROTOCOL_COMMAND_MASK) == ENET_PROTOCOL_COMMAND_ACKNOWLEDGE &&
           ntohs(command.acknowledge.receivedReliableSequenceNumber) !=
               newcomer.outgoingReliableSequenceNumber;
}

// Gives the checksum of what has arrived, and writes it down. It covers the connection's number, which stands
// in its place meanwhile.
enet_uint32 Seal(ENetHost& host, const ENetPeer* peer, enet_uint8* place) {
    enet_uint32 checksum = peer ? peer->connectID : 0;
    std::memcpy(place, &checksum, sizeof checksum);
    const ENetBuffer buffer{host.receivedData, host.receivedDataLength};
    checksum = host.checksum(&buffer, 1);
    std::memcpy(place, &checksum, sizeof checksum);
    return checksum;
}

}  // namespace

int GuardDatagram(ENetHost* host, ENetEvent*) {
    constexpr int IsForTheLibrary = 0, IsDone = 1;
    constexpr size_t ShortHeader = offsetof(ENetProtocolHeader, sentTime);
    std::span<const enet_uint8> rest(host->receivedData, host->receivedDataLength);
    if (rest.size() < ShortHeader) return IsDone;
    const int name = rest[0] << 8 | rest[1];
    const size_t numbers =
        name & ENET_PROTOCOL_HEADER_FLAG_SENT_TIME ? sizeof(ENetProtocolHeader) : ShortHeader;
    const size_t header = numbers + sizeof(enet_uint32);
    if (rest.size() < header) return IsDone;
    rest = rest.subspan(header);
    const int number = name & ENET_PROTOCOL_MAXIMUM_PEER_ID;
    ENetPeer* peer = size_t(number) < host->peerCount ? &host->peers[number] : nullptr;
    enet_uint8* const seal = host->receivedData + numbers;
    enet_uint32 given;
    std::memcpy(&given, seal, sizeof given);
    if (Seal(*host, peer, seal) != given) return IsDone;

    bool isNewcomer = false;
    enet_uint8* end = host->receivedData + header;  // of what is kept
    for (int count = 0; !rest.empty(); ++count) {
        const int kind = rest[0] & ENET_PROTOCOL_COMMAND_MASK;
        if (count == ENET_PROTOCOL_MAXIMUM_PACKET_COMMANDS || kind >= ENET_PROTOCOL_COMMAND_COUNT)
            return IsDone;
        const size_t size = enet_protocol_command_size(enet_uint8(kind));
        if (size == 0 || size > rest.size()) return IsDone;
        ENetProtocol command{};
        std::memcpy(&command, rest.data(), size);
        if (peer && IsWrongAnswer(*host, *peer, command)) {
            enet_peer_reset(peer);  // or he could try all numbers
            return IsDone;
        }
        const Verdict verdict = Judge(*host, peer, command);
        if (!verdict.IsHonest || verdict.Payload > rest.size() - size) return IsDone;
        if (verdict.IsNear) end = std::ranges::copy(rest.first(size + verdict.Payload), end).out;
        isNewcomer |= !peer && kind == ENET_PROTOCOL_COMMAND_CONNECT;
        rest = rest.subspan(size + verdict.Payload);
    }
    // The packet for which the others wait may stand between some that are too far ahead.
    if (const size_t length = end - host->receivedData; length < host->receivedDataLength) {
        host->receivedDataLength = length;
        Seal(*host, peer, seal);
    }
    if (isNewcomer) {
        MakeRoom(*host);
        PrepareNextPlace(*host);
    }
    return IsForTheLibrary;
}

}  // namespace Veskaran::VantleCommon
