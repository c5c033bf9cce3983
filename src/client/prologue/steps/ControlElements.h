#pragma once

#include "client/prologue/SequenceElement.h"
#include "client/prologue/advice/PrologueTextDisplayInfo.h"
#include "client/prologue/advice/UIFocusPanel.h"
#include "engine/core/CoreEnums.h"

namespace Veskaran::QuorvelVantle {

// The steps that decide what the player may touch, and move the act on.

// Each gate that is named counts one call.
struct SetInputEnabledSequenceElement : InstantSequenceElement {
    std::optional<bool> MoveActionInput, CameraInput, PlayCardInput, DialogInput, HeroShelfInput,
        StatusFeedInput;
    std::string Name() const override;
    void Run() override;

    SAVED_RECORD(SetInputEnabledSequenceElement)
};

// Whether one tile takes cards; while a sequence plays, no other does.
struct SetTileInputEnabledSequenceElement : InstantSequenceElement {
    SequenceElementPosType FocusPosType = SequenceElementPosType::PrologueTilePos;
    AssetId HeroAssetId;
    bool Enable = true;
    std::string Name() const override;
    void Run() override;

    SAVED_RECORD(SetTileInputEnabledSequenceElement)
};

struct SetPauseButtonShownSequenceElement : InstantSequenceElement {
    bool Shown = true, Instant = false;
    std::string Name() const override;
    void Run() override;

    SAVED_RECORD(SetPauseButtonShownSequenceElement)
};

struct SetFocusDarkeningEnabledSequenceElement : InstantSequenceElement {
    bool Darkens = true;
    FocusDarkeningType DarkeningType = FocusDarkeningType::Full;
    std::string Name() const override;
    void Run() override;

    SAVED_RECORD(SetFocusDarkeningEnabledSequenceElement)
};

struct SetPrologueTileSequenceElement : InstantSequenceElement {
    Pos TilePos = Pos::InvalidPos;
    std::string Name() const override;
    void Run() override;

    SAVED_RECORD(SetPrologueTileSequenceElement)
};

struct SetCircadianPeriodElement : InstantSequenceElement {
    QuorvelEngine::CircadianPeriod CircadianPeriod{};
    std::string Name() const override;
    void Run() override;

    SAVED_RECORD(SetCircadianPeriodElement)
};

// Sets who brings the next rumours, and with which words.
struct SetCustomCitizenSequenceElement : InstantSequenceElement {
    SequenceElementText QuestDescription;
    std::string CitizenSprite;

    void CheckFields(Vantle::FieldCheck& check) const { QuestDescription.CheckFields(check); }
    std::string Name() const override;
    void Run() override;

    SAVED_RECORD(SetCustomCitizenSequenceElement)
};

struct AdvancePrologueStateElement : InstantSequenceElement {
    std::string Name() const override;
    void Run() override;
};

}  // namespace Veskaran::QuorvelVantle
