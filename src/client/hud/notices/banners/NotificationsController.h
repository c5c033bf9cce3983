#pragma once

#include <array>
#include <deque>
#include <functional>
#include <memory>
#include <optional>
#include <vector>

#include "client/audio/FMODAudioEvent.h"
#include "client/match/ReadingTime.h"
#include "client/ui/FreePlace.h"
#include "common/core/SceneBehaviourSingleton.h"
#include "common/messaging/MessageRegister.h"
#include "data/content/Prefab.h"
#include "engine/Forward.h"
#include "engine/core/HeldTransaction.h"
#include "stage/Forward.h"
#include "stage/tween/Tween.h"

namespace Veskaran::QuorvelVantle {

class PactNews;
class PlayerNews;
class PrestigeLeaderSlot;
class UILabel;
class UIPactNotification;

// Announces what concerns one player or one deck, a banner at a time and in the order in which it happened.
// Banners wait while something else is read, and one that is covered too soon begins anew afterwards. None
// outlasts the King. PlayerNews and PactNews know what to say.
class NotificationsController : public Common::SceneBehaviourSingleton<NotificationsController> {
public:
    struct Notification {
        std::function<void()> HandleNotification;            // shows it
        float AppearanceTime;                                // the next one comes a second after it
        std::array<const void*, 3> Topic = {};               // by which it is found again
        std::function<bool()> IsStillTrue = nullptr;         // always, without it
        std::vector<QuorvelEngine::PactEffect*> Pacts = {};  // of which it tells together
        ReadingClock Reading{AppearanceTime + TurnTime};
        bool IsUrgent = false;
    };
    static constexpr float TurnTime = .3f, LeastReadingTime = 1.2f;

    NotificationsController();
    ~NotificationsController() override;

    Vantle::WeakReference<PrestigeLeaderSlot> LeaderSlot;
    Vantle::WeakReference<UIPactNotification> PactNotificationIcon;
    Vantle::WeakReference<Vantle::Transform> PactPlace;  // goes to the heroes whom the news is about
    Vantle::WeakReference<Vantle::UIWidget> PactRoom;    // and stays in here
    Vantle::WeakReference<Vantle::SceneObject> DeckShuffle;
    Vantle::WeakReference<Vantle::UISprite> DeckShuffleSprite;
    Vantle::WeakReference<UILabel> DeckShuffleLabel;
    float ReshuffleAnimPlayTime = 5, AppearanceTime = 2;
    // Beside the face of whoever could banish or kill the King: what that means, and what there is to do.
    Vantle::WeakReference<Vantle::UIWidget> Warning;
    Vantle::WeakReference<Vantle::Transform> BesideFace, BesideRibbon;  // where it hangs
    Vantle::WeakReference<UILabel> WarningLabel, AdviceLabel;
    Vantle::WeakReference<Vantle::Transform> WarningPlace;
    float WarningTime = 6;
    Vantle::Prefab OwnTurnHint;          // for each turn that the local player begins with stones enough
    Vantle::Prefab ThroneHint;           // in its place inside the palace
    bool DisappearAutomatically = true;  // without it, a new leader's banner stays until Disappear
    FMODAudioEvent ShowAudio, WarningAudio;

    // An urgent notification overtakes all that aren't.
    void QueueNotification(Notification notification, bool isUrgent = false);
    // The notification of this topic that has yet to be read; null without one.
    Notification* Find(const std::array<const void*, 3>& topic);
    bool IsShown(const Notification& notification) const { return _shown && &notification == &*_shown; }
    void Play(const Vantle::Tween& appearance) { _bannerTween = appearance; }
    void TurnIn(Vantle::SceneObject& banner);
    // The news hangs over the board from now on: at this place, or at the nearest where it covers no hero.
    void Hang(Vantle::Transform& news, Vantle::Vector2 place, const Vantle::Rect& outline);
    void Disappear(QuorvelEngine::TransactionPtr onCompleteTransaction);
    // Beside the dial; pacts are told of elsewhere.
    bool IsBannerUp() const;

protected:
    void InitSingletonInstance() override;
    void OnUpdate() override;
    void OnLateUpdate() override;

private:
    void OnBanished(QuorvelEngine::Creature* creature);
    void OnDeath(QuorvelEngine::Creature* creature);
    void OnDeckShuffled(QuorvelEngine::CardType cardType);

    void ShowNext();
    void PutBack();
    void TakeAway();
    void Clear();

    std::deque<Notification> _queue;
    std::optional<Notification> _shown;
    float _pause = 0;  // until the next one
    Vantle::WeakReference<Vantle::Transform> _hanging;
    Vantle::Vector2 _wantedPlace;
    Vantle::Rect _outline;
    FreePlace _place;
    Vantle::Tween _bannerTween;
    QuorvelEngine::HeldTransaction _disappearance;
    std::unique_ptr<PlayerNews> _playerNews;
    std::unique_ptr<PactNews> _pactNews;
    Common::MessageRegister _messageRegister;

    SAVED_RECORD(NotificationsController)
};

}  // namespace Veskaran::QuorvelVantle
