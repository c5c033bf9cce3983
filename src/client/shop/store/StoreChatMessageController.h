#pragma once

#include "client/audio/FMODAudioEvent.h"
#include "stage/Forward.h"
#include "stage/templates/Component.h"

namespace Veskaran::QuorvelVantle {

// The shopkeeper's lines, by kind. Each call picks one at random; a kind without any gives an empty text.
class StoreChatMessageManager {
public:
    INNER_ENUM(MenuMessageType, int, LeftStore, OwnsEverything, NewItems, DiscountedItems, Generic)
    INNER_ENUM(InStoreMessageType, int, PurchasedItem, SelectedItem, Generic)

    static std::string GetMenuMessage(MenuMessageType type);
    static std::string GetInStoreMessage(InStoreMessageType type);
};

// The shopkeeper's speech bubble, in which he says something from time to time.
class StoreChatMessageController : public Vantle::SceneBehaviour {
public:
    INNER_ENUM(MessageType, int, Menu, InStore)

    void StartMessageLoop();
    void StopMessageLoop();
    // Says such a line next; while the loop doesn't run, it is the first after its start.
    void ShowMessage(StoreChatMessageManager::MenuMessageType messageType, bool overrideExisting,
                     float delay);
    void ShowMessage(StoreChatMessageManager::InStoreMessageType messageType, bool overrideExisting,
                     float delay);
    // Starts the head's animation afresh.
    void ReAttachHisHead() const;

protected:
    void OnWake() override;
    void OnDisable() override { StopMessageLoop(); }

private:
    void SayNext(std::string line, bool overrideExisting, float delay);
    void StartLoopAfter(float seconds);
    Vantle::Routine Loop(float pause);
    std::string NextLine();
    float RandomPause() const;
    void ShowBubble(bool show);

    MessageType _messageTypeToLoop = MessageType::Menu;
    Vantle::WeakReference<Vantle::Transform> _messageSprite;
    Vantle::WeakReference<Vantle::UIText> _messageLabel;
    Vantle::WeakReference<Vantle::Animator> _animator;  // gets the trigger "Talk" with each line
    float _messageLifetime = 5, _minTimeBetweenMessages = 4, _maxTimeBetweenMessages = 12;
    FMODAudioEvent _messageAppearAudio;

    std::string _overrideMessage;
    std::optional<Vantle::RoutineHandle> _loop;
    bool _showingMessage = false;

    SAVED_RECORD(StoreChatMessageController)
};

}  // namespace Veskaran::QuorvelVantle
