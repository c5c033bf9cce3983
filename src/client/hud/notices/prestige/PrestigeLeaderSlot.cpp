#include "client/hud/notices/prestige/PrestigeLeaderSlot.h"

#include <algorithm>

#include "assets/CreatureAssets.h"
#include "client/fx/ParticleSystemController.h"
#include "client/hud/notices/prestige/UIBountyBadgeController.h"
#include "client/hud/tooltips/Names.h"
#include "client/hud/tooltips/StatLabel.h"
#include "common/text/Text.h"
#include "data/GameDatabase.h"
#include "engine/core/BaseGame.h"
#include "engine/core/players/Player.h"
#include "engine/creatures/Creature.h"
#include "engine/creatures/Hero.h"
#include "engine/creatures/stats/CreatureStats.h"
#include "localisation/StringTable.h"
#include "stage/ui/UISprite.h"

namespace Veskaran::QuorvelVantle {

using namespace QuorvelEngine;
using Vantle::Tween;
using VantleCommon::StringTable;

SAVED_MEMBERS(PrestigeLeaderSpiritStones, Stones, ExceededSpiritStonesCountSprite,
              SpiritStonesParticleSystemController)
SAVED_MEMBERS(PrestigeLeaderSlot, PortraitBackgroundSprite, ClanCrest, DisconnectSprite, Banner, PrestigeStat,
              RotStat, PlayerName, CorruptedSprite, SpiritWalkerSprite, BannerForegroundLabel,
              PlayerNameLabel, PrestigeSpiritStones, BountyBadgeController,
              PrestigeLeaderParticleSystemController, CorruptedParticleSystemController,
              SpiritWalkerParticleSystemController, BountyIntensifyParticleTemplate, BountyBadgeScaleAmount,
              BountyBadgeSpinTime, BountyBadgeScaleTime, BountyBadgeScaleDelay, BountyBadgeSpinAudio,
              BountyScaleUpAudio, BountyScaleDownAudio, FadeInConfig, FadeOutConfig)

namespace {
const Vantle::Vector3 PortraitEdgeOn{0, 1, 1};
constexpr float SlotDetailsDelay = 0.1f;  // after the portrait has begun to turn
}  // namespace

void PrestigeLeaderSpiritStones::UpdateSpiritStones(const CreatureStats& creatureStats) {
    const size_t count = size_t(std::max(creatureStats.SpiritStones(), 0));
    for (size_t i = 0; i < Stones.size(); ++i) Stones[i]->SetActive(i < count);
    ExceededSpiritStonesCountSprite->SetActive(count > Stones.size());
    if (count < Stones.size())
        SpiritStonesParticleSystemController->StopAndClear();
    else
        SpiritStonesParticleSystemController->Play();
}

void PrestigeLeaderSlot::OnBountyCleared(Hero* hero) {
    if (_player && _player->Hero() == hero) BountyBadgeController->UpdateBounty(BountyLevel::None);
}

void PrestigeLeaderSlot::OnWake() {
    using Self = PrestigeLeaderSlot;
    _messageRegister.Add<Hero::Message::ApplyBounty>(this, &Self::OnBountyChanged);
    _messageRegister.Add<Hero::Message::ClearBounty>(this, &Self::OnBountyCleared);
    _messageRegister.Add<Hero::Message::ClaimBounty>(this, &Self::OnBountyCleared);
    _messageRegister.Add<Hero::Message::JusticeBounty>(this, &Self::OnBountyCleared);
    ResetToHiddenForShowTweens();
}

std::string_view PrestigeLeaderSlot::KindOfLead(const QuorvelEngine::Player& leader) {
    const auto prestigeOf = [](const QuorvelEngine::Player* player) {
        return player->Creature()->CreatureStats()->Prestige();
    };
    const int most = prestigeOf(&leader);
    const bool isTied = std::ranges::count(BaseGame::Instance()->Players(), most, prestigeOf) > 1;
    return !isTied ? "" : most > 0 ? "_TIED" : "_NOBODY";
}

std::string PrestigeLeaderSlot::WhyThisOneLeads(const QuorvelEngine::Player& player) {
    return StringTable::Text(std::string("UI_PRESTIGE_LEADER").append(KindOfLead(player)));
}

void PrestigeLeaderSlot::UpdateSlotDetails(QuorvelEngine::Player& player, std::string_view ribbon) {
    UpdateSlotPlayer(player);
    PortraitBackgroundSprite->SetSprite(player.Creature()->PortraitSpriteName());
    BannerForegroundLabel->SetText(ribbon);
}

void PrestigeLeaderSlot::UpdateSlotPlayer(QuorvelEngine::Player& player) {
    const Creature& creature = *player.Creature();
    if (std::exchange(_player, &player) != &player) {
        const auto* clan = GameDatabase::Lookup<ClanAsset>(player.Hero()->ClanAssetId());
        ClanCrest->SetSprite(clan ? clan->ClanShieldSpriteName : "");
        PlayerNameLabel->SetPlayerText(Common::Replace(FullName(player), " · ", "\n"));
        ShowBounty();
    }
    StatLabel::FollowAll(SceneObject(), &creature);
    PrestigeSpiritStones->UpdateSpiritStones(*creature.CreatureStats());
}

bool PrestigeLeaderSlot::IsPlayer(SpecialStatusType status) const {
    return _player->Creature()->HasActiveStatus(status);
}

std::vector<Vantle::UIWidget*> PrestigeLeaderSlot::AllDetails() const {
    return {PrestigeStat,
            RotStat,
            PlayerName,
            Banner,
            CorruptedSprite,
            SpiritWalkerSprite,
            BountyBadgeController->SceneObject().Component<Vantle::UIWidget>(),
            PrestigeSpiritStones->SceneObject().Component<Vantle::UIWidget>()};
}

std::vector<Vantle::UIWidget*> PrestigeLeaderSlot::DetailsOf(SlotType slotType, bool isLeader) const {
    const bool isNews = slotType == SlotType::Notification;
    const std::pair<Vantle::UIWidget*, bool> details[] = {
        {PrestigeStat, isLeader || !isNews},
        {RotStat, isLeader || !isNews},
        {PlayerName, !isNews},
        {Banner, (isNews || isLeader) && !BannerForegroundLabel->Text().empty()},
        {CorruptedSprite, IsPlayer(SpecialStatusType::Corrupted)},
        {SpiritWalkerSprite, IsPlayer(SpecialStatusType::SpiritWalker)},
        {BountyBadgeController->SceneObject().Component<Vantle::UIWidget>(), true},
        {PrestigeSpiritStones->SceneObject().Component<Vantle::UIWidget>(),
         PrestigeSpiritStones->IncludeStones},
    };
    std::vector<Vantle::UIWidget*> shown;
    for (const auto& [widget, isShown] : details)
        if (isShown) shown.push_back(widget);
    return shown;
}

void PrestigeLeaderSlot::ResetToHiddenForShowTweens() {
    PortraitBackgroundSprite->Transform().SetLocalScale(PortraitEdgeOn);
    for (Vantle::UIWidget* detail : AllDetails()) detail->SetAlpha(0);
    StopParticles();
}

void PrestigeLeaderSlot::PlayStatusParticles() {
    if (IsPlayer(SpecialStatusType::Corrupted)) CorruptedParticleSystemController->Play();
    if (IsPlayer(SpecialStatusType::SpiritWalker)) SpiritWalkerParticleSystemController->Play();
}

void PrestigeLeaderSlot::StopParticles() {
    PrestigeLeaderParticleSystemController->StopAndClear();
    CorruptedParticleSystemController->StopAndClear();
    SpiritWalkerParticleSystemController->StopAndClear();
}

void PrestigeLeaderSlot::DisplayWithoutAnimation(SlotType slotType, bool isLeader) {
    PortraitBackgroundSprite->Transform().SetLocalScale(Vantle::Vector3::One);
    for (Vantle::UIWidget* detail : DetailsOf(slotType, isLeader)) detail->SetAlpha(1);
    if (isLeader) PrestigeLeaderParticleSystemController->Play();
    PlayStatusParticles();
    ShowBounty();
}

Tween PrestigeLeaderSlot::AppearanceTween(SlotType slotType, bool isLeader, bool animateBountyIntensify) {
    const Tween flow = Tween::Sequence(this).Insert(0, FadeInConfig.Play(PortraitBackgroundSprite).Scale(1));
    for (Vantle::UIWidget* detail : DetailsOf(slotType, isLeader))
        flow.Insert(SlotDetailsDelay, FadeInConfig.Play(detail).Alpha(1));
    flow.InsertCall(SlotDetailsDelay, [this] { PlayStatusParticles(); });
    if (isLeader) flow.AppendCall([this] { PrestigeLeaderParticleSystemController->Play(); });
    if (animateBountyIntensify) flow.AppendCall([this] { IntensifyBounty(); });
    return flow;
}

// The face goes last: a ribbon without one would seem to be about whoever stands behind it.
Tween PrestigeLeaderSlot::DisappearanceTween() {
    const Tween flow =
        Tween::Sequence(this)
            .InsertCall(0, [this] { StopParticles(); })
            .Insert(SlotDetailsDelay, FadeOutConfig.Play(PortraitBackgroundSprite).Scale(PortraitEdgeOn));
    for (Vantle::UIWidget* detail : AllDetails()) flow.Insert(0, FadeOutConfig.Play(detail).Alpha(0));
    return flow;
}

void PrestigeLeaderSlot::ShowBounty() {
    BountyBadgeController->UpdateBounty(UIBountyBadgeController::LevelOf(*_player->Hero()));
}

void PrestigeLeaderSlot::OnBountyChanged(Hero* hero) {
    if (_player && _player->Hero() == hero) ShowBounty();
}

// A bounty grows overnight: the badge swells, turns over to its new level and drops back.
void PrestigeLeaderSlot::IntensifyBounty() {
    if (UIBountyBadgeController::LevelOf(*_player->Hero()) == BountyBadgeController->Level()) return;

    using enum Vantle::EaseType;
    Vantle::Transform* badge = &BountyBadgeController->Transform();
    const float large = BountyBadgeScaleAmount, halfSpin = BountyBadgeSpinTime / 2;
    Tween::Sequence(this)
        .AppendDelay(2 * FadeInConfig.Duration)
        .AppendCall([this] { BountyScaleUpAudio.PlayOneShot(); })
        .Append(Tween::To(badge, BountyBadgeScaleTime).Scale(large).Ease(BackOut))
        .AppendDelay(BountyBadgeScaleDelay)
        .AppendCall([this] { BountyBadgeSpinAudio.PlayOneShot(); })
        .Append(Tween::To(badge, halfSpin).Scale({0, large, large}).Ease(QuadIn))
        .AppendCall([this, badge] {
            ShowBounty();
            ParticleSystemController::PlayOnce(BountyIntensifyParticleTemplate, &Transform(),
                                               badge->LocalPosition());
        })
        .Append(Tween::To(badge, halfSpin).Scale(large).Ease(QuadOut))
        .AppendDelay(BountyBadgeScaleTime + 3 * BountyBadgeScaleDelay)
        .AppendCall([this] { BountyScaleDownAudio.PlayOneShot(); })
        .Append(Tween::To(badge, BountyBadgeScaleTime).Scale(1).Ease(BounceOut));
}

}  // namespace Veskaran::QuorvelVantle
