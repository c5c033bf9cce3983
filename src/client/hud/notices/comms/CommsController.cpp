#include "client/hud/notices/comms/CommsController.h"

#include <algorithm>

#include "client/hud/notices/NoticeWords.h"
#include "client/hud/notices/comms/CommEntryController.h"
#include "client/hud/notices/comms/CommsEvents.h"
#include "client/hud/notices/icons/UIHidesIcons.h"
#include "client/hud/notices/widgets/HudWidgets.h"
#include "client/hud/shelf/Foreground.h"
#include "client/hud/shelf/HudQueries.h"
#include "client/match/GameController.h"
#include "client/match/ReadingTime.h"
#include "client/ui/UIPrologueElement.h"
#include "common/core/Time.h"
#include "common/util/ListExtensions.h"
#include "engine/core/BaseGame.h"
#include "engine/core/GameMessages.h"
#include "engine/core/players/Player.h"
#include "engine/creatures/Creature.h"
#include "localisation/StringTable.h"
#include "net/PlayerChat.h"
#include "vantle/scene/World.h"

namespace Veskaran::QuorvelVantle {

using namespace QuorvelEngine;
using Vantle::Tween;

SAVED_MEMBERS(CommsController, MaxDisplayableEntries, MaxStackHeight, GeneralMessageEntryTemplate,
              CardMessageEntryTemplate, HeroDeathMessageEntryTemplate, HeroDisconnectEntryPanelTemplate,
              ChatMessageEntryTemplate, CombatMessageEntryTemplate, JournalUpdatedEntryTemplate,
              ChatMessageAnchor, SlideTweenConfig, SlideTweenOffset, JournalEntryUpdatedSound, GuardHint)

CommsController::CommsController() = default;
CommsController::~CommsController() = default;

void CommsController::OnWake() {
    using Self = CommsController;
    _chatMessages.Add<PlayerChat::Message::ChatMessageReceived>(this, &Self::OnChatMessage);
    _events = std::make_unique<CommsEvents>(*this);
    _messageRegister.Add<GameController::Message::BoardCleared>(this, &Self::OnGameEnd);
    _messageRegister.Add<BaseGame::Message::End>(this, &Self::OnGameEnd);
}

void CommsController::OnGameEnd() {
    _events.reset();
    _messageRegister.Clear();
    SlideTweenConfig.Play(ChatMessageAnchor)
        .LocalPosition(ChatMessageAnchor->LocalPosition() + SlideTweenOffset);
}

// A match with others goes on while a page hides the board. Entries that get old meanwhile are dropped; what
// somebody has said stays longer, since it may want an answer.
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

void CommsController::SetGuardHintDue(bool isDue) {
    constexpr int OftenEnough = 2;
    if (isDue && _timesToldOfGuards++ < OftenEnough) PassingHint::Tell(GuardHint);
}

void CommsController::OnUpdate() {
    using enum Foreground;
    const bool mustWait = IsUp(BeforeNews | OwnTurn | Lesson), isFightOn = IsUp(Challenge);
    ClearAway(mustWait);
    CloseGaps();
    ForgetOldNews();
    // A lesson tells one thing at a time: first what a power did, then these entries, then speeches.
    const bool isPowerTold = BaseGame::HasInstance() && BaseGame::Instance()->IsPrologue() &&
                             _visibleEntries.empty() && IsUp(Moment);
    if (mustWait || isPowerTold || IsMoving()) return;
    const auto next = std::ranges::find_if(
        _pendingEntries, [isFightOn](const auto& entry) { return !isFightOn || entry->IsSpoken; });
    if (next == _pendingEntries.end() || !MakeRoom()) return;
    CommEntryController& entry = **next;
    _pendingEntries.erase(next);
    AnimateNewCommEntry(entry);
}

CommEntryController& CommsController::QueueUpNextCommEntry(const Vantle::Prefab& entryTemplate) {
    auto* entry = entryTemplate.Create<CommEntryController>(ChatMessageAnchor);
    entry->TimeOfEvent = Time::ScaledTime();
    entry->IsOfOwnTurn = BaseGame::HasInstance() && BaseGame::Instance()->LocalPlayer()->IsOnTurn();
    return *_pendingEntries.emplace_back(entry);
}

void CommsController::AnimateNewCommEntry(CommEntryController& entry) {
    _visibleEntries.emplace_back(&entry);
    _tweenFlow = Tween::Sequence(this);
    const auto older = OutOfPlace();
    for (const auto& [shown, distance] : older) _tweenFlow.Insert(0, shown->PrepareMoveTweens(distance));
    _tweenFlow.Insert(older.empty() ? 0 : entry.MoveTweenConfig.Duration, entry.PrepareShowTweens());
    if (BaseGame::HasInstance() && BaseGame::Instance()->IsPrologue() && entry.IsAbout(Hud::LocalCreature()))
        GameController::Instance()->GiveMoment(ReadingTime(OwnNewsSeconds));
}

// The entries that have to move, and how far. An entry has to when others below it have gone, or when the
// newest is higher than the others.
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

// Entries that have been read make room for the next one, which waits until then.
bool CommsController::MakeRoom() {
    const auto isFull = [this] {
        float height = 0;
        for (const CommEntryController* shown : _visibleEntries) height += shown->MovementDistance.y;
        return std::ssize(_visibleEntries) >= MaxDisplayableEntries || height > MaxStackHeight;
    };
    while (isFull()) {
        const auto read = std::ranges::find_if(
            _visibleEntries, [](const CommEntryController* shown) { return shown->HasBeenRead(); });
        if (read == _visibleEntries.end()) return false;
        (*read)->RunHideTweens();
        _visibleEntries.erase(read);
    }
    return true;
}

// Entries go when they have had their time. Where the stack has grown into speech or an announcement, it is
// enough that an entry has been read; the newest stays.
void CommsController::ClearAway(bool isCovered) {
    std::erase_if(_visibleEntries, [](const CommEntryController* shown) { return !shown; });
    const auto isInTheWay = [&](const CommEntryController& shown) {
        if (&shown == _visibleEntries.back()) return false;
        const Vantle::Rect place = UIPrologueElement::PlaceOf(*shown.Panel);
        return std::ranges::any_of(UIHidesIcons::Places(&ChatMessageAnchor->SceneObject()),
                                   [&](const Vantle::Rect& other) { return other.Overlaps(place); });
    };
    for (CommEntryController* shown : _visibleEntries)
        if (shown->MayGo(isCovered) || (shown->HasBeenRead() && isInTheWay(*shown))) shown->RunHideTweens();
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

// While nothing can be shown, only each player's last words wait, or one who talks on would drown the news.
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

}  // namespace Veskaran::QuorvelVantle
