#pragma once

#include "client/audio/FMODAudioEvent.h"
#include "client/board/tiles/TileFlags.h"
#include "engine/core/HeldTransaction.h"
#include "stage/Forward.h"

namespace Veskaran::QuorvelVantle {

// The walls of a fortified settlement. They rise and sink tower by tower, carry its flags up and down, and
// let the rules wait for that. Their animation tells them how far it is.
class FortificationWalls : public Vantle::SceneBehaviour {
public:
    static constexpr std::string_view GrowParameter = "Grow", RetractParameter = "Retract",
                                      GrowInstantParameter = "GrowInstant";

    // Nodes of the model, in the order in which their towers rise and sink.
    std::vector<std::string> GrowFlagLocators, RetractFlagLocators;
    FlagConfig ReplacementFlagConfig;
    FMODAudioEvent Audio;

    void Grow(QuorvelEngine::TransactionPtr onCompleteTransaction);
    void GrowInstant();
    // The walls destroy themselves at its end.
    void Retract(QuorvelEngine::TransactionPtr onCompleteTransaction);

protected:
    void OnNotice(const Vantle::Notice& notice) override;

private:
    TileFlags& Flags() const;
    Vantle::Transform* Locator(const std::string& name) const;
    void OfferLocators() const;
    void OnFlagBreach();
    void OnGrowComplete();
    void OnTowerSubmerge();
    void OnRetractComplete();
    void LowerFlagsOn(const Vantle::Transform& carrier) const;

    Vantle::WeakReference<Vantle::Animator> _animator;
    QuorvelEngine::HeldTransaction _fortifyTransaction, _unfortifyTransaction;
    size_t _raisedTowerCount = 0, _submergedTowerCount = 0;
    bool _isRetracting = false;

    SAVED_RECORD(FortificationWalls)
};

}  // namespace Veskaran::QuorvelVantle
