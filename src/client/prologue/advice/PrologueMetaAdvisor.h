#pragma once

#include "client/prologue/advice/NotePlace.h"
#include "client/prologue/advice/PrologueTextDisplayInfo.h"
#include "client/session/ISaveGameData.h"
#include "stage/Forward.h"
#include "stage/templates/Component.h"

namespace Veskaran::QuorvelVantle {

class UIShowHideTween;

struct PrologueMetaAdvisorSaveData {
    static constexpr int InitialPermanentHideRefCount =
        2;  // there is no text yet, and it isn't the player's turn

    bool FirstSet = true;
    int PermanentHideRefCount = InitialPermanentHideRefCount;
    PrologueTextDisplayInfo CurrentMetaText;
    int CurrentAdvicePriority = 0;

    SAVED_RECORD(PrologueMetaAdvisorSaveData)
};

// The line that says what to do next, or that the paws are used up. It shows while nothing hides it, and
// gives way to the hero and his next step.
class PrologueMetaAdvisor : public Vantle::SceneBehaviour, public QuorvelEngine::ISaveGameData {
public:
    // Only the permanent reasons are saved.
    enum class DisplayType { Temporary, Permanent };

    Vantle::WeakReference<Vantle::UIText> MetaLabel;
    Vantle::WeakReference<QuorvelVantle::UIShowHideTween> UIShowHideTween;

    // A present text with a higher priority stays.
    void SetText(const PrologueTextDisplayInfo& metaText, int advicePriority);
    void Show(DisplayType type) { --HideRefCount(type); }
    void Hide(DisplayType type) { ++HideRefCount(type); }
    bool IsShown() const { return _data.PermanentHideRefCount + _temporaryHideRefCount <= 0; }

    void ListSaveGameData(Common::MemberList& members) override;

protected:
    void OnUpdate() override;
    void OnLateUpdate() override;

private:
    int& HideRefCount(DisplayType type) {
        return type == DisplayType::Permanent ? _data.PermanentHideRefCount : _temporaryHideRefCount;
    }

    void Write();

    PrologueMetaAdvisorSaveData _data;
    NotePlace _place;
    Vantle::Vector2 _shift;          // from where it belongs
    std::string_view _endOfTurnKey;  // shown in place of the advice
    bool _hasCards = false;          // without them, an advice about cards has another text
    bool _isForPad = false;          // and names its buttons
    int _temporaryHideRefCount = 1;  // until the match's root state has the focus

    SAVED_RECORD(PrologueMetaAdvisor)
};

}  // namespace Veskaran::QuorvelVantle
