#pragma once

#include <deque>
#include <functional>
#include <optional>
#include <set>
#include <string>
#include <vector>

#include "client/hud/notices/prestige/PrestigeLeaderSlot.h"
#include "common/core/SceneBehaviourSingleton.h"
#include "common/messaging/MessageRegister.h"
#include "engine/core/HeldTransaction.h"
#include "engine/creatures/CreatureEnums.h"
#include "net/NetworkErrorCode.h"

namespace Veskaran::QuorvelEngine {
enum class CardType : int;
class Corrupted;
class Creature;
class PactEffect;
class SpiritWalker;
}

namespace Veskaran::QuorvelVantle {

class UIPactNotification;

// Announces what concerns one player or one deck, a banner at a time and in the order in which it happened,
// but a rival in the palace first. They wait while a page or a fight covers the board, and one that is
// covered too soon begins anew afterwards. None outlasts the King.
class NotificationsController : public Common::SceneBehaviourSingleton<NotificationsController> {
public:
    using PactEvent = void (UIPactNotification::*)(QuorvelEngine::Hero*, QuorvelEngine::Hero*,
                                                   QuorvelEngine::PactEffect*);

    struct Notification {
        std::function<void()> HandleNotification;
        float AppearanceTime;  // the next one comes a second after it
        PactEvent Event = nullptr;
        std::vector<QuorvelEngine::PactEffect*> Pacts = {};  // of which it tells together
        const QuorvelEngine::Player* Subject = nullptr;
        PrestigeLeaderSlot::BannerMessageType Message = PrestigeLeaderSlot::BannerMessageType::None;
        float SeenTime = 0;  // before it was covered, all told
    };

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
    // The first one is taken where it covers neither the player's quest nor whoever plays or is warned of, or
    // at least not his own hero.
    std::vector<Vantle::WeakReference<Vantle::Transform>> WarningPlaces;
    float WarningTime = 6;
    Vantle::Prefab OwnTurnHint;          // for each turn that the local player begins with stones enough
    Vantle::Prefab ThroneHint;           // in its place inside the palace
    bool DisappearAutomatically = true;  // without it, a new leader's banner stays until Disappear
    FMODAudioEvent ShowAudio, WarningAudio;

    void QueueNotification(Notification notification) {
        _notificationsQueue.push_back(std::move(notification));
    }
    void Disappear(QuorvelEngine::TransactionPtr onCompleteTransaction);
    // Beside the dial; pacts are told of elsewhere.
    bool IsBannerUp() const;

protected:
    void InitSingletonInstance() override;
    void OnUpdate() override;
    void OnLateUpdate() override;

private:
    using BannerMessageType = PrestigeLeaderSlot::BannerMessageType;

    void OnNewPrestigeLeader(QuorvelEngine::Player* leader) {
        QueueSlot(leader, BannerMessageType::PrestigeLeader);
    }
    void OnCorruptedPlayer(QuorvelEngine::Creature* creature, QuorvelEngine::Corrupted* status);
    void OnSpiritWalkerChanged(QuorvelEngine::Creature* creature, QuorvelEngine::SpiritWalker* status);
    void OnStartTurn(QuorvelEngine::Player* player, QuorvelEngine::TransactionPtr);
    void OnTakeAction();
    void OnMoveStart(QuorvelEngine::Creature* mover, QuorvelEngine::CreatureMoveType,
                     QuorvelEngine::TransactionPtr);
    void OnBanished(QuorvelEngine::Creature* creature, QuorvelEngine::Hero*, QuorvelEngine::TransactionPtr);
    void OnNewBounty(QuorvelEngine::Hero* hero);
    void OnMoveEnd(QuorvelEngine::Creature* mover, QuorvelEngine::TransactionPtr);
    void OnDeath(QuorvelEngine::Creature* creature, QuorvelEngine::CreatureHealthChangeSource,
                 QuorvelEngine::TransactionPtr);
    void OnPlayerLeft(QuorvelEngine::Player* player, VantleCommon::NetworkErrorCode error);
    void OnPactStarted(QuorvelEngine::Hero* initiator, QuorvelEngine::Hero* target,
                       QuorvelEngine::PactEffect* pactEffect);
    void OnPactEnded(QuorvelEngine::Hero* initiator, QuorvelEngine::Hero* target,
                     QuorvelEngine::PactEffect* pactEffect);
    void OnPactEffectApplied(QuorvelEngine::Hero* initiator, QuorvelEngine::Hero* target,
                             QuorvelEngine::Hero* trigger, QuorvelEngine::PactEffect* pactEffect);
    void OnDeckShuffled(QuorvelEngine::CardType cardType);

    void QueueSlot(QuorvelEngine::Player* player, BannerMessageType messageType);
    void QueuePact(PactEvent event, QuorvelEngine::Hero* hero, QuorvelEngine::Hero* partner,
                   QuorvelEngine::PactEffect* pactEffect);
    // Tells of the pact in a banner that tells of the same already, if there is one.
    bool JoinPactNews(PactEvent event, QuorvelEngine::PactEffect* pactEffect);
    void PlacePactNews(const QuorvelEngine::Creature& hero, const QuorvelEngine::Creature& partner);
    void PlaceWarning();
    void WarnOfRot();
    // In the local player's turn. Returns whether there is such a rival.
    bool RemindOf(bool (*isDangerous)(const QuorvelEngine::Player&), BannerMessageType warning);
    void AnimateLeaderSlot(QuorvelEngine::Player& player, BannerMessageType messageType, bool stays);
    bool IsAdviceDue(const QuorvelEngine::Player& player, BannerMessageType messageType) const;
    void WriteWarning(const QuorvelEngine::Player& player, BannerMessageType messageType);
    void TurnInAndOut(Vantle::SceneObject* banner, float seconds);
    void TurnOut(Vantle::SceneObject* banner);
    void PutBack();
    void TakeAway();
    void Clear();
    // Fades the face and its warning out.
    Vantle::Tween Leave();

    std::deque<Notification> _notificationsQueue;
    std::optional<Notification> _shown;             // last
    float _timeToNext = 0, _warningStaysUntil = 0;  // the latter in Clock::UnscaledTime
    bool _areRemindersDue = false;
    std::set<std::string> _toldAdvice;                        // by the keys of its texts
    std::vector<const QuorvelEngine::Player*> _intruders;     // rivals in the palace, whom all know of
    std::vector<const QuorvelEngine::Player*> _rottenRivals;  // who were warned of
    float _restOfFall = 0;                                    // somebody falls, and is watched
    Vantle::Tween _bannerTween;
    QuorvelEngine::HeldTransaction _disappearance;
    Common::MessageRegister _messageRegister;

    SAVED_RECORD(NotificationsController)
};

}  // namespace Veskaran::QuorvelVantle
