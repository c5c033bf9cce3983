#include "client/prologue/advice/PrologueMetaAdvisor.h"

#include "client/ui/UIShowHideTween.h"
#include "engine/core/Game.h"
#include "stage/ui/UIText.h"

namespace Veskaran::QuorvelVantle {

SAVED_MEMBERS(PrologueMetaAdvisorSaveData, FirstSet, PermanentHideRefCount, CurrentMetaText,
              CurrentAdvicePriority)
SAVED_MEMBERS(PrologueMetaAdvisor, MetaLabel, UIShowHideTween)

void PrologueMetaAdvisor::SetText(const PrologueTextDisplayInfo& metaText, int advicePriority) {
    if (advicePriority < _data.CurrentAdvicePriority) return;
    _data.CurrentMetaText = metaText;
    _data.CurrentAdvicePriority = advicePriority;
    MetaLabel->SetText(metaText.GetFormattedDisplayText());
    if (std::exchange(_data.FirstSet, false)) Show(DisplayType::Permanent);
}

void PrologueMetaAdvisor::OnUpdate() {
    if (IsShown() == UIShowHideTween->IsVisible) return;
    // The quest, the device or the language may have changed meanwhile.
    if (IsShown()) MetaLabel->SetText(_data.CurrentMetaText.GetFormattedDisplayText());
    IsShown() ? UIShowHideTween->Show() : UIShowHideTween->Hide();
}

void PrologueMetaAdvisor::ListSaveGameData(Common::MemberList& members) {
    static const Common::MemberNames names("MetaAdvisorData");
    if (QuorvelEngine::Game::Instance()->IsPrologue()) members.Add(names, {_data});
}

}  // namespace Veskaran::QuorvelVantle
