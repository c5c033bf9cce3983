#pragma once

#include <vector>

#include "common/core/OrderedMap.h"
#include "common/messaging/Message.h"
#include "common/messaging/MessageRegister.h"
#include "common/saving/Saved.h"
#include "engine/core/CoreEnums.h"
#include "engine/core/Ids.h"
#include "engine/quests/GameplayStatistics.h"
#include "engine/quests/QuestEnums.h"

namespace Veskaran::QuorvelEngine {

class Player;

// Listens to the match, counts what its player does and announces the achievements that this reaches. It
// never changes the match.
class PlayerGameplayRecord : public Common::SavedObject, public GameplayStatistics {
public:
    using AssetCounts = Common::OrderedMap<GameDatabaseAssetId, int>;

    // What the player did to another hero during the current turn.
    INNER_ENUM(MachiavellianFlags, int, CapturedSettlement = 1, KilledWithAlliesPact = 2, Requirement = 3)

    struct Message {
        struct AchievementSet
            : Common::IMessage<AchievementSet,
                               void(QuorvelEngine::Player* player, GameDatabaseAssetId achievementAssetId)> {
        };
    };

    static constexpr int MaxAccoladesBeforeTruncation = 4;

    explicit PlayerGameplayRecord(QuorvelEngine::Player* player) : _player(player) {}

    // Subscribes; called once for a new player and once for a loaded one.
    void Init();
    void ClearMessageRegister() { _messageRegister.Clear(); }

    QuorvelEngine::Player* Player() const { return _player; }
    GameDatabaseAssetId ClanAssetId() const;
    int NumberOfHeroKills() const;
    // Takes over the numbers of the player whose seat this one takes.
    void SyncRecordDetails(const PlayerGameplayRecord& record);

    void ConfigurePostGameResults(bool isWinner, VictoryType winType);
    // At most four, drawn anew each time where there are more.
    std::vector<AccoladeType> AccoladesListForDisplay() const;

    AssetCounts HeroesKilled;
    std::vector<AccoladeType> Accolades;
    bool IsWinner = false;
    VictoryType GameWinType = VictoryType::DefeatKing;
    // Rings and amulets that this match unlocked, with how often they had been before.
    AssetCounts SignetsChanged;
    AssetCounts AmuletsChanged;

    void OnSaveGamePreSerialize();
    void OnSaveGameDeserialized();

private:
    PlayerGameplayRecord() = default;

    PlayerId _serializedPlayerId = PlayerId::Invalid;
    QuorvelEngine::Player* _player = nullptr;
    Common::MessageRegister _messageRegister;

    SAVED_CLASS(PlayerGameplayRecord)
};

}  // namespace Veskaran::QuorvelEngine
