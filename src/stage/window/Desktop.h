#pragma once

#include <string>
#include <vector>

namespace Vantle {

// What lies outside the window. Without a display nothing leaves the program: no link opens, no dialog shows,
// and the clipboard is its own.
class Desktop {
public:
    // Hands a link that begins with "http://" or "https://" to the browser. False for any other text.
    static bool OpenLink(const std::string& link);
    // The last that was accepted.
    static const std::string& LastLink();

    static std::string Clipboard();
    static void SetClipboard(const std::string& text);

    // For a device that is held: whether the picture may turn over. It stays wider than high.
    static void SetAutoRotation(bool isEnabled);

    // Shows the system's dialog and waits. The index of the chosen button, or -1 when none was.
    static int Ask(const std::string& title, const std::string& text,
                   const std::vector<std::string>& buttons);
};

}  // namespace Vantle
