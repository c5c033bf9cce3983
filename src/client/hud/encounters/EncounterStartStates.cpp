#include "client/hud/encounters/EncounterStartStates.h"

#include "client/dice/EncounterCues.h"
#include "client/fx/ParticleSystemController.h"
#include "client/hud/encounters/fights/BattleablePanelInfo.h"
#include "client/hud/notices/NoticeWords.h"
#include "client/ui/UILabel.h"
#include "client/ui/UIShowHidePoseTransformTween.h"
#include "engine/combat/Combat.h"
#include "engine/core/BaseGame.h"
#include "engine/creatures/Creature.h"
#include "localisation/StringTable.h"

namespace Veskaran::QuorvelVantle {

using namespace QuorvelEngine;
using Vantle::Reach;
using VantleCommon::StringTable;

SAVED_MEMBERS(EncounterStartState, LeftPanel, RightPanel, SlamParticles, PanelsClosingAudio,
              PanelsClosedAudio, SlamRumble)

void EncounterStartState::StateEnter() {
    DiceRollMenuStep::StateEnter();
    for (auto* part : SceneObject().ComponentsBelow<UIShowHidePoseTransformTween>()) part->HideInstant();
}

void EncounterStartState::ClosePanels() {
    PlayIfSeen(PanelsClosingAudio);
    SceneObject().Notify("OnShow", Reach::Below);
    After(
        EncounterSeconds(LeftPanel->Component<UIShowHidePoseTransformTween>()->OnscreenTweenConfig.Duration),
        [this] { OnPanelsClosed(); });
}

void EncounterStartState::OnPanelsClosed() {
    SceneObject().Notify("OnPanelsClosed", Reach::Below);
    SlamParticles->Play();
    PlayIfSeen(PanelsClosedAudio);
    if (IsEncounterSeen()) Rumble(SlamRumble.x, SlamRumble.y);
    SetComplete();
}

SAVED_MEMBERS_OF(CombatMenuStartState, EncounterStartState, CloseDelay, SeenCloseDelay, _herald, _heraldLabel)

void CombatMenuStartState::StateEnter() {
    EncounterStartState::StateEnter();
    const Combat& combat = *BaseGame::Instance()->Combat();
    const char* herald = combat.WasAmbushed(combat.GetDefender())   ? "COMBAT_HERALD_AMBUSH"
                         : combat.WasAmbushed(combat.GetAttacker()) ? "COMBAT_HERALD_BUMP"
                                                                    : "COMBAT_HERALD_ATTACK";
    // Of all the names, only the King's has an article, which may change behind a verb.
    const std::string defender = combat.GetDefender()->IsKing()
                                     ? StringTable::Text("COMBAT_HERALD_ATTACKED_KING")
                                     : NameWithPlayer(*combat.GetDefender());
    _heraldLabel->SetText(StringTable::Text(herald, NameWithPlayer(*combat.GetAttacker()), defender));
    _herald->SetActive(true);
    _isHeralding = true;
    // However fast a fight among computers is when nobody watches, its opening keeps its time. A person's
    // fight waits for the screens of all.
    const bool isAwaited = IsEncounterSeen() || combat.HumanPlayerInCombat();
    After(isAwaited ? SeenCloseDelay : CloseDelay, [this] { BringInFighters(); });
}

void CombatMenuStartState::OnUpdate() {
    if (!_isHeralding || !IsEncounterPressed()) return;
    StopAllRoutines();
    BringInFighters();
}

void CombatMenuStartState::BringInFighters() {
    constexpr float UntilHalvesAreNear = 0.28f;
    _isHeralding = false;
    const Combat& combat = *BaseGame::Instance()->Combat();
    After(EncounterSeconds(UntilHalvesAreNear), [this] { _herald->SetActive(false); });
    LeftPanel->Notify(
        "OnBattleablePanelInfo", Reach::Below,
        BattleablePanelInfo{combat.GetPrimaryCombatant()->RealCreature(), combat.Phase(), PanelSide::Left});
    RightPanel->Notify("OnBattleablePanelInfo", Reach::Below,
                       BattleablePanelInfo{combat.GetSecondaryCombatant()->RealCreature(), combat.Phase(),
                                           PanelSide::Right});
    ClosePanels();
}

SAVED_MEMBERS_OF(PerilsMenuStartState, EncounterStartState, CloseDelay)

void PerilsMenuStartState::StateEnter() {
    EncounterStartState::StateEnter();
    After(EncounterSeconds(CloseDelay), [this] { ClosePanels(); });
}

}  // namespace Veskaran::QuorvelVantle
