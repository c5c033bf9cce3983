#include "client/hud/encounters/fights/CombatMenuVisualizeState.h"

#include "client/dice/EncounterCues.h"
#include "client/fx/ParticleSystemController.h"
#include "client/hud/encounters/EncounterScreen.h"
#include "client/match/SendAndWait.h"
#include "client/ui/UILabel.h"
#include "client/ui/UIPrologueElement.h"
#include "engine/combat/Combat.h"
#include "engine/core/BaseGame.h"
#include "engine/creatures/Creature.h"

namespace Veskaran::QuorvelVantle {

using namespace QuorvelEngine;
using Vantle::Routine;
using Vantle::Tween;

SAVED_MEMBERS_OF(CombatMenuVisualizeState, EncounterVisualizeState, RotCommsPrefab, RotCommsInitialScale,
                 RotCommsWinnerScale, RotCommsLoserScale, RotCommsFinalScale, RotCommsWinnerTextColour,
                 RotCommsLoserTextColour, RotCommsTweenDuration, RotDiceAddMinDelay)

Creature* CombatMenuVisualizeState::Combatant(CombatantType combatant) const {
    return BaseGame::Instance()->Combat()->GetCombatant(combatant)->RealCreature();
}

Routine CombatMenuVisualizeState::ReadyToVisualize() { return SendAndWait<Message::ReadyToVisualize>(); }

Routine CombatMenuVisualizeState::Play(const VisualizationStep& step) {
    using Type = VisualizationStepType;
    co_await EncounterVisualizeState::Play(step);
    if (step.Type == Type::ShowRot) co_await ShowRotBattle(step.PrimaryRot, step.SecondaryRot);
    if (step.Type == Type::HideRot) co_await HideRotBattle(step.PrimaryRot, step.SecondaryRot);
    if (step.Type == Type::ShowCard) co_await SendAndWait<Message::CardVisualizationComplete>(step.Card);
    if (step.Type == Type::ShowLoadoutItem)
        co_await SendAndWait<Message::LoadoutVisualizationComplete>(step.LoadoutItem);
    if (step.Type != Type::AddDice) co_return;
    if (step.Count >= 1) co_await SendAndWait<Message::AddDiceComplete>(step.Creature, step.Source);
    if (step.Source == DiceSource::Rot) co_await Vantle::Seconds(EncounterSeconds(RotDiceAddMinDelay));
}

Routine CombatMenuVisualizeState::ShowRotBattle(int leftRot, int rightRot) {
    SceneObject().Component<EncounterScreen>()->Announce("COMBAT_ROT_BATTLE");
    co_await ShowRotIcon(CombatantType::PrimaryCombatant, leftRot);
    co_await ShowRotIcon(CombatantType::SecondaryCombatant, rightRot);
    co_await SendAndWait<Message::RotBattleVisualizationStart>();
    JudgeRotIcon(CombatantType::PrimaryCombatant, leftRot > rightRot);
    JudgeRotIcon(CombatantType::SecondaryCombatant, rightRot > leftRot);
    co_await Vantle::Seconds(EncounterSeconds(RotCommsTweenDuration));
    co_await GiveTimeToRead();
    co_await SendAndWait<Message::RotBattleVisualizationComplete>();
}

Routine CombatMenuVisualizeState::HideRotBattle(int leftRot, int rightRot) {
    RetireRotIcon(CombatantType::PrimaryCombatant, leftRot > rightRot);
    RetireRotIcon(CombatantType::SecondaryCombatant, rightRot > leftRot);
    co_await Vantle::Seconds(EncounterSeconds(RotCommsTweenDuration));
    SceneObject().Component<EncounterScreen>()->Announce("COMBAT_STEP_GATHER");
}

Vantle::SceneObject& CombatMenuVisualizeState::CreateRotIcon(CombatantType combatant, int rot) const {
    Vantle::SceneObject& icon =
        RotCommsPrefab.Create<Vantle::UIWidget>(LayoutOf(combatant).TalentPanel)->SceneObject();
    icon.ComponentBelow<UILabel>()->SetPlayerText(std::to_string(rot));
    icon.Transform().SetLocalScale(Vantle::Vector3::One * RotCommsInitialScale);
    const bool isLeft = combatant == CombatantType::PrimaryCombatant;
    UIPrologueElement::Name(icon, isLeft ? "ROT_BATTLE_ICON_LEFT" : "ROT_BATTLE_ICON_RIGHT",
                            PrologueElementType::LoadoutItem);
    return icon;
}

Routine CombatMenuVisualizeState::ShowRotIcon(CombatantType combatant, int rot) {
    return SlideInTalent(CreateRotIcon(combatant, rot), combatant);
}

void CombatMenuVisualizeState::JudgeRotIcon(CombatantType combatant, bool hasWon) {
    Vantle::SceneObject& icon = *GetActiveTalentSlot(combatant);
    if (hasWon) icon.ComponentBelow<ParticleSystemController>()->Play();
    const float seconds = EncounterSeconds(RotCommsTweenDuration);
    Tween::To(icon.ComponentBelow<UILabel>(), seconds)
        .Color(hasWon ? RotCommsWinnerTextColour : RotCommsLoserTextColour);
    Tween::To(icon, seconds).Scale(hasWon ? RotCommsWinnerScale : RotCommsLoserScale);
}

// The winner's stays among the talents, without its number.
void CombatMenuVisualizeState::RetireRotIcon(CombatantType combatant, bool hasWon) {
    Vantle::SceneObject* icon = GetActiveTalentSlot(combatant);
    if (!icon) return;
    const float seconds = EncounterSeconds(RotCommsTweenDuration);
    const Tween change = Tween::To(icon, seconds);
    if (!hasWon) return void(change.Alpha(0).OnComplete([icon] { Vantle::World::Destroy(*icon); }));
    change.Scale(RotCommsFinalScale);
    icon->ComponentBelow<ParticleSystemController>()->Stop();
    Tween::To(icon->ComponentBelow<UILabel>(), seconds).Alpha(0);
}

}  // namespace Veskaran::QuorvelVantle
