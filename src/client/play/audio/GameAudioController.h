#pragma once

#include "client/audio/FMODAudioSource.h"
#include "common/core/SceneBehaviourSingleton.h"
#include "common/messaging/MessageRegister.h"
#include "engine/board/BoardEnums.h"
#include "engine/core/CoreEnums.h"
#include "engine/core/TransactionPtr.h"
#include "engine/creatures/CreatureEnums.h"
#include "engine/effects/EffectEnums.h"

namespace Veskaran::QuorvelEngine {
enum class CardDisplayState : int;
enum class CardSource : int;
enum class CardType : int;
enum class CombatType : int;
enum class PerilChallengeResult : int;
class Card;
class CombatResult;
class Creature;
class CreatureStatsChange;
class Hero;
class ITurnTaker;
class Peril;
class PerilChallenge;
class Player;
class Quest;
class SettlementStateData;
class Tile;
struct ExploreOutcome;
}

namespace Veskaran::QuorvelVantle {

class IAudioBoard;
class VictoryGameState;

// The audio director of a match: its music, its ambience, and short cues for what the rules announce. It only
// listens, and never holds the rules up. It ends with the board's scene.
class GameAudioController : public Common::SceneBehaviourSingleton<GameAudioController> {
public:
    float MusicMuteDuration = 0.5f;
    FMODAudioEvent Day1Audio;
    // By the King's health, from tier 1 down to the dying King.
    FMODAudioEvent DayToNight1Audio, NightToDay1Audio, DayToNight2Audio, NightToDay2Audio, DayToNight3Audio,
        NightToDay3Audio, DayToNight4Audio, NightToDay4Audio;
    FMODAudioEvent LocalPlayerPalaceAudio, OtherPlayerPalaceAudio;
    FMODAudioEvent PrestigeEndingMusic, CombatEndingMusic, SpiritEndingMusic, RotEndingMusic;
    // The highest health of the tiers 2, 3 and 4.
    int KingsBodyThreshold1 = 6, KingsBodyThreshold2 = 4, KingsBodyThreshold3 = 2;
    FMODAudioEvent AmbienceAudio, TileAudio, IntroAudio, VictoryAudio, DefeatAudio, VODuckSnapshot;
    FMODAudioEvent CombatStartAudio, CombatEndAudio, CombatAudio, PerilsAudio;

    FMODAudioEvent PlayerSelectCardAudio, PlayerDeselectCardAudio, PlayerFocusCardAudio,
        PlayerUnfocusCardAudio, PlayerInvalidMoveAudio;
    FMODAudioEvent PlayItemAudio, PlayTrickeryAudio, PlaySpellAudio, PlayFollowerAudio, PlayTreasureAudio,
        PlayTrickeryStreetQueenAudio;
    FMODAudioEvent DrawFirstTimeItemAudio, DrawFirstTimeTrickeryAudio, DrawFirstTimeSpellAudio,
        DrawFirstTimeFollowerAudio, DrawFirstTimeTreasureAudio;
    FMODAudioEvent DrawItemAudio, DrawTrickeryAudio, DrawSpellAudio, DrawFollowerAudio, DrawTreasureAudio;
    FMODAudioEvent AddPerilAudio, PerilSuccessAudio, PerilFailAudio, PerilDeathAudio;
    FMODAudioEvent QuestRewardSmallAudio, QuestRewardMediumAudio, QuestRewardLargeAudio;
    FMODAudioEvent GainSpiritStonesAudio, LoseSpiritStonesAudio, GainRotAudio, LoseRotAudio;
    FMODAudioEvent BountyActivatedAudio, BountyClearedAudio, BountyClaimedAudio;
    FMODAudioEvent ExploreAudio, BaneTerroriseAudio, HeroUnterroriseAudio, SanctifiedWardsActivateAudio,
        SpiritWalkerBanishAudio, SpiritWalkerPurgeRotAudio, BurnMultipleCards, SpawnSpiritStoneAudio,
        DeckShuffled;
    // Again and again, while the local hero is one wound from death.
    FMODAudioEvent LowHealthAudio;
    float LowHealthRepeatTime = 5;
    // No cue plays these: others draw in silence, and a capture sounds like its clan.
    FMODAudioEvent OtherPlayerDrawCard, CaptureSettlementDayAudio, CaptureSettlementNightAudio;

