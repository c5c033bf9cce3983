/*
 * Reaches the system's browser, clipboard, screen rotation and message boxes through SDL. Two
 * strings keep the last accepted link and the last text set for the clipboard, so both can be read
 * back where there is no display.
 */
#include "stage/window/Desktop.h"

#include <SDL.h>

#include <algorithm>

#include "stage/window/Window.h"

namespace Vantle {
namespace {

std::string lastOpenedLink, ownClipboard;

}  // namespace

bool Desktop::OpenLink(const std::string& link) {
    if (!link.starts_with("http://") && !link.starts_with("https://")) return false;
    // The letters are compared unsigned. As signed values, the bytes of UTF-8 above 127 would be
    // negative and count as control characters.
    if (std::ranges::any_of(link, [](unsigned char letter) { return letter < ' '; })) return false;
    // Stored before the browser is asked, so LastLink also returns a link that then failed to
    // open.
    lastOpenedLink = link;
    // The system's opener gets the link as its one argument; no shell reads it.
    return !Window::IsOnDisplay() || SDL_OpenURL(link.c_str()) == 0;
}

const std::string& Desktop::LastLink() { return lastOpenedLink; }

std::string Desktop::Clipboard() {
    if (!Window::IsOnDisplay()) return ownClipboard;
    // SDL allocates the text, so it must go back through SDL_free, which happens after the
    // returned string has copied it.
    const std::unique_ptr<char, void (*)(void*)> text(SDL_GetClipboardText(), SDL_free);
    return text ? text.get() : "";
}

void Desktop::SetClipboard(const std::string& text) {
    ownClipboard = text;
    if (Window::IsOnDisplay()) SDL_SetClipboardText(text.c_str());
}

void Desktop::SetAutoRotation(bool isEnabled) {
    SDL_SetHint(SDL_HINT_ORIENTATIONS, isEnabled ? "LandscapeLeft LandscapeRight" : "LandscapeLeft");
}

int Desktop::Ask(const std::string& title, const std::string& text, const std::vector<std::string>& buttons) {
    if (!Window::IsOnDisplay()) return -1;
    std::vector<SDL_MessageBoxButtonData> data;
    // Each button's id is its index, as the size is read before the button is added, so SDL's
    // answer can be returned as it is. The texts are only pointed to and belong to the caller's
    // strings.
    for (const std::string& button : buttons) data.push_back({0, int(data.size()), button.c_str()});
    const SDL_MessageBoxData box{SDL_MESSAGEBOX_INFORMATION | SDL_MESSAGEBOX_BUTTONS_LEFT_TO_RIGHT,
                                 Window::Handle(),
                                 title.c_str(),
                                 text.c_str(),
                                 int(data.size()),
                                 data.data(),
                                 nullptr};
    int chosen = -1;
    return SDL_ShowMessageBox(&box, &chosen) == 0 ? chosen : -1;
}

}  // namespace Vantle
