#include "client/hud/notices/turn/WaitingSign.h"

#include "assets/CreatureAssets.h"
#include "client/hud/tooltips/Names.h"
#include "client/ui/UILabel.h"
#include "data/GameDatabase.h"
#include "engine/core/players/Player.h"
#include "localisation/StringTable.h"
#include "stage/ui/UISprite.h"

namespace Veskaran::QuorvelVantle {

SAVED_MEMBERS(WaitingSign, _face, _nameLabel, _doingLabel, _countLabel)

std::string WaitingSign::Enumerate(const std::vector<std::string>& names) {
    std::string list = names.empty() ? "" : names.front();
    for (size_t index = 1; index < names.size(); ++index)
        list = index + 1 < names.size()
                   ? list + ", " + names[index]
                   : VantleCommon::StringTable::Text("WAIT_LAST_NAME", list, names[index]);
    return list;
}

std::optional<WaitingSign::Wait> WaitingSign::For(const std::vector<const QuorvelEngine::Player*>& awaited,
                                                  const std::string& doing, const std::string& doingOfSeveral,
                                                  int secondsLeft) {
    using namespace QuorvelEngine;
    if (awaited.empty()) return std::nullopt;
    const auto heroOf = [](const Player* player) {
        return GameDatabase::Lookup<HeroAsset>(player->PreGameConfig().ChosenHeroAssetId());
    };
    std::vector<std::string> names;
    for (const Player* player : awaited) {
        const HeroAsset* hero = awaited.size() > 1 ? heroOf(player) : nullptr;
        names.push_back(hero ? hero->LocalizedName() : FullName(heroOf(player), *player));
    }
    const auto* skin =
        GameDatabase::Lookup<CreatureSkinAsset>(awaited.front()->PreGameConfig().PreferredHeroSkinAssetId());
    return Wait{.Face = skin ? skin->Data.PortraitSpriteName : "heroes/Unknown",
                .Name = Enumerate(names),
                .Doing = awaited.size() > 1 ? doingOfSeveral : doing,
                .SecondsLeft = secondsLeft};
}

void WaitingSign::OnWake() {
    if (!_shown) SceneObject().SetActive(false);
}

void WaitingSign::Show(const std::optional<Wait>& wait) {
    if (_shown == wait) return;
    _shown = wait;
    SceneObject().SetActive(wait.has_value());
    if (!wait) return;
    _face->SetSprite(wait->Face);
    _nameLabel->SetPlayerText(wait->Name);
    _doingLabel->SetPlayerText(VantleCommon::StringTable::TextOrItself(wait->Doing));
    _countLabel->SetPlayerText(wait->SecondsLeft > 0 ? std::to_string(wait->SecondsLeft) : "");
}

}  // namespace Veskaran::QuorvelVantle
