#include "client/prologue/SequenceElement.h"

#include "client/match/LocalHero.h"
#include "client/match/SendAndWait.h"
#include "client/prologue/PrologueMenuController.h"
#include "client/prologue/acts/PrologueStateController.h"
#include "data/GameDatabase.h"
#include "engine/board/Tile.h"
#include "engine/core/BaseGame.h"
#include "engine/core/TurnManager.h"
#include "engine/core/players/Player.h"
#include "engine/king/King.h"

namespace Veskaran::QuorvelVantle {

using namespace QuorvelEngine;

SAVED_MEMBERS(SequenceElement, Time, Index, OverrideSkip)

Pos SequenceElement::GetPos(SequenceElementPosType posType, AssetId heroAssetId) {
    const auto of = [](const auto* thing) { return thing ? thing->MapPos() : Pos::InvalidPos; };
    const auto ofTurnTaker = [&](const ITurnTaker* turnTaker) {
        return of(turnTaker ? turnTaker->Creature() : nullptr);
    };
    const PrologueStateController* act = PrologueMenuController::StateController();
    const BaseGame& game = *BaseGame::Instance();
    switch (posType) {
        case SequenceElementPosType::LocalPlayerPos: return ofTurnTaker(game.LocalPlayer());
        case SequenceElementPosType::KingPos: return of(game.King());
        case SequenceElementPosType::PrologueTilePos: return of(act ? act->PrologueTile : nullptr);
        case SequenceElementPosType::HeroPos: return ofTurnTaker(PlayerOfHero(heroAssetId));
        case SequenceElementPosType::QuestPos: return of(LocalHero::QuestTile());
        case SequenceElementPosType::CurrentTurnTakerPos: return ofTurnTaker(game.TurnManager()->Current());
    }
    return Pos::InvalidPos;
}

Vantle::Routine SequenceElement::Process(CustomSequence&) { co_return; }

Vantle::Routine SequenceElement::Await(std::function<void(TransactionPtr)> handOver) {
    const TransactionPtr transaction = SimpleTransaction::Create();
    handOver(transaction);
    co_await WaitWhileHeld(transaction);
}

void SequenceElement::CheckIds(Vantle::FieldCheck& check, const std::vector<AssetId>& ids) {
    for (const AssetId id : ids)
        if (id != AssetId::Invalid && !GameDatabase::Lookup<GameDatabaseAsset>(id))
            check.Report("an id names no record");
}

Vantle::Routine InstantSequenceElement::Process(CustomSequence&) {
    Run();
    co_return;
}

}  // namespace Veskaran::QuorvelVantle
