#pragma once

#include <memory>

#include "common/core/NetworkPlayerId.h"
#include "localisation/StringTableLanguage.h"
#include "services/users/UserProfile.h"
#include "services/users/UserStats.h"

namespace Veskaran::VantleCommon {

class Account;

// The number by which the platform knows a user.
class UserId {
public:
    static const UserId Invalid;

    constexpr explicit UserId(uint64_t id) : _id(id) {}
    constexpr auto operator<=>(const UserId&) const = default;
    std::string ToString() const { return std::to_string(_id); }

private:
    uint64_t _id;
};

inline constexpr UserId UserId::Invalid{~uint64_t(0)};

// The player on this device. Each sign-in makes a new one, so keep it by WeakReference.
class User : public Vantle::Trackable {
public:
    INNER_ENUM(RichPresenceState, int, Singleplayer, Multiplayer, Matchmaking, Other)

    virtual ~User() = default;

    // In the player's language when nobody has given him a name.
    std::string GetUnsanitizedName() const;
    std::string Name() const;
    // To be called when the account has been given another name.
    void Rename(std::string name) { _name = std::move(name); }
    virtual std::string ProfileName() const { return GetUnsanitizedName(); }
    VantleCommon::NetworkPlayerId NetworkPlayerId() const { return _stats->NetworkPlayerId; }
    VantleCommon::NetworkPlayerId OwnerId() const { return NetworkPlayerId(); }
    VantleCommon::UserId UserId() const { return _userId; }
    UserStats& Stats() const { return *_stats; }
    UserProfile& Profile() const { return *_profile; }
    virtual bool IsSignedIn() const { return true; }
    std::string ToString() const { return Name() + ":" + NetworkPlayerId().ToString(); }

    // For platforms that show friends what the player is doing.
    virtual void SetRichPresence(RichPresenceState) {}
    static std::string LocalizeRichPresenceState(RichPresenceState state);
    // English for a language without texts.
    static std::string LocalizeRichPresenceState(RichPresenceState state, StringTableLanguage language);
    static std::string GetRichPresenceString(StringTableLanguage language, std::string_view key);
    static std::vector<StringTableLanguage> RichPresenceLanguages();

protected:
    User(std::string name, VantleCommon::UserId userId, std::unique_ptr<UserStats> stats,
         std::unique_ptr<UserProfile> profile);

private:
    std::string _name;  // may be empty
    VantleCommon::UserId _userId;
    std::unique_ptr<UserStats> _stats;
    std::unique_ptr<UserProfile> _profile;
};

// A player who isn't signed in; the statistics stay in the save store.
class UserDefault : public User {
public:
    // Named after the system's user.
    UserDefault();
    UserDefault(std::string name, VantleCommon::NetworkPlayerId networkId);
};

// The user of a run that a script plays.
class UserAutomation : public UserDefault {
public:
    UserAutomation(std::string name, VantleCommon::NetworkPlayerId networkId)
        : UserDefault(std::move(name), networkId) {}
};

// Signed in to the back-end.
class UserPlayFab : public User {
public:
    UserPlayFab(Account& account, std::string name);
};

// Signed in to the back-end and to the platform's social service.
class UserVantleSocial : public User {
public:
    explicit UserVantleSocial(VantleCommon::NetworkPlayerId networkPlayerId);

    std::string ProfileName() const override { return Name(); }
    bool IsSignedIn() const override;
};

}  // namespace Veskaran::VantleCommon
