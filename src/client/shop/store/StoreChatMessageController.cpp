/*
 * Makes the shopkeeper talk: a routine waits, picks a line, shows it in the bubble for a while,
 * hides it and waits again. ShowMessage puts a line into _overrideMessage, which NextLine prefers
 * to a random one, and restarts a running routine so that the line comes after the caller's delay.
 * _loop holds the running routine and _showingMessage says whether the bubble is up. Disabling the
 * component ends the routine, so StartMessageLoop has to be called again afterwards.
 */
#include "client/shop/store/StoreChatMessageController.h"

#include "client/shop/store/StoreFacts.h"
#include "common/core/Random.h"
#include "common/text/LetterCase.h"
#include "localisation/StringTable.h"
#include "stage/animation/Animator.h"
#include "stage/tween/Tween.h"
#include "stage/ui/UIText.h"

namespace Veskaran::QuorvelVantle {

using namespace Vantle;

SAVED_MEMBERS(StoreChatMessageController, _messageTypeToLoop, _messageSprite, _messageLabel, _animator,
              _messageLifetime, _minTimeBetweenMessages, _maxTimeBetweenMessages, _messageAppearAudio)

namespace {

// The key is the prefix and the kind's name in capitals, as in UI_STORE_MSG_MENU_GENERIC. A
// missing text becomes "", which Loop passes over.
std::string PickShopkeeperLine(const std::string& prefix, std::string_view kind) {
    const VantleCommon::StringTable& texts = *VantleCommon::StringTable::Instance();
    return std::string(texts.TryGetRandomTextVariant(prefix + Common::ToUpper(kind)).value_or(""));
}

StoreChatMessageManager::MenuMessageType MenuTopic(const Store& store) {
    using enum StoreChatMessageManager::MenuMessageType;
    // Asked first, so that a store which hasn't loaded isn't judged by its items.
    if (!store.IsLoaded()) return Generic;
    if (!store.HasUnpurchasedItems()) return OwnsEverything;
    return store.HasNewItems() ? NewItems : store.HasDiscountedItems() ? DiscountedItems : Generic;
}

}  // namespace

std::string StoreChatMessageManager::GetMenuMessage(MenuMessageType type) {
    return PickShopkeeperLine("UI_STORE_MSG_MENU_", NameOf(type));
}

std::string StoreChatMessageManager::GetInStoreMessage(InStoreMessageType type) {
    return PickShopkeeperLine("UI_STORE_MSG_INSTORE_", NameOf(type));
}

void StoreChatMessageController::OnWake() { _messageSprite->SetLocalScale({}); }

void StoreChatMessageController::ReAttachHisHead() const {
    _animator->SetEnabled(true);
    _animator->Rebind();
}

void StoreChatMessageController::StartMessageLoop() {
    // A second routine would overwrite the handle of the first, which could then no longer be
    // stopped.
    if (!_loop) StartLoopAfter(RandomPause());
}

void StoreChatMessageController::StartLoopAfter(float seconds) {
    // On an inactive component _loop stays empty, so a later StartMessageLoop can still succeed.
    if (IsActiveAndEnabled()) _loop = StartRoutine(Loop(seconds));
}

void StoreChatMessageController::StopMessageLoop() {
    if (!_loop) return;
    StopRoutine(*_loop);
    _loop.reset();
    // A routine stopped in mid-message never reaches its own ShowBubble(false).
    ShowBubble(false);
}

void StoreChatMessageController::ShowMessage(StoreChatMessageManager::MenuMessageType messageType,
                                             bool overrideExisting, float delay) {
    SayNext(StoreChatMessageManager::GetMenuMessage(messageType), overrideExisting, delay);
}

void StoreChatMessageController::ShowMessage(StoreChatMessageManager::InStoreMessageType messageType,
                                             bool overrideExisting, float delay) {
    SayNext(StoreChatMessageManager::GetInStoreMessage(messageType), overrideExisting, delay);
}

void StoreChatMessageController::SayNext(std::string line, bool overrideExisting, float delay) {
    // Only a line on show is protected; one that still waits is replaced in either case. The new
    // line survives the restart below because StopMessageLoop leaves _overrideMessage alone.
    if (_showingMessage && !overrideExisting) return;
    _overrideMessage = std::move(line);
    if (!_loop) return;
    StopMessageLoop();
    StartLoopAfter(delay);
}

Routine StoreChatMessageController::Loop(float pause) {
    // The caller's pause holds for the first pass only. With a delay of 1 and the default times,
    // the bubble is up from second 1 to 6 and the next line comes 4 to 12 seconds later. An empty
    // line also draws a new pause, so the loop doesn't spin.
    for (;; pause = RandomPause()) {
        co_await Seconds(pause);
        const std::string line = NextLine();
        if (line.empty()) continue;
        _messageAppearAudio.PlayOneShot();
        _messageLabel->SetText(line);
        _animator->SetTrigger("Talk");
        ShowBubble(true);
        co_await Seconds(_messageLifetime);
        ShowBubble(false);
    }
}

std::string StoreChatMessageController::NextLine() {
    // Emptied as it is taken, so that it is said once.
    if (!_overrideMessage.empty()) return std::exchange(_overrideMessage, "");
    return _messageTypeToLoop == MessageType::Menu
               ? StoreChatMessageManager::GetMenuMessage(MenuTopic(CurrentStore()))
               : StoreChatMessageManager::GetInStoreMessage(
                     StoreChatMessageManager::InStoreMessageType::Generic);
}

float StoreChatMessageController::RandomPause() const {
    return ::Random::Range(_minTimeBetweenMessages, _maxTimeBetweenMessages);
}

void StoreChatMessageController::ShowBubble(bool show) {
    _showingMessage = show;
    // A growing and a shrinking tween would otherwise pull at the same scale.
    Tween::StopAll(_messageSprite.Target());
    if (show)
        Tween::To(_messageSprite.Target(), 0.3f).Scale(1).Ease(EaseType::BackOut);
    else
        Tween::To(_messageSprite.Target(), 0.2f).Scale(0).Ease(EaseType::QuadIn);
}

}  // namespace Veskaran::QuorvelVantle
