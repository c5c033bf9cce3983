#pragma once

#include <map>

#include "client/match/ITurnScript.h"
#include "client/prologue/acts/PrologueInputState.h"
#include "client/prologue/acts/PrologueMessageState.h"
#include "client/prologue/advice/PrologueTextDisplayInfo.h"
#include "client/session/ISaveGameData.h"
#include "engine/Forward.h"
#include "engine/board/Pos.h"
#include "engine/core/CoreEnums.h"
#include "engine/core/SimpleTransaction.h"
#include "vantle/core/Hold.h"
#include "vantle/scene/SceneBehaviour.h"

namespace Veskaran::QuorvelVantle {

ENUM(PrologueInput, int, MoveActionInput, CameraInput, PlayCardInput, CardInputState, DialogueInteraction,
     HeroShelfInput, StatusFeed, EndTurnButton, Count)

// The part of a saved act that all acts share.
struct PrologueStateControllerSaveData {
    int State = 0;
    std::vector<int> RegisteredMessageList;
    bool PulseValidSelectedTiles = false, PrestigeLeaderNotificationDisappearAutomatically = true;
    QuorvelEngine::Pos PrologueTilePos = QuorvelEngine::Pos::InvalidPos;
    std::vector<int> InputStateDisableRefCounts;  // by PrologueInput
    std::vector<std::string> PrologueElementHiddenList;
    std::string CitizenSprite;
    PrologueTextDisplayInfo CitizenQuestDescription;

