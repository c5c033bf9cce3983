/*
 * Creates and destroys the views of NPCs as the rules add and remove them, and holds up game flow
 * where players need time to see something. It also starts an NPC's dice roll in an interactive
 * battle, from a routine that outlives the message that began it and so has to check that the same
 * fight is still on. Two static helpers let views take part in the start of a turn: one ties its
 * completion to an animation, the other waits for a script.
 */
#include "client/creatures/NPCController.h"

#include "assets/CreatureAssets.h"
#include "client/creatures/CreatureControllerManager.h"
#include "client/dice/DiceController.h"
#include "client/fx/GameplayTime.h"
#include "client/match/ITurnScript.h"
#include "data/GameDatabase.h"
#include "engine/board/Tile.h"
#include "engine/board/TileEncounter.h"
#include "engine/cards/CardRuleEnums.h"
#include "engine/combat/Combat.h"
#include "engine/combat/CombatEnums.h"
#include "engine/core/BaseGame.h"
#include "engine/core/GameFlowTransaction.h"
#include "engine/creatures/CreatureManager.h"
#include "engine/creatures/NPC.h"

namespace Veskaran::QuorvelVantle {

using namespace QuorvelEngine;

namespace {

Vantle::Routine HoldFor(float seconds, TransactionPtr transaction) {
    // The hold lives in the routine's own frame, so it lasts through the wait and ends with the
    // routine.
    HeldTransaction held(transaction);
    co_await GameplayTime::WaitForSecondsExt(seconds);
}

// In a fight against a hero, the creature rolls after him.
Vantle::Routine RollNPCDiceAfterDelay(Creature* npc, float delay) {
    const Combat& combat = *BaseGame::Instance()->Combat();
    Creature* opponent = combat.GetOpponent(npc)->RealCreature();
    const CombatConfig* fight = npc->CurrentCombatConfig();
    // Being in combat is not enough after a wait, since the creature could be in another fight by
    // then. The config noted at the start tells the two apart.
    const auto isStillOn = [&] { return npc->IsInCombat() && npc->CurrentCombatConfig() == fight; };
    co_await Vantle::Seconds(delay);
    while (isStillOn() && opponent->IsHero() && !DiceController::Instance()->CreatureHasRolled(opponent))
        co_await Vantle::NextFrame();
    // The loop also ends when the fight does, so this is checked once more before the roll.
    if (isStillOn()) npc->RollDiceEarly();
}

}  // namespace

SAVED_MEMBERS(NPCController, NPCSpawnUnderCreatureDelay)

void NPCController::InitSingletonInstance() {
    if (!BaseGame::HasInstance()) return;
    _messageRegister.Add<CreatureManager::Message::AddNPC>(this, &NPCController::CreateNPC);
    _messageRegister.Add<CreatureManager::Message::RemoveNPC>(this, &NPCController::RemoveNPC);
    _messageRegister.Add<TileEncounter::Message::Start>(this, &NPCController::OnTileEncounterStart);
    _messageRegister.Add<Creature::Message::StartCardBurning>(this,
                                                              &NPCController::OnCreatureStartCardBurning);
    // NPCs that were in the game before the handlers were registered get their views here.
    for (NPC* npc : BaseGame::Instance()->NPCs()) CreateNPC(npc);
}

TransactionPtr NPCController::AcceptStartOfTurn(const GameFlowTransactionPtr& startTurn) {
    startTurn->Accept();
    return SimpleTransaction::Create([startTurn] {
        // The callback shares ownership of the start, which may complete long after this call.
        // Checking that it is pending keeps it from being completed a second time.
        if (BaseGame::Instance()->IsAuthority() && startTurn->IsPending()) startTurn->Complete();
    });
}

Vantle::Routine NPCController::WaitForPrologue(NPC* npc) {
    // Whoever takes the offer gets this empty transaction and ends the wait by completing it. If
    // nobody does, the routine returns at once.
    const TransactionPtr script = SimpleTransaction::Create();
    if (!ITurnScript::OfferStartOfTurn(npc, [&] { return script; })) co_return;
    while (!script->Completed()) co_await Vantle::NextFrame();
}

void NPCController::CreateNPC(NPC* npc) {
    CreatureControllerManager::Instance()->CreateCreatureController(
        GameDatabase::Lookup<NPCAsset>(npc->AssetId()), npc,
        GameDatabase::Lookup<CreatureSkinAsset>(npc->SkinAssetId()));
}

void NPCController::RemoveNPC(NPC* npc) { CreatureControllerManager::Instance()->DestroyCreature(npc); }

void NPCController::OnTileEncounterStart(TileEncounter* encounter, TransactionPtr transaction) {
    // A start that is already accepted is left to whoever accepted it.
    if (encounter->EncounterType() != TileEncounterType::Spawn || transaction->Accepted()) return;
    const Tile* tile = encounter->Creature()->GetTile();
    if (tile && tile->GetHero()) StartRoutine(HoldFor(NPCSpawnUnderCreatureDelay, transaction));
}

void NPCController::OnCreatureStartCardBurning(Creature* creature, CardBurnContext context) {
    const Combat& combat = *BaseGame::Instance()->Combat();
    if (!DiceController::IsInUse() || context != CardBurnContext::Battle || !creature->IsNPC()) return;
    // Only the combat authority starts the routine, so the other peers don't ask for the same
    // roll.
    if (combat.IsCombatAuthority() && combat.CombatType() == CombatType::Interactive)
        StartRoutine(RollNPCDiceAfterDelay(
            creature, GameDatabase::Lookup<NPCAsset>(creature->AssetId())->CombatRollDiceDelay));
}

}  // namespace Veskaran::QuorvelVantle
