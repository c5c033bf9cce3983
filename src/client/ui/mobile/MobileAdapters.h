#pragma once

#include <string>

#include "stage/templates/Component.h"

namespace Vantle {
class ParticleSystem;
}

namespace Veskaran::QuorvelVantle {

// Retunes its object once, when it wakes on a phone or tablet. Of a pair of fields, the one that ends in
// "Phone" holds on phones. What the object lacks is passed over.
class BaseMobileAdapter : public Vantle::SceneBehaviour {
public:
    bool IsPhoneOnly = false;

    bool IsAllowApplyMobileSettings() const;
    virtual void OnApplyMobileSettings() = 0;

protected:
    void OnWake() final;

    SAVED_RECORD(BaseMobileAdapter)
};

// Scales its object, and moves it or its anchor.
class MobileTransformAdapter : public BaseMobileAdapter {
public:
    bool IsApplyScale = true, IsApplyOffset = true;
    float Scale = 1, ScalePhone = 1;
    Vantle::Vector2 Offset, OffsetPhone, IPhoneXOffsetExtra;
    bool IsFlyInRoot = false;  // the menus fly the screen in to its offset

    float GetActualScale() const;
    Vantle::Vector3 GetActualOffset() const;
    bool IsAnchored() const;

    // Applying always starts from the anchor as it was authored.
    void OnApplyMobileSettings() override;
    void RestoreAnchors();
    void ApplyScale();
    void ApplyOffset();

private:
    void ApplyOffsetToAnchors(Vantle::Vector2 currentOffset);

    std::optional<Vantle::Vector2> _authoredAnchorOffset;

    SAVED_RECORD(MobileTransformAdapter)
};

class MobileLabelFontAdapter : public BaseMobileAdapter {
public:
    float FontSize = 0, FontSizePhone = 0;

    void OnApplyMobileSettings() override;

    SAVED_RECORD(MobileLabelFontAdapter)
};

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

}  // namespace Veskaran::QuorvelVantle
