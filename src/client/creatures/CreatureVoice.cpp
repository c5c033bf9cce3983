/*
 * Plays one voice line at a time for a creature. Play stops or yields to the current line, chooses
 * a take, shows its subtitle and starts the audio. A positive _voTimeout is what marks the
 * creature as speaking; OnUpdate counts it down in case the audio never reports its end. Either
 * way the line finishes in OnVOAudioSourceEnd, which resets the state and completes the waiting
 * transaction. Meanwhile OnLateUpdate moves the mouth with the loudness.
 */
#include "client/creatures/CreatureVoice.h"

#include <algorithm>

#include "assets/views/SoundAssets.h"
#include "client/audio/FMODAudioSource.h"
#include "client/creatures/CreatureController.h"
#include "client/fx/GameplayTime.h"
#include "client/session/options/OptionsController.h"
#include "common/core/Random.h"
#include "common/text/Format.h"
#include "common/text/TextHash.h"
#include "engine/core/BaseGame.h"
#include "engine/core/SimpleTransaction.h"
#include "engine/creatures/Creature.h"
#include "localisation/StringTable.h"
#include "stage/render/models/ModelRenderer.h"
#include "stage/tween/SmoothDamp.h"
#include "vantle/scene/World.h"

namespace Veskaran::QuorvelVantle {

using namespace QuorvelEngine;

namespace {

// An event that can't say how long it is gets ten seconds.
float TimeoutOf(const FMODAudioEvent& line) {
    const float length = line.Length();
    // A length of 3 is kept, while 0.1 or 45 is not believed and becomes 10.
    return length >= 0.2f && length <= 30 ? length : 10;
}

// All players hear the same take, so that they can quote it to each other. It comes from the moment and not
// from the match's generators, since a machine may have dropped a line.
int ChanceOfMatch(const VOAsset& line, int count) {
    const BaseGame* game = BaseGame::Instance();
    if (!game) return Random::Range(0, count);
    const std::string moment = Common::Format("{0} {1} {2} {3}", game->Seed(), game->RoundIndex(),
                                              game->TurnIndex(), line.AudioEvent);
    // The unsigned cast keeps the remainder from being negative, so the result lies from 0 to
    // count - 1. The count must not be 0.
    return int(uint32_t(Common::TextHash(moment)) % uint32_t(count));
}

bool AreVoicesSilenced() { return OptionsController::Instance()->GetVolume(AudioChannel::VO) <= 0; }

}  // namespace

SAVED_MEMBERS(CreatureVoice, MouthTransformName, VOMeteringType, VOMouthAxis, VOMouthScale, VOMouthMaxOffset,
              VOMouthSmoothTime)

void CreatureVoice::ShowSubtitle(const VOAsset& line, int take, Hero* subjectHero) {
    const std::string key = line.SubtitleKey(take);
    if (!VantleCommon::StringTable::Instance()->HasText(key)) return;
    auto* view = SceneObject().Component<CreatureController>();
    CreatureController::Message::VoiceOverPlayed::Send(view, subjectHero, key);
    const std::string portrait =
        line.SubtitleSprite.empty() ? view->Creature()->PortraitSpriteName() : line.SubtitleSprite;
    // Only advisor lines get a subtitle here, and only while the voice volume is zero; the scene
    // may also have no ISubtitles.
    auto* subtitles =
        line.UsePrologueAdvisor && AreVoicesSilenced() ? Vantle::World::Find<ISubtitles>() : nullptr;
    if (subtitles) _subtitle = subtitles->ShowSubtitle(key, portrait);
}

void CreatureVoice::Play(const VOAsset* line, bool stopPrevious, Hero* subjectHero, float volume,
                         TransactionPtr onCompleteTransaction) {
    // A transaction that waited for the previous line may start another.
    while (line && stopPrevious && IsSpeaking()) {
        if (_voAudioSource) _voAudioSource->Stop();
        // Without this the loop would never end for a line whose source has vanished. If Stop has
        // already led to the end handler, the end simply runs a second time.
        if (!_voAudioSource) OnVOAudioSourceEnd();
    }
    if (!line || IsSpeaking() || !FMODAudioEvent(line->AudioEvent).IsValid()) {
        // A dropped line completes its transaction at once, so that nobody waits for it forever.
        if (onCompleteTransaction) onCompleteTransaction->AcceptAndComplete();
        return;
    }

    const int take = ChooseTake(*line);
    ShowSubtitle(*line, take, subjectHero);

    const FMODAudioEvent audio(line->AudioEvent);
    // Set before the audio starts, because the end handler ignores a creature that isn't speaking.
    _voTimeout = TimeoutOf(audio);
    _voOnCompleteTransaction.Hold(std::move(onCompleteTransaction));
    _mouthTransform = SceneObject().Component<CreatureController>()->Figure().Node(MouthTransformName);
    // The previous line's end has put the mouth back, so this is its rest position and not a
    // half-open one.
    if (_mouthTransform) _initialMouthPosition = _mouthTransform->LocalPosition();
    Message::LineStart::Send(LogTag::GameplayVisualization);
    _voAudioSource = audio.Play(Transform(), "line", float(take), volume, [this, number = ++_lineCount] {
        if (number == _lineCount && IsSpeaking()) OnVOAudioSourceEnd();
    });
    if (!_voAudioSource) return OnVOAudioSourceEnd();
    _voAudioSource->HandlersEndWith(*this);
    _voAudioSource->EnableMetering = true;
}

// No take comes again before all have come, nor twice in a row.
int CreatureVoice::ChooseTake(const VOAsset& line) {
    const int count = std::max(line.VariantCount, 1);
    std::vector<int>& said = _takesSaid[&line];
    // Once all takes are said, only the last is kept: of 3 takes said as 2, 1, 3, the 3 stays and
    // the next comes from 1 and 2. A single take is forgotten, as it has to repeat.
    if (std::ssize(said) >= count) said.erase(said.begin(), said.end() - (count > 1));
    int take = 1 + ChanceOfMatch(line, count - int(said.size()));
    std::vector<int> sorted = said;
    std::ranges::sort(sorted);
    // Turns a place among the unsaid takes into a take number, which needs the said ones in rising
    // order. With 4 takes and 1 and 3 said, place 1 becomes 2, and place 2 becomes 3 and then 4.
    for (const int earlier : sorted) take += earlier <= take;
    said.push_back(take);
    return take;
}

void CreatureVoice::OnVOAudioSourceEnd() {
    _voAudioSource = nullptr;
    _voTimeout = 0;
    if (_mouthTransform) _mouthTransform->SetLocalPosition(_initialMouthPosition);
    _subtitle.Release();
    Message::LineEnd::Send(LogTag::GameplayVisualization);
    // Completed last, when all state is reset, because the transaction may start another line at
    // once.
    _voOnCompleteTransaction.Complete();
}

void CreatureVoice::OnUpdate() {
    if (IsSpeaking() && (_voTimeout -= GameplayTime::GameplayDeltaTime()) <= 0) OnVOAudioSourceEnd();
}

float CreatureVoice::Loudness() const {
    const FMODAudioSource& source = *_voAudioSource;
    // The order has to match the values of VOMeteringType, which serves as the index. The caller
    // has checked that the source exists.
    const float levels[] = {source.TotalPeakLevel, source.AveragePeakLevel, source.TotalRMSLevel,
                            source.AverageRMSLevel};
    return levels[size_t(VOMeteringType)];
}

void CreatureVoice::OnLateUpdate() {
    if (!_voAudioSource || !_mouthTransform) return;
    if (AreVoicesSilenced()) return _mouthTransform->SetLocalPosition(_initialMouthPosition);
    _mouthOffset = Vantle::SmoothDamp(_mouthOffset, Loudness(), _mouthVelocity, VOMouthSmoothTime);
    // With the default scale of 0.1 and limit of 0.07, a smoothed loudness of 0.5 moves the mouth
    // by 0.05, and 0.9 is cut from 0.09 to 0.07.
    const float offset = std::min(_mouthOffset * VOMouthScale, VOMouthMaxOffset);
    _mouthTransform->SetLocalPosition(_initialMouthPosition + VOMouthAxis * offset);
}

}  // namespace Veskaran::QuorvelVantle