    bool ShouldBootstrap() const override { return false; }

    // Each frame, once the board's camera has moved.
    void UpdateGlobalParameters();
    void PlayMusic(QuorvelEngine::PhaseType phase);
    void PlayVictoryAudio(QuorvelEngine::VictoryType victoryType);
    // Also by the notice "PlayIntroAudio".
    void PlayIntroAudio(float playDelay);
    static Vantle::Routine PlayAfterDelay(FMODAudioEvent delayedAudioEvent, float delay);
    // Around a spoken line; calling either twice does no harm.
    void StartVODucking();
    void StopVODucking();

    const FMODAudioEvent& GetNightToDayAudio() const;
    const FMODAudioEvent& GetDayToNightAudio() const;
    // Null while the palace has no claim on the music.
    const FMODAudioEvent* GetPalaceAudio() const;
    // Fades it in real time.
    static void SetAudioSourceMuted(FMODAudioSource* audioSource, bool muted, float duration);
    void Set3DAudioMuted(bool muted);

    // For the messages of the victory screen and of the player's input.
    void OnVictoryGameState(VictoryGameState* state);
    void OnPlayerSelectCard(QuorvelEngine::Player*, QuorvelEngine::Card*) {
        PlayerSelectCardAudio.PlayOneShot();
    }
    void OnPlayerDeselectCard(QuorvelEngine::Player*, QuorvelEngine::Card*) {
        PlayerDeselectCardAudio.PlayOneShot();
    }
    void OnPlayerFocusCard(QuorvelEngine::Player*, QuorvelEngine::Card*) {
        PlayerFocusCardAudio.PlayOneShot();
    }
    void OnPlayerUnfocusCard(QuorvelEngine::Player*, QuorvelEngine::Card*) {
        PlayerUnfocusCardAudio.PlayOneShot();
    }
    void OnPlayerInvalidMove(QuorvelEngine::Tile*) { PlayerInvalidMoveAudio.PlayOneShot(); }

protected:
    void InitSingletonInstance() override;
    void DestroySingletonInstance() override;
    void OnNotice(const Vantle::Notice& notice) override;

private:
    using Source = Vantle::WeakReference<FMODAudioSource>;
    using TransactionPtr = QuorvelEngine::TransactionPtr;
    using Card = QuorvelEngine::Card;
    using Creature = QuorvelEngine::Creature;
    using Hero = QuorvelEngine::Hero;
    using PerilChallenge = QuorvelEngine::PerilChallenge;
    using Player = QuorvelEngine::Player;
    using Tile = QuorvelEngine::Tile;

    struct CardCues {
        FMODAudioEvent Play, Draw, FirstDraw;
    };

    const IAudioBoard* Board();
    Source AddSource(const FMODAudioEvent& audio);
    size_t KingsTier() const;
    void SwitchMusic(const FMODAudioEvent* music);
    // A combat's or a peril's loop takes the music's place.
    void StartEncounter(FMODAudioSource* loop, bool isOwn, bool isWithKing = false);
    void EndEncounter(FMODAudioSource* loop, bool isOwn);
    void FollowFocusTile(const IAudioBoard& board);

    void SubscribeMusic();
    void OnPhaseChange(QuorvelEngine::PhaseType phase, TransactionPtr) { PlayMusic(phase); }
    void OnStartPeril(PerilChallenge* peril, TransactionPtr);
    void OnPerilOver(PerilChallenge* peril, TransactionPtr) { OnEndPeril(peril); }
    void OnEndPeril(PerilChallenge* peril);
    void OnCombatStart(QuorvelEngine::CombatType);
    void OnCombatEnd(QuorvelEngine::CombatResult*) { OnCombatAborted(nullptr); }
    void OnCombatAborted(TransactionPtr);
    void OnEnterPalace(Hero*);
    void OnExitPalace(Hero* hero);

