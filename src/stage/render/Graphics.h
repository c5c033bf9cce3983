#pragma once

#include "common/weak/WeakEvent.h"
#include "stage/Forward.h"
#include "stage/render/Image.h"

namespace Vantle {

// Draws frames with the OpenGL 3.3 context that is current. The window needs a depth buffer and no samples.
class Graphics {
public:
    struct FrameFacts {
        int DrawCalls = 0, Triangles = 0;
    };

    // Once the context is current; false when it offers too little. Stop before the context goes.
    static bool Start();
    static void Stop();
    static bool IsStarted();

    // Draws all enabled cameras into the window, which has the size of the Screen.
    static void DrawFrame();
    // Draws them into a picture instead.
    static Image Capture();
    // Waits until everything has really been drawn, for measurements.
    static void Finish();
    static const FrameFacts& LastFrame();

    // Before the first camera draws.
    static Veskaran::Common::WeakEvent<>& BeforeFrame();
    // On top of all cameras, in pixels from the lower left.
    static Veskaran::Common::WeakEvent<Painter*>& Overlay();
};

}  // namespace Vantle
