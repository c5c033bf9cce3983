#pragma once

#include "client/fx/TweenConfig.h"
#include "client/ui/UILabel.h"
#include "common/messaging/MessageRegister.h"
#include "stage/Forward.h"
#include "stage/templates/Component.h"

namespace Veskaran::QuorvelVantle {

// How an icon comes, or how it goes.
struct IconTweenConfig {
    float Delay = 0, Duration = 1;
    Vantle::EaseType EaseType = Vantle::EaseType::Linear;
    Vantle::Vector3 ToPos, ToScale{1, 1, 1};
    float ToAlpha = 1;

    Vantle::Tween Play(Vantle::SceneObject& target) const;

    SAVED_RECORD(IconTweenConfig)
};

// An icon over a creature: it shows, stays for as long as its kind wants, hides and destroys itself, all at
// the pace of the match.
class StatusItemTweenController : public Vantle::SceneBehaviour {
public:
    Vantle::WeakReference<Vantle::UISprite> IconSprite;
    Vantle::WeakReference<UILabel> Label;
    IconTweenConfig TweenShowConfig, TweenHideConfig;
    float SpeedUpMultiplier = 1.5f;

    virtual void PlayShowTweenChain();
    // Called when other icons are waiting. A number then floats off at once.
    void SpeedUp() { _spedUp = true; }
    // The strips behind the icon's words; a mere number has none.
    std::vector<Vantle::UISprite*> Strips() const;
    void Rise(float height);
    // Whether the next icon may come.
    bool ClearedActiveArea() const { return _clearedActiveArea; }
    // Whether the rules wait for the icon. Those before it then stop waiting for the rules, or neither would
    // go on.
    virtual bool HoldsTheRules() const { return false; }
    void StopWaiting() { _isWaiting = false; }
    // Ends the icon at once, and completes what it holds.
    virtual void CompleteTween();

protected:
    void OnUpdate() override;
    virtual bool ShouldStartHideTween() const { return !_isWaiting; }
    virtual void OnShowTweenComplete() { _showTweenComplete = true; }

    bool _isWaiting = false;  // for the end of what it shows
    Common::MessageRegister _messageRegister;

private:
    void StartHideTween();

    Vantle::Tween _tweenChain;
    bool _showTweenComplete = false, _spedUp = false, _clearedActiveArea = false;

    SAVED_RECORD(StatusItemTweenController)
};

// Stays until a quest is completed.
class HeroQuestingItemTweenController : public StatusItemTweenController {
protected:
    void OnWake() override;

private:
};

}  // namespace Veskaran::QuorvelVantle
