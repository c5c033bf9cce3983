#include "client/hud/notices/comms/CommsController.h"

#include <algorithm>
#include <cctype>

#include "assets/CardAssets.h"
#include "assets/LoadoutItemAsset.h"
#include "client/board/MapController.h"
#include "client/board/camera/CameraManager.h"
#include "client/hud/notices/NoticeWords.h"
#include "client/hud/notices/comms/CommEntryController.h"
#include "client/hud/notices/icons/IconDisplayer.h"
#include "client/hud/notices/prestige/PrestigeLeader.h"
#include "client/hud/shelf/HudQueries.h"
#include "client/hud/tooltips/Names.h"
#include "client/hud/tooltips/TileToolTip.h"
#include "client/match/GameController.h"
#include "client/match/ReadingTime.h"
#include "client/ui/UIPrologueElement.h"
#include "common/core/Time.h"
#include "common/logging/Log.h"
#include "common/text/LetterCase.h"
#include "common/util/ListExtensions.h"
#include "data/GameDatabase.h"
#include "engine/board/Tile.h"
#include "engine/board/TileEncounter.h"
#include "engine/board/TileStateData.h"
#include "engine/cards/Card.h"
#include "engine/cards/ConsumableCardEffects.h"
#include "engine/combat/Combat.h"
#include "engine/combat/CombatResult.h"
#include "engine/combat/PerilChallenge.h"
#include "engine/core/BaseGame.h"
#include "engine/core/GameConfig.h"
#include "engine/core/GameMessages.h"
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
#include "net/PlayerChat.h"
#include "stage/render/Camera.h"
#include "vantle/scene/World.h"

