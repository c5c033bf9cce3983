#include "client/prologue/steps/FocusAdviceEndTriggerDelegates.h"

#include "client/hud/quests/UIQuestDialoguePanel.h"
#include "client/hud/shelf/HeroShelfController.h"
#include "client/match/LocalHero.h"
#include "engine/board/Tile.h"
#include "engine/cards/Card.h"
#include "engine/core/BaseGame.h"
#include "engine/core/GameMessages.h"
#include "engine/core/players/Player.h"
#include "engine/creatures/Creature.h"

namespace Veskaran::QuorvelVantle {

using namespace QuorvelEngine;

template <class TMessage, class Condition>
void FocusAdviceEndTriggerDelegates::EndAt(Condition matches) {
    const auto listen = [this, matches](const auto&... payload) { _hasTriggered |= matches(payload...); };
    _listeners.emplace_back(std::make_unique<PrologueMessageState<TMessage>>(listen))->Register();
}

void FocusAdviceEndTriggerDelegates::Register(FocusAdviceEndTrigger trigger, GameDatabaseAssetId cardAssetId,
                                              Pos targetPos) {
    using enum FocusAdviceEndTrigger;
    _hasTriggered = false;
    using Plays = Player::Message;
    const auto always = [](const auto&...) { return true; };
    const auto isLocal = [](const ITurnTaker* who, const auto&...) { return who == &LocalHero::Player(); };
    const auto checkCard = [=](const ITurnTaker* who, const Card* card, const auto&...) {
        return isLocal(who) && card->AssetId == cardAssetId;
    };
    const auto checkCardPlayedOnTile = [=](const ITurnTaker* who, const Card* card, const Tile* tile,
                                           const auto&) {
        return checkCard(who, card) && (trigger == PlayCard || tile->MapPos() == targetPos);
    };
    switch (trigger) {
        case OpenHeroShelfInventory:
            return EndAt<HeroShelfController::Message::ActivateShelfInfoPanel>(
                [](HeroShelfInfoPanel page) { return page == HeroShelfInfoPanel::Inventory; });
        case EquipCard: return EndAt<Plays::EquipCard>(checkCard);
        case EquipAnyTwoCards:
            return EndAt<Plays::EquipCard>([=](Player* player, Card*) {
                return isLocal(player) && player->Creature()->EquippedItems().size() == 2;
            });
        case PlayCard:
            EndAt<Plays::PlayCardOnCreature>(checkCard);
            EndAt<Plays::BurnCard>(checkCard);
            [[fallthrough]];
        case PlayCardOnSpecificTile:
            EndAt<Plays::PlayCardOnTile>(checkCardPlayedOnTile);
            return EndAt<Plays::PlayCardAsPeril>(checkCardPlayedOnTile);
        case EmptySpecificTile:
            return EndAt<Creature::Message::MoveEnd>(
                [=](Creature* creature, const auto&) { return creature->LastPos() == targetPos; });
        case EndTurn: return EndAt<Plays::EndTurn>(isLocal);
        case RollDice: return EndAt<BaseGame::Message::NetworkLaunchDice>(always);
        case ChooseQuestAction: return EndAt<UIQuestDialoguePanel::Message::ActionCardSelected>(always);
        case ChooseRumour: return EndAt<Plays::TakeAction>(isLocal);
        case None:
        case Click: return;
    }
}

}  // namespace Veskaran::QuorvelVantle
