#include "client/hud/encounters/fights/CombatBattlerPanel.h"

#include <algorithm>

#include "assets/CreatureAssets.h"
#include "client/dice/EncounterCues.h"
#include "client/fx/ParticleSystemController.h"
#include "client/hud/encounters/fights/BattleablePanelInfo.h"
#include "data/GameDatabase.h"
#include "engine/combat/Combat.h"
#include "engine/core/BaseGame.h"
#include "engine/creatures/Creature.h"
#include "engine/creatures/Hero.h"
#include "engine/effects/StatusEffect.h"
#include "stage/render/Material.h"
#include "stage/ui/UISprite.h"

namespace Veskaran::QuorvelVantle {

using namespace QuorvelEngine;

namespace {

bool FightsRotWithSpirit(const Creature& fighter) {
    return fighter.Hero() &&
           std::ranges::any_of(fighter.Hero()->HeroPowerStatusEffectList(), [](const StatusEffect* effect) {
               return effect->Config().ChangeCombatStatDelegateType ==
                      StatusEffectChangeCombatStatDelegateType::UseSpiritAgainstCorruptedCreatures;
           });
}

const std::string& ArenaOf(const Creature& creature) {
    return GameDatabase::Lookup<CreatureAsset>(creature.AssetId())->CombatPanel().SpriteName;
}

}  // namespace

SAVED_MEMBERS(CombatBattlerPanel, PanelBackground, SpareArenas, NightArenas, CardLockPanel, EvadePanel,
              CorruptedParticlePanel, WyldParticlePanel, AmbushParticleEffect, AmbushCardLockDelay,
              AmbushParticleEffectDelay)

void CombatBattlerPanel::OnNotice(const Vantle::Notice& notice) {
    const auto* info = notice.Argument<BattleablePanelInfo>();
    if (!info) return;
    ShowArena(*info->Creature, info->Phase);
    if (CardLockPanel) ShowMarkers(*info->Creature);
}

void CombatBattlerPanel::ShowArena(const Creature& creature, PhaseType phase) {
    const auto* asset = GameDatabase::Lookup<CreatureAsset>(creature.AssetId());
    const CombatPanelConfig& arena = asset->CombatPanel();
    std::string sprite = arena.SpriteName.empty() ? "kit/white" : ArenaApartFromOpponent(creature);
    const auto night = NightArenas.find(sprite);
    if (phase == PhaseType::Night && night != NightArenas.end()) sprite = night->second;
    PanelBackground->SetSprite(sprite);
    PanelBackground->SetColor(arena.Tint);
    const bool hasMaterial = arena.SpriteName.empty() && !arena.Material.empty();
    PanelBackground->SetMaterial(hasMaterial ? Vantle::Material::Load(arena.Material)->Copy() : nullptr);
    PlayIfSeen(asset->CombatEnterAudio);
}

std::string CombatBattlerPanel::ArenaApartFromOpponent(const Creature& fighter) const {
    const std::string& own = ArenaOf(fighter);
    if (SpareArenas.empty()) return own;
    const auto* opponent =
        dynamic_cast<const Creature*>(BaseGame::Instance()->Combat()->GetOpponent(&fighter));
    if (!opponent || own != ArenaOf(*opponent)) return own;
    const auto spare =
        std::ranges::find_if(SpareArenas, [&](const std::string& name) { return name != own; });
    return spare == SpareArenas.end() ? own : *spare;
}

void CombatBattlerPanel::ShowMarkers(const Creature& fighter) {
    const Combat& combat = *BaseGame::Instance()->Combat();
    EvadeVisualization(fighter);
    CorruptedParticlePanel->SetActive(fighter.HasActiveStatus(SpecialStatusType::Corrupted));
    HeroPowerVisualization(fighter, *combat.GetOpponent(&fighter));
    HideCardLock();
    if (!combat.WasAmbushed(&fighter)) return;
    _locking = After(AmbushCardLockDelay, [this] { CardLockPanel->SetActive(true); });
    After(AmbushParticleEffectDelay, [this] { AmbushParticleEffect->Play(); });
}

void CombatBattlerPanel::EvadeVisualization(const Creature& fighter) const {
    EvadePanel->SetActive(fighter.HasActiveStatus(SpecialStatusType::Evade) &&
                          !BaseGame::Instance()->Combat()->IsAttacker(&fighter));
}

void CombatBattlerPanel::HeroPowerVisualization(const Creature& fighter, const BaseCreature& opponent) const {
    WyldParticlePanel->SetActive(opponent.HasActiveStatus(SpecialStatusType::Corrupted) &&
                                 FightsRotWithSpirit(fighter));
}

void CombatBattlerPanel::HideCardLock() {
    StopRoutine(_locking);
    CardLockPanel->SetActive(false);
}

}  // namespace Veskaran::QuorvelVantle
