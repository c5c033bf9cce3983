/*
 * Holds the sounds of a match as event fields with defaults, together with the code that plays
 * them. Short cues go out as one-shots and need no source, while music, ambience and loops live on
 * FMOD sources held by weak references. Private handlers answer the rules' messages through one
 * register; the public calls serve the per-frame update, the victory screen, spoken lines and the
 * player's input. Two flags carry state from one handler to the next: the palace's lasting claim
 * on the music, and the mute of the 3D sounds.
 */
#pragma once

#include "client/audio/FMODAudioSource.h"
#include "common/core/SceneBehaviourSingleton.h"
#include "common/messaging/MessageRegister.h"
#include "engine/Forward.h"
#include "engine/core/CoreEnums.h"
#include "engine/effects/EffectEnums.h"

namespace Veskaran::QuorvelVantle {

class IAudioBoard;
class VictoryGameState;

// The audio director of a match: its music, its ambience, and short cues for what the rules announce. It only
// listens, and never holds the rules up. It ends with the board's scene.
class GameAudioController : public Common::SceneBehaviourSingleton<GameAudioController> {
public:
    // Length of every fade of the music and the ambience, both out and in. A longer value makes
    // encounters overlap more with the music they replace.
    float MusicMuteDuration = 0.5f;
    // For a day phase while the phase count is below 2; later days go by the King's tier.
    FMODAudioEvent Day1Audio{"event:/Music/FirstDay"};
    // By the King's health, from tier 1 down to the dying King.
    FMODAudioEvent DayToNight1Audio{"event:/Music/Night1"}, NightToDay1Audio{"event:/Music/Day1"},
        DayToNight2Audio{"event:/Music/Night2"}, NightToDay2Audio{"event:/Music/Day2"},
        DayToNight3Audio{"event:/Music/Night3"}, NightToDay3Audio{"event:/Music/Day3"},
        DayToNight4Audio{"event:/Music/Night4"}, NightToDay4Audio{"event:/Music/Day4"};
    // The first plays while the local player's creature stands in the palace, the second while
    // only other heroes do or once the claim is lasting.
    FMODAudioEvent LocalPlayerPalaceAudio{"event:/Music/OwnPalace"},
        OtherPlayerPalaceAudio{"event:/Music/OtherPalace"};
    // One for each kind of victory that PlayVictoryAudio tells apart. They play on the ambience
    // source, not on the music source.
    FMODAudioEvent PrestigeEndingMusic{"event:/Music/PrestigeEnding"},
        CombatEndingMusic{"event:/Music/CombatEnding"}, SpiritEndingMusic{"event:/Music/SpiritEnding"},
        RotEndingMusic{"event:/Music/RotEnding"};
    // The highest health of the tiers 2, 3 and 4.
    int KingsBodyThreshold1 = 6, KingsBodyThreshold2 = 4, KingsBodyThreshold3 = 2;
    // The first two are continuous, on sources of their own. The intro is a one-shot, and the
    // results take over the music source. The last is a mixer snapshot rather than a sound, held
    // for as long as a line is spoken.
    FMODAudioEvent AmbienceAudio{"event:/Ambience/Board"}, TileAudio{"event:/Ambience/Tile"},
        IntroAudio{"event:/Music/Intro"}, VictoryAudio{"event:/Music/Victory"},
        DefeatAudio{"event:/Music/Defeat"}, VODuckSnapshot{"event:/Voice/Duck"};
    // The two stings are one-shots heard for every combat, including those of others and those
    // under the palace's claim, when the loop stays silent.
    FMODAudioEvent CombatStartAudio{"event:/Sting/CombatStart"}, CombatEndAudio{"event:/Sting/CombatEnd"},
        CombatAudio{"event:/Music/Combat"}, PerilsAudio{"event:/Music/Peril"};

