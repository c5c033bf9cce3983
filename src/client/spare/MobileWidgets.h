#pragma once

#include <string>
#include <vector>

#include "client/ui/mobile/MobileAdapters.h"
#include "stage/Forward.h"

namespace Vantle {
class TweenScale;
}

namespace Veskaran::QuorvelVantle {

class MobileTextureAdapter : public BaseMobileAdapter {
public:
    std::string Phone;  // a picture

    void OnApplyMobileSettings() override;

    SAVED_RECORD(MobileTextureAdapter)
};

class MobileButtonSpriteAdapter : public BaseMobileAdapter {
public:
    std::string Main, Normal, Hover, Pressed, Disabled;
    float NewWidth = 0, NewHeight = 0;  // 0 for no change

    void OnApplyMobileSettings() override;

    SAVED_RECORD(MobileButtonSpriteAdapter)
};

// For a panel that clips softly.
class MobilePanelClipAdapter : public BaseMobileAdapter {
public:
    Vantle::Vector2 Offset, Center, Size, OffsetPhone, CenterPhone, SizePhone;

    void OnApplyMobileSettings() override;

    SAVED_RECORD(MobilePanelClipAdapter)
};

class MobileParticleSystemAdapter : public BaseMobileAdapter {
public:
    bool IsApplyScale = true, IsApplyOffset = true;
    float Scale = 1, ScalePhone = 1;
    Vantle::Vector2 Offset, OffsetPhone;

    void OnApplyMobileSettings() override;
    void ScaleParticle(Vantle::ParticleSystem& particles) const;

    SAVED_RECORD(MobileParticleSystemAdapter)
};

// Scales particles and their boxes as a transform adapter scales its object.
class MobileParticleSystemScaleAdapter : public BaseMobileAdapter {
public:
    Vantle::WeakReference<MobileTransformAdapter> TransformAdapter;  // without one, that on this object

    void OnApplyMobileSettings() override;
    void ScaleParticle(Vantle::ParticleSystem& particles) const;

    SAVED_RECORD(MobileParticleSystemScaleAdapter)
};

// Gives its label another text, such as "Tap" for "Click".
class LabelMobileAdapter : public BaseMobileAdapter {
public:
    std::string TextToReplace;

    void OnApplyMobileSettings() override;

    SAVED_RECORD(LabelMobileAdapter)
};

// Gives a scale tweener other values on a phone.
class TweenScaleMobileAdapter : public BaseMobileAdapter {
public:
    void OnApplyMobileSettings() override;

private:
    Vantle::WeakReference<Vantle::TweenScale> _tween;
    Vantle::Vector3 _from = Vantle::Vector3::One, _fromPhone = Vantle::Vector3::One;
    Vantle::Vector3 _to = Vantle::Vector3::One, _toPhone = Vantle::Vector3::One;

    SAVED_RECORD(TweenScaleMobileAdapter)
};

// Switches its object off on mobile platforms, or on all others.
class MobileDisableObject : public Vantle::SceneBehaviour {
protected:
    void OnWake() override;

private:
    bool _disableIsNotMobile = false;

    SAVED_RECORD(MobileDisableObject)
};

class UIMobileHider : public MobileDisableObject {};

// Scales the letters of some labels as the transform adapter on its object scales that.
class MobileFontSizeAdapter : public Vantle::SceneBehaviour {
protected:
    void OnWake() override;

private:
    std::vector<Vantle::WeakReference<Vantle::UIText>> _labels;

    SAVED_RECORD(MobileFontSizeAdapter)
};

// Makes a button large enough for a finger. Its collider follows its face.
class ButtonMobileResizer : public Vantle::SceneBehaviour {
protected:
    void OnWake() override;

private:
    Vantle::Vector2 Enlarged(Vantle::Vector2 size, float scale) const;

    float _bgScale = 1.2f, _fontScale = 1.2f, _bgScalePhone = 1.7f, _fontScalePhone = 1.3f;
    bool _scaleWidth = false;

    SAVED_RECORD(ButtonMobileResizer)
};

// On every platform: widens a widget that was made for a screen of 4 to 3.
class UIMatchScreenWidth : public Vantle::SceneBehaviour {
protected:
    void OnWake() override;
};

}  // namespace Veskaran::QuorvelVantle
