#pragma once

#include <ctime>
#include <map>
#include <string>

#include "client/session/options/GameplayModifierSetup.h"
#include "common/messaging/MessageRegister.h"
#include "common/weak/WeakEvent.h"

namespace Veskaran::QuorvelEngine {
class BrawlBrandingAsset;
struct BrawlRulesData;
}

namespace Veskaran::QuorvelVantle {

// The rules of a room: its master chooses, and the others follow through the room's properties. It also keeps
// the rules that the back-end sets for the brawl.
class GameplayModifierSetupMP : public GameplayModifierSetup {
public:
    using GameLobbyType = QuorvelEngine::GameLobbyType;
    using Overrides = std::map<const Modifier*, Option*>;

    struct Events {
        inline static Common::WeakEvent<const Modifier*, const Option* /*before*/> HostChangedRule;
        inline static Common::WeakEvent<> BrawlTitleUpdated, BrawlHouseRulesUpdated;
    };

    // A text that the brawl brings along.
    static constexpr std::string_view BrawlTitleStringTableId = "UI_BRAWL_HOUSE_RULES_TITLE";

    // The hub's.
    static GameplayModifierSetupMP& Instance();

    void UpdateGameplayModifierOption(const Modifier& modifier, Option* option) override;
    void ResetHouseRules(GameLobbyType lobbyType);
    void ResetAllRules(GameLobbyType lobbyType);
    // Only a private room and a brawl keep the room's house rules. Among strangers, turns always have a
    // clock.
    void GameplayModifiersBeginMatch(bool isPublic, GameLobbyType lobbyType);
    bool IsCustomMultiplayer(GameLobbyType lobbyType) const;
    bool IsHouseRuleAnyChanged() const;

    // Only the room's master may; nobody outside a room.
    static bool MayChoose();

    // Null for an answer that can't be read.
    void SetBrawlHouseRules(const QuorvelEngine::BrawlRulesData* result);
    const Overrides& BrawlHouseRuleOverrides() const { return _brawlHouseRuleOverrides; }
    bool HasBrawlHouseRules() const { return !_brawlHouseRuleOverrides.empty(); }
    const QuorvelEngine::BrawlBrandingAsset* BrawlBranding() const { return _brawlBrandingAsset; }
    // 0 when no change is announced.
    std::time_t NextBrawlUpdate() const;
    // From the last answer on; -1 for never.
    float SecondsUntilBrawlUpdate() const { return _secondsUntilBrawlUpdate; }

protected:
    void OnWake() override;

private:
    void SetupForMultiplayer(ModifierType modifierType, GameLobbyType lobbyType);
    void OnJoinedRoom();
    void OnRoomPropertiesChanged();
    void ReadRoomProperties();
    void RestoreClocks();
    void SetBrawlTitle(const std::string& titleLoc);
    // False when an entry names what the database lacks; those before it hold.
    bool SetBrawlOverrides(const std::map<std::string, std::string>& houseRules);

    Vantle::RoutineHandle _brawlRefresh;
    std::string _brawlTitleLoc;
    Overrides _brawlHouseRuleOverrides;
    const QuorvelEngine::BrawlBrandingAsset* _brawlBrandingAsset = nullptr;
    std::time_t _brawlInfoUpdatedTime = 0;
    float _secondsUntilBrawlUpdate = 0;
    Common::MessageRegister _messageRegister;
};

}  // namespace Veskaran::QuorvelVantle
