#include "client/fx/ChromaticaController.h"

#include "client/fx/GameplayTime.h"
#include "client/fx/TimeOfDay.h"
#include "stage/render/post/PostProcessing.h"

namespace Veskaran::QuorvelVantle {

using Vantle::TexturePtr;

SAVED_MEMBERS(ChromaticaController, EndGameGrades, EndGameDuration)

void ChromaticaController::OnWake() {
    _messageRegister.Add<TimeOfDay::Message::OnTimeOfDayChanged>(this,
                                                                 &ChromaticaController::OnTimeOfDayChanged);
}

Vantle::ChromaticaSettings& ChromaticaController::Settings() const {
    return SceneObject().Component<Vantle::PostProcessing>()->Profile.Chromatica.Settings;
}

const TexturePtr& ChromaticaController::FromTexture() const { return Settings().LutTextureFrom; }

const TexturePtr& ChromaticaController::ToTexture() const { return Settings().LutTextureTo; }

float ChromaticaController::BlendAmount() const { return Settings().BlendAmount; }

void ChromaticaController::OnTimeOfDayChanged(TimeOfDayConfig* fromConfig, TimeOfDayConfig* toConfig,
                                              float t) {
    SetTextures(fromConfig->ChromaticaLookupTexture(), toConfig->ChromaticaLookupTexture(), t);
}

void ChromaticaController::SetTextures(TexturePtr fromTexture, TexturePtr toTexture, float t) {
    Settings() = {std::move(fromTexture), std::move(toTexture), t};
}

void ChromaticaController::LerpEndGameLookup(const std::string& name) {
    LerpEndGameLookup(EndGameGrades.at(name).MakeLookupTexture());
}

void ChromaticaController::LerpEndGameLookup(TexturePtr newLookupTexture) {
    _messageRegister.Clear();
    StopAllRoutines();
    const TexturePtr& shown = ToTexture();
    StartRoutine(
        BlendEndGame(shown ? shown : Vantle::ColorGrade().MakeLookupTexture(), std::move(newLookupTexture)));
}

Vantle::Routine ChromaticaController::BlendEndGame(TexturePtr from, TexturePtr to) {
    for (float elapsed = 0; elapsed < EndGameDuration; elapsed += GameplayTime::GameplayDeltaTime()) {
        SetTextures(from, to, elapsed / EndGameDuration);
        co_await Vantle::NextFrame();
    }
    SetTextures(from, to, 1);
}

}  // namespace Veskaran::QuorvelVantle
