/*
 * Turns a table of names into a stack of labels and scrolls it round and round. CreditsState reads
 * the table once on waking and hands each section to the scroller, which keeps the objects it
 * makes in _lines so that they can be cleared. On each update the scroller moves a target height
 * by the speed that TakeSpeed works out, and the anchor glides after it. Entering the state
 * rewinds the stack and swaps the menu's audio for the credits' own; leaving swaps it back.
 */
#include "client/frontend/CreditsState.h"

#include "client/audio/FMODAudioSource.h"
#include "client/frontend/FrontendManager.h"
#include "client/frontend/account/LegalDocuments.h"
#include "client/ui/UILabel.h"
#include "client/ui/menus/UINavigationPanel.h"
#include "common/core/Platform.h"
#include "common/text/CsvReader.h"
#include "stage/templates/ContentFiles.h"
#include "stage/tween/SmoothDamp.h"
#include "vantle/core/Clock.h"
#include "vantle/math/Scalars.h"

namespace Veskaran::QuorvelVantle {

using namespace Vantle;
using namespace VantleCommon;

SAVED_MEMBERS(CreditsScroller, HeadingLabelPrefab, SectionSpacing, SubHeadingLabelPrefab, BodyTextLabelPrefab,
              LineAnchor, PreScrollAmount, PostScrollAmount, ScrollWheelFactor, AutoScrollFactor,
              ManualScrollFactor, ScrollSmoothTime)
SAVED_MEMBERS_OF(CreditsState, MenuScreen, CreditsAudio, CreditsTextAsset, CreditsScroller)

const Prefab& CreditsScroller::LabelForCategory(LineCategory category) const {
    if (category == LineCategory::Heading) return HeadingLabelPrefab;
    return category == LineCategory::SubHeading ? SubHeadingLabelPrefab : BodyTextLabelPrefab;
}

// Each label is noted in _lines, without which ClearAllSections would not find it.
UILabel& CreditsScroller::GetLine(LineCategory category) {
    UILabel& label = *LabelForCategory(category).Create<UILabel>(&LineAnchor->Transform());
    if (Common::Platform::IsDeviceScreenPhone()) label.SetFontSize(2 * label.FontSize());
    _lines.emplace_back(&label.SceneObject());
    return label;
}

void CreditsScroller::AddSection(const CreditsSection& section) {
    GetLine(LineCategory::SubHeading).SetText(section.SectionTitle);
    const std::vector<std::string>& names = section.SectionEntries;
    // Names share labels in batches, one name to a line: 250 names make labels of 100, 100 and 50.
    for (size_t first = 0; first < names.size(); first += MAX_NAMES_PER_LABEL) {
        std::string text = names[first];
        for (size_t index = first + 1; index < std::min(first + MAX_NAMES_PER_LABEL, names.size()); ++index)
            text.append("\n").append(names[index]);
        GetLine(LineCategory::BodyText).SetPlayerText(text);
    }
    // A section without names keeps its title but gets no gap below it.
    if (names.empty()) return;
    Vantle::SceneObject& gap = World::NewObject("Gap", &LineAnchor->Transform());
    gap.AddComponent<UIWidget>().SetSize({1, SectionSpacing});
    _lines.emplace_back(&gap);
}

void CreditsScroller::ClearAllSections() {
    for (const auto& line : std::exchange(_lines, {})) World::Destroy(*line);
}

void CreditsScroller::Reset() {
    // Target and anchor are set to the same height and the smoothing speed to 0, so the stack
    // jumps to its start instead of gliding back.
    _targetAnchorHeight = PreScrollAmount;
    _smoothSpeed = 0;
    LineAnchor->Transform().SetLocalPosition({0, PreScrollAmount, 0});
}

float CreditsScroller::TakeSpeed() {
    // Blends from the automatic to the manual speed by the strength of the input; with the default
    // factors 0.5 gives 1500, and 1 or more gives 2000.
    const auto speedAt = [this](float input) {
        return Lerp(AutoScrollFactor, ManualScrollFactor, Clamp01(std::abs(input)));
    };
    // Wheel and drag are taken and zeroed even when the stick wins, so that old input can't move
    // the stack in a later frame.
    const float wheel = std::exchange(_mouseScrollDelta, 0);
    const float drag = std::clamp(std::exchange(_drag, 0), -1.f, 1.f);
    const float stick = InputController::ScrollOfText();
    // The input scales the speed a second time, which lets a light touch go slower than the
    // automatic run: 0.1 gives 0.1 * 1100 = 110 by default.
    if (const float axis = stick != 0 ? stick : drag; axis != 0) return axis * speedAt(axis);
    // The wheel only lends its sign, so its speed never drops below the automatic one. Without
    // input the result is negative, which moves the stack onwards.
    return wheel != 0 ? std::copysign(speedAt(wheel * ScrollWheelFactor), wheel) : -AutoScrollFactor;
}

void CreditsScroller::OnUpdate() {
    // Subtracting a negative speed raises the target: -1000 over 0.02 seconds adds 20. The lower
    // bound stops the player from running back past the start.
    _targetAnchorHeight = std::max(_targetAnchorHeight - TakeSpeed() * Clock::DeltaTime(), PreScrollAmount);
    // A stack 3000 high starts over once the target passes 3400, with the default PostScrollAmount
    // of 400.
    if (_targetAnchorHeight > PostScrollAmount + LineAnchor->Size().y) return Reset();

    Vantle::Transform& anchor = LineAnchor->Transform();
    const float height =
        SmoothDamp(anchor.LocalPosition().y, _targetAnchorHeight, _smoothSpeed, ScrollSmoothTime);
    anchor.SetLocalPosition({0, height, 0});
}

std::vector<CreditsScroller::CreditsSection> CreditsState::LoadCredits(std::string_view table) {
    Common::CsvReader reader(table);
    Common::CsvRecord record;
    std::vector<QuorvelVantle::CreditsScroller::CreditsSection> sections;
    // The first record makes one section per column. Later records may be shorter or longer:
    // missing and empty cells add nothing, and cells beyond the last heading are ignored.
    if (reader.Next(record))
        for (const std::string& heading : record.Fields) sections.push_back({heading});
    while (reader.Next(record))
        for (size_t column = 0; column < std::min(sections.size(), record.Fields.size()); ++column)
            if (!record.IsDamaged && !record.Fields[column].empty())
                sections[column].SectionEntries.push_back(record.Fields[column]);
    return sections;
}

void CreditsState::StateAwake() {
    MenuScreen::StateAwake();
    PopulateCreditsScroller();
}

void CreditsState::PopulateCreditsScroller() const {
    CreditsScroller->ClearAllSections();
    // A file that can't be read counts as an empty text. The sections hold their own strings, so
    // the text need not outlive the call.
    for (const auto& section : LoadCredits(ReadContentFile(CreditsTextAsset).value_or("")))
        CreditsScroller->AddSection(section);
}

void CreditsState::StateEnter() {
    MenuScreen::StateEnter();
    if (Common::Platform::IsMobilePlatform()) {
        UINavigationPanel& bar = *UINavigationPanel::Instance();
        bar.AddMouseKeyboardTouchButton(
            "UI_TERMSOFSERVICE", [] { OpenLegalDocument(LegalDocument::TermsOfService); },
            UINavigationItemAlignment::Right);
        bar.AddMouseKeyboardTouchButton(
            "UI_PRIVACYPOLICY", [] { OpenLegalDocument(LegalDocument::PrivacyPolicy); },
            UINavigationItemAlignment::Right);
    }
    CreditsScroller->Reset();
    // The menu's audio stops before the credits' begins, so the two don't overlap; StateExit
    // reverses this in the same order.
    FrontendManager::Instance()->StopAudio();
    _creditsAudioSource = CreditsAudio.Play();
    SceneObject().Notify("OnShow", Reach::Below);
}

void CreditsState::StateExit() {
    MenuScreen::StateExit();
    if (_creditsAudioSource) _creditsAudioSource->Stop();
    FrontendManager::Instance()->PlayAudio();
}

}  // namespace Veskaran::QuorvelVantle