    // Played by the public one-line handlers below.
    FMODAudioEvent PlayerSelectCardAudio{"event:/Cards/Select"},
        PlayerDeselectCardAudio{"event:/Cards/Deselect"}, PlayerFocusCardAudio{"event:/Cards/Focus"},
        PlayerUnfocusCardAudio{"event:/Cards/Unfocus"}, PlayerInvalidMoveAudio{"event:/UI/Invalid"};
    FMODAudioEvent PlayItemAudio{"event:/Cards/PlayItem"}, PlayTrickeryAudio{"event:/Cards/PlayTrickery"},
        PlaySpellAudio{"event:/Cards/PlaySpell"}, PlayFollowerAudio{"event:/Cards/PlayFollower"},
        PlayTreasureAudio{"event:/Cards/PlayTreasure"},
        PlayTrickeryStreetQueenAudio{"event:/Cards/PlayStreetQueen"};
    // The five kinds share one event by default but keep separate fields, so one kind can be given
    // its own sound without touching the rest.
    FMODAudioEvent DrawFirstTimeItemAudio{"event:/Cards/FirstDraw"},
        DrawFirstTimeTrickeryAudio{"event:/Cards/FirstDraw"},
        DrawFirstTimeSpellAudio{"event:/Cards/FirstDraw"},
        DrawFirstTimeFollowerAudio{"event:/Cards/FirstDraw"},
        DrawFirstTimeTreasureAudio{"event:/Cards/FirstDraw"};
    FMODAudioEvent DrawItemAudio{"event:/Cards/DrawItem"}, DrawTrickeryAudio{"event:/Cards/DrawTrickery"},
        DrawSpellAudio{"event:/Cards/DrawSpell"}, DrawFollowerAudio{"event:/Cards/DrawFollower"},
        DrawTreasureAudio{"event:/Cards/DrawTreasure"};
    FMODAudioEvent AddPerilAudio{"event:/Board/AddPeril"}, PerilSuccessAudio{"event:/Sting/Success"},
        PerilFailAudio{"event:/Sting/Failure"}, PerilDeathAudio{"event:/Sting/Death"};
    FMODAudioEvent QuestRewardSmallAudio{"event:/Sting/RewardSmall"},
        QuestRewardMediumAudio{"event:/Sting/RewardMedium"},
        QuestRewardLargeAudio{"event:/Sting/RewardLarge"};
    FMODAudioEvent GainSpiritStonesAudio{"event:/Stats/GainStone"},
        LoseSpiritStonesAudio{"event:/Stats/LoseStone"}, GainRotAudio{"event:/Stats/GainRot"},
        LoseRotAudio{"event:/Stats/LoseRot"};
    FMODAudioEvent BountyActivatedAudio{"event:/Stats/BountySet"},
        BountyClearedAudio{"event:/Stats/BountyCleared"}, BountyClaimedAudio{"event:/Stats/BountyClaimed"};
    FMODAudioEvent ExploreAudio{"event:/Board/Explore"}, BaneTerroriseAudio{"event:/Board/Terrorise"},
        HeroUnterroriseAudio{"event:/Board/Liberate"}, SanctifiedWardsActivateAudio{"event:/Board/Wards"},
        SpiritWalkerBanishAudio{"event:/Board/Banish"}, SpiritWalkerPurgeRotAudio{"event:/Board/PurgeRot"},
        BurnMultipleCards{"event:/Cards/BurnMany"}, SpawnSpiritStoneAudio{"event:/Board/SpiritStone"},
        DeckShuffled{"event:/Cards/Shuffle"};
    // Again and again, while the local hero is one wound from death.
    FMODAudioEvent LowHealthAudio{"event:/Stats/Heartbeat"};
    // Has to go with the thresholds and the fade length in the SAVED_MEMBERS list of the source
    // file, where it is named as well.
    float LowHealthRepeatTime = 5;

    bool ShouldBootstrap() const override { return false; }

