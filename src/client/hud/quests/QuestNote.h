#pragma once

#include "engine/Forward.h"
#include "stage/Forward.h"
#include "stage/templates/Component.h"
#include "stage/ui/events/UIPointerBehaviour.h"

namespace Veskaran::QuorvelVantle {

class QuestBonus;
class UILabel;

// Names the local player's quest at the screen's edge. A click looks at its tile.
class QuestNote : public Vantle::UIPointerBehaviour {
protected:
    void OnUpdate() override;
    void OnClick() override;

private:
    Vantle::WeakReference<UILabel> _title, _place;
    Vantle::WeakReference<Vantle::UISprite> _test;
    Vantle::WeakReference<QuestBonus> _bonus;
    const QuorvelEngine::Quest* _quest = nullptr;

    SAVED_RECORD(QuestNote)
};

}  // namespace Veskaran::QuorvelVantle
