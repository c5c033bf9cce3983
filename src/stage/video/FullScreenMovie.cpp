/*
 * Shows a film through a scene object that carries both a VideoPlayer and this behaviour. Play
 * sets the two up and lets the player start itself as soon as it is prepared. From then on
 * OnDrawGui paints the player's frame over the background, and OnUpdate destroys the object at the
 * end or on a cancelling press.
 */
#include "stage/video/FullScreenMovie.h"

#include "stage/input/Input.h"
#include "stage/video/Film.h"
#include "stage/video/VideoPlayer.h"
#include "stage/window/Screen.h"
#include "vantle/scene/World.h"
#include "vantle/ui/ImmediateGui.h"

namespace Vantle {

bool FullScreenMovie::Play(const std::string& url, const Color& background, ControlMode controlMode) {
    // Tested before anything is made, so an unknown film leaves no object behind.
    if (!VideoPlayer::FilmAt(url)) return false;
    Vantle::SceneObject& object = World::NewObject("Full-Screen Movie");
    object.SurviveSceneLoads();
    auto& player = object.AddComponent<VideoPlayer>();
    player.Url = url;
    player.Prepared.Add(&player, &VideoPlayer::Play);
    player.Prepare();

    auto& movie = object.AddComponent<FullScreenMovie>();
    movie._player = &player;
    movie._background = background;
    movie._controlMode = controlMode;
    return true;
}

void FullScreenMovie::OnUpdate() {
    const bool isCancelled =
        _controlMode == ControlMode::CancelOnInput && (Keyboard::AnyWentDown() || Mouse::WentDown());
    // A player that is still preparing isn't playing either. Without the first test the movie
    // would be destroyed before it began.
    if (!_player->IsPreparing() && (isCancelled || !_player->IsPlaying())) World::Destroy(SceneObject());
}

void FullScreenMovie::OnDrawGui(ImmediateGui& gui) {
    const Vector2 screen{float(Screen::Width()), float(Screen::Height())};
    gui.Picture({0, 0, screen.x, screen.y}, nullptr, _background);
    // The smaller ratio lets the whole frame fit: a screen of 1920 by 1200 gives min(1.5, 1.67),
    // so a picture of 1920 by 1080 with 60 pixels of background above and below.
    const Vector2 size =
        Film::FrameSize * std::min(screen.x / Film::FrameSize.x, screen.y / Film::FrameSize.y);
    const Vector2 corner = (screen - size) / 2;
    if (const TexturePtr frame = _player->Frame())
        gui.Picture({corner.x, corner.y, size.x, size.y}, frame, Color::White);
}

}  // namespace Vantle