    // Each frame, once the board's camera has moved.
    void UpdateGlobalParameters();
    // Takes the phase as an argument because it is called before the change, when the turn manager
    // still reports the old one. Does nothing without a match or a King, or when the King is dead.
    void PlayMusic(QuorvelEngine::PhaseType phase);
    // Also ends the low health warning and the tile sound. The victory screen comes after it and
    // fades out what it started.
    void PlayVictoryAudio(QuorvelEngine::VictoryType victoryType);
    // Also by the notice "PlayIntroAudio".
    void PlayIntroAudio(float playDelay);
    // Static and with its event by value: the coroutine keeps its own copy, so the delay doesn't
    // depend on the field or on this object staying as they were.
    static Vantle::Routine PlayAfterDelay(FMODAudioEvent delayedAudioEvent, float delay);
    // Around a spoken line; calling either twice does no harm.
    void StartVODucking();
    void StopVODucking();

    // Never without a result: the palace goes first, and otherwise the King's tier picks one of
    // four. The same holds for the night.
    const FMODAudioEvent& GetNightToDayAudio() const;
    const FMODAudioEvent& GetDayToNightAudio() const;
    // Null while the palace has no claim on the music.
    const FMODAudioEvent* GetPalaceAudio() const;
    // Fades the source in real time.
    static void SetAudioSourceMuted(FMODAudioSource* audioSource, bool muted, float duration);
    // Sets a volume control shared by all 3D sounds, not that of single sources, and remembers the
    // state for OnCombatEnd and for the teardown.
    void Set3DAudioMuted(bool muted);

    // For the messages of the victory screen and of the player's input.
    void OnVictoryGameState();
    // These need no source and don't touch the music, so they may overlap freely with each other
    // and with anything else.
    void OnPlayerSelectCard() { PlayerSelectCardAudio.PlayOneShot(); }
    void OnPlayerDeselectCard() { PlayerDeselectCardAudio.PlayOneShot(); }
    void OnPlayerFocusCard() { PlayerFocusCardAudio.PlayOneShot(); }
    void OnPlayerUnfocusCard() { PlayerUnfocusCardAudio.PlayOneShot(); }
    void OnPlayerInvalidMove() { PlayerInvalidMoveAudio.PlayOneShot(); }

protected:
    void InitSingletonInstance() override;
    // Undoes what reaches beyond this object: subscriptions, ducking and the 3D mute.
    void DestroySingletonInstance() override;
    void OnNotice(const Vantle::Notice& notice) override;

private:
    using Source = Vantle::WeakReference<FMODAudioSource>;
    using Card = QuorvelEngine::Card;
    using Creature = QuorvelEngine::Creature;
    using Hero = QuorvelEngine::Hero;
    using PerilChallenge = QuorvelEngine::PerilChallenge;
    using Player = QuorvelEngine::Player;
    using Tile = QuorvelEngine::Tile;

    // Holds the events by value, so a set of cues stays as it was when the fields are changed
    // later.
    struct CardCues {
        FMODAudioEvent Play, Draw, FirstDraw;
    };

    // Null while the scene has no board, so each caller has to test it.
    const IAudioBoard* Board();
    Source AddSource(const FMODAudioEvent& audio);
    // From 1 to 4, where 4 is the dying King. Without a match or a King it is 1, so callers can
    // always use it as an index after taking off one.
    size_t KingsTier() const;
    // Null stands for the empty event.
    void SwitchMusic(const FMODAudioEvent* music);
    // A combat's or a peril's loop takes the music's place.
    void StartEncounter(FMODAudioSource* loop, bool isOwn, bool isWithKing = false);
    // Has to be given the same loop as the start, because whether that loop is playing decides if
    // the music is faded back in.
    void EndEncounter(FMODAudioSource* loop, bool isOwn);
    // Expects a running match; UpdateGlobalParameters makes sure of that before the call.
    void FollowFocusTile(const IAudioBoard& board);

