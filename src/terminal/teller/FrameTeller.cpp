/*
 * Frames the story of a match: an opening that introduces the heroes and explains the dice signs,
 * a chapter for a new phase, and an ending with the victory and the players' standings. It keeps
 * no state of its own between messages and reads the game afresh through BaseGame, so the game
 * must exist whenever one comes. Endings pairs kinds of victory with a title, the King's last
 * words and an account of his death.
 */
#include "terminal/teller/FrameTeller.h"

#include <algorithm>

#include "assets/CreatureAssets.h"
#include "common/text/Text.h"
#include "data/GameDatabase.h"
#include "engine/core/BaseGame.h"
#include "engine/core/GameMessages.h"
#include "engine/core/TurnManager.h"
#include "engine/core/players/Player.h"
#include "engine/creatures/Creature.h"
#include "engine/creatures/Hero.h"
#include "engine/creatures/stats/CreatureStats.h"
#include "engine/king/King.h"
#include "engine/records/PlayerGameplayRecord.h"
#include "localisation/StringTable.h"

namespace Veskaran::QuorvelEngine {

namespace {

using Common::Format;
using VantleCommon::StringTable;

// How the King may lose his crown: to {1}, perhaps by the hand of {0}.
struct Ending {
    VictoryType Victory;
    std::string_view TitleKey;
    std::string_view LastWordsKey;
    // Used when the King has a killer; {0} is the killer and {1} the winner, who needn't be the
    // same.
    std::string_view ByKiller;
    // Used when the King has no killer; only the Prestige ending fills it in.
    std::string_view ByRot = "";
};
constexpr Ending Endings[] = {
    {VictoryType::DefeatKing, "VICTORY_SCREEN_KINGSLAYER", "SUBTITLE_VO_KING_2DCOMBAT_2",
     "{0} has killed the King, and picks up the crown."},
    {VictoryType::BanishKing, "VICTORY_SCREEN_SPIRIT_STONES", "SUBTITLE_VO_KING_SPIRITVICTORY_1",
     "{0} has banished the King with the light of the spirit stones."},
    {VictoryType::Prestige, "VICTORY_SCREEN_PRESTIGE", "SUBTITLE_VO_KING_PRESTIGEVICTORY_1",
     "{0} has killed the King and didn't live to wear the crown. The people give it to {1}.",
     "The Rot has finished with the King, and the people crown {1}."},
    {VictoryType::Rot, "VICTORY_SCREEN_CORRUPTION", "SUBTITLE_VO_KING_ROTVICTORY_1",
     "{0} has killed the King, being the more rotten of the two."}};

}  // namespace

FrameTeller::FrameTeller(Telling& telling) : Teller(telling) {
    _messages.Add<BaseGame::Message::Start>(this, &FrameTeller::OnStart);
    _messages.Add<TurnManager::Message::PhaseStart>(this, &FrameTeller::OnPhaseStart);
    _messages.Add<BaseGame::Message::End>(this, &FrameTeller::OnEnd);
}

void FrameTeller::OnStart() {
    const BaseGame* game = BaseGame::Instance();
    Story().Chapter(TextFor("GAME_NAME"), Format("match {0}", game->Seed()));
    for (const Player* player : game->Players()) {
        const Hero* hero = player->Hero();
        const auto* database = GameDatabase::Instance();
        const HeroAsset* asset = database->GetAsset<HeroAsset>(hero->Creature()->AssetId());
        const ClanAsset* clan = database->GetAsset<ClanAsset>(hero->ClanAssetId());
        Story().Tells(hero->Creature(),
                      Format("{0} clan, played by {1}. {2}", TextFor(clan->NameStringTableId()),
                             TextFor(player->Info().Name), TextFor(asset->Description)));
    }
    Story().Pause();
    // These signs repeat DiceSigns of FightTeller by hand, so a sign changed there has to change
    // here too.
    Story().Tells(nullptr,
                  "In fights × hits, » hits through every shield, # blocks, « strikes back and · "
                  "misses. The dead wake up at home.");
}

void FrameTeller::OnPhaseStart(PhaseType phase, bool applyGameplayEffects) {
    // A phase that starts without its gameplay effects opens no chapter.
    if (!applyGameplayEffects) return;
    const BaseGame* game = BaseGame::Instance();
    std::string note = Format("the King has {0} Health", game->King()->CreatureStats()->Health());
    const Player* leader = game->PrestigeLeader();
    // A leader with 0 Prestige isn't worth naming, so until someone has some, the note gives only
    // the King's health.
    if (leader && leader->Creature()->CreatureStats()->Prestige() > 0)
        note += Format(" · {0} leads with {1} Prestige", NameFor(leader->Creature()),
                       leader->Creature()->CreatureStats()->Prestige());
    // The index counts from 0, so index 0 is told as round 1.
    const std::string title = Format("{0} {1}", phase, game->RoundIndex() + 1);
    Story().Chapter(Coloured(title, phase == PhaseType::Day ? Ink::Yellow : Ink::Blue), note);
}

void FrameTeller::OnEnd() {
    TellVictory();
    // The standings follow even when TellVictory has found no ending to tell.
    for (const Player* player : BaseGame::Instance()->GetPlayersInPrestigeOrder()) TellStanding(*player);
    Story().EndParagraph();
}

void FrameTeller::TellVictory() {
    const BaseGame* game = BaseGame::Instance();
    const King* king = game->King();
    const VictoryType victory = game->GameVictoryType();
    // Looks the victory up by the Victory field, so each kind may stand in the table only once; a
    // second entry would never be reached.
    const auto ending = std::ranges::find(Endings, victory, &Ending::Victory);
    const Player* winner = game->Winner();
    // A victory that isn't in the table, or one without a winner, gets just a general title,
    // without last words.
    if (ending == std::end(Endings) || !winner)
        return Story().Chapter(TextFor("VICTORY_SCREEN_UNDEFINED_TYPE"), "");
    Story().Chapter(TextFor(ending->TitleKey), NameFor(winner->Creature()) + " wins");
    Story().Quotes(king, Format("\"{0}\"", TextFor(ending->LastWordsKey)));
    Story().Pause();
    const Creature* killer = king->CreatureStats()->Killer();
    const std::string_view death = killer ? ending->ByKiller : ending->ByRot;
    // Without a killer NameFor is still called, with null, though the text for the Rot doesn't use
    // {0}.
    Story().Tells(nullptr, Format(death, NameFor(killer), NameFor(winner->Creature())));
    Story().Pause();
}

void FrameTeller::TellStanding(const Player& player) {
    const Creature* hero = player.Creature();
    const PlayerGameplayRecord& record = *player.GameplayRecord();
    // Prestige is listed even at 0, so the list is never empty; the counts below appear only above
    // 0.
    std::vector<std::string> deeds{Format("{0} Prestige", hero->CreatureStats()->Prestige())};
    const auto add = [&](int count, std::string_view thing) {
        if (count > 0) deeds.push_back(Count(count, thing));
    };
    add(player.Hero()->ActualSettlementCount(), "settlement");
    add(hero->CreatureStats()->SpiritStones(), "spirit stone");
    add(record.QuestsCompleted, "quest");
    add(record.NumberOfHeroKills(), "kill");
    add(record.NumberOfDeaths, "death");
    Story().Tells(hero, JoinWords(deeds));

    std::vector<std::string> titles;
    for (const AccoladeType accolade : record.Accolades) {
        // The key joins the accolade and the hero's gender. One without variants is left out and
        // doesn't use up a place under the limit.
        const auto variants = StringTable::Instance()->GetIdVariants(
            Format("ACCOLADE_{0}_{1}", accolade, player.Hero()->HeroConfig()->Gender));
        // Taking the first variant keeps the wording of an accolade the same each time.
        if (!variants.empty() && titles.size() < PlayerGameplayRecord::MaxAccoladesBeforeTruncation)
            titles.push_back(std::string(StringTable::Instance()->GetText(variants.front())));
    }
    if (!titles.empty()) Story().Quotes(hero, "Accolades: " + Common::Join(" · ", titles));
}

}  // namespace Veskaran::QuorvelEngine
