#pragma once

#include "common/messaging/Message.h"
#include "common/messaging/MessageRegister.h"
#include "data/GameDatabaseAssetId.h"
#include "engine/Forward.h"
#include "engine/core/Ids.h"
#include "engine/creatures/BaseHero.h"
#include "engine/creatures/HeroConfig.h"

namespace Veskaran::QuorvelEngine {

class HeroPactManager;

// A hero in play.
class Hero : public BaseHero {
public:
    struct Message {
        struct SettlementCountChanged : Common::IMessage<SettlementCountChanged, void(Hero* hero)> {};
        struct EnterPalace : Common::IMessage<EnterPalace, void(Hero* hero)> {};
        struct ExitPalace : Common::IMessage<ExitPalace, void(Hero* hero)> {};

        // The bounty's level rose.
        struct ApplyBounty : Common::IMessage<ApplyBounty, void(Hero* hero)> {};
        // A card has spared him one.
        struct SparedBounty : Common::IMessage<SparedBounty, void(Hero* hero)> {};
        struct IntensifyBounty : Common::IMessage<IntensifyBounty, void(Hero* hero)> {};
        // The levels are those before the claim and before the clearing.
        struct ClaimBounty
            : Common::IMessage<ClaimBounty, void(Hero* hero, Hero* killer, BountyLevel bountyLevel)> {};
        struct JusticeBounty : Common::IMessage<JusticeBounty, void(Hero* hero)> {};
        struct ClearBounty : Common::IMessage<ClearBounty, void(Hero* hero, BountyLevel bountyLevel)> {};

        struct Respawn : Common::IMessage<Respawn, void(Hero* hero)> {};
        struct HeroPowerActivated : Common::IMessage<HeroPowerActivated, void(Hero* hero)> {};

        struct PrepareToFickleSwap
            : Common::IMessage<PrepareToFickleSwap, void(Hero* hero, TransactionPtr transaction)> {};
        // The first of the heroes has been drawn.
        struct BeginFickleSwap
            : Common::IMessage<BeginFickleSwap,
                               void(Hero* hero, Card* fickleCard, const std::vector<Hero*>& shuffledHeroes,
                                    TransactionPtr transaction)> {};
        struct EndFickleSwap : Common::IMessage<EndFickleSwap, void(Hero* hero, TransactionPtr transaction)> {
        };
    };

    // Makes the hero's creature as well.
    Hero(const CreatureConfig* creatureConfig, InstanceId instanceId, Pos clanCastlePos, Pos startPos,
         Pos palaceQuestPos, ITurnTaker* turnTaker, const QuorvelEngine::HeroConfig& heroConfig,
         GameDatabaseAssetId skinAssetId);

    QuorvelEngine::Creature* Creature() const { return _creature; }
    // With the changes that the match's house rules make, until the match is loaded again.
    const QuorvelEngine::HeroConfig* HeroConfig() const { return &_heroConfig; }
    GameDatabaseAssetId ClanAssetId() const { return _heroConfig.ClanAssetId; }
    QuorvelEngine::TurnTakerId TurnTakerId() const { return _turnTakerId; }
    ITurnTaker* TurnTaker() const;
    // Null once the seat is gone.
    QuorvelEngine::Player* Player() const;
    QuorvelEngine::HeroPactManager* HeroPactManager() const { return _heroPactManager; }

    QuorvelEngine::BaseCreature* BaseCreature() const override;
    QuorvelEngine::BasePlayer* BasePlayer() const override;
    QuorvelEngine::BaseHeroPactManager* BaseHeroPactManager() const override;

    // Called by its creature as part of the creature's own steps.
    void InitSpecialStatuses(QuorvelEngine::Creature* creature);
    void InitMessageRegister();
    void Setup();
    void Reset() { _messageRegister.Clear(); }

    int ActualSettlementCount() const override { return _actualSettlementCount; }
    void SetActualSettlementCount(int count) override { _actualSettlementCount = count; }
    void ChangeSettlementCount(int change) override;
    void CaptureSettlement(Tile* tile, SettlementOwnerChangeSource source,
                           TransactionPtr captureTransaction) override;
    void OnEnterPalace() override;
    void OnExitPalace() override;
    void ActivateCannoneer(QuorvelEngine::BaseCreature* creature, TransactionPtr reactTransaction) override;

    using BaseHero::ApplyBounty;
    void ApplyBounty(BountyLevel startLevel) override;
    void IntensifyBounty() override;
    void HeroClaimBounty(BaseHero* killer) override;
    void KingsGuardClaimBounty() override;
    void ClearBounty() override;

    // At its castle, in full health.
    void Respawn(bool visualize);

    void Explore(Tile* tile, TileEncounter* tileEncounter, PhaseType phase,
                 std::function<void()> onComplete) override;
    void EncounterQuest(Quest* quest, std::function<void()> onComplete) override;

    void FickleSwap(Card* fickleCard, std::vector<Hero*> adjacentHeroes,
                    TransactionPtr fickleSwapTransaction) override;
    // The first of the heroes receives the card.
    void OnBeginFickleSwap(Card* fickleCard, const std::vector<Hero*>& shuffledHeroes,
                           TransactionPtr networkTransaction);

    void OnSaveGamePreSerialize();
    // The hero is saved with its creature, which is made known before anybody hears of either.
    void RestoreCreature(QuorvelEngine::Creature* creature) { _creature = creature; }
    void OnSaveGameDeserialized();

private:
    Hero() = default;  // for a saved match

    void ResolveFickleSwap(Card* fickleCard, Hero* target);
    void CompleteResolveFickleSwap();

    QuorvelEngine::Creature* _creature = nullptr;
    QuorvelEngine::TurnTakerId _turnTakerId;
    QuorvelEngine::HeroConfig _heroConfig;
    QuorvelEngine::HeroPactManager* _heroPactManager = nullptr;
    int _actualSettlementCount = 0;
    GameFlowTransactionPtr _fickleSwapTransaction;
    Common::MessageRegister _messageRegister;

    SAVED_CLASS(Hero)
};

}  // namespace Veskaran::QuorvelEngine
