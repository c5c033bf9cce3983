#pragma once

#include "client/ui/UILabel.h"
#include "client/ui/mobile/MobileAdapters.h"
#include "stage/Forward.h"

namespace Veskaran::QuorvelVantle {

// Enlarges a stat's icon, shield and number on a phone.
class StatMobileResizer : public BaseMobileAdapter {
public:
    Vantle::WeakReference<Vantle::UIWidget> Icon, Shield;
    Vantle::WeakReference<UILabel> Label;
    float ScalePhone = 1.4f, FontScalePhone = 1.4f;

    void OnApplyMobileSettings() override;

    SAVED_RECORD(StatMobileResizer)
};

// Enlarges the widget on its object on phones and tablets.
class ImageButtonMobileResizer : public BaseMobileAdapter {
public:
    float BgScale = 1.5f, BgScalePhone = 1.7f;

    void OnApplyMobileSettings() override;

    SAVED_RECORD(ImageButtonMobileResizer)
};

// Enlarges the shelf's tabs on phones and tablets, and spreads them out from one of them.
class ShelfTabsMobileResizer : public BaseMobileAdapter {
public:
    Vantle::WeakReference<Vantle::Transform> Pivot;
    std::vector<Vantle::WeakReference<Vantle::Transform>> Tabs;  // the others
    Vantle::Vector3 StartOffsetPhone{0, 60, 0}, OffsetAxis{0, 1, 0};
    float BgScale = 1.5f, BgScalePhone = 1.7f;

    void OnApplyMobileSettings() override;

    SAVED_RECORD(ShelfTabsMobileResizer)
};

// Moves the end-turn button clear of a phone's edge and enlarges it, more so under a finger.
class NextTurnButtonMobile : public BaseMobileAdapter {
public:
    float OffsetByY = 60, OnScreenOffsetByX = -50;
    float ScalePhone = 1.5f, TouchScalePhone = 1.9f;

    static bool IsPhone();
    void OnApplyMobileSettings() override;

protected:
    void OnEnable() override { OnPress(false); }
    void OnNotice(const Vantle::Notice& notice) override;

private:
    void OnPress(bool pressed);

    SAVED_RECORD(NextTurnButtonMobile)
};

}  // namespace Veskaran::QuorvelVantle
