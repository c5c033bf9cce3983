/*
 * Carries the setting of one finished or running match over to the next. Wish copies it from the
 * running game into a single static slot, and StartWished later takes it out and sets up a new
 * match through the hub. Only ids and pre-game configurations are kept, no pointers to the old
 * match's rules or players.
 */
#include "client/session/MatchAgain.h"

#include <optional>
#include <utility>

#include "assets/GameplayModifierAssets.h"
#include "client/session/HubScreens.h"
#include "client/session/MetaGame.h"
#include "client/session/options/GameplayModifierSetup.h"
#include "data/GameDatabase.h"
#include "engine/ai/AIPlayer.h"
#include "engine/core/BaseGame.h"
#include "engine/core/players/Player.h"
#include "net/session/PlayerSelection.h"
#include "vantle/scene/World.h"

namespace Veskaran::QuorvelVantle {

using QuorvelEngine::BaseGame;
using QuorvelEngine::GameMode;

namespace {

// At most one wish exists at a time. It belongs to no scene object, so it survives the change from
// the board to the menus.
std::optional<MatchAgain>& Wished() {
    static std::optional<MatchAgain> match;
    return match;
}

}  // namespace

bool MatchAgain::IsPossible() {
    const GameMode mode = BaseGame::Instance()->GameMode();
    return mode == GameMode::SingleplayerMatch || mode == GameMode::CustomSingleplayer;
}

// Needs the match to be there still, since everything is read from the current game.
void MatchAgain::Wish() {
    const BaseGame& game = *BaseGame::Instance();
    // Replaces an earlier wish by an empty one, so that the options and rivals of two matches
    // can't mix.
    MatchAgain& match = Wished().emplace();
    match._mode = game.GameMode();
    for (const auto& [rule, option] : game.ActiveGameplayModifiers())
        match._options[rule->AssetId] = option->AssetId;
    for (const QuorvelEngine::Player* rival : game.AIPlayers())
        match._rivals.push_back(rival->PreGameConfig());
}

bool MatchAgain::StartWished() {
    // The wish is taken out before anything is tried. A start that fails is therefore not repeated
    // by the next call.
    const std::optional<MatchAgain> match = std::exchange(Wished(), std::nullopt);
    if (!match) return false;
    MetaGame& hub = *MetaGame::Instance();
    // House rules are put in before the match is initialised, and the rivals are invited only once
    // that has succeeded.
    if (match->_mode == GameMode::CustomSingleplayer) match->SetUpRules();
    if (!hub.InitSingleplayer(false, match->_mode, QuorvelEngine::PrologueAct::None)) return false;
    hub.PlayerSelection().InviteRivals(match->_rivals);
    if (auto* frontend = Vantle::World::Find<FrontendScreen>()) frontend->SingleplayerStartGame();
    return true;
}

// Begins with the mode's starting rules and lays the noted options over them. A rule whose id the
// database no longer finds is passed over.
void MatchAgain::SetUpRules() const {
    GameplayModifierSetupSP& rules = MetaGame::Instance()->GameplayModifiersSP();
    rules.SetupStartingGameplayModifiers(_mode);
    for (const auto& [id, option] : _options)
        if (const auto* rule = QuorvelEngine::GameDatabase::Lookup<QuorvelEngine::GameplayModifierAsset>(id))
            rules.UpdateGameplayModifierOption(*rule, rule->FindOption(option));
}

}  // namespace Veskaran::QuorvelVantle
