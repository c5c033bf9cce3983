#include "client/lobby/HostRules.h"

#include "assets/GameplayModifierAssets.h"
#include "client/session/Lobby.h"
#include "client/session/options/GameplayModifierSetupMP.h"
#include "common/util/ListExtensions.h"
#include "localisation/StringTable.h"
#include "net/rooms/NetworkPlayer.h"
#include "net/session/MatchmakingChat.h"

namespace Veskaran::QuorvelVantle {

using VantleCommon::StringTable;

void HostRules::OnWake() {
    GameplayModifierSetupMP::Events::HostChangedRule.Add(this, &HostRules::OnHostChangedRule);
    Lobby::Events::LeftRoom.Add(this, &HostRules::Forget);
}

void HostRules::Forget() {
    _before.clear();
    _line.clear();
    _asksAgain = false;
}

std::string HostRules::Changes() const {
    using QuorvelEngine::AssetTexts;
    std::string changes;
    for (const auto& [rule, before] : _before) {
        const Option* option = GameplayModifierSetupMP::Instance().TryGetSelectedOptionAsset(*rule);
        if (option && option != before)
            changes += (changes.empty() ? "" : ", ") +
                       StringTable::Text("MP_MSG_RULE", AssetTexts::Get(rule->NameStringTableId()),
                                         AssetTexts::Get(option->OptionName));
    }
    return changes;
}

// Tells the rules that the host has changed. If he goes on changing them, the line is replaced.
void HostRules::OnHostChangedRule(const Rule* rule, const Option* before) {
    const VantleCommon::NetworkPlayerPtr self = Lobby::Session().LocalNetworkPlayer();
    if (!self) return;
    if (self->IsReady()) {
        self->SetReady(false);
        _asksAgain = true;
    }
    MatchmakingChat& chat = Lobby::Session().Chat();
    chat.TakeBack(std::exchange(_line, ""));
    if (!Common::FindBy(_before, rule, &decltype(_before)::value_type::first))
        _before.emplace_back(rule, before);
    const std::string changes = Changes();
    if (changes.empty() && !_asksAgain) return;
    _line = StringTable::Text(changes.empty() ? "MP_MSG_RULES_AS_BEFORE"
                              : _asksAgain    ? "MP_MSG_RULE_CHANGED"
                                              : "MP_MSG_RULES_OF_HOST",
                              changes);
    chat.AddLocalMessage("", _line);
}

}  // namespace Veskaran::QuorvelVantle
