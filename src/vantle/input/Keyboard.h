#pragma once

#include <cstdint>
#include <string>
#include <string_view>

namespace Vantle {

// Letters are the keys that bear them; all other keys are named by their place on an American keyboard.
#define VANTLE_KEYS                                                                                        \
    None, A, B, C, D, E, F, G, H, I, J, K, L, M, N, O, P, Q, R, S, T, U, V, W, X, Y, Z, Digit1, Digit2,    \
        Digit3, Digit4, Digit5, Digit6, Digit7, Digit8, Digit9, Digit0, Return, Escape, Backspace, Tab,    \
        Space, Minus, Equals, LeftBracket, RightBracket, Backslash, Hash, Semicolon, Quote, BackQuote,     \
        Comma, Period, Slash, CapsLock, F1, F2, F3, F4, F5, F6, F7, F8, F9, F10, F11, F12, PrintScreen,    \
        ScrollLock, Pause, Insert, Home, PageUp, Delete, End, PageDown, RightArrow, LeftArrow, DownArrow,  \
        UpArrow, NumLock, KeypadDivide, KeypadMultiply, KeypadMinus, KeypadPlus, KeypadEnter, LeftControl, \
        LeftShift, LeftAlt, LeftCommand, RightControl, RightShift, RightAlt, RightCommand
enum class Key : uint8_t { VANTLE_KEYS };

// The keys in this frame. Without a window no key is ever down.
class Keyboard {
public:
    static bool IsDown(Key key);
    static bool WentDown(Key key);
    static bool WentUp(Key key);
    // Also whenever the system repeats a key that is held, as an editor needs it.
    static bool WentDownOrRepeated(Key key);
    static bool IsAnyDown();
    static bool AnyWentDown();

    // The left key or the right.
    static bool IsShiftDown() { return IsDown(Key::LeftShift) || IsDown(Key::RightShift); }
    static bool IsControlDown() { return IsDown(Key::LeftControl) || IsDown(Key::RightControl); }
    static bool IsAltDown() { return IsDown(Key::LeftAlt) || IsDown(Key::RightAlt); }

    // The printable characters that were typed for this frame, after its keys went down.
    static const std::string& TypedText();

private:
    friend class Input;

    static void BeginFrame();
    // A key that goes down while it is down repeats.
    static void Report(Key key, bool isDown);
    static void ReportText(std::string_view text);
    static void ReleaseAll();
};

}  // namespace Vantle
