#pragma once

#include "client/creatures/CreatureController.h"
#include "client/fx/TweenConfig.h"
#include "data/GameDatabaseAssetId.h"
#include "engine/Forward.h"

namespace Veskaran::QuorvelVantle {

// Why the King is shown in place of his palace, from a moment on and until another.
enum class KingRevealReason {
    TakingTurn = 1,
    Tooltip = 2,
    Death = 8,
    SelectedTilePosInPalace = 16,
    Intro = 32,
    BeginPhase = 64
};

// The view of the King. He is seen while there is such a reason, while a hero is in his palace, and while a
// touch screen has the palace in its middle. He speaks, rots, and paces his turn.
class KingController : public CreatureController {
public:
    struct Message : CreatureController::Message {
        // The view that shows how the race for Prestige stands accepts the transaction, and the King waits.
        struct ShowDawnSummary : Common::IMessage<ShowDawnSummary, void(TransactionPtr transaction)> {};
    };

    TweenConfig KingShowConfig;
    float StartTurnWait = 1.5f, EndTurnWait = 2;
    float DayPhaseStartWait = 2;  // on top, before a summary or a declaration
    float SummaryEndWait = 0.5f;
    float BanishDelay = 2;
    QuorvelEngine::GameDatabaseAssetId GameStartVO, DayStartVO, NightStartVO, HealthLostVO, RotGainedVO,
        AfterRoarKilledHeroVO, AfterRoarHerosSurvivedVO, StrikeVO, CombatStartVO, DeathVO, KingsDecRevealVO,
        KingsDecSelectVO;
    std::vector<std::string> RotTextures;  // coats of his model, one for every two tiers of Rot
    float RotTextureSwapDuration = 2;
    Vantle::Prefab RotSwapEffectPrefab;  // goes with the change of coat

    // Null in a scene without him.
    static KingController* Find();

    void Init(RulesCreature* creature, const QuorvelEngine::CreatureAsset* asset,
              const QuorvelEngine::CreatureSkinAsset* skinAsset) override;

    bool Revealed() const;
    void RevealKing(KingRevealReason reason) { _kingRevealReasonFlags |= int(reason); }
    void HideKing(KingRevealReason reason) { _kingRevealReasonFlags &= ~int(reason); }
    // In a new match the transaction completes when he has spoken.
    void IntroKing(bool newGame, TransactionPtr introTransaction);

protected:
    void OnUpdate() override;

private:
    QuorvelEngine::King* King() const;
    void Say(QuorvelEngine::GameDatabaseAssetId line, bool stopPrevious = false,
             QuorvelEngine::Hero* subject = nullptr, TransactionPtr said = nullptr);
    // The transaction for another line, at whose end the King says this one.
    QuorvelEngine::TransactionPtr ThenSay(QuorvelEngine::GameDatabaseAssetId line);

    // The King is faint while he stands before a hero in the palace.
    void ShowKingOrPalace();
    bool HidesHero() const;
    void OnSelectedTilePosChanged(QuorvelEngine::Pos pos);
    // Only on a touch screen.
    bool IsViewCentreInPalace() const;

    void ShowRot();
    void UpdateIdleAnim();
    void UpdateRotTexture(float duration);
    void HandleRotChanged(const QuorvelEngine::CreatureStatsChange& change);
    void HandleHealthChanged(const QuorvelEngine::CreatureStatsChange& change);

    void OnStartTurn(QuorvelEngine::NPC* npc, QuorvelEngine::GameFlowTransactionPtr transaction);
    Vantle::Routine ResolveStartTurn(TransactionPtr transaction);
    Vantle::Routine ResolveDawn();
    void OnEndTurn(TransactionPtr transaction) { StartRoutine(ResolveEndTurn(std::move(transaction))); }
    Vantle::Routine ResolveEndTurn(TransactionPtr transaction);
    void OnCombatStateStart(QuorvelEngine::CombatState state);
    Vantle::Routine RerollDice();

    void OnBanished(RulesCreature* creature, QuorvelEngine::Hero* banisher, TransactionPtr transaction);
    Vantle::Routine ResolveBanishment(QuorvelEngine::Hero* banisher, TransactionPtr transaction);
    void OnDeathBegin(RulesCreature* creature);

    void OnDeathEnd(RulesCreature* creature);
    Vantle::Routine LeaveWhenFaded();

    void OnEnterPalace();
    void OnFickleCardLeft(RulesCreature* creature);
    void OnKingsDecStart(QuorvelEngine::KingsDeclaration* declaration);
    void OnKingsDecDeclare() { Say(KingsDecSelectVO); }
    void OnKingsPerilEnd(QuorvelEngine::PerilChallenge* challenge);
    void OnAttack(RulesCreature* attacker, RulesCreature*, int damageDealt);

    int _kingRevealReasonFlags = 0;
    float _revealAlpha = 0;
    bool _startingTurn = false;
    int _rotStage = -1;
    TransactionPtr _dawnAnimCompleteTransaction;
    Vantle::Hold _cameraInputBlock;

    SAVED_RECORD(KingController)
};

}  // namespace Veskaran::QuorvelVantle