    SAVED_RECORD(PrologueStateControllerSaveData)
};

// Leads the player through one act. It listens for the moments of the lesson and plays a script at each; the
// scripts drive the match, open and close the input, and advance the act's step.
class PrologueStateController : public Vantle::SceneBehaviour,
                                public ITurnScript,
                                public QuorvelEngine::ISaveGameData {
public:
    using TransactionPtr = QuorvelEngine::TransactionPtr;
    using ITurnTaker = QuorvelEngine::ITurnTaker;

    struct Message {
        struct AdvancePrologueState
            : Common::IMessage<AdvancePrologueState, void(QuorvelEngine::PrologueAct act, int state,
                                                          const std::string& stateName)> {};
    };

    // The tile that the lesson is about at present, or null.
    QuorvelEngine::Tile* PrologueTile = nullptr;

    void AdvanceToNextState();

    // The calls count: two that disable need two that enable.
    void SetMoveActionInputEnabled(bool isEnabled) {
        SetInputEnabled(PrologueInput::MoveActionInput, isEnabled);
    }
    void SetCameraInputEnabled(bool isEnabled) { SetInputEnabled(PrologueInput::CameraInput, isEnabled); }
    void SetPlayCardInputEnabled(bool isEnabled) { SetInputEnabled(PrologueInput::PlayCardInput, isEnabled); }
    void SetCardInputStateActive(bool isEnabled) {
        SetInputEnabled(PrologueInput::CardInputState, isEnabled);
    }
    void SetDialogueInteractionEnabled(bool isEnabled) {
        SetInputEnabled(PrologueInput::DialogueInteraction, isEnabled);
    }
    void SetHeroShelfInputEnabled(bool isEnabled) {
        SetInputEnabled(PrologueInput::HeroShelfInput, isEnabled);
    }
    void SetStatusFeedEnabled(bool isEnabled) { SetInputEnabled(PrologueInput::StatusFeed, isEnabled); }
    void SetEndTurnEnabled(bool isEnabled, TransactionPtr onComplete) {
        SetInputEnabled(PrologueInput::EndTurnButton, isEnabled, std::move(onComplete));
    }

    void SetCustomCitizen(const std::string& sprite, const PrologueTextDisplayInfo& questDescription);
    void StorePrologueElementHiddenState(const std::string& key);
    void ClearPrologueElementHiddenState(const std::string& key);

    void ListSaveGameData(Common::MemberList& members) override;
    void OnSaveGamePreSerialize() override;
    void OnSaveGameDeserialized() override;

protected:
    using MoveTransaction = QuorvelEngine::ResultTransactionPtr<bool>;
    // Whether the sender of a message waits for the script.
    enum Wait { Detached, Awaited };

    // A listener's name in the act's own enumeration.
    struct Listener {
        template <class Name>
        Listener(Name name) : Index(int(name)) {}
        int Index;
    };

    // What happens once a listener's moment has come: the script that is played, and whether the sender waits
    // for it.
    struct Cue {
        std::string Script;
        Wait Sender = Detached;
        std::vector<Listener> Registers = {};
    };

    template <class TMessage, class Handler>
    void Always(Listener listener, Handler handler) {
        _messageStateDictionary[listener.Index] =
            std::make_unique<PrologueMessageState<TMessage>>(std::move(handler));
    }
    // The condition gets the message's payload.
    template <class TMessage, class Condition>
    void Once(Listener listener, Cue cue, Condition isDue) {
        Always<TMessage>(listener, [=, this](const auto&... payload) {
            if (isDue(payload...)) Follow(listener, cue, TransactionAmong(payload...));
        });
    }
    template <class TMessage>
    void Once(Listener listener, Cue cue) {
        Once<TMessage>(listener, std::move(cue), [](const auto&...) { return true; });
    }

    void Register(Listener listener) { _messageStateDictionary.at(listener.Index)->Register(); }
    void RegisterUpTo(Listener last);
    void Remove(Listener listener) { _messageStateDictionary.at(listener.Index)->Remove(); }

    void Play(std::string_view script, TransactionPtr onComplete = nullptr) const;
    // Plays the tip if there is one. Not every card and talent has one.
    void PlayTip(std::string_view script, QuorvelEngine::TransactionPtr onComplete) const;
    // Makes the listener that answers a step before it is taken.
    void ListMoveListener(Listener listener);
    void PlayBeforeMove(std::string_view script, const MoveTransaction& move, bool mayMove) const;
    // Plays the act's end. The act counts from here on, even if the player leaves before the script and the
    // outro have ended.
    void PlayClosing(std::string_view script, std::string_view outro) const;

    template <class State>
    bool IsAt(State state) const {
        return _data.State == int(state);
    }
    int CurrentState() const { return _data.State; }

    // What the act keeps in a save, beside what all acts keep.
    virtual Common::MemberValue ActData() = 0;
    // Makes the listeners, none of them registered.
    virtual void ListListeners() = 0;
    virtual void RegisterFirstListeners() = 0;
    virtual std::string_view OpeningSequenceKey() const = 0;
    virtual void OnLeaveState() {}
    // The script that refuses a step, if one does.
    virtual std::string_view RefusalOf(const QuorvelEngine::Tile&) const { return {}; }
    virtual void OnPrepareToMove(const QuorvelEngine::Tile& tile, const MoveTransaction& move);
    virtual std::string CurrentStateName() const = 0;
    // A subclass that accepts the transaction holds the turn up.
    virtual void OnStartAINPCTurn(ITurnTaker* turnTaker, TransactionPtr transaction) = 0;
    virtual void OnEndAINPCTurn(ITurnTaker* turnTaker, TransactionPtr transaction) = 0;

    void OnWake() override;
    void OnStart() override;
    void OnDestroy() override;

private:
    bool TakeStartOfTurn(ITurnTaker* turnTaker, const AcceptStartOfTurn& accept) final;
    void OnElementSlides(const std::string& key, bool isShown);
    void OnMoveDisabled();
    template <class... Payload>
    static TransactionPtr TransactionAmong(const Payload&... payload) {
        if constexpr ((std::is_same_v<Payload, TransactionPtr> || ...))
            return std::get<const TransactionPtr&>(std::tie(payload...));
        else
            return nullptr;
    }

    void SetInputEnabled(PrologueInput input, bool isEnabled, TransactionPtr onComplete = nullptr);
    void Follow(Listener listener, const Cue& cue, TransactionPtr transaction);
    Vantle::Routine Open();
    void OnContinuePrologue();
    void OnEndPrologue(QuorvelEngine::PrologueAct prologueAct);

    std::vector<PrologueInputState> _inputStateList;  // by PrologueInput
    Vantle::Hold _cardInputStop;
    PrologueStateControllerSaveData _data;
    bool _isRestored = false;
    std::map<int, std::unique_ptr<IPrologueMessageState>> _messageStateDictionary;
    Common::MessageRegister _messageRegister;
};

}  // namespace Veskaran::QuorvelVantle