namespace Veskaran::QuorvelVantle {

using namespace QuorvelEngine;
using Vantle::Tween;

SAVED_MEMBERS(CommsController, MaxDisplayableEntries, MaxHurriedEntries, MaxStackHeight,
              GeneralMessageEntryTemplate, CardMessageEntryTemplate, HeroDeathMessageEntryTemplate,
              HeroDisconnectEntryPanelTemplate, ChatMessageEntryTemplate, CombatMessageEntryTemplate,
              JournalUpdatedEntryTemplate, ChatMessageAnchor, SlideTweenConfig, SlideTweenOffset,
              JournalEntryUpdatedSound, GuardHint)

namespace {

constexpr float OwnNewsSeconds = 1.2f;

// A card that the player draws lies there until he has taken it.
bool IsPlaceTaken(const BaseGame& game) {
    const Player& player = *game.LocalPlayer();
    return !game.IsPrologue() && player.IsOnTurn() &&
           (player.TurnState() == TurnState::StartingTurn ||
            (GameController::HasInstance() && GameController::Instance()->Floor.IsHeld()));
}

std::string WordsOfLoss(CreatureStatsType type, int amount) {
    const bool isOneStone = type == CreatureStatsType::SpiritStones && amount == 1;
    return VantleCommon::StringTable::Text("COMMSTACK_LOSS", -amount,
                                           isOneStone
                                               ? VantleCommon::StringTable::Text("STAT_SPIRITSTONE_SINGULAR")
                                               : std::string(ToLocalizedString(type)));
}

}  // namespace

void CommsController::OnWake() {
    using Self = CommsController;
    _chatMessages.Add<PlayerChat::Message::ChatMessageReceived>(this, &Self::OnChatMessage);
    _messageRegister.Add<PlayerManager::Message::ConvertPlayerToAI>(this, &Self::OnConvertPlayerToAI);
    _messageRegister.Add<Creature::Message::DeathBegin>(this, &Self::OnDeathBegin);
    _messageRegister.Add<Combat::Message::End>(this, &Self::OnCombatEnd);
    _messageRegister.Add<Player::Message::PlayCardOnCreature>(this, &Self::OnPlayCardOnCreature);
    _messageRegister.Add<Player::Message::PlayCardOnTile>(this, &Self::OnPlayCardOnTile);
    _messageRegister.Add<ConsumableCardEffects::Message::CardPlayed>(this, &Self::OnCardPlayed);
    _messageRegister.Add<PersistentEffect::Message::RecurringEffectTriggered>(
        this, &Self::OnRecurringEffectTriggered);
    _messageRegister.Add<Hero::Message::ClaimBounty>(this, &Self::OnClaimBounty);
    _messageRegister.Add<Hero::Message::JusticeBounty>(this, &Self::OnJusticeBounty);
    _messageRegister.Add<Hero::Message::ClearBounty>(this, &Self::OnClearBounty);
    _messageRegister.Add<Tile::Message::SettlementCaptured>(this, &Self::OnSettlementCaptured);
    _messageRegister.Add<Tile::Message::SettlementTerrorised>(this, &Self::OnSettlementTerrorised);
    _messageRegister.Add<TileEncounter::Message::End>(this, &Self::OnTileEncounterEnd);
    _messageRegister.Add<Player::Message::StealCardFromPlayer>(this, &Self::OnCardStolen);
    _messageRegister.Add<Creature::Message::EquipCard>(this, &Self::OnEquipCard);
    _messageRegister.Add<Creature::Message::UnequipCard>(this, &Self::OnUnequipCard);
    _messageRegister.Add<CreatureStats::Message::ChangeStats>(this, &Self::OnChangeStats);
    _messageRegister.Add<CreatureStats::Message::ChangeSpiritStones>(this, &Self::OnChangeSpiritStones);
    _messageRegister.Add<QuestManager::Message::SpawnQuest>(this, &Self::OnSpawnQuest);
    _messageRegister.Add<QuestManager::Message::CompleteQuest>(this, &Self::OnCompleteQuest);
    _messageRegister.Add<GameController::Message::BoardCleared>(this, &Self::OnGameEnd);
    _messageRegister.Add<BaseGame::Message::End>(this, &Self::OnGameEnd);
}

void CommsController::OnGameEnd() {
    _messageRegister.Clear();
    SlideTweenConfig.Play(ChatMessageAnchor)
        .LocalPosition(ChatMessageAnchor->LocalPosition() + SlideTweenOffset);
}

bool CommsController::IsScreenFilled() {
    if (Hud::IsBoardCovered() || PrestigeLeader::IsShown() ||
        CameraManager::Instance()->EncounterRenderingEnabled())
        return true;
    const BaseGame* game = BaseGame::Instance();
    return game && game->State() == QuorvelEngine::GameState::Play && IsPlaceTaken(*game);
}

bool CommsController::IsFightOn() {
    const BaseGame* game = BaseGame::Instance();
    if (!game || game->State() != QuorvelEngine::GameState::Play) return false;
    const PerilChallenge* peril = game->ActivePerilChallenge();
    return (game->Combat()->InCombat() && game->Combat()->CombatType() == CombatType::Interactive) ||
           (peril && peril->InProgress() && peril->PerilChallengeType() == PerilChallengeType::Interactive);
}

// A match with others goes on behind a page. What somebody has said stays longer, since it may want an
// answer.
void CommsController::ForgetOldNews() {
    if (!BaseGame::HasInstance() || !BaseGame::Instance()->IsMultiplayer()) return;
    constexpr float NewsSeconds = 30, WordsSeconds = 180;
    const Creature* local = Hud::LocalCreature();
    std::erase_if(_pendingEntries, [&](const CommEntryController* entry) {
        const bool isOld = !entry->IsAbout(local) && Time::ScaledTime() - entry->TimeOfEvent >
                                                         (entry->IsSpoken ? WordsSeconds : NewsSeconds);
        if (isOld) Vantle::World::Destroy(entry->SceneObject());
        return isOld;
    });
}

// In a lesson one thing is told at a time: first what a power did, then these, then speeches.
bool CommsController::GivesWayToLesson() {
    if (!BaseGame::HasInstance() || !BaseGame::Instance()->IsPrologue() || !GameController::HasInstance())
        return false;
    std::erase_if(_visibleEntries,
                  [](const CommEntryController* shown) { return !shown || shown->IsHiding(); });
    const GameController& match = *GameController::Instance();
    if (match.Floor.IsHeld()) PutAway();
    return match.Floor.IsHeld() || (match.IsInMoment() && _visibleEntries.empty());
}

void CommsController::OnUpdate() {
    if (_isGuardHintDue && !IsScreenFilled() && !IsFightOn()) {
        _isGuardHintDue = false;
        ++_timesToldOfGuards;
        const Vantle::Camera* interface = CameraManager::MainUICamera();
        if (Vantle::SceneObject* hint = GuardHint.Instantiate(interface ? &interface->Transform() : nullptr))
            Vantle::World::Destroy(*hint);
    }
    GiveWay();
    CloseGaps();
    ForgetOldNews();
    if (GivesWayToLesson() || IsMoving() || IsScreenFilled()) return;
    const auto next = std::ranges::find_if(_pendingEntries, [&, isFightOn = IsFightOn()](const auto& entry) {
        return isFightOn ? entry->IsSpoken : !MayBeTakenBack(*entry);
    });
    if (next == _pendingEntries.end()) return;
    CommEntryController& entry = **next;
    const bool hasRoom = HasRoom();
    if (!hasRoom && (entry.IsSpoken || entry.IsForPlayer())) return;
    _pendingEntries.erase(next);
    if (hasRoom)
        AnimateNewCommEntry(entry);
    else
        Vantle::World::Destroy(entry.SceneObject());
}

// Beside what others did to the player, which keeps its place until he could read it.
bool CommsController::HasRoom() const {
    float height = 0;
    int count = 0;
    for (const CommEntryController* shown : _visibleEntries) {
        if (!shown || !shown->IsForReturn()) continue;
        height += shown->MovementDistance.y;
        ++count;
    }
    return count < MaxDisplayableEntries && height <= MaxStackHeight;
}

CommEntryController& CommsController::QueueUpNextCommEntry(const Vantle::Prefab& entryTemplate) {
    auto* entry = entryTemplate.Create<CommEntryController>(ChatMessageAnchor);
    entry->TimeOfEvent = Time::ScaledTime();
    entry->IsOfOwnTurn = BaseGame::HasInstance() && BaseGame::Instance()->LocalPlayer()->IsOnTurn();
    return *_pendingEntries.emplace_back(entry);
}

// A card takes effect before it is told.
bool CommsController::MayBeTakenBack(const CommEntryController& entry) const {
    constexpr float SecondsOfEffect = 2.5f;
    return Time::ScaledTime() - entry.TimeOfEvent < SecondsOfEffect &&
           std::ranges::any_of(_losses, [&](const Loss& loss) { return loss.Entry.Target() == &entry; });
}

// One blow that is told twice reads like two. The card may have struck several times, and tells the sum.
std::string CommsController::TakeOverLosses(const Card& cause, std::string_view meaning) {
    std::map<CreatureStatsType, int> sums;
    for (const Loss& loss : std::exchange(_losses, {})) {
        if (!loss.Entry || loss.Cause != &cause) continue;
        sums[loss.Type] += loss.Amount;
        if (std::erase(_pendingEntries, loss.Entry) > 0)
            Vantle::World::Destroy(loss.Entry->SceneObject());
        else
            loss.Entry->RunHideTweens();
    }
    std::string untold;
    for (const auto& [type, sum] : sums) {
        const std::string number = std::to_string(sum);
        const size_t at = meaning.find(number), end = at + number.size();
        const bool isTold = at != meaning.npos && (end == meaning.size() ||
                                                   !std::isdigit(static_cast<unsigned char>(meaning[end])));
        if (!isTold) untold += " " + WordsOfLoss(type, sum);
    }
    return untold;
}

void CommsController::AnimateNewCommEntry(CommEntryController& entry) {
    MakeRoom();
    _visibleEntries.emplace_back(&entry);
    _tweenFlow = Tween::Sequence(this);
    const auto older = OutOfPlace();
    for (const auto& [shown, distance] : older) _tweenFlow.Insert(0, shown->PrepareMoveTweens(distance));
    _tweenFlow.Insert(older.empty() ? 0 : entry.MoveTweenConfig.Duration, entry.PrepareShowTweens());
    if (BaseGame::HasInstance() && BaseGame::Instance()->IsPrologue() && entry.IsAbout(Hud::LocalCreature()))
        GameController::Instance()->GiveMoment(ReadingTime(OwnNewsSeconds));
}

// Each stands on those below it, where others may have gone, and the newest may be higher than the others.
std::vector<std::pair<CommEntryController*, Vantle::Vector3>> CommsController::OutOfPlace() const {
    std::vector<std::pair<CommEntryController*, Vantle::Vector3>> moves;
    Vantle::Vector3 way;
    for (size_t i = _visibleEntries.size(); i-- > 0;) {
        CommEntryController& shown = *_visibleEntries[i];
        if (i + 1 < _visibleEntries.size()) way += shown.MovementDistance;
        if (!Approx(way, shown.Way(), .01f)) moves.emplace_back(&shown, way - shown.Way());
    }
    return moves;
}

void CommsController::MakeRoom() {
    const bool isHurried =
        GameController::HasInstance() && GameController::Instance()->OffTurnGameplayTimeScaleSpedUp();
    const auto height = [this] {
        float sum = 0;
        for (const CommEntryController* shown : _visibleEntries) sum += shown->MovementDistance.y;
        return sum;
    };
    while (!_visibleEntries.empty()) {
        auto next = _visibleEntries.end();
        if (isHurried && std::ssize(_visibleEntries) >= MaxHurriedEntries)
            next = std::ranges::find_if(
                _visibleEntries, [](const CommEntryController* shown) { return !shown->IsForPlayer(); });
        if (next == _visibleEntries.end()) {
            if (std::ssize(_visibleEntries) < MaxDisplayableEntries && height() <= MaxStackHeight) return;
            next = std::ranges::find_if(
                _visibleEntries, [](const CommEntryController* shown) { return !shown->IsForReturn(); });
        }
        if (next == _visibleEntries.end()) next = _visibleEntries.begin();
        (*next)->RunHideTweens();
        _visibleEntries.erase(next);
    }
}

void CommsController::PutAway(bool isForReturnKept) {
    std::erase_if(_visibleEntries, [=](CommEntryController* shown) {
        if (isForReturnKept && shown && shown->IsForReturn()) return false;
        if (shown) shown->RunHideTweens();
        return true;
    });
}

// To what is said or announced where the stack has grown to. The newest stays, and so does what others did
// to the player; the log has the others.
void CommsController::GiveWay() {
    std::erase_if(_visibleEntries, [](const CommEntryController* shown) { return !shown; });
    // Whatever was up when the own turn's choices or the King's edicts covered the board would end up below
    // their cards. What was done to the player comes back afterwards: he may have been away, or in a hurry.
    const BaseGame* game = BaseGame::Instance();
    const bool isBelowCards = game && game->State() == QuorvelEngine::GameState::Play &&
                              Hud::IsBoardCovered() && (IsPlaceTaken(*game) || Hud::AreEdictsShown());
    if (isBelowCards) PutAway(true);
    if (isBelowCards || !IsScreenFilled())
        for (CommEntryController* shown : _visibleEntries) shown->Fold(isBelowCards);
    if (_visibleEntries.size() < 2) return;
    const std::vector<Vantle::Rect> taken = UIHidesIcons::Places(&ChatMessageAnchor->SceneObject());
    const auto isInTheWay = [&](const CommEntryController& shown) {
        const Vantle::Rect place = UIPrologueElement::PlaceOf(*shown.Panel);
        return std::ranges::any_of(taken, [&](const Vantle::Rect& other) { return other.Overlaps(place); });
    };
    for (auto next = _visibleEntries.begin(); next != _visibleEntries.end() - 1 && isInTheWay(**next);) {
        if ((*next)->IsForReturn()) {
            ++next;
        } else {
            (*next)->RunHideTweens();
            next = _visibleEntries.erase(next);
        }
    }
}

bool CommsController::IsMoving() const {
    return _tweenFlow.IsRunning() ||
           std::ranges::any_of(_visibleEntries,
                               [](const CommEntryController* shown) { return shown && shown->IsHiding(); });
}

void CommsController::CloseGaps() {
    if (IsMoving()) return;
    const auto falls = OutOfPlace();
    if (falls.empty()) return;
    _tweenFlow = Tween::Sequence(this);
    for (const auto& [shown, distance] : falls) _tweenFlow.Insert(0, shown->PrepareMoveTweens(distance));
}

CommEntryController& CommsController::QueueGeneral(std::string_view message, Creature& first,
                                                   Creature* second) {
    CommEntryController& entry = QueueUpNextCommEntry(GeneralMessageEntryTemplate);
    entry.MessageLabel->SetText(message);
    entry.InitFirstPlayerDetails(first);
    if (second) entry.InitSecondPlayerDetails(*second);
    return entry;
}

void CommsController::QueueCard(std::string_view name, std::string_view meaning, Creature& source,
                                Creature* target, bool hasTargetDied) {
    CommEntryController& entry = QueueUpNextCommEntry(CardMessageEntryTemplate);
    entry.MessageLabel->SetText(name);
    entry.MeaningLabel->SetPlayerText(meaning);
    entry.InitFirstPlayerDetails(source);
    if (target != &source) entry.InitSecondPlayerDetails(*target, hasTargetDied);
}

// While nothing can be shown, only the last words of each wait, or one who talks on would drown the news.
void CommsController::OnChatMessage(PlayerId senderId, ChatMessage message, PlayerId targetId) {
    Creature& sender = *BaseGame::Instance()->GetPlayer(senderId)->Creature();
    const Player* target = BaseGame::Instance()->GetPlayer(targetId);
    const std::string key = ChatMessageCenter::GetLongStringTableId(
        message, *sender.CreatureConfig(), target ? target->Creature()->CreatureConfig() : nullptr);
    std::string words(VantleCommon::StringTable::Instance()->GetRandomTextVariant(key));
    if (target) words = WithHeroName(std::move(words), *target->Creature());

    Vantle::WeakReference<CommEntryController>& last = _lastWords[senderId];
    if (!Common::Contains(_pendingEntries, last)) {
        last = &QueueUpNextCommEntry(ChatMessageEntryTemplate);
        last->IsSpoken = true;
        last->InitFirstPlayerDetails(sender);
    }
    last->MessageLabel->SetText(words);
}

// By the time his hero falls, the seat has a computer's name.
void CommsController::OnConvertPlayerToAI(PlayerId seat) {
    if (const Player* leaver = BaseGame::Instance()->GetPlayer(seat)) _leavers[seat] = PlayerName(*leaver);
}

void CommsController::OnDeathBegin(Creature* creature, CreatureHealthChangeSource, TransactionPtr) {
    using Source = CreatureHealthChangeSource;
    const Source source = creature->CreatureStats()->HealthChangeSource();
    const bool isToldByAnother = source == Source::Combat || source == Source::Routed ||
                                 source == Source::Peril || source == Source::PalacePeril ||
                                 source == Source::Card;
    if (!creature->IsHero() || isToldByAnother) return;
    CommEntryController& entry = QueueUpNextCommEntry(
        source == Source::Disconnect ? HeroDisconnectEntryPanelTemplate : HeroDeathMessageEntryTemplate);
    entry.InitFirstPlayerDetails(*creature, source != Source::Disconnect);
    const std::string cause = "COMMSTACK_DEATH_" + Common::ToUpper(NameOf(source));
    if (VantleCommon::StringTable::Instance()->HasText(cause)) entry.MessageLabel->SetText(cause);
    if (source == Source::Disconnect)
        entry.MeaningLabel->SetPlayerText(VantleCommon::StringTable::Text(
            "UI_HERO_COMMS_ABANDONED", _leavers[creature->Hero()->Player()->Info().Id]));
}

void CommsController::OnCombatEnd(CombatResult* result) {
    CommEntryController& entry = QueueUpNextCommEntry(CombatMessageEntryTemplate);
    entry.InitFirstPlayerDetails(*result->Attacker()->RealCreature(),
                                 result->WasCreatureKilled(CombatRole::Attacker));
    entry.InitSecondPlayerDetails(*result->Defender()->RealCreature(),
                                  result->WasCreatureKilled(CombatRole::Defender));
    if (const std::string words = std::exchange(_outcomeOfFight, {}); !words.empty())
        entry.MessageLabel->SetText(words);
    else if (result->GetResult(CombatRole::Defender) == CombatantResult::Routed)
        entry.MessageLabel->SetText("COMMSTACK_CORNERED");
    else if (const Creature* local = Hud::LocalCreature();
             result->WasInCombat(local) && result->GetHealthLost(local) > 0)
        entry.MessageLabel->SetText(
            VantleCommon::StringTable::Text("COMMSTACK_WOUNDS", -result->GetHealthLost(local),
                                            std::string(ToLocalizedString(CreatureStatsType::Health))));
    if (BaseGame::Instance()->Combat()->LocalPlayerInCombat())
        GameController::Instance()->GiveMoment(OwnNewsSeconds);
}

void CommsController::OnPlayCardOnCreature(ITurnTaker*, Card* played, Creature* target, TransactionPtr) {
    _outcomeOfCard.Begin(*played, *target);
}

// In the player's own turn the board stays where he is, and what a rival does elsewhere would pass unseen.
void CommsController::OnPlayCardOnTile(ITurnTaker* from, Card* played, Tile* tile, TransactionPtr) {
    const Player* rival = from->AsPlayer();
    Creature* user = from->Creature();
    const auto* asset = GameDatabase::Lookup<CardAsset>(GameDatabaseAssetId(played->AssetIdString()));
    if (!rival || rival == BaseGame::Instance()->LocalPlayer() || !asset ||
        user->IsConcealedToLocalPlayer(false))
        return;
    const Hero* owner = tile->SettlementOwner();
    QueueCard(asset->LocalizedName(), CardOutcome::TellOnTile(*played, *user, *tile), *user,
              owner ? owner->Creature() : user, false);
    if (owner && owner->Creature() == Hud::LocalCreature())
        GameController::Instance()->GiveMoment(OwnNewsSeconds);
}

void CommsController::OnCardPlayed(PlayedCardData* played, TransactionPtr, TransactionPtr) {
    const std::string id = played->Card->AssetIdString();
    const auto* asset = GameDatabase::Lookup<CardAsset>(GameDatabaseAssetId(id));
    if (!asset)
        return Log::Error(
            "Played Card with Card AssetId {0} does not match a Card Asset, or a Palace Peril Card Asset!",
            id);

    // A peril may be nobody's.
    Creature *source = played->SourceCreature(), *target = played->TargetCreature();
    if (!source) source = target;
    const std::string meaning = _outcomeOfCard.Tell(*played);
    const bool hasNoticeOfItsOwn = asset->EffectConfig == "Pact";
    if (!source || hasNoticeOfItsOwn) return _losses.clear();
    // The player may have lost by a card that is played on nobody or on oneself.
    Creature* local = Hud::LocalCreature();
    const bool isForOthers = target && target != source && target != local;
    if (isForOthers) _losses.clear();
    const std::string losses = TakeOverLosses(*played->Card, target == local ? meaning : "");
    Creature* sufferer = !losses.empty() ? local : target ? target : source;
    QueueCard(asset->LocalizedName() + losses, meaning, *source, sufferer,
              sufferer == target && played->CardEffectResult == CardEffectResult::TargetDied);
}

// What was played or put on earlier has no card of its own when it strikes: a rival's follower who poisons
// everybody near, or a fever that kills days later.
void CommsController::OnRecurringEffectTriggered(PersistentEffect* effect, Creature* affected,
                                                 Creature* source) {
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
        if (const auto* asset = GameDatabase::Lookup<CardAsset>(GameDatabaseAssetId(card->AssetIdString())))
            QueueCard(asset->LocalizedName(), meaning, *source, affected, kills);
    } else if (const auto* asset = GameDatabase::Lookup<LoadoutItemAsset>(effect->LoadoutItem()->AssetId)) {
        QueueCard(asset->LocalizedName(), meaning, *source, affected, false);
    }
    if (harms) GameController::Instance()->GiveMoment(OwnNewsSeconds);
}

