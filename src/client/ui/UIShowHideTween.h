#pragma once

#include <functional>
#include <vector>

#include "stage/Forward.h"
#include "stage/templates/Component.h"

namespace Veskaran::QuorvelVantle {

// Shows and hides its object by two groups of the tweeners on it; also on the notices "OnShow" and "OnHide".
class UIShowHideTween : public Vantle::SceneBehaviour {
public:
    bool IsVisible = false;  // also while it is being shown

    void Show(bool instant = false) { Change(true, instant); }
    void Hide(bool instant = false) { Change(false, instant); }
    std::vector<Vantle::UITweener*> GetShowTweens() const { return TweensOf(_showTweenGroup); }
    std::vector<Vantle::UITweener*> GetHideTweens() const { return TweensOf(_hideTweenGroup); }

    void DisableTween(int tweenGroup);
    // The action runs when the longest of them has finished.
    void StartTween(int tweenGroup, std::function<void()> onCompleteAction = nullptr);
    void SetToTweenEnd(int tweenGroup);

protected:
    void OnWake() override;
    void OnNotice(const Vantle::Notice& notice) override;

private:
    void Change(bool visible, bool instant);
    bool CheckAwake(std::string_view step) const;
    std::vector<Vantle::UITweener*> TweensOf(int tweenGroup) const;

    int _showTweenGroup = 0, _hideTweenGroup = 1;
    bool _startVisible = false;
    std::vector<Vantle::WeakReference<Vantle::UITweener>> _tweens;
    bool _hasGathered = false;

    SAVED_RECORD(UIShowHideTween)
};

}  // namespace Veskaran::QuorvelVantle
