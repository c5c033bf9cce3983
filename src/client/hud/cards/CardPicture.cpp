/*
 * Draws a card's picture through a material made for it, with optional layers, scrolling and
 * frames. Load picks the shader, fills the material and shows the first frame; PlayAnimation then
 * loads the further frames or drops them. From then on OnUpdate advances one clock, from which
 * both the scroll offset and the current frame are computed. Load has to come first, since the
 * other steps work on the config, material and frames that it sets.
 */
#include "client/hud/cards/CardPicture.h"

#include <cmath>
#include <numbers>

#include "assets/CardAssets.h"
#include "assets/views/AtlasProfiles.h"
#include "common/core/Platform.h"
#include "common/logging/Log.h"
#include "engine/cards/Card.h"
#include "engine/cards/CardType.h"
#include "stage/render/Material.h"
#include "stage/ui/PictureData.h"
#include "stage/ui/UITexture.h"
#include "stage/ui/drawing/Picture.h"
#include "vantle/core/Clock.h"

namespace Veskaran::QuorvelVantle {

using namespace QuorvelEngine;

namespace {

// The properties for the offsets of the layers, in the order of their enumeration.
constexpr std::string_view ScrollProperties[] = {"_BackgroundOffset", "_MidgroundOffset",
                                                 "_ForegroundOffset"};

// Asks whether the picture exists before loading it, so a missing one is a null texture that the
// callers can test.
Vantle::TexturePtr LoadIfDrawn(const std::string& picture) {
    return Vantle::Pictures::Find(picture) ? Vantle::Picture::LoadTexture(picture) : nullptr;
}

// Phones and tablets play no animation faster than their profile allows.
int FrameRate(const CardAnimationConfig& config) {
    if (!Common::Platform::IsMobilePlatform()) return config.FramesPerSecond;
    // Without an active profile the card's own rate stands, on a phone too.
    const PixmoriDevice* profile = PixmoriAtlasController::Instance()->GetActiveDevice();
    return profile ? std::min(config.FramesPerSecond, profile->MaxCardFPS) : config.FramesPerSecond;
}

}  // namespace

const CardShaderConfig& CardShaderConfigs::GetConfig(const CardAsset& cardAsset, int skinIndex) {
    static constexpr CardShaderConfig::Layer Background{"_BackgroundTex", "-background"},
        Midground{"_MidgroundTex", "-midground"}, Foreground{"_ForegroundTex", "-foreground"};
    static const CardShaderConfig Anim{"Quorvel/Card/Anim", {Background}};
    static const CardShaderConfig AnimSpec{"Quorvel/Card/AnimSpec", {Background}};
    static const CardShaderConfig AnimBrew{"Quorvel/Card/AnimBrew", {Background}};
    static const CardShaderConfig AnimUV{"Quorvel/Card/AnimUV", {Background, Midground, Foreground}};
    static const CardShaderConfig AnimUVSpec{"Quorvel/Card/AnimUVSpec", {Background, Midground, Foreground}};

    const Card& card = *cardAsset.CardData();
    const bool gleams = card.Type() == CardType::Treasure || card.Type() == CardType::KingTreasure;
    // Comes before the other choices, so a brewable card gets this shader even if it is a treasure
    // or has a scroll mode.
    if (card.Brewable()) return AnimBrew;
    if (cardAsset.GetAnimationConfig(skinIndex).ScrollMode != CardAnimationScrollMode::None)
        return gleams ? AnimUVSpec : AnimUV;
    return gleams ? AnimSpec : Anim;
}

// The offset grows along the scroll angle, given in degrees, and may swing to the side of that
// line. At angle 0 and speed 0.1, five seconds give (0.5, 0) without sway.
Vantle::Vector2 CardPicture::ScrollOffset(const CardAnimationConfig& config, float seconds) {
    const float angle = float(config.ScrollAngle) * std::numbers::pi_v<float> / 180;
    const Vantle::Vector2 direction(std::cos(angle), std::sin(angle)), side(direction.y, -direction.x);
    const float distance = config.ScrollSpeed * seconds, amplitude = config.ScrollAmplitude;
    const bool sways = config.ScrollMode == CardAnimationScrollMode::Sine && amplitude > 0;
    // Dividing by the amplitude inside the sine makes the pitch the steepest sideways slope,
    // whatever the amplitude. That is why an amplitude of 0 must not get here.
    const float sway = sways ? std::sin(std::abs(distance) * config.ScrollPitch / amplitude) * amplitude : 0;
    return direction * distance + side * sway;
}

// The first frame is held for the delay and its own step, then the others follow. With a delay of
// 1, 10 frames per second and 5 frames, a loop lasts 1.5 seconds, and at 1.25 the index is
// int(0.25 / 0.1) = 2. There must be at least one frame.
size_t CardPicture::FrameAt(const CardAnimationConfig& config, size_t frameCount, float seconds) {
    const float step = 1.f / float(std::max(FrameRate(config), 1));
    const float inLoop = std::fmod(seconds, config.FirstFrameDelay + step * float(frameCount));
    // The upper bound catches a division that rounds up to the frame count at the very end of a
    // loop.
    return std::min(size_t(std::max(inLoop - config.FirstFrameDelay, 0.f) / step), frameCount - 1);
}

Vantle::UITexture& CardPicture::Widget() const { return *SceneObject().Component<Vantle::UITexture>(); }

void CardPicture::Load(const CardAsset& asset, int skinIndex) {
    const CardShaderConfig& shader = CardShaderConfigs::GetConfig(asset, skinIndex);
    _config = &asset.GetAnimationConfig(skinIndex);
    _isAnimated = asset.IsAnimated(skinIndex);
    _seconds = 0;
    _material = Vantle::Material::Create(shader.ShaderName);

    const auto setLayer = [this](std::string_view sampler, const Vantle::TexturePtr& texture) {
        if (!texture) return false;
        _material->SetTexture(sampler, texture);
        // For "_BackgroundTex" this sets "_BackgroundTexShown", and only when there is a texture
        // to show.
        _material->SetFloat(std::string(sampler) + "Shown", 1);
        return true;
    };
    for (const auto& [sampler, ending] : shader.ShaderTextureParams)
        setLayer(sampler, LoadIfDrawn(_config->AtlasName + std::string(ending)));
    // These run after the layers, so a custom picture replaces a layer on the same sampler. Unlike
    // a layer, one that is missing is logged.
    for (const auto& [sampler, picture] : _config->CustomSamplers)
        if (!setLayer(sampler, LoadIfDrawn(picture)))
            Log::Warn("Could not find texture for material sampler: {0}, texture: {1}, card: {2}", sampler,
                      picture, asset.AssetName());
    for (const auto& [property, color] : _config->CustomColors) _material->SetColor(property, color);

    _frames = {LoadIfDrawn(_config->AtlasName)};
    if (!_frames.front()) Log::Warn("Could not load first frame texture: {0}", _config->AtlasName);
    Widget().SetMaterial(_material);
    Widget().SetMainTexture(_frames.front());
    // Without a first frame the widget is made transparent, and a later Load that finds one makes
    // it visible again.
    Widget().SetAlpha(_frames.front() ? 1 : 0);
}

void CardPicture::LoadAtlas() {
    // With one frame held, the next name ends in "-2". Counting on from the frames already held
    // means that a second call adds no duplicates, and the first gap in the numbers ends the
    // search.
    while (Vantle::TexturePtr frame =
               LoadIfDrawn(_config->AtlasName + "-" + std::to_string(_frames.size() + 1)))
        _frames.push_back(std::move(frame));
}

// Before Load this does nothing, as _isAnimated is still false. Stopping leaves the clock running,
// so a scrolling layer goes on.
void CardPicture::PlayAnimation(bool play) {
    if (!_isAnimated) return;
    if (play) return LoadAtlas();
    _frames.resize(1);
    Widget().SetMainTexture(_frames.front());
}

void CardPicture::OnUpdate() {
    if (!_config) return;
    constexpr float LongestTime = 3600;  // the shaders have only floats
    _seconds = std::fmod(_seconds + Vantle::Clock::DeltaTime(), LongestTime);
    _material->SetFloat("_Seconds", _seconds);
    if (_config->ScrollMode != CardAnimationScrollMode::None) {
        const Vantle::Vector2 offset = ScrollOffset(*_config, _seconds);
        // The scroll layer's value is the index here, so ScrollProperties must change along with
        // that enumeration.
        _material->SetVector(ScrollProperties[size_t(_config->ScrollLayer)], {offset.x, offset.y, 0, 0});
    }
    const Vantle::TexturePtr& frame = _frames[FrameAt(*_config, _frames.size(), _seconds)];
    // The widget gets a texture only when the frame has changed, not at each update.
    if (_frames.size() > 1 && frame != Widget().MainTexture()) Widget().SetMainTexture(frame);
}

}  // namespace Veskaran::QuorvelVantle
