#pragma once

#include <array>

#include "assets/Forward.h"
#include "client/creatures/CreatureController.h"
#include "engine/Forward.h"
#include "engine/core/HeldTransaction.h"
#include "engine/effects/EffectEnums.h"
#include "stage/Forward.h"

namespace Veskaran::QuorvelEngine {
enum class SpecialOverkillOutcome : int;
}

namespace Veskaran::QuorvelVantle {

// Turns what the rules say of one creature into parameters of its animation graph. It holds the transactions
// that come with the messages until the clips report the matching moments as notices.
class CreatureAnimationController : public Vantle::SceneBehaviour {
public:
    using RulesCreature = QuorvelEngine::Creature;
    using TransactionPtr = QuorvelEngine::TransactionPtr;

    static constexpr std::string_view BattleChargeParameter = "Battle Charge",
                                      BattleDefenseParameter = "Battle Defense",
                                      AmbushedParameter = "Ambushed", BattleReadyParameter = "Battle Ready",
                                      BattleRetreatParameter = "Battle Retreat",
                                      BattleStrikeParameter = "Battle Strike",
                                      BattleHitParameter = "Battle Hit";
    static constexpr std::string_view DyingParameter = "Dying", BattleDefeatParameter = "Battle Defeat",
                                      RotDeathParameter = "Rot Death",
                                      PrestigeDeathParameter = "Prestige Death",
                                      BanishDeathParameter = "Banish Death";
    static constexpr std::string_view HeroPowerParameter = "Hero Power",
                                      HeroPowerBrewParameter = "Hero Power Brew",
                                      HeroPowerActiveParameter = "Hero Power Active",
                                      EndHeroPowerParameter = "Hero Power End",
                                      DevourActiveParameter = "Devour Active";
    static constexpr std::string_view TauntParameter = "Taunt", DawnParameter = "Dawn",
                                      DuskParameter = "Dusk";

    float DeathAlphaDelay = 0, DeathAlphaDuration = 2;
    float RoutRetreatTilePercentage = 0.75f;  // of the way to its tile's edge
    float BrewDelay = 2.5f, HunkerDelay = 1;  // after their clips, until the rules go on
    Vantle::Vector3 ArrowOffset{0, 0.369f, 0.02f};
    float GhorTweenDelay = 0.1f, GhorTweenDuration = 0.7f;
    Vantle::Color ScarcastingGlow = Vantle::Color::Clear,
                  TreeGlow = Vantle::Color::Clear;  // at full strength
    std::vector<std::string> Props;                 // parts that show only while a power plays

    void Init(CreatureController& view);
    void LetGo();

    bool IsPlayingSpecialAnimation() const { return _isPlayingSpecialAnimation; }
    bool IsHeroPowerActive() const;

    // Each animation completes its transaction, which may be null, when it has been played.
    void InitiateCombatAnim(QuorvelEngine::CombatRole combatRole, bool ambushed,
                            QuorvelEngine::Pos opponentPos, TransactionPtr onCompleteTransaction);
    void Advance(QuorvelEngine::Pos opponentPos, TransactionPtr onCompleteTransaction);
    void Retreat(TransactionPtr onCompleteTransaction);
    void RetreatToEdgeOfTile(QuorvelEngine::Pos attackerPos, TransactionPtr onCompleteTransaction);
    void Taunt(TransactionPtr onCompleteTransaction = nullptr);
    void KingDawn(TransactionPtr onCompleteTransaction);
    void TriggerPickpocketAnimation(TransactionPtr transaction) {
        PlayHeroPowerFor(_waits[Wait::CardSteal], transaction);
    }

    void EndFight();
    void KingDusk();
    void PlayHeroPowerAnimation(std::string_view customParameter = {});
    // While a card is held over the cauldron.
    void SetDevourActive(bool devourActive);
    // Plays the power that has waited for the shelf to close, if there is one.
    void TriggerTinkerAnimation();
    // The creature has struck down the rest of its enemy's dice.
    void OnSpecialOverkillOutcomeTriggered(QuorvelEngine::SpecialOverkillOutcome outcome);
    // Puts the figure back on its feet, opaque.
    void Revive();

protected:
    void OnLateUpdate() override;
    void OnNotice(const Vantle::Notice& notice) override;
    // The waits of the figure's other components end first, and the rules go on at once.
    void OnDestroy() override { _messageRegister.Clear(); }

private:
    // A strike or a shot. Its damage is dealt when it lands; it is over when its clip and the victim's have
    // ended.
    struct Blow {
        void Begin(RulesCreature* victim, TransactionPtr state, TransactionPtr damage);