void CommsController::OnClaimBounty(Hero* hero, Hero* killer, BountyLevel) {
    QueueGeneral("COMMSTACK_CLAIMBOUNTY", *killer->Creature(), hero->Creature());
}

void CommsController::OnJusticeBounty(Hero* hero) {
    if (King* king = BaseGame::Instance()->King())
        QueueGeneral("COMMSTACK_JUSTICEBOUNTY", *king, hero->Creature());
}

void CommsController::OnClearBounty(Hero* hero, BountyLevel) {
    // Of a player who has left, one notice is enough.
    if (hero->Creature()->CreatureStats()->HealthChangeSource() != CreatureHealthChangeSource::Disconnect)
        QueueGeneral("COMMSTACK_CLEARBOUNTY", *hero->Creature());
}

// Only what the player has lost is worth a card.
void CommsController::OnSettlementCaptured(Tile* tile, SettlementStateData* state,
                                           SettlementOwnerChangeSource, TransactionPtr) {
    if (!state->Owner || state->PreviousOwner != BaseGame::Instance()->LocalPlayer()->Hero()) return;
    TellOfLostSettlement(*tile, *state->Owner->Creature());
    GameController::Instance()->GiveMoment(OwnNewsSeconds);
}

void CommsController::OnSettlementTerrorised(Tile* tile, SettlementStateData* state, Creature* terroriser,
                                             TransactionPtr) {
    const Creature* local = Hud::LocalCreature();
    if (terroriser && local && state->PreviousOwner == local->Hero())
        TellOfLostSettlement(*tile, *terroriser);
}

