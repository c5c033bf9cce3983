#pragma once

#include "client/hud/quests/QuestCard.h"
#include "engine/Forward.h"

namespace Veskaran::QuorvelVantle {

// One thing that the hero can do in a quest, and what it gives besides. This class serves the plain actions.
class QuestActionCard : public QuestCard {
public:
    Vantle::WeakReference<UILabel> Description;
    Vantle::Prefab ExplodeParticles;
    TweenConfig ExplodeConfig{0.35f, Vantle::EaseType::BackIn};

    virtual void Populate(const QuorvelEngine::QuestAction& action, const QuorvelEngine::Quest& quest);
    const QuorvelEngine::QuestAction* Action() const { return _action; }
    // The card destroys itself afterwards.
    void Explode(Callback onComplete);
    // Shrinks the card as it grew when it appeared, and deactivates it.
    void HideCard(Callback onComplete);

private:
    const QuorvelEngine::QuestAction* _action = nullptr;

    SAVED_RECORD(QuestActionCard)
};

// Shows the odds of a test, its prize and its risk.
class QuestTestActionCard : public QuestActionCard {
public:
    Vantle::WeakReference<UILabel> StatTestLabel, StatTestOddsLabel, RiskLabel, SurplusLabel;
    Vantle::WeakReference<Vantle::UISprite> StatTestSprite, RiskSprite, SurplusSprite;
    Vantle::WeakReference<Vantle::Transform> OddsRow;
    Vantle::Prefab OddsTokenTemplate, StatTestParticles;

    void Populate(const QuorvelEngine::QuestAction& action, const QuorvelEngine::Quest& quest) override;
    void PlayStatTestParticles();

    SAVED_RECORD(QuestTestActionCard)
};

// An action that one of the hero's cards has opened, or that has a price.
class QuestUnlockableActionCard : public QuestActionCard {
public:
    Vantle::WeakReference<Vantle::UISprite> PrerequisiteSprite;
    Vantle::WeakReference<UILabel> ChallengeLabel;
    Vantle::WeakReference<Vantle::SceneObject> Kept;  // says that the required card stays with its owner

    void Populate(const QuorvelEngine::QuestAction& action, const QuorvelEngine::Quest& quest) override;
    // Shows what opens the action: a card that the hero holds, or what was chosen instead.
    void SetPrerequisiteSprite(const QuorvelEngine::QuestAction& action, const QuorvelEngine::Hero& hero);

    SAVED_RECORD(QuestUnlockableActionCard)
};

}  // namespace Veskaran::QuorvelVantle
