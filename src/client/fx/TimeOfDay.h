#pragma once

#include <vector>

#include "common/core/SceneBehaviourSingleton.h"
#include "common/messaging/Message.h"
#include "common/messaging/MessageRegister.h"
#include "engine/core/CoreEnums.h"
#include "stage/Forward.h"
#include "stage/render/post/ColorGrade.h"
#include "stage/templates/Component.h"

namespace Vantle {
struct GlobalFogModel;
}

namespace Veskaran::QuorvelVantle {

// The numbers are those of GlobalFogSettings.
struct TimeOfDayFogConfig {
    float StartDistance = 200;
    float Density = 1;
    float HeightScale = 100;
    float Height = 0;
    Vantle::Color Color{.5f, .5f, .5f, 1};

    SAVED_RECORD(TimeOfDayFogConfig)
};

// The look of one period of the day. The light beside it is only read, as a key frame.
class TimeOfDayConfig : public Vantle::SceneBehaviour {
public:
    Vantle::Color AmbientColor = Vantle::Color::White;
    Vantle::ColorGrade Grade;
    TimeOfDayFogConfig Fog;
    Vantle::WeakReference<Vantle::Light> DirectionalLight;

    const Vantle::TexturePtr& ChromaticaLookupTexture();

private:
    Vantle::TexturePtr _lookup;

    SAVED_RECORD(TimeOfDayConfig)
};

// Owns the board's sun, and blends it, the sky and the fog from each period of the day to the next.
class TimeOfDay : public Common::SceneBehaviourSingleton<TimeOfDay> {
public:
    struct Message {
        // In each frame of a blend, and once for the look with which the board starts.
        struct OnTimeOfDayChanged : Common::IMessage<OnTimeOfDayChanged, void(TimeOfDayConfig* from,
                                                                              TimeOfDayConfig* to, float t)> {
        };
    };

    std::vector<Vantle::WeakReference<TimeOfDayConfig>>
        TimeOfDayConfigs;  // one for each period, in their order
    float LerpTime = 2;

    Vantle::Light* DirectionalLight() const;
    TimeOfDayConfig* CurrentTimeOfDayConfig() const { return ConfigOf(_period); }
    float CurrentLerpTime() const { return _currentLerpTime; }

    // A blend under way ends first, so that the light never jumps.
    void OnCircadianPeriodChanged(QuorvelEngine::CircadianPeriod circadianPeriod);

    static void LerpTimeOfDay(Vantle::Light& light, TimeOfDayConfig& from, TimeOfDayConfig& to, float t);
    static void LerpLight(Vantle::Light& light, const Vantle::Light& from, const Vantle::Light& to, float t);
    static void LerpFog(Vantle::GlobalFogModel& fog, const TimeOfDayFogConfig& from,
                        const TimeOfDayFogConfig& to, float t);

    void CheckFields(Vantle::FieldCheck& check) const;

protected:
    void InitSingletonInstance() override;
    void OnStart() override;

private:
    // Null where the template lacks it.
    TimeOfDayConfig* ConfigOf(QuorvelEngine::CircadianPeriod period) const;
    void Show(QuorvelEngine::CircadianPeriod to, float t);
    Vantle::Routine Blend();

    Vantle::WeakReference<Vantle::Light> _directionalLight;
    QuorvelEngine::CircadianPeriod _period{}, _wantedPeriod{};
    float _currentLerpTime = 0;
    bool _isBlending = false;
    Common::MessageRegister _messageRegister;

    SAVED_RECORD(TimeOfDay)
};

}  // namespace Veskaran::QuorvelVantle
