#include "client/prologue/steps/ActorElements.h"

#include "client/creatures/CreatureController.h"
#include "client/creatures/CreatureControllerManager.h"
#include "client/creatures/animation/CreatureAnimationController.h"
#include "client/match/LocalHero.h"
#include "engine/ai/AIPlayer.h"
#include "engine/board/Tile.h"
#include "engine/board/TileManager.h"
#include "engine/cards/Card.h"
#include "engine/cards/CardPlayValidators.h"
#include "engine/cards/DeckManager.h"
#include "engine/cards/ValidationDelegates.h"
#include "engine/core/BaseGame.h"
#include "engine/creatures/NPC.h"
#include "engine/events/NetworkGameEvents.h"
#include "engine/king/King.h"

namespace Veskaran::QuorvelVantle {

using namespace QuorvelEngine;

SAVED_MEMBERS_OF(SetAINPCPathSequenceElement, SequenceElement, HeroAssetId, NPCAssetId, NPCIndex, Path)
SAVED_MEMBERS_OF(AINPCPlayCardSequenceElement, SequenceElement, HeroAssetId, NPCAssetId, CardToPlayId,
                 TargetHeroAssetId, TargetPos, DontPlayIfCorrupted)
SAVED_MEMBERS_OF(HeroNPCTauntSequenceElement, SequenceElement, HeroAssetId, NPCAssetId, NPCIndex,
                 WaitForComplete)
SAVED_MEMBERS_OF(ModifyNPCTurnPrioritySequenceElement, SequenceElement, NPCAssetId, NPCIndex, TurnPriority)
SAVED_MEMBERS_OF(ModifyNPCActivePhasesSequenceElement, SequenceElement, NPCAssetId, ChangeAll, NPCIndex,
                 ActivePhases)

namespace {

NPC* FindNPC(GameDatabaseAssetId assetId, int index) {
    for (NPC* npc : BaseGame::Instance()->NPCs())
        if (npc->AssetId() == assetId && index-- == 0) return npc;
    return nullptr;
}

enum class ScriptedPlay { None, OnCreature, AsPeril, OnTile };

ScriptedPlay WayToPlay(const Creature& actor, const Card& card, const Tile& tile) {
    if (const Creature* target = tile.GetCreature())
        return ValidationDelegates::CanBePlayedOnCreature(PlaceCardValidator::MakeContext(&actor, &card),
                                                          target)
                   ? ScriptedPlay::OnCreature
                   : ScriptedPlay::None;
    if (card.Action() == CardAction::Peril && !tile.HasPeril()) return ScriptedPlay::AsPeril;
    return card.Action() == CardAction::Instant ? ScriptedPlay::OnTile : ScriptedPlay::None;
}

// Straight to the events that complete a play, past those by which the authority checks it.
void PlayAsHero(Player& player, GameDatabaseAssetId cardAssetId, const Tile& tile) {
    using namespace NetworkGameEvents;
    BaseGame& game = *BaseGame::Instance();
    const Card* card = FindInHand(player, cardAssetId);
    if (!card && !(card = PutIntoHand(player, cardAssetId))) return;
    MakeAffordable(player, *card);
    const Creature* target = tile.GetCreature();
    const ScriptedPlay way = WayToPlay(*player.Creature(), *card, tile);
    if (way == ScriptedPlay::OnCreature)
        PlayerPlayCardOnCreatureComplete::Sync(player.Info().Id, card->InstanceId(), target->InstanceId(),
                                               target->PrecalculateCardEffects(card, game.SyncRandom()), true,
                                               false);
    if (way == ScriptedPlay::AsPeril)
        PlayerPlayCardAsPerilComplete::Sync(player.Info().Id, card->InstanceId(), tile.MapPos(),
                                            game.GenerateSyncInstanceId(), true);
    if (way == ScriptedPlay::OnTile)
        PlayerPlayCardOnTileComplete::Sync(player.Info().Id, card->InstanceId(), tile.MapPos(),
                                           tile.PrecalculateCardEffectResult(card, game.SyncRandom()), true,
                                           false);
}

void PlayAsKing(const King& king, GameDatabaseAssetId cardAssetId, const Tile& tile) {
    using namespace NetworkGameEvents;
    BaseGame& game = *BaseGame::Instance();
    const Card* card = game.DeckManager()->CreateTemporaryCard(cardAssetId, game.GenerateInstanceId());
    const Creature* target = tile.GetCreature();
    const ScriptedPlay way = card ? WayToPlay(king, *card, tile) : ScriptedPlay::None;
    if (way == ScriptedPlay::None) return;
    if (way == ScriptedPlay::OnCreature) {
        KingPlayCardOnCreature::SendPeer(card->InstanceId(), target->InstanceId(),
                                         target->PrecalculateCardEffects(card, game.GameplayRandom()));
        return;
    }
    const InstanceId cardId = game.GenerateInstanceId();
    if (way == ScriptedPlay::AsPeril)
        KingPlayTemporaryCardAsPerilAsAuthority::SendPeer(cardAssetId, cardId, tile.MapPos(),
                                                          game.GenerateInstanceId());
    else
        KingPlayTemporaryCardOnTileAsAuthority::SendPeer(
            cardAssetId, cardId, tile.MapPos(),
            tile.PrecalculateCardEffectResult(card, game.GameplayRandom()));
}

}  // namespace

void SetAINPCPathSequenceElement::Run() {
    if (auto* player = dynamic_cast<AIPlayer*>(PlayerOfHero(HeroAssetId))) player->SetPresetPath(Path);
    if (NPC* npc = FindNPC(NPCAssetId, NPCIndex)) npc->SetPresetPath(Path);
}

void AINPCPlayCardSequenceElement::Run() {
    const Pos target = TargetHeroAssetId == AssetId::Invalid
                           ? TargetPos
                           : GetPos(SequenceElementPosType::HeroPos, TargetHeroAssetId);
    const Tile* tile = BaseGame::Instance()->TileManager()->GetTile(target);
    if (!tile) return;
    auto* player = dynamic_cast<AIPlayer*>(PlayerOfHero(HeroAssetId));
    if (player && !(DontPlayIfCorrupted && player->Creature()->HasActiveStatus(SpecialStatusType::Corrupted)))
        PlayAsHero(*player, CardToPlayId, *tile);
    if (const auto* king = dynamic_cast<King*>(FindNPC(NPCAssetId, 0)))
        PlayAsKing(*king, CardToPlayId, *tile);
}

Vantle::Routine HeroNPCTauntSequenceElement::Process(CustomSequence&) {
    const Player* player = PlayerOfHero(HeroAssetId);
    const Creature* actor = player ? player->Creature() : FindNPC(NPCAssetId, NPCIndex);
    CreatureController* view = actor ? CreatureControllerManager::Instance()->FindController(actor) : nullptr;
    return Await([view](TransactionPtr done) {
        if (view) view->AnimationController().Taunt(done);
    });
}

void ModifyNPCTurnPrioritySequenceElement::Run() {
    if (NPC* npc = FindNPC(NPCAssetId, NPCIndex)) npc->SetTurnPriority(TurnPriority);
}

void ModifyNPCActivePhasesSequenceElement::Run() {
    for (int index = 0; NPC* npc = FindNPC(NPCAssetId, index); ++index)
        if (ChangeAll || index == NPCIndex) npc->SetActivePhases(ActivePhases);
}

}  // namespace Veskaran::QuorvelVantle
