#pragma once

#include "client/audio/FMODAudioEvent.h"
#include "stage/templates/Component.h"

namespace Veskaran::QuorvelVantle {

// The clatter of a die: on each contact, and when it comes to rest.
class DiceAudio : public Vantle::SceneBehaviour {
public:
    INNER_ENUM(DiceAudioType, int, Fall, Hit, Rest)

    void PlayAudio(DiceAudioType audioType);
    // An invalid event changes nothing.
    void SetAudio(DiceAudioType audioType, const FMODAudioEvent& audioEvent);
    // The parameter goes with every sound from then on, in place of the die's speed.
    void SetAudioParameters(std::string parameter, float parameterValue);

protected:
    void OnNotice(const Vantle::Notice& notice) override;

private:
    FMODAudioEvent& EventOf(DiceAudioType audioType);
    Vantle::Routine WaitForRest();

    FMODAudioEvent _fallAudio, _hitAudio, _restAudio;
    std::string _parameterName;
    float _parameterValue = 0;

    SAVED_RECORD(DiceAudio)
};

}  // namespace Veskaran::QuorvelVantle
