/*
 * Chooses and mixes the sound of a match from what the rules announce and what the camera looks
 * at. Startup subscribes, creates the sources and catches up with the current phase; then messages
 * drive the music, while a call per frame feeds FMOD's global parameters and moves the tile sound.
 * Phase, King's health and palace pick one event for a single music source. Combat and peril loops
 * have their own sources and fade that music out and back, unless the dying King's palace has
 * claimed it. The ending plays on the ambience source, the result on the music source.
 */
#include "client/play/audio/GameAudioController.h"

#include "client/audio/FMOD_StudioSystem.h"
#include "client/hud/victory/VictoryGameState.h"
#include "client/play/audio/IAudioBoard.h"
#include "engine/board/Tile.h"
#include "engine/combat/Combat.h"
#include "engine/combat/PerilChallenge.h"
#include "engine/core/BaseGame.h"
#include "engine/core/TurnManager.h"
#include "engine/core/players/Player.h"
#include "engine/creatures/Hero.h"
#include "engine/creatures/stats/CreatureStats.h"
#include "engine/king/King.h"
#include "stage/tween/Tween.h"

namespace Veskaran::QuorvelVantle {

using namespace QuorvelEngine;

namespace {

constexpr std::pair<std::string_view, std::string_view> SeasonMaps[] = {
    {"Winter", "MapWinter"}, {"Autumn", "MapAutumn"}, {"Spring", "MapSpring"}};

// From the start and at full volume, whatever fade was under way.
void Restart(FMODAudioSource& source, const FMODAudioEvent& audio) {
    // A fade still running would go on changing the volume of the new sound.
    Vantle::Tween::StopAll(&source);
    source.SetAudio(audio);
    source.Play();
}

}  // namespace

SAVED_MEMBERS(GameAudioController, MusicMuteDuration, KingsBodyThreshold1, KingsBodyThreshold2,
              KingsBodyThreshold3, LowHealthRepeatTime)

void GameAudioController::InitSingletonInstance() {
    // Comes first, so that the sources start with parameters that already fit the match.
    UpdateGlobalParameters();
    SubscribeMusic();
    SubscribeCues();
    _ambienceAudioSource = AddSource(AmbienceAudio);
    _ambienceAudioSource->Play();
    // Starts with an empty event; PlayMusic fills it in, here or at the next change of phase.
    _gameMusicAudioSource = AddSource({});
    _combatAudioSource = AddSource(CombatAudio);
    _perilsAudioSource = AddSource(PerilsAudio);
    // The phase may have begun before this object existed, and its message won't come again. Has
    // to follow the creation of the music source, which PlayMusic uses.
    if (const BaseGame* game = BaseGame::Instance(); game && game->TurnManager())
        PlayMusic(game->TurnManager()->CurrentPhase());
}

void GameAudioController::DestroySingletonInstance() {
    _messageRegister.Clear();
    // The ducking snapshot and the 3D mute act on the mixer rather than on this object, so they
    // are undone here or they would outlast the match.
    StopVODucking();
    if (_is3DAudioMuted) Set3DAudioMuted(false);
}

void GameAudioController::SubscribeMusic() {
    using Self = GameAudioController;
    // Sent before the phase changes, so PlayMusic gets the coming phase as its argument, while the
    // Night parameter still reads the current one.
    _messageRegister.Add<TurnManager::Message::PrepareToChangePhase>(this, &Self::PlayMusic);
    _messageRegister.Add<PerilChallenge::Message::Start>(this, &Self::OnStartPeril);
    _messageRegister.Add<PerilChallenge::Message::End>(this, &Self::OnEndPeril);
    _messageRegister.Add<PerilChallenge::Message::Abort>(this, &Self::OnEndPeril);
    _messageRegister.Add<Combat::Message::Start>(this, &Self::OnCombatStart);
    _messageRegister.Add<Combat::Message::End>(this, &Self::OnCombatEnd);
    _messageRegister.Add<Combat::Message::Abort>(this, &Self::OnCombatAborted);
    _messageRegister.Add<VictoryGameState::Message::Focus>(this, &Self::OnVictoryGameState);
    _messageRegister.Add<Hero::Message::EnterPalace>(this, &Self::OnEnterPalace);
    _messageRegister.Add<Hero::Message::ExitPalace>(this, &Self::OnExitPalace);
}

const IAudioBoard* GameAudioController::Board() {
    // Searches the scene only while the reference is empty, so a board that appears late or is
    // replaced is found on a later call.
    if (!_board) {
        IAudioBoard* board = Vantle::World::Find<IAudioBoard>();
        // The cast supplies the scene object behind the interface, for the weak reference to
        // follow. A failed search gives null for both.
        _board = {board, dynamic_cast<const SceneBehaviour*>(board)};
    }
    return _board;
}

GameAudioController::Source GameAudioController::AddSource(const FMODAudioEvent& audio) {
    auto& source = SceneObject().AddComponent<FMODAudioSource>();
    source.SetAudio(audio);
    return &source;
}

// Parameters.

void GameAudioController::UpdateGlobalParameters() {
    const BaseGame* game = BaseGame::Instance();
    if (!game || !game->TurnManager()) return;
    const IAudioBoard* board = Board();
    // Sets one season to 1 and the others to 0: on MapAutumn, Autumn is 1 while Winter and Spring
    // are 0. Without a board, or on another map, all three are 0.
    for (const auto& [season, map] : SeasonMaps)
        FMODAudioSource::SetGlobalParameter(season, board && board->MapAssetId() == GameDatabaseAssetId(map));
    // The index counts from 0, so the first turn is sent as 1.
    FMODAudioSource::SetGlobalParameter("Turn", float(game->TurnManager()->TurnIndex() + 1));
    FMODAudioSource::SetGlobalParameter("Night", game->TurnManager()->CurrentPhase() == PhaseType::Night);
    if (!board) return;
    // Turns the zoom round and maps -1 to 1 onto 1 to 0: a level of -1 gives 1, 0 gives 0.5 and 1
    // gives 0.
    FMODAudioSource::SetGlobalParameter("Zoom", 1 - (board->ZoomLevel() * 0.5f + 0.5f));
    FollowFocusTile(*board);
}

void GameAudioController::FollowFocusTile(const IAudioBoard& board) {
    const auto focus = board.TileInFocus();
    if (!focus) return;
    // A tile without a terrain sound leaves the parameter at its last value, except the King's
    // tile, which counts as Palace.
    if (focus->Terrain != GameAudioTerrainType::None)
        FMODAudioSource::SetGlobalParameter("Terrain", float(focus->Terrain));
    else if (focus->MapPos == Pos::KingPos)
        FMODAudioSource::SetGlobalParameter("Terrain", float(GameAudioTerrainType::Palace));

    // PlayVictoryAudio stops the tile sound; returning here keeps it from being created or moved
    // once the match has ended.
    if (BaseGame::Instance()->State() == QuorvelEngine::GameState::End) return;
    // Made when a tile is first in focus, as an object of its own, because it has to move over the
    // board while this one stays put.
    if (!_tileAudioSource) {
        _tileAudioSource = &Vantle::World::NewObject("Tile 3D Audio Source").AddComponent<FMODAudioSource>();
        Restart(*_tileAudioSource, TileAudio);
    }
    _tileAudioSource->Transform().SetPosition(focus->Position);
}

// The music of phases and of the palace.

void GameAudioController::PlayMusic(PhaseType phase) {
    const BaseGame* game = BaseGame::Instance();
    // Once the King is dead, a change of phase no longer touches the music.
    if (!game || !game->King() || game->King()->Creature()->CreatureStats()->IsDead()) return;
    if (phase != PhaseType::Day)
        SwitchMusic(&GetDayToNightAudio());
    else
        SwitchMusic(game->TurnManager()->PhaseCount() < 2 ? &Day1Audio : &GetNightToDayAudio());
}

const FMODAudioEvent& GameAudioController::GetNightToDayAudio() const {
    const FMODAudioEvent* palace = GetPalaceAudio();
    const std::array tiers{&NightToDay1Audio, &NightToDay2Audio, &NightToDay3Audio, &NightToDay4Audio};
    // Tiers run from 1 to 4 and the array from 0 to 3, hence the minus one.
    return palace ? *palace : *tiers[KingsTier() - 1];
}

const FMODAudioEvent& GameAudioController::GetDayToNightAudio() const {
    const FMODAudioEvent* palace = GetPalaceAudio();
    const std::array tiers{&DayToNight1Audio, &DayToNight2Audio, &DayToNight3Audio, &DayToNight4Audio};
    return palace ? *palace : *tiers[KingsTier() - 1];
}

size_t GameAudioController::KingsTier() const {
    const King* king = BaseGame::HasInstance() ? BaseGame::Instance()->King() : nullptr;
    if (!king) return 1;
    const int health = king->Creature()->CreatureStats()->Health();
    // Tested from the lowest threshold up, since a low health also passes the higher ones. With
    // the defaults 6, 4 and 2, a health of 7 is tier 1, 5 is tier 2, 3 is tier 3 and 2 is tier 4.
    if (health <= KingsBodyThreshold3) return 4;
    if (health <= KingsBodyThreshold2) return 3;
    return health <= KingsBodyThreshold1 ? 2 : 1;
}

const FMODAudioEvent* GameAudioController::GetPalaceAudio() const {
    const BaseGame* game = BaseGame::Instance();
    if (!game) return nullptr;
    const Creature* own = game->LocalPlayer() ? game->LocalPlayer()->Creature() : nullptr;
    // The local player's own stay goes before that of others and before the lasting claim.
    if (own && own->StandsInPalace()) return &LocalPlayerPalaceAudio;
    // The lasting claim gives this music even when the palace is empty.
    if (_forcePalaceAudio || std::ranges::any_of(game->Heroes(), &Creature::StandsInPalace, &Hero::Creature))
        return &OtherPlayerPalaceAudio;
    return nullptr;
}

void GameAudioController::SwitchMusic(const FMODAudioEvent* music) {
    const FMODAudioEvent wanted = music ? *music : FMODAudioEvent();
    // Music that is already on is left alone, so asking for the same event twice doesn't start it
    // over.
    if (_gameMusicAudioSource->Audio() != wanted) Restart(*_gameMusicAudioSource, wanted);
}

void GameAudioController::OnEnterPalace() {
    // Only ever switched on: a later entry at a higher health doesn't take the claim back.
    _forcePalaceAudio |= KingsTier() == 4;
    SwitchMusic(GetPalaceAudio());
}

void GameAudioController::OnExitPalace(Hero* hero) {
    const Player* player = BaseGame::Instance()->LocalPlayer();
    // Under the lasting claim, a local player who leaves goes from the own palace music to that of
    // others. Without it nothing changes here, and the next change of phase picks the music.
    if (_forcePalaceAudio && player && hero == player->Hero()) SwitchMusic(GetPalaceAudio());
}

// Combat and peril.

void GameAudioController::StartEncounter(FMODAudioSource* loop, bool isOwn, bool isWithKing) {
    if (isOwn) Set3DAudioMuted(true);
    // The palace music is neither faded nor overlaid, so the loop stays silent. EndEncounter tells
    // this case by the loop not playing.
    if (_forcePalaceAudio) return;
    SetAudioSourceMuted(_gameMusicAudioSource, true, MusicMuteDuration);
    loop->Play(1, "King", isWithKing);
}

void GameAudioController::EndEncounter(FMODAudioSource* loop, bool isOwn) {
    if (isOwn) Set3DAudioMuted(false);
    // The palace may have claimed the music since the loop began.
    if (!_forcePalaceAudio || loop->IsPlaying())
        SetAudioSourceMuted(_gameMusicAudioSource, false, MusicMuteDuration);
    // Has to follow the test above, which asks whether the loop is still playing.
    loop->Stop();
}

void GameAudioController::OnStartPeril(PerilChallenge* peril) {
    if (peril->LocalPlayerInPeril()) StartEncounter(_perilsAudioSource, true);
}

void GameAudioController::OnEndPeril(PerilChallenge* peril) {
    // A player who is replaced during the peril is no local one by its end.
    if (peril->LocalPlayerInPeril() || (peril->Player() && peril->Player()->IsLocalNetworkPlayer()))
        EndEncounter(_perilsAudioSource, true);
}

void GameAudioController::OnCombatStart() {
    CombatStartAudio.PlayOneShot();
    const Combat& combat = *BaseGame::Instance()->Combat();
    StartEncounter(_combatAudioSource, combat.LocalPlayerInCombat(), combat.KingInCombat());
}

void GameAudioController::OnCombatEnd() {
    CombatEndAudio.PlayOneShot();
    // The mute set at the start serves as the memory of whether the local player took part, so the
    // combat needn't be asked again.
    EndEncounter(_combatAudioSource, _is3DAudioMuted);
}

// The end of the match.

void GameAudioController::PlayVictoryAudio(VictoryType victoryType) {
    StopRoutine(_lowHealthWarning);
    if (_tileAudioSource) _tileAudioSource->Stop();
    SetAudioSourceMuted(_gameMusicAudioSource, true, MusicMuteDuration);
    FMODAudioSource& source = *_ambienceAudioSource;
    switch (victoryType) {
        case VictoryType::DefeatKing: return Restart(source, CombatEndingMusic);
        case VictoryType::BanishKing: return Restart(source, SpiritEndingMusic);
        case VictoryType::Prestige: return Restart(source, PrestigeEndingMusic);
        case VictoryType::Rot: return Restart(source, RotEndingMusic);
        // An unlisted kind of victory starts the ambience over with whatever event it already has.
        default: return Restart(source, source.Audio());
    }
}

void GameAudioController::OnVictoryGameState() {
    const BaseGame* game = BaseGame::Instance();
    // Without a winner it counts as a defeat. The first test is needed because a missing winner
    // and a missing local player would otherwise compare equal.
    const bool hasWon = game && game->Winner() && game->Winner() == game->LocalPlayer();
    SetAudioSourceMuted(_ambienceAudioSource, true, MusicMuteDuration);
    // Also stops the fade that PlayVictoryAudio began on this source, so the result is heard.
    Restart(*_gameMusicAudioSource, hasWon ? VictoryAudio : DefeatAudio);
}

void GameAudioController::PlayIntroAudio(float playDelay) {
    if (playDelay > 0)
        StartRoutine(PlayAfterDelay(IntroAudio, playDelay));
    else
        IntroAudio.PlayOneShot();
}

Vantle::Routine GameAudioController::PlayAfterDelay(FMODAudioEvent delayedAudioEvent, float delay) {
    co_await Vantle::Seconds(delay);
    delayedAudioEvent.PlayOneShot();
}

void GameAudioController::OnNotice(const Vantle::Notice& notice) {
    const float* delay = notice.Argument<float>();
    // A notice without a number plays the intro at once.
    if (notice == "PlayIntroAudio") PlayIntroAudio(delay ? *delay : 0);
}

// Volumes.

void GameAudioController::SetAudioSourceMuted(FMODAudioSource* audioSource, bool muted, float duration) {
    if (!audioSource) return;
    // Two fades on one source would pull its volume both ways. The new one starts at the present
    // volume, so a fade cut off at 0.4 goes on from 0.4 without a jump.
    Vantle::Tween::StopAll(audioSource);
    Vantle::Tween::To(audioSource, duration)
        .Value(audioSource->Volume(), muted ? 0.0f : 1.0f,
               [audioSource](float volume) { audioSource->SetVolume(volume); })
        .Unscaled();
}

void GameAudioController::Set3DAudioMuted(bool muted) {
    _is3DAudioMuted = muted;
    FMOD_StudioSystem::SetControlVolume("vca:/3D", muted ? 0 : 1);
}

void GameAudioController::StartVODucking() {
    const Vantle::Mixer* mixer = Vantle::Mixer::Current();
    // A snapshot that is already held isn't started twice, and with the voices turned down to zero
    // there is nothing to duck for.
    if (!_voDuckSnapshot && mixer && mixer->ControlVolume("vca:/VO") > 0)
        _voDuckSnapshot = VODuckSnapshot.Play();
}

void GameAudioController::StopVODucking() {
    if (FMODAudioSource* snapshot = std::exchange(_voDuckSnapshot, nullptr)) snapshot->Stop();
}

}  // namespace Veskaran::QuorvelVantle
