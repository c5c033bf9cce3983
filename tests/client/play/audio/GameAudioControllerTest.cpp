/*
 * Drives the GameAudioController with engine messages and direct calls on a small test match and
 * compares the names of what is sounding, grouped as music, ambience, stats and cards. Begin
 * builds match and controller together and may be called repeatedly, which lets one test compare
 * several situations. Pass moves time on, as many changes are heard only after a delay or a fade.
 */
#include "client/play/audio/GameAudioController.h"

#include "client/play/audio/IAudioBoard.h"
#include "engine/cards/CardDisplayState.h"
#include "engine/cards/CardEnums.h"
#include "engine/cards/CardType.h"
#include "engine/combat/Combat.h"
#include "engine/core/Game.h"
#include "engine/core/PrologueConfig.h"
#include "engine/core/SimpleTransaction.h"
#include "engine/core/TurnManager.h"
#include "engine/creatures/stats/CreatureStats.h"
#include "engine/creatures/stats/CreatureStatsChange.h"
#include "engine/king/King.h"
#include "stage/render/Camera.h"
#include "tests/client/audio/AudioFixture.h"
#include "tests/engine/TestMatch.h"

namespace Veskaran::QuorvelVantle {
namespace {

using namespace QuorvelEngine;

// Everything stands at its own place.
struct OnePlaceBoard : Vantle::SceneBehaviour, IAudioBoard {
    Vantle::Transform* CreaturePlace(const Creature&) const override { return &Transform(); }
    Vantle::Transform* TilePlace(Pos) const override { return &Transform(); }
    GameDatabaseAssetId MapAssetId() const override { return GameDatabaseAssetId("MapAutumn"); }
    float ZoomLevel() const override { return 0.5f; }
    std::optional<FocusTile> TileInFocus() const override { return Focus; }

    // Tests overwrite this to move the focus; the controller reads it through TileInFocus.
    FocusTile Focus{{0, 0}, {}, GameAudioTerrainType::Swamp};
};

class GameAudioControllerTest : public AudioFixture {
protected:
    // With two heroes beside the palace.
    void Begin(int kingsHealth = 9, int phaseCount = 3) {
        // On a repeated call the old controller goes first and gets time to do so while its match
        // still exists. Both steps hang on the condition, as the first call has nothing to
        // destroy.
        if (_match) Vantle::World::Destroy(_director->SceneObject()), Pass(2);
        _match.reset();
        _start.StartPhaseCount = phaseCount;
        _match = std::make_unique<TestMatch>(TestMatch::Rows{". N .", " . .", ". . ."}, &_start);
        _own = _match->AddHero(TestMatch::At(0, 0));
        _other = _match->AddHero(TestMatch::At(2, 0));
        _match->AddKing({{CreatureStatsType::Body, 9}, {CreatureStatsType::Health, kingsHealth}});
        Game::Instance()->TurnManager()->Setup();
        _director = GameAudioController::Instance();
        _director->PlayMusic(PhaseType::Day);
    }
    static OnePlaceBoard& AddBoard() {
        return Vantle::World::NewObject("Board").AddComponent<OnePlaceBoard>();
    }
    // The position is set by hand before the message goes out. A test that needs the palace empty
    // again has to move the hero back itself.
    static void EnterPalace(Creature* hero) {
        hero->SetMapPos(TestMatch::At(1, 0));
        Hero::Message::EnterPalace::Send(hero->Hero());
    }
    static TransactionPtr Unheld() { return SimpleTransaction::Create(); }
    static float Volume(std::string_view control) { return Vantle::Mixer::Current()->ControlVolume(control); }

