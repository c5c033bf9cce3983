/*
 * Tells a quest from the rumour that starts it to the rewards that end it. On completion the order
 * is that of the events: the arrival, the encounter, the choice with its outcome, then losses and
 * gains. The quest's longer texts go through Fill, which looks them up by key and puts in the
 * hero, the place and the reward. Changes of stats and cards are gathered into two lists first, so
 * that each makes one sentence.
 */
#include "terminal/teller/QuestTeller.h"

#include "common/text/Text.h"
#include "data/GameDatabase.h"
#include "engine/board/Tile.h"
#include "engine/cards/Card.h"
#include "engine/cards/DeckManager.h"
#include "engine/core/BaseGame.h"
#include "engine/core/players/Player.h"
#include "engine/creatures/Creature.h"
#include "engine/quests/Quest.h"
#include "engine/quests/QuestInfo.h"
#include "engine/quests/QuestManager.h"
#include "localisation/GameLocalization.h"
#include "localisation/QuorvelEngineExtensions.h"

namespace Veskaran::QuorvelEngine {

using Common::Format;

QuestTeller::QuestTeller(Telling& telling) : Teller(telling) {
    _messages.Add<QuestManager::Message::SpawnQuest>(this, &QuestTeller::OnSpawnQuest);
    _messages.Add<QuestManager::Message::CompleteQuest>(this, &QuestTeller::OnCompleteQuest);
}

void QuestTeller::OnSpawnQuest(Quest* quest) {
    const Creature* hero = quest->Player()->Creature();
    Story().Does(hero, Format(Story().Pick({"follows a rumour: \"{0}\"", "has heard something: \"{0}\"",
                                            "listens to gossip: \"{0}\""}),
                              Fill(quest->QuestInfo()->RumourText, *quest)));
}

void QuestTeller::OnCompleteQuest(Quest* quest) {
    const QuestInfo& info = *quest->QuestInfo();
    const Creature* hero = quest->Player()->Creature();
    const std::string_view arrival =
        info.IsPermanent() ? "follows the rumour to {0}: {1}" : "comes upon something at {0}: {1}";
    Story().Does(hero, Format(arrival, Place(quest->Tile()), TextFor(info.Title)));
    Story().Quotes(hero, Fill(info.EncounterText, *quest));
    // A quest may end without a chosen action. An outcome is told only behind the action that led
    // to it.
    if (const QuestAction* action = quest->SelectedAction()) {
        std::string choice = "- " + Fill(action->ActionText, *quest);
        if (quest->Outcome()) choice += " " + Fill(quest->Outcome()->OutcomeText, *quest);
        // An outcome whose text is empty leaves a blank at the end, which is cut off here.
        Story().Quotes(hero, Common::TrimEnd(choice));
    }
    TellRewards(*quest);
}

void QuestTeller::TellRewards(const Quest& quest) {
    const QuestResolution& resolution = quest.Resolution();
    std::vector<std::string> gains, losses;
    // A change of -2 goes to the losses as 2, since "loses" already gives the sign. A change of 0
    // is left out.
    for (const auto& [stat, value] : resolution.StatChangeDictionary)
        if (value != 0)
            (value < 0 ? losses : gains)
                .push_back(Format("{0} {1}", std::abs(value), ToLocalizedString(stat, value)));
    for (const InstanceId card : resolution.CardRewardList)
        gains.push_back(NameFor(BaseGame::Instance()->DeckManager()->GetCardByInstanceId(card)));
    // These cards bring an asset id along, so their names are read from the string table by key
    // and not from a card of the deck manager.
    for (const auto& [instanceId, assetId] : resolution.TemporaryCardRewardList)
        gains.push_back(
            TextFor(Format("CARD_{0}_NAME", GameDatabase::Instance()->LookupAssetIdString(assetId))));
    const Creature* hero = quest.Player()->Creature();
    // An empty list is passed over, as its sentence would have nothing after the verb.
    if (!losses.empty()) Story().Does(hero, "loses " + JoinWords(losses));
    if (!gains.empty()) Story().Does(hero, "gains " + JoinWords(gains));
}

std::string QuestTeller::Fill(const std::string& key, const Quest& quest) const {
    using enum GameLocalization::ReplacementKey;
    const Card* reward =
        BaseGame::Instance()->DeckManager()->GetCardByInstanceId(quest.TestRewardCardInstanceId());
    // All three values are worked out whether or not the text uses them. NameFor turns a null
    // reward into an empty text.
    const GameLocalization::Replacement replacements[] = {{hero_name, NameFor(quest.Player()->Creature())},
                                                          {quest_tile, Place(quest.Tile())},
                                                          {test_reward, NameFor(reward)}};
    return GameLocalization::FormatLineReplacements(TextFor(key), replacements);
}

}  // namespace Veskaran::QuorvelEngine
