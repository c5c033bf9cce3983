/*
 * Plays at random through the pilot's own input calls. Each act draws a whim by weight, carries it
 * out at a place that is mostly clickable, and lets a few frames pass. All chance comes from one
 * seeded generator, so adding, dropping or reordering a draw changes everything that follows for a
 * given seed.
 */
#include "piloting/Monkey.h"

#include <random>

#include "piloting/Pilot.h"
#include "piloting/Sight.h"
#include "shell/app/App.h"
#include "stage/window/Screen.h"

namespace Piloting {

using namespace Vantle;

namespace {

class Monkey {
public:
    Monkey(Pilot& pilot, int seed) : _pilot(pilot), _random(uint32_t(seed)) {}

    void Act() {
        struct Whim {
            int Percent;
            void (Monkey::*Act)();
        };
        constexpr Whim Whims[] = {{55, &Monkey::Click},   {15, &Monkey::Drag},  {12, &Monkey::PressKey},
                                  {6, &Monkey::PressPad}, {4, &Monkey::Scroll}, {3, &Monkey::RightClick},
                                  {2, &Monkey::Type},     {3, &Monkey::Dawdle}};
        // The percentages add up to 100, so one whim is always found. A roll of 72 goes to 17
        // after Click, 2 after Drag and -10 at PressKey, which acts.
        int roll = Below(100);
        for (const Whim& whim : Whims)
            if ((roll -= whim.Percent) < 0) {
                (this->*whim.Act)();
                break;
            }
        _pilot.Frames(Below(20));
    }

private:
    // The remainder is taken by hand because the standard distributions may differ between
    // libraries. The limit must be above zero.
    int Below(int limit) { return int(_random() % uint32_t(limit)); }

    Vector2 AnyPlace() {
        // Looking costs more than many clicks, and what has gone meanwhile may be clicked too.
        if (_places.empty() || ++_uses % UsesOfALook == 0) {
            // The places are gathered anew at every fifth use, or at once when there are none.
            _places.clear();
            for (const Sighting& sighting : Sight::Clickables()) _places.push_back(sighting.Place);
        }
        // One time in ten it is any point of the screen, and always when nothing can be clicked.
        if (!_places.empty() && Below(10) > 0) return _places[size_t(Below(int(_places.size())))];
        return {float(Below(Screen::Width())), float(Below(Screen::Height()))};
    }

    void Click() { _pilot.Click(Target::At(AnyPlace())); }
    void RightClick() { _pilot.Click(Target::At(AnyPlace()), MouseButton::Right); }
    void Drag() {
        // Drawn in a statement of its own, as the order in which arguments are evaluated isn't
        // fixed.
        const Target from = Target::At(AnyPlace());
        _pilot.Drag(from, Target::At(AnyPlace()));
    }
    void Scroll() {
        _pilot.MoveTo(AnyPlace());
        // From -3 to 3 notches; 0 turns nothing.
        _pilot.TurnWheel(float(Below(7) - 3));
    }
    void PressKey() {
        using enum Key;
        // Escape and Return stand twice and so come up twice as often.
        constexpr Key Keys[] = {Escape,    Escape,    Return,     Return,      Space,    Tab,    H,
                                I,         J,         Q,          R,           F,        W,      A,
                                S,         D,         Period,     Digit1,      Digit5,   Digit6, UpArrow,
                                DownArrow, LeftArrow, RightArrow, LeftBracket, Backspace};
        _pilot.PressKeys({Keys[Below(std::size(Keys))]});
    }
    void PressPad() { _pilot.PressPad(PadControl(Below(Veskaran::Count<PadControl>()))); }
    void Type() {
        constexpr const char* Texts[] = {"a", "42", "Größe", "[b]{0}", "  ", "狼"};
        _pilot.Type(Texts[Below(std::size(Texts))]);
    }
    void Dawdle() {
        _pilot.MoveTo(AnyPlace());
        _pilot.Seconds(2);
    }

    static constexpr int UsesOfALook = 5;

    Pilot& _pilot;
    std::mt19937 _random;
    std::vector<Vector2> _places;
    int _uses = 0;
};

}  // namespace

void RunMonkey(Pilot& pilot, int steps, int seed) {
    // Held until the function returns or a step throws.
    const Hold keepsRunning = Veskaran::VantleCommon::App::QuitBlocks.Take();
    Monkey monkey(pilot, seed);
    for (int step = 0; step < steps; ++step) monkey.Act();
}

}  // namespace Piloting
