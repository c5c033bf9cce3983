#pragma once

#include <map>
#include <string>

#include "common/messaging/MessageRegister.h"
#include "stage/render/post/ColorGrade.h"
#include "stage/templates/Component.h"

namespace Vantle {
struct ChromaticaSettings;
}

namespace Veskaran::QuorvelVantle {

class TimeOfDayConfig;

// Beside the board's camera: grades its colours by the time of day, and anew when the Rot has won.
class ChromaticaController : public Vantle::SceneBehaviour {
public:
    std::map<std::string, Vantle::ColorGrade> EndGameGrades;  // by the lookup table's name in the rules
    float EndGameDuration = 5;                                // seconds of gameplay

    // As last set.
    const Vantle::TexturePtr& FromTexture() const;
    const Vantle::TexturePtr& ToTexture() const;
    float BlendAmount() const;
    void SetTextures(Vantle::TexturePtr fromTexture, Vantle::TexturePtr toTexture, float t);
    // From the grading that was last blended to. The time of day changes it no more.
    void LerpEndGameLookup(Vantle::TexturePtr newLookupTexture);
    void LerpEndGameLookup(const std::string& name);

protected:
    void OnWake() override;

private:
    Vantle::ChromaticaSettings& Settings() const;
    void OnTimeOfDayChanged(TimeOfDayConfig* fromConfig, TimeOfDayConfig* toConfig, float t);
    Vantle::Routine BlendEndGame(Vantle::TexturePtr from, Vantle::TexturePtr to);

    Common::MessageRegister _messageRegister;

    SAVED_RECORD(ChromaticaController)
};

}  // namespace Veskaran::QuorvelVantle
