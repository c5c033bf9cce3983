#include "client/hud/tooltips/Names.h"

#include "assets/CreatureAssets.h"
#include "client/board/SeatColors.h"
#include "client/match/LocalHero.h"
#include "data/GameDatabase.h"
#include "engine/ai/AIPlayer.h"
#include "engine/core/BaseGame.h"
#include "engine/core/players/Player.h"
#include "engine/creatures/Creature.h"
#include "engine/creatures/Hero.h"
#include "localisation/StringTable.h"
#include "stage/ui/text/Markup.h"

namespace Veskaran::QuorvelVantle {

using VantleCommon::StringTable;

std::string InSeatColor(std::string_view words, const QuorvelEngine::HeroAsset& hero, Ground ground) {
    constexpr float DarkestOnInk = .58f, LightestOnPaper = .38f;
    const auto* clan =
        QuorvelEngine::GameDatabase::Lookup<QuorvelEngine::ClanAsset>(hero.HeroConfig.ClanAssetId);
    if (const QuorvelEngine::Player* seated = PlayerOfHero(hero.AssetId()))
        clan = SeatColorClan(*seated->Hero());
    if (!clan) return std::string(words);
    Vantle::Color color = clan->ClanColor;
    const float brightness = .3f * color.r + .59f * color.g + .11f * color.b;
    if (ground == Ground::Ink && brightness < DarkestOnInk)
        color = Vantle::Lerp(color, Vantle::Color::White, (DarkestOnInk - brightness) / (1 - brightness));
    if (ground == Ground::Paper && brightness > LightestOnPaper)
        color = color * (LightestOnPaper / brightness);
    color.a = 1;
    return Common::Format("{0}{1}[-]", Vantle::Markup::ColorTag(color), words);
}

std::string PlayerName(const QuorvelEngine::Player& player) {
    const std::string& name = player.Info().Name;
    // A computer that takes over a seat keeps the name of the human.
    const bool isKey = !player.IsHumanPlayer() && name.starts_with("AI_PLAYER_");
    constexpr std::string_view Nameless = "Player";  // on a system that doesn't tell its user's name
    if (player.IsLocalHumanPlayer() && name == Nameless) return StringTable::Text("UI_PLAYER");
    return isKey ? StringTable::TextOrItself(name) : name;
}

std::string WhoPlays(const QuorvelEngine::Player& player) {
    if (!player.IsAIPlayer()) return PlayerName(player);
    const QuorvelEngine::BaseGame* game = QuorvelEngine::BaseGame::Instance();
    const auto* computer = dynamic_cast<const QuorvelEngine::AIPlayer*>(&player);
    if (computer && computer->WasRemotePlayer()) return StringTable::Text("UI_PLAYER_COMPUTER_INSTEAD");
    const bool isAmongHumans = game && game->IsMultiplayer();
    return isAmongHumans ? StringTable::Text("UI_PLAYER_COMPUTER")
                         : StringTable::Text("UI_PLAYER_COMPUTER_NAMED", PlayerName(player));
}

std::string FullName(const QuorvelEngine::Player& player) {
    const QuorvelEngine::Creature* creature = player.Creature();
    return FullName(creature
                        ? QuorvelEngine::GameDatabase::Lookup<QuorvelEngine::HeroAsset>(creature->AssetId())
                        : nullptr,
                    player);
}

std::string FullName(const QuorvelEngine::HeroAsset* hero, const QuorvelEngine::Player& player) {
    if (!hero) return PlayerName(player);
    return player.IsRemoteNetworkPlayer() ? hero->LocalizedName() + " · " + PlayerName(player)
                                          : hero->LocalizedName();
}

}  // namespace Veskaran::QuorvelVantle
