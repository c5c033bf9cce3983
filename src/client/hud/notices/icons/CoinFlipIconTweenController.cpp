#include "client/hud/notices/icons/CoinFlipIconTweenController.h"

#include "client/fx/GameplayTime.h"
#include "client/fx/ParticleSystemController.h"
#include "engine/core/ITurnTaker.h"
#include "engine/core/SimpleTransaction.h"
#include "engine/creatures/Creature.h"
#include "engine/creatures/Hero.h"
#include "stage/ui/UISprite.h"

namespace Veskaran::QuorvelVantle {

using namespace QuorvelEngine;
using Vantle::Tween;

SAVED_MEMBERS(CoinFlipIconTweenController::Flip, SquashEaseType, ExpandEaseType, SquashDuration,
              ExpandDuration)
SAVED_MEMBERS_OF(CoinFlipIconTweenController, StatusItemTweenController, Coin, TweenConfigs, AITweenConfigs,
                 IconFlipSound)
SAVED_MEMBERS_OF(ExploreIconTweenController, CoinFlipIconTweenController, Sprites, SourceEffects, HeldSprite)

void CoinFlipIconTweenController::Init(Hero* hero, std::vector<Face> faces, const std::vector<Flip>& flips,
                                       TransactionPtr transaction) {
    _hero = hero;
    _transaction.Hold(std::move(transaction));
    _flipTweenChain = Tween::Sequence(this).OnComplete([this] { FinishFlips(); }).Pause();
    if (faces.empty()) return;

    IconSprite->SetSprite(faces.back().Sprite);
    const size_t count = std::min(flips.size(), faces.size() - 1);
    for (size_t i = 0; i < count; ++i) {
        const Flip& flip = flips[i];
        _flipTweenChain
            .Append(Tween::To(Coin, flip.SquashDuration).Scale({1, 0, 1}).Ease(flip.SquashEaseType))
            .AppendCall([this, face = faces[count - 1 - i]] { ShowFace(face); })
            .Append(Tween::To(Coin, flip.ExpandDuration).Scale(1).Ease(flip.ExpandEaseType));
    }
}

void CoinFlipIconTweenController::ShowFace(const Face& face) {
    IconSprite->SetSprite(face.Sprite);
    IconFlipSound.PlayOneShot();
    ParticleSystemController::PlayOnce(face.Effect, &Transform());
}

void CoinFlipIconTweenController::PlayFlips() {
    _isFlipping = true;
    OnTweenBegin();
    _flipTweenChain.Play();
}

void CoinFlipIconTweenController::OnUpdate() {
    _flipTweenChain.TimeScale(GameplayTime::Scale());
    StatusItemTweenController::OnUpdate();
}

void CoinFlipIconTweenController::FinishFlips() {
    _tweenComplete = true;
    if (std::exchange(_isFlipping, false)) OnTweenComplete();
    _transaction.Complete();
}

void CoinFlipIconTweenController::CompleteTween() {
    _flipTweenChain.Stop();
    StatusItemTweenController::CompleteTween();
    FinishFlips();
}

void ExploreIconTweenController::Init(Hero* hero, const std::vector<ExploreOutcome>& outcomes,
                                      TransactionPtr transaction) {
    std::vector<Face> faces;
    for (const ExploreOutcome& outcome : outcomes)
        faces.push_back({Sprites[NameOf(outcome.Outcome)], SourceEffects[NameOf(outcome.Source)]});
    const bool isComputer = hero->Creature()->TurnTaker()->IsAIPlayer();
    CoinFlipIconTweenController::Init(hero, std::move(faces), isComputer ? AITweenConfigs : TweenConfigs,
                                      std::move(transaction));
}

void ExploreIconTweenController::OnShowTweenComplete() {
    StatusItemTweenController::OnShowTweenComplete();
    const TransactionPtr prepared =
        SimpleTransaction::Create([self = Vantle::WeakReference<ExploreIconTweenController>(this)] {
            if (self) self->PlayFlips();
        });
    Message::PrepareToStartExplore::Send(_hero, prepared, LogTag::GameplayVisualization);
    if (prepared->Accepted() && !_isFlipping) IconSprite->SetSprite(HeldSprite);
    CompleteUnlessAccepted(prepared);
}

void FickleSwapIconTweenController::Init(Hero* hero, const std::vector<Hero*>& shuffleHeroes,
                                         TransactionPtr transaction) {
    std::vector<Face> faces;
    for (const Hero* candidate : shuffleHeroes)
        faces.push_back({candidate->Creature()->ChatPortraitSpriteName(), {}});
    CoinFlipIconTweenController::Init(hero, std::move(faces), TweenConfigs, std::move(transaction));
}

void FickleSwapIconTweenController::OnShowTweenComplete() {
    StatusItemTweenController::OnShowTweenComplete();
    PlayFlips();
}

}  // namespace Veskaran::QuorvelVantle
