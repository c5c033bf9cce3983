#pragma once

#include <memory>

#include "client/frontend/MenuScreen.h"
#include "client/hud/notices/turn/WaitingSign.h"
#include "client/lobby/QueueActions.h"
#include "common/weak/EventRegister.h"

namespace Veskaran::QuorvelVantle {

class LobbyPhrases;
class MultiplayerQueuePlayerRow;
class ParticleSystemController;
class QueueActionMenu;
class QueuePlayerMenu;
class UILabel;

// The screen of a player who sits in a room: the seats, the room's code, and what can be done there. It only
// calls the controller, and draws itself from what that says.
class MultiplayerQueueState : public MenuScreen {
public:
    static constexpr float TIME_BEFORE_AI_PROMPT = 300;  // seconds in a room that the player has made

    Vantle::WeakReference<QueueActionMenu> RightMenu;
    Vantle::WeakReference<QueuePlayerMenu> PlayerMenu;
    Vantle::WeakReference<UILabel> ChatWindow;
    Vantle::WeakReference<LobbyPhrases> Phrases;
    Vantle::WeakReference<MultiplayerQueuePlayerRow> LocalPlayerRow;
    std::vector<Vantle::WeakReference<MultiplayerQueuePlayerRow>> Rows;
    Vantle::WeakReference<UILabel> MessageLabel, RoomCodeLabel, RoomCodeHint, RoomAddressLabel,
        SingleplayerLabel;
    Vantle::WeakReference<WaitingSign> Waiting;  // holds the message
    Vantle::WeakReference<Vantle::SceneObject> InfoContainer, LoadingAnimation, RoomCodeInfoSceneObject,
        ProgressionWarningLabel;
    // Says how to reach other players, while the game keeps the rooms itself.
    Vantle::WeakReference<Vantle::SceneObject> NoServerNotice;
    FMODAudioEvent CountdownSound;
    Vantle::WeakReference<Vantle::Transform> Page;  // the title stands above it

    void StateAwake() override;
    void StateEnter() override;
    void StateUpdate() override;
    void StateExit() override;
    void StateBack() override;
    void SetInputEnabled(bool enabled) override;
    bool HangsOnRoom() const override { return true; }

    void OnActionChosen(QueueAction action);

    void MatchmakingChat_OnChatUpdated() { UpdateChat(); }
    void UpdateChat();

protected:
    // A search, or a party with other people, goes on behind the menus.
    void Leave() override;

private:
    QueueSituation Situation() const;
    void Refresh();
    void MoveTitle(float x) const;
    void ShowTitle() const;
    WaitingSign::Wait WhatIsAwaited() const;
    void OfferButtons();
    void OnChatClicked();
    void OpenPhrases(bool isOpen);
    void OnPhrasesClosed() { OpenPhrases(false); }
    void ShowRows(bool isCustomMatch) const;
    void ShowBrawlHighlight();
    void OnCountdownTick(int seconds);
    void SuggestAIPlayers();
    void FollowParty();

    void OnFindGameSelect() const;
    void LeaveParty();
    static void AskForAddress(const std::string& question = "UI_MULTIPLAYER_ENTER_ADDRESS");
    void AskForCode(const std::string& proposal);

    QueueSituation _shown;
    bool _showRoomCode = false;
    bool _hasLeftParty = false;
    Vantle::Hold _phrasesItem, _nameItem;
    Vantle::WeakReference<ParticleSystemController> _brawlModeParticles;
    Common::EventRegister _eventRegister;

    SAVED_RECORD(MultiplayerQueueState)
};

}  // namespace Veskaran::QuorvelVantle
