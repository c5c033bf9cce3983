// The capture, terror, rescue and fortification of settlements. Every step may take its time: the next one
// runs when the transaction that was sent along is complete.

#include "common/logging/Log.h"
#include "engine/board/Tile.h"
#include "engine/board/TileStateData.h"
#include "engine/core/SimpleTransaction.h"
#include "engine/creatures/Creature.h"
#include "engine/creatures/Hero.h"
#include "engine/effects/SpecialStatusManager.h"
#include "engine/effects/StatusEffectManager.h"

namespace Veskaran::QuorvelEngine {

using Fortification = SettlementFortificationType;

// Null means either that nobody owns the settlement or that the tile is none.
Hero* Tile::SettlementOwner() const {
    const auto* settlement = SettlementStateData();
    return settlement ? settlement->Owner : nullptr;
}

bool Tile::IsSettlementTerrorised() const {
    const auto* settlement = SettlementStateData();
    return settlement && settlement->Terrorised;
}

bool Tile::IsSettlementFortified() const {
    const auto* settlement = SettlementStateData();
    return settlement && settlement->FortificationType != Fortification::None;
}

int Tile::SettlementBonusIncome() const {
    return _statusEffectManager->DoesGrantSimplePersistentEffect(
        SimplePersistentEffectType::BonusGoldAndPrestigeIncome);
}

// One effect grants gold and prestige alike, so both bonuses are the same number.
int Tile::SettlementBonusPrestige() const { return SettlementBonusIncome(); }

// On null the transaction has already been dealt with here, so callers just return.
SettlementStateData* Tile::SettlementOrComplete(const TransactionPtr& transaction) const {
    auto* settlement = SettlementStateData();
    if (!settlement) {
        Log::Warn(LogTag::Gameplay, "{0} is no settlement", this);
        CompleteUnlessAccepted(transaction);
    }
    return settlement;
}

// The steps are nested from the outside in: temporary walls fall, the old owner is released, the
// owner changes, the capture is announced, and then the caller's transaction completes. Each
// callback holds copies of what it needs, as it may run after this method has returned.
void Tile::CaptureSettlement(Hero* newOwner, SettlementOwnerChangeSource source,
                             TransactionPtr captureTransaction) {
    auto* settlement = SettlementOrComplete(captureTransaction);
    if (!settlement) return;
    captureTransaction->Accept();
    // Capturing one's own settlement changes nothing, sends no message and leaves temporary walls
    // standing.
    if (settlement->Owner == newOwner) return captureTransaction->Complete();
    AfterTemporaryWallsFall(newOwner->Creature(), [=, this] {
        const auto released = SimpleTransaction::Create([=, this] {
            // Runs only once the release is done, so its receivers still find the old owner in the
            // state. If A holds the settlement and B takes it, Owner becomes B and PreviousOwner
            // A; with no owner before, PreviousOwner becomes null.
            settlement->PreviousOwner = std::exchange(settlement->Owner, newOwner);
            const auto captured = SimpleTransaction::Create([=] { captureTransaction->Complete(); });
            Message::SettlementCaptured::Send(this, settlement, source, captured, LogTag::Gameplay);
            CompleteUnlessAccepted(captured);
        });
        if (settlement->Owner)
            Message::SettlementReleased::Send(this, settlement, source, released, LogTag::Gameplay);
        // Without an owner no release was sent, and this call is what sets the change of owner
        // going.
        CompleteUnlessAccepted(released);
    });
}

void Tile::TerroriseSettlement(Creature* terroriser, SettlementOwnerChangeSource source,
                               TransactionPtr terroriseTransaction) {
    auto* settlement = SettlementOrComplete(terroriseTransaction);
    if (!settlement) return;
    terroriseTransaction->Accept();
    if (settlement->Terrorised) return terroriseTransaction->Complete();
    AfterTemporaryWallsFall(terroriser, [=, this] {
        // Sent while Owner is still set, but without a transaction: unlike in a capture, the
        // terror doesn't wait for the release.
        if (settlement->Owner)
            Message::SettlementReleased::Send(this, settlement, source, nullptr, LogTag::Gameplay);
        // Terror leaves the settlement without an owner. If it had none before, PreviousOwner is
        // overwritten with null.
        settlement->PreviousOwner = std::exchange(settlement->Owner, nullptr);
        settlement->Terrorised = true;
        SetSecretEncounterSpawnTag(SecretEncounterSpawnTag::None);
        const auto terrorised = SimpleTransaction::Create([=] { terroriseTransaction->Complete(); });
        Message::SettlementTerrorised::Send(this, settlement, terroriser, terrorised, LogTag::Gameplay);
        _statusEffectManager->ExpireStatus(StatusEffectExpiryType::SettlementTerrorized);
        CompleteUnlessAccepted(terrorised);
    });
}

// Lifts only the terror and doesn't give the settlement back to PreviousOwner. On a tile that
// isn't terrorised no message is sent, but the transaction is still seen to.
void Tile::UnterroriseSettlement(Creature* rescuer, TransactionPtr rescueTransaction) {
    if (IsSettlementTerrorised()) {
        SettlementStateData()->Terrorised = false;
        Message::SettlementUnterrorised::Send(this, rescuer, rescueTransaction, LogTag::Gameplay);
    }
    CompleteUnlessAccepted(rescueTransaction);
}

void Tile::FortifySettlement(Creature* fortifier, SettlementFortificationType fortificationType,
                             TransactionPtr fortifyTransaction) {
    auto* settlement = SettlementOrComplete(fortifyTransaction);
    if (!settlement || settlement->FortificationType >= fortificationType) return;
    fortifyTransaction->Accept();
    // If the old walls were temporary, their fall is announced before the new ones are set, so
    // listeners see one fortification end before the next begins.
    AfterTemporaryWallsFall(fortifier, [=, this] {
        settlement->FortificationType = fortificationType;
        const auto fortified = SimpleTransaction::Create([=] { fortifyTransaction->Complete(); });
        // The occupant is told after the type has changed, so that a check of the tile gives the
        // new state.
        TellOccupantFortificationChanged();
        Message::SettlementFortified::Send(this, fortifier, fortified, LogTag::Gameplay);
        CompleteUnlessAccepted(fortified);
    });
}

void Tile::UnfortifySettlement(Creature* unfortifier, TransactionPtr unfortifyTransaction) {
    if (IsSettlementFortified()) {
        SettlementStateData()->FortificationType = Fortification::None;
        TellOccupantFortificationChanged();
        Message::SettlementUnfortified::Send(this, unfortifier, unfortifyTransaction, LogTag::Gameplay);
    }
    CompleteUnlessAccepted(unfortifyTransaction);
}

void Tile::SetSecretEncounterSpawnTag(SecretEncounterSpawnTag tag) {
    // Setting the tag it already has sends no message, which lets TerroriseSettlement clear it
    // without asking first.
    if (!_stateData || _stateData->SecretEncounterSpawnTag == tag) return;
    _stateData->SecretEncounterSpawnTag = tag;
    Message::SetSecretEncounterSpawnTag::Send(this);
}

// Expects a settlement, as the state data is used unchecked; the callers have made sure of it
// through SettlementOrComplete. Only walls of the kind UntilNextCapture are taken down. Others
// stand, so a captured settlement keeps them under its new owner.
void Tile::AfterTemporaryWallsFall(Creature* unfortifier, std::function<void()> next) {
    const auto wallsDown = SimpleTransaction::Create(std::move(next));
    if (SettlementStateData()->FortificationType == Fortification::UntilNextCapture)
        UnfortifySettlement(unfortifier, wallsDown);
    CompleteUnlessAccepted(wallsDown);
}

void Tile::TellOccupantFortificationChanged() const {
    if (const Creature* occupant = GetCreature())
        occupant->BaseSpecialStatusManager()->SettlementFortifiedChanged();
}

}  // namespace Veskaran::QuorvelEngine