void CommsController::TellOfLostSettlement(const Tile& lost, Creature& taker) {
    const std::string words = VantleCommon::StringTable::Text("COMMSTACK_SETTLEMENTLOST",
                                                              MapController::Instance()->GetTileName(&lost));
    QueueGeneral(words, taker, Hud::LocalCreature()).SetPlace(lost.MapPos());
}

// Whoever has been sent for comes with the next phase. A hero who is there too early would wonder where he
// is.
void CommsController::OnTileEncounterEnd(TileEncounter* encounter, TransactionPtr) {
    Creature* hero = Hud::LocalCreature();
    const Tile* tile = hero ? hero->GetTile() : nullptr;
    if (encounter->EncounterType() != TileEncounterType::ActiveMove || encounter->Creature() != hero || !tile)
        return;
    const TileFacts facts = TileFacts::Of(*tile);
    if (facts.Merchant || facts.SpawnTag == SecretEncounterSpawnTag::None) return;
    const bool isDay = BaseGame::Instance()->TurnManager()->CurrentPhase() == PhaseType::Day;
    const std::string key = "TOOLTIP_SECRETENCOUNTERPENDING_" + Common::ToUpper(NameOf(facts.SpawnTag)) +
                            (isDay ? "_DUSK" : "_DAWN");
    QueueCard(MapController::Instance()->GetTileName(tile), VantleCommon::StringTable::Text(key), *hero, hero,
              false);
}

