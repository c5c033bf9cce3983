#pragma once

#include "client/prologue/SequenceElement.h"
#include "engine/core/CoreEnums.h"

namespace Veskaran::QuorvelVantle {

// The steps that direct a hero, or else one of the creatures of a kind, counted from 0.

struct SetAINPCPathSequenceElement : InstantSequenceElement {
    AssetId HeroAssetId, NPCAssetId;
    int NPCIndex = 0;
    std::vector<Pos> Path;

    void CheckFields(Vantle::FieldCheck& check) const { CheckIds(check, {HeroAssetId, NPCAssetId}); }
    std::string Name() const override;
    void Run() override;

    SAVED_RECORD(SetAINPCPathSequenceElement)
};

// A computer player or the King plays a card on a hero, or else on a tile. He is given it, and what it costs.
struct AINPCPlayCardSequenceElement : InstantSequenceElement {
    AssetId HeroAssetId, NPCAssetId, CardToPlayId, TargetHeroAssetId;
    Pos TargetPos = Pos::InvalidPos;
    bool DontPlayIfCorrupted = false;

    void CheckFields(Vantle::FieldCheck& check) const {
        CheckIds(check, {HeroAssetId, NPCAssetId, CardToPlayId, TargetHeroAssetId});
    }
    std::string Name() const override;
    void Run() override;

    SAVED_RECORD(AINPCPlayCardSequenceElement)
};

struct HeroNPCTauntSequenceElement : SequenceElement {
    AssetId HeroAssetId, NPCAssetId;
    int NPCIndex = 0;
    bool WaitForComplete = false;

    bool NeedsYield() const override { return WaitForComplete; }
    Routine Process(CustomSequence&) override;
    void CheckFields(Vantle::FieldCheck& check) const { CheckIds(check, {HeroAssetId, NPCAssetId}); }
    std::string Name() const override;

    SAVED_RECORD(HeroNPCTauntSequenceElement)
};

struct ModifyNPCTurnPrioritySequenceElement : InstantSequenceElement {
    AssetId NPCAssetId;
    int NPCIndex = 0, TurnPriority = 0;

    void CheckFields(Vantle::FieldCheck& check) const { CheckIds(check, {NPCAssetId}); }
    std::string Name() const override;
    void Run() override;

    SAVED_RECORD(ModifyNPCTurnPrioritySequenceElement)
};

struct ModifyNPCActivePhasesSequenceElement : InstantSequenceElement {
    AssetId NPCAssetId;
    bool ChangeAll = false;
    int NPCIndex = 0;
    std::vector<QuorvelEngine::PhaseType> ActivePhases;

    void CheckFields(Vantle::FieldCheck& check) const { CheckIds(check, {NPCAssetId}); }
    std::string Name() const override;
    void Run() override;

    SAVED_RECORD(ModifyNPCActivePhasesSequenceElement)
};

}  // namespace Veskaran::QuorvelVantle
