#pragma once

#include <array>
#include <string>

#include "client/ui/tooltips/ToolTip.h"
#include "engine/Forward.h"
#include "engine/board/BoardEnums.h"
#include "stage/Forward.h"

namespace Veskaran::QuorvelVantle {

class TileController;

// All that a tile's tooltip tells. The text is made anew only when one of these facts changes.
struct TileFacts {
    static TileFacts Of(const QuorvelEngine::Tile& tile);
    std::string EffectText() const;
    std::string PerilText() const;
    bool operator==(const TileFacts&) const = default;

    QuorvelEngine::TileType Type = QuorvelEngine::TileType::None;
    bool GrantsBonusIncome = false, IsTerrorised = false, IsFortified = false;
    bool HasSanctifiedWards = false, WillSpawnBane = false, HasPeril = false, HasSpiritStone = false;
    bool IsClosed = false;        // for a while, to everybody
    std::string Fog{};            // what a card does there to whoever enters
    std::string OwnPeril{};       // which of the local player's lies there
    bool IsEasyToClimb = false;   // for the local hero, who loses no time on bad ground
    std::string Holder{};         // who is seen there, but for the local hero
    bool IsQuestGuarded = false;  // the local player's, by one of the King's
    bool TakesLastHeart = false;  // the local player's
    // The Health that the local hero's next step takes, where that is more than the ground always does.
    int StepHealth = 0;
    bool IsStepFatal = false;  // by all that it takes
    bool IsHeroPoisoned = false, IsHeroCorrupted = false, PurgesHero = false;
    int HealthForStone = 0;  // that the local player pays for the Spirit Stone here
    // The tile itself if it is a gate, with what the local player's chance there depends on: peril, Wits,
    // Spirit and cards.
    const QuorvelEngine::Tile* Gate = nullptr;
    std::array<int, 4> GateOdds{};
    const QuorvelEngine::Hero* Owner = nullptr;
    QuorvelEngine::SecretEncounterSpawnTag SpawnTag = QuorvelEngine::SecretEncounterSpawnTag::None;
    const QuorvelEngine::Quest* Merchant = nullptr;
    bool IsMerchantVisited = false;
    const QuorvelEngine::KingsDeclarationInfo* Law = nullptr;  // that holds on such tiles
};

// About the tile whose view the controller is on.
class TileToolTip : public ToolTip {
public:
    Vantle::WeakReference<UILabel> TypeLabel, NameLabel, EffectLabel;
    Vantle::WeakReference<Vantle::UISprite> Picture;

    bool Show(ToolTipController& controller) override;

protected:
    void OnUpdate() override;

private:
    void FillIn();

    Vantle::WeakReference<TileController> _tileController;
    TileFacts _facts;

    SAVED_RECORD(TileToolTip)
};

}  // namespace Veskaran::QuorvelVantle
