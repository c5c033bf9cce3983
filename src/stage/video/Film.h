#pragma once

#include "stage/templates/Component.h"

namespace Veskaran::QuorvelEngine {
class ContentReport;
}

namespace Vantle {

// A picture's time in a film, through which it drifts evenly. Places count from the middle of the frame.
struct FilmShot {
    std::string Picture;
    float At = 0;
    float Seconds = 1;
    float Fade = 0.5f;  // in and out
    Vector2 Position;
    Vector2 Drift;
    float Height = 720;
    float Growth = 1;      // the factor on its size at the end
    bool Returns = false;  // is farthest halfway and back at the end, for a film that loops
    bool Mirrored = false;
    Vantle::Color Color = Vantle::Color::White;

    SAVED_RECORD(FilmShot)
};

// A video made of the baked pictures, later shots over earlier ones: a record of content/stage/films.jsonc.
struct Film {
    static constexpr Vector2 FrameSize{1280, 720};

    float Seconds = 1;
    bool FillsWindow = false;  // its frame is as large as the interface, and each shot covers it
    Color Background{0, 0, 0, 1};
    std::vector<FilmShot> Shots;

    // Null when there is none.
    static const Film* Find(std::string_view name);
    static void CheckRecords(Veskaran::QuorvelEngine::ContentReport& report);

    SAVED_RECORD(Film)
};

}  // namespace Vantle
