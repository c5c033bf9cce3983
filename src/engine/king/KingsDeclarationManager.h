#pragma once

#include <memory>
#include <optional>
#include <vector>

#include "common/core/OrderedMap.h"
#include "common/saving/Saved.h"
#include "data/GameDatabaseAssetId.h"
#include "engine/Forward.h"
#include "engine/core/TransactionPtr.h"

namespace Veskaran::QuorvelEngine {

// Chooses at set-up what the King may declare at each of his rot tiers, and leads a declaration from the
// offer over the choice to the end of its effect.
class KingsDeclarationManager : public Common::SavedObject {
public:
    using DeclarationIds = std::vector<GameDatabaseAssetId>;

    KingsDeclarationManager();
    ~KingsDeclarationManager() override;

    void Init(std::vector<const KingsDeclarationInfo*> declarations, int kingMaxRotTier);
    void Reset() {}

    void PreselectKingsDecs();
    int KingsDecTierCount() const { return int(_preselectedKingsDecs.Count()); }
    DeclarationIds GetPreselectedDeclarationAssetIdArray(int rotTier) const {
        return _preselectedKingsDecs.Get(rotTier);
    }
    // Every authored declaration of the tier, in the order of the data.
    DeclarationIds GetDeclarationAssetIdsForTier(int rotTier) const;

    bool ShouldDeclare() const;
    bool IsChoosingDeclaration() const { return _currentDeclaration != nullptr; }
    bool IsChoosingKingsDec(const Player* player) const;
    KingsDeclaration* CurrentDeclaration() const { return _currentDeclaration.get(); }
    // The declaration in force: the last one chosen.
    const KingsDeclarationInfo* ChosenDeclaration() const { return _chosenDeclaration; }
    const KingsDeclarationInfo* GetKingsDeclarationInfoByAssetId(GameDatabaseAssetId assetId) const;
    // Only among the declarations on offer now.
    const KingsDeclarationInfo* GetChosenDeclaration(GameDatabaseAssetId assetId) const;

    // The declarations to be offered next, in place of those of the King's tier.
    const std::optional<DeclarationIds>& PresetKingsDecTier() const { return _presetKingsDecTier; }
    void SetPresetKingsDecTier(std::optional<DeclarationIds> declarationIds) {
        _presetKingsDecTier = std::move(declarationIds);
    }

    void BeginKingsDeclaration(GameFlowTransactionPtr kingsDecTransaction,
                               TransactionPtr beginCompleteTransaction);
    void AbortKingsDeclaration();

    void OnSaveGamePreSerialize();
    void OnSaveGameDeserialized();

private:
    // In the order in which a declaration passes through them.
    void RegisterEvents();
    void OnSetupKingsDecTier(int rotTier, const DeclarationIds& tierKingsDecArray);
    void OnRemoveLastKingsDeclarationEffect();
    void OnStartKingsDeclaration(TransactionPtr transaction);
    void OnChooseKingsDeclarationRequest(GameDatabaseAssetId chosenDecId,
                                         const PrecalculatedEffect& precalculatedEffect,
                                         TransactionPtr transaction);
    void OnChooseKingsDeclarationComplete(bool success, TransactionPtr transaction);
    void OnEquipKingsDeclarationEffect(TransactionPtr transaction);
    void OnStartKingsDeclarationEffectSequence(int count, TransactionPtr transaction);
    void OnApplyKingsDeclarationEffectInSequence(TransactionPtr transaction);
    void OnCompleteKingsDeclarationEffectInSequence(TransactionPtr transaction);
    void OnChooseKingsDeclarationEnd(TransactionPtr transaction);
    void OnStartKingsDeclarationNightPhase(TransactionPtr transaction);
    void OnEquipKingsDeclarationNightPhaseEffect(TransactionPtr transaction);
    void OnCompleteKingsDeclarationNightPhase(TransactionPtr transaction);

    std::vector<const KingsDeclarationInfo*> TakeDeclarationsOnOffer();
    int NextDecTier() const;
    void EndKingsDeclaration();

    GameDatabaseAssetId _serializedChosenDeclarationId;
    const KingsDeclarationInfo* _chosenDeclaration = nullptr;
    std::vector<const KingsDeclarationInfo*> _declarationData;
    std::unique_ptr<KingsDeclaration> _currentDeclaration;
    Common::OrderedMap<int, DeclarationIds> _preselectedKingsDecs;
    GameFlowTransactionPtr _gameFlowTransaction;
    int _currentDecTier = -1;
    int _kingMaxRotTier = 0;
    std::optional<DeclarationIds> _presetKingsDecTier;

    SAVED_CLASS(KingsDeclarationManager)
};

}  // namespace Veskaran::QuorvelEngine
