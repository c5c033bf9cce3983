/*
 * Holds the film records and finds them by name. CheckRecords also goes through the shots of each
 * film and reports those whose picture can't be found.
 */
#include "stage/video/Film.h"

#include "data/content/ContentReport.h"
#include "stage/templates/StageRecords.h"
#include "stage/ui/PictureData.h"

namespace Vantle {
namespace {

// Made at the first call, so a lookup doesn't depend on the order in which static objects are set
// up.
StageRecords<Film>& Films() {
    static StageRecords<Film> films("films");
    return films;
}

}  // namespace

SAVED_MEMBERS(FilmShot, Picture, At, Seconds, Fade, Position, Drift, Height, Growth, Returns, Mirrored, Color)
SAVED_MEMBERS(Film, Seconds, FillsWindow, Background, Shots)

const Film* Film::Find(std::string_view name) { return Films().Find(name); }

void Film::CheckRecords(Veskaran::QuorvelEngine::ContentReport& report) {
    Films().Check(report);
    for (const auto& [name, film] : Films().All())
        for (const FilmShot& shot : film.Shots)
            if (!Pictures::Find(shot.Picture))
                report.Add({"content/stage/films.jsonc", 1}, "{0}: there is no picture {1}", name,
                           shot.Picture);
}

}  // namespace Vantle
