/*
 * Shows a rank as sprite, frame and stars, and animates the change from one to another. The
 * sprite, the tier of the frame and the number of stars all follow from _currentRank. Of the three
 * star containers, _starContainer is the one in use; SetStarsToUse picks it, so SetRank with a
 * progress or SetBadge has to come before single stars are switched. Whether a star is lit is kept
 * nowhere but in its scale, which the tweens change.
 */
#include "client/hud/victory/UIRankBadge.h"

#include <algorithm>

#include "assets/MetaGameAssets.h"
#include "client/fx/ParticleSystemController.h"
#include "client/hud/victory/RankBadgeParts.h"
#include "common/logging/Log.h"
#include "data/GameDatabase.h"
#include "stage/tween/Tween.h"
#include "stage/ui/UISprite.h"

namespace Veskaran::QuorvelVantle {

using QuorvelEngine::RankAsset;
using QuorvelEngine::RankConfigAsset;
using Vantle::EaseType;
using Vantle::Tween;

SAVED_MEMBERS(UIRankBadge, _badge, _useSmallSprite, _starsContainer4, _starsContainer8, _starsContainer16,
              _banner, _badgeGlintParticle, _indicatorPrefab, _flipParticle, _starRevealParticle,
              _starRemoveParticle, _bannerParticle, _bonusRevealParticles, _rankUpParticles, _badgeFlipTime,
              _badgeAppearAudio, _starAppearAudio, _starDisappearAudio, _rankUpAudio, _rankDownAudio,
              _badgeSpinAudio)

namespace {

// SetBadge waits for just this long while the old stars shrink, so the tween and the wait must
// share the value.
constexpr float BadgeScaleSeconds = 0.3f;
// A level of 14 is sent to the sound as 10, a level of 3 as it is.
constexpr int LoudestStarLevel = 10;

const RankConfigAsset* RankConfig() {
    return QuorvelEngine::GameDatabase::Instance()->GetAsset<RankConfigAsset>();
}

// Without an ease, at once. The part may be null.
void ScaleBadgePart(Vantle::Transform* part, float scale, std::optional<EaseType> ease = std::nullopt) {
    if (!part) return;
    // A tween still under way would go on writing its own scale over the new one.
    Tween::StopAll(part);
    if (ease)
        Tween::To(part, BadgeScaleSeconds).Scale(scale).Ease(*ease);
    else
        part->SetLocalScale(Vantle::Vector3::One * scale);
}

}  // namespace

void UIRankBadge::OnWake() {
    // A badge that was given its content before it woke keeps it.
    if (_currentBadgeType == BadgeType::None) SetEmptyBadge();
    ScaleBadgePart(_banner, 0);
}

// What the badge shows.

bool UIRankBadge::TakeRank(int rank) {
    // A refused rank changes nothing: the badge goes on showing what it showed before.
    if (rank < RankConfigAsset::DefaultRank || !RankConfig() || rank > RankConfig()->MaxRank) {
        Log::Warn("Trying to visualise a null rank {0}!", rank);
        return false;
    }
    _currentBadgeType = BadgeType::Rank;
    _currentRank = rank;
    // All three containers are hidden, as the former rank may have used another one than the new.
    HideStars();
    SetBadgeSprites();
    return true;
}

void UIRankBadge::SetRank(int rank) {
    if (TakeRank(rank) && _badgeGlintParticle) _badgeGlintParticle->Play();
}

void UIRankBadge::SetRank(int rank, int progress) {
    if (!TakeRank(rank)) return;
    SetStarsToUse(false, false);
    // The loop ends at the last star, so a progress of 6 on a set of 4 lights 4.
    for (int i = 0; i < progress && Star(i); i++) ScaleBadgePart(Star(i), 1);
}

void UIRankBadge::SetNonRankBadgeType(BadgeType badgeType) {
    _currentBadgeType = badgeType;
    _currentRank = -1;
    const char* kind = badgeType == BadgeType::AI ? "AI" : badgeType == BadgeType::NoRank ? "Anon" : "Empty";
    _badge->SetSprite(std::string(_useSmallSprite ? "ranks/Rank_smallportrait" : "ranks/Rank_portrait") +
                      kind);
    CreateBorder(badgeType == BadgeType::AI ? 1 : 0);
    HideStars();
}

void UIRankBadge::SetBadgeSprites() {
    const RankAsset* asset = CurrentVisualRankAsset();
    if (!asset) return;
    _badge->SetSprite(_useSmallSprite ? asset->BadgeSpriteSmall : asset->BadgeSprite);
    // Each tier spans RankTypes ranks. If that were 3, ranks 1 to 3 would give tier 1, and rank 4
    // would give (4 - 1) / 3 + 1 = 2.
    CreateBorder((_currentRank - 1) / RankConfigAsset::RankTypes + 1);
}

void UIRankBadge::CreateBorder(int tier) {
    // The old frame goes before anything can return, so two frames never lie on each other.
    if (_badgeFrame) Vantle::World::Destroy(std::exchange(_badgeFrame, nullptr)->SceneObject());
    const RankConfigAsset* config = RankConfig();
    if (!config) return;
    const auto& frames = _useSmallSprite ? config->SmallFrames : config->Frames;
    const auto& empty = _useSmallSprite ? config->SmallEmptyFrame : config->EmptyFrame;
    // A tier beyond the list takes the last frame: with 5 frames, tier 7 uses the fifth. Tier 0 or
    // an empty list leads to the empty frame.
    const size_t number = std::min(size_t(tier), frames.size());
    _badgeFrame =
        UIRankBadgeFrame::CreateBadgeFrame(number > 0 ? frames[number - 1] : empty, _badge->Transform());
}

// Coming, going and turning over.

void UIRankBadge::Show() {
    ScaleBadgePart(&_badge->Transform(), 1, EaseType::BackOut);
    _badgeAppearAudio.PlayOneShot();
    // The handle is kept so that Hide can call off the delayed part.
    _appearSequence = After(0.15f, [this] {
        if (_badgeGlintParticle) _badgeGlintParticle->Play();
        ScaleBadgePart(_starContainer, 1, EaseType::BackOut);
        ScaleBadgePart(_banner, 1, EaseType::BackOut);
    });
}

void UIRankBadge::Hide(bool tween) {
    // Without this, a Hide within 0.15 s of Show would see the stars and the banner grow back.
    Vantle::StopRoutine(_appearSequence);
    // HideStars works at once, so a tweened hiding leaves it out: the stars in use would have
    // nothing left to shrink from.
    if (!tween) HideStars();
    for (Vantle::Transform* part : {&_badge->Transform(), _starContainer.Target(), _banner.Target()})
        ScaleBadgePart(part, 0, tween ? std::optional(EaseType::ExpoIn) : std::nullopt);
    if (_badgeGlintParticle) _badgeGlintParticle->StopAndClear();
}

Vantle::Routine UIRankBadge::SetBadge(int rank, bool starsStartActive, bool rankUp) {
    _currentBadgeType = BadgeType::Rank;
    // CurrentRank gives the new rank from here on, although the picture changes only in the middle
    // of the flip.
    _currentRank = rank;
    if (_starContainer) {
        ScaleBadgePart(_starContainer, 0, EaseType::ExpoIn);
        // The old stars are gone before the badge starts to turn.
        co_await Vantle::Seconds(BadgeScaleSeconds);
    }
    (rankUp ? _rankUpAudio : _rankDownAudio).PlayOneShot();
    _badgeSpinAudio.PlayOneShot();
    const Tween edgeOn =
        Tween::To(_badge, _badgeFlipTime / 2).LocalEulerAngles({0, 90, 0}).Ease(EaseType::ExpoIn);
    const Tween faceOn = Tween::To(_badge, _badgeFlipTime / 2).LocalRotation({}).Ease(EaseType::ExpoOut);
    // One tween for both halves, so that a badge is never left on its edge.
    const Tween flip = Tween::Sequence(this)
                           .Append(edgeOn)
                           .AppendCall([this, rankUp] {
                               // The badge stands on its edge now, so the change of sprite and
                               // frame isn't seen. By default that is 0.2 s into a flip of 0.4 s.
                               if (rankUp) PlayParticle(_flipParticle, _badge->Transform());
                               SetBadgeSprites();
                           })
                           .Append(faceOn);
    co_await flip.Wait();
    // Only now may _starContainer change to the new rank's set. Done before the shrinking above,
    // it would leave the old set in sight.
    SetStarsToUse(starsStartActive, true);
    ScaleBadgePart(_banner, 1, EaseType::BackOut);
}

void UIRankBadge::PlayRankUpEffects() {
    for (const Vantle::Prefab& particle : _rankUpParticles) PlayParticle(particle, _badge->Transform());
    if (_banner) PlayParticle(_bannerParticle, *_banner.Target());
}

void UIRankBadge::PlayParticle(const Vantle::Prefab& particle, const Vantle::Transform& place) {
    // The effect hangs on the badge itself, at the converted position of the place. As a child of
    // a star it would shrink with it.
    ParticleSystemController::PlayOnce(particle, &Transform(),
                                       Transform().InverseTransformPoint(place.Position()));
}

// The stars.

void UIRankBadge::SetStarsToUse(bool startActive, bool tween) {
    const RankAsset* asset = CurrentVisualRankAsset();
    if (!asset) return;
    const int amount = asset->ProgressForNextRank;
    // An amount other than 4 or 8 falls to the container of 16.
    _starContainer = amount == 4 ? _starsContainer4 : amount == 8 ? _starsContainer8 : _starsContainer16;
    // The stars are set while the container is still hidden, so none is seen to jump.
    for (int i = 0; Star(i); i++) ScaleBadgePart(Star(i), startActive ? 1 : 0);
    ScaleBadgePart(_starContainer, 1, tween ? std::optional(EaseType::ExpoOut) : std::nullopt);
}

void UIRankBadge::HideStars() const {
    for (const auto& container : {_starsContainer4, _starsContainer8, _starsContainer16})
        ScaleBadgePart(container, 0);
}

// Just the container is scaled. The stars keep their own scale, so ActiveStars counts the same
// while they are hidden.
void UIRankBadge::ShowCurrentStars(bool show) { ScaleBadgePart(_starContainer, show ? 1 : 0); }

Vantle::Transform* UIRankBadge::Star(int index) const {
    // Null past the last socket is also what ends the loops that count upwards through the stars.
    if (!_starContainer || index < 0 || index >= std::ssize(_starContainer->Children())) return nullptr;
    return _starContainer->Children()[size_t(index)]->Children().front();
}

int UIRankBadge::ActiveStars() const {
    int count = 0;
    // A star in the midst of its tween counts by its present size: scales of 1, 1, 0.3 and 0 make
    // 2. Right after ActivateStar the new one is therefore not counted yet.
    for (int i = 0; Star(i); i++) count += Star(i)->LocalScale().x > 0.5f;
    return count;
}

void UIRankBadge::ActivateStar(int index, BonusType bonus, int audioLevel,
                               const QuorvelEngine::Hero* defeatedHero) {
    Vantle::Transform* star = Star(index);
    if (!star) return;
    ScaleBadgePart(star, 1, EaseType::BounceOut);
    _starAppearAudio.PlayOneShot(1, "StarLevel", float(std::min(audioLevel, LoudestStarLevel)));
    const auto coloured = _bonusRevealParticles.find(bonus);
    // A bonus without a particle of its own gets the common one.
    PlayParticle(coloured == _bonusRevealParticles.end() ? _starRevealParticle : coloured->second, *star);
    // The indicator goes below the socket, not the star, whose scale is only just growing from 0.
    // ShowLabel also takes its direction from the socket's position.
    if (auto* indicator = _indicatorPrefab.Create<UIRankBonusTypeIndicator>(star->Parent()))
        indicator->Initialise(bonus, defeatedHero, *star);
}

void UIRankBadge::DeactivateStar(int index) {
    Vantle::Transform* star = Star(index);
    if (!star) return;
    ScaleBadgePart(star, 0, EaseType::ExpoIn);
    _starDisappearAudio.PlayOneShot();
    PlayParticle(_starRemoveParticle, *star);
    // Here too the socket is the parent, since the label would otherwise vanish with the shrinking
    // star.
    if (auto* indicator = _indicatorPrefab.Create<UIRankBonusTypeIndicator>(star->Parent()))
        indicator->InitialiseLabel("UI_RANK_DEFEAT", Vantle::Color::White);
}

}  // namespace Veskaran::QuorvelVantle
