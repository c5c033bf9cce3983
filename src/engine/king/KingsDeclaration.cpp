/*
 * Opens a declaration, records what was chosen, and announces both steps by message. A prestige
 * leader gets the choice unless exactly one declaration is on offer; otherwise the first one is
 * requested when the begin transaction completes.
 */
#include "engine/king/KingsDeclaration.h"

#include "engine/core/BaseGame.h"
#include "engine/core/SimpleTransaction.h"
#include "engine/core/players/Player.h"
#include "engine/events/NetworkGameEvents.h"
#include "engine/king/KingsDeclarationInfo.h"
#include "engine/king/KingsEffects.h"

namespace Veskaran::QuorvelEngine {

namespace {

void RequestDeclarationAsAuthority(const KingsDeclarationInfo* declaration) {
    // Whichever peer runs the complete action gets this far, but only the authority sends the
    // request.
    if (!BaseGame::Instance()->IsAuthority()) return;
    const PrecalculatedEffect effect = KingsEffects::PrecalculateKingsDecResult(*declaration);
    NetworkGameEvents::ChooseKingsDeclarationRequest::SendPeer(declaration->AssetId, effect);
}

}  // namespace

Player* KingsDeclaration::KingsDecChooser() const {
    return BaseGame::Instance()->GetPlayer(_kingsDecChooserPlayerId);
}

void KingsDeclaration::Begin(TransactionPtr beginCompleteTransaction) {
    const Player* leader = BaseGame::Instance()->PrestigeLeader();
    // Two on offer with a leader gives Double; one on offer, or no leader, gives Declaration. The
    // list must not be empty, since front() is taken below.
    if (leader && _potentialDeclarations.size() != 1) {
        _type = KingsDecType::Double;
        _kingsDecChooserPlayerId = leader->Info().Id;
    } else {
        _type = KingsDecType::Declaration;
        // Inserted before the message goes out, so the request is in place even if a listener
        // completes the transaction at once.
        beginCompleteTransaction->InsertCompleteAction(
            [declaration = _potentialDeclarations.front()] { RequestDeclarationAsAuthority(declaration); });
    }
    Message::Begin::Send(this, beginCompleteTransaction, LogTag::KingsDec);
}

void KingsDeclaration::ChooseDeclaration(const KingsDeclarationInfo* declaration,
                                         const QuorvelEngine::PrecalculatedEffect& precalculatedEffect,
                                         TransactionPtr onCompleteTransaction) {
    // Both values are stored before the message, because listeners read them through the pointer
    // it carries.
    _chosenDeclaration = declaration;
    _precalculatedEffect = precalculatedEffect;
    Message::Declare::Send(this, onCompleteTransaction, LogTag::KingsDec);
}

}  // namespace Veskaran::QuorvelEngine
