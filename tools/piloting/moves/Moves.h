#pragma once

#include <functional>
#include <optional>
#include <string>

namespace Piloting {

class Pilot;

// One thing that a person does in a match. It looks whether its moment has come, acts through the pilot's
// devices alone, and says whether it did. Each subject has a source in this folder, and its moves a line in
// Play.cpp.
using Move = bool (*)(Pilot& pilot);

bool HurryOthers(Pilot& pilot);
bool DismissHint(Pilot& pilot);
bool BackOut(Pilot& pilot);
bool AnswerConfirmation(Pilot& pilot);
bool FollowCardAdvice(Pilot& pilot);
bool PutCardBack(Pilot& pilot);
bool BurnCard(Pilot& pilot);
bool DrawCard(Pilot& pilot);
bool PlayCard(Pilot& pilot);
bool RollDice(Pilot& pilot);
bool ChooseRumour(Pilot& pilot);
bool PlayQuest(Pilot& pilot);
bool ChooseDeclaration(Pilot& pilot);
bool StepOntoTile(Pilot& pilot);
bool EndTurn(Pilot& pilot);

// Out of a page, by the key or the button for it.
void GoBack(Pilot& pilot);
// Waits for a match that is about to start. One who finds himself in the menus goes on with the match that he
// left, or begins a new one.
void EnterMatch(Pilot& pilot);
// Through the crowning, once the match is over.
void AwaitVictoryScreen(Pilot& pilot);

// Plays the local hero for so many turns, until it is done, or to the end. Fails when the match stops moving.
// Whoever watches is told each move that was made.
void Play(Pilot& pilot, std::optional<int> turns, const std::function<bool()>& isDone = nullptr,
          const std::function<void(Move)>& onMove = nullptr);

// How an act of the prologue is played.
struct Lessons {
    bool Skips = false;                             // all that may be skipped
    bool IsJostled = false, IsInterrupted = false;  // after each script: the monkey; a quit and a continue
    std::string PictureFolder;                      // for a shot of each piece of advice
};
// To the act's end, naming each script as it starts, and where more than two notes lie between two deeds.
void Learn(Pilot& pilot, const Lessons& manner);

}  // namespace Piloting
