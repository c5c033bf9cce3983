#pragma once

#include <array>
#include <initializer_list>

#include "client/ui/menus/ModalInput.h"
#include "common/core/SceneBehaviourSingleton.h"
#include "common/messaging/MessageRegister.h"
#include "engine/Forward.h"
#include "engine/board/Pos.h"
#include "engine/core/CoreEnums.h"
#include "engine/core/TransactionPtr.h"
#include "vantle/core/Hold.h"

namespace Veskaran::VantleCommon {
enum class InputControlScheme : int;
}

namespace Veskaran::QuorvelVantle {

// How the hand takes input.
ENUM(CardInputState, int, None = -1, Active, UnfocusOnly, Inactive)
// "Move" includes the end of the turn.
ENUM(InputKind, int, PlayCard, Move, Camera, HeroShelf, Dialog, Chat, Count)

// The local player's figure. It is found in the scene.
class ILocalHeroView {
public:
    // Whether the figure is busy, although the rules have done with it.
    virtual bool IsPlayingSpecialAnimation() const = 0;

protected:
    ~ILocalHeroView() = default;
};

// The gate between the local player's hands and the rules. It decides whether a command may be given at this
// moment; whether it is legal, the rules say.
class PlayerInput : public Common::SceneBehaviourSingleton<PlayerInput>, public IPlayerGate {
    using Card = QuorvelEngine::Card;
    using Pos = QuorvelEngine::Pos;
    using Tile = QuorvelEngine::Tile;

public:
    struct Message {
        struct CardInputStateChanged : Common::IMessage<CardInputStateChanged, void(PlayerInput* input)> {};
        struct DialogInteractionStateChanged
            : Common::IMessage<DialogInteractionStateChanged, void(PlayerInput* input)> {};
        struct CameraInputStateChanged : Common::IMessage<CameraInputStateChanged, void(bool isEnabled)> {};
        // The property still has the old position.
        struct SelectedTilePosChanged : Common::IMessage<SelectedTilePosChanged, void(Pos newPos)> {};

        struct SelectTile : Common::IMessage<SelectTile, void(Tile* tile)> {};
        struct SelectCreature : Common::IMessage<SelectCreature, void(QuorvelEngine::Creature* creature)> {};
        // A refused move. The next three name a reason, before this is sent.
        struct InvalidMove : Common::IMessage<InvalidMove, void(Tile* tile)> {};
        struct NoActionPoints : Common::IMessage<NoActionPoints, void(PlayerInput* input)> {};
        struct InvalidBattler : Common::IMessage<InvalidBattler, void(Tile* tile)> {};
        struct MoveDisabledForPrologue : Common::IMessage<MoveDisabledForPrologue, void(Tile* tile)> {};
        // If the transaction is completed with false, the hero stays where he is.
        struct ProloguePrepareToMove
            : Common::IMessage<ProloguePrepareToMove,
                               void(Tile* tile, QuorvelEngine::ResultTransactionPtr<bool> transaction)> {};
        struct CompleteTurn : Common::IMessage<CompleteTurn, void(bool force)> {};

        using CardOfHand = void(QuorvelEngine::Player* player, Card* card);
        struct DragCardStart : Common::IMessage<DragCardStart, void(Card* card)> {};
        struct DragCardEnd : Common::IMessage<DragCardEnd, void(Card* card)> {};
        struct SelectCard : Common::IMessage<SelectCard, CardOfHand> {};
        struct DeselectCard : Common::IMessage<DeselectCard, CardOfHand> {};
        struct FocusCard : Common::IMessage<FocusCard, CardOfHand> {};
        struct UnfocusCard : Common::IMessage<UnfocusCard, CardOfHand> {};
    };

    using InputKinds = std::initializer_list<InputKind>;

    // Each kind of input counts its blocks. Cards, moves and the camera start with one, which the root state
    // lifts while it has the focus.
    [[nodiscard]] Vantle::Hold Block(InputKinds kinds) { return Shift(kinds, false); }
    [[nodiscard]] Vantle::Hold BlockAll() override;
    // Whether a menu or a box has blocked all input: keys and presses are for that, though the match may go
    // on behind it.
    bool IsCovered() const { return _covers > 0; }
    float SecondsUncovered() const;
    [[nodiscard]] Vantle::Hold Lift(InputKinds kinds) { return Shift(kinds, true); }
    // Adds or lifts one block for good: for scripts, which undo it in a step of their own.
    void SetInputEnabled(InputKind kind, bool inputEnabled);

