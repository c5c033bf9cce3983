#include "client/hud/encounters/fights/FighterSprite.h"

#include <array>
#include <cmath>
#include <numbers>
#include <numeric>

#include "vantle/core/Clock.h"
#include "vantle/math/Scalars.h"

namespace Veskaran::QuorvelVantle {

using Vantle::UIGeometry;
using Vantle::Vector2;

namespace {

// Places are in the units of a fighter's picture, from its lower left.
constexpr Vector2 FighterCanvas{600, 460};
constexpr Vector2 FighterNeck{235, 210}, FighterElbow{260, 120};
constexpr UIGeometry::Span EyelidPlace{{236, 268}, {300, 324}};
constexpr int FighterColumns = 24, FighterRows = 18;

// From 0 at one value to 1 at the other, without a kink.
float SmoothShare(float from, float to, float value) {
    const float t = Vantle::InverseLerp(from, to, value);
    return t * t * (3 - 2 * t);
}

// One moment of standing ready. The periods have no common measure, so that no loop can be seen.
class IdlePose {
public:
    explicit IdlePose(float seconds) : _seconds(seconds) {}

    Vector2 Move(Vector2 point) const {
        const float aboveShoulder = SmoothShare(180, 230, point.y);
        const float wrist = Vantle::Lerp(280, 345, aboveShoulder);
        const float weapon = SmoothShare(wrist, wrist + 50, point.x);
        const float chest = SmoothShare(20, 110, point.y) * (1 - aboveShoulder) * (1 - weapon);
        const float cloak = SmoothShare(170, 50, point.x);
        const auto turn = [point](Vector2 joint, float radians) {
            return Vector2{joint.y - point.y, point.x - joint.x} * radians;
        };
        Vector2 step = turn(FighterNeck, _nod) * (aboveShoulder * (1 - weapon));
        step += turn(FighterElbow, _heft) * weapon;
        step.x += (point.x - FighterNeck.x) * .022f * _breath * chest;
        step.x += _sway * point.y / FighterCanvas.y + cloak * 2.5f * Wave(2.3f, point.y / 70);
        // The picture is cut off at the bottom, and that edge must not rise into sight.
        step.y = (step.y + 4.5f * _breath) * SmoothShare(0, 170, point.y);
        return point + step;
    }

    // From 0 for an open eye to 1 for a shut one. Every third blink is a double one.
    float Lid() const {
        constexpr float Moments[] = {1.9f, 5.6f, 9.8f, 10.2f}, Round = 12.3f, HalfBlink = .11f;
        float lid = 0;
        for (const float moment : Moments)
            lid = std::max(lid, 1.5f * (1 - std::abs(std::fmod(_seconds, Round) - moment) / HalfBlink));
        return std::min(lid, 1.f);
    }

private:
    float Wave(float period, float lag = 0) const {
        return std::sin(2 * std::numbers::pi_v<float> * _seconds / period - lag);
    }

    static constexpr float BreathSeconds = 3.1f;
    float _seconds;
    float _breath = Wave(BreathSeconds);
    float _nod = .02f * Wave(BreathSeconds, .9f) + .016f * Wave(7.3f);
    float _heft = .026f * Wave(BreathSeconds, 1.7f) + .02f * Wave(4.7f);
    float _sway = 5 * Wave(5.9f);
};

}  // namespace

const Vantle::PictureData* FighterSprite::EyelidFor(std::string_view picture) {
    const std::string_view file = picture.substr(picture.find('/') + 1);
    return Vantle::Pictures::Find("fighters/lid-" + std::string(file.substr(0, file.find('-'))));
}

void FighterSprite::OnUpdate() {
    _seconds += Vantle::Clock::UnscaledDeltaTime();
    MarkAsChanged();
}

void FighterSprite::Fill(UIGeometry& geometry, float pixelsPerUnit) {
    const Vantle::PictureData* figure = Data();
    if (!figure) return;
    // Two who face each other don't breathe in step.
    const int headStart = std::accumulate(Sprite().begin(), Sprite().end(), 0) % 37;
    const IdlePose pose(_seconds + float(headStart));
    const UIGeometry::Span place = Place();
    const Vantle::Color32 color = Tint();
    const auto vertexAt = [&](Vector2 point, Vector2 uv) {
        const Vector2 moved = pose.Move(point);
        return UIGeometry::Vertex{place.At({moved.x / FighterCanvas.x, moved.y / FighterCanvas.y}).AddZ(0),
                                  uv, color};
    };

    const Vantle::Picture body = Vantle::Picture::OnPage(*figure, Width() * pixelsPerUnit);
    std::array<UIGeometry::Vertex, FighterColumns + 1> below, above;
    for (int row = 0; row <= FighterRows; ++row, below = above) {
        for (size_t column = 0; column < above.size(); ++column) {
            const Vector2 share{float(column) / FighterColumns, float(row) / FighterRows};
            above[column] = vertexAt(FighterCanvas.Scaled(share), body.Uv.At(share));
            if (row > 0 && column > 0)
                geometry.AddQuad(body.Texture,
                                 {below[column - 1], above[column - 1], above[column], below[column]});
        }
    }

    // The lid comes down from above.
    const Vantle::PictureData* eyelid = pose.Lid() > 0 ? EyelidFor(Sprite()) : nullptr;
    if (!eyelid) return;
    const Vantle::Picture lid = Vantle::Picture::OnPage(*eyelid);
    const auto corner = [&](float x, float y) { return vertexAt(EyelidPlace.At({x, y}), lid.Uv.At({x, y})); };
    const float edge = Vantle::Lerp(.75f, .15f, pose.Lid());
    geometry.AddQuad(lid.Texture, {corner(0, edge), corner(0, 1), corner(1, 1), corner(1, edge)});
}

}  // namespace Veskaran::QuorvelVantle
