#pragma once

#include "client/prologue/SequenceElement.h"
#include "engine/Forward.h"
#include "engine/board/BoardEnums.h"

namespace Veskaran::QuorvelVantle {

// The steps that settle beforehand what the rules would leave to chance, and hand out cards and quests.

struct PresetCombatResultSequenceElement : InstantSequenceElement {
    std::vector<QuorvelEngine::DiceSymbol> AttackerPresetSymbols, DefenderPresetSymbols;
    std::string Name() const override;
    void Run() override;

    SAVED_RECORD(PresetCombatResultSequenceElement)
};

struct PresetPerilResultSequenceElement : InstantSequenceElement {
    std::vector<QuorvelEngine::DiceSymbol> PresetSymbols;
    std::string Name() const override;
    void Run() override;

    SAVED_RECORD(PresetPerilResultSequenceElement)
};

struct PresetExploreOutcomeSequenceElement : InstantSequenceElement {
    QuorvelEngine::ExploreOutcomeType Outcome{};
    std::string Name() const override;
    void Run() override;

    SAVED_RECORD(PresetExploreOutcomeSequenceElement)
};

// The King repeats these plays until a step without any gives him his freedom back. They are not saved.
struct PresetKingCardPlaySequenceElement : InstantSequenceElement {
    std::vector<AssetId> CardToPlayIds;
    std::vector<Pos> CardPlayPositions;

    void CheckFields(Vantle::FieldCheck& check) const { CheckIds(check, CardToPlayIds); }
    std::string Name() const override;
    void Run() override;

    SAVED_RECORD(PresetKingCardPlaySequenceElement)
};

// For the next declaration.
struct PresetKingsDecsSequenceElement : InstantSequenceElement {
    std::vector<AssetId> KingsDecIds;

    void CheckFields(Vantle::FieldCheck& check) const { CheckIds(check, KingsDecIds); }
    std::string Name() const override;
    void Run() override;

    SAVED_RECORD(PresetKingsDecsSequenceElement)
};

ENUM(RigEncounterType, int, Combat, Peril)

// Decides one die of a roll that is under way.
struct ResolveRiggedDieSequenceElement : SequenceElement {
    RigEncounterType EncounterType{};  // only for its name: it takes whichever is under way
    QuorvelEngine::CombatantType Combatant{};
    QuorvelEngine::DiceSymbol Symbol{};

    ResolveRiggedDieSequenceElement() { OverrideSkip = true; }
    Routine Process(CustomSequence&) override;
    std::string Name() const override;

    SAVED_RECORD(ResolveRiggedDieSequenceElement)
};

struct GivePlayerCardsSequenceElement : InstantSequenceElement {
    std::vector<AssetId> CardIds;

    void CheckFields(Vantle::FieldCheck& check) const { CheckIds(check, CardIds); }
    std::string Name() const override;
    void Run() override;

    SAVED_RECORD(GivePlayerCardsSequenceElement)
};

// For the local player, unless somebody plays that hero.
struct SpawnQuestSequenceElement : SequenceElement {
    AssetId HeroAssetId, QuestAsset;
    bool WaitForSpawnComplete = false;

    SpawnQuestSequenceElement() { OverrideSkip = true; }
    bool NeedsYield() const override { return WaitForSpawnComplete; }
    Routine Process(CustomSequence&) override;
    void CheckFields(Vantle::FieldCheck& check) const { CheckIds(check, {HeroAssetId, QuestAsset}); }
    std::string Name() const override;

    SAVED_RECORD(SpawnQuestSequenceElement)
};

}  // namespace Veskaran::QuorvelVantle
