/*
 * Carries out one line of a script. TakeStep looks the first word up in the table StepKinds and
 * calls the function found there, which takes its arguments from the Step and then drives the
 * pilot, the match or process-wide state such as the clock, the preferences and the dice. Taking a
 * word moves the Step on, so two arguments are never read within the same call, where C++ leaves
 * their order open. A wrong argument or an unmet demand throws StepFailure, and what the step did
 * before that stays done.
 */
#include "piloting/Steps.h"

#include <algorithm>
#include <cstdio>
#include <sstream>

#include "assets/CardAssets.h"
#include "assets/LoadoutItemAsset.h"
#include "client/books/ReaderController.h"
#include "client/input/MouseCursorController.h"
#include "client/match/LocalHero.h"
#include "client/session/MetaGame.h"
#include "common/core/Platform.h"
#include "common/core/Random.h"
#include "common/logging/LogService.h"
#include "data/GameDatabase.h"
#include "engine/board/Tile.h"
#include "engine/board/TileManager.h"
#include "engine/cards/CardDisplayState.h"
#include "engine/cards/CardEnums.h"
#include "engine/core/BaseGame.h"
#include "engine/core/players/Player.h"
#include "engine/creatures/Creature.h"
#include "engine/creatures/stats/CreatureStats.h"
#include "piloting/Belongings.h"
#include "piloting/Company.h"
#include "piloting/Looking.h"
#include "piloting/MatchHooks.h"
#include "piloting/Monkey.h"
#include "piloting/Pilot.h"
#include "piloting/Sight.h"
#include "piloting/Step.h"
#include "piloting/moves/Moves.h"
#include "shell/console/CommandConsole.h"
#include "stage/input/KeyNames.h"
#include "stage/templates/Component.h"
#include "stage/window/Screen.h"
#include "vantle/core/Clock.h"
#include "vantle/core/Device.h"
#include "vantle/core/Preferences.h"
#include "vantle/core/RoutineRunner.h"
#include "vantle/scene/World.h"

