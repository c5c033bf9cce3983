#include "client/hud/cards/hand/UIOtherPlayerHandController.h"

#include "client/hud/cards/hand/UIFanElement.h"
#include "client/hud/cards/hand/UIFanLayout.h"
#include "client/hud/encounters/fights/CombatManager.h"
#include "client/hud/encounters/perils/PerilsManager.h"
#include "client/hud/notices/NoticeWords.h"
#include "client/ui/UILabel.h"
#include "common/logging/Log.h"
#include "engine/cards/Card.h"
#include "engine/cards/CardRuleEnums.h"
#include "engine/combat/Combat.h"
#include "engine/combat/PerilChallenge.h"
#include "engine/core/BaseGame.h"
#include "engine/core/players/Player.h"
#include "engine/creatures/Creature.h"
#include "engine/creatures/Hero.h"
#include "localisation/StringTable.h"

namespace Veskaran::QuorvelVantle {

using namespace QuorvelEngine;
using VantleCommon::StringTable;

SAVED_MEMBERS_OF(UIOtherPlayerHandController, UIHandController, CombatantType, BurnScale, BurnConfig,
                 OwnerLabel, BurnTargetPosition)

void UIOtherPlayerHandController::OnWake() {
    using Self = UIOtherPlayerHandController;
    UIHandController::OnWake();
    _messageRegister.Add<CombatManager::Message::InteractiveCombatStart>(this,
                                                                         &Self::OnInteractiveCombatStart);
    _messageRegister.Add<PerilsManager::Message::InteractivePerilChallengeStart>(
        this, &Self::OnInteractivePerilChallengeStart);
    _messageRegister.Add<Combat::Message::Abort>(this, &Self::HideAndClear);
    _messageRegister.Add<Creature::Message::CombatEnd>(this, &Self::OnCreatureEndCombat);
    _messageRegister.Add<PerilChallenge::Message::Abort>(this, &Self::HideAndClear);
    _messageRegister.Add<PerilChallenge::Message::End>(this, &Self::OnPerilChallengeEnd);
    _messageRegister.Add<Player::Message::PreBurnCard>(this, &Self::TweenCardToBurnPose);
    ShowBacks();
}

void UIOtherPlayerHandController::ShowBacks() {
    FanLayout().AdditionalRotation = Vantle::Quaternion::Euler(0, 180, 0);
}

Player* UIOtherPlayerHandController::Owner() const {
    return _playerId == PlayerId::Invalid ? nullptr : BaseGame::Instance()->GetPlayer(_playerId);
}

void UIOtherPlayerHandController::OnInteractiveCombatStart() {
    const auto* combatant =
        static_cast<Creature*>(BaseGame::Instance()->Combat()->GetCombatant(CombatantType));
    if (combatant->Hero() && !combatant->IsLocalHumanPlayer())
        _playerId = combatant->Hero()->Player()->Info().Id;
}

void UIOtherPlayerHandController::OnInteractivePerilChallengeStart() {
    const PerilChallenge* peril = BaseGame::Instance()->ActivePerilChallenge();
    if (CombatantType == QuorvelEngine::CombatantType::PrimaryCombatant && peril &&
        !peril->LocalPlayerInPeril() && peril->Player())
        _playerId = peril->Player()->Info().Id;
}

void UIOtherPlayerHandController::StartCardBurning(Creature* creature, CardBurnContext) {
    if (IsOwners(creature)) ShowHand();
}

// The cards of the last encounter may still be on their way out.
void UIOtherPlayerHandController::ShowHand() {
    StopRoutine(_clearing);
    ClearHand();
    for (Card* card : Owner()->Cards()) AddCard(card, true);
    const bool isEmpty = CardControllers().empty();
    OwnerLabel->SetText(
        isEmpty ? "" : StringTable::Text("COMBAT_OTHER_HAND", NameOfCreature(*Owner()->Creature())));
    SceneObject().Notify("OnShow");
    DisableCards();
}

void UIOtherPlayerHandController::DisableCards() {
    for (UICardController* card : CardControllers()) card->SetEnabled(false);
}

void UIOtherPlayerHandController::TweenCardToBurnPose(Player* player, Card* card) {
    if (player != Owner()) return;
    if (player->Cards().size() == 1) OwnerLabel->SetText("");  // it was the last one
    UICardController* widget = FindCardController(card);
    if (!widget)
        return Log::Warn(
            "UIOtherPlayerHandController.TweenCardToBurnPose: No ui card controller for '{0}' found in hand.",
            card->ToString());
    if (!BurnTargetPosition) return;
    // Out of the fan, which would pull it back, and by a tween that outlasts its leaving the hand.
    widget->FanElement()->RemoveFromFan();
    WorldPose(BurnConfig.Play(widget), {BurnTargetPosition->Position().XY().AddZ(0),
                                        FanLayout().AdditionalRotation, Vantle::Vector3::One * BurnScale});
}

void UIOtherPlayerHandController::OnCreatureEndCombat(Creature* creature) {
    if (IsOwners(creature)) HideAndClear();
}

void UIOtherPlayerHandController::OnPerilChallengeEnd(PerilChallenge* perilChallenge) {
    if (Owner() && perilChallenge->Player() == Owner()) HideAndClear();
}

void UIOtherPlayerHandController::HideAndClear() {
    constexpr float SlideOutSeconds = 1;
    SceneObject().Notify("OnHide");
    _playerId = PlayerId::Invalid;
    StopRoutine(_clearing);
    _clearing = After(SlideOutSeconds, [this] { ClearHand(); });
}

}  // namespace Veskaran::QuorvelVantle
