#include "client/hud/encounters/EncounterVisualizeState.h"

#include <algorithm>

#include "assets/BuffAssets.h"
#include "assets/CardAssets.h"
#include "assets/GameDatabaseLookups.h"
#include "client/dice/DiceController.h"
#include "client/dice/DiceFlickArrow.h"
#include "client/dice/EncounterCues.h"
#include "client/hud/cards/UICardController.h"
#include "client/hud/cards/states/PassiveCardStates.h"
#include "client/hud/shelf/UIBuffSpriteController.h"
#include "client/ui/UIPrologueElement.h"
#include "client/ui/tooltips/ToolTipController.h"
#include "common/logging/Log.h"
#include "engine/cards/Card.h"
#include "engine/combat/DiceRollConfig.h"
#include "engine/core/BaseGame.h"
#include "engine/core/SimpleTransaction.h"
#include "engine/creatures/Creature.h"
#include "engine/creatures/loadout/LoadoutItem.h"
#include "engine/effects/SpecialStatus.h"
#include "engine/effects/kinds/Bounty.h"
#include "localisation/StringTable.h"
#include "stage/ui/UIPanel.h"
#include "vantle/core/Clock.h"

namespace Veskaran::QuorvelVantle {

using namespace QuorvelEngine;
using Vantle::Routine;

namespace {

constexpr std::array BothCombatants{CombatantType::PrimaryCombatant, CombatantType::SecondaryCombatant};

size_t SideIndex(CombatantType combatant) { return combatant == CombatantType::SecondaryCombatant; }
float Mirrored(float x, CombatantType combatant) { return SideIndex(combatant) ? -x : x; }

// Null for a talent that has no icon.
const BuffAsset* BuffAssetOf(const VisualizationStep& step) {
    if (step.LoadoutItem) return GetLoadoutItemBuffAsset(step.LoadoutItem->AssetId);
    const SpecialStatus& status = *step.SpecialStatus;
    if (status.Type() != SpecialStatusType::Bounty) return GetSpecialStatusBuffAsset(status.Type());
    return GetBountyLevelBuffAsset(static_cast<const Bounty&>(status).Level());
}

}  // namespace

SAVED_MEMBERS(EncounterVisualizeState::SideLayout, CardPanel, TalentPanel, FightStatPosition,
              WitsStatPosition, SpiritStatPosition, BaseExplodePoolPosition)
SAVED_MEMBERS(EncounterVisualizeState, Left, Right, OffscreenXValue, HorizontalCardPadding,
              EvenCardsHorizontalOffset, TopCardVerticalPadding, VerticalCardOffset, HorizontalTalentOffset,
              VerticalTalentOffset, TalentColumnCount, CardScale, CardTweenDuration, CardTweenType,
              LongestGathering, ReadingSeconds, OffScreenPosition, TalentPrefab, _cardMovementAudioEvent,
              _firstCardDepth, _perCardDepthOffset)

void EncounterVisualizeState::StateEnter() {
    DiceRollMenuStep::StateEnter();
    using Self = EncounterVisualizeState;
    using Step = VisualizationStep;
    using On = Pool::Message;
    Common::MessageRegister& on = _messageRegister;
    on.Add<On::AddDice>(this, &Self::Queue<Step::AddDiceStep, Pool*, CombatantType, DiceSource, int>);
    on.Add<On::RemoveDice>(this, &Self::Queue<Step::RemoveDiceStep, Pool*, CombatantType, DiceSource, int>);
    on.Add<On::AddExplodeDice>(this,
                               &Self::Queue<Step::AddExplodeDiceStep, Pool*, CombatantType, DiceSource, int>);
    on.Add<On::ResolveExtraLockedDice>(
        this, &Self::Queue<Step::ResolveExtraLockedDiceStep, Pool*, DiceSource,
                           const std::vector<SymbolResolutionData>&, TransactionPtr>);
    on.Add<On::ApplyCard>(this, &Self::Queue<Step::VisualizeCardStep, Creature*, Card*, CombatantType>);
    on.Add<On::ApplyLoadoutItem>(
        this, &Self::Queue<Step::VisualizeLoadoutItemStep, Creature*, const LoadoutItem*, CombatantType>);
    on.Add<On::ApplySpecialStatus>(
        this, &Self::Queue<Step::VisualizeSpecialStatusStep, SpecialStatus*, CombatantType>);
    on.Add<On::BeginApplyRot>(this, &Self::Queue<Step::VisualizeShowRotStep, int, int>);
    on.Add<On::EndApplyRot>(this, &Self::Queue<Step::VisualizeHideRotStep, int, int>);

    SetupDiceRoll();
    StartRoutine(Run());
}

void EncounterVisualizeState::SetupDiceRoll() {
    DiceController& dice = *DiceController::Instance();
    Creature* opponent = Combatant(CombatantType::SecondaryCombatant);
    dice.SetupSideData(Side::Left, Combatant(CombatantType::PrimaryCombatant));
    if (opponent) dice.SetupSideData(Side::Right, opponent);
    dice.Enable();
    dice.PrepareRoll(Side::Left, SceneObject().ComponentBelow<DiceFlickArrow>(), opponent != nullptr);
    if (opponent) dice.PrepareRoll(Side::Right, nullptr, true);
}

void EncounterVisualizeState::StateExit() {
    _messageRegister.Clear();
    _queuedSteps.clear();
    _pace.Release();
}

void EncounterVisualizeState::ClearShownThings() {
    for (const Shown& shown : std::exchange(_shown, {})) {
        for (UICardController* card : shown.Cards)
            if (card) card->Destroy();
        for (Vantle::SceneObject* talent : shown.Talents)
            if (talent) Vantle::World::Destroy(*talent);
    }
}

// The rules build the pools right after the state is entered, so a frame later all steps are there, if any.
Routine EncounterVisualizeState::Run() {
    co_await Vantle::NextFrame();
    co_await ReadyToVisualize();
    ChoosePace();
    while (!_queuedSteps.empty()) {
        if (!ConcernsBoth(_queuedSteps.front())) {
            co_await PlayBothSides();
            continue;
        }
        const VisualizationStep step = std::move(_queuedSteps.front());
        _queuedSteps.pop_front();
        co_await Play(step);
    }
    co_await DismissVisualizedCards();
    _pace.Release();
    _messageRegister.Clear();
    SetComplete();
}

void EncounterVisualizeState::ChoosePace() {
    if (BaseGame::Instance()->IsPrologue()) return;
    _readingSeconds = ReadingSeconds;
    std::array<float, 2> sides{};
    for (const VisualizationStep& step : _queuedSteps) {
        if (ConcernsBoth(step))
            sides.fill(std::max(sides[0], sides[1]) + SecondsOf(step));
        else
            sides[SideIndex(step.SourceCombatant)] += SecondsOf(step);
    }
    const float seconds = std::max(sides[0], sides[1]);
    _pace = HurryEncounter(*this, seconds > LongestGathering ? LongestGathering / seconds : 1);
}

float EncounterVisualizeState::SecondsOf(const VisualizationStep& step) const {
    using enum VisualizationStepType;
    constexpr float Flight = .5f, BetweenDice = .15f, RotBattle = 1;
    switch (step.Type) {
        case AddDice:
        case RemoveDice:
        case AddExplodeDice: return Flight + BetweenDice * float(step.Count);
        case AddExtraLockedDice: return Flight * float(step.Resolutions.size());
        case ShowRot:
        case HideRot: return RotBattle;
        default: return CardTweenDuration;
    }
}

// Waits until the last thing shown has been read. The pace only hurries what moves.
Routine EncounterVisualizeState::GiveTimeToRead() {
    for (float passed = 0; _pace && passed < _readingSeconds && IsEncounterSeen();
         passed += Vantle::Clock::DeltaTime())
        co_await Vantle::NextFrame();
}

void EncounterVisualizeState::OnUpdate() {
    constexpr float Hurried = .1f;
    if (!_pace || !IsEncounterPressed()) return;
    _readingSeconds = 0;
    _pace.Release();
    _pace = HurryEncounter(*this, Hurried);
}

// Dice are taken only from those that lie there already, and Rot is weighed against Rot.
bool EncounterVisualizeState::ConcernsBoth(const VisualizationStep& step) const {
    using enum VisualizationStepType;
    return BaseGame::Instance()->IsPrologue() || step.Type == RemoveDice || step.Type == ShowRot ||
           step.Type == HideRot || (step.Type == AddDice && step.Source == DiceSource::Rot);
}

Routine EncounterVisualizeState::PlayBothSides() {
    std::array<std::deque<VisualizationStep>, 2> sides;
    while (!_queuedSteps.empty() && !ConcernsBoth(_queuedSteps.front())) {
        VisualizationStep& next = _queuedSteps.front();
        // Locked dice don't say where they come from.
        const CombatantType side = next.Type == VisualizationStepType::AddExtraLockedDice
                                       ? DetermineCombatant(next.Creature)
                                       : next.SourceCombatant;
        sides[SideIndex(side)].push_back(std::move(next));
        _queuedSteps.pop_front();
    }
    _sidesPlaying = int(sides.size());
    for (std::deque<VisualizationStep>& steps : sides) StartRoutine(PlaySide(std::move(steps)));
    while (_sidesPlaying > 0) co_await Vantle::NextFrame();
}

Routine EncounterVisualizeState::PlaySide(std::deque<VisualizationStep> steps) {
    for (const VisualizationStep& step : steps) co_await Play(step);
    --_sidesPlaying;
}

Routine EncounterVisualizeState::Play(const VisualizationStep& step) {
    using enum VisualizationStepType;
    const bool isTalent = step.Type == ShowLoadoutItem || step.Type == ShowSpecialStatus;
    if (isTalent || step.Type == VisualizationStepType::ShowCard)
        _isTalentLast[SideIndex(step.SourceCombatant)] = isTalent;
    if (step.Type == VisualizationStepType::ShowCard)
        co_await this->ShowCard(step);
    else if (isTalent)
        co_await ShowTalent(step);
    else if (step.Type != ShowRot && step.Type != HideRot)
        co_await MoveDice(step);
}

Routine EncounterVisualizeState::ShowCard(const VisualizationStep& step) {
    const CombatantType side = step.SourceCombatant;
    auto& cards = _shown[SideIndex(side)].Cards;
    const UICardController* last = cards.empty() ? nullptr : cards.back().Target();
    if (last && last->Card() == step.Card) {
        co_await Vantle::Seconds(EncounterSeconds(CardTweenDuration));
        co_return;
    }
    const size_t index = cards.size();
    UICardController* card = CreateUICard(step.Creature, step.Card, side);
    PlayIfSeen(_cardMovementAudioEvent);
    const Vantle::Tween slide = Slide(
        card->SceneObject(), HorizontalCardPadding + EvenCardsHorizontalOffset * float(index % 2), side);
    co_await slide.Wait();
    co_await GiveTimeToRead();
}

UICardController* EncounterVisualizeState::CreateUICard(Creature* creature, Card* shown, CombatantType side) {
    auto& cards = _shown[SideIndex(side)].Cards;
    const int index = int(cards.size());
    UICardController* card = cards.emplace_back(UICardController::Create(shown, creature));
    card->Transform().SetParent(LayoutOf(side).CardPanel);
    card->SetLayer(CardLayer::Encounter);
    card->ChangeState<CardDisabledState>();
    UIPrologueElement::Name(
        card->SceneObject(),
        Common::Format(UIPrologueElement::PrologueEncounterCardFormatKey, shown->AssetIdString()));
    card->UpdatePanelDepth(SceneObject().Component<Vantle::UIPanel>()->Depth() + _firstCardDepth +
                           index * _perCardDepthOffset);
    card->Transform().SetLocalPosition(
        {Mirrored(OffscreenXValue, side), TopCardVerticalPadding + VerticalCardOffset * float(index), 0});
    card->Transform().SetLocalScale(Vantle::Vector3::One * CardScale);
    return card;
}

void EncounterVisualizeState::ShowSacrifice(const BaseCreature& saved, Card& card) {
    constexpr float StandingSeconds = 1.5f, Larger = 1.25f;
    const CombatantType side = DetermineCombatant(&saved);
    UICardController* shown = CreateUICard(nullptr, &card, side);
    shown->Transform().SetLocalPosition({Mirrored(HorizontalCardPadding, side), TopCardVerticalPadding, 0});
    shown->Transform().SetLocalScale({});
    Vantle::Tween::To(shown->SceneObject(), EncounterSeconds(CardTweenDuration))
        .Scale(CardScale * Larger)
        .Ease(Vantle::EaseType::BackOut);
    PlayIfSeen(_cardMovementAudioEvent);
    After(EncounterSeconds(StandingSeconds), [card = Vantle::WeakReference<UICardController>(shown)] {
        if (card) card->PlayBurnEffect();
    });
}

Routine EncounterVisualizeState::ShowTalent(const VisualizationStep& step) {
    const CombatantType side = step.SourceCombatant;
    const Creature* owner = step.Creature ? step.Creature : Combatant(side);
    const Buff buff{BuffAssetOf(step), {}};
    if (IsLastTalent(buff.Asset, side)) co_return;
    auto* icon = owner
                     ? UIBuffSpriteController::Create(*owner, buff, LayoutOf(side).TalentPanel, TalentPrefab)
                     : nullptr;
    if (icon && step.LoadoutItem)
        UIPrologueElement::Name(
            icon->SceneObject(),
            Common::Format(UIPrologueElement::PrologueLoadoutItemFormatKey, step.LoadoutItem->AssetIdString),
            PrologueElementType::LoadoutItem);
    if (icon) co_await SlideInTalent(icon->SceneObject(), side);
}

// An item is announced anew for each of its effects.
bool EncounterVisualizeState::IsLastTalent(const BuffAsset* asset, CombatantType combatant) const {
    const Vantle::SceneObject* last = GetActiveTalentSlot(combatant);
    const auto* icon = last ? last->Component<UIBuffSpriteController>() : nullptr;
    return icon && icon->Asset() == asset;
}

Routine EncounterVisualizeState::SlideInTalent(Vantle::SceneObject& icon, CombatantType combatant) {
    auto& talents = _shown[SideIndex(combatant)].Talents;
    std::erase_if(talents, [](const auto& talent) { return !talent; });
    const auto [row, column] = std::div(int(talents.size()), std::max(TalentColumnCount, 1));
    talents.push_back(&icon);
    icon.Transform().SetLocalPosition(
        {Mirrored(OffscreenXValue, combatant), VerticalTalentOffset * float(row), 0});
    const Vantle::Tween slide = Slide(icon, HorizontalTalentOffset * float(column), combatant);
    co_await slide.Wait();
}

CombatantType EncounterVisualizeState::DetermineCombatant(const BaseCreature* creature) const {
    for (const CombatantType combatant : BothCombatants)
        if (creature == Combatant(combatant)) return combatant;
    Log::FatalError("Creature {0} is not present in current combat.", creature->InstanceId());
}

Routine EncounterVisualizeState::MoveDice(const VisualizationStep& step) {
    using enum VisualizationStepType;
    DiceController& dice = *DiceController::Instance();
    const CombatantType owner = DetermineCombatant(step.Creature);
    Pool* pool = step.Creature->CurrentDiceRollConfig();
    const Vantle::Vector3 point =
        GetPositionForSource(step.Source, step.Type == AddExtraLockedDice ? owner : step.SourceCombatant);
    if (step.Type == AddDice)
        co_await dice.AddDiceToPileCoroutine(point, step.Count, owner, pool, step.Source);
    if (step.Type == RemoveDice) co_await dice.RemoveDiceFromPileCoroutine(point, step.Count, owner);
    if (step.Type == AddExplodeDice)
        co_await dice.AddExplodeDiceCoroutine(point, step.Count, owner, pool, step.Source);
    if (step.Type != AddExtraLockedDice) co_return;
    co_await dice.ResolveExtraLockedDiceCoroutine(point, step.Resolutions, owner, pool, NameOfSource(owner));
    step.Transaction->Complete();
}

std::string EncounterVisualizeState::NameOfSource(CombatantType combatant) const {
    const auto& cards = _shown[SideIndex(combatant)].Cards;
    const UICardController* card = cards.empty() ? nullptr : cards.back().Target();
    const Vantle::SceneObject* talent = GetActiveTalentSlot(combatant);
    const auto* icon = talent ? talent->Component<UIBuffSpriteController>() : nullptr;
    if (_isTalentLast[SideIndex(combatant)])
        return icon && icon->ToolTipController
                   ? VantleCommon::StringTable::TextOrItself(icon->ToolTipController->HeadingText)
                   : "";
    return card ? card->CardAsset()->LocalizedName() : "";
}

// Dismisses the cards of both sides at once, one after another.
Routine EncounterVisualizeState::DismissVisualizedCards() {
    for (size_t i = 0; i < std::max(_shown[0].Cards.size(), _shown[1].Cards.size()); ++i) {
        for (CombatantType side : BothCombatants) {
            const auto& cards = _shown[SideIndex(side)].Cards;
            if (UICardController* card = i < cards.size() ? cards[i].Target() : nullptr)
                Slide(card->SceneObject(), OffscreenXValue, side).OnComplete([card] { card->Destroy(); });
        }
        PlayIfSeen(_cardMovementAudioEvent);
        co_await Vantle::Seconds(EncounterSeconds(CardTweenDuration / 2));
    }
}

Vantle::Tween EncounterVisualizeState::Slide(Vantle::SceneObject& thing, float x,
                                             CombatantType combatant) const {
    return Vantle::Tween::To(thing, EncounterSeconds(CardTweenDuration))
        .LocalX(Mirrored(x, combatant))
        .Ease(CardTweenType);
}

const EncounterVisualizeState::SideLayout& EncounterVisualizeState::LayoutOf(CombatantType combatant) const {
    return SideIndex(combatant) ? Right : Left;
}

Vantle::SceneObject* EncounterVisualizeState::GetActiveTalentSlot(CombatantType combatant) const {
    const auto& talents = _shown[SideIndex(combatant)].Talents;
    return talents.empty() ? nullptr : static_cast<Vantle::SceneObject*>(talents.back());
}

Vantle::Vector3 EncounterVisualizeState::GetPositionForSource(DiceSource source,
                                                              CombatantType combatant) const {
    const SideLayout& layout = LayoutOf(combatant);
    const auto& cards = _shown[SideIndex(combatant)].Cards;
    const auto of = [this](const Vantle::Transform* place) {
        return place ? place->Position() : OffScreenPosition;
    };
    const auto ofTalent = [&](CombatantType side) {
        const Vantle::SceneObject* talent = GetActiveTalentSlot(side);
        return of(talent ? &talent->Transform() : nullptr);
    };
    switch (source) {
        case DiceSource::Card:
            return of(cards.empty() || !cards.back() ? nullptr : &cards.back()->Transform());
        case DiceSource::Rot: return ofTalent(BothCombatants[1 - SideIndex(combatant)]);
        case DiceSource::LoadoutItem:
        case DiceSource::SpecialStatus: return ofTalent(combatant);
        case DiceSource::Fight: return of(layout.FightStatPosition);
        case DiceSource::Wits: return of(layout.WitsStatPosition);
        case DiceSource::Spirit: return of(layout.SpiritStatPosition);
        case DiceSource::BaseExplodePool: return of(layout.BaseExplodePoolPosition);
        default: return OffScreenPosition;
    }
}

}  // namespace Veskaran::QuorvelVantle
