#include "vantle/input/Keyboard.h"

#include <bitset>

namespace Vantle {
namespace {

std::bitset<256> KeysDown, KeysPressed, KeysReleased, KeysRepeated;
std::string typedText;

}  // namespace

bool Keyboard::IsDown(Key key) { return KeysDown[size_t(key)]; }
bool Keyboard::WentDown(Key key) { return KeysPressed[size_t(key)]; }
bool Keyboard::WentUp(Key key) { return KeysReleased[size_t(key)]; }
bool Keyboard::WentDownOrRepeated(Key key) { return WentDown(key) || KeysRepeated[size_t(key)]; }
bool Keyboard::IsAnyDown() { return KeysDown.any(); }
bool Keyboard::AnyWentDown() { return KeysPressed.any(); }
const std::string& Keyboard::TypedText() { return typedText; }

void Keyboard::BeginFrame() {
    KeysPressed = KeysReleased = KeysRepeated = 0;
    typedText.clear();
}

void Keyboard::Report(Key key, bool isDown) {
    if (key == Key::None || (!isDown && !IsDown(key))) return;
    (!isDown ? KeysReleased : IsDown(key) ? KeysRepeated : KeysPressed).set(size_t(key));
    KeysDown[size_t(key)] = isDown;
}

void Keyboard::ReportText(std::string_view text) { typedText += text; }

void Keyboard::ReleaseAll() {
    KeysReleased |= KeysDown;
    KeysDown.reset();
}

}  // namespace Vantle
