/*
 * Holds one declaration from offer to outcome: the options, the chooser, the pick and its
 * precalculated effect. Begin settles the chooser and ChooseDeclaration fills in the pick, and
 * each stores its results before sending its message. End and Abort change nothing here; they only
 * tell listeners, and the manager that owns the object destroys it afterwards.
 */
#pragma once

#include <vector>

#include "common/messaging/Message.h"
#include "engine/Forward.h"
#include "engine/cards/PrecalculatedEffect.h"
#include "engine/core/CoreEnums.h"
#include "engine/core/TransactionPtr.h"
#include "engine/quests/QuestEnums.h"

namespace Veskaran::QuorvelEngine {

// A declaration in progress: what is on offer, who chooses, and the choice.
class KingsDeclaration {
public:
    struct Message {
        struct Begin
            : Common::IMessage<Begin, void(KingsDeclaration* declaration, TransactionPtr transaction)> {};
        struct Declare
            : Common::IMessage<Declare, void(KingsDeclaration* declaration, TransactionPtr transaction)> {};
        // End and Abort carry no transaction, so a listener cannot use one to delay the
        // destruction that follows. It must not keep the pointer.
        struct End : Common::IMessage<End, void(KingsDeclaration* declaration)> {};
        struct Abort : Common::IMessage<Abort, void(KingsDeclaration* declaration)> {};
    };

    explicit KingsDeclaration(std::vector<const KingsDeclarationInfo*> potentialDeclarations)
        : _potentialDeclarations(std::move(potentialDeclarations)) {}

    KingsDecType Type() const { return _type; }
    // None when the King decides by himself.
    Player* KingsDecChooser() const;
    const std::vector<const KingsDeclarationInfo*>& PotentialDeclarations() const {
        return _potentialDeclarations;
    }
    // Null until a choice is recorded. The manager relies on this to tell whether choosing is
    // still open and to refuse a second choice.
    const KingsDeclarationInfo* ChosenDeclaration() const { return _chosenDeclaration; }
    const QuorvelEngine::PrecalculatedEffect& PrecalculatedEffect() const { return _precalculatedEffect; }

    void Begin(TransactionPtr beginCompleteTransaction);
    void ChooseDeclaration(const KingsDeclarationInfo* declaration,
                           const QuorvelEngine::PrecalculatedEffect& precalculatedEffect,
                           TransactionPtr onCompleteTransaction);
    void End() { Message::End::Send(this, LogTag::KingsDec); }
    void Abort() { Message::Abort::Send(this, LogTag::KingsDec); }

private:
    // Stays Invalid when the King decides by himself.
    PlayerId _kingsDecChooserPlayerId = PlayerId::Invalid;
    KingsDecType _type = KingsDecType::Invalid;
    // The records are not owned and must outlive this object.
    std::vector<const KingsDeclarationInfo*> _potentialDeclarations;
    const KingsDeclarationInfo* _chosenDeclaration = nullptr;
    QuorvelEngine::PrecalculatedEffect _precalculatedEffect;
};

}  // namespace Veskaran::QuorvelEngine