    // GameAudioCues.cpp
    void SubscribeCues();
    CardCues CuesOf(QuorvelEngine::CardType type) const;
    Vantle::Transform* PlaceOf(const Creature* creature);
    Vantle::Transform* PlaceOf(const Tile* tile);
    void PlayCardToPoint(const Card& card, Vantle::Transform* target) const;
    void PlayOwnCard(const Card& card, Vantle::Transform* target) const;

    void OnCaptureSettlement(Tile* tile, QuorvelEngine::SettlementStateData* stateData,
                             QuorvelEngine::SettlementOwnerChangeSource, TransactionPtr);
    void OnTerroriseSettlement(Tile* tile, QuorvelEngine::SettlementStateData*, Creature* creature,
                               TransactionPtr);
    void OnUnterroriseSettlement(Tile* tile, Creature* creature, TransactionPtr);
    void OnPlayCardCreature(QuorvelEngine::ITurnTaker* owner, Card* card, Creature* target, TransactionPtr);
    void OnPlayCardTile(QuorvelEngine::ITurnTaker* owner, Card* card, Tile* target, TransactionPtr);
    void OnEquipCard(Player* owner, Card* card);
    void OnExploreBegin(Hero* hero, const std::vector<QuorvelEngine::ExploreOutcome>&, TransactionPtr);
    void OnAddCard(Player* player, Card* card, QuorvelEngine::CardDisplayState displayState,
                   QuorvelEngine::CardSource);
    void OnAddPeril(Tile* tile, QuorvelEngine::Peril*);
    void OnSanctifiedWardsActivated(Creature* creature);
    void OnSpiritWalkerPurgeRot(Creature* creature);
    void OnSpiritWalkerBanish(Creature* creature, Hero*, TransactionPtr);
    void OnDiscardMultipleCards(Player* player);
    void OnPerilResolve(PerilChallenge* perilChallenge, QuorvelEngine::PerilChallengeResult result);
    void OnQuestResolve(QuorvelEngine::Quest* quest);
    void OnChangeSpiritStones(const QuorvelEngine::CreatureStatsChange& statsChange);
    void OnChangeRot(const QuorvelEngine::CreatureStatsChange& statsChange);
    void OnChangeBody(const QuorvelEngine::CreatureStatsChange& statsChange);
    Vantle::Routine WarnOfLowHealth();
    void OnSpawnSpiritStone(Tile*, Creature*) { SpawnSpiritStoneAudio.PlayOneShot(); }
    void OnDeckShuffled(QuorvelEngine::CardType) { DeckShuffled.PlayOneShot(); }
    void OnBountyActivated(Hero*) { BountyActivatedAudio.PlayOneShot(); }
    void OnBountyCleared(Hero*, QuorvelEngine::BountyLevel) { BountyClearedAudio.PlayOneShot(); }
    void OnBountyClaimed(Hero*, Hero*, QuorvelEngine::BountyLevel) { BountyClaimedAudio.PlayOneShot(); }

    Common::MessageRegister _messageRegister;
    Vantle::WeakReference<IAudioBoard> _board;
    Source _gameMusicAudioSource;
    Source _ambienceAudioSource;  // carries the ending's music after a victory
    Source _combatAudioSource;
    Source _perilsAudioSource;
    Source _tileAudioSource;
    Source _voDuckSnapshot;
    Vantle::RoutineHandle _lowHealthWarning;
    bool _forcePalaceAudio = false;  // for good, once a hero has come before the dying King
    bool _is3DAudioMuted = false;

    SAVED_RECORD(GameAudioController)
};

}  // namespace Veskaran::QuorvelVantle