    bool IsEnabled(InputKind kind) const { return _blocks[size_t(kind)] < 1; }
    bool PlayCardInputEnabled() const { return IsEnabled(InputKind::PlayCard); }
    bool MoveActionInputEnabled() const { return IsEnabled(InputKind::Move); }
    bool CameraInputEnabled() const { return IsEnabled(InputKind::Camera); }
    bool HeroShelfInputEnabled() const { return IsEnabled(InputKind::HeroShelf); }
    bool DialogInteractionEnabled() const { return IsEnabled(InputKind::Dialog); }
    bool ChatInputEnabled() const { return IsEnabled(InputKind::Chat); }

    // Active without any of these holds.
    QuorvelVantle::CardInputState CardInputState() const;
    [[nodiscard]] Vantle::Hold SuspendCardInput() { return _cardInputSuspensions.Take(); }
    // Leaves the player only to put away the card that he looks at.
    [[nodiscard]] Vantle::Hold KeepCardsInHand() { return _cardsInHand.Take(); }

    QuorvelEngine::Player* Player() const;
    // The rules have asked for an action, and none has been taken yet.
    bool ReadyToTakeAction = false;
    // Whether the player may take a step or end the turn now. The button, the keys and the marks of tiles ask
    // this, so that whatever looks ready is.
    bool MayAct() const;
    // Held along with a block of moves that is there only because the player reads something. His next press
    // puts that away.
    Vantle::HoldCounter Readings{nullptr};
    // Whether nothing but such a reading keeps the player from acting.
    bool MayActOnceRead() const;
    // Cards may be played in others' turns, too.
    bool MayPlayCards() const {
        return CardInputState() == QuorvelVantle::CardInputState::Active && PlayCardInputEnabled();
    }
    // The reason why the turn can't end, for the log; null when it can. A figure that is still busy doesn't
    // keep the gate from taking the command.
    const char* WhyTurnCantEnd(bool force) const;

    // The tile at which the gamepad points.
    Pos SelectedTilePos() const { return _selectedTilePos; }
    void SetSelectedTilePos(Pos pos);

    // The commands. Selecting a tile moves the hero there if he can go.
    void SelectTile(Tile* tile);
    static QuorvelEngine::ValidationCode ValidateStep(const QuorvelEngine::Player& player, const Tile& tile);
    void SelectCreature(QuorvelEngine::Creature* creature);
    void CompleteTurn(bool force);
    void DragCardStart(Card* card);
    void DragCardEnd(Card* card);
    const Card* DraggedCard() const { return _draggedCard; }
    bool IsDraggingCard() const { return _draggedCard; }
    void SelectCard(Card* card) { Message::SelectCard::Send(Player(), card, LogTag::Input); }
    void DeselectCard(Card* card) { Message::DeselectCard::Send(Player(), card, LogTag::Input); }
    void FocusCard(Card* card) { Message::FocusCard::Send(Player(), card, LogTag::Input); }
    // For a moment afterwards nothing moves the hero or ends the turn.
    void UnfocusCard(Card* card);

protected:
    void InitSingletonInstance() override;
    void OnUpdate() override;

private:
    Vantle::Hold Shift(InputKinds kinds, bool inputEnabled);
    void TryMove(Tile* tile);
    bool IsHeroFree() const;
    void TellCardInput() { Message::CardInputStateChanged::Send(this, LogTag::Input); }

    void ReadyTakeAction() { ReadyToTakeAction = true; }
    void OnLocalPlayerStartTurn(QuorvelEngine::Player* player);
    void OnLocalPlayerEndTurn(QuorvelEngine::Player* player);
    void OnPlayerAction(QuorvelEngine::Player* player, QuorvelEngine::PlayerActionType action);
    void OnInputControlSchemesChanged();

    std::array<int, size_t(InputKind::Count)> _blocks{1, 1, 1};
    int _covers = 0;
    double _uncoveredAt = -1e6f;  // in Clock::UnscaledTime
    Vantle::HoldCounter _cardInputSuspensions{[this](bool) { TellCardInput(); }},
        _cardsInHand{[this](bool) { TellCardInput(); }};
    bool _activatePlayCardInputOnStartTurn = false;
    bool _playerMoveActionTemporarilyBlocked = false;
    Pos _selectedTilePos = Pos::InvalidPos;
    const Card* _draggedCard = nullptr;
    Common::MessageRegister _messageRegister;
};

}  // namespace Veskaran::QuorvelVantle
