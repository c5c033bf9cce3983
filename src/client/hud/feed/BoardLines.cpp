/*
 * Turns messages from the game, the chat and the session into lines of the status feed. The
 * constructor subscribes to them; a handler typically picks a string table key, fills in the words
 * for its placeholders and passes both to Announce, Tell or TellOf. Most lines are told at once,
 * but three things are collected first: the dawn's income, the tiles of the King's perils and the
 * Banes that have not had a turn. The two that sum things up are emptied as they are told, so that
 * nothing is told twice, and a Bane is struck off at its first turn.
 */
#include <set>

#include "assets/CardAssets.h"
#include "assets/GameDatabaseLookups.h"
#include "client/creatures/CreatureController.h"
#include "client/hud/feed/FeedLines.h"
#include "client/hud/shelf/HudQueries.h"
#include "client/hud/tooltips/Names.h"
#include "client/match/timer/TimerManager.h"
#include "client/session/HubParty.h"
#include "common/logging/Log.h"
#include "common/text/LetterCase.h"
#include "common/text/Text.h"
#include "engine/board/ExploreManager.h"
#include "engine/board/Tile.h"
#include "engine/board/TileEncounter.h"
#include "engine/board/TileManager.h"
#include "engine/board/TileStateData.h"
#include "engine/cards/Card.h"
#include "engine/cards/CardEnums.h"
#include "engine/cards/CardType.h"
#include "engine/cards/Deck.h"
#include "engine/combat/Peril.h"
#include "engine/combat/PerilChallenge.h"
#include "engine/core/BaseGame.h"
#include "engine/core/GameMessages.h"
#include "engine/core/TurnManager.h"
#include "engine/core/players/Player.h"
#include "engine/creatures/CreatureManager.h"
#include "engine/creatures/Hero.h"
#include "engine/creatures/stats/CreatureStats.h"
#include "engine/king/King.h"
#include "engine/king/KingsDeclaration.h"
#include "engine/king/KingsEffects.h"
#include "engine/quests/Quest.h"
#include "engine/quests/QuestInfo.h"
#include "engine/quests/QuestManager.h"
#include "localisation/StringTable.h"
#include "net/PlayerChat.h"
#include "net/session/states/InGameState.h"

namespace Veskaran::QuorvelVantle {

using namespace QuorvelEngine;

namespace {

// The hours and turns, what the King declares and the players say, and the tiles with all that happens there.
class BoardLines : public FeedLines {
public:
    explicit BoardLines(StatusFeed& feed);

private:
    void OnPlayerLeft(Player* leaver, VantleCommon::NetworkErrorCode error);
    void OnMoveEnd(Creature* mover, TransactionPtr);
    // The card may be null, as exploring doesn't have to turn one up.
    void TellFind(const Creature* finder, const ExploreResolution& resolution, const Card* found);
    // The owner is null for a peril that belongs to nobody.
    static Words WordsFor(const Card& peril, const Creature* owner, const Creature* challenger) {
        return {{Tag::format_perilcard_url, peril.AssetIdString()},
                {Tag::peril_owner, owner},
                {Tag::peril_challenger, challenger}};
    }
    void TellOfChallenge(const PerilChallenge& challenge, std::string_view key);
    void TellKingsPerils();

