/*
 * Draws a frame: the hooks run, then the enabled cameras from the lowest depth up, then the
 * overlay in pixels. DrawFrame sends this to the window and Capture to a temporary texture,
 * through the same DrawCameras. Without a successful Start, neither draws anything.
 */
#include "stage/render/Graphics.h"

#include <epoxy/gl.h>

#include <algorithm>
#include <cmath>
#include <span>

#include "stage/render/Camera.h"
#include "stage/render/QualitySettings.h"
#include "stage/render/Renderer.h"
#include "stage/render/ScenePass.h"
#include "stage/render/post/PostProcessing.h"
#include "stage/window/Screen.h"
#include "vantle/core/Clock.h"
#include "vantle/scene/SceneObject.h"

namespace Vantle {

namespace {

bool isGraphicsStarted = false;

ShaderFeatures QualityFeatures() {
    return QualitySettings::Current().Shadows == ShadowQuality::All ? ShaderFeatures::Fine
                                                                    : ShaderFeatures::None;
}

// The pixels that the cameras after this one will paint over.
std::vector<Rect> CoversOf(const Camera& camera, std::span<Camera* const> later) {
    std::vector<Rect> covers;
    // Covers are sought just among cameras that share the screen and the very same pixels; a
    // camera with a texture has none.
    if (camera.Target) return covers;
    for (const Camera* other : later) {
        if (!other->IsActiveAndEnabled() || other->Target || other->PixelRect() != camera.PixelRect())
            continue;
        const Painter painter(other, other->WorldToClip(), other->PixelRect());
        for (Renderer* renderer : Renderer::All())
            if (other->CullingMask.Has(renderer->SceneObject().Layer())) renderer->AddCovers(painter, covers);
    }
    return covers;
}

void DrawCamera(Camera& camera, std::span<Camera* const> later, const Gl::Surface& screen) {
    // Shared by all cameras and gathered anew for each, so nothing in it may be relied on after
    // the next camera.
    static ScenePass pass;
    // Comes before Target and viewport are read, so a hook may still change them.
    camera.BeforeRender.Raise(&camera);
    const Gl::Surface surface = camera.Target ? Gl::Surface::Of(*camera.Target) : screen;
    const Rect viewport = camera.PixelRect();

    auto* effects = camera.SceneObject().Component<PostProcessing>();
    if (effects && effects->Enabled() && camera.CullingMask.Bits != 0) {
        pass.Gather(camera, QualityFeatures() | effects->Prepare());
        effects->Draw(pass, surface, viewport, CoversOf(camera, later));
    } else {
        // Comes before Gather on this path, just as Prepare does on the other.
        PostProcessing::PrepareWithout();
        pass.Gather(camera, QualityFeatures());
        Gl::Bind(surface, viewport);
        if (camera.Clear != CameraClear::Nothing)
            Gl::Clear(viewport, camera.Clear == CameraClear::Color ? std::optional(camera.BackgroundColor)
                                                                   : std::nullopt);
        pass.DrawStill(viewport);
        pass.DrawMoving(viewport);
    }

    Painter painter(&camera, camera.WorldToClip(), viewport);
    camera.AfterRender.Raise(&painter);
}

bool FillsScreen(const Camera* camera) {
    return !camera->Target && camera->Clear == CameraClear::Color && camera->Viewport == Rect{0, 0, 1, 1};
}

void DrawCameras(const Gl::Surface& screen) {
    // A frame begins with the context current, which the deletion needs.
    GpuName::DeleteReleased();
    RenderTexture::TrimPool();
    Gl::Counts() = {};
    // Shaders have only floats, in which longer times would count in frames.
    constexpr double LongestTime = 3600;
    // After 3,601 seconds shaders see 1 again.
    Gl::Values().SetFloat("Seconds", float(std::fmod(Clock::ScaledTime(), LongestTime)));
    // Raised before the list is copied, so cameras enabled here are drawn in this same frame.
    Graphics::BeforeFrame().Raise();

    // Hooks may enable and disable cameras.
    static std::vector<Camera*> cameras;
    cameras.clear();
    // Inserting behind equal depths keeps the order of enabling: depths 1, 0, 0 become 0, 0, 1
    // with the first 0 still ahead.
    for (Camera* camera : Camera::All())
        cameras.insert(std::ranges::upper_bound(cameras, camera->Depth, {}, &Camera::Depth), camera);

    // If no camera clears the whole screen, the last picture would show through where nothing is
    // drawn.
    if (std::ranges::none_of(cameras, FillsScreen)) {
        Gl::Bind(screen);
        Gl::Clear(screen.Whole(), Color{0, 0, 0, 1});
    }
    // Asked again for each camera, since a hook of an earlier one may have disabled it.
    for (size_t i = 0; i < cameras.size(); ++i)
        if (cameras[i]->IsActiveAndEnabled())
            DrawCamera(*cameras[i], std::span(cameras).subspan(i + 1), screen);

    Gl::Bind(screen);
    // Overlay points are pixels from the lower left: at a width of 1,920, x = 0 lands on -1, 960
    // on 0 and 1,920 on 1.
    const Vector3 scale{2.f / float(screen.Width), 2.f / float(screen.Height), 1};
    Painter painter(nullptr, Matrix4::Transform({-1, -1, -1}, Quaternion::Identity, scale), screen.Whole());
    Graphics::Overlay().Raise(&painter);
    painter.StopClipping();
}

}  // namespace

bool Graphics::Start() {
    if (epoxy_gl_version() < 33) return false;
    // Names from an earlier context mean nothing in this one, so their owners make new objects
    // when next asked.
    GpuName::ForgetContext();
    // Rows of pixels come without padding. By default OpenGL expects them to start at multiples of
    // four bytes, which a row of three one-byte pixels would break.
    glPixelStorei(GL_UNPACK_ALIGNMENT, 1);
    // Lets a surface that is drawn again at the same depth pass the test.
    glDepthFunc(GL_LEQUAL);
    glDisable(GL_DITHER);
    return isGraphicsStarted = true;
}

void Graphics::Stop() {
    GpuName::ForgetContext();
    isGraphicsStarted = false;
}

bool Graphics::IsStarted() { return isGraphicsStarted; }

void Graphics::DrawFrame() {
    if (!IsStarted()) return;
    DrawCameras({0, Screen::Width(), Screen::Height()});
}

Image Graphics::Capture() {
    if (!IsStarted()) return {};
    const RenderTexturePtr target = RenderTexture::GetTemporary(Screen::Width(), Screen::Height());
    // Runs a complete frame, so the hooks are raised and the counts start over here too.
    DrawCameras(Gl::Surface::Of(*target));
    Image image = target->ReadPixels();
    // Blending may leave the target partly clear, but the picture is to be opaque.
    for (Color32& pixel : image.Pixels) pixel.a = 255;
    return image;
}

void Graphics::Finish() {
    if (IsStarted()) glFinish();
}

// The counts are reset when a frame begins, so during a frame they show what it has drawn so far.
const Graphics::FrameFacts& Graphics::LastFrame() { return Gl::Counts(); }

Veskaran::Common::WeakEvent<>& Graphics::BeforeFrame() {
    static Veskaran::Common::WeakEvent<> beforeFrame;
    return beforeFrame;
}

Veskaran::Common::WeakEvent<Painter*>& Graphics::Overlay() {
    static Veskaran::Common::WeakEvent<Painter*> overlay;
    return overlay;
}

}  // namespace Vantle
