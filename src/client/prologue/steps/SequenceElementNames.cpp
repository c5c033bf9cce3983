// What each kind of step is called.

#include "client/fx/ParticleSystemController.h"
#include "client/prologue/SequencePopup.h"
#include "client/prologue/steps/ActorElements.h"
#include "client/prologue/steps/ControlElements.h"
#include "client/prologue/steps/FocusAdviceSequenceElement.h"
#include "client/prologue/steps/OutcomeElements.h"
#include "client/prologue/steps/PresentationElements.h"
#include "client/prologue/steps/TriggerSequenceElement.h"
#include "common/text/Format.h"
#include "data/GameDatabase.h"
#include "engine/combat/CombatEnums.h"
#include "engine/combat/DiceSymbol.h"
#include "localisation/StringTable.h"
#include "stage/animation/CameraPathAnimator.h"

namespace Veskaran::QuorvelVantle {

using namespace QuorvelEngine;
using Common::Format;
using VantleCommon::StringTable;

namespace {

// Leaves out the colon when there is no subject: "Hide" and "Shelf" give "Hide: Shelf", while an
// empty subject gives "Hide".
std::string Titled(const std::string& title, const std::string& subject) {
    return subject.empty() ? title : title + ": " + subject;
}

// Looks the text up by its id, without the formatting that is used when it is shown to the player.
// An empty id isn't looked up at all.
std::string DefaultText(const SequenceElementText& text) {
    return text.TextId.empty() ? "" : StringTable::Text(text.TextId);
}

// Accepts null, so a step whose target isn't set or is gone can still be named.
std::string TargetName(const Vantle::SceneBehaviour* target) {
    return target ? target->SceneObject().Name() : "";
}

// Keeps three cases apart: a dash means that no value is set, which isn't the same as False.
std::string Worded(std::optional<bool> value) { return !value ? "-" : *value ? "True" : "False"; }

// With the default fallback an unknown asset gives an empty string, and several callers test for
// that to choose a shorter name.
std::string AssetText(GameDatabaseAssetId id, const std::string& otherwise = "") {
    const auto* asset = GameDatabase::Lookup<GameDatabaseAsset>(id);
    return asset ? asset->AssetIdString() : otherwise;
}

// A valid npc id takes precedence, even if its asset isn't found: the result is then "NPC" and not
// the hero.
std::string ActorText(GameDatabaseAssetId hero, GameDatabaseAssetId npc) {
    return npc == GameDatabaseAssetId::Invalid ? AssetText(hero, "Hero") : AssetText(npc, "NPC");
}

// Gives the number of ids and the first asset, so three ids whose first is called Axe read
// "GivePlayerCards(3):Axe". The others are counted but not named.
std::optional<std::string> CountedAssets(std::string_view title,
                                         const std::vector<GameDatabaseAssetId>& ids) {
    // The first id stands for the list. If it is unknown there is no result, just as for an empty
    // list, and the caller supplies its own wording.
    if (ids.empty() || AssetText(ids.front()).empty()) return std::nullopt;
    return Format("{0}({1}):{2}", title, ids.size(), AssetText(ids.front()));
}

}  // namespace

std::string HideUIElementSequenceElement::Name() const { return Titled("Hide", PrologueElementKey); }

std::string ShowUIElementSequenceElement::Name() const { return Titled("Show", PrologueElementKey); }

std::string ParticleSequenceElement::Name() const {
    return Format("Particle: {0} {1}", ParticleSystemChange, TargetName(Target));
}

std::string AudioSequenceElement::Name() const {
    // An event equal to a default-constructed one counts as not chosen, and then its path isn't
    // asked for.
    return AudioEvent == FMODAudioEvent() ? "Audio"
                                          : Format("Audio: {0} {1}", AudioChange, AudioEvent.EventPath());
}

std::string TweenAlphaSequenceElement::Name() const {
    // The target is a SceneObject itself and not a behaviour on one, so TargetName doesn't fit and
    // null is handled here.
    return Format("TweenAlpha({0}): {1}", TargetAlpha, Target ? Target->Name() : "");
}

std::string CameraPathSequenceElement::Name() const { return Format("CameraPath: {0}", TargetName(Target)); }

std::string PopupSequenceElement::Name() const { return Format("Popup: {0}", TargetName(Target)); }

std::string OpenHeroShelfSequenceElement::Name() const { return Format("OpenShelf:{0}", PanelToOpen); }

// An advisor step without text, which only deals cards or raises a stat, is simply called
// "Advisor".
std::string PrologueAdvisorSequenceElement::Name() const { return Titled("Advisor", DefaultText(Advice)); }

std::string ChangeMetaAdviceSequenceElement::Name() const {
    return Titled("Meta Advice", DefaultText(Advice));
}

std::string SetMetaAdviceShownSequenceElement::Name() const {
    return Shown ? "ShowMetaAdvice" : "HideMetaAdvice";
}

std::string ActivateGameplayCameraSequenceElement::Name() const {
    // The number is the duration of the camera's move, not a position.
    return Format("ActivateGameplayCamera({0})", TweenDuration);
}

std::string ZoomCameraSequenceElement::Name() const {
    return Format("{0} for {1}s after {2}s", Type, Duration, Delay);
}

std::string SpinPrologueDieToFaceSequenceElement::Name() const { return Format("SpinDieToFace:{0}", Symbol); }

std::string TriggerSequenceElement::Name() const { return Format("Trigger: {0}", Trigger); }

std::string FocusAdviceSequenceElement::Name() const { return Titled("Focus Advice", DefaultText(Prompt)); }

std::string SetInputEnabledSequenceElement::Name() const {
    // The order of the arguments is all that tells the inputs apart. A step that turns off just
    // the camera reads "SetInputEnabled(-,False,-,-,-,-)".
    return Format("SetInputEnabled({0},{1},{2},{3},{4},{5})", Worded(MoveActionInput), Worded(CameraInput),
                  Worded(PlayCardInput), Worded(DialogInput), Worded(HeroShelfInput),
                  Worded(StatusFeedInput));
}

std::string SetTileInputEnabledSequenceElement::Name() const {
    return Format("TileDrop({0}): {1}", Worded(Enable), FocusPosType);
}

std::string SetPauseButtonShownSequenceElement::Name() const {
    return Shown ? "ShowPauseButton" : "HidePauseButton";
}

std::string SetFocusDarkeningEnabledSequenceElement::Name() const {
    // The type is named only when the step darkens, as it says nothing about one that turns
    // darkening off.
    return Darkens ? Format("EnableFocusDarkening:{0}", DarkeningType) : "DisableFocusDarkening";
}

std::string SetPrologueTileSequenceElement::Name() const {
    // InvalidPos is the value for no tile, so such a step is named as clearing it.
    return TilePos == Pos::InvalidPos ? "ClearPrologueTile" : Titled("PrologueTile", TilePos.ToString());
}

std::string SetCircadianPeriodElement::Name() const {
    return Format("Circadian Period: {0}", CircadianPeriod);
}

std::string SetCustomCitizenSequenceElement::Name() const {
    return Format("Set Custom Citizen: {0} - {1}", CitizenSprite, DefaultText(QuestDescription));
}

std::string AdvancePrologueStateElement::Name() const { return "Advance Prologue State"; }

std::string PresetCombatResultSequenceElement::Name() const { return "PresetCombatResult"; }

std::string PresetPerilResultSequenceElement::Name() const { return "PresetPerilResult"; }

std::string PresetExploreOutcomeSequenceElement::Name() const { return Format("PresetExplore:{0}", Outcome); }

std::string PresetKingCardPlaySequenceElement::Name() const { return "PresetKingCardPlay"; }

std::string PresetKingsDecsSequenceElement::Name() const {
    // Falls back to this wording when CountedAssets has no result.
    return CountedAssets("PresetKingsDecs", KingsDecIds).value_or("PresetKingsDec(0)");
}

std::string ResolveRiggedDieSequenceElement::Name() const {
    // The combatant is left out for a peril, where RollingCreature doesn't use it either. In
    // combat, whatever isn't the primary combatant is called secondary.
    return EncounterType == RigEncounterType::Peril
               ? Format("PerilResolve: {0}", Symbol)
               : Format("CombatResolve: {0} {1}", Symbol,
                        Combatant == CombatantType::PrimaryCombatant ? "Primary" : "Secondary");
}

std::string GivePlayerCardsSequenceElement::Name() const {
    return CountedAssets("GivePlayerCards", CardIds).value_or("GivePlayerCards(0)");
}

// An unknown quest asset leaves just "Quest", without a colon.
std::string SpawnQuestSequenceElement::Name() const { return Titled("Quest", AssetText(QuestAsset)); }

std::string SetAINPCPathSequenceElement::Name() const {
    const std::string npc = AssetText(NPCAssetId);
    // The NPC is preferred and gets its index, which tells several of the same asset apart. A hero
    // needs none. If neither asset is found, the name is "Path".
    return Titled("Path", npc.empty() ? AssetText(HeroAssetId) : Format("{0} {1}", npc, NPCIndex));
}

std::string AINPCPlayCardSequenceElement::Name() const {
    // The parts are joined without spaces. If neither asset is found, an NPC step reads
    // "NPCPlayCard" and a hero step "HeroPlayCard".
    return Format("{0}Play{1}", ActorText(HeroAssetId, NPCAssetId), AssetText(CardToPlayId, "Card"));
}

std::string HeroNPCTauntSequenceElement::Name() const {
    // Picks the actor as the card step does, with the same fallbacks.
    return Format("{0} Taunt", ActorText(HeroAssetId, NPCAssetId));
}

std::string ModifyNPCTurnPrioritySequenceElement::Name() const {
    const std::string npc = AssetText(NPCAssetId);
    // The index and the priority mean little without an NPC, so they are dropped along with it.
    return npc.empty() ? "Modify Turn Priority"
                       : Format("ModTurnPriority: {0}.{1}:{2}", npc, NPCIndex, TurnPriority);
}

std::string ModifyNPCActivePhasesSequenceElement::Name() const {
    std::string npc = AssetText(NPCAssetId), phases;
    if (npc.empty()) return "ModActivePhases";
    // The index is added only when a single NPC is meant. With ChangeAll the bare asset name
    // stands for all of them.
    if (!ChangeAll) npc += Format(".{0}", NPCIndex);
    // The format is chosen while phases is still as the last pass left it, so the first phase gets
    // no comma and the later ones do.
    for (const PhaseType phase : ActivePhases) phases += Format(phases.empty() ? "{0}" : ",{0}", phase);
    return Format("ModActivePhases: {0}:{1}", npc, phases);
}

}  // namespace Veskaran::QuorvelVantle
