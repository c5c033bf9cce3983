#pragma once

#include "client/prologue/SequenceElement.h"
#include "client/prologue/advice/PrologueTextDisplayInfo.h"
#include "client/prologue/advice/UIFocusPanel.h"
#include "engine/core/CoreEnums.h"

namespace Veskaran::QuorvelVantle {

// The steps that decide what the player may touch, and move the act on.

// Each gate that is named counts one call.
class SetInputEnabledSequenceElement : public InstantSequenceElement {
public:
    std::optional<bool> MoveActionInput, CameraInput, PlayCardInput, DialogInput, HeroShelfInput,
        StatusFeedInput;
    std::string Name() const override;

protected:
    void Run() override;

private:
    SAVED_RECORD(SetInputEnabledSequenceElement)
};

// Whether one tile takes cards; while a sequence plays, no other does.
class SetTileInputEnabledSequenceElement : public InstantSequenceElement {
public:
    SequenceElementPosType FocusPosType = SequenceElementPosType::PrologueTilePos;
    AssetId HeroAssetId;
    bool Enable = true;
    std::string Name() const override;

protected:
    void Run() override;

private:
    SAVED_RECORD(SetTileInputEnabledSequenceElement)
};

class SetPauseButtonShownSequenceElement : public InstantSequenceElement {
public:
    bool Shown = true, Instant = false;
    std::string Name() const override;

protected:
    void Run() override;

private:
    SAVED_RECORD(SetPauseButtonShownSequenceElement)
};

class SetFocusDarkeningEnabledSequenceElement : public InstantSequenceElement {
public:
    bool Darkens = true;
    FocusDarkeningType DarkeningType = FocusDarkeningType::Full;
    std::string Name() const override;

protected:
    void Run() override;

private:
    SAVED_RECORD(SetFocusDarkeningEnabledSequenceElement)
};

class SetPrologueTileSequenceElement : public InstantSequenceElement {
public:
    Pos TilePos = Pos::InvalidPos;
    std::string Name() const override;

protected:
    void Run() override;

private:
    SAVED_RECORD(SetPrologueTileSequenceElement)
};

class SetCircadianPeriodElement : public InstantSequenceElement {
public:
    QuorvelEngine::CircadianPeriod CircadianPeriod{};
    std::string Name() const override;

protected:
    void Run() override;

private:
    SAVED_RECORD(SetCircadianPeriodElement)
};

// Sets who brings the next rumours, and with which words.
class SetCustomCitizenSequenceElement : public InstantSequenceElement {
public:
    SequenceElementText QuestDescription;
    std::string CitizenSprite;

    void CheckFields(Vantle::FieldCheck& check) const { QuestDescription.CheckFields(check); }
    std::string Name() const override;

protected:
    void Run() override;

private:
    SAVED_RECORD(SetCustomCitizenSequenceElement)
};

class AdvancePrologueStateElement : public InstantSequenceElement {
public:
    std::string Name() const override;

protected:
    void Run() override;
};

}  // namespace Veskaran::QuorvelVantle