void CommsController::OnCardStolen(Player* thief, Card* stolen, Player* victim) {
    if (victim == BaseGame::Instance()->LocalPlayer()) TellOfLostCard(*thief->Creature(), *stolen);
}

// Nobody has chosen one that changes over by itself, and nobody wants it.
void CommsController::OnEquipCard(Creature* wearer, Card* gained, int, TransactionPtr) {
    const auto* asset = GameDatabase::Lookup<CardAsset>(GameDatabaseAssetId(gained->AssetIdString()));
    if (asset && wearer == Hud::LocalCreature() && gained->Clingy())
        QueueGeneral(VantleCommon::StringTable::Text("COMMSTACK_LOSS", "+1", asset->LocalizedName()),
                     *wearer);
}

// What a card takes is seen leaving the shelf. A law says only that something goes.
void CommsController::OnUnequipCard(Creature* wearer, Card* lost, UnequippedCardDestination, int,
                                    TransactionPtr) {
    King* king = BaseGame::Instance()->King();
    if (king && king->Effects()->IsEquippingEffect() && wearer == Hud::LocalCreature())
        TellOfLostCard(*king, *lost);
}

void CommsController::TellOfLostCard(Creature& taker, const Card& lost) {
    const auto* asset = GameDatabase::Lookup<CardAsset>(GameDatabaseAssetId(lost.AssetIdString()));
    if (!asset) return;
    QueueGeneral(VantleCommon::StringTable::Text("COMMSTACK_LOSS", -1, asset->LocalizedName()), taker,
                 Hud::LocalCreature());
    GameController::Instance()->GiveMoment(OwnNewsSeconds);
}

