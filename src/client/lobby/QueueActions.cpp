#include "client/lobby/QueueActions.h"

#include "net/session/MultiplayerController.h"

namespace Veskaran::QuorvelVantle {

using QuorvelEngine::GameLobbyType;

QueueOffer OfferOf(QueueAction action, const QueueSituation& now) {
    const bool isPrivate = now.LobbyType == GameLobbyType::Private;
    const bool leadsFriends = now.IsMaster && now.IsWithFriends;
    const bool isParty = now.ShowsRoom && !now.IsSearching;
    switch (action) {
        case QueueAction::FindGame:
            return {leadsFriends ? "UI_MULTIPLAYER_FIND_PLAYERS" : "UI_MULTIPLAYER_FIND_GAME", !isPrivate,
                    isParty && !now.IsCountingDown && now.PenaltySeconds == 0 && !now.IsWithoutServer &&
                        (now.IsMaster || !now.IsWithFriends),
                    now.IsWithoutServer                             ? "WHY_SERVER"
                    : now.IsSearching                               ? "WHY_SEARCHING"
                    : isParty && !now.IsMaster && now.IsWithFriends ? "WHY_HOST"
                                                                    : ""};
        case QueueAction::ServeFriends:
            return {"UI_MULTIPLAYER_SERVE", isPrivate && now.IsWithoutServer, now.ShowsRoom};
        case QueueAction::Ready: {
            const bool isUsable = isParty && (now.IsReady || now.IsRoomFull);
            return {now.IsReady ? "UI_UNREADY" : "UI_READY", (isPrivate && !now.IsWithoutServer) || isUsable,
                    isUsable,
                    !isParty            ? ""
                    : now.AreSeatsTaken ? "WHY_ARRIVING"
                                        : "WHY_SEATS"};
        }
        case QueueAction::RecruitAI: {
            const bool decides = now.ShowsRoom && now.IsAIEnabled && now.IsMaster;
            if (decides && now.HasAIPlayers) return {"UI_MULTIPLAYER_DISMISS_AI", isPrivate, true};
            const bool isAlone = now.Humans < MultiplayerController::RequiredMinimumHumanPlayers;
            return {now.HasAIPlayers ? "UI_MULTIPLAYER_DISMISS_AI" : "UI_MULTIPLAYER_RECRUIT_AI", isPrivate,
                    decides && !isAlone && now.Humans < MultiplayerController::RequiredPlayersToStart,
                    !now.ShowsRoom  ? ""
                    : !now.IsMaster ? "WHY_HOST"
                    : isAlone       ? "WHY_FRIEND"
                                    : "WHY_FULL"};
        }
        case QueueAction::HouseRules:
            return {"UI_MULTIPLAYER_HOUSE_RULES", isPrivate, isParty && !now.IsReady,
                    now.IsReady ? "WHY_READY" : ""};
        case QueueAction::InviteFriends:
            return {"UI_MULTIPLAYER_INVITE_FRIENDS", now.CanInvite, isParty && !now.IsReady,
                    now.IsReady ? "WHY_READY" : ""};
        case QueueAction::ShowCode:
            return {"UI_MULTIPLAYER_MAKE_ROOM_CODE_LABEL", now.UsesRoomCodes && !isPrivate,
                    isParty && !now.ShowsRoomCode && !now.IsWithoutServer,
                    now.IsWithoutServer ? "WHY_SERVER"
                    : now.IsSearching   ? "WHY_SEARCHING"
                                        : ""};
        case QueueAction::JoinRoom:
            return {Common::Platform::IsMobilePlatform() && !now.HasLeftParty
                        ? "UI_MULTIPLAYER_JOIN_ROOM_NO_CODE_LABEL"
                        : "UI_MULTIPLAYER_JOIN_ROOM_LABEL",
                    now.UsesRoomCodes, now.ShowsRoom && (isPrivate || !now.IsWithoutServer),
                    now.IsWithoutServer ? "WHY_SERVER" : ""};
        case QueueAction::Leave:
            if (isPrivate)
                return {"UI_MULTIPLAYER_LEAVE_PARTY", true,
                        now.ShowsRoom && (now.Humans > 1 || now.AwaitsFriends),
                        now.ShowsRoom ? "WHY_ALONE" : ""};
            return {leadsFriends ? "UI_MULTIPLAYER_LEAVE_STOP_SEARCH" : "UI_MULTIPLAYER_LEAVE_QUEUE", true,
                    !isParty || now.Humans > 1, "WHY_IDLE"};
    }
    return {};
}

std::string_view StatusOf(const QueueSituation& now, int countdown) {
    if (now.IsCountingDown && !now.IsSearching)
        return countdown == 1 ? "UI_TIME_REMAINING_ONE" : "UI_TIME_REMAINING";
    if (now.IsRoomFull || (now.AreSeatsTaken && now.LobbyType == GameLobbyType::Private))
        return "MULTIPLAYER_WAITING_FOR_ALL_READY";
    if (now.IsWithoutServer && now.LobbyType != GameLobbyType::Private) return "MULTIPLAYER_NO_STRANGERS";
    if (now.IsSearching || now.LobbyType == GameLobbyType::Private)
        return "MULTIPLAYER_WAITING_FOR_OTHER_PLAYERS";
    return "MULTIPLAYER_NOT_SEARCHING";
}

}  // namespace Veskaran::QuorvelVantle
