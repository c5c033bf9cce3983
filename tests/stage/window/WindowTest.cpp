/*
 * Checks the window without a display, quitting by signals of the system, and which links may be
 * opened. The tests share global state such as signal handlers and the close question, so what
 * they replace there they put back.
 */
#include "stage/window/Window.h"

#include <gtest/gtest.h>

#include <csignal>

#include "stage/window/Desktop.h"
#include "stage/window/Screen.h"
#include "stage/window/SystemEvents.h"
#include "vantle/core/Device.h"
#include "vantle/scene/Application.h"

using namespace Vantle;

namespace {

struct SizeListener : Trackable {
    void OnResized(int width, int) { Widths.push_back(width); }
    std::vector<int> Widths;
};

TEST(Window, OpensWithoutADisplayAndTellsOfEachNewSize) {
    Window::Open({.IsOffscreen = true});
    EXPECT_GE(Device::Current().Graphics.ShaderLevel, 33);
    SizeListener listener;
    Screen::Resized.Add(&listener, &SizeListener::OnResized);
    // Neither the repeated 1024 nor the width of 0 may reach the listener.
    for (const int width : {1024, 1024, 0, 1280}) Screen::SetResolution(width, 720, false);
    Window::Close();
    EXPECT_EQ(listener.Widths, (std::vector{1024, 1280}));
}

TEST(Window, QuitsTheGameWhenItsTerminalClosesOrTheMachineShutsDown) {
    Window::Open({.IsOffscreen = true});
    Application::AskBeforeClosing = [] { return true; };
    // Remembers the present handlers and starts from the default ones, so that those found later
    // come from QuitWithTerminal.
    const auto atHangup = std::signal(SIGHUP, SIG_DFL), atEnd = std::signal(SIGTERM, SIG_DFL);
    SystemEvents::QuitWithTerminal();
    // Under the default handler this would end the test process.
    std::raise(SIGTERM);
    // std::signal returns the handler it replaces. One line thus compares both and restores the
    // old ones.
    EXPECT_EQ(std::signal(SIGHUP, atHangup), std::signal(SIGTERM, atEnd));
    // The game is checked for quitting only after the events were polled.
    SystemEvents::Poll();
    Window::Close();
    Application::AskBeforeClosing = nullptr;
    EXPECT_TRUE(Application::IsQuitting());
}

TEST(Desktop, OpensWebLinksOnly) {
    EXPECT_TRUE(Desktop::OpenLink("https://example.org/?a=1&b=$(x)"));
    for (const char* text : {"file:///etc/passwd", "httpd.conf", "--help", "", "http://example.org/\nx"})
        EXPECT_FALSE(Desktop::OpenLink(text)) << text;
    // The refused texts leave the last link alone, and the opened one is kept unchanged, shell
    // characters included.
    EXPECT_EQ(Desktop::LastLink(), "https://example.org/?a=1&b=$(x)");
}

}  // namespace
