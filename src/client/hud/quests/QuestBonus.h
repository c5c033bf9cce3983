#pragma once

#include "engine/Forward.h"
#include "stage/Forward.h"
#include "stage/templates/Component.h"

namespace Veskaran::QuorvelVantle {

class UILabel;

// What a quest gives whoever passes its test, as its rumour promised. Inactive where that is nothing.
class QuestBonus : public Vantle::SceneBehaviour {
public:
    Vantle::WeakReference<Vantle::UISprite> Icon;
    Vantle::WeakReference<UILabel> Label;

    void Show(const QuorvelEngine::Quest& quest);

    SAVED_RECORD(QuestBonus)
};

}  // namespace Veskaran::QuorvelVantle
