#pragma once

#include "common/messaging/MessageRegister.h"
#include "stage/Forward.h"
#include "stage/templates/Component.h"

namespace Veskaran::QuorvelVantle {

// Something that fades with the creature whose model carries it.
class IIntensityController {
public:
    // From 0 to 1.
    virtual float Intensity() const = 0;
    virtual void SetIntensity(float intensity) = 0;

protected:
    ~IIntensityController() = default;
};

// Shows whether it is night, from its waking on and at each change of phase. Without a match it does nothing.
class DayNightController : public Vantle::SceneBehaviour {
protected:
    void OnWake() override;
    virtual void Show(bool isNight) = 0;

private:
    void OnNightStart() { Show(true); }
    void OnDayStart() { Show(false); }

    Common::MessageRegister _messageRegister;
};

// Shows something as strongly as its caller's intensity by night, and not at all by day.
class DayNightIntensityController : public DayNightController, public IIntensityController {
public:
    float Intensity() const override { return _intensity; }
    void SetIntensity(float intensity) override;

protected:
    void Show(bool isNight) override;
    virtual void Apply(float strength) = 0;

private:
    float _intensity = 1, _timeOfDayIntensity = 1;
};

// The light on its object.
class DayNightLightController : public DayNightIntensityController {
public:
    bool NightOnly = true;

    Vantle::Light* Light() const;

protected:
    void OnWake() override;
    void Apply(float strength) override;

private:
    std::optional<float> _initialIntensity;

    SAVED_RECORD(DayNightLightController)
};

// The opacity of a colour in the materials of its renderers.
class DayNightMaterialColorController : public DayNightIntensityController {
public:
    std::string MaterialParameter = "_MainColor";
    bool IncludeChildren = false;

protected:
    void Apply(float strength) override;

    SAVED_RECORD(DayNightMaterialColorController)
};

// Plays the first effect at or below its object only by night.
class DayNightParticleSystemController : public DayNightController {
protected:
    void Show(bool isNight) override;
};

}  // namespace Veskaran::QuorvelVantle
