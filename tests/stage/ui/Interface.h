/*
 * Lets interface tests build a tree of objects from JSON text and work it with simulated input.
 * Show comes first, since Object and the helpers based on it search below the root that it
 * creates. Input is posted and followed by a frame, so its effects can be checked as soon as a
 * helper returns.
 */
#pragma once

#include <gtest/gtest.h>

#include "stage/StageComponents.h"
#include "stage/input/Input.h"
#include "stage/templates/TemplateFiles.h"
#include "stage/ui/UIRoot.h"
#include "stage/ui/events/UIEvents.h"
#include "stage/window/FrameLoop.h"
#include "stage/window/Screen.h"
#include "vantle/core/Clock.h"
#include "vantle/resources/Template.h"

namespace Vantle {

// An interface made of a text, and a mouse to use it with. Places are in its units.
class Interface : public testing::Test {
protected:
    void SetUp() override {
        // Fixes a frame at .02 seconds, so counts of frames stand for exact times: Frames(10) is
        // .2 seconds.
        Clock::SetCaptureFrameRate(50);
        Input::Reset();
        RegisterStageComponents();
        RegisterTemplateFiles();
    }
    void TearDown() override {
        World::Clear();
        Input::Reset();
        Screen::SetResolution(1280, 720, false);
        Clock::SetCaptureFrameRate(0);
    }

    void Show(const std::string& children) {
        // The text goes between the braces of "Children", so it has to be a list of named objects
        // without braces of its own.
        RegisterTemplateText("tests/Interface", R"({"From": "kit/Root", "Children": {)" + children + "}}");
        _root = &Template::Load("tests/Interface")->Instantiate();
        Frames();
    }
    SceneObject& Object(std::string_view name) const {
        // The name must exist below the root, as the result is used unchecked. The same goes for
        // the component in The.
        return _root->Transform().Search(name)->SceneObject();
    }
    template <class T>
    T& The(std::string_view name) const {
        return *Object(name).Component<T>();
    }
    Vector2 PlaceOf(std::string_view name) const { return Object(name).Transform().Position().XY(); }

    static void Frames(int count = 1) {
        while (count-- > 0) FrameLoop::Update();
    }
    static void Do(InputEvent event) {
        Input::Post(event);
        Frames();
    }
    // The middle of the screen is the origin. With 1280 by 720 pixels and one pixel per unit,
    // {300, 0} becomes {940, 360}.
    static Vector2 Pixels(Vector2 place) { return Screen::Size() / 2 + place * UIRoot::PixelsPerUnit(); }
    static void MoveTo(Vector2 place) { Do(InputEvents::MouseMoved{Pixels(place)}); }
    static void Press(bool isDown) { Do(InputEvents::MouseButtonChanged{MouseButton::Left, isDown}); }
    // Takes three frames, one for each event, so that pressing already finds the pointer in its
    // new place.
    static void Click(Vector2 place) {
        MoveTo(place);
        Press(true);
        Press(false);
    }
    // Asks the cameras without posting input, so neither the pointer nor any hover changes. An
    // empty name means that nothing was hit.
    static std::string Hit(Vector2 place) {
        const PickHit hit = UIEventCamera::Pick(Pixels(place));
        return hit ? hit.Object->Name() : "";
    }

private:
    SceneObject* _root = nullptr;
};

}  // namespace Vantle
