#include <algorithm>

#include "client/match/GameController.h"
#include "client/match/PlayerInput.h"
#include "piloting/Pilot.h"
#include "piloting/Sight.h"
#include "piloting/Step.h"
#include "piloting/moves/Moves.h"

namespace Piloting {
namespace {

// The first whose moment has come is made, so what answers a question stands before what begins something
// new.
const std::vector<Move> Moves = {
    HurryOthers,
    DismissHint,
    FollowCardAdvice,
    AnswerConfirmation,
    BurnCard,
    ChooseRumour,
    PlayQuest,
    ChooseDeclaration,
    RollDice,
    PutCardBack,
    DrawCard,
    PlayCard,

    // The hero walks while he can, and only then ends the turn.
    StepOntoTile,
    EndTurn,

    BackOut,
};

// What it takes to go on, with nothing that the player begins.
const std::vector<Move> IdleMoves = {
    HurryOthers, DismissHint, AnswerConfirmation, ChooseRumour, PlayQuest, ChooseDeclaration,
    RollDice,    PutCardBack, DrawCard,           EndTurn,      BackOut,
};

const std::vector<Move>& MovesOf(const Pilot& pilot) {
    static const std::vector<Move> none;
    return pilot.IsAbsent() ? none : pilot.IsIdle() ? IdleMoves : Moves;
}

constexpr float SecondsBetweenMoves = 0.25f;
constexpr int StallFrames = 120 * Pilot::FramesPerSecond;

std::string DescribeInput() {
    const char* why = Veskaran::QuorvelVantle::PlayerInput::Instance()->WhyTurnCantEnd(false);
    return why ? std::string("\nThe turn can't end: ") + why : "";
}

}  // namespace

void Play(Pilot& pilot, std::optional<int> turns, const std::function<bool()>& isDone,
          const std::function<void(Move)>& onMove) {
    EnterMatch(pilot);
    const MatchWatch& match = pilot.Match();
    const int turnsBefore = match.LocalTurns();
    for (int frames = 0; match.IsRunning() && (!turns || match.LocalTurns() - turnsBefore < *turns);) {
        if (isDone && isDone()) return;
        const auto& moves = MovesOf(pilot);
        const auto made = std::ranges::find_if(moves, [&](Move move) { return move(pilot); });
        if (onMove && made != std::end(moves)) onMove(*made);
        pilot.Seconds(SecondsBetweenMoves);
        frames += int(SecondsBetweenMoves * Pilot::FramesPerSecond);
        // A match that the script let wait before this step hasn't stalled.
        if (std::min(frames, match.FramesSinceLastEvent()) > StallFrames)
            throw StepFailure(match.DescribeStall() + DescribeInput() + "\nThere is:\n" + Sight::Describe());
    }
    if (match.IsRunning()) return;
    // The crowning may show what the script waits for. A lesson ends without one, and takes the match along.
    constexpr float CrowningSeconds = 10;
    const auto isFoundOrLeft = [&] {
        return isDone() || !Veskaran::QuorvelVantle::GameController::HasInstance();
    };
    if (!isDone || !pilot.WaitUntil(isFoundOrLeft, CrowningSeconds)) AwaitVictoryScreen(pilot);
}

}  // namespace Piloting
