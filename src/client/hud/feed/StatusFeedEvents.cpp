#include "client/hud/feed/StatusFeedEvents.h"

#include <algorithm>
#include <limits>
#include <set>

#include "assets/CardAssets.h"
#include "assets/GameDatabaseLookups.h"
#include "client/creatures/CreatureController.h"
#include "client/creatures/HeroController.h"
#include "client/hud/feed/CardOutcome.h"
#include "client/hud/feed/FeedWords.h"
#include "client/hud/feed/StatusFeed.h"
#include "client/hud/shelf/HudQueries.h"
#include "client/hud/tooltips/Names.h"
#include "client/match/timer/TimerManager.h"
#include "client/session/FrontendLobby.h"
#include "common/core/Time.h"
#include "common/logging/Log.h"
#include "common/text/LetterCase.h"
#include "common/text/Text.h"
#include "common/util/ListExtensions.h"
#include "data/GameDatabase.h"
#include "engine/board/ExploreManager.h"
#include "engine/board/Tile.h"
#include "engine/board/TileEncounter.h"
#include "engine/board/TileManager.h"
#include "engine/board/TileStateData.h"
#include "engine/cards/CardEffectEnums.h"
#include "engine/cards/ConsumableCardEffects.h"
#include "engine/cards/Deck.h"
#include "engine/cards/DeckManager.h"
#include "engine/combat/Combat.h"
#include "engine/combat/CombatResult.h"
#include "engine/combat/Peril.h"
#include "engine/combat/PerilChallenge.h"
#include "engine/core/BaseGame.h"
#include "engine/core/GameMessages.h"
#include "engine/core/TurnManager.h"
#include "engine/core/players/Player.h"
#include "engine/creatures/CreatureManager.h"
#include "engine/creatures/Hero.h"
#include "engine/creatures/loadout/LoadoutItem.h"
#include "engine/creatures/stats/CreatureStats.h"
#include "engine/effects/PersistentEffect.h"
#include "engine/effects/SpecialStatusManager.h"
#include "engine/effects/StatusEffect.h"
#include "engine/effects/StatusEffectManager.h"
#include "engine/effects/kinds/Bounty.h"
#include "engine/effects/kinds/RotStatuses.h"
#include "engine/effects/kinds/Stealth.h"
#include "engine/effects/pacts/HeroPactManager.h"
#include "engine/king/King.h"
#include "engine/king/KingsDeclaration.h"
#include "engine/king/KingsDeclarationInfo.h"
#include "engine/king/KingsDeclarationManager.h"
#include "engine/king/KingsEffects.h"
#include "engine/quests/Quest.h"
#include "engine/quests/QuestInfo.h"
#include "engine/quests/QuestManager.h"
#include "localisation/StringTable.h"
#include "net/PlayerChat.h"
#include "net/session/states/InGameState.h"