    FeedLedger _taxes;                            // until the line about the dawn
    std::vector<std::string> _kingsPerils;        // the kinds of their tiles, until he has laid the last
    // These pointers are only compared with the creature whose turn starts and never followed.
    std::vector<const Creature*> _announceBanes;  // until their first turn
};

BoardLines::BoardLines(StatusFeed& feed) : FeedLines(feed) {
    // Turns.

    On<BaseGame::Message::Start>([this]() {
        if (!BaseGame::Instance()->IsPrologue()) Announce("STATUSFEED_STARTGAME");
    });

    On<CreatureStats::Message::ChangeStats>([this](const CreatureStatsChange& change) {
        // Only income from the dawn is gathered here. It has to arrive before the day phase
        // starts, because that handler tells the sum and empties the ledger.
        if (change.ResourceChangeSource() == CreatureResourceChangeSource::DawnIncome)
            _taxes.Add(change.AffectedCreature(), change.Type(), change.Change());
    });

    On<TurnManager::Message::DayPhaseStart>([this](bool applyGameplayEffects) {
        // A phase that starts without its effects brings no income to report. The ledger is left
        // as it is.
        if (!applyGameplayEffects) return;
        // The exchange leaves an empty ledger behind, so the next dawn counts from nothing.
        Announce("STATUSFEED_DAWNTAXES", {{Tag::default_reward, std::exchange(_taxes, {}).Words()}});
        const King* king = BaseGame::Instance()->King();
        // There may be no King in the match, hence the test before his status is asked for.
        if (king && king->HasActiveStatus(SpecialStatusType::Corrupted))
            Announce("STATUSFEED_DAWNKINGMESSAGE");
    });

    On<TurnManager::Message::NightPhaseStart>([this](bool applyGameplayEffects) {
        if (!applyGameplayEffects) return;
        Announce("STATUSFEED_DUSKINCOME");
        // The line about income is told in the prologue too; the King's message is not.
        if (!BaseGame::Instance()->IsPrologue()) Announce("STATUSFEED_DUSKKINGMESSAGE");
    });

    On<Player::Message::CardDrawStarted>(
        [this](Player* drawer) { Tell("STATUSFEED_DRAWINGCARDS", drawer->Creature()); });
    On<Player::Message::CardDrawEnded>(
        [this](Player* drawer) { Tell("STATUSFEED_DRAWINGCARDSCOMPLETE", drawer->Creature()); });

    // A player whose turn ran out was probably away. The line tells him when he comes back.
    On<TimerManager::Message::TurnTimeUp>(
        [this](const Player* player) { Tell("STATUSFEED_TIMEUP", player->Creature()); });

    On<Deck::Message::RecycledAndShuffled>([this](CardType type) {
        using enum CardType;
        // The key is put together from the type's name: a name "Spell" gives
        // STATUSFEED_DECKSHUFFLED_SPELL. Decks of other types are shuffled without a line, so a
        // type added here also needs its own entry in the string table.
        if (type == Follower || type == Item || type == Treasure || type == Spell || type == Trickery)
            Announce("STATUSFEED_DECKSHUFFLED_" + Common::ToUpper(NameOf(type)));
    });

    // What the King and the players say.

    On<KingsDeclaration::Message::Begin>([this](KingsDeclaration* declaration) {
        // Only a double declaration leaves a choice to a player, and there may be no chooser to
        // name.
        if (declaration->Type() == KingsDecType::Double && declaration->KingsDecChooser())
            Announce("STATUSFEED_KINGHASCALLED", {Who(declaration->KingsDecChooser()->Creature())});
    });

    // The player whom the King had asked to choose has left the match, so there is no new declaration.
    On<KingsDeclaration::Message::Abort>([this](KingsDeclaration* declaration) {
        // If a choice had been made before the abort, saying that there is no declaration would be
        // wrong.
        if (declaration->Type() == KingsDecType::Double && !declaration->ChosenDeclaration())
            Announce("STATUSFEED_NEWKINGSDECLARATION_NONE");
    });

    // The newest line stays longest, so the declaration is told after the King's remark on it.
    On<KingsDeclaration::Message::Declare>([this](KingsDeclaration* declaration) {
        // The delayed line captures the chosen info rather than the declaration, so it doesn't
        // have to ask the declaration again later.
        if (const KingsDeclarationInfo* chosen = declaration->ChosenDeclaration())
            _feed.After(0, [this, chosen] {
                Announce("STATUSFEED_NEWKINGSDECLARATION", {{Tag::declaration_name, chosen}});
            });
    });

    On<Player::Message::AddCardToHand>([this](Player* receiver, Card*, CardDisplayState, CardSource source) {
        // Cards from any other source reach the hand without a line here.
        if (source == CardSource::King) Tell("STATUSFEED_KINGSGIFT", receiver->Creature());
    });

    On<PlayerChat::Message::ChatMessageReceived>(
        [this](PlayerId senderId, ChatMessage message, PlayerId targetId) {
            const Creature* speaker = BaseGame::Instance()->GetPlayer(senderId)->Creature();
            const Player* target = BaseGame::Instance()->GetPlayer(targetId);
            // A message need not be addressed to a player. The addressed creature is then null,
            // and the text is chosen without a second hero.
            const Creature* addressed = target ? target->Creature() : nullptr;
            const std::string key = ChatMessageCenter::GetLongStringTableId(
                message, *speaker->CreatureConfig(), addressed ? addressed->CreatureConfig() : nullptr);
            // The message is passed as a string table key inside the template, so it is the key
            // and not a finished text that goes into the line.
            Announce("CHAT_STATUSFEED_TEMPLATE",
                     {{Tag::chat_sender, speaker}, {Tag::chat_message, key}, Who(addressed)});
        });

    On<CreatureController::Message::VoiceOverPlayed>(
        [this](CreatureController* speaker, Hero* subject, const std::string& subtitleKey) {
            const Creature* addressed = subject ? subject->Creature() : nullptr;
            // A voice line without a subtitle has nothing that could be shown, so it is skipped.
            if (!subtitleKey.empty())
                Announce("CHAT_STATUSFEED_TEMPLATE", {{Tag::chat_sender, speaker->Creature()},
                                                      {Tag::chat_message, subtitleKey},
                                                      {Tag::hero_gender, addressed}});
        });

    InGameState::Events::PlayerLeft.Add(this, &BoardLines::OnPlayerLeft);

    // Tiles.

    On<Creature::Message::MoveEnd>(&BoardLines::OnMoveEnd);

    On<Tile::Message::SettlementCaptured>([this](Tile*, SettlementStateData* state) {
        // The owner is followed on the next line, so a capture without one has to stop here.
        if (!state->Owner) return Log::Warn("Localization assumes that only heroes can capture settlements");
        const Creature* taker = state->Owner->Creature();
        // A settlement that belonged to nobody has no loser to name. One taken from another hero
        // gets the line with both heroes.
        if (!state->PreviousOwner) return Tell("STATUSFEED_CAPTUREDSETTLEMENT", taker);
        Tell("STATUSFEED_CAPTUREDSETTLEMENTFROM",
             {{Tag::from_hero, state->PreviousOwner->Creature()}, {Tag::to_hero, taker}});
    });

    On<Tile::Message::SettlementTerrorised>([this](Tile* tile, SettlementStateData*, Creature* terroriser) {
        // Without a creature to name as the cause, no line is told.
        if (terroriser) Tell("STATUSFEED_TERRORIZEDSETTLEMENT", {{Tag::creature, terroriser}, At(tile)});
    });

    On<Tile::Message::SettlementUnterrorised>([this](Tile* tile, Creature* rescuer) {
        // The King's Guard is tested first and has a line of its own. A settlement freed by any
        // other creature, or by none, goes unmentioned.
        if (rescuer && rescuer->IsKingsGuard())
            TellOf({rescuer}, "STATUSFEED_KINGSGUARDRESCUEDSETTLEMENT", {At(tile)});
        else if (rescuer && rescuer->IsHero())
            Tell("STATUSFEED_RESCUEDSETTLEMENT", {Who(rescuer), At(tile)});
    });

    On<Tile::Message::SettlementFortified>([this](Tile* tile, Creature* fortifier) {
        if (fortifier) Tell("STATUSFEED_FORTIFIEDSETTLEMENT", {{Tag::creature, fortifier}, At(tile)});
    });

    On<Tile::Message::SpiritStoneSpawned>([this](Tile* tile, Creature* spawner) {
        // A stone that no hero has spawned is announced by its place alone, whether another
        // creature caused it or none did.
        if (spawner && spawner->IsHero())
            Tell("STATUSFEED_HEROSPAWNEDSPIRITSTONE", {Who(spawner), At(tile)});
        else
            Announce("STATUSFEED_SPIRITSTONESPAWNED", {At(tile)});
    });

    On<Tile::Message::SpiritStoneCollected>([this](Tile*, Creature* collector) {
        // Only the destruction by the King's Guard is told here; a hero who collects a stone gets
        // no line from this handler.
        if (collector->IsKingsGuard()) TellOf({collector}, "STATUSFEED_SPIRITSTONEDESTROYEDBYKINGSGUARD");
    });

    On<CreatureManager::Message::AddNPC>([this](NPC* npc) {
        // A Bane is only noted when it is added. Its line waits for its first turn.
        if (npc->IsBane()) _announceBanes.push_back(npc);
    });

    On<NPC::Message::StartTurn>([this](NPC* npc) {
        // The erase returns how many entries it removed. That is 1 at the Bane's first turn and 0
        // at later ones, so the line appears once.
        if (std::erase(_announceBanes, npc) > 0) TellOf({npc}, "STATUSFEED_BANESPAWNED");
    });

    // Tells a hero that a Bane has appeared on his tile in somebody else's turn. A hero who wakes one by
    // exploring has a line for that.
    On<TileEncounter::Message::Start>([this](TileEncounter* encounter) {
        const Creature* bane = encounter->Creature();
        // Encounters of other types, and those whose creature is missing or no Bane, are none of
        // this handler's business.
        if (encounter->EncounterType() != TileEncounterType::Spawn || !bane || !bane->IsBane()) return;
        const Tile* dungeon = BaseGame::Instance()->TileManager()->GetTile(encounter->EndPos());
        // Either the tile or a creature on it may be missing, and each null leads to no line.
        const Creature* finder = dungeon ? dungeon->GetCreature(bane) : nullptr;
        if (finder && finder->IsHero() && !finder->IsOnTurn()) Tell("STATUSFEED_BANESPAWNED_ON", finder);
    });

    // Dungeons and quests.

    On<ExploreManager::Message::Begin>(
        [this](Hero* explorer) { Tell("STATUSFEED_EXPLORING", explorer->Creature()); });
    On<ExploreManager::Message::End>(
        [this](Hero* explorer, const ExploreResolution& resolution, Card* found) {
            TellFind(explorer->Creature(), resolution, found);
        });

    On<QuestManager::Message::SpawnQuest>([this](Quest* quest) {
        // The line concerns only the local player's own clan quest, and only when the choice of
        // rumour was left to chance.
        if (quest->Player() == BaseGame::Instance()->LocalPlayer() &&
            quest->QuestInfo()->Type == QuestType::ClanQuest && Hud::IsRumourLeftToChance())
            Announce("STATUSFEED_QUESTBYLOT");
    });

    On<QuestManager::Message::EncounterQuest>([this](Quest* quest) {
        if (!quest->Player()) return;
        const Creature* quester = quest->Player()->Creature();
        const std::string& ownKey = quest->QuestInfo()->StatusFeedEncounterOverrideStringId;
        // A quest may bring its own text for the encounter. That one gets only the quester; the
        // general line also names the tile.
        if (!ownKey.empty()) return Tell(ownKey, quester);
        Tell("STATUSFEED_QUESTING", {Who(quester), At(quest->Tile())});
    });

    On<QuestManager::Message::CompleteQuest>([this](Quest* quest) {
        if (!quest->Player()) return;
        const Creature* quester = quest->Player()->Creature();
        // These words list what the quest has changed for the hero. The choice of line below
        // depends on whether there are any.
        const std::string changes = FeedWords::ChangesBy(quest->Resolution());
        const Words words{Who(quester), {Tag::default_reward, changes}};
        // The log calls neither a chance meeting nor a merchant a quest.
        const QuestType type = quest->QuestInfo()->Type;
        if (type == QuestType::Encounter || type == QuestType::Merchant)
            return Tell(changes.empty() ? "" : "STATUSFEED_ENCOUNTEREDWITH", words);
        // Without changes the outcome of the test is not looked at: even a failed test then gets
        // the plain line of completion.
        if (changes.empty()) return Tell("STATUSFEED_QUESTCOMPLETE", quester);
        const QuestOutcomeTestResult test = quest->Outcome()->TestResult;
        // An outcome that is neither a success nor a failure falls through to the neutral line,
        // which still lists the changes.
        Tell(test == QuestOutcomeTestResult::Success   ? "STATUSFEED_QUESTCOMPLETE_PASSED"
             : test == QuestOutcomeTestResult::Failure ? "STATUSFEED_QUESTCOMPLETE_FAILED"
                                                       : "STATUSFEED_QUESTCOMPLETE_WITH",
             words);
    });

    On<QuestManager::Message::CancelQuest>([this](Quest* quest) {
        Tell("STATUSFEED_QUESTGONE", {Who(quest->Player()->Creature()), At(quest->Tile())});
    });

    // Perils.

    On<Tile::Message::AddPeril>([this](Tile* tile, Peril* peril) {
        // A peril that belongs to nobody is not reported, and neither is one that is added while
        // the match isn't in play.
        if (!peril->Owner() || !IsMatchInPlay()) return;
        // The King's perils are only collected here; TellKingsPerils makes one line of them later.
        if (peril->Owner() == BaseGame::Instance()->King())
            return _kingsPerils.push_back(FeedWords::TypeOf(tile));
        const Creature* owner = peril->Owner()->Creature();
        // Perils are anonymous: only the player who laid one is told whose it is.
        const bool isOwn = owner == BaseGame::Instance()->LocalPlayer()->Creature();
        Tell(isOwn ? "STATUSFEED_PLAYEDPERIL_OWN" : "STATUSFEED_PLAYEDPERIL",
             {{Tag::peril_owner, owner}, {Tag::tile_name, FeedWords::TypeOf(tile)}});
    });

    // Either of these two events may come first after the King has laid his perils. The first
    // tells them and empties the list, so the second finds nothing to say.
    On<KingsEffects::Message::ApplySequenceComplete>([this] { TellKingsPerils(); });
    On<TurnManager::Message::TurnTakerEndTurn>([this]() { TellKingsPerils(); });

    On<PerilChallenge::Message::Start>(
        [this](PerilChallenge* challenge) { TellOfChallenge(*challenge, "STATUSFEED_HASENCOUNTEREDPERIL"); });

    On<PerilChallenge::Message::End>([this](PerilChallenge* challenge) {
        // A lost challenge is left to the handler of TakePerilEffect, which knows how the peril
        // was set off.
        if (challenge->Result() != PerilChallengeResult::Win) return;
        TellOfChallenge(*challenge, "STATUSFEED_HASESCAPEDPERIL");
        // When the hero arrived, a peril on a palace tile kept the line about entering from being
        // told. The check is repeated now that he has won, and speaks up if the peril has left the
        // tile.
        OnMoveEnd(challenge->Player()->Creature(), nullptr);
    });

    On<Player::Message::TakePerilEffect>([this](Creature* owner, Card* peril, Player* target) {
        const Creature* victim = target->Creature();
        // A player on turn has faced the peril and failed. One who suffers it outside his turn has
        // merely triggered it.
        Tell(target->IsOnTurn() ? "STATUSFEED_HASFAILEDPERIL" : "STATUSFEED_HASTRIGGEREDPERIL",
             WordsFor(*peril, owner, victim));
    });
}

void BoardLines::OnPlayerLeft(Player* leaver, VantleCommon::NetworkErrorCode error) {
    using enum VantleCommon::NetworkErrorCode;
    // There may be no player to go with the event, and the lines below are about him by name.
    if (!leaver) return;
    const Words words{{Tag::player, FeedWords::Literally(FullName(*leaver))}};
    // The newest line stays longest, so the one that tells what becomes of the hero comes last.
    if (HubParty::Instance().HasParty() && !BaseGame::Instance()->IsPublicMultiplayer())
        Announce("STATUSFEED_DISCONNECT_MEET_AGAIN", words);
    // Removal for idleness and leaving the room have lines of their own. Any other error is told
    // as a lost connection.
    Announce(error == PeerKickedAFK  ? "STATUSFEED_DISCONNECT_AFK"
             : error == PeerLeftRoom ? "STATUSFEED_DISCONNECT_LEFT"
                                     : "STATUSFEED_DISCONNECT_TIMEOUT",
             words);
}

// A hero who meets a peril at the gate may still be thrown out, so he hasn't entered the palace yet.
void BoardLines::OnMoveEnd(Creature* mover, TransactionPtr) {
    // The tile stays null for creatures other than heroes, which the condition below then rejects.
    const Tile* tile = mover->IsHero() ? mover->GetTile() : nullptr;
    // The position before the move decides whether this is an entry. A hero who goes from one
    // palace tile to another was inside already, so he isn't announced again.
    const bool wasInside = BaseGame::Instance()->TileManager()->IsInPalace(mover->LastPos(), true);
    if (tile && tile->Category() == TileCategory::Palace && !tile->HasPeril() && !wasInside)
        Tell("STATUSFEED_ENTEREDPALACE", mover);
}

void BoardLines::TellFind(const Creature* finder, const ExploreResolution& resolution, const Card* found) {
    const int amount = resolution.StatValue;
    switch (resolution.ResolutionType) {
        case ExploreResolutionType::Nothing: return Tell("STATUSFEED_EXPLOREFOUNDNOTHING", finder);
        case ExploreResolutionType::Bane: return Tell("STATUSFEED_AWOKENBANE", finder);
        case ExploreResolutionType::Portal: return Tell("STATUSFEED_PORTAL", finder);
        case ExploreResolutionType::Resource:
            // An amount of 0 or less would give a line about receiving nothing, so it is logged
            // instead.
            if (amount < 1) return Log::Warn("Invalid stat amount for resource reward from exploring");
            return Tell("STATUSFEED_RECEIVEDSOMETHING",
                        {Who(finder), Amount(amount), Kind(resolution.StatType, amount)});
        case ExploreResolutionType::Card:
            // The kind of card decides the text, so each card type brings its own key. Without a
            // card, or without an asset for its type, nothing is told.
            if (const CardTypeAsset* type = found ? GetCardTypeAsset(found->Type()) : nullptr)
                Tell(type->StatusFeedReceivedMessageStringTableId(), finder);
            return;
        // Kinds of result that are not listed above pass without a line.
        default: return;
    }
}

void BoardLines::TellOfChallenge(const PerilChallenge& challenge, std::string_view key) {
    const Creature* challenger = challenge.Player()->Creature();
    // The peril is tested because its card is needed for the words. Its owner may be missing, and
    // is then passed on as null.
    if (const Peril* peril = challenge.Peril())
        TellOf({challenger}, key,
               WordsFor(*peril->Card(), peril->Owner() ? peril->Owner()->Creature() : nullptr, challenger));
}

// The King lays many perils in a row. One line tells them all, or they would push everything else out of the
// feed.
void BoardLines::TellKingsPerils() {
    // The list is emptied before anything is told, so a second call finds nothing and returns at
    // the next line.
    const std::vector<std::string> laid = std::exchange(_kingsPerils, {});
    if (laid.empty()) return;
    // The palace's gates are several tile types with the same name, which the line gives once.
    std::vector<std::string> places;
    // Holds the translated names, not the types, because different types can look the same to the
    // reader.
    std::set<std::string, std::less<>> names;
    // The insertion succeeds only for a name that is new. Three gate types with one name and one
    // other tile give two places, although four perils were laid. The place itself is added as a
    // reference to the string table, not as the text compared here.
    for (const std::string& type : laid)
        if (names.emplace(VantleCommon::StringTable::Text(type)).second)
            places.push_back("<stringtableid=" + type + ">");
    // The number of perils chooses the line, not the number of places. Two perils on tiles of the
    // same name still get the line for several, with the amount 2 and a single name.
    Announce(laid.size() == 1 ? "STATUSFEED_PLAYEDPERIL" : "STATUSFEED_PLAYEDPERIL_SEVERAL",
             {Amount(int(laid.size())), {Tag::tile_name, Common::Join(", ", places)}});
}

}  // namespace

// The class is local to this source, so the feed gets its instance here and sees only the base
// type.
std::unique_ptr<FeedLines> MakeBoardLines(StatusFeed& feed) { return std::make_unique<BoardLines>(feed); }

}  // namespace Veskaran::QuorvelVantle