    // The match is given a pointer to this, so it is declared first and thereby destroyed after
    // the match.
    PrologueConfig _start;
    std::unique_ptr<TestMatch> _match;
    Creature* _own = nullptr;
    Creature* _other = nullptr;
    GameAudioController* _director = nullptr;
};

// Health 7 gives the first tier, 6 and 5 the second, 4 and 3 the third, and 2 the fourth. The tier
// holds by day and by night.
TEST_F(GameAudioControllerTest, TheKingsHealthPicksTheMusicOfAPhase) {
    const std::pair<int, std::string> tiers[] = {{7, "1"}, {6, "2"}, {5, "2"}, {4, "3"}, {3, "3"}, {2, "4"}};
    for (const auto& [health, tier] : tiers) {
        Begin(health);
        EXPECT_EQ(Sounding("Music"), "Day" + tier);
        TurnManager::Message::PrepareToChangePhase::Send(PhaseType::Night, Unheld());
        EXPECT_EQ(Sounding("Music"), "Night" + tier);
        EXPECT_EQ(Sounding("Ambience"), "Board");
    }
    const auto playing = Vantle::Mixer::Current()->Instances().back();
    // Asking for the music that is already on must not restart it, so the same instance keeps
    // playing.
    _director->PlayMusic(PhaseType::Night);
    EXPECT_EQ(playing->State(), Vantle::SoundState::Playing);
    // A match in its first phase has a tune of its own, without a tier.
    Begin(9, 1);
    EXPECT_EQ(Sounding("Music"), "FirstDay");
}

// Both heroes have left or been replaced in the palace by the time night music is asked for. At 3
// health the night gets its usual tune and combat replaces that; at 2 the palace music stays
// through both.
TEST_F(GameAudioControllerTest, ThePalaceClaimsTheMusicForGoodOnlyUnderADyingKing) {
    for (const int health : {3, 2}) {
        Begin(health);
        EnterPalace(_other);
        EXPECT_EQ(Sounding("Music"), "OtherPalace");
        _other->SetMapPos(TestMatch::At(2, 0));
        EnterPalace(_own);
        EXPECT_EQ(Sounding("Music"), "OwnPalace");
        _own->SetMapPos(TestMatch::At(0, 0));
        _director->PlayMusic(PhaseType::Night);
        EXPECT_EQ(Sounding("Music"), health == 2 ? "OtherPalace" : "Night3");
        Combat::Message::Start::Send(CombatType{});
        Pass(0.6f);
        EXPECT_EQ(Sounding("Music"), health == 2 ? "OtherPalace" : "Combat");
    }
}

TEST_F(GameAudioControllerTest, TheKingAloneIsFoughtToHisOwnTune) {
    // Returns the file of the one take heard in a new fight.
    const auto tuneAgainst = [&](bool isKing) {
        Begin();
        _own->StartCombat(isKing ? Game::Instance()->King() : _other, nullptr);
        const auto takes = Vantle::Mixer::Current()->Instances().back()->HeardTakes();
        EXPECT_EQ(takes.size(), 1U);
        return takes.empty() ? "" : takes.front()->File;
    };
    // The fights take place in the order written. The two against the other hero must differ
    // although Begin replaces the controller between them.
    const std::string kings = tuneAgainst(true), first = tuneAgainst(false), second = tuneAgainst(false);
    EXPECT_EQ(tuneAgainst(true), kings);
    EXPECT_NE(first, kings);
    EXPECT_NE(second, kings);
    EXPECT_NE(first, second);
}

// Ending a combat brings back the music that is right by then: Day4 under a king with 2 health, or
// the palace's if it was entered during the fight. The muting of 3D sound is lifted as well.
TEST_F(GameAudioControllerTest, NothingOfACombatOutlastsIt) {
    Begin(2);
    Combat::Message::Start::Send(CombatType{});
    _director->Set3DAudioMuted(true);
    Pass(0.6f);
    Combat::Message::Abort::Send(Unheld());
    Pass(0.6f);
    EXPECT_EQ(Sounding("Music"), "Day4");
    EXPECT_EQ(Volume("vca:/3D"), 1);

    Combat::Message::Start::Send(CombatType{});
    EnterPalace(_own);
    Combat::Message::Abort::Send(Unheld());
    Pass(0.6f);
    EXPECT_EQ(Sounding("Music"), "OwnPalace");

    _director->Set3DAudioMuted(true);
    // The controller is destroyed while still muted, and the volume must not stay at zero for the
    // next one.
    Begin();
    EXPECT_EQ(Volume("vca:/3D"), 1);
}

// The ending sounds on top of the day's music, and the result then replaces both.
TEST_F(GameAudioControllerTest, AnEndingIsFollowedByVictoryOrDefeat) {
    for (const bool hasWon : {true, false}) {
        Begin();
        _director->PlayVictoryAudio(VictoryType::Rot);
        Pass(0.1f);
        EXPECT_EQ(Sounding("Music"), "Day1 RotEnding");
        // OnVictoryGameState takes no argument, so the winner has to be known before it is called.
        Game::Instance()->SetWinner((hasWon ? _own : _other)->Hero()->Player());
        _director->OnVictoryGameState();
        Pass(1);
        EXPECT_EQ(Sounding("Music"), hasWon ? "Victory" : "Defeat");
    }
}

// Two starts are followed by a single stop, and the music still returns to full volume. The last
// start has no effect because the voice volume is 0.
TEST_F(GameAudioControllerTest, AVoiceDucksTheMixUnlessVoicesAreSilenced) {
    Begin();
    _director->StartVODucking();
    _director->StartVODucking();
    Pass(1);
    EXPECT_LT(Volume("vca:/Music"), 0.5f);
    _director->StopVODucking();
    FMOD_StudioSystem::SetControlVolume("vca:/VO", 0);
    _director->StartVODucking();
    Pass(1);
    EXPECT_EQ(Volume("vca:/Music"), 1);
}

// The other hero's wounds stay silent. For the own hero a beat is over after 4 seconds and the
// next is heard by 5.1, so the loop sees it repeat.
TEST_F(GameAudioControllerTest, AHeartBeatsWhileTheOwnHeroIsOneWoundFromDeath) {
    Begin();
    _other->CreatureStats()->SetStat(CreatureStatsType::Health, 1);
    EXPECT_EQ(Sounding("Stats"), "");
    _own->CreatureStats()->SetStat(CreatureStatsType::Health, 1);
    for (int beat = 0; beat < 2; ++beat) {
        EXPECT_EQ(Sounding("Stats"), "Heartbeat");
        Pass(4);
        EXPECT_EQ(Sounding("Stats"), "");
        Pass(1.1f);
    }
    _own->CreatureStats()->SetStat(CreatureStatsType::Health, 2);
    // Long enough for the beat already begun to end, and for another to be heard if the heart were
    // still beating.
    Pass(5);
    EXPECT_EQ(Sounding("Stats"), "");
}

// Checked just before and just after the 2 seconds, at 1.9 and 2.1. The intro joins the day's
// music and does not replace it.
TEST_F(GameAudioControllerTest, TheIntroWaitsForItsDelay) {
    Begin();
    _director->PlayIntroAudio(2);
    Pass(1.9f);
    EXPECT_EQ(Sounding("Music"), "Day1");
    Pass(0.2f);
    EXPECT_EQ(Sounding("Music"), "Day1 Intro");
}

// A focus without terrain keeps the last value, here 3, except on the king's tile, which gives 7.
TEST_F(GameAudioControllerTest, TheParametersFollowTheBoard) {
    Begin();
    OnePlaceBoard& board = AddBoard();
    const auto terrainAt = [&](Pos pos, GameAudioTerrainType terrain) {
        board.Focus = {pos, {}, terrain};
        _director->UpdateGlobalParameters();
        return FMODAudioSource::GetGlobalParameter("Terrain");
    };
    EXPECT_EQ(terrainAt({0, 0}, GameAudioTerrainType::Swamp), 3);
    EXPECT_EQ(terrainAt({0, 0}, GameAudioTerrainType::None), 3);
    EXPECT_EQ(terrainAt(Pos::KingPos, GameAudioTerrainType::None), 7);
    EXPECT_EQ(FMODAudioSource::GetGlobalParameter("Autumn"), 1);
    EXPECT_EQ(FMODAudioSource::GetGlobalParameter("Zoom"), 0.25f);
    EXPECT_EQ(Sounding("Ambience"), "Board Tile");
}

TEST_F(GameAudioControllerTest, CardsSoundOnlyWhereTheLocalPlayerHasAPart) {
    Begin();
    CardDefinition spell;
    spell.Type = CardType::Spell;
    Card* card = _match->AddCard(spell);
    // Waits first, so that the sound of the previous card has ended and cannot be taken for the
    // new one.
    const auto heard = [&](Creature* owner, Creature* target) {
        Pass(4);
        Player::Message::PlayCardOnCreature::Send(owner->TurnTaker(), card, target, Unheld());
        return Sounding("Cards");
    };
    EXPECT_EQ(heard(_own, _other), "");  // there is no view yet
    // Cards are silent until there is a main camera. After that it is enough for the local
    // player's hero to be either the owner or the target.
    AddBoard().SceneObject().AddComponent<Vantle::Camera>().IsMain = true;
    EXPECT_EQ(heard(_own, _other), "PlaySpell");
    EXPECT_EQ(heard(_other, _own), "PlaySpell");
    EXPECT_EQ(heard(_other, _other), "");

    // Of the four messages, two for each hero, a single DrawSpell is expected. The other hero
    // comes first, so a sound for him would not go unnoticed behind the own one.
    for (Creature* hero : {_other, _own})
        for (const CardDisplayState state : {CardDisplayState::Idle, CardDisplayState::CardDrawFocused})
            Player::Message::AddCardToHand::Send(hero->Hero()->Player(), card, state, CardSource::Draw);
    EXPECT_EQ(Sounding("Cards"), "DrawSpell");
}

}  // namespace
}  // namespace Veskaran::QuorvelVantle
