#pragma once

#include <bitset>

namespace Vantle {

enum class Key { LeftControl, RightControl, LeftShift, RightShift, L, Count };

// The state of the keys, as the window reports it. Without a window no key is ever down.
class Keyboard {
public:
    static bool IsDown(Key key) { return _isDown[size_t(key)]; }
    // Whether the key went down since the last frame.
    static bool WentDown(Key key) { return _wentDown[size_t(key)]; }

    static void Report(Key key, bool isDown) {
        _wentDown[size_t(key)] = isDown && !IsDown(key);
        _isDown[size_t(key)] = isDown;
    }
    static void EndFrame() { _wentDown.reset(); }

private:
    inline static std::bitset<size_t(Key::Count)> _isDown;
    inline static std::bitset<size_t(Key::Count)> _wentDown;
};

}  // namespace Vantle
