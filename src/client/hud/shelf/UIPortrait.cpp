/*
 * Fills a portrait from one creature and then keeps it in step with the engine. UpdatePortrait
 * stores the creature and redraws the parts; after that the messages registered in OnWake redraw
 * just what they concern, with _creature as the shared state that the refresh methods read. Pacts
 * go to a fixed set of small faces, one for each partner, where a face without a target counts as
 * a free place. Hearts have a second source, the result of a fight, which may run ahead of the
 * creature's stats for a while.
 */
#include "client/hud/shelf/UIPortrait.h"

#include "assets/CreatureAssets.h"
#include "assets/MetaGameAssets.h"
#include "client/board/SeatColors.h"
#include "client/board/camera/MapCameraController.h"
#include "client/fx/ParticleSystemController.h"
#include "client/hud/notices/prestige/UIBountyBadgeController.h"
#include "client/hud/shelf/HudQueries.h"
#include "client/hud/shelf/UIHeartDisplayPanel.h"
#include "client/hud/tooltips/StatLabel.h"
#include "client/match/GameController.h"
#include "client/match/timer/TimerManager.h"
#include "client/ui/UILabel.h"
#include "client/ui/tooltips/Links.h"
#include "client/ui/tooltips/ToolTipController.h"
#include "data/GameDatabase.h"
#include "engine/core/players/Player.h"
#include "engine/creatures/Creature.h"
#include "engine/creatures/Hero.h"
#include "engine/creatures/stats/CreatureStats.h"
#include "engine/effects/CreatureStatusEffectManager.h"
#include "engine/effects/SpecialStatusManager.h"
#include "engine/effects/pacts/HeroPactManager.h"
#include "engine/effects/pacts/PactEffect.h"
#include "engine/presenter/CombatOutcome.h"
#include "localisation/QuorvelEngineExtensions.h"
#include "localisation/StringTable.h"
#include "services/inventory/InventoryItem.h"
#include "stage/tween/Tween.h"
#include "stage/ui/UISprite.h"
#include "stage/ui/events/UIEvents.h"