        QuorvelEngine::HeldTransaction State, Damage;
        RulesCreature* Victim = nullptr;
        bool IsClipOver = false;
    };

    // The moments at which the rules wait for an animation. Those from Steal to ExplorePower are over when
    // the animation of the hero's power ends.
    enum class Wait {
        Taunt,
        KingDawn,
        Steal,
        CardSteal,
        NinjaStealth,
        SwapTile,
        ExplorePower,
        BrewCard,
        Hunker,
        Count
    };
    struct ClipWaits {
        QuorvelEngine::HeldTransaction& operator[](Wait wait) { return _held[size_t(wait)]; }
        void Complete(Wait first, Wait last) {
            for (size_t wait = size_t(first); wait <= size_t(last); ++wait) _held[wait].Complete();
        }
        void CompleteAll() {
            for (QuorvelEngine::HeldTransaction& held : _held) held.Complete();
        }

    private:
        std::array<QuorvelEngine::HeldTransaction, size_t(Wait::Count)> _held;
    };

    RulesCreature* Creature() const { return _view->Creature(); }
    QuorvelEngine::Hero* Hero() const;
    Vantle::Animator& Animator() const;
    // Fires the trigger, and keeps the transaction, which may be null, in the slot that its clip completes.
    void Play(std::string_view trigger, QuorvelEngine::HeldTransaction& slot,
              const TransactionPtr& transaction);

    // Waiting for the creature.
    bool IsReady() const;
    void ResolveWhenReady(const TransactionPtr& transaction);
    Vantle::Routine CompleteWhenReady(TransactionPtr transaction);
    void OnCardPlayed(QuorvelEngine::PlayedCardData* card, TransactionPtr playerReady,
                      TransactionPtr targetReady);
    void HandleTileEffectCompletionCallback(RulesCreature* creature, QuorvelEngine::Tile* tile,
                                            TransactionPtr transaction);
    void OnPerilChallengeEndAnimation(QuorvelEngine::PerilChallenge* challenge, TransactionPtr transaction);

    // Taunts.
    void OnTauntStart() { _isPlayingSpecialAnimation = true; }
    void OnTauntComplete();
    void OnCorruptedChanged(RulesCreature* creature, QuorvelEngine::Corrupted* status);
    void OnNewPrestigeLeader(QuorvelEngine::Player* leader);
    void OnPerilChallengeEnd(QuorvelEngine::PerilChallenge* challenge);
    void OnNPCTaunt(QuorvelEngine::NPC* npc, QuorvelEngine::Pos targetPos, TransactionPtr transaction);
    void OnHeroCollectSpiritStone(QuorvelEngine::Tile* tile, RulesCreature* creature,
                                  TransactionPtr transaction);
    Vantle::Routine CollectSpiritStone(QuorvelEngine::Tile* tile, TransactionPtr transaction);
    void OnKingDawnFinished() { _waits[Wait::KingDawn].Complete(); }

    // Combat and death.
    void SubscribeToCombat();
    void OnBattleDefenseEndAnimation() { EndApproach("OnBattleDefenseEndAnimation"); }
    void OnBattleChargeEndAnimation() { EndApproach("OnBattleChargeEndAnimation"); }
    void EndApproach(std::string_view notice);
    void FollowRootMotion();
    void DeactivateCombatAnim();
    void OnAttack(RulesCreature* attacker, RulesCreature* victim, int damageDealt, TransactionPtr state,
                  TransactionPtr damage);
    void OnStrikeAnimation() { Land(_strike); }
    void OnStrikeAnimationComplete() { _strike.IsClipOver = true; }
    void Land(Blow& blow);
    Vantle::Routine FinishBlow(Blow& blow);
    void ReceiveDamage(const QuorvelEngine::CreatureStatsChange& change);
    void PlayHitAnimation();
    void OnBattleHitAnimation();
    void OnCreatureRouted(RulesCreature* creature, QuorvelEngine::Pos towardPos, TransactionPtr move,
                          TransactionPtr network);
    void OnBanished(RulesCreature* creature, QuorvelEngine::Hero* banisher);
    void OnDeathBegin(RulesCreature* creature, QuorvelEngine::CreatureHealthChangeSource source,
                      TransactionPtr transaction);
    std::string_view DeathParameter() const;
    void OnDeathEnd(RulesCreature* creature);
    void OnDeathAnimation();
    void OnRotBurst();
    void Respawn();
    // The dead play no clips that would end these.
    void ReleaseWaits();

