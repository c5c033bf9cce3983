#pragma once

#include "client/board/camera/MapCameraController.h"
#include "common/messaging/MessageRegister.h"
#include "engine/Forward.h"
#include "engine/core/CoreEnums.h"
#include "engine/core/HeldTransaction.h"
#include "engine/creatures/CreatureEnums.h"
#include "stage/templates/Component.h"
#include "vantle/core/Hold.h"

namespace Veskaran::QuorvelVantle {

class CreatureController;

// Sends the board's camera where the match is: to each turn taker, to fights, and to the King when he opens
// the match or a phase. It holds up none of the rules' transactions.
class MapCameraDirector : public Vantle::SceneBehaviour, public ICameraIntro {
public:
    using TransactionPtr = QuorvelEngine::TransactionPtr;

    float IntroZoomInDelay = 0, IntroZoomInDuration = 5;
    float IntroZoomOutDelay = 0, IntroZoomOutDuration = 2.5f;
    float KingZoomInDelay = 0, KingZoomInDuration = .75f;
    float KingZoomOutDelay = 2, KingZoomOutDuration = 1;
    float ExploreZoomInDuration = 1, ExploreZoomOutDuration = 1;
    float CombatZoomInDelay = 5, CombatZoomInDuration = 1;
    float CombatZoomOutDelay = 0, CombatZoomOutDuration = 1;
    // Where the orbit around the fallen King begins, in degrees from his front.
    float VictoryCombatStartRotation = 0, VictoryCombatNoKingStrikeStartRotation = 0;
    float VictoryRotStartRotation = 0, VictoryRotNoKingStrikeStartRotation = 0;

    void PlayIntro(bool newGame, TransactionPtr introTransaction) override;

    // Called by the icons that show these above a hero.
    void OnStartExplore(QuorvelEngine::Hero* hero);
    void OnEndExplore();
    void OnStartFickleSwap(QuorvelEngine::Hero* hero);
    void OnEndFickleSwap();

protected:
    void OnWake() override;

private:
    using Creature = QuorvelEngine::Creature;

    Vantle::Routine PlayIntroCoroutine(bool newGame);
    void StartPhaseIntroSequence(QuorvelEngine::PhaseType phase);
    void OnPhaseStart(QuorvelEngine::PhaseType phase);
    void OnTurnTakerStartTurn(QuorvelEngine::ITurnTaker* turnTaker);
    void OnTurnTakerEndTurn(QuorvelEngine::ITurnTaker* turnTaker);

    void OnCreatureMove(Creature* creature);
    void OnDeathBegin(Creature* creature, QuorvelEngine::CreatureHealthChangeSource source);
    void OnRemoveCreature(CreatureController* view);

    void OnCombatStart();
    void OnCombatResult(QuorvelEngine::CombatResult* result);
    void OnCombatAbort();
    void OnCombatEnd(QuorvelEngine::CombatResult* result);
    void OrbitFallenKing(const QuorvelEngine::CombatResult& result) const;

    bool _gameIntroSequenceActive = false, _phaseIntroSequenceActive = false;
    bool _exploreZoomActive = false, _zoomedInForKingCombat = false;
    double _fightSeenAt = 0;  // in Time::ScaledTime
    QuorvelEngine::HeldTransaction _intro;
    Vantle::Hold _phaseIntroInput;
    Common::MessageRegister _messageRegister;

    SAVED_RECORD(MapCameraDirector)
};

}  // namespace Veskaran::QuorvelVantle
