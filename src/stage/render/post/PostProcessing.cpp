#include "stage/render/post/PostProcessing.h"

#include <algorithm>
#include <cmath>

#include "stage/render/Camera.h"
#include "stage/render/QualitySettings.h"
#include "stage/render/ScenePass.h"
#include "vantle/core/Clock.h"

namespace Vantle {

namespace {

// Blurs are measured in a picture of so many rows, so that they look the same at every size.
constexpr int BlurRows = 720;
constexpr int MaxBlurIterations = 8;
constexpr int BlendedLookupSteps = 32;

void Fit(RenderTexturePtr& texture, int width, int height, bool hasDepth = false) {
    if (!texture || texture->Width() != width || texture->Height() != height)
        texture = std::make_shared<RenderTexture>(width, height, hasDepth);
}

void Filter(TexturePtr source, Material& material, const RenderTexture& target) {
    const Gl::Surface surface = Gl::Surface::Of(target);
    Gl::Bind(surface);
    material.SetMainTexture(std::move(source));
    Painter(nullptr, {}, surface.Whole()).DrawFullScreen(material);
    material.SetMainTexture(nullptr);
}

// Blurs a picture into a copy with fewer rows. The spread is in that copy's texels.
void Blur(const RenderTexturePtr& source, RenderTexturePtr& target, int rows, float spread, int iterations,
          BlurType type) {
    const int height = std::clamp(rows, 1, source->Height());
    const int width = std::max(source->Width() * height / source->Height(), 1);
    const Vector2 texel{1 / float(width), 1 / float(height)};
    Fit(target, width, height);

    Material& shrink = *Material::Load("Hidden/Shrink");
    shrink.SetVector("_Parameter", {texel.x / 4, texel.y / 4, 0, 0});
    Filter(source, shrink, *target);

    Material& blur = *Material::Load("Hidden/FastBlur");
    blur.SetKeyword("FEW_SAMPLES", type == BlurType::SgxGauss);
    const RenderTexturePtr between = RenderTexture::GetTemporary(width, height);
    for (int i = 0; i < std::min(iterations, MaxBlurIterations); ++i) {
        const float step = spread * (1 + float(i) / 2);
        blur.SetVector("_Parameter", {texel.x * step, 0, 0, 0});
        Filter(target, blur, *between);
        blur.SetVector("_Parameter", {0, texel.y * step, 0, 0});
        Filter(between, blur, *target);
    }
}

}  // namespace

SAVED_MEMBERS(PostProcessing, Profile, RenderScale)

void PostProcessing::OnDisable() {
    _scene = _still = _lastFrame = _blurred = _unfocused = _lookup = nullptr;
    _final = nullptr;
    _keptStill = _keptBlur = {};
}

void PostProcessing::PrepareWithout() { Gl::Values().SetFloat("Occlusion", 0); }

ShaderFeatures PostProcessing::Prepare() const {
    ShaderProperties& values = Gl::Values();
    values.SetFloat("Occlusion",
                    Profile.AmbientOcclusion.IsActive() ? Profile.AmbientOcclusion.Settings.Intensity : 0);
    if (!Profile.GlobalFog.IsActive()) return ShaderFeatures::None;
    const GlobalFogSettings& fog = Profile.GlobalFog.Settings;
    values.SetFloat("_StartDistance", fog.StartDistance);
    values.SetFloat("_GlobalDensity", fog.GlobalDensity / 100);
    values.SetVector("_Y", {fog.Height, 1 / std::max(fog.HeightScale, .001f), 0, 0});
    values.SetColor("_FogColor", fog.GlobalFogColor);
    return ShaderFeatures::GlobalFog;
}

float PostProcessing::BlurAmount() const {
    return Profile.Blur.IsActive() ? std::clamp(Profile.Blur.Settings.BlurAmount, 0.f, 1.f) : 0;
}

bool PostProcessing::IsTilted() const {
    return Profile.TiltShift.IsActive() && Profile.TiltShift.Settings.BlurAmount > 0;
}

bool PostProcessing::HasFocus(const Camera& camera) const {
    return (IsTilted() || Profile.DepthOfField.IsActive()) && BlurAmount() < 1 && !camera.Orthographic;
}

void PostProcessing::Draw(ScenePass& pass, const Gl::Surface& surface, const Rect& viewport,
                          std::vector<Rect> covers) {
    const auto scaled = [&](float pixels) {
        return std::max(int(std::lround(pixels * std::clamp(RenderScale, 0.f, 1.f))), 1);
    };
    Fit(_scene, scaled(viewport.width), scaled(viewport.height), true);
    if (!_final) _final = Material::Create("Hidden/Final");

    const int samples = QualitySettings::Current().AntiAliasing;
    Signature settings;
    settings.Add(_scene->Width(), _scene->Height(), samples, pass.Camera().Clear, Profile.GlobalFog.Settings,
                 Gl::Values().GetFloat("Occlusion"));
    const float blur = BlurAmount();
    // A blur would spread what is left out under the covers beyond their panels.
    if (blur > 0 || HasFocus(pass.Camera()) || Profile.MotionBlur.IsActive()) covers.clear();
    _covers.Set(std::move(covers), viewport.Size(), 2 * viewport.width / float(_scene->Width()));
    // Clouds that drift behind a full blur look the same at a part of the frames.
    constexpr int FramesOfALayout = 3;
    if (blur == 1 && Clock::FrameCount() % FramesOfALayout == 0) _layout = pass.LayoutSignature();
    const Signature blurred = Signature(_layout).Add(settings, Profile.Blur.Settings, blur);
    const bool isBlurKept = std::exchange(_keptBlur, blurred) == blurred && blur == 1;
    if (!isBlurKept) {
        DrawScene(pass, pass.StillSignature().Add(settings));
        BlendWithLastFrame();
    }

    _final->SetKeyword("SMEAR", samples < 2 && blur < 1);
    _final->SetKeyword("ENLARGED", float(_scene->Width()) < viewport.width);
    AddBlur(*_final, blur, isBlurKept);
    AddFocus(*_final, pass);
    AddGrading(*_final);
    const bool fills = pass.Camera().Clear == CameraClear::Color;
    _final->SetKeyword("OPAQUE", fills && pass.Camera().BackgroundColor.a == 1);
    _final->State.Blend = fills ? BlendMode::Opaque : BlendMode::Alpha;
    Gl::Bind(surface, viewport);
    if (pass.Camera().Clear != CameraClear::Nothing) Gl::Clear(viewport, std::nullopt);
    Painter(nullptr, {}, viewport).DrawFullScreen(*_final, _covers.Open());
    Gl::Flush();
}

void PostProcessing::DrawScene(ScenePass& pass, Signature signature) {
    const int samples = QualitySettings::Current().AntiAliasing;
    const Gl::Surface scene = Gl::Surface::Of(*_scene);
    const Gl::Surface canvas = samples < 2 ? scene : _sampled.Prepare(scene.Width, scene.Height, samples);
    // The still scenery can't be kept at fine quality: there the sea moves, and figures cast shadows on it.
    const bool canKeep =
        pass.HasStill() && samples < 2 && QualitySettings::Current().Shadows != ShadowQuality::All;

    if (canKeep && _keptStill == signature) {
        RestoreStill(canvas);
    } else {
        const Camera& camera = pass.Camera();
        Gl::Bind(canvas);
        Gl::Clear(canvas.Whole(), camera.Clear == CameraClear::Color ? camera.BackgroundColor : Color::Clear);
        // A picture that is kept must be whole, since panels come and go.
        if (canKeep && _lastStill != signature) _covers.Shut(canvas.Whole());
        pass.DrawStill(canvas.Whole());
        // A picture is kept once it has come twice: a moving camera would pay for copies that are never used.
        if (canKeep && _lastStill == signature) {
            Fit(_still, scene.Width, scene.Height, true);
            Gl::Copy(canvas, Gl::Surface::Of(*_still));
            Gl::Bind(canvas);
            _keptStill = signature;
        }
    }
    _lastStill = signature;
    pass.DrawMoving(canvas.Whole());
    if (samples >= 2) Gl::Copy(canvas, scene);
}

// A renderer without a GPU does this beside the work that follows, which it doesn't with a copy.
void PostProcessing::RestoreStill(const Gl::Surface& canvas) const {
    Material& restore = *Material::Load("Hidden/Restore");
    restore.SetMainTexture(_still);
    restore.SetTexture("_Depth", _still->DepthTexture());
    Gl::Bind(canvas);
    Gl::Clear(canvas.Whole(), std::nullopt);
    Painter(nullptr, {}, canvas.Whole()).DrawFullScreen(restore);
    restore.SetMainTexture(nullptr);
    restore.SetTexture("_Depth", nullptr);
    Gl::Flush();
}

void PostProcessing::BlendWithLastFrame() {
    if (!Profile.MotionBlur.IsActive()) {
        _lastFrame = nullptr;
        return;
    }
    if (_lastFrame) {
        Material& blend = *Material::Load("Hidden/FrameBlend");
        blend.SetMainColor({1, 1, 1, Profile.MotionBlur.Settings.FrameBlending});
        Filter(_lastFrame, blend, *_scene);
    }
    Fit(_lastFrame, _scene->Width(), _scene->Height());
    Gl::Copy(Gl::Surface::Of(*_scene), Gl::Surface::Of(*_lastFrame));
}

void PostProcessing::AddBlur(Material& final, float amount, bool isKept) {
    const BlurSettings& blur = Profile.Blur.Settings;
    if (amount > 0 && !isKept)
        Blur(_scene, _blurred, BlurRows / 2 >> std::clamp(blur.Downsample, 0, 4), blur.BlurSize * amount / 4,
             blur.BlurIterations, blur.BlurType);
    final.SetKeyword("BLUR", amount > 0 && amount < 1);
    final.SetMainTexture(amount < 1 ? _scene : _blurred);
    final.SetVector("_Texel", {1 / float(_scene->Width()), 1 / float(_scene->Height()), 0, 0});
    final.SetTexture("_Blurred", _blurred);
    // The spread grows with the amount too, so the sharp picture can give way early and leave no ghost.
    final.SetFloat("_BlurAmount", std::min(2.5f * amount, 1.f));
}

void PostProcessing::AddFocus(Material& final, const ScenePass& pass) {
    const Camera& camera = pass.Camera();
    const bool isOn = HasFocus(camera);
    final.SetKeyword("TILTSHIFT", isOn);
    if (!isOn) return;

    // A focal point of 0 stands for the middle of the picture.
    const TiltShiftSettings lens =
        IsTilted()
            ? Profile.TiltShift.Settings
            : TiltShiftSettings{.FocalPoint = 0, .Smoothness = Profile.DepthOfField.Settings.Smoothness};
    Blur(_scene, _unfocused, BlurRows / std::max(lens.RenderTextureDivider, 1), lens.MaxBlurSpread / 4,
         lens.BlurIterations, BlurType::SgxGauss);
    const float foreground = lens.EnableForegroundBlur ? float(lens.ForegroundBlurIterations) /
                                                             float(std::max(lens.BlurIterations, 1))
                                                       : 0;
    final.SetTexture("_TiltShift_Blurred", _unfocused);
    final.SetTexture("_Depth", _scene->DepthTexture());
    final.SetVector("_DepthRange", {camera.Near, camera.Far, 0, 0});
    final.SetVector("_SimpleDofParams",
                    {lens.FocalPoint, 8 / std::max(lens.Smoothness, .01f), std::min(foreground, 1.f), 0});
    final.SetFloat("_TiltShift_BlurAmount", std::min(lens.BlurAmount, 1.f));
}

void PostProcessing::AddGrading(Material& final) {
    const ChromaticaSettings& grading = Profile.Chromatica.Settings;
    const bool isOn = Profile.Chromatica.IsActive() && grading.LutTextureFrom && grading.LutTextureTo;
    final.SetKeyword("CHROMATICA", isOn);
    if (!isOn) return;

    if (!_lookup || _inLookup != grading) BlendLookups(grading);
    final.SetTexture("_Lookup", _lookup);
}

// Blends the two lookup textures into a finer one, so that each pixel needs only one entry of it.
void PostProcessing::BlendLookups(const ChromaticaSettings& grading) {
    Material& blend = *Material::Load("Hidden/LookupBlend");
    blend.SetTexture("_Chromatica_LookupTexFrom", grading.LutTextureFrom);
    blend.SetTexture("_Chromatica_LookupTexTo", grading.LutTextureTo);
    blend.SetFloat("_Chromatica_BlendAmount", std::clamp(grading.BlendAmount, 0.f, 1.f));
    Fit(_lookup, BlendedLookupSteps * BlendedLookupSteps, BlendedLookupSteps);
    Filter(nullptr, blend, *_lookup);
    _inLookup = grading;
}

}  // namespace Vantle