namespace Veskaran::QuorvelVantle {

using namespace QuorvelEngine;
using FeedWords::Of;

namespace {

using Tag = GameLocalization::ReplacementKey;

constexpr float OneDeed = 1;  // second, in which a power may show several times

const CardAsset* AssetOfCard(const Card* card) {
    return card ? GameDatabase::Lookup<CardAsset>(GameDatabaseAssetId(card->AssetIdString())) : nullptr;
}

bool IsMatchInPlay() { return BaseGame::Instance()->State() == QuorvelEngine::GameState::Play; }

// The key of the line that tells how a fight has ended, or "" if no line does.
std::string_view KeyOfOutcome(const CombatResult& result) {
    using enum CombatantResult;
    switch (result.GetResult(CombatRole::Attacker)) {
        case Win: return "STATUSFEED_HASDEFEATED";
        case Lose:
        case PushedBack: return "STATUSFEED_WASDEFEATEDBY";
        case Defeat: return "STATUSFEED_WASSLAINBY";
        case Victory:
            return result.GetResult(CombatRole::Defender) == Routed ? "STATUSFEED_HASROUTED"
                                                                    : "STATUSFEED_HASSLAIN";
        case Undecided: return "STATUSFEED_COMBATDRAW";
        case BothDead: return "STATUSFEED_COMBATMUTUALDEATH";
        default: return "";
    }
}

bool BringsRot(const LoadoutItemEffect& effect) {
    return effect.InstantStatsType == CreatureStatsType::Rot && effect.InstantStatsChangeAmount > 0;
}

bool Costs(const LoadoutItemEffect& effect, CreatureStatsType type) {
    return effect.StatusEffectConfig &&
           std::ranges::any_of(effect.StatusEffectConfig->PeriodicStatChanges, [&](const auto& change) {
               return change.StatsType == type && change.StatsAmount < 0;
           });
}

// The card that kept the defender in place although he was struck harder than the attacker, or null.
const Card* AnchorOf(const CombatResult& result) {
    const bool isHeld =
        result.GetResult(CombatRole::Attacker) == CombatantResult::Lose &&
        result.GetDamageTaken(CombatRole::Defender) > result.GetDamageTaken(CombatRole::Attacker);
    if (isHeld)
        for (const StatusEffect* effect : result.Defender()->StatusEffectManager()->StatusEffects())
            if (effect->SimpleEffectType() == SimplePersistentEffectType::NeverRetreat) return effect->Card();
    return nullptr;
}

// The owner is null for a peril that belongs to nobody.
LineReplacements PerilWords(const Card& peril, const Creature* owner, const Creature* challenger) {
    return {{Tag::format_perilcard_url, peril.AssetIdString()},
            {Tag::peril_owner, owner ? Of(owner) : ""},
            {Tag::peril_challenger, Of(challenger)}};
}

}  // namespace

StatusFeedEvents::StatusFeedEvents(StatusFeed& feed) : _feed(feed) {
    using Self = StatusFeedEvents;
    On<HeroController::Message::HeroPowerActivated>(&Self::OnHeroPowerActivated);
    On<Hero::Message::HeroPowerActivated>(&Self::OnHeroPowerActivated);
    On<Creature::Message::MoveEnd>(&Self::OnMoveEnd);
    InGameState::Events::PlayerLeft.Add(this, &Self::OnPlayerLeft);
    ListenToCards();
    ListenToQuests();
    ListenToFights();
    ListenToBoard();
    ListenToCreatures();
    ListenToKing();
    ListenToSpeech();
}

void StatusFeedEvents::Tell(Creature* subject, std::string_view key) {
    _feed.ShowLine({subject}, key, {{Tag::hero, Of(subject)}});
}

void StatusFeedEvents::Announce(Creature* subject, std::string_view key) {
    _feed.ShowLine({}, key, {{Tag::hero, Of(subject)}});
}

// The match and its cards.

void StatusFeedEvents::TellLostCards() {
    for (const auto& [loser, lost, slotIndex] : std::exchange(_lostCards, {}))
        _feed.ShowLine({loser},
                       lost->Type() == CardType::Follower ? "STATUSFEED_LOSTFOLLOWER" : "STATUSFEED_LOSTITEM",
                       {{Tag::hero, Of(loser)}, {Tag::card, Of(lost)}});
}

// Returns whether this use of the hero's power has just been told, and notes that it is told now. One use may
// have several effects, and all uses in one fight count as one.
bool StatusFeedEvents::WasPowerTold(const Hero* hero) {
    const bool isTold = std::exchange(_toldPowerOf, hero) == hero && Time::ScaledTime() < _powerToldUntil;
    const bool isFighting = BaseGame::Instance()->Combat()->IsInCombat(hero->Creature());
    _powerToldUntil = isFighting ? std::numeric_limits<float>::infinity() : Time::ScaledTime() + OneDeed;
    return isTold;
}

void StatusFeedEvents::OnHeroPowerActivated(Hero* hero) {
    if (Hud::IsDiscount(hero->HeroPower()) || WasPowerTold(hero)) return;
    if (const LoadoutItem* power = hero->HeroPower())
        _feed.ShowLine({hero->Creature()}, "STATUSFEED_HEROPOWER",
                       {{Tag::from_creature, Of(hero->Creature())}, {Tag::card, Of(power)}});
}

void StatusFeedEvents::ListenToCards() {
    On<TurnManager::Message::DayPhaseStart>([this](bool applyGameplayEffects) {
        if (!applyGameplayEffects) return;
        _feed.ShowLine({}, "STATUSFEED_DAWNINCOME");
        const King* king = BaseGame::Instance()->King();
        if (king && king->HasActiveStatus(SpecialStatusType::Corrupted))
            _feed.ShowLine({}, "STATUSFEED_DAWNKINGMESSAGE");
    });

    On<TurnManager::Message::NightPhaseStart>([this](bool applyGameplayEffects) {
        if (!applyGameplayEffects) return;
        _feed.ShowLine({}, "STATUSFEED_DUSKINCOME");
        if (!BaseGame::Instance()->IsPrologue()) _feed.ShowLine({}, "STATUSFEED_DUSKKINGMESSAGE");
    });

    On<BaseGame::Message::Start>([this](TransactionPtr) {
        if (!BaseGame::Instance()->IsPrologue()) _feed.ShowLine({}, "STATUSFEED_STARTGAME");
    });

    On<Player::Message::CardDrawStarted>(
        [this](Player* drawer) { Tell(drawer->Creature(), "STATUSFEED_DRAWINGCARDS"); });

    On<Player::Message::CardDrawEnded>(
        [this](Player* drawer) { Tell(drawer->Creature(), "STATUSFEED_DRAWINGCARDSCOMPLETE"); });

    // A player whose turn ran out was probably away. The line tells him when he comes back.
    On<TimerManager::Message::TurnTimeUp>(
        [this](const Player* player) { Tell(player->Creature(), "STATUSFEED_TIMEUP"); });

    On<Creature::Message::EquipCard>([this](Creature* wearer, Card* equipped, int slotIndex, TransactionPtr) {
        if (!wearer->IsHero()) return;
        const bool isFollower = equipped->Type() == CardType::Follower;
        // A card that was replaced in its slot isn't told as lost.
        std::erase_if(_lostCards, [&](const LostCard& left) {
            return left.Loser == wearer && left.SlotIndex == slotIndex &&
                   (left.Lost->Type() == CardType::Follower) == isFollower;
        });
        // A fickle card changes its owner by itself, so its line doesn't say that the hero has chosen it.
        const std::string arrival = "STATUSFEED_FICKLECARDCAME_" + Common::ToUpper(equipped->AssetIdString());
        _feed.ShowLine({wearer},
                       VantleCommon::StringTable::Instance()->HasText(arrival) ? arrival
                       : isFollower                                            ? "STATUSFEED_RECRUITCARD"
                                                                               : "STATUSFEED_EQUIPCARD",
                       {{Tag::hero, Of(wearer)}, {Tag::card, Of(equipped)}});
    });

    On<Creature::Message::UnequipCard>([this](Creature* wearer, Card* lost,
                                              UnequippedCardDestination destination, int slotIndex,
                                              TransactionPtr) {
        const bool isLost = destination == UnequippedCardDestination::Discarded ||
                            destination == UnequippedCardDestination::Stolen;
        if (!isLost || !wearer->IsHero() || lost == std::exchange(_fallenSquire, nullptr)) return;
        if (_lostCards.empty()) _feed.After(0, [this] { TellLostCards(); });
        _lostCards.push_back({wearer, lost, slotIndex});
    });

    // Cards in a hand are secret, so only the player who loses them is told which they were.
    On<ConsumableCardEffects::Message::CardPlayed>([this](PlayedCardData* played, TransactionPtr,
                                                          TransactionPtr) {
        for (const auto& [key, words] : CardOutcome::ResultsOf(*played))
            _feed.ShowLine({played->TargetCreature()}, key, words);
        const BaseGame& game = *BaseGame::Instance();
        Creature* victim = played->TargetCreature();
        if (!victim || victim != game.LocalPlayer()->Creature() || victim == played->SourceCreature()) return;
        for (const PrecalculatedEffect& effect : played->PrecalculatedEffects) {
            const CardEffectType type = effect.CardEffect.Type;
            if ((type != CardEffectType::LoseCards && type != CardEffectType::StealCards) ||
                effect.FailedRequirementType != CardEffectRequirementType::None || !effect.CardInstanceIds)
                continue;
            for (const InstanceId id : *effect.CardInstanceIds)
                if (const Card* lost = game.DeckManager()->GetCardByInstanceId(id))
                    _feed.ShowLine({victim}, "STATUSFEED_LOSTCARD",
                                   {{Tag::hero, Of(victim)}, {Tag::card, Of(lost)}});
        }
    });

    On<Player::Message::PlayCardOnCreature>(
        [this](ITurnTaker* from, Card* played, Creature* target, TransactionPtr) {
            Creature* user = from->Creature();
            LineReplacements words = CardOutcome::WhoToWhom(*user, *target);
            words.push_back({Tag::card, Of(played)});
            _lastPlayed = played;
            _feed.ShowLine({user, target}, CardOutcome::LineOf(*played, *target), words);
        });

    On<Player::Message::PlayCardOnTile>([this](ITurnTaker* from, Card* played, Tile* tile, TransactionPtr) {
        if (const CardAsset* asset = AssetOfCard(played))
            _feed.ShowLine({from->Creature()}, asset->StatusFeedPlayedToTileStringTableId(),
                           {{Tag::from_creature, Of(from->Creature())},
                            {Tag::tile_name, Of(tile)},
                            {Tag::card, Of(played)}});
    });

    On<PersistentEffect::Message::RecurringEffectTriggered>(
        [this](PersistentEffect* effect, Creature* affected, Creature* source) {
            if (!affected) return;
            // Only one ring has a recurring effect on other heroes, and this line is written for it.
            if (source && effect->LoadoutItem())
                return _feed.ShowLine({source, affected}, "STATUSFEED_SHAKEN",
                                      {{Tag::from_creature, Of(source)},
                                       {Tag::to_creature, Of(affected)},
                                       {Tag::card, Of(effect->LoadoutItem())}});
            const CardAsset* asset = AssetOfCard(effect->Card());
            if (!asset) return;
            // An effect that leads its victim astray names the victim as its source. The line names who
            // played the card.
            if (const auto* status = dynamic_cast<const StatusEffect*>(effect);
                status && status->CardSourceCreature())
                source = status->CardSourceCreature();
            _feed.ShowLine({affected}, asset->StatusFeedRecurringEffectStringTableId(),
                           {{Tag::from_creature, source ? Of(source) : ""},
                            {Tag::to_creature, Of(affected)},
                            {Tag::card, Of(effect->Card())}});
        });

    On<Deck::Message::RecycledAndShuffled>([this](CardType type) {
        using enum CardType;
        if (type == Follower || type == Item || type == Treasure || type == Spell || type == Trickery)
            _feed.ShowLine({}, "STATUSFEED_DECKSHUFFLED_" + Common::ToUpper(NameOf(type)));
    });

    On<Creature::Message::FickleCardLeft>([this](Creature*, Card* fickle) {
        _feed.ShowLine({}, "STATUSFEED_FICKLECARDLEFT_" + Common::ToUpper(fickle->AssetIdString()),
                       {{Tag::card, Of(fickle)}});
    });

    On<Player::Message::StealCardFromPlayer>([this](Player* thief, Card*, Player* victim) {
        const LoadoutItem* power = thief->Hero()->HeroPower();
        if (!power || power->AssetId != GameDatabaseAssetId("POW09")) return;
        _feed.ShowLine(
            {thief->Creature(), victim->Creature()}, "STATUSFEED_PICKPOCKET",
            {{Tag::from_creature, Of(thief->Creature())}, {Tag::to_creature, Of(victim->Creature())}});
    });
}

// Exploring and quests.

void StatusFeedEvents::ListenToQuests() {
    On<ExploreManager::Message::Begin>(
        [this](Hero* explorer, const std::vector<ExploreOutcome>&, TransactionPtr) {
            Tell(explorer->Creature(), "STATUSFEED_EXPLORING");
        });

    On<ExploreManager::Message::End>(
        [this](Hero* explorer, const ExploreResolution& resolution, Card* found, TransactionPtr) {
            Creature* finder = explorer->Creature();
            switch (resolution.ResolutionType) {
                case ExploreResolutionType::Nothing: return Tell(finder, "STATUSFEED_EXPLOREFOUNDNOTHING");
                case ExploreResolutionType::Bane: return Tell(finder, "STATUSFEED_AWOKENBANE");
                case ExploreResolutionType::Portal: return Tell(finder, "STATUSFEED_PORTAL");
                case ExploreResolutionType::Resource:
                    if (resolution.StatValue < 1)
                        return Log::Warn("Invalid stat amount for resource reward from exploring");
                    return _feed.ShowLine({finder}, "STATUSFEED_RECEIVEDSOMETHING",
                                          {{Tag::hero, Of(finder)},
                                           {Tag::stat_amount, std::to_string(resolution.StatValue)},
                                           {Tag::stat_type, Of(resolution.StatType, resolution.StatValue)}});
                case ExploreResolutionType::Card:
                    if (const CardTypeAsset* type = found ? GetCardTypeAsset(found->Type()) : nullptr)
                        Tell(finder, type->StatusFeedReceivedMessageStringTableId());
                    return;
                default: return;
            }
        });

    On<QuestManager::Message::SpawnQuest>([this](Quest* quest, TransactionPtr) {
        if (quest->Player() == BaseGame::Instance()->LocalPlayer() &&
            quest->QuestInfo()->Type == QuestType::ClanQuest && Hud::IsRumourLeftToChance())
            _feed.ShowLine({}, "STATUSFEED_QUESTBYLOT");
    });

    On<QuestManager::Message::EncounterQuest>([this](Quest* quest) {
        if (!quest->Player()) return;
        Creature* quester = quest->Player()->Creature();
        const std::string& ownKey = quest->QuestInfo()->StatusFeedEncounterOverrideStringId;
        if (!ownKey.empty()) return Tell(quester, ownKey);
        _feed.ShowLine({quester}, "STATUSFEED_QUESTING",
                       {{Tag::hero, Of(quester)}, {Tag::tile_name, Of(quest->Tile())}});
    });

    On<QuestManager::Message::CompleteQuest>([this](Quest* quest) {
        const QuestType type = quest->QuestInfo()->Type;
        const bool isQuest = type != QuestType::Encounter && type != QuestType::Merchant;
        if (!quest->Player() || !isQuest) return;
        Creature* quester = quest->Player()->Creature();
        const std::string changes = FeedWords::ChangesBy(quest->Resolution());
        if (changes.empty()) return Tell(quester, "STATUSFEED_QUESTCOMPLETE");
        const QuestOutcomeTestResult test = quest->Outcome()->TestResult;
        _feed.ShowLine({quester},
                       test == QuestOutcomeTestResult::Success   ? "STATUSFEED_QUESTCOMPLETE_PASSED"
                       : test == QuestOutcomeTestResult::Failure ? "STATUSFEED_QUESTCOMPLETE_FAILED"
                                                                 : "STATUSFEED_QUESTCOMPLETE_WITH",
                       {{Tag::hero, Of(quester)}, {Tag::default_reward, changes}});
    });
}

// Combat and perils. The feed opens no tooltips over a fight or peril of the local player.

void StatusFeedEvents::TellOutcome(const CombatResult& result) {
    LineReplacements words{{Tag::from_creature, Of(result.Attacker())},
                           {Tag::to_creature, Of(result.Defender())}};
    if (const Card* anchor = AnchorOf(result)) words.push_back({Tag::card, Of(anchor)});
    _feed.ShowLine({}, KeyOfOutcome(result), words);
}

void StatusFeedEvents::TellOfChallenge(const PerilChallenge& challenge, std::string_view key) {
    const Peril* peril = challenge.Peril();
    if (!peril) return;
    Creature* challenger = challenge.Player()->Creature();
    _feed.ShowLine(
        {challenger}, key,
        PerilWords(*peril->Card(), peril->Owner() ? peril->Owner()->Creature() : nullptr, challenger));
}

// The King lays many perils in a row. One line tells them all, or they would push everything else out of the
// feed.
void StatusFeedEvents::TellKingsPerils() {
    const std::vector<std::string> laid = std::exchange(_kingsPerils, {});
    if (laid.empty()) return;
    // The palace's gates are several tile types with the same name, which the line gives once.
    std::vector<std::string> places;
    std::set<std::string, std::less<>> names;
    for (const std::string& type : laid)
        if (names.emplace(VantleCommon::StringTable::Text(type)).second)
            places.push_back("<stringtableid=" + type + ">");
    _feed.ShowLine(
        {}, laid.size() == 1 ? "STATUSFEED_PLAYEDPERIL" : "STATUSFEED_PLAYEDPERIL_SEVERAL",
        {{Tag::stat_amount, std::to_string(laid.size())}, {Tag::tile_name, Common::Join(", ", places)}});
}

void StatusFeedEvents::ListenToFights() {
    On<Combat::Message::Start>([this](CombatType) {
        const Combat& combat = *BaseGame::Instance()->Combat();
        _isRoutTold = false;
        if (combat.LocalPlayerInCombat()) _feed.SetToolTipsEnabled(false);
        _feed.ShowLine(
            {}, "STATUSFEED_ISATTACKING",
            {{Tag::from_creature, Of(combat.GetAttacker())}, {Tag::to_creature, Of(combat.GetDefender())}});
    });

    On<Combat::Message::End>([this](CombatResult* result) {
        _powerToldUntil = std::min(_powerToldUntil, Time::ScaledTime() + OneDeed);
        if (!std::exchange(_isRoutTold, false)) TellOutcome(*result);
        for (const auto& [subject, key] : std::exchange(_toldAfterFight, {})) Tell(subject, key);
        _feed.SetToolTipsEnabled(true);
    });

    // A routed defender dies before the fight is over. Its outcome is told first, so that the reader knows
    // why he died.
    On<Creature::Message::Routed>([this](Creature* creature, Pos, TransactionPtr, TransactionPtr) {
        const Combat& combat = *BaseGame::Instance()->Combat();
        const CombatResult* result = combat.InCombat() ? combat.Result() : nullptr;
        if (!result || result->Defender() != creature ||
            result->GetResult(CombatRole::Defender) != CombatantResult::Routed)
            return;
        _isRoutTold = true;
        TellOutcome(*result);
    });

    On<Combat::Message::Abort>([this](TransactionPtr) {
        const Combat& combat = *BaseGame::Instance()->Combat();
        _feed.ShowLine(
            {}, "STATUSFEED_COMBATABORTED",
            {{Tag::from_creature, Of(combat.GetAttacker())}, {Tag::to_creature, Of(combat.GetDefender())}});
        _powerToldUntil = 0;
        _feed.SetToolTipsEnabled(true);
    });

    On<Tile::Message::AddPeril>([this](Tile* tile, Peril* peril) {
        if (!peril->Owner() || !IsMatchInPlay()) return;
        if (peril->Owner() == BaseGame::Instance()->King())
            return _kingsPerils.push_back(FeedWords::TypeOf(tile));
        Creature* owner = peril->Owner()->Creature();
        // Perils are anonymous: only the player who laid one is told whose it is.
        const bool isOwn = owner == BaseGame::Instance()->LocalPlayer()->Creature();
        _feed.ShowLine({owner}, isOwn ? "STATUSFEED_PLAYEDPERIL_OWN" : "STATUSFEED_PLAYEDPERIL",
                       {{Tag::peril_owner, Of(owner)}, {Tag::tile_name, FeedWords::TypeOf(tile)}});
    });

    On<KingsEffects::Message::ApplySequenceComplete>([this] { TellKingsPerils(); });
    On<TurnManager::Message::TurnTakerEndTurn>([this](ITurnTaker*) { TellKingsPerils(); });

    On<PerilChallenge::Message::Start>([this](PerilChallenge* challenge, TransactionPtr) {
        TellOfChallenge(*challenge, "STATUSFEED_HASENCOUNTEREDPERIL");
        if (challenge->LocalPlayerInPeril()) _feed.SetToolTipsEnabled(false);
    });

    On<PerilChallenge::Message::Abort>([this](PerilChallenge*) { _feed.SetToolTipsEnabled(true); });
    On<PerilChallenge::Message::Resolve>(
        [this](PerilChallenge*, PerilChallengeResult) { _feed.SetToolTipsEnabled(true); });

    On<PerilChallenge::Message::End>([this](PerilChallenge* challenge, TransactionPtr) {
        if (challenge->Result() != PerilChallengeResult::Win) return;
        TellOfChallenge(*challenge, "STATUSFEED_HASESCAPEDPERIL");
        OnMoveEnd(challenge->Player()->Creature(), nullptr);
    });

    On<Player::Message::TakePerilEffect>([this](Creature* owner, Card* peril, Player* target) {
        Creature* victim = target->Creature();
        _feed.ShowLine({owner ? owner : victim, victim},
                       target->IsOnTurn() ? "STATUSFEED_HASFAILEDPERIL" : "STATUSFEED_HASTRIGGEREDPERIL",
                       PerilWords(*peril, owner, victim));
    });
}

// The board.

// A hero who meets a peril at the gate may still be thrown out, so he hasn't entered the palace yet.
void StatusFeedEvents::OnMoveEnd(Creature* mover, TransactionPtr) {
    const Tile* tile = mover->IsHero() ? mover->GetTile() : nullptr;
    const bool wasInside = BaseGame::Instance()->TileManager()->IsInPalace(mover->LastPos(), true);
    if (tile && tile->Category() == TileCategory::Palace && !tile->HasPeril() && !wasInside)
        Tell(mover, "STATUSFEED_ENTEREDPALACE");
}

void StatusFeedEvents::ListenToBoard() {
    On<Tile::Message::SettlementCaptured>(
        [this](Tile*, SettlementStateData* state, SettlementOwnerChangeSource, TransactionPtr) {
            if (!state->Owner)
                return Log::Warn("Localization assumes that only heroes can capture settlements");
            Creature* taker = state->Owner->Creature();
            if (!state->PreviousOwner) return Tell(taker, "STATUSFEED_CAPTUREDSETTLEMENT");
            Creature* loser = state->PreviousOwner->Creature();
            _feed.ShowLine({taker, loser}, "STATUSFEED_CAPTUREDSETTLEMENTFROM",
                           {{Tag::from_hero, Of(loser)}, {Tag::to_hero, Of(taker)}});
        });

    On<Tile::Message::SettlementTerrorised>(
        [this](Tile* tile, SettlementStateData*, Creature* terroriser, TransactionPtr) {
            if (terroriser)
                _feed.ShowLine({terroriser}, "STATUSFEED_TERRORIZEDSETTLEMENT",
                               {{Tag::creature, Of(terroriser)}, {Tag::tile_name, Of(tile)}});
        });

    On<Tile::Message::SettlementUnterrorised>([this](Tile* tile, Creature* rescuer, TransactionPtr) {
        if (rescuer && rescuer->IsKingsGuard())
            _feed.ShowLine({rescuer}, "STATUSFEED_KINGSGUARDRESCUEDSETTLEMENT", {{Tag::tile_name, Of(tile)}});
    });

    On<Tile::Message::SettlementFortified>([this](Tile* tile, Creature* fortifier, TransactionPtr) {
        if (fortifier)
            _feed.ShowLine({fortifier}, "STATUSFEED_FORTIFIEDSETTLEMENT",
                           {{Tag::creature, Of(fortifier)}, {Tag::tile_name, Of(tile)}});
    });

    On<Creature::Message::SwapTile>([this](Creature* mover, Creature* guard, TransactionPtr) {
        StatusEffect* cause = nullptr;
        mover->StatusEffectManager()->DoesGrantSimplePersistentEffect(
            SimplePersistentEffectType::SwapWithKingsGuard, cause);
        LineReplacements words{{Tag::from_creature, Of(mover)}, {Tag::to_creature, Of(guard)}};
        if (cause && cause->Card()) words.push_back({Tag::card, Of(cause->Card())});
        _feed.ShowLine({mover}, "STATUSFEED_SWAPPED", words);
    });

    On<Tile::Message::SpiritStoneSpawned>([this](Tile* tile, Creature* spawner) {
        if (spawner && spawner->IsHero())
            _feed.ShowLine({spawner}, "STATUSFEED_HEROSPAWNEDSPIRITSTONE",
                           {{Tag::hero, Of(spawner)}, {Tag::tile_name, Of(tile)}});
        else
            _feed.ShowLine({}, "STATUSFEED_SPIRITSTONESPAWNED", {{Tag::tile_name, Of(tile)}});
    });

    On<Tile::Message::SpiritStoneCollected>([this](Tile*, Creature* collector, TransactionPtr) {
        if (collector->IsKingsGuard())
            _feed.ShowLine({collector}, "STATUSFEED_SPIRITSTONEDESTROYEDBYKINGSGUARD");
    });
}

// Creatures.

// At the first dawn only an amulet can have brought Rot, so the line names it.
void StatusFeedEvents::OnHurtByRot(Creature* victim) {
    LineReplacements words{{Tag::hero, Of(victim)}};
    if (BaseGame::Instance()->RoundIndex() == 0)
        for (const LoadoutItem* item : victim->LoadoutItems())
            if (std::ranges::any_of(item->Effects, BringsRot)) words.push_back({Tag::card, Of(item)});
    _feed.ShowLine({victim}, words.size() > 1 ? "STATUSFEED_FIRSTROT" : "STATUSFEED_DAWNROT", words);
}

void StatusFeedEvents::OnHurtByPower(Creature* culprit, Creature* victim) {
    const LoadoutItem* power = culprit && culprit->IsHero() ? culprit->Hero()->HeroPower() : nullptr;
    if (power)
        _feed.ShowLine(
            {culprit, victim},
            victim->IsKingsGuard() ? "STATUSFEED_GUARDHURTBYPOWER" : "STATUSFEED_HURTBYPOWER",
            {{Tag::from_creature, Of(culprit)}, {Tag::to_creature, Of(victim)}, {Tag::card, Of(power)}});
}

// Some rings make their wearer's opponent pay after a fight. What they steal has a
// line of its own.
void StatusFeedEvents::OnCostByRing(const StatsChange& change) {
    const CombatResult* result = BaseGame::Instance()->Combat()->Result();
    Creature* loser = change.AffectedCreature();
    auto* wearer = result ? dynamic_cast<Creature*>(result->Opponent(loser)) : nullptr;
    if (!wearer) return;
    for (const LoadoutItem* ring : wearer->LoadoutItems())
        if (std::ranges::any_of(ring->Effects,
                                [&](const auto& effect) { return Costs(effect, change.Type()); }))
            _feed.ShowLine({wearer, loser}, "STATUSFEED_RINGCOST",
                           {{Tag::from_creature, Of(wearer)},
                            {Tag::to_creature, Of(loser)},
                            {Tag::stat_amount, std::to_string(-change.Change())},
                            {Tag::stat_type, Of(change.Type(), -change.Change())},
                            {Tag::card, Of(ring)}});
}

void StatusFeedEvents::OnStealStat(Creature* stealer, const StatsChange& change, Creature* victim,
                                   std::string_view key, const LoadoutItem* item) {
    const bool isNothing = change.Change() == 0;
    if (change.Type() == CreatureStatsType::Gold && isNothing && !victim->IsHero()) return;
    LineReplacements words{{Tag::stealer_creature, Of(stealer)},
                           {Tag::victim_creature, Of(victim)},
                           {Tag::stat_amount, std::to_string(-change.Change())},
                           {Tag::stat_type, Of(change.Type(), -change.Change())}};
    if (item) words.push_back({Tag::card, Of(item)});
    _feed.ShowLine({stealer, victim}, isNothing ? "STATUSFEED_STOLENOTHING" : key, words);
}

namespace {

// A hero dies of the disconnection when his player leaves the match. OnPlayerLeft tells that, so his death
// and his bounty get no lines.
bool HasLeftMatch(const Creature& hero) {
    return hero.CreatureStats()->HealthChangeSource() == CreatureHealthChangeSource::Disconnect;
}

}  // namespace

bool StatusFeedEvents::TakePrestigeChange(const Creature* hero, ResourceSource source) {
    return std::erase(_changedPrestige, std::pair{hero, source}) > 0;
}

void StatusFeedEvents::TellAfterFight(Creature* subject, std::string_view key) {
    if (BaseGame::Instance()->Combat()->InCombat())
        _toldAfterFight.emplace_back(subject, key);
    else
        Tell(subject, key);
}

void StatusFeedEvents::ListenToCreatures() {
    On<CreatureStats::Message::ChangeStats>([this](const StatsChange& change) {
        Creature* affected = change.AffectedCreature();
        if (affected && change.Change() > 0 &&
            change.HealthChangeSource() == CreatureHealthChangeSource::CorruptLifeSteal)
            TellAfterFight(affected, "STATUSFEED_HEALEDBYKILL");
        if (!affected || !affected->IsHero()) return;
        if (change.Type() == CreatureStatsType::SpiritStones && change.Change() > 0)
            Tell(affected, "STATUSFEED_SPIRITSTONEGAINED");
        const bool isToldLater = change.ResourceChangeSource() == ResourceSource::KillingKingsGuard ||
                                 change.ResourceChangeSource() == ResourceSource::KillingHero ||
                                 change.ResourceChangeSource() == ResourceSource::Death;
        if (change.Type() == CreatureStatsType::Prestige && change.Change() != 0 && isToldLater)
            _changedPrestige.emplace_back(affected, change.ResourceChangeSource());
        if (change.ResourceChangeSource() == ResourceSource::LoadoutItem && change.Change() < 0)
            OnCostByRing(change);
        if (change.Type() != CreatureStatsType::Health || change.Change() >= 0) return;
        switch (change.HealthChangeSource()) {
            case CreatureHealthChangeSource::DawnRot: return OnHurtByRot(affected);
            case CreatureHealthChangeSource::Poison: return Tell(affected, "STATUSFEED_POISONED");
            case CreatureHealthChangeSource::Purge: return Tell(affected, "STATUSFEED_PURGEDROT");
            case CreatureHealthChangeSource::EnvironmentEffect:
                return _feed.ShowLine({affected}, "STATUSFEED_HURTBYTILE",
                                      {{Tag::hero, Of(affected)},
                                       {Tag::tile_name, Of(affected->GetTile())},
                                       {Tag::stat_amount, std::to_string(-change.Change())}});
            case CreatureHealthChangeSource::LoadoutItem:
                return OnHurtByPower(change.EffecterCreature(), affected);
            default: return;
        }
    });

    On<CreatureStats::Message::StealStatViaCard>(
        [this](Creature* stealer, const StatsChange& change, Creature* victim, Card*, TransactionPtr) {
            OnStealStat(stealer, change, victim, "STATUSFEED_STOLESOMETHING");
        });

    On<CreatureStats::Message::TransferStatViaCard>(
        [this](Creature* stealer, const StatsChange& change, Creature* victim, Card*, TransactionPtr) {
            // The card gives to the poorest hero, who may be its victim.
            if (stealer == victim) return Tell(victim, "STATUSFEED_TRANSFERREDTOONESELF");
            if (change.Change() == 0) return Tell(victim, "STATUSFEED_TRANSFERREDNOTHING");
            OnStealStat(stealer, change, victim, "STATUSFEED_TRANSFERREDSOMETHING");
        });

    // Names the hero's power, unless the line before has told that it was used.
    On<CreatureStats::Message::StealStatViaLoadoutItem>([this](Creature* stealer, const StatsChange& change,
                                                               Creature* victim, const LoadoutItem* item,
                                                               TransactionPtr) {
        const bool isPower = stealer->IsHero() && item == stealer->Hero()->HeroPower();
        const bool isTold = isPower && WasPowerTold(stealer->Hero());
        OnStealStat(stealer, change, victim, "STATUSFEED_STOLESOMETHING", isTold ? nullptr : item);
    });

    On<SpecialStatusManager::Message::CorruptedActiveChanged>([this](Creature* subject, Corrupted* status) {
        if (!IsMatchInPlay() || (subject->IsBane() && !static_cast<NPC*>(subject)->Spawned())) return;
        _feed.ShowLine(
            {}, status->IsActive() ? "STATUSFEED_CREATURECORRUPTED" : "STATUSFEED_CREATURENOLONGERCORRUPTED",
            {{Tag::creature, Of(subject)}});
    });

    On<SpecialStatusManager::Message::SpiritWalkerActiveChanged>(
        [this](Creature* subject, SpiritWalker* status) {
            // Waits a moment, so that the line about the last Spirit Stone comes first.
            if (status->IsActive())
                _feed.After(0, [this, subject] { Announce(subject, "STATUSFEED_ENOUGHSPIRITSTONESBANISH"); });
        });

    // A rival who hides vanishes from the board. The line says so, or others would think that he has left it.
    On<SpecialStatusManager::Message::StealthActiveChanged>([this](Creature* subject, Stealth* status) {
        const bool isRival = subject->IsHero() && !subject->IsLocalHumanPlayer();
        if (IsMatchInPlay() && isRival && status->IsActive()) Announce(subject, "STATUSFEED_HIDDEN");
    });

    // One card can make several pacts between the same two heroes, which end one after another. Only the last
    // end is told.
    On<HeroPactManager::Message::LosePact>([this](Hero* initiator, Hero* target, PactEffect* ended) {
        for (const PactEffect* pact : target->BaseHeroPactManager()->PactEffects())
            if (pact->Card() == ended->Card()) return;
        _feed.ShowLine({}, "STATUSFEED_PACTENDED",
                       {{Tag::from_creature, Of(initiator->Creature())},
                        {Tag::to_creature, Of(target->Creature())},
                        {Tag::card, Of(ended->Card())}});
    });

    On<Creature::Message::Banished>([this](Creature* banished, Hero* banisher, TransactionPtr) {
        _feed.ShowLine({}, "STATUSFEED_BANISHED",
                       {{Tag::from_creature, Of(banisher->Creature())}, {Tag::to_creature, Of(banished)}});
    });

    On<Creature::Message::ActivatedSquire>([this](Creature* saved, Card* squire) {
        _fallenSquire = squire;
        _feed.ShowLine({}, "STATUSFEED_SQUIREACTIVATED", {{Tag::hero, Of(saved)}, {Tag::card, Of(squire)}});
    });

    On<Creature::Message::DeathBegin>([this](Creature* dying, CreatureHealthChangeSource, TransactionPtr) {
        const CreatureStats& stats = *dying->CreatureStats();
        const bool isTold =
            stats.HealthChangeSource() == CreatureHealthChangeSource::Combat || HasLeftMatch(*dying);
        if (dying->IsHero() && !isTold) {
            LineReplacements words{{Tag::hero, Of(dying)}};
            if (const Card* cause = stats.KillingCard()) words.push_back({Tag::card, Of(cause)});
            _feed.ShowLine({}, "STATUSFEED_HERODEATH", words);
        }
        if (!dying->IsHero() && !isTold && stats.KillingCard())
            _feed.ShowLine({}, "STATUSFEED_DIESOFIT", {{Tag::creature, Of(dying)}});
        // So far the feed has only said that the killer uses a power, so this line names the victim.
        if (!dying->IsHero() && stats.HealthChangeSource() == CreatureHealthChangeSource::LoadoutItem &&
            stats.Killer())
            _feed.ShowLine({stats.Killer(), dying}, "STATUSFEED_HASSLAIN",
                           {{Tag::from_creature, Of(stats.Killer())}, {Tag::to_creature, Of(dying)}});
        if (dying->IsKingsGuard() && TakePrestigeChange(stats.Killer(), ResourceSource::KillingKingsGuard))
            TellAfterFight(stats.Killer(), "STATUSFEED_PRESTIGEPENALTYFORKINGSGUARD");
    });

    On<Creature::Message::DeathEnd>([this](Creature* dead, TransactionPtr) {
        const CreatureStats& stats = *dead->CreatureStats();
        const bool hasLost = TakePrestigeChange(dead, ResourceSource::Death);
        const bool isEarned = TakePrestigeChange(stats.Killer(), ResourceSource::KillingHero);
        // Outside a fight the killer may be a secret, unless another line has just named him.
        const bool isClaimed = std::erase(_claimed, dead) > 0;
        const bool isKnown = isClaimed || stats.HealthChangeSource() == CreatureHealthChangeSource::Combat ||
                             (stats.KillingCard() && stats.KillingCard() == _lastPlayed);
        if (isEarned && isKnown)
            _feed.ShowLine({}, hasLost ? "STATUSFEED_PRESTIGETOKILLER" : "STATUSFEED_PRESTIGEFORKILL",
                           {{Tag::from_hero, Of(dead)}, {Tag::to_hero, Of(stats.Killer())}});
        else if (hasLost)
            Announce(dead, "STATUSFEED_PRESTIGELOSSONDEATH");
    });

    On<CreatureManager::Message::AddNPC>([this](NPC* npc) {
        if (npc->IsBane()) _announceBanes.push_back(npc);
    });

    // Tells a hero that a Bane has appeared on his tile in somebody else's turn. A hero who wakes one by
    // exploring has a line for that.
    On<TileEncounter::Message::Start>([this](TileEncounter* encounter, TransactionPtr) {
        const Creature* bane = encounter->Creature();
        if (encounter->EncounterType() != TileEncounterType::Spawn || !bane || !bane->IsBane()) return;
        const Tile* dungeon = BaseGame::Instance()->TileManager()->GetTile(encounter->EndPos());
        Creature* finder = dungeon ? dungeon->GetCreature(bane) : nullptr;
        if (finder && finder->IsHero() && !finder->IsOnTurn()) Tell(finder, "STATUSFEED_BANESPAWNED_ON");
    });

    On<NPC::Message::StartTurn>([this](NPC* npc, GameFlowTransactionPtr) {
        if (std::erase(_announceBanes, npc) > 0) _feed.ShowLine({npc}, "STATUSFEED_BANESPAWNED");
    });
}

// The King and his bounties.

void StatusFeedEvents::TellOffence(Creature& hero, const KingsDeclarationInfo& law) {
    _feed.ShowLine({&hero}, "STATUSFEED_BOUNTYBYLAW",
                   {{Tag::bounty_target, Of(&hero)}, {Tag::declaration_name, Of(&law)}});
}

void StatusFeedEvents::ListenToKing() {
    On<Creature::Message::PreCombat>([this](Creature* attacker, Creature* defender) {
        const KingsDeclarationInfo* law = BaseGame::Instance()->KingsDecManager()->ChosenDeclaration();
        if (law && law->Effect == KingsDeclarationEffect::NoBattle && attacker->IsHero() &&
            defender->IsHero())
            TellOffence(*attacker, *law);
    });

    // A hero who steps onto a forbidden tile in his own turn breaks the law, and the line names it. A hero
    // who only stood on one has just read of the law.
    On<Hero::Message::ApplyBounty>([this](Hero* wanted) {
        const KingsDeclarationInfo* law = BaseGame::Instance()->KingsDecManager()->ChosenDeclaration();
        const Tile* tile = wanted->Creature()->GetTile();
        if (law && law->Effect == KingsDeclarationEffect::ForRoyalEyesOnly && tile &&
            wanted->Player()->IsOnTurn() &&
            Common::Contains(BaseGame::Instance()->King()->ForbiddenTileTypes(), tile->Type()))
            TellOffence(*wanted->Creature(), *law);
        const BountyLevel level = std::max(wanted->Bounty()->Level(), BountyLevel::Wanted);
        _feed.ShowLine({wanted->Creature()}, "STATUSFEED_BOUNTYSTARTED_" + Common::ToUpper(NameOf(level)),
                       {{Tag::bounty_target, Of(wanted->Creature())}});
    });

    // An effect protects the hero from a bounty. The law that he broke has just been told.
    On<Hero::Message::SparedBounty>([this](Hero* hero) {
        LineReplacements words{{Tag::bounty_target, Of(hero->Creature())}};
        StatusEffect* cause = nullptr;
        hero->Creature()->StatusEffectManager()->DoesGrantSimplePersistentEffect(
            SimplePersistentEffectType::BountyImmunity, cause);
        if (cause && cause->Card()) words.push_back({Tag::card, Of(cause->Card())});
        _feed.ShowLine({hero->Creature()}, "STATUSFEED_BOUNTYSPARED", words);
    });

    On<Hero::Message::ClaimBounty>([this](Hero* wanted, Hero* killer, BountyLevel level) {
        if (level == BountyLevel::None)
            return Log::Warn("No string table ID found for claiming a Bounty of level {0}", level);
        _claimed.push_back(wanted->Creature());
        _feed.ShowLine(
            {wanted->Creature(), killer->Creature()},
            "STATUSFEED_BOUNTYCLAIMED_" + Common::ToUpper(NameOf(level)),
            {{Tag::bounty_claimer, Of(killer->Creature())}, {Tag::bounty_target, Of(wanted->Creature())}});
    });

    On<Hero::Message::ClearBounty>([this](Hero* wanted, BountyLevel level) {
        if (HasLeftMatch(*wanted->Creature())) return;
        if (level == BountyLevel::None)
            return Log::Warn("No string table ID found for clearing a Bounty of level {0}", level);
        _feed.ShowLine({wanted->Creature()}, "STATUSFEED_BOUNTYCLEARED_" + Common::ToUpper(NameOf(level)),
                       {{Tag::bounty_target, Of(wanted->Creature())}});
    });

    On<Hero::Message::JusticeBounty>([this](Hero* wanted) {
        _feed.ShowLine({wanted->Creature()}, "STATUSFEED_BOUNTYCLAIMED_KINGSGUARD",
                       {{Tag::bounty_target, Of(wanted->Creature())}});
    });

    On<KingsDeclaration::Message::Begin>([this](KingsDeclaration* declaration, TransactionPtr) {
        if (declaration->Type() == KingsDecType::Double && declaration->KingsDecChooser())
            Announce(declaration->KingsDecChooser()->Creature(), "STATUSFEED_KINGHASCALLED");
    });

    // The player whom the King had asked to choose has left the match, so there is no new declaration.
    On<KingsDeclaration::Message::Abort>([this](KingsDeclaration* declaration) {
        if (declaration->Type() == KingsDecType::Double && !declaration->ChosenDeclaration())
            _feed.ShowLine({}, "STATUSFEED_NEWKINGSDECLARATION_NONE");
    });

    // The newest line stays longest, so the declaration is told after the King's remark on it.
    On<KingsDeclaration::Message::Declare>([this](KingsDeclaration* declaration, TransactionPtr) {
        if (const KingsDeclarationInfo* chosen = declaration->ChosenDeclaration())
            _feed.After(0, [this, chosen] {
                _feed.ShowLine({}, "STATUSFEED_NEWKINGSDECLARATION", {{Tag::declaration_name, Of(chosen)}});
            });
    });
}

// What is said.

void StatusFeedEvents::OnPlayerLeft(Player* leaver, VantleCommon::NetworkErrorCode error) {
    using enum VantleCommon::NetworkErrorCode;
    if (!leaver) return;
    const char* key = error == PeerKickedAFK  ? "STATUSFEED_DISCONNECT_AFK"
                      : error == PeerLeftRoom ? "STATUSFEED_DISCONNECT_LEFT"
                                              : "STATUSFEED_DISCONNECT_TIMEOUT";
    const LineReplacements words{{Tag::player, FeedWords::Literally(FullName(*leaver))}};
    // The newest line stays longest, so the one that tells what becomes of the hero comes last.
    if (FrontendLobby::Get().HasParty() && !BaseGame::Instance()->IsPublicMultiplayer())
        _feed.ShowLine({}, "STATUSFEED_DISCONNECT_MEET_AGAIN", words);
    _feed.ShowLine({}, key, words);
}

void StatusFeedEvents::ListenToSpeech() {
    On<PlayerChat::Message::ChatMessageReceived>(
        [this](PlayerId senderId, ChatMessage message, PlayerId targetId) {
            const Creature* speaker = BaseGame::Instance()->GetPlayer(senderId)->Creature();
            const Player* target = BaseGame::Instance()->GetPlayer(targetId);
            const std::string key = ChatMessageCenter::GetLongStringTableId(
                message, *speaker->CreatureConfig(), target ? target->Creature()->CreatureConfig() : nullptr);
            LineReplacements words{{Tag::chat_sender, Of(speaker)}, {Tag::chat_message, key}};
            if (target) words.push_back({Tag::hero, Of(target->Creature())});
            _feed.ShowLine({}, "CHAT_STATUSFEED_TEMPLATE", words);
        });

    On<CreatureController::Message::VoiceOverPlayed>([this](CreatureController* speaker, Hero* subject,
                                                            const std::string& subtitleKey) {
        if (subtitleKey.empty()) return;
        LineReplacements words{{Tag::chat_sender, Of(speaker->Creature())}, {Tag::chat_message, subtitleKey}};
        if (subject) words.push_back({Tag::hero_gender, Of(subject->Creature())});
        _feed.ShowLine({}, "CHAT_STATUSFEED_TEMPLATE", words);
    });
}

}  // namespace Veskaran::QuorvelVantle
