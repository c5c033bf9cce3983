#pragma once

#include <functional>
#include <map>
#include <optional>
#include <string>
#include <vector>

#include "common/weak/WeakEvent.h"

namespace Veskaran::VantleCommon {

// The game service of a phone or tablet: its player, achievements, counters and push messages. A desktop has
// none, and this base answers for it: nobody can sign in.
class PlatformSocial {
public:
    struct LocalUser {
        std::string Id;
        std::string UserName;
        std::string AvatarUrl;
        bool IsAuthenticated = false;
        std::string Email{};
    };
    struct PushMessage {
        std::map<std::string, std::string> Data;
        std::string Title, Body;
    };
    struct Configuration {
        bool EnableSavedGames = false;
        bool RequestServerAuthCode = false;
        std::vector<std::string> OAuthScopes;
    };
    using EventCounts = std::map<std::string, int>;

    static PlatformSocial& Current() {
        static PlatformSocial none;
        return _current ? *_current : none;
    }
    static void SetCurrent(PlatformSocial* social) { _current = social; }
    virtual ~PlatformSocial() = default;

    LocalUser Player;
    Common::WeakEvent<const std::string&> TokenReceived;
    Common::WeakEvent<const PushMessage&> MessageReceived;

    // Once, before anybody signs in.
    virtual void Activate(const Configuration&) {}
    virtual void Authenticate(std::function<void(bool success, const std::string& message)> onDone) {
        onDone(false, "this device has no game service");
    }
    // With which the back-end can link the player's account there.
    virtual std::string ServerAuthCode() { return ""; }
    virtual void GetAnotherServerAuthCode(std::function<void(const std::string& code)> onCode) { onCode(""); }
    virtual void ReportProgress(const std::string& /*achievementId*/, double /*percent*/,
                                std::function<void(bool changed)> onDone) {
        onDone(false);
    }
    // False when there is no page to show.
    virtual bool ShowAchievements() { return false; }
    // None when they couldn't be fetched afresh.
    virtual void FetchAllEvents(std::function<void(const std::optional<EventCounts>&)> onDone) { onDone({}); }
    virtual void IncrementEvent(const std::string& /*eventId*/, int /*amount*/) {}

private:
    inline static PlatformSocial* _current = nullptr;
};

}  // namespace Veskaran::VantleCommon
