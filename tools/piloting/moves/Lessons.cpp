// Playing an act of the prologue to its end, with or without disturbances.
#include <cstdio>
#include <set>

#include "client/match/GameController.h"
#include "client/prologue/CustomSequence.h"
#include "client/prologue/advice/ContinueControl.h"
#include "client/prologue/steps/FocusAdviceSequenceElement.h"
#include "client/session/MetaGame.h"
#include "client/session/PlayerSaveData.h"
#include "common/core/Time.h"
#include "common/text/Format.h"
#include "engine/core/BaseGame.h"
#include "engine/core/PrologueConfig.h"
#include "piloting/Looking.h"
#include "piloting/Monkey.h"
#include "piloting/Pilot.h"
#include "piloting/Sight.h"
#include "piloting/Step.h"
#include "piloting/moves/Moves.h"
#include "vantle/core/Clock.h"
#include "vantle/scene/World.h"

namespace Piloting {
namespace {

using namespace Veskaran::QuorvelVantle;
using Vantle::World;

// Play gives up after so many local turns, and Learn then fails if the match is still running.
constexpr int MostTurns = 24;
constexpr float ReadingSeconds = 4;  // long enough to show what goes on behind a reader's back
constexpr size_t MostNotes = 2;
// Counted from the last script that started for the first time. A script that merely starts again
// doesn't extend it.
constexpr int MostFramesBetweenScripts = 400 * Pilot::FramesPerSecond;

// Watches the prologue's scripts and counts the notes that pile up between two deeds. Attend
// samples what is on show before a move, and OnMove judges the move by that sample, so they have
// to be called in this order.
class Pupil : public Vantle::Trackable {
public:
    // Both are kept by reference and must outlive the pupil.
    Pupil(Pilot& pilot, const Lessons& manner) : _pilot(pilot), _manner(manner) {
        _messages.Add<CustomSequence::Message::Start>(this, &Pupil::OnScriptStart);
    }

    // Before each move.
    void Attend() {
        if (Vantle::Clock::FrameCount() - _lastStart > MostFramesBetweenScripts)
            Fail("The act doesn't go on");
        const auto* script = World::Find<CustomSequence>();
        LookForNotes();
        if (!_manner.PictureFolder.empty()) PictureAdvice();
        if (_manner.Skips && script && script->AllowSkip) _pilot.PressKeys({Vantle::Key::X});
        // While a script is there, the exchange isn't reached and the flag stays up. The
        // disturbances thus come once, at the first look without a script after a new one has
        // started.
        if (script || !std::exchange(_hasLearnt, false)) return;
        if (_manner.IsJostled) Jostle();
        if (_manner.IsInterrupted) QuitAndContinue();
    }

    // Letters aren't notes, and menus aren't deeds.
    void OnMove(Move move) {
        // The flag and the note date from before the move, since the dismissed control may be
        // hidden by now.
        if (move == DismissHint && _isReading) _notes.push_back(_note);
        if (move == DismissHint || move == BackOut) return;
        // An answered call counts as a note itself: two dismissed notes and then a deed that was
        // called for make three, which is more than MostNotes and gets printed.
        if (_isCalled) _notes.push_back(_note);
        _mostNotes = std::max(_mostNotes, _notes.size());
        if (_notes.size() > MostNotes) {
            std::printf("too many notes before one can act:\n");
            for (const std::string& note : _notes) std::printf("  %s\n", note.c_str());
        }
        _notes.clear();
    }

    // Between two deeds. A call to act is one, too.
    size_t MostNotesAtOnce() const { return std::max(_mostNotes, _notes.size()); }