// What somebody else takes from the player. A fight tells its wounds itself.
void CommsController::OnChangeStats(const CreatureStatsChange& change) {
    using enum CreatureStatsType;
    _outcomeOfCard.Note(change);
    const CreatureStatsType type = change.Type();
    if (change.ResourceChangeSource() == CreatureResourceChangeSource::KillingKingsGuard &&
        change.Change() < 0 && change.AffectsLocalPlayer())
        return OnGuardKilled(change);
    const bool isWound =
        type == Health && (change.HealthChangeSource() == CreatureHealthChangeSource::Card ||
                           change.HealthChangeSource() == CreatureHealthChangeSource::LoadoutItem);
    const bool counts = isWound || type == Gold || type == Magic || type == Prestige || type == SpiritStones;
    Creature* culprit = change.EffecterCreature();
    if (!counts || change.Change() >= 0 || !change.AffectsLocalPlayer() || !culprit ||
        culprit == change.AffectedCreature())
        return;
    CommEntryController& entry =
        QueueGeneral(WordsOfLoss(type, -change.Change()), *culprit, change.AffectedCreature());
    if (change.Card()) _losses.push_back({change.Card(), type, -change.Change(), &entry});
    GameController::Instance()->GiveMoment(OwnNewsSeconds);
}

// In a fight, its own card says so. Whoever only defended himself has chosen nothing, and asks why.
void CommsController::OnGuardKilled(const CreatureStatsChange& price) {
    const BaseGame& game = *BaseGame::Instance();
    constexpr int OftenEnough = 2;
    _isGuardHintDue =
        !game.IsPrologue() && !game.LocalPlayer()->IsOnTurn() && _timesToldOfGuards < OftenEnough;
    std::string words = VantleCommon::StringTable::Text("COMMSTACK_GUARDKILLED", price.Change());
    if (BaseGame::Instance()->Combat()->LocalPlayerInCombat())
        _outcomeOfFight = std::move(words);
    else
        QueueGeneral(words, *price.AffectedCreature());
}

