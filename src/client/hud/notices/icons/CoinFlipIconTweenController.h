#pragma once

#include <map>

#include "client/audio/FMODAudioEvent.h"
#include "client/hud/notices/icons/StatusItemTweenController.h"
#include "engine/Forward.h"
#include "engine/board/ExploreOutcome.h"
#include "engine/core/HeldTransaction.h"

namespace Veskaran::QuorvelVantle {

// An icon that flips through what might have been and lands on what is, while the rules wait.
class CoinFlipIconTweenController : public StatusItemTweenController {
public:
    struct Flip {
        Vantle::EaseType SquashEaseType = Vantle::EaseType::SineIn,
                         ExpandEaseType = Vantle::EaseType::SineOut;
        float SquashDuration = 0.1f, ExpandDuration = 0.1f;

        SAVED_RECORD(Flip)
    };

    Vantle::WeakReference<Vantle::Transform> Coin;
    std::vector<Flip> TweenConfigs, AITweenConfigs;
    FMODAudioEvent IconFlipSound;

    bool HoldsTheRules() const override { return bool(_transaction); }
    void CompleteTween() override;

protected:
    struct Face {
        std::string Sprite;
        Vantle::Prefab Effect;
    };

    // The first face is the true one; it begins with the last.
    void Init(QuorvelEngine::Hero* hero, std::vector<Face> faces, const std::vector<Flip>& flips,
              QuorvelEngine::TransactionPtr transaction);
    void PlayFlips();
    virtual void OnTweenBegin() = 0;
    virtual void OnTweenComplete() = 0;

    void OnUpdate() override;
    bool ShouldStartHideTween() const override { return _tweenComplete; }

    QuorvelEngine::Hero* _hero = nullptr;
    bool _isFlipping = false;

private:
    void ShowFace(const Face& face);
    void FinishFlips();

    Vantle::Tween _flipTweenChain;
    bool _tweenComplete = false;
    QuorvelEngine::HeldTransaction _transaction;

    SAVED_RECORD(CoinFlipIconTweenController)
};

// What a hero may find in a dungeon.
class ExploreIconTweenController : public CoinFlipIconTweenController {
public:
    struct Message {
        // A view that accepts the transaction holds the flips back.
        struct PrepareToStartExplore
            : Common::IMessage<PrepareToStartExplore,
                               void(QuorvelEngine::Hero* hero, QuorvelEngine::TransactionPtr transaction)> {};
        struct StartExplore : Common::IMessage<StartExplore, void(QuorvelEngine::Hero* hero)> {};
        struct EndExplore : Common::IMessage<EndExplore, void(QuorvelEngine::Hero* hero)> {};
    };

    std::map<std::string, std::string> Sprites;           // by the outcome's name
    std::map<std::string, Vantle::Prefab> SourceEffects;  // by the name of its source
    std::string HeldSprite;  // instead of a face that would be taken for the find

    void Init(QuorvelEngine::Hero* hero, const std::vector<QuorvelEngine::ExploreOutcome>& outcomes,
              QuorvelEngine::TransactionPtr transaction);

protected:
    void OnShowTweenComplete() override;
    void OnTweenBegin() override { Message::StartExplore::Send(_hero, LogTag::Gameplay); }
    void OnTweenComplete() override { Message::EndExplore::Send(_hero, LogTag::GameplayVisualization); }

    SAVED_RECORD(ExploreIconTweenController)
};

// The heroes to whom a fickle follower may go.
class FickleSwapIconTweenController : public CoinFlipIconTweenController {
public:
    struct Message {
        struct StartFickleSwap : Common::IMessage<StartFickleSwap, void(QuorvelEngine::Hero* hero)> {};
        struct EndFickleSwap : Common::IMessage<EndFickleSwap, void(QuorvelEngine::Hero* hero)> {};
    };

    void Init(QuorvelEngine::Hero* hero, const std::vector<QuorvelEngine::Hero*>& shuffleHeroes,
              QuorvelEngine::TransactionPtr transaction);

protected:
    void OnShowTweenComplete() override;
    void OnTweenBegin() override { Message::StartFickleSwap::Send(_hero, LogTag::GameplayVisualization); }
    void OnTweenComplete() override { Message::EndFickleSwap::Send(_hero, LogTag::GameplayVisualization); }
};

}  // namespace Veskaran::QuorvelVantle