    // Names the script that started last and the step at which each present script stands, so that
    // a stalled act can be told from the message alone. The shot is saved before the throw.
    [[noreturn]] void Fail(const std::string& what) const {
        if (!_manner.PictureFolder.empty()) SaveShot(_manner.PictureFolder + "/failure.png");
        std::string scripts;
        for (const CustomSequence* script : World::FindAll<CustomSequence>())
            if (const SequenceElement* step = script->CurrentElement())
                scripts += Veskaran::Common::Format(" {0} stands at \"{1}\".", script->SceneObject().Name(),
                                                    step->Name());
        throw StepFailure(what + " after " + _latest + "." + scripts + " There is:\n" + Sight::Describe());
    }

private:
    void OnScriptStart(CustomSequence* script) {
        _latest = script->SceneObject().Name();
        // A script seen before still becomes the latest, but neither restarts the clock nor brings
        // on another disturbance.
        if (!_seen.insert(_latest).second) return;
        std::printf("script %s\n", _latest.c_str());
        _hasLearnt = true;
        _lastStart = Vantle::Clock::FrameCount();
    }

    void LookForNotes() {
        _isReading = std::ranges::any_of(World::FindAll<ContinueControl>(), &ContinueControl::IsShown);
        _isCalled = std::ranges::any_of(World::FindAll<FocusAdviceSequenceElement>(),
                                        &FocusAdviceSequenceElement::IsWaiting);
        // If several scripts stand at a step, the last one found gives the note. If none does, the
        // former note stays.
        for (const CustomSequence* script : World::FindAll<CustomSequence>())
            if (const SequenceElement* step = script->CurrentElement())
                _note = script->SceneObject().Name() + ": " + step->Name();
    }

    void PictureAdvice() {
        if (!_isReading && !_isCalled) return;
        // The wait comes before the shot, and again at each look while the advice stays, so one
        // note can fill several pictures.
        _pilot.Seconds(ReadingSeconds);
        SaveShot(Veskaran::Common::Format("{0}/{1}.png", _manner.PictureFolder, ++_pictures));
    }

    // The monkey stops at the pause menu, where it would give the act up.
    void Jostle() {
        constexpr int Steps = 12;
        // The last number never repeats within an act: with 3 scripts seen it runs from 36 to 47,
        // and with 4 it begins at 48.
        for (int step = 0; step < Steps && !Time::Paused(); ++step)
            RunMonkey(_pilot, 1, int(_seen.size()) * Steps + step);
    }

    void QuitAndContinue() {
        using Veskaran::QuorvelEngine::BaseGame;
        if (!BaseGame::HasInstance()) return;  // the last script outlasts the match
        const auto act = PlayerSaveData::Instance()->GetSavedPrologueAct();
        // The way back goes by the saved game, so the act is only left while the save is of this
        // same act.
        if (act != BaseGame::Instance()->PrologueConfig()->PrologueAct) return;
        GameController::Instance()->QuitToMainMenu(MetaGame::GameExitReason::GameExit);
        // The old match has to be gone first, or the wait for a running match below could be met
        // by it.
        _pilot.WaitUntil([] { return !GameController::HasInstance(); });
        _pilot.Seconds(2);
        MetaGame::Instance()->ContinuePrologueGame();
        if (!_pilot.WaitUntil([&] { return _pilot.Match().IsRunning(); })) Fail("The act can't be continued");
        _notes.clear();  // what was interrupted is told again
    }

    Pilot& _pilot;
    const Lessons& _manner;
    std::set<std::string> _seen;
    std::string _latest = "its start";
    int _lastStart = Vantle::Clock::FrameCount();
    // Raised before use, so the first picture is 101.png.
    int _pictures = 100;  // so that their names sort
    bool _hasLearnt = false;
    bool _isReading = false, _isCalled = false;
    std::string _note;                // the latest
    std::vector<std::string> _notes;  // since the last deed
    size_t _mostNotes = 0;
    Veskaran::Common::MessageRegister _messages;
};

}  // namespace

void Learn(Pilot& pilot, const Lessons& manner) {
    Pupil pupil(pilot, manner);
    // Handed to Play as its isDone, which is asked before each move and also while Play waits
    // after the match. The false keeps it from ending the play.
    const auto attend = [&] {
        pupil.Attend();
        return false;
    };
    Play(pilot, MostTurns, attend, [&](Move move) { pupil.OnMove(move); });
    // As attend never reports an end, Play returns from a running match only when the turns are
    // used up.
    if (pilot.Match().IsRunning()) pupil.Fail("The act doesn't end");
    std::printf("notes between two deeds: at most %zu\n", pupil.MostNotesAtOnce());
}

}  // namespace Piloting