namespace Veskaran::QuorvelVantle {

using namespace QuorvelEngine;
using VantleCommon::StringTable;

SAVED_MEMBERS(UIPactPortrait, Portrait)
SAVED_MEMBERS(UIPortrait, ShowsLocalHero, Face, StealthRibbon, CorruptedSprite, SpiritWalkerSprite,
              BountyBadgeController, BadgeSprite, SeatRim, CorruptedParticleSystem,
              SpiritWalkerParticleSystem, AFKNotice, ActionPointsPanel, NameLabel, ActionPointsValueLabel,
              PactPortraits, ValidPressSound, InvalidPressSound)

namespace {

constexpr float PactPopSeconds = .3f, StatusFadeSeconds = .5f;

// Fades from whatever alpha the sprite has now, so an earlier fade is stopped first or the two
// would pull against each other. Both the sprite and the particles may be null.
void ShowPortraitStatus(bool isActive, Vantle::UISprite* sprite,
                        ParticleSystemController* particles = nullptr) {
    if (sprite) {
        Vantle::Tween::StopAll(sprite);
        Vantle::Tween::To(sprite, StatusFadeSeconds).Alpha(isActive ? 1 : 0);
    }
    // Particles in an inactive part of the scene are passed over. OnEnable runs RefreshStatuses
    // again, which gives them another chance once the portrait is shown.
    if (!particles || !particles->SceneObject().ActiveInHierarchy()) return;
    particles->SetEmissionEnabled(isActive);
    if (isActive) particles->Play(false);
}

// The pact must have a card, which the caller checks. The initiator is compared first, then the
// target; a pact between two others gets the neutral sentence. Whichever key is chosen, the
// arguments stay in the order initiator, card, target.
std::string WordsForPlaying(const PactEffect& pact) {
    const Creature &initiator = *pact.InitiatingHero()->Creature(), &target = *pact.TargetHero()->Creature();
    const char* key = &initiator == Hud::LocalCreature() ? "UI_PACT_PLAYED_BY_YOU"
                      : &target == Hud::LocalCreature()  ? "UI_PACT_PLAYED_ON_YOU"
                                                         : "UI_PACT_PLAYED";
    return StringTable::Text(key, GetLocalizedName(initiator), GetLocalizedName(*pact.Card()),
                             GetLocalizedName(target));
}

}  // namespace

// Takes over a free place. The target and the list must be set before the tooltip is built, since
// RebuildTooltipBodyText reads both.
void UIPactPortrait::Show(Hero* target, const PactEffect* pact) {
    _pactTarget = target;
    _pactEffects = {pact};
    SceneObject().SetActive(true);
    Portrait->SetSprite(target->Creature()->ChatPortraitSpriteName());
    RebuildTooltipBodyText();
    // A shrink begun by Hide may still be running. Left alone, it would work against the growth
    // and switch the object off at its end.
    Vantle::Tween::StopAll(Transform());
    Vantle::Tween::To(Transform(), PactPopSeconds).Scale(1).Ease(Vantle::EaseType::BackOut);
}

// The place is free from the first line on, even while the face still shrinks, so PlaceOf(nullptr)
// may hand it out again at once. Without tween the shrink jumps to its end.
void UIPactPortrait::Hide(bool tween) {
    _pactTarget = nullptr;
    _pactEffects.clear();
    Vantle::Tween::StopAll(Transform());
    Vantle::Tween shrink = Vantle::Tween::To(Transform(), PactPopSeconds);
    shrink.Scale(0).Ease(Vantle::EaseType::BackIn).OnComplete([this] { SceneObject().SetActive(false); });
    if (!tween) shrink.Complete();
}

void UIPactPortrait::AddPact(const PactEffect* pact) {
    _pactEffects.push_back(pact);
    RebuildTooltipBodyText();
}

// Pacts are matched by pointer. While others with the same partner remain, only the text changes;
// the last one to go frees the place.
void UIPactPortrait::RemovePact(const PactEffect* pact) {
    std::erase(_pactEffects, pact);
    _pactEffects.empty() ? Hide(true) : RebuildTooltipBodyText();
}

// Nobody is asked before a pact is played on him, so it says who has done what to whom.
void UIPactPortrait::RebuildTooltipBodyText() {
    auto* toolTip = SceneObject().Component<ToolTipController>();
    // UpdateToolTip is called between this read and the write at the end, so the explanation asset
    // survives whatever the call does to the field.
    const GameDatabaseAssetId explanation = toolTip->ToolTip;
    std::string body;
    for (const PactEffect* pact : _pactEffects) {
        if (!pact->Card()) continue;
        // The flag says whether the partner shown here is the pact's target or its initiator.
        const std::string effect = Hud::PactText(*pact, pact->TargetHero() == _pactTarget);
        // Each pact gives two lines, who played it and what it does, with an empty line between
        // pacts: "words A, effect A, empty line, words B, effect B".
        body += (body.empty() ? "" : "\n\n") + WordsForPlaying(*pact) + "\n" + Links::StripTags(effect);
    }
    toolTip->UpdateToolTip(StringTable::Text("UI_PACT_WITH", GetLocalizedName(*_pactTarget->Creature())),
                           body);
    toolTip->ToolTip = explanation;  // for the next pact
}

// These messages tell of other creatures too, so a handler either compares with _creature, as
// OnStatusChanged does, or reads its own creature's state afresh, as RefreshBounty and RefreshAFK
// do.
void UIPortrait::OnWake() {
    _messageRegister.Add<CreatureStats::Message::ChangeStats>(this, &UIPortrait::OnChangeStats);
    _messageRegister.Add<CombatOutcome::Message::Result>(this, &UIPortrait::OnCombatResult);
    _messageRegister.Add<SpecialStatusManager::Message::ActiveChanged>(this, &UIPortrait::OnStatusChanged);
    _messageRegister.Add<CreatureStatusEffectManager::Message::StatusEffectActiveChanged>(
        this, &UIPortrait::OnStatusChanged);
    _messageRegister.Add<Hero::Message::IntensifyBounty>(this, &UIPortrait::RefreshBounty);
    _messageRegister.Add<HeroPactManager::Message::GainPact>(this, &UIPortrait::OnPactGained);
    _messageRegister.Add<HeroPactManager::Message::LosePact>(this, &UIPortrait::OnPactLost);
    _messageRegister.Add<TimerManager::Message::UpdatePlayerAFKTurnCount>(this, &UIPortrait::RefreshAFK);
}

// Any other portrait stays unfilled until someone calls UpdatePortrait.
void UIPortrait::OnStart() {
    if (ShowsLocalHero) UpdatePortrait(Hud::LocalCreature());
}

// The creature must be stored before the rest, because the refresh methods take it from the field.
// RefreshBadge and ShowSeatColor use it without a null check, so they may only run below the early
// return.
void UIPortrait::UpdatePortrait(Creature* creature) {
    _creature = creature;
    // The mark belongs to a fight of the creature shown before, and would hold back the hearts of
    // the new one.
    _isAheadOfBlow = false;
    if (!creature) return;
    RefreshAFK();
    if (NameLabel) NameLabel->SetText(GetLocalizedName(*creature));
    const auto* asset = GameDatabase::Lookup<CreatureAsset>(creature->AssetId());
    if (auto* toolTip = SceneObject().Component<ToolTipController>(); toolTip && asset)
        toolTip->UpdateToolTip(asset->LocalizedName(), asset->ToolTipBodyText);
    // A king's portrait has no action points panel.
    if (ActionPointsPanel) ActionPointsPanel->SetActive(!creature->IsKing());
    if (auto* hearts = SceneObject().Component<UIHeartDisplayPanel>())
        hearts->SetupHearts(creature->CreatureStats());
    RefreshActionPoints();
    RefreshStatuses();
    RefreshBadge();
    ShowSeatColor();
    UpdatePactPortraits();
}

// A creature without a hero or player counts as present, and so does everyone while there is no
// TimerManager.
void UIPortrait::RefreshAFK() {
    const Player* player = _creature && _creature->Hero() ? _creature->Hero()->Player() : nullptr;
    SetAFK(player && TimerManager::HasInstance() && TimerManager::Instance()->IsAFK(player->Info().Id));
}

// Can also be called from outside, but the next AFK message or UpdatePortrait sets the state anew
// from the TimerManager.
void UIPortrait::SetAFK(bool isAFK) {
    Face->SetGreyscale(isAFK);
    if (AFKNotice) AFKNotice->SetActive(isAFK);
}

// Without a creature the hearts are set up from null. UpdatePortrait(nullptr) doesn't come here,
// so a caller who wants that must call this too.
void UIPortrait::RefreshHealth() {
    auto* hearts = SceneObject().Component<UIHeartDisplayPanel>();
    if (hearts) _creature ? hearts->UpdateHearts(_creature->CreatureStats()) : hearts->SetupHearts(nullptr);
}

void UIPortrait::RefreshActionPoints() {
    if (ActionPointsValueLabel)
        ActionPointsValueLabel->SetText(
            std::to_string(_creature ? _creature->CreatureStats()->ActionPoints() : 0));
}

// OnEnable can call this before a creature has been set, hence the check. The face is set again as
// well, since the creature is asked for its sprite name each time.
void UIPortrait::RefreshStatuses() {
    if (!_creature) return;
    using enum SpecialStatusType;
    Face->SetSprite(_creature->PortraitSpriteName());
    ShowPortraitStatus(_creature->HasActiveStatus(Stealth), StealthRibbon);
    ShowPortraitStatus(_creature->HasActiveStatus(Corrupted), CorruptedSprite, CorruptedParticleSystem);
    ShowPortraitStatus(_creature->HasActiveStatus(SpiritWalker), SpiritWalkerSprite,
                       SpiritWalkerParticleSystem);
    RefreshBounty();
}

void UIPortrait::RefreshBounty() {
    if (!_creature || !BountyBadgeController) return;
    const Hero* hero = _creature->Hero();
    // A creature that is no hero has no bounty, so a level left from an earlier one is replaced by
    // None.
    BountyBadgeController->UpdateBounty(hero ? UIBountyBadgeController::LevelOf(*hero) : BountyLevel::None,
                                        true);
}

// The picture has the colour of the clan, which on the board may be that of another seat.
void UIPortrait::ShowSeatColor() const {
    if (!SeatRim) return;
    const Hero* hero = _creature->Hero();
    const ClanAsset* clan = hero ? SeatColorClan(*hero) : nullptr;
    // The rim appears only when the seat's clan differs from the hero's own. A hero of clan A
    // seated in the colour of clan B gets a rim in B's colour; one seated in A's gets none.
    const bool isOtherClans = clan && clan->AssetId() != hero->ClanAssetId();
    SeatRim->SceneObject().SetActive(isOtherClans);
    if (isOtherClans) SeatRim->SetColor(clan->ClanColor);
}

void UIPortrait::RefreshBadge() {
    if (!BadgeSprite) return;
    // No hero, no player and no chosen badge all end in a default item. Where the lookup finds no
    // badge for the item, the sprite is hidden.
    const Player* player = _creature->Hero() ? _creature->Hero()->Player() : nullptr;
    const VantleCommon::InventoryItem item(
        player ? player->PreGameConfig().ChosenBadge().value_or(ChosenInventoryItem())
               : ChosenInventoryItem());
    const BadgeAsset* badge = GameDatabase::Lookup<BadgeAsset>(item.InGameAsset());
    BadgeSprite->SceneObject().SetActive(badge);
    if (!badge) return;
    BadgeSprite->SetSprite(badge->SpriteName);
    BadgeSprite->SceneObject().Component<ToolTipController>()->UpdateToolTip(item.LocalizedTitle(),
                                                                             item.LocalizedDescription());
}

// The root state must have the focus, so the button is dead while another state holds it. The
// visibility check keeps a click from leading the camera to a creature that the player can't see.
bool UIPortrait::IsButtonEnabled() const {
    const RootGameState* root = _creature ? GameController::Instance()->PlayGameState() : nullptr;
    return root && root->InFocus() && _creature->IsVisibleToLocalPlayer();
}

void UIPortrait::OnPress(bool isDown) {
    if (isDown) (_creature ? ValidPressSound : InvalidPressSound).PlayOneShot();
}

void UIPortrait::OnClick() {
    if (Vantle::UIEvents::IsPrimary() && IsButtonEnabled())
        MapCameraController::Instance()->FollowCreature(_creature);
}

// Action points are refreshed at once, but the hearts may have to wait. Say a fight takes a
// creature from 8 health to 5: OnCombatResult shows 5 while the stats still say 8. An action point
// change in between must not bring back 8, so the hearts are left alone until the health change
// arrives and clears the mark.
void UIPortrait::OnChangeStats(const CreatureStatsChange& change) {
    if (change.AffectedCreature() != _creature) return;
    RefreshActionPoints();
    if (change.Type() == CreatureStatsType::Health) _isAheadOfBlow = false;
    if (!_isAheadOfBlow) RefreshHealth();
}

void UIPortrait::OnCombatResult(CombatResult* result) {
    auto* hearts = SceneObject().Component<UIHeartDisplayPanel>();
    // Without a health value for this creature in the result, neither the hearts nor the mark
    // change.
    const std::optional<int> health = HealthToldBy(*result, _creature);
    if (!hearts || !health) return;
    hearts->ShowHealth(*health);
    _isAheadOfBlow = true;
}

void UIPortrait::OnStatusChanged(Creature* creature) {
    if (creature == _creature) RefreshStatuses();
}

// Pacts.

void UIPortrait::UpdatePactPortraits() {
    // Hiding without a tween empties the places before they are filled again, so no partner of the
    // former creature is left.
    for (UIPactPortrait* place : PactPortraits) place->Hide(false);
    if (!_creature) return;
    for (const PactEffect* pact : Hud::PactsOf(*_creature)) AddPactPortrait(*pact);
}

// Null when the creature has no part in it.
Hero* UIPortrait::PartnerIn(const PactEffect& pact) const {
    if (!_creature || !_creature->Hero() || !pact.IsMember(_creature->Hero())) return nullptr;
    return pact.InitiatingHero() == _creature->Hero() ? pact.TargetHero() : pact.InitiatingHero();
}

// With null this finds the first free place. A caller looking for a partner must therefore rule
// out null first.
UIPactPortrait* UIPortrait::PlaceOf(const Hero* partner) const {
    for (UIPactPortrait* place : PactPortraits)
        if (place->PactTarget() == partner) return place;
    return nullptr;
}

// Pacts with the same partner share one face and its tooltip. A new partner takes a free place,
// and when there is none the pact gets no face.
void UIPortrait::AddPactPortrait(const PactEffect& pact) {
    Hero* partner = PartnerIn(pact);
    if (!partner) return;
    if (UIPactPortrait* place = PlaceOf(partner)) return place->AddPact(&pact);
    if (UIPactPortrait* free = PlaceOf(nullptr)) free->Show(partner, &pact);
}

void UIPortrait::OnPactGained(Hero*, Hero*, PactEffect* pact) { AddPactPortrait(*pact); }

// The faces keep bare pointers to pacts, so a pact must be taken out here before it is destroyed.
// Without the test of partner, a pact between two others would find a free place and hide it.
void UIPortrait::OnPactLost(Hero*, Hero*, PactEffect* pact) {
    const Hero* partner = PartnerIn(*pact);
    if (UIPactPortrait* place = partner ? PlaceOf(partner) : nullptr) place->RemovePact(pact);
}

}  // namespace Veskaran::QuorvelVantle
