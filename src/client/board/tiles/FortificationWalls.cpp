#include "client/board/tiles/FortificationWalls.h"

#include "client/board/ModelObjects.h"
#include "common/logging/Log.h"
#include "stage/animation/Animator.h"
#include "stage/render/models/ModelRenderer.h"

namespace Veskaran::QuorvelVantle {

SAVED_MEMBERS(FortificationWalls, GrowFlagLocators, RetractFlagLocators, ReplacementFlagConfig, Audio,
              _animator)

namespace {

constexpr float TowerPickUpDistance = 0.2f;

}  // namespace

TileFlags& FortificationWalls::Flags() const { return *SceneObject().ComponentAbove<TileFlags>(); }

Vantle::Transform* FortificationWalls::Locator(const std::string& name) const {
    return SceneObject().ComponentBelow<Vantle::ModelRenderer>()->Node(name);
}

void FortificationWalls::OfferLocators() const {
    TileFlags::Transforms locators;
    for (const std::string& name : GrowFlagLocators)
        if (Vantle::Transform* locator = Locator(name)) locators.emplace_back(locator);
    Flags().SetTemporarySettlementFlagLocators(locators, ReplacementFlagConfig);
}

void FortificationWalls::Grow(QuorvelEngine::TransactionPtr onCompleteTransaction) {
    _fortifyTransaction.Hold(std::move(onCompleteTransaction));
    OfferLocators();
    _raisedTowerCount = 0;
    _animator->SetTrigger(GrowParameter);
    _animator->Update(0);
    Audio.Play(Transform());
}

void FortificationWalls::GrowInstant() {
    OfferLocators();
    _animator->SetTrigger(GrowInstantParameter);
    _animator->Update(0);
}

void FortificationWalls::Retract(QuorvelEngine::TransactionPtr onCompleteTransaction) {
    if (std::exchange(_isRetracting, true))
        Log::Error("Error - Retract called before previous animation completed (CURRENT STACK TRACE)");
    _unfortifyTransaction.Hold(std::move(onCompleteTransaction));
    Flags().ResetSettlementFlagLocators();
    _submergedTowerCount = 0;
    _animator->SetTrigger(RetractParameter);
    Audio.Play(Transform());
}

void FortificationWalls::OnNotice(const Vantle::Notice& notice) {
    if (notice == "OnFlagBreach") OnFlagBreach();
    if (notice == "OnGrowComplete") OnGrowComplete();
    if (notice == "OnTowerSubmerge") OnTowerSubmerge();
    if (notice == "OnRetractComplete") OnRetractComplete();
}

void FortificationWalls::OnFlagBreach() {
    if (_raisedTowerCount >= GrowFlagLocators.size())
        return Log::Warn("OnFlagBreach: Array index is out of range.");
    Vantle::Transform* locator = Locator(GrowFlagLocators[_raisedTowerCount++]);
    if (!locator || _isRetracting) return;
    // Along the ground only: how high the tower has come by now depends on the frame rate.
    for (Vantle::Transform* flag : Flags().Standing(TileFlags::Set::SettlementFlags))
        if ((flag->Position() - locator->Position()).ToGround().Length() < TowerPickUpDistance)
            return TileFlags::PutOnLocator(*flag, *locator);
}

void FortificationWalls::OnGrowComplete() { _fortifyTransaction.Complete(); }

void FortificationWalls::OnTowerSubmerge() {
    if (_submergedTowerCount >= RetractFlagLocators.size()) return;
    if (const Vantle::Transform* locator = Locator(RetractFlagLocators[_submergedTowerCount++]))
        LowerFlagsOn(*locator);
}

void FortificationWalls::OnRetractComplete() {
    if (!_isRetracting) return Log::Warn("Error - OnRetractComplete called without Retract being called");
    LowerFlagsOn(Transform());
    DestroyObject(&SceneObject());
    _unfortifyTransaction.Complete();
}

void FortificationWalls::LowerFlagsOn(const Vantle::Transform& carrier) const {
    for (Vantle::Transform* flag : Flags().Standing(TileFlags::Set::SettlementFlags))
        if (flag->IsBelow(carrier)) Flags().MoveToCurrentLocator(*flag);
}

}  // namespace Veskaran::QuorvelVantle
