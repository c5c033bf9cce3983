#pragma once

#include <optional>

#include "stage/templates/Component.h"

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

// Enlarges the question box. What lies on its page grows with it.
class PromptPanelMobileResizer : public MobileTransformAdapter {
public:
    PromptPanelMobileResizer() {
        Scale = 1.2f;
        ScalePhone = 1.4f;
    }
};

// Enlarges the message box, on phones only.
class MessageBoxPhoneResizer : public MobileTransformAdapter {
public:
    MessageBoxPhoneResizer() {
        IsPhoneOnly = true;
        ScalePhone = 1.4f;
    }
};

class MobileLabelFontAdapter : public BaseMobileAdapter {
public:
    float FontSize = 0, FontSizePhone = 0;

    void OnApplyMobileSettings() override;

    SAVED_RECORD(MobileLabelFontAdapter)
};

}  // namespace Veskaran::QuorvelVantle
