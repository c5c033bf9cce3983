#include "client/hud/notices/comms/CommsEvents.h"

#include "assets/CardAssets.h"
#include "assets/GameDatabaseLookups.h"
#include "assets/LoadoutItemAsset.h"
#include "client/board/MapController.h"
#include "client/hud/feed/CardOutcome.h"
#include "client/hud/notices/comms/CommEntryController.h"
#include "client/hud/notices/comms/CommsController.h"
#include "client/hud/shelf/HudQueries.h"
#include "client/hud/tooltips/Names.h"
#include "client/hud/tooltips/TileToolTip.h"
#include "client/match/GameController.h"
#include "common/logging/Log.h"
#include "common/text/LetterCase.h"
#include "data/GameDatabase.h"
#include "engine/board/Tile.h"
#include "engine/board/TileEncounter.h"
#include "engine/board/TileStateData.h"
#include "engine/cards/Card.h"
#include "engine/cards/CardEffectEnums.h"
#include "engine/cards/ConsumableCardEffects.h"
#include "engine/combat/Combat.h"
#include "engine/combat/CombatEnums.h"
#include "engine/combat/CombatResult.h"
#include "engine/core/BaseGame.h"
#include "engine/core/GameConfig.h"
#include "engine/core/TurnManager.h"
#include "engine/core/players/Player.h"
#include "engine/core/players/PlayerManager.h"
#include "engine/creatures/Hero.h"
#include "engine/creatures/loadout/LoadoutItem.h"
#include "engine/creatures/stats/CreatureStats.h"
#include "engine/effects/PersistentEffect.h"
#include "engine/king/King.h"
#include "engine/king/KingsEffects.h"
#include "engine/quests/Quest.h"
#include "engine/quests/QuestInfo.h"
#include "engine/quests/QuestManager.h"
#include "localisation/QuorvelEngineExtensions.h"
#include "localisation/StringTable.h"

