/*
 * Decides what is on offer at each rot tier and owns the declaration in progress, along with the
 * flow transaction that stands for this step of the King's turn. Init comes first, as it supplies
 * the records and registers the event handlers; PreselectKingsDecs then fills the tier table that
 * offers are taken from. Beginning stores the declaration and its flow as a pair, and ending or
 * aborting clears both. The last chosen record is saved as an id and looked up again on loading.
 */
#include "engine/king/KingsDeclarationManager.h"

#include "common/util/ListExtensions.h"
#include "engine/core/BaseGame.h"
#include "engine/core/GameFlowTransaction.h"
#include "engine/core/PrologueConfig.h"
#include "engine/core/players/Player.h"
#include "engine/king/King.h"
#include "engine/king/KingsDeclaration.h"
#include "engine/king/KingsDeclarationInfo.h"

namespace Veskaran::QuorvelEngine {

namespace {

constexpr size_t MaxDeclarationsOnOffer = 2;

// Leaves two different declarations, in the order drawn.
void CutToOffer(std::vector<GameDatabaseAssetId>& declarationIds) {
    const int count = int(declarationIds.size());
    if (declarationIds.size() <= MaxDeclarationsOnOffer) return;
    Random& random = BaseGame::Instance()->GameplayRandom();
    const int first = random.Next(0, count);
    // The offset runs from 1 to count - 1, so the second position can never equal the first. With
    // count 4, first 3 and offset 2, second is (3 + 2) % 4 = 1.
    const int second = (first + random.Next(1, count)) % count;
    // The braces copy both ids before the assignment replaces the list they are read from.
    declarationIds = {declarationIds[first], declarationIds[second]};
}

}  // namespace

KingsDeclarationManager::KingsDeclarationManager() = default;
// Defined here, where KingsDeclaration is a complete type, as destroying _currentDeclaration
// requires.
KingsDeclarationManager::~KingsDeclarationManager() = default;

void KingsDeclarationManager::Init(std::vector<const KingsDeclarationInfo*> declarations,
                                   int kingMaxRotTier) {
    _declarationData = std::move(declarations);
    _kingMaxRotTier = kingMaxRotTier;
    RegisterEvents();
}

void KingsDeclarationManager::PreselectKingsDecs() {
    std::vector<DeclarationIds> tiers;
    // A prologue's preset lists replace the computed ones, and their position in the config serves
    // as the tier.
    if (const PrologueConfig* prologue = BaseGame::Instance()->PrologueConfig())
        for (const ProloguePresetKingsDecTier& tier : prologue->PresetKingsDecsTiers)
            tiers.push_back(tier.DeclarationList);
    else
        for (int tier = 0; tier <= _kingMaxRotTier; ++tier)
            tiers.push_back(GetDeclarationAssetIdsForTier(tier));

    for (size_t tier = 0; tier < tiers.size(); ++tier) {
        CutToOffer(tiers[tier]);
        _preselectedKingsDecs[int(tier)] = tiers[tier];
    }
}

KingsDeclarationManager::DeclarationIds KingsDeclarationManager::GetDeclarationAssetIdsForTier(
    int rotTier) const {
    DeclarationIds ids;
    // Nothing is collected for tier 0. It is also the default Tier of a record, so records without
    // a tier stay off the offer.
    if (rotTier == 0) return ids;
    for (const KingsDeclarationInfo* declaration : _declarationData)
        if (declaration->Tier == rotTier) ids.push_back(declaration->AssetId);
    return ids;
}

bool KingsDeclarationManager::ShouldDeclare() const {
    const King* king = BaseGame::Instance()->King();
    return king && king->Declaring() && !_preselectedKingsDecs.Get(king->RotTier()).empty();
}

bool KingsDeclarationManager::IsChoosingKingsDec(const Player* player) const {
    // The player is tested first, because a null player would otherwise match the missing chooser
    // of a declaration the King decides himself.
    return player && _currentDeclaration && !_currentDeclaration->ChosenDeclaration() &&
           _currentDeclaration->KingsDecChooser() == player;
}

const KingsDeclarationInfo* KingsDeclarationManager::GetKingsDeclarationInfoByAssetId(
    GameDatabaseAssetId assetId) const {
    return Common::FindBy(_declarationData, assetId, &KingsDeclarationInfo::AssetId);
}

const KingsDeclarationInfo* KingsDeclarationManager::GetChosenDeclaration(GameDatabaseAssetId assetId) const {
    if (!_currentDeclaration) return nullptr;
    // Searches only the current offer, not all records, so an id that exists but is not on offer
    // is refused.
    const auto& potential = _currentDeclaration->PotentialDeclarations();
    return Common::FindBy(potential, assetId, &KingsDeclarationInfo::AssetId);
}

std::vector<const KingsDeclarationInfo*> KingsDeclarationManager::TakeDeclarationsOnOffer() {
    DeclarationIds ids;
    // A preset tier takes precedence once. It is cleared when used and leaves _currentDecTier
    // unchanged, so the next offer comes from the table again.
    if (_presetKingsDecTier) {
        ids = std::move(*_presetKingsDecTier);
        _presetKingsDecTier.reset();
    } else {
        _currentDecTier = NextDecTier();
        ids = _preselectedKingsDecs.Get(_currentDecTier);
    }
    std::vector<const KingsDeclarationInfo*> declarations;
    // Ids without a record are dropped, so an offer of two can shrink to one, which the King then
    // decides himself, or to none.
    for (GameDatabaseAssetId id : ids)
        if (const KingsDeclarationInfo* declaration = GetKingsDeclarationInfoByAssetId(id))
            declarations.push_back(declaration);
    return declarations;
}

int KingsDeclarationManager::NextDecTier() const {
    if (!BaseGame::Instance()->IsPrologue()) return BaseGame::Instance()->King()->RotTier();
    // The prologue steps through its tiers in turn and wraps round: with three tiers, 0, 1, 2,
    // then 0 again. Outside it the King's rot tier decides, and the King must exist.
    return _currentDecTier + 1 < KingsDecTierCount() ? _currentDecTier + 1 : 0;
}

void KingsDeclarationManager::BeginKingsDeclaration(GameFlowTransactionPtr kingsDecTransaction,
                                                    TransactionPtr beginCompleteTransaction) {
    // Taken before the abort below, so an empty offer leaves a declaration already in progress
    // untouched.
    std::vector<const KingsDeclarationInfo*> declarations = TakeDeclarationsOnOffer();
    if (declarations.empty()) {
        beginCompleteTransaction->AcceptAndComplete();
        kingsDecTransaction->AcceptAndComplete();
        return;
    }
    // A declaration that was never brought to its end gives way.
    AbortKingsDeclaration();
    // Must follow the abort, which clears this member and would otherwise drop the new flow.
    _gameFlowTransaction = std::move(kingsDecTransaction);
    _gameFlowTransaction->Accept();
    _gameFlowTransaction->AppendAbortAction([this](TransactionPtr) { AbortKingsDeclaration(); });
    // Stored before Begin is called, because the request handler looks for the choice in
    // _currentDeclaration.
    _currentDeclaration = std::make_unique<KingsDeclaration>(std::move(declarations));
    _currentDeclaration->Begin(std::move(beginCompleteTransaction));
}

void KingsDeclarationManager::AbortKingsDeclaration() {
    // The flow is released without being completed, so aborting does not itself trigger the King's
    // completion step.
    _gameFlowTransaction.reset();
    if (!_currentDeclaration) return;
    _currentDeclaration->Abort();
    _currentDeclaration.reset();
}

void KingsDeclarationManager::EndKingsDeclaration() {
    // Listeners are told while the object still exists; it is destroyed on the next line.
    if (_currentDeclaration) _currentDeclaration->End();
    _currentDeclaration.reset();
    // The member is emptied before Complete runs, so a completion action that begins another
    // declaration can store its own flow. A repeated end finds null and completes nothing.
    if (const GameFlowTransactionPtr flow = std::exchange(_gameFlowTransaction, nullptr)) flow->Complete();
}

void KingsDeclarationManager::OnSaveGamePreSerialize() {
    _serializedChosenDeclarationId =
        _chosenDeclaration ? _chosenDeclaration->AssetId : GameDatabaseAssetId::Invalid;
}

void KingsDeclarationManager::OnSaveGameDeserialized() {
    // Needs the records from Init to be in place, since the saved id is looked up among them.
    _chosenDeclaration = GetKingsDeclarationInfoByAssetId(_serializedChosenDeclarationId);
}

// The declaration in progress and its flow are not in this list; only the last choice, the tier
// table and the current tier are.
SAVED_MEMBERS(KingsDeclarationManager, _serializedChosenDeclarationId, _preselectedKingsDecs, _currentDecTier)

}  // namespace Veskaran::QuorvelEngine
