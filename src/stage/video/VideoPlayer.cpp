/*
 * Plays a film by having a camera of its own render the current shots into a texture, which Frame
 * hands out. Prepare only sets a flag; the next OnUpdate finds the film and raises Prepared or
 * Failed. Play then creates the camera, whose AfterRender event calls Draw. Stop destroys the
 * camera and forgets the film and its textures, and it also runs when a film that doesn't loop is
 * over.
 */
#include "stage/video/VideoPlayer.h"

#include <algorithm>
#include <cmath>
#include <filesystem>
#include <numbers>

#include "stage/render/Camera.h"
#include "stage/render/Material.h"
#include "stage/render/Mesh.h"
#include "stage/render/Painter.h"
#include "stage/ui/UIRoot.h"
#include "stage/ui/drawing/Picture.h"
#include "stage/video/Film.h"
#include "stage/window/Screen.h"
#include "vantle/core/Clock.h"
#include "vantle/math/Scalars.h"

namespace Vantle {
namespace {

// Before every camera that may show the frame.
constexpr float FilmCameraDepth = -100;

// A larger window gets a larger frame, up to twice the film's own size.
float FrameZoom() { return std::clamp(UIRoot::PixelsPerUnit(), 1.f, 2.f); }

Vector2 FrameSizeOf(const Film& film) { return film.FillsWindow ? UIRoot::VisibleSize() : Film::FrameSize; }

// At 1.5 pixels per unit a film of 1280 by 720 gets a texture of 1920 by 1080.
RenderTexturePtr NewFrame(Vector2 size) {
    return RenderTexture::GetTemporary(int(size.x * FrameZoom()), int(size.y * FrameZoom()));
}

// NAME-large is the same picture with more pixels.
std::string BestPicture(const std::string& name) {
    const std::string large = name + "-large";
    return FrameZoom() > 1 && Pictures::Find(large) ? large : name;
}

}  // namespace

// "videos/intro.mp4" finds the film "intro".
const Film* VideoPlayer::FilmAt(const std::string& url) {
    return Film::Find(std::filesystem::path(url).stem().string());
}

void VideoPlayer::Prepare() {
    // Stop clears the flag too, so it has to come before the flag is set.
    Stop();
    _isPreparing = true;
}

void VideoPlayer::Play() {
    // Without a film the flag stays untouched, and a second call while playing returns here
    // instead of making another camera.
    if (!_film || std::exchange(_isPlaying, true)) return;
    Camera& camera = World::NewObject("Film Camera").AddComponent<Camera>();
    camera.Depth = FilmCameraDepth;
    camera.CullingMask = LayerMask();
    camera.BackgroundColor = _film->Background;
    camera.Orthographic = true;
    camera.AfterRender.Add(this, &VideoPlayer::Draw);
    camera.SceneObject().SurviveSceneLoads();
    _camera = &camera;
    // Gives the new camera its size and texture. FitFrame uses neither argument, as it asks UIRoot
    // itself.
    FitFrame(Screen::Width(), Screen::Height());
}

void VideoPlayer::OnWake() { Screen::Resized.Add(this, &VideoPlayer::FitFrame); }

void VideoPlayer::FitFrame(int, int) {
    // The window may be resized while nothing plays. With a camera there is also a film, as Stop
    // drops both.
    if (!_camera) return;
    const Vector2 size = FrameSizeOf(*_film);
    // Half the height makes one camera unit one unit of the film: a frame 720 high reaches from
    // -360 to 360 around the middle.
    _camera->OrthographicSize = size.y / 2;
    _camera->Target = NewFrame(size);
}

void VideoPlayer::Stop() {
    if (_camera) World::Destroy(_camera->SceneObject());
    _camera = nullptr;
    _film = nullptr;
    _pictures.clear();
    _time = 0;
    _isPreparing = _isPlaying = false;
}

TexturePtr VideoPlayer::Frame() const { return _camera ? _camera->Target : nullptr; }

void VideoPlayer::OnUpdate() {
    // The flag is cleared before the events are raised, so a listener may call Prepare again.
    // Returning here also leaves the clock alone in this update, and a film started by Prepared
    // begins at its first moment.
    if (std::exchange(_isPreparing, false)) {
        _film = FilmAt(Url);
        return _film ? Prepared.Raise() : Failed.Raise("there is no film for " + Url);
    }
    if (!_isPlaying) return;
    _time += Clock::UnscaledDeltaTime();
    if (_time >= _film->Seconds) IsLooping ? SetTime(Repeat(_time, _film->Seconds)) : Stop();
}

void VideoPlayer::Draw(Painter* painter) {
    if (!_film) return;
    const Vector2 frame = FrameSizeOf(*_film);
    Material material("Unlit");
    for (const FilmShot& shot : _film->Shots) {
        const float time = _time - shot.At;
        // The end is excluded: a shot at 2 for 3 seconds is gone at 5, where the next can begin.
        // Whatever passes has Seconds above 0, so the division below holds.
        if (time < 0 || time >= shot.Seconds) continue;
        const std::string name = BestPicture(shot.Picture);
        // The reference lets the loaded texture go straight into the map, which keeps it until
        // Stop. A failed load leaves null there and is tried again at the next draw.
        TexturePtr& picture = _pictures[name];
        if (!picture) picture = Picture::LoadTexture(name);
        if (!picture) continue;

        float progress = time / shot.Seconds;
        // Runs there and back along a cosine: a quarter of the time gives 0.5, half gives 1, and
        // the end comes back to 0 without a jump.
        if (shot.Returns) progress = (1 - std::cos(progress * 2 * std::numbers::pi_v<float>)) / 2;
        const float shape = float(picture->Width()) / float(picture->Height());
        float height = shot.Height;
        // Raises the height until the picture covers the frame both ways: a 16:9 picture in a
        // frame of 1600 by 720 needs 1600 / 1.78 = 900.
        if (_film->FillsWindow) height = std::max({height, frame.y, frame.x / shape});
        height *= Lerp(1.0f, shot.Growth, progress);
        const float width = height * shape;
        const Vector3 size{shot.Mirrored ? -width : width, height, 1};
        Color color = shot.Color;
        // The nearer end of the shot counts: with 4 seconds and a fade of 0.5, the alpha is halved
        // at 0.25 and again at 3.75. The test keeps a fade of 0 from dividing.
        if (shot.Fade > 0) color.a *= Clamp01(std::min(time, shot.Seconds - time) / shot.Fade);
        material.SetMainTexture(picture);
        material.SetMainColor(color);
        painter->Draw(*Mesh::Quad(), material,
                      Matrix4::Transform((shot.Position + shot.Drift * progress).AddZ(1), {}, size));
    }
}

}  // namespace Vantle