namespace Veskaran::QuorvelVantle {

using namespace QuorvelEngine;
using VantleCommon::StringTable;

namespace {

// Rivals begin nothing new for a moment, so that the player sees what they did to him, however fast they
// play.
void GiveMoment() { GameController::Instance()->GiveMoment(CommsController::OwnNewsSeconds); }

// Whether somebody else takes something from the player. Wounds from a fight are told with its outcome.
bool IsBlowToPlayer(const CreatureStatsChange& change) {
    using enum CreatureStatsType;
    const CreatureStatsType type = change.Type();
    const bool isWound =
        type == Health && (change.HealthChangeSource() == CreatureHealthChangeSource::Card ||
                           change.HealthChangeSource() == CreatureHealthChangeSource::LoadoutItem);
    const bool counts = isWound || type == Gold || type == Magic || type == Prestige || type == SpiritStones;
    const Creature* culprit = change.EffecterCreature();
    return counts && change.Change() < 0 && change.AffectsLocalPlayer() && culprit &&
           culprit != change.AffectedCreature();
}

std::string WordsOfLoss(CreatureStatsType type, int amount) {
    return StringTable::Text("COMMSTACK_LOSS", -amount, ToLocalizedString(type, amount));
}

}  // namespace

CommsEvents::CommsEvents(CommsController& stack) : _stack(stack) {
    ListenToFights();
    ListenToCards();
    ListenToBounties();
    ListenToBoard();
    ListenToQuests();
}

CommEntryController& CommsEvents::Tell(std::string_view message, Creature& first, Creature* second) {
    CommEntryController& entry = _stack.QueueUpNextCommEntry(_stack.GeneralMessageEntryTemplate);
    entry.MessageLabel->SetText(message);
    entry.InitFirstPlayerDetails(first);
    if (second) entry.InitSecondPlayerDetails(*second);
    return entry;
}

CommEntryController& CommsEvents::TellCard(std::string_view name, std::string_view meaning, Creature& source,
                                           Creature* target, bool hasTargetDied) {
    CommEntryController& entry = _stack.QueueUpNextCommEntry(_stack.CardMessageEntryTemplate);
    entry.MessageLabel->SetText(name);
    entry.MeaningLabel->SetPlayerText(meaning);
    entry.InitFirstPlayerDetails(source);
    if (target != &source) entry.InitSecondPlayerDetails(*target, hasTargetDied);
    return entry;
}

// Deaths and fights.

// A player who only defended himself may wonder why he pays, and gets a hint.
std::string CommsEvents::WordsForGuard(const Creature& fallen) {
    const CreatureStats& stats = *fallen.CreatureStats();
    const int price = stats.Toll.KillersPrestige;
    if (!fallen.IsKingsGuard() || price >= 0 || stats.Killer() != Hud::LocalCreature()) return "";
    const BaseGame& game = *BaseGame::Instance();
    _stack.SetGuardHintDue(!game.IsPrologue() && !game.LocalPlayer()->IsOnTurn());
    return StringTable::Text("COMMSTACK_GUARDKILLED", price);
}

void CommsEvents::ListenToFights() {
    // Keeps the leaver's name: by the time his hero dies, a computer player has taken the seat.
    On<PlayerManager::Message::ConvertPlayerToAI>([this](PlayerId seat) {
        if (const Player* leaver = BaseGame::Instance()->GetPlayer(seat))
            _leavers[seat] = PlayerName(*leaver);
    });

    On<Creature::Message::DeathBegin>([this](Creature* creature) {
        using Source = CreatureHealthChangeSource;
        const Source source = creature->CreatureStats()->HealthChangeSource();
        const bool isToldByAnother = source == Source::Combat || source == Source::Routed ||
                                     source == Source::Peril || source == Source::PalacePeril ||
                                     source == Source::Card;
        const bool isFighting = BaseGame::Instance()->Combat()->IsInCombat(creature);
        if (const std::string words = isFighting ? "" : WordsForGuard(*creature); !words.empty())
            Tell(words, *Hud::LocalCreature());
        if (!creature->IsHero() || isToldByAnother) return;
        const bool hasLeft = source == Source::Disconnect;
        CommEntryController& entry = _stack.QueueUpNextCommEntry(
            hasLeft ? _stack.HeroDisconnectEntryPanelTemplate : _stack.HeroDeathMessageEntryTemplate);
        entry.InitFirstPlayerDetails(*creature, !hasLeft);
        const std::string cause = "COMMSTACK_DEATH_" + Common::ToUpper(NameOf(source));
        if (StringTable::Instance()->HasText(cause)) entry.MessageLabel->SetText(cause);
        if (hasLeft)
            entry.MeaningLabel->SetPlayerText(StringTable::Text(
                "UI_HERO_COMMS_ABANDONED", _leavers[creature->Hero()->Player()->Info().Id]));
    });

    On<Combat::Message::End>([this](CombatResult* result) {
        CommEntryController& entry = _stack.QueueUpNextCommEntry(_stack.CombatMessageEntryTemplate);
        entry.InitFirstPlayerDetails(*result->Attacker()->RealCreature(),
                                     result->WasCreatureKilled(CombatRole::Attacker));
        entry.InitSecondPlayerDetails(*result->Defender()->RealCreature(),
                                      result->WasCreatureKilled(CombatRole::Defender));
        const Creature* local = Hud::LocalCreature();
        BaseCreature* opponent = result->Opponent(local);
        if (const std::string price = opponent ? WordsForGuard(*opponent->RealCreature()) : "";
            !price.empty())
            entry.MessageLabel->SetText(price);
        else if (result->GetResult(CombatRole::Defender) == CombatantResult::Routed)
            entry.MessageLabel->SetText("COMMSTACK_CORNERED");
        else if (opponent && result->GetHealthLost(local) > 0)
            entry.MessageLabel->SetText(
                StringTable::Text("COMMSTACK_WOUNDS", -result->GetHealthLost(local),
                                  std::string(ToLocalizedString(CreatureStatsType::Health))));
        if (BaseGame::Instance()->Combat()->LocalPlayerInCombat()) GiveMoment();
    });
}

// Cards, and what they take.

void CommsEvents::TellLoss(const CreatureStatsChange& loss) {
    Tell(WordsOfLoss(loss.Type(), -loss.Change()), *loss.EffecterCreature(), loss.AffectedCreature());
}

void CommsEvents::TellLostCard(Creature& taker, const Card& lost) {
    const CardAsset* asset = GetCardAsset(&lost);
    if (!asset) return;
    Tell(StringTable::Text("COMMSTACK_LOSS", -1, asset->LocalizedName()), taker, Hud::LocalCreature());
    GiveMoment();
}

void CommsEvents::ListenToCards() {
    // In the player's own turn the camera stays with him, so he wouldn't see what a rival plays elsewhere.
    On<Player::Message::PlayCardOnTile>([this](ITurnTaker* from, Card* played, Tile* tile) {
        const Player* rival = from->AsPlayer();
        Creature* user = from->Creature();
        const CardAsset* asset = GetCardAsset(played);
        if (!rival || rival == BaseGame::Instance()->LocalPlayer() || !asset ||
            user->IsConcealedToLocalPlayer())
            return;
        const Hero* owner = tile->SettlementOwner();
        TellCard(asset->LocalizedName(), CardOutcome::TellOnTile(*played, *user, *tile), *user,
                 owner ? owner->Creature() : user);
        if (owner && owner->Creature() == Hud::LocalCreature()) GiveMoment();
    });

    On<ConsumableCardEffects::Message::CardPlayed>([this](PlayedCardData* played) {
        const CardAsset* asset = GetCardAsset(played->Card);
        if (!asset)
            return Log::Error(
                "Played Card with Card AssetId {0} does not match a Card Asset, or a Palace Peril Card "
                "Asset!",
                played->Card->AssetIdString());
        // A peril that belongs to nobody has no source.
        Creature *source = played->SourceCreature(), *target = played->TargetCreature();
        if (!source) source = target;
        if (!source) return;

        // The player may also have lost something by a card that a rival plays on nobody or on himself.
        Creature* local = Hud::LocalCreature();
        const bool isForOthers = target && target != source && target != local;
        const bool hasNoticeOfItsOwn = asset->EffectConfig == "Pact";
        std::map<CreatureStatsType, int> losses;
        for (const CreatureStatsChange& change : played->Changes) {
            if (!IsBlowToPlayer(change)) continue;
            if (isForOthers || hasNoticeOfItsOwn)
                TellLoss(change);
            else
                losses[change.Type()] -= change.Change();
        }
        if (hasNoticeOfItsOwn) return;

        std::string untold;
        for (const auto& [stat, amount] : losses)
            if (target != local || !CardOutcome::TellsLoss(*played, stat, amount))
                untold += " " + WordsOfLoss(stat, amount);
        Creature* sufferer = !untold.empty() ? local : target ? target : source;
        TellCard(asset->LocalizedName() + untold, CardOutcome::Tell(*played), *source, sufferer,
                 sufferer == target && played->CardEffectResult == CardEffectResult::TargetDied);
    });

    // Tells of effects that strike long after their card was played, such as a rival's follower who poisons
    // everybody near, or a fever that kills days later.
    On<PersistentEffect::Message::RecurringEffectTriggered>([this](PersistentEffect* effect,
                                                                   Creature* affected, Creature* source) {
        if (!affected || !source || source == affected) return;
        const CreatureStats& stats = *affected->CreatureStats();
        const bool kills =
            affected->IsHero() && stats.IsDead() && effect->Card() && effect->Card() == stats.KillingCard();
        const bool harms = affected == Hud::LocalCreature() &&
                           (effect->Type() == PersistentEffectType::OpponentSpecialStatusEndTurnEffect ||
                            effect->SimpleEffectType() == SimplePersistentEffectType::CombatPoison);
        if (!kills && !harms) return;
        const std::string meaning = CardOutcome::TellAgain(*effect, *source, *affected);
        if (const Card* card = effect->Card()) {
            if (const CardAsset* asset = GetCardAsset(card))
                TellCard(asset->LocalizedName(), meaning, *source, affected, kills);
        } else if (const auto* asset =
                       GameDatabase::Lookup<LoadoutItemAsset>(effect->LoadoutItem()->AssetId)) {
            TellCard(asset->LocalizedName(), meaning, *source, affected);
        }
        if (harms) GiveMoment();
    });

    On<CreatureStats::Message::ChangeStats>([this](const CreatureStatsChange& change) {
        const bool isDusk = change.ResourceChangeSource() == CreatureResourceChangeSource::DuskReset;
        Creature* hero = change.AffectedCreature();
        if (isDusk && change.Change() < 0 && hero == Hud::LocalCreature())
            TellCard(WordsOfLoss(change.Type(), -change.Change()),
                     StringTable::Text("UI_PLAYER_AT_DUSK_EFFECT"), *hero, hero);
        if (!IsBlowToPlayer(change)) return;
        if (!CardAtWork::IsCauseOf(change)) TellLoss(change);
        GiveMoment();
    });

    On<Player::Message::StealCardFromPlayer>([this](Player* thief, Card* stolen, Player* victim) {
        if (victim == BaseGame::Instance()->LocalPlayer()) TellLostCard(*thief->Creature(), *stolen);
    });

    // Names the card that a declaration of the King takes, since the declaration doesn't. What a played card
    // takes is seen leaving the shelf.
    On<Creature::Message::UnequipCard>([this](Creature* wearer, Card* lost) {
        King* king = BaseGame::Instance()->King();
        if (king && king->Effects()->IsEquippingEffect() && wearer == Hud::LocalCreature())
            TellLostCard(*king, *lost);
    });

    // A clingy card comes to a hero by itself, and nobody wants it, so the player is told.
    On<Creature::Message::EquipCard>([this](Creature* wearer, Card* gained) {
        const CardAsset* asset = GetCardAsset(gained);
        if (asset && wearer == Hud::LocalCreature() && gained->Clingy())
            Tell(StringTable::Text("COMMSTACK_LOSS", "+1", asset->LocalizedName()), *wearer);
    });
}

// Bounties and stones.

void CommsEvents::ListenToBounties() {
    On<Hero::Message::ClaimBounty>([this](Hero* hero, Hero* killer) {
        Tell("COMMSTACK_CLAIMBOUNTY", *killer->Creature(), hero->Creature());
    });

    On<Hero::Message::JusticeBounty>([this](Hero* hero) {
        if (King* king = BaseGame::Instance()->King())
            Tell("COMMSTACK_JUSTICEBOUNTY", *king, hero->Creature());
    });

    On<Hero::Message::ClearBounty>([this](Hero* hero) {
        // A player who has left gets only one entry, about his departure.
        Creature& wanted = *hero->Creature();
        if (Creature* hunter = Hud::UnpaidHunter(wanted))
            TellCard(StringTable::Text("COMMSTACK_BOUNTYUNPAID"),
                     StringTable::Text("COMMSTACK_BOUNTYUNPAID_WHY"), *hunter, &wanted);
        else if (wanted.CreatureStats()->HealthChangeSource() != CreatureHealthChangeSource::Disconnect)
            Tell("COMMSTACK_CLEARBOUNTY", wanted);
    });

    On<CreatureStats::Message::ChangeSpiritStones>([this](const CreatureStatsChange& change) {
        if (change.Change() <= 0) return;
        Creature& finder = *change.AffectedCreature();
        const int stones = finder.CreatureStats()->SpiritStones();
        const int needed = BaseGame::Instance()->Config()->SpiritStonesToBanishKing;
        Tell(stones > needed ? "COMMSTACK_MORESPIRITSTONES"
                             : StringTable::Text("COMMSTACK_GAINEDSPIRITSTONE", stones, needed),
             finder);
    });
}

// The board.

void CommsEvents::TellLostSettlement(const Tile& lost, Creature& taker) {
    TellCard(
        StringTable::Text("COMMSTACK_SETTLEMENTLOST"),
        StringTable::Text("COMMSTACK_SETTLEMENTLOST_NAME", MapController::Instance()->GetTileName(&lost)),
        taker, Hud::LocalCreature())
        .SetPlace(lost.MapPos());
}

void CommsEvents::ListenToBoard() {
    // Only settlements that the player loses are told.
    On<Tile::Message::SettlementCaptured>([this](Tile* tile, SettlementStateData* state) {
        if (!state->Owner || state->PreviousOwner != BaseGame::Instance()->LocalPlayer()->Hero()) return;
        TellLostSettlement(*tile, *state->Owner->Creature());
        GiveMoment();
    });

    On<Tile::Message::SettlementTerrorised>(
        [this](Tile* tile, SettlementStateData* state, Creature* terroriser) {
            const Creature* local = Hud::LocalCreature();
            if (terroriser && local && state->PreviousOwner == local->Hero())
                TellLostSettlement(*tile, *terroriser);
        });

    // Some characters come to their tile only at the next dawn or dusk. A hero who gets there earlier is told
    // when.
    On<TileEncounter::Message::End>([this](TileEncounter* encounter) {
        Creature* hero = Hud::LocalCreature();
        const Tile* tile = hero ? hero->GetTile() : nullptr;
        if (encounter->EncounterType() != TileEncounterType::ActiveMove || encounter->Creature() != hero ||
            !tile)
            return;
        const TileFacts facts = TileFacts::Of(*tile);
        if (facts.Merchant || facts.SpawnTag == SecretEncounterSpawnTag::None) return;
        const bool isDay = BaseGame::Instance()->TurnManager()->CurrentPhase() == PhaseType::Day;
        const std::string key = "TOOLTIP_SECRETENCOUNTERPENDING_" + Common::ToUpper(NameOf(facts.SpawnTag)) +
                                (isDay ? "_DUSK" : "_DAWN");
        TellCard(MapController::Instance()->GetTileName(tile), StringTable::Text(key), *hero, hero);
    });
}

// Quests.

void CommsEvents::TellJournal(const Quest& quest, std::string_view message) {
    const QuestType type = quest.QuestInfo()->Type;
    if (quest.Player() != BaseGame::Instance()->LocalPlayer() ||
        (type != QuestType::ClanQuest && type != QuestType::RotQuest))
        return;
    CommEntryController& entry = _stack.QueueUpNextCommEntry(_stack.JournalUpdatedEntryTemplate);
    entry.InitJournalUpdate();
    entry.MessageLabel->SetText(message);
    _stack.JournalEntryUpdatedSound.PlayOneShot();
}

void CommsEvents::ListenToQuests() {
    On<QuestManager::Message::SpawnQuest>([this](Quest* quest) {
        TellJournal(*quest, Hud::IsRumourLeftToChance() ? "UI_JOURNAL_RUMOUR_BY_LOT" : "UI_JOURNAL_UPDATED");
    });

    On<QuestManager::Message::CompleteQuest>([this](Quest* quest) {
        const bool isLast = quest->QuestInfo()->Tier == QuestManager::Config().QuestTierCount;
        TellJournal(*quest, isLast ? "UI_JOURNAL_LAST_QUEST_DONE" : "UI_JOURNAL_QUEST_DONE");
    });

    On<QuestManager::Message::CancelQuest>(
        [this](Quest* quest) { TellJournal(*quest, "UI_JOURNAL_QUEST_GONE"); });
}

}  // namespace Veskaran::QuorvelVantle
