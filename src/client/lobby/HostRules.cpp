#include "client/lobby/HostRules.h"

#include "assets/GameplayModifierAssets.h"
#include "client/lobby/Lobby.h"
#include "client/session/options/GameplayModifierSetupMP.h"
#include "common/util/ListExtensions.h"
#include "localisation/StringTable.h"
#include "net/rooms/NetworkPlayer.h"
#include "net/session/MatchmakingChat.h"

namespace Veskaran::QuorvelVantle {

void HostRules::OnWake() {
    GameplayModifierSetupMP::Events::HostChangedRule.Add(this, &HostRules::OnHostChangedRule);
    Lobby::Events::LeftRoom.Add(this, &HostRules::Forget);
}

void HostRules::Forget() {
    _changed.clear();
    _line.clear();
    _asksAgain = false;
}

// What is said follows what the host goes on to change.
void HostRules::OnHostChangedRule(const QuorvelEngine::GameplayModifierAsset* rule) {
    using QuorvelEngine::AssetTexts;
    using VantleCommon::StringTable;
    const VantleCommon::NetworkPlayerPtr self = Lobby::Session().LocalNetworkPlayer();
    if (!self) return;
    if (self->IsReady()) {
        self->SetReady(false);
        _asksAgain = true;
    }
    MatchmakingChat& chat = Lobby::Session().Chat();
    chat.TakeBack(_line);
    if (!Common::Contains(_changed, rule)) _changed.push_back(rule);
    std::string rules;
    for (const auto* changed : _changed)
        if (const auto* option = GameplayModifierSetupMP::Instance().TryGetSelectedOptionAsset(*changed))
            rules += (rules.empty() ? "" : ", ") +
                     StringTable::Text("MP_MSG_RULE", AssetTexts::Get(changed->NameStringTableId()),
                                       AssetTexts::Get(option->OptionName));
    _line = StringTable::Text(_asksAgain ? "MP_MSG_RULE_CHANGED" : "MP_MSG_RULES_OF_HOST", rules);
    chat.AddLocalMessage("", _line);
}

}  // namespace Veskaran::QuorvelVantle