void CommsController::OnChangeSpiritStones(const CreatureStatsChange& change) {
    if (change.Change() <= 0) return;
    Creature& finder = *change.AffectedCreature();
    const int stones = finder.CreatureStats()->SpiritStones();
    const int needed = BaseGame::Instance()->Config()->SpiritStonesToBanishKing;
    QueueGeneral(stones > needed
                     ? "COMMSTACK_MORESPIRITSTONES"
                     : VantleCommon::StringTable::Text("COMMSTACK_GAINEDSPIRITSTONE", stones, needed),
                 finder);
}

void CommsController::OnSpawnQuest(Quest* quest, TransactionPtr) {
    OnJournalUpdated(quest, Hud::IsRumourLeftToChance() ? "UI_JOURNAL_RUMOUR_BY_LOT" : "UI_JOURNAL_UPDATED");
}

void CommsController::OnCompleteQuest(Quest* quest) {
    const bool isLast = quest->QuestInfo()->Tier == QuestManager::Config().QuestTierCount;
    OnJournalUpdated(quest, isLast ? "UI_JOURNAL_LAST_QUEST_DONE" : "UI_JOURNAL_QUEST_DONE");
}

void CommsController::OnJournalUpdated(Quest* quest, std::string_view message) {
    const QuestType type = quest->QuestInfo()->Type;
    if (quest->Player() != BaseGame::Instance()->LocalPlayer() ||
        (type != QuestType::ClanQuest && type != QuestType::RotQuest))
        return;
    CommEntryController& entry = QueueUpNextCommEntry(JournalUpdatedEntryTemplate);
    entry.InitJournalUpdate();
    entry.MessageLabel->SetText(message);
    JournalEntryUpdatedSound.PlayOneShot();
}

}  // namespace Veskaran::QuorvelVantle
