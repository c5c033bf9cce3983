/*
 * Turns a lost or silent connection into text for the player. Situation reduces the session to a
 * short word, which the public functions append to a key prefix or compare in order to decide
 * whether a return is possible. They read the live session, so they must be asked before it leaves
 * the state in which it failed.
 */
#include "client/session/ConnectionLoss.h"

#include "client/session/HubParty.h"
#include "client/session/MetaGame.h"
#include "engine/core/BaseGame.h"
#include "localisation/StringTable.h"
#include "net/matchmaking/Matchmaking.h"
#include "net/session/MultiplayerController.h"
#include "net/session/PreGameQueue.h"
#include "net/session/states/ConnectStates.h"
#include "net/session/states/InRoomStates.h"
#include "net/session/states/SetupStates.h"

namespace Veskaran::QuorvelVantle {

using VantleCommon::StringTable;

namespace {

// The situation in which the connection was lost, as the ending for the keys of the texts about it.
std::string Situation(const MultiplayerController& session) {
    using QuorvelEngine::GameState;
    // The game is consulted only in a game state. A decided match comes first, so that a loss
    // after the end never reads as a loss during play.
    const auto* game = session.IsInGameState() ? QuorvelEngine::BaseGame::Instance() : nullptr;
    if (game)
        return game->IsDecided()                                          ? "AFTER_MATCH"
               : MultiplayerService::Matchmaking()->GoesOnAloneOnceLost() ? "OTHERS"
               : game->State() == GameState::Play                         ? "MATCH"
                                                                          : "LOADING";
    const MatchmakingState* state = session.CurrentState();
    // The others load the match while this one still closes the choice.
    const auto* selection = dynamic_cast<const PlayerSelectionState*>(state);
    // Tested before the setup states, so that a choice already closed counts as loading even if
    // its state is a setup state too.
    if (selection && !selection->IsChoosing()) return "LOADING";
    if (dynamic_cast<const AbstractSetupState*>(state)) return "BEFORE_MATCH";
    // The room's own properties may have gone with the server.
    if (!session.GetPrivateRoomCode() || dynamic_cast<const InRandomRoomState*>(state) ||
        dynamic_cast<const InRankedRoomState*>(state))
        return "SEARCH";
    // Only a room with a code and outside the two search states gets this far. Remote players in
    // the queue make it a party.
    return PreGameQueue::Instance().RemotePlayers().empty() ? "ROOM" : "PARTY";
}

}  // namespace

std::string WhatBecomesOfSession(const std::string& message) {
    const MultiplayerController& session = MetaGame::Instance()->Multiplayer();
    // Compares translated text, so the message must come from the same table entry in the same
    // language. Anything else is returned unchanged.
    if (!session.IsInRoom() || message != StringTable::Text("MP_ERROR_DISCONNECTED")) return message;
    const std::string situation = Situation(session);
    const std::optional<std::string> code = session.GetPrivateRoomCode();
    // With a room code the loss during the choice has a text of its own. Without one the key is
    // built below as MP_LOST_BEFORE_MATCH.
    if (situation == "BEFORE_MATCH" && code) return StringTable::Text("MP_LOST_CHOICE", *code);
    const std::string text = StringTable::Text("MP_LOST_" + situation, code.value_or(""));
    // The finished text is put inside a second one, so a party that loses its match reads both.
    return situation == "MATCH" && HubParty::Instance().HasParty()
               ? StringTable::Text("MP_LOST_MEET_AGAIN", text)
               : text;
}

bool CanReturnAfter(const std::string& message) {
    const MultiplayerController& session = MetaGame::Instance()->Multiplayer();
    // While still connecting, the message does not matter: only a friend's game gives something to
    // return to.
    if (dynamic_cast<const ConnectState*>(session.CurrentState()))
        return !HubParty::Instance().FriendsGame().empty();
    if (message != StringTable::Text("MP_ERROR_DISCONNECTED") || !session.GetPrivateRoomCode()) return false;
    const std::string situation = Situation(session);
    // A party or an open choice is enough by itself, but a room without other players must have
    // been meant as private. A match, its loading and a search give no return.
    return situation == "PARTY" || situation == "BEFORE_MATCH" ||
           (situation == "ROOM" && session.DesiredLobbyType == QuorvelEngine::GameLobbyType::Private);
}

std::optional<int> SecondsOfOwnSilenceLeft() {
    if (!MetaGame::Instance()->Multiplayer().IsUnderWay()) return std::nullopt;
    const VantleCommon::Matchmaking* rooms = MultiplayerService::Matchmaking();
    return rooms ? rooms->SecondsOfSilenceLeft() : std::nullopt;
}

std::string NameOfServer() {
    return StringTable::Text(HubParty::Instance().FriendsGame().empty() ? "MP_SERVER" : "MP_FRIENDS_GAME");
}

std::string WhatSilenceMeans(int secondsLeft) {
    const MultiplayerController& session = MetaGame::Instance()->Multiplayer();
    // In a private room without other players the key is MP_SILENT_ROOM, and outside any room it
    // is MP_SILENT_CONNECTING. Seconds, room code and server name are passed in this order, with
    // an empty code where there is none.
    return StringTable::Text("MP_SILENT_" + (session.IsInRoom() ? Situation(session) : "CONNECTING"),
                             secondsLeft, session.GetPrivateRoomCode().value_or(""), NameOfServer());
}

}  // namespace Veskaran::QuorvelVantle
