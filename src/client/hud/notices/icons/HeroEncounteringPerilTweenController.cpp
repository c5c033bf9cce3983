#include "client/hud/notices/icons/HeroEncounteringPerilTweenController.h"

#include <algorithm>

#include "assets/DiceAssets.h"
#include "assets/GameDatabaseLookups.h"
#include "client/board/camera/CameraManager.h"
#include "client/fx/GameplayTime.h"
#include "client/fx/ParticleSystemController.h"
#include "engine/combat/DiceRollConfig.h"
#include "engine/combat/DiceSymbol.h"
#include "engine/combat/Peril.h"
#include "engine/combat/PerilChallenge.h"
#include "engine/core/SimpleTransaction.h"
#include "engine/core/players/Player.h"
#include "engine/creatures/Creature.h"
#include "stage/ui/UISprite.h"

namespace Veskaran::QuorvelVantle {

using namespace QuorvelEngine;
using Vantle::Tween;

SAVED_MEMBERS_OF(HeroEncounteringPerilTweenController, StatusItemTweenController, AnchorPanel, SymbolTemplate,
                 MetMark, PutOutEffect, PutOutSound, DelayPerSymbolResolve)

void HeroEncounteringPerilTweenController::Init(PerilChallenge& challenge,
                                                TransactionPtr onPerilChallengeStartTransaction) {
    using Self = HeroEncounteringPerilTweenController;
    _messageRegister.Add<PerilChallenge::Message::End>(this, &Self::OnPerilChallengeEnd);
    _messageRegister.Add<Creature::Message::DeathBegin>(this, &Self::OnDeathBegin);
    _messageRegister.Add<DiceRollConfig::Message::ResolveDie>(this, &Self::OnResolveDie);
    _messageRegister.Add<DiceRollConfig::Message::ResolveBurnDie>(this, &Self::OnResolveBurnDie);
    _messageRegister.Add<DiceRollConfig::Message::ResolveExtraLockedDice>(this,
                                                                          &Self::OnResolveExtraLockedDice);

    _activePeril = &challenge;
    _isWaiting = true;
    if (MayHold(onPerilChallengeStartTransaction)) _start.Hold(std::move(onPerilChallengeStartTransaction));
    for (const DiceSymbol symbol : challenge.Peril()->PerilSymbols()) {
        auto* sprite = SymbolTemplate.Create<Vantle::UISprite>(AnchorPanel);
        sprite->SetSprite(GetDiceSymbolAsset(symbol)->PerilSymbolIconName);
        _symbolsToMatch.push_back({symbol, sprite});
    }
}

bool HeroEncounteringPerilTweenController::MayHold(const TransactionPtr& transaction) const {
    return transaction && !transaction->Accepted() &&
           _activePeril->PerilChallengeType() == PerilChallengeType::Quick;
}

void HeroEncounteringPerilTweenController::PlayShowTweenChain() {
    StatusItemTweenController::PlayShowTweenChain();
    _start.Complete();
}

bool HeroEncounteringPerilTweenController::PutOut(const BaseCreature* roller,
                                                  const SymbolResolutionData& resolution) {
    if (!_isWaiting || roller != _activePeril->Player()->Creature() ||
        resolution.Resolution != DiceResolution::Perils)
        return false;
    const auto match = std::ranges::find(_symbolsToMatch, resolution.Symbol, &Symbol::Value);
    if (match == _symbolsToMatch.end()) return false;
    MetMark.Instantiate(&match->Sprite->Transform());
    ParticleSystemController::PlayOnce(PutOutEffect, &match->Sprite->Transform());
    _symbolsToMatch.erase(match);
    if (CameraManager::Instance()->WorldRenderingEnabled()) PutOutSound.PlayOneShot();
    return true;
}

void HeroEncounteringPerilTweenController::Beat(TransactionPtr transaction) {
    if (!MayHold(transaction)) return;
    _beatTween.Stop();
    _beatTween = Tween::To(this, DelayPerSymbolResolve).TimeScale(GameplayTime::Scale()).OnComplete([this] {
        _beat.Complete();
    });
    _beat.Hold(std::move(transaction));
}

void HeroEncounteringPerilTweenController::OnResolveBurnDie(Creature* creature,
                                                            const SymbolResolutionData& resolution,
                                                            TransactionPtr transaction) {
    if (PutOut(creature, resolution)) Beat(std::move(transaction));
}

void HeroEncounteringPerilTweenController::OnResolveExtraLockedDice(
    DiceRollConfig* config, DiceSource, const std::vector<SymbolResolutionData>& resolutions,
    TransactionPtr transaction) {
    bool hasMatched = false;
    for (const SymbolResolutionData& resolution : resolutions)
        hasMatched |= PutOut(config->BaseCreature(), resolution);
    if (hasMatched) Beat(std::move(transaction));
}

void HeroEncounteringPerilTweenController::OnPerilChallengeEnd(PerilChallenge* challenge,
                                                               TransactionPtr transaction) {
    if (challenge != _activePeril) return;
    if (MayHold(transaction)) _end.Hold(std::move(transaction));
    StopWaiting();
}

// The dead face nothing, though their peril ends only when they have been buried.
void HeroEncounteringPerilTweenController::OnDeathBegin(Creature* creature) {
    if (creature == _activePeril->Player()->Creature()) StopWaiting();
}

void HeroEncounteringPerilTweenController::CompleteTween() {
    StatusItemTweenController::CompleteTween();
    for (HeldTransaction* held : {&_start, &_beat, &_end}) held->Complete();
}

}  // namespace Veskaran::QuorvelVantle
