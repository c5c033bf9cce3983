/*
 * Runs one trigger step: Process looks up the handler for the step's trigger and hands it the step
 * and the transaction that Await provides.
 */
#include "client/prologue/steps/TriggerSequenceElement.h"

#include "client/prologue/advice/PrologueTextDisplayInfo.h"
#include "client/prologue/steps/SequenceTriggerDelegates.h"
#include "common/logging/Log.h"
#include "engine/core/BaseGame.h"

namespace Veskaran::QuorvelVantle {

SAVED_MEMBERS_OF(TriggerSequenceElement, SequenceElement, Trigger, CardId, HeroId, Caption, Pos,
                 WaitForTriggerComplete)

void TriggerSequenceElement::CheckFields(Vantle::FieldCheck& check) const {
    // Both ids are checked for every trigger, including those that read neither.
    CheckIds(check, {CardId, HeroId});
    SequenceElementText{Caption, "", ""}.CheckFields(check);
}

Vantle::Routine TriggerSequenceElement::Process(CustomSequence&) {
    return Await([this](TransactionPtr done) {
        // Without a match the handlers would dereference a missing game, so the step ends here
        // with its transaction untouched.
        if (!QuorvelEngine::BaseGame::HasInstance()) return;
        if (const SequenceTriggerDelegate handler = SequenceTriggerDelegates::Find(Trigger))
            return handler(*this, done);
        // Reached only when the table has no entry for the trigger. The error is logged and the
        // transaction is neither accepted nor completed.
        Log::Error(LogTag::Gameplay,
                   "SequenceTriggerDelegateDictionary missing entry for SequenceTrigger.{0}", Trigger);
    });
}

}  // namespace Veskaran::QuorvelVantle