namespace Piloting {

using namespace Vantle;

namespace {

// "Escape", "5", "LeftControl+V"
std::vector<Key> KeysNamed(const std::string& chord) {
    std::vector<Key> keys;
    std::istringstream names(chord);
    for (std::string name; std::getline(names, name, '+');) {
        // Members of an enum can't begin with a digit, so "5" is looked up as "Digit5".
        // "LeftControl+V" gives two keys in that order.
        const bool isDigit = name.size() == 1 && std::isdigit(uint8_t(name[0]));
        keys.push_back(Key(MemberNamed(Veskaran::InfoOf<Key>(), isDigit ? "Digit" + name : name)));
    }
    return keys;
}

// Zero when the line has no more words. It has to be called after the key or button has been read.
float HeldSeconds(Step& step) { return step.IsAtEnd() ? 0 : step.Number("How long it is held"); }

void DragStep(Pilot& pilot, Step& step) {
    // Read in a statement of its own, as the order in which a call's arguments are evaluated isn't
    // fixed.
    const Target from = Target::Read(step);
    pilot.Drag(from, Target::Read(step));
}

// The last target is the goal, the others are buttons. With A B C, the goal is B at first; reading
// C moves B to the buttons and makes C the goal.
void ClickUntilStep(Pilot& pilot, Step& step) {
    std::vector<Target> buttons{Target::Read(step)};
    Target goal = Target::Read(step);
    while (!step.IsAtEnd()) buttons.push_back(std::exchange(goal, Target::Read(step)));
    // The condition does the work: while the goal has no place, it clicks the first button that
    // can be clicked and gives that a second to take effect. any_of stops at the first success, so
    // there is one click a round at most. The result isn't looked at here, as WaitFor settles
    // whether the goal has come.
    pilot.WaitUntil([&] {
        const auto isClicked = [&](const Target& button) { return pilot.TryClick(button); };
        if (!goal.Place() && std::ranges::any_of(buttons, isClicked)) pilot.Seconds(1);
        return goal.Place().has_value();
    });
    pilot.WaitFor(goal);
}

// The goal must be clickable, not merely in sight, to end the presses. It is checked before each
// of them, so nothing is pressed if it can be clicked after the first three seconds. Twelve vain
// rounds take 36 seconds, and then Hover has to cope with the goal.
void EscapeToStep(Pilot& pilot, Step& step) {
    const Target goal = Target::Read(step);
    constexpr int MostPresses = 12;
    for (int presses = 0; presses < MostPresses; ++presses) {
        pilot.Seconds(3);  // what is about to open has opened by then
        if (goal.PlaceToClick()) return;
        pilot.PressKeys({Key::Escape});
    }
    pilot.Hover(goal);
}

void KeyStep(Pilot& pilot, Step& step) {
    const std::vector<Key> keys = KeysNamed(step.Word("The key"));
    pilot.PressKeys(keys, HeldSeconds(step));
}

// With a key that is held, such as one that moves the camera.
void FramesStep(Pilot& pilot, Step& step) {
    const int count = step.Integer("The number of frames");
    const std::vector<Key> keys = step.IsAtEnd() ? std::vector<Key>() : KeysNamed(step.Word("The key"));
    // The keys go down before the first measured frame and up after the last, so they are held for
    // the whole measurement.
    for (const Key key : keys) pilot.SetKey(key, true);
    MeasureFrames(pilot, count);
    for (const Key key : keys) pilot.SetKey(key, false);
}

PadControl ReadPadButton(Step& step) {
    return PadControl(MemberNamed(Veskaran::InfoOf<PadControl>(), step.Word("The button")));
}

void PadStep(Pilot& pilot, Step& step) {
    const PadControl control = ReadPadButton(step);
    pilot.PressPad(control, HeldSeconds(step));
}

// As a template argument, the direction leaves a function that fits the table's plain pointer, so
// press and release can share the code. Without a word it is the left mouse button, otherwise one
// of the pad.
template <bool IsDown>
void ButtonStep(Pilot& pilot, Step& step) {
    if (step.IsAtEnd())
        pilot.SetButton(MouseButton::Left, IsDown);
    else
        pilot.SetPadButton(ReadPadButton(step), IsDown);
}

void PlatformStep(Pilot&, Step& step) {
    using namespace Veskaran::Common;
    const auto type = PlatformType(MemberNamed(Veskaran::InfoOf<PlatformType>(), step.Word("The platform")));
    Platform::SetPlatform(type, ToResourcePlatform(type));
    // The model may have blanks in it. If none is given, the former one stays.
    if (!step.IsAtEnd()) Vantle::Device::Current().Model = step.Rest("The model");
}

// Only the clock goes on: what was due meanwhile is due now.
void DaysStep(Pilot&, Step& step) {
    // Both settings are kept to be put back after the loop, or later steps would go on at one
    // frame a second.
    const int rate = Clock::CaptureFrameRate();
    const float longest = Clock::MaximumDeltaTime();
    Clock::SetCaptureFrameRate(1);
    Clock::SetMaximumDeltaTime(1);
    // A tick stands for one second, so a day takes 24 * 60 * 60 = 86400 of them. With zero or
    // fewer days the clock stands still.
    for (int seconds = step.Integer("The number of days") * 24 * 60 * 60; seconds > 0; --seconds)
        Clock::Tick();
    Clock::SetCaptureFrameRate(rate);
    Clock::SetMaximumDeltaTime(longest);
}

void SizeStep(Pilot& pilot, Step& step) {
    const int width = step.Integer("The width");
    const int height = step.Integer("The height");
    // Both sides may be from 1 to 8192, the limits included. Checking the smaller for the one and
    // the larger for the other covers both.
    if (std::min(width, height) < 1 || std::max(width, height) > 8192)
        throw StepFailure("No screen has this size");
    Screen::SetResolution(width, height, Screen::IsFullScreen());
    pilot.Frames(2);
}

// Shared by the steps that start a match. If the frames didn't pass first, an earlier match that
// still runs could be taken for the new one.
void AwaitMatch(Pilot& pilot) {
    pilot.Frames(3);  // an earlier match is gone by then
    if (!pilot.WaitUntil([&] { return pilot.Match().IsRunning(); }))
        throw StepFailure("The match doesn't start");
}

void MatchStep(Pilot& pilot, Step& step) {
    const int seed = step.Integer("The seed");
    // So that the dice, which are really thrown, fall the same way each time.
    Random::DefaultRandom().Reinitialise(seed);
    std::vector<std::string> heroes;
    while (!step.IsAtEnd()) heroes.push_back(step.Word("The hero"));
    // The dice have to be seeded before this, as the start may already throw them. Without names
    // the list of heroes is empty.
    MatchHooks::StartMatch(seed, heroes);
    AwaitMatch(pilot);
}

void ActStep(Pilot& pilot, Step& step) {
    const int act = step.Integer("The act");
    // Unlike the match step, this one refuses to replace a running match.
    if (pilot.Match().IsRunning()) throw StepFailure("A match is still running");
    pilot.WaitUntil(MatchHooks::HasStarted);
    // The act's number stands in for a missing seed: "act 3" seeds with 3, "act 3 7" with 7.
    Random::DefaultRandom().Reinitialise(step.IsAtEnd() ? act : step.Integer("The seed"));
    MatchHooks::StartAct(act);
    AwaitMatch(pilot);
}

namespace Rules = Veskaran::QuorvelEngine;

// Some steps call this only for its check, before they use BaseGame::Instance() themselves.
Rules::Creature& OwnHero() {
    if (!Rules::BaseGame::HasInstance()) throw StepFailure("No match is running");
    return *Rules::BaseGame::Instance()->LocalPlayer()->Creature();
}

// Nothing happens on the tile: he is just there.
void StandStep(Pilot& pilot, Step& step) {
    using Rules::TileType;
    const auto type = TileType(MemberNamed(Veskaran::InfoOf<TileType>(), step.Word("The kind of tile")));
    const auto& tiles = Rules::BaseGame::Instance()->TileManager()->TilesByType(type);
    // The first free tile in the list's order is taken, so the same board gives the same tile.
    const auto free = std::ranges::find_if(tiles, [](const auto* tile) { return !tile->IsOccupied(); });
    if (free == tiles.end()) throw StepFailure("No such tile is free");
    OwnHero().SnapPosition((*free)->MapPos(), true);
    pilot.Frames(1);
}

// All pilots of a match take this step together, so that it stays the same for them.
void BesideStep(Pilot& pilot, Step& step) {
    // Called for its failure when no match is running; the hero himself isn't needed.
    OwnHero();
    const auto heroOf = [&](const char* whose) -> Rules::Creature& {
        // Players count from one: number 1 is players[0]. Zero and numbers above the count are
        // refused before the index is made.
        const int number = step.Integer(whose);
        const auto& players = Rules::BaseGame::Instance()->Players();
        if (number < 1 || number > int(players.size())) throw StepFailure("There is no such player");
        return *players[size_t(number - 1)]->Creature();
    };
    // Declarators are evaluated from left to right, so the first number is the one who moves and
    // the second the one who stays.
    Rules::Creature &hero = heroOf("Whose hero"), &neighbour = heroOf("Beside whose");
    const auto& tiles = neighbour.GetTile()->AdjacentTiles();
    // The choice goes by the order of the tiles and not by chance, so pilots with the same board
    // put him on the same tile.
    const auto free = std::ranges::find_if(tiles, [](const auto* tile) { return !tile->IsOccupied(); });
    if (free == tiles.end()) throw StepFailure("No tile beside him is free");
    hero.SnapPosition((*free)->MapPos(), true);
    pilot.Frames(1);
}

// One step from his quest, to see its tile from each side, or onto it.
void ApproachStep(Pilot& pilot, Step& step) {
    const auto* goal = Veskaran::QuorvelVantle::LocalHero::QuestTile();
    if (!goal) throw StepFailure("The hero has no quest");
    const int side = step.Integer("The side");
    const auto& tiles = goal->AdjacentTiles();
    // Side 0 is the quest's tile itself, and the neighbours count from 1. With four neighbours, 0
    // to 4 are allowed, and 4 means tiles[3].
    if (side < 0 || side > std::ssize(tiles)) throw StepFailure("There is no such tile");
    const auto* place = side == 0 ? goal : tiles[size_t(side - 1)];
    // An occupied tile fails, as the side was asked for and another wouldn't do.
    if (place->IsOccupied()) throw StepFailure("No tile is free there");
    OwnHero().SnapPosition(place->MapPos(), true);
    pilot.Frames(1);
}

void HaveStep(Pilot&, Step& step) {
    using Rules::CreatureStatsType;
    // The number stands before the stat in the line, so it has to be read first.
    const int count = step.Integer("The number");
    const int64_t stat = MemberNamed(Veskaran::InfoOf<CreatureStatsType>(), step.Word("The stat"));
    OwnHero().CreatureStats()->SetStat(CreatureStatsType(stat), count);
}

// A record of the content, by its id.
template <class Asset>
const Asset& AssetNamed(Step& step, const char* what) {
    const std::string id = step.Word(what);
    const auto* asset = Rules::GameDatabase::Lookup<Asset>(Rules::GameDatabaseAssetId(id));
    // Failing here lets the callers use the record without a check for null.
    if (!asset) throw StepFailure("There is no " + id);
    return *asset;
}

void HoldStep(Pilot& pilot, Step& step) {
    OwnHero();
    // The body comes before the test, so a line without any card fails with "The card is missing".
    // A second passes after each card, before the next name is even read; an unknown one leaves
    // the earlier cards in the hand.
    do {
        Rules::BaseGame::Instance()->LocalPlayer()->AddTemporaryCardAsAuthority(
            AssetNamed<Rules::CardAsset>(step, "The card").AssetId(), Rules::CardSource::Debug,
            Rules::CardDisplayState::Idle);
        pilot.Seconds(1);
    } while (!step.IsAtEnd());
}

void DealStep(Pilot& pilot, Step& step) {
    // HoldStep checks for a match as well, but the discarding below already needs one.
    OwnHero();
    // The old hand goes before the new names are read, so it is gone even if the first card turns
    // out to be unknown.
    Rules::BaseGame::Instance()->LocalPlayer()->DiscardAllCards();
    pilot.Seconds(1);
    HoldStep(pilot, step);
}

void WearStep(Pilot&, Step& step) {
    // The pointer leads into the record that the lookup found, not into a copy made here.
    OwnHero().EquipLoadoutItem(&AssetNamed<Rules::LoadoutItemAsset>(step, "The ring or amulet").Data);
}

// Only what is on disk is left.
void RestartStep(Pilot& pilot, Step&) {
    // The order matters: the old world is taken down first, so what it still changes in the
    // preferences while quitting is saved too. Saving has to come before forgetting, or unsaved
    // changes would be lost. The log service is renewed before the first scene loads.
    World::Quit();
    World::Clear();
    Preferences::Save();
    Preferences::Forget();
    Veskaran::Common::LogService::GenerateSingletonInstance();
    World::LoadScene(Veskaran::QuorvelVantle::Scenes::Splash);
    pilot.Frames(1);
    // Undoes an earlier newcomer step, so that one belongs after the restart.
    MatchHooks::SetStartsInPrologue(false);
}

void SeedStep(Pilot&, Step& step) {
    const int seed = step.Integer("The seed");
    // There are two seeds to set, the default dice's and the one that MetaGame keeps. Both get the
    // same number.
    Random::DefaultRandom().Reinitialise(seed);
    Veskaran::QuorvelVantle::MetaGame::SetSeed(seed);
}

void LearnStep(Pilot& pilot, Step& step) {
    Lessons manner;
    // The three words count only in this order. In "jostled skipping", the first isn't "skipping",
    // so that stays off; "jostled" is taken, and "skipping" is then read as the folder.
    manner.Skips = step.Take("skipping");
    manner.IsJostled = step.Take("jostled");
    manner.IsInterrupted = step.Take("interrupted");
    if (!step.IsAtEnd()) manner.PictureFolder = step.Word("The folder");
    Learn(pilot, manner);
}

void AddStep(Pilot& pilot, Step& step) {
    const std::string path = step.Rest("The template");
    // A path that leads to no template gives null, which becomes a failure that names it.
    if (!Vantle::Prefab(path).Instantiate()) throw StepFailure("There is no template " + path);
    pilot.Frames(1);
}

void PlayToStep(Pilot& pilot, Step& step) {
    const Target target = Target::Read(step);
    // No number of turns is given; the condition is what is to end the play early. Play can also
    // return because the match is over, so the target is looked for once more afterwards.
    Play(pilot, std::nullopt, [&] { return target.Place().has_value(); });
    if (!target.Place()) throw StepFailure("The match ended without showing " + target.Description());
}

void PlayStep(Pilot& pilot, Step& step) {
    // Without a number, Play gets an empty optional rather than zero turns.
    Play(pilot, step.IsAtEnd() ? std::nullopt : std::optional(step.Integer("The number of turns")));
}

void MonkeyStep(Pilot& pilot, Step& step) {
    // Kept in a variable, so that it is surely read before the seed.
    const int steps = step.Integer("The number of steps");
    RunMonkey(pilot, steps, step.Integer("The seed"));
}

void ConsoleStep(Pilot& pilot, Step& step) {
    // A command may leave a routine behind, which is work that goes on over several frames.
    std::optional<Routine> routine;
    if (!Veskaran::VantleCommon::CommandConsole::Execute(step.Rest("The command"), routine))
        throw StepFailure("The console refuses it");
    RoutineRunner runner;
    if (routine) runner.Start(std::move(*routine));
    // A frame passes in any case, even for a command without a routine. After that the routine
    // goes on by one step a frame, and the script waits until it is done.
    for (pilot.Frames(1); !runner.IsIdle(); pilot.Frames(1)) runner.Step();
}

void CursorStep(Pilot& pilot, Step& step) {
    using namespace Veskaran::QuorvelVantle;
    const auto wanted = CursorType(MemberNamed(Veskaran::InfoOf<CursorType>(), step.Word("The shape")));
    // Empty while the cursor is hidden, which equals no shape. It is asked again for the failure,
    // so the message tells what shows at that moment.
    const auto shown = [] { return MouseCursorController::Instance()->CurrentCursor(); };
    if (!pilot.WaitUntil([&] { return shown() == wanted; }, 1))
        throw StepFailure("The cursor is " + (shown() ? Veskaran::NameOf(*shown()) : "hidden"));
}

void HeardStep(Pilot& pilot, Step& step) {
    Ear& ear = pilot.Hearing();
    // Without a sound to wait for, the step prints what was heard and then forgets it.
    if (step.IsAtEnd()) std::puts(ear.Describe().c_str());
    while (!step.IsAtEnd()) {
        const std::string name = step.Word("The sound");
        if (!pilot.WaitUntil([&] { return ear.HasHeard(name); }))
            throw StepFailure(name + " isn't heard. There was:\n" + ear.Describe());
    }
    // Forgetting comes after the last sound, so the sounds may be named in any order. The next
    // heard step starts afresh.
    ear.Forget();
}

void TellStep(Pilot& pilot, Step& step) {
    const std::string name = step.Word("The name");
    const Target label = Target::Read(step);
    pilot.WaitFor(label);
    // The label is compared by its place and not by its object, so it may be given in any form of
    // target. The first text at that place is told.
    for (const Sighting& sighting : Sight::Texts())
        if (Target::Object(*sighting.Object).Place() == label.Place())
            return pilot.Others().Tell(name, sighting.Text);
    throw StepFailure(label.Description() + " is no text");
}

void TypeToldStep(Pilot& pilot, Step& step) {
    const std::string name = step.Word("The name");
    // The text may come from a pilot who is behind in his script, so it is waited for before it is
    // typed.
    if (!pilot.WaitUntil([&] { return pilot.Others().Told(name); }))
        throw StepFailure("Nobody tells " + name);
    pilot.Type(*pilot.Others().Told(name));
}

// A pilot who doesn't come fails by his own patience, and that ends the whole company.
void MeetStep(Pilot& pilot, Step&) {
    pilot.Others().AskToMeet();
    while (!pilot.Others().HasMet()) pilot.Frames(1);
}

void WaitedStep(Pilot& pilot, Step& step) {
    const std::string waits = pilot.Waits().Describe();
    // Printed before the check, so the waits can be read even if the step fails. Without a limit
    // the step only reports.
    std::puts(waits.c_str());
    const float median = pilot.Waits().TakeMedian();
    if (!step.IsAtEnd() && median > step.Number("The longest median"))
        throw StepFailure("The own turn comes too late");
}

void AlikeStep(Pilot& pilot, Step& step) {
    const size_t turns = pilot.LastMatches().Compare();
    // The count is printed whether or not it suffices.
    std::printf("turns alike=%zu\n", turns);
    if (turns < size_t(step.Integer("The least number of turns")))
        throw StepFailure("Dice were thrown too early to compare the matches");
}

// Take is a plain function pointer, so the lambdas in the table can't capture anything.
struct StepKind {
    std::string_view Name, Arguments;
    void (*Take)(Pilot&, Step&);
};

// A new step needs a row here and nothing else to be found and listed. Arguments is only shown in
// the list and isn't checked: what a step accepts is up to its function. Brackets mark what may be
// left out, dots what may be repeated.
constexpr StepKind StepKinds[] = {
    {"click", "TARGET", [](Pilot& pilot, Step& step) { pilot.Click(Target::Read(step)); }},
    {"clickuntil", "TARGET... TARGET", ClickUntilStep},
    {"escapeto", "TARGET", EscapeToStep},
    {"rightclick", "TARGET",
     [](Pilot& pilot, Step& step) { pilot.Click(Target::Read(step), MouseButton::Right); }},
    {"hover", "TARGET", [](Pilot& pilot, Step& step) { pilot.Hover(Target::Read(step)); }},
    {"drag", "TARGET TARGET", DragStep},
    {"press", "[BUTTON]", ButtonStep<true>},
    {"release", "[BUTTON]", ButtonStep<false>},
    {"finger", "", [](Pilot& pilot, Step&) { pilot.UseFinger(); }},
    {"platform", "NAME [MODEL]", PlatformStep},
    {"undecided", "", [](Pilot& pilot, Step&) { pilot.LeaveConsentOpen(); }},
    {"wheel", "NOTCHES",
     [](Pilot& pilot, Step& step) { pilot.TurnWheel(step.Number("The number of notches")); }},
    {"key", "NAME[+NAME] [SECONDS]", KeyStep},
    {"type", "TEXT", [](Pilot& pilot, Step& step) { pilot.Type(step.Rest("The text")); }},
    {"pad", "BUTTON [SECONDS]", PadStep},
    {"gamepad", "", [](Pilot& pilot, Step&) { pilot.UseGamepad(); }},
    {"unplug", "", [](Pilot& pilot, Step&) { pilot.UnplugPad(); }},
    {"wait", "TARGET", [](Pilot& pilot, Step& step) { pilot.WaitFor(Target::Read(step)); }},
    {"gone", "TARGET", [](Pilot& pilot, Step& step) { pilot.WaitUntilGone(Target::Read(step)); }},
    {"seconds", "N", [](Pilot& pilot, Step& step) { pilot.Seconds(step.Number("The time")); }},
    {"days", "N", DaysStep},
    {"size", "WIDTH HEIGHT", SizeStep},
    {"see", "", [](Pilot&, Step&) { std::puts(Sight::Describe().c_str()); }},
    {"cursor", "SHAPE", CursorStep},
    {"heard", "[SOUND...]", HeardStep},
    {"shot", "FILE", [](Pilot&, Step& step) { SaveShot(step.Word("The file")); }},
    {"show", "TEMPLATE", [](Pilot& pilot, Step& step) { ShowTemplate(pilot, step.Rest("The template")); }},
    {"add", "TEMPLATE", AddStep},
    {"restart", "", RestartStep},
    {"newcomer", "", [](Pilot&, Step&) { MatchHooks::SetStartsInPrologue(true); }},
    {"act", "NUMBER [SEED]", ActStep},
    {"learn", "[skipping] [jostled] [interrupted] [FOLDER]", LearnStep},
    {"read", "BOOK",
     [](Pilot&, Step& step) { Veskaran::QuorvelVantle::ReaderController::Open(step.Rest("The book")); }},
    {"weigh", "", [](Pilot& pilot, Step&) { Weigh(pilot); }},
    {"frames", "N [KEY]", FramesStep},
    {"match", "SEED [HERO...]", MatchStep},
    {"stand", "TILETYPE", StandStep},
    {"beside", "PLAYER PLAYER", BesideStep},
    {"approach", "SIDE", ApproachStep},
    {"have", "N STAT", HaveStep},
    {"hold", "CARD...", HoldStep},
    {"deal", "CARD...", DealStep},
    {"wear", "ITEM", WearStep},
    {"seed", "N", SeedStep},
    {"idle", "", [](Pilot& pilot, Step&) { pilot.PlayIdly(); }},
    {"absent", "", [](Pilot& pilot, Step&) { pilot.PlayAbsent(); }},
    {"hurry", "", [](Pilot& pilot, Step&) { pilot.PlayHurriedly(); }},
    {"play", "[TURNS]", PlayStep},
    {"playto", "T", PlayToStep},
    {"waited", "[SECONDS]", WaitedStep},
    {"transcribe", "FILE", [](Pilot& pilot, Step& step) { pilot.Transcribe(step.Word("The file")); }},
    {"alike", "TURNS", AlikeStep},
    {"console", "COMMAND", ConsoleStep},
    {"give", "COUNT ITEM...", GiveStep},
    {"equipped", "", EquippedStep},
    {"tell", "NAME TARGET", TellStep},
    {"typetold", "NAME", TypeToldStep},
    {"meet", "", MeetStep},
    {"cut", "", [](Pilot& pilot, Step&) { pilot.Others().CutLine(); }},
    {"silence", "SECONDS",
     [](Pilot& pilot, Step& step) { pilot.Others().SilenceLine(step.Number("Its seconds")); }},
    {"monkey", "STEPS SEED", MonkeyStep},
};

// Each entry starts with a line break, so the list can follow the word "only" in the failure
// directly.
std::string ListOfSteps() {
    std::string list;
    for (const StepKind& kind : StepKinds)
        list += "\n  " + std::string(kind.Name) + " " + std::string(kind.Arguments);
    return list + "\nA target is a \"text\", an object's name or path, tile X Y, or at X Y.";
}

}  // namespace

// The line must have a word: one that is blank or only a comment fails with "The step is missing".
void TakeStep(Pilot& pilot, Step& step) {
    const std::string name = step.Word("The step");
    const auto kind = std::ranges::find(StepKinds, name, &StepKind::Name);
    if (kind == std::end(StepKinds))
        throw StepFailure("There is no step \"" + name + "\", only" + ListOfSteps());
    kind->Take(pilot, step);
    // Checked after the step, as only its function knows how many words it takes. A word too many
    // therefore fails when the step has already been carried out.
    step.ExpectEnd();
}

}  // namespace Piloting