    // Hero powers.
    void InitHeroPowers();
    void SetupActiveHeroPowers();
    void SetHeroPowerActive(bool isActive);
    bool HasPower(QuorvelEngine::GameDatabaseAssetId assetId) const;
    bool HasPowerEffect(QuorvelEngine::PersistentEffectType type) const;
    bool IsScarcastingActive() const;
    bool TakeStrikeOverride();
    void PlayHeroPowerFor(QuorvelEngine::HeldTransaction& slot, const TransactionPtr& transaction,
                          std::string_view customParameter = {});
    void ShowProps(bool areShown) const;
    void SetLoopedEffect(bool isOn);
    void TweenGlow(const Vantle::Color& glow, float strength, float seconds, float delay = 0);
    void OnHeroPowerStart();
    void OnHeroPowerEnd();
    void OnHeroPowerEarlyComplete() { _waits[Wait::ExplorePower].Complete(); }
    void OnHeroPowerBrewEnd();
    void OnHunkerEnd();
    void OnShoot(RulesCreature* shooter, RulesCreature* target, TransactionPtr state, TransactionPtr damage);
    void OnBowStrikeShootProjectile();
    void OnProjectileDamage() { Land(_shot); }
    void OnStealStatViaLoadoutItem(RulesCreature* stealer, const QuorvelEngine::CreatureStatsChange&,
                                   RulesCreature*, const QuorvelEngine::LoadoutItem* item,
                                   TransactionPtr transaction);
    void OnNinjaStealth(RulesCreature* creature, QuorvelEngine::PhaseType, TransactionPtr transaction);
    void OnCreaturesSwapTile(RulesCreature* swapper, RulesCreature* target, TransactionPtr transaction);
    void OnHeroPrepareToExplore(QuorvelEngine::Hero* hero, TransactionPtr transaction);
    void OnCauldronCroneBrewCard(QuorvelEngine::Player* player, const QuorvelEngine::Card*,
                                 TransactionPtr transaction);
    void OnResolveBurnDie(RulesCreature* creature, const QuorvelEngine::SymbolResolutionData& die);
    void OnStatusEffectCombatStatChanged(RulesCreature* creature,
                                         const std::vector<QuorvelEngine::StatusEffect*>& effects);
    void OnStatusEffectActiveChanged(RulesCreature* creature, QuorvelEngine::StatusEffect* effect);
    void OnVisibilityChanged(CreatureController* view, bool visible);
    void OnSpecialStatusUpdated(RulesCreature* creature, QuorvelEngine::SpecialStatus* status,
                                const QuorvelEngine::SpecialStatusPayload& payload);
    void OnScarcastingUpdated();
    void OnCannoneerUpdated(const TransactionPtr& transaction);
    void OnCannoneerChanged(RulesCreature* creature, QuorvelEngine::Cannoneer* status);
    void OnStreetQueenActiveChanged(RulesCreature* creature);
    bool IsStreetQueenAtWork() const;
    void OnCardUnequipped(RulesCreature* creature, QuorvelEngine::Card*,
                          QuorvelEngine::UnequippedCardDestination destination);
    void OnCardAddedToHand(QuorvelEngine::Player* player, QuorvelEngine::Card*,
                           QuorvelEngine::CardDisplayState, QuorvelEngine::CardSource source);
    void OnFortifySettlement(QuorvelEngine::Tile* tile, RulesCreature* fortifier);
    void OnCardDrawStart(QuorvelEngine::Player* player);
    void OnCardDrawEnd(QuorvelEngine::Player* player);
    void OnCreatureMoveStart(RulesCreature* mover, QuorvelEngine::CreatureMoveType moveType);
    void OnTileSwitched(QuorvelEngine::Tile* tile);
    void UpdateTreeForm(bool instant, bool delay);
    void OnGhorHeroPowerChanged(bool isActive, bool instant, bool delay);

    CreatureController* _view = nullptr;  // beside it
    const QuorvelEngine::HeroAsset* _heroAsset = nullptr;
    bool _isPlayingSpecialAnimation = false;
    bool _heroPowerAnimationOverridesStrike = false;
    bool _tinkerAnimationQueued = false;
    bool _isTree = false;
    float _rootMotionShare = 1;  // how much of a clip's way the view goes
    Vantle::WeakReference<ParticleSystemController> _heroPowerEffect;
    Blow _strike, _shot;
    QuorvelEngine::HeldTransaction _combatTransaction, _deathTransaction;
    ClipWaits _waits;
    Common::MessageRegister _messageRegister;

    SAVED_RECORD(CreatureAnimationController)
};

}  // namespace Veskaran::QuorvelVantle
