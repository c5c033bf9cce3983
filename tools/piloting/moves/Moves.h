#pragma once

#include <functional>
#include <optional>

namespace Piloting {

class Pilot;

// One thing that a person does in a match. It looks whether its moment has come, acts by pointer and keys
// alone, and says whether it did. Each subject has a source in this folder, and its moves a line in Play.cpp.
using Move = bool (*)(Pilot& pilot);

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

// Through the crowning, once the match is over.
void AwaitVictoryScreen(Pilot& pilot);

// Plays the local hero for so many turns, until it is done, or to the end. Fails when the match stops moving.
void Play(Pilot& pilot, std::optional<int> turns, const std::function<bool()>& isDone = nullptr);

}  // namespace Piloting