    void SubscribeMusic();
    void OnStartPeril(PerilChallenge* peril);
    void OnEndPeril(PerilChallenge* peril);
    void OnCombatStart();
    void OnCombatEnd();
    // An aborted combat has to undo the same mute and fade, and it gets the closing sting too.
    void OnCombatAborted() { OnCombatEnd(); }
    // Takes no hero: whose stay it is comes from GetPalaceAudio, which looks at where the heroes
    // stand.
    void OnEnterPalace();
    void OnExitPalace(Hero* hero);

    // GameAudioCues.cpp
    void SubscribeCues();
    CardCues CuesOf(QuorvelEngine::CardType type) const;
    Vantle::Transform* PlaceOf(const Creature* creature);
    Vantle::Transform* PlaceOf(const Tile* tile);
    void PlayCardToPoint(const Card& card, Vantle::Transform* target) const;
    void PlayOwnCard(const Card& card, Vantle::Transform* target) const;

    void OnCaptureSettlement(Tile* tile, QuorvelEngine::SettlementStateData* stateData);
    void OnTerroriseSettlement(Tile* tile, QuorvelEngine::SettlementStateData*, Creature* creature);
    void OnUnterroriseSettlement(Tile* tile, Creature* creature);
    void OnPlayCardCreature(QuorvelEngine::ITurnTaker* owner, Card* card, Creature* target);
    void OnPlayCardTile(QuorvelEngine::ITurnTaker* owner, Card* card, Tile* target);
    void OnEquipCard(Player* owner, Card* card);
    void OnExploreBegin(Hero* hero);
    void OnAddCard(Player* player, Card* card, QuorvelEngine::CardDisplayState displayState);
    void OnAddPeril(Tile* tile);
    void OnSanctifiedWardsActivated(Creature* creature);
    void OnSpiritWalkerPurgeRot(Creature* creature);
    void OnSpiritWalkerBanish(Creature* creature);
    void OnDiscardMultipleCards(Player* player);
    void OnPerilResolve(PerilChallenge* perilChallenge, QuorvelEngine::PerilChallengeResult result);
    void OnQuestResolve(QuorvelEngine::Quest* quest);
    void OnChangeSpiritStones(const QuorvelEngine::CreatureStatsChange& statsChange);
    void OnChangeRot(const QuorvelEngine::CreatureStatsChange& statsChange);
    void OnChangeBody(const QuorvelEngine::CreatureStatsChange& statsChange);
    Vantle::Routine WarnOfLowHealth();
    void OnSpawnSpiritStone() { SpawnSpiritStoneAudio.PlayOneShot(); }
    void OnDeckShuffled() { DeckShuffled.PlayOneShot(); }
    void OnBountyActivated() { BountyActivatedAudio.PlayOneShot(); }
    void OnBountyCleared() { BountyClearedAudio.PlayOneShot(); }
    void OnBountyClaimed() { BountyClaimedAudio.PlayOneShot(); }

    // Holds the subscriptions of both source files and is cleared first at the teardown, so no
    // message arrives while the rest is undone.
    Common::MessageRegister _messageRegister;
    // Found on demand by Board and looked for again once it is gone; use that method rather than
    // the field.
    Vantle::WeakReference<IAudioBoard> _board;
    Source _gameMusicAudioSource;
    Source _ambienceAudioSource;  // carries the ending's music after a victory
    // Whether this or the peril's loop is playing also records that the encounter faded the music
    // out.
    Source _combatAudioSource;
    Source _perilsAudioSource;
    // Empty until a tile has been in focus, unlike the four sources above, so it is tested before
    // use.
    Source _tileAudioSource;
    // Empty while no line is ducking the mix, which is what makes repeated calls harmless.
    Source _voDuckSnapshot;
    // Kept so that the end of the match can stop the warning.
    Vantle::RoutineHandle _lowHealthWarning;
    bool _forcePalaceAudio = false;  // for good, once a hero has come before the dying King
    // Stands for the local player being in an encounter, as only those set it.
    bool _is3DAudioMuted = false;

    SAVED_RECORD(GameAudioController)
};

}  // namespace Veskaran::QuorvelVantle
