#pragma once

#include <array>
#include <deque>
#include <vector>

#include "assets/Forward.h"
#include "client/audio/FMODAudioEvent.h"
#include "client/dice/DiceRollMenuStates.h"
#include "client/hud/encounters/VisualizationStep.h"
#include "common/messaging/MessageRegister.h"
#include "stage/tween/Tween.h"

namespace Veskaran::QuorvelVantle {

class UICardController;

// Shows how the rules have built the dice pools: each card and talent slides in, and the dice that it brings
// fly from it. In a lesson that goes step by step; else both sides gather at once, and the more there is, the
// faster, since the player waits for his turn. The layout is that of the left side; the right one is its
// mirror image.
class EncounterVisualizeState : public DiceRollMenuStep {
public:
    using CombatantType = QuorvelEngine::CombatantType;
    using DiceSource = QuorvelEngine::DiceSource;
    using TransactionPtr = QuorvelEngine::TransactionPtr;

    // The places of one combatant.
    struct SideLayout {
        Vantle::WeakReference<Vantle::Transform> CardPanel, TalentPanel;
        Vantle::WeakReference<Vantle::Transform> FightStatPosition, WitsStatPosition, SpiritStatPosition,
            BaseExplodePoolPosition;

        SAVED_RECORD(SideLayout)
    };

    SideLayout Left, Right;
    float OffscreenXValue = -200;
    float HorizontalCardPadding = 320, EvenCardsHorizontalOffset = -30;
    float TopCardVerticalPadding = 120, VerticalCardOffset = -30;
    float HorizontalTalentOffset = -35, VerticalTalentOffset = -35;
    int TalentColumnCount = 6;
    float CardScale = 0.5f, CardTweenDuration = 0.3f;
    // In seconds, outside the lessons: for all that moves, and for each thing that is to be read.
    float LongestGathering = 1.4f, ReadingSeconds = 0.8f;
    Vantle::EaseType CardTweenType = Vantle::EaseType::CubicOut;
    Vantle::Vector3 OffScreenPosition{100, 0, 0};
    Vantle::Prefab TalentPrefab;

    void QueueVisualizationStep(VisualizationStep step) { _queuedSteps.push_back(std::move(step)); }
    // The place from which dice come. A source that isn't on the screen sends them from outside it.
    Vantle::Vector3 GetPositionForSource(DiceSource source, CombatantType combatant) const;
    // Shows the follower who dies in a fighter's place: his card steps before the fighter and burns.
    void ShowSacrifice(const QuorvelEngine::BaseCreature& saved, QuorvelEngine::Card& card);
    // Removes the cards and talents that the steps have left in sight.
    void ClearShownThings();

    void StateEnter() override;
    void StateExit() override;

protected:
    void OnUpdate() override;
    // The secondary one is null in a peril.
    virtual QuorvelEngine::Creature* Combatant(CombatantType combatant) const = 0;
    virtual Vantle::Routine ReadyToVisualize() = 0;
    // Subclasses follow each step with their hold points.
    virtual Vantle::Routine Play(const VisualizationStep& step);

    Vantle::Routine GiveTimeToRead();
    // Takes the icon into the side's rows, and slides it there.
    Vantle::Routine SlideInTalent(Vantle::SceneObject& icon, CombatantType combatant);
    Vantle::SceneObject* GetActiveTalentSlot(CombatantType combatant) const;
    const SideLayout& LayoutOf(CombatantType combatant) const;

    Common::MessageRegister _messageRegister;

private:
    using Pool = QuorvelEngine::DiceRollConfig;

    struct Shown {
        std::vector<Vantle::WeakReference<UICardController>> Cards;
        std::vector<Vantle::WeakReference<Vantle::SceneObject>> Talents;
    };

    // Queues what the factory makes of the message's arguments.
    template <auto Factory, class... Argument>
    void Queue(Argument... argument) {
        QueueVisualizationStep(Factory(argument...));
    }
    void SetupDiceRoll();

    Vantle::Routine Run();
    void ChoosePace();
    float SecondsOf(const VisualizationStep& step) const;
    // Whether the other side has to wait for it.
    bool ConcernsBoth(const VisualizationStep& step) const;
    Vantle::Routine PlayBothSides();
    Vantle::Routine PlaySide(std::deque<VisualizationStep> steps);
    Vantle::Routine ShowCard(const VisualizationStep& step);
    UICardController* CreateUICard(QuorvelEngine::Creature* creature, QuorvelEngine::Card* shown,
                                   CombatantType side);
    CombatantType DetermineCombatant(const QuorvelEngine::BaseCreature* creature) const;
    Vantle::Routine ShowTalent(const VisualizationStep& step);
    bool IsLastTalent(const QuorvelEngine::BuffAsset* asset, CombatantType combatant) const;
    Vantle::Routine MoveDice(const VisualizationStep& step);
    Vantle::Routine DismissVisualizedCards();
    Vantle::Tween Slide(Vantle::SceneObject& thing, float x, CombatantType combatant) const;

    // The name of the card or talent that was shown last, whose dice come next.
    std::string NameOfSource(CombatantType combatant) const;

    FMODAudioEvent _cardMovementAudioEvent;
    int _firstCardDepth = 10, _perCardDepthOffset = 3;

    std::array<Shown, 2> _shown;
    std::array<bool, 2> _isTalentLast{};
    std::deque<VisualizationStep> _queuedSteps;
    Vantle::Hold _pace;
    float _readingSeconds = 0;
    int _sidesPlaying = 0;

    SAVED_RECORD(EncounterVisualizeState)
};

}  // namespace Veskaran::QuorvelVantle
