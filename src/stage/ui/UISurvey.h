#pragma once

#include <optional>
#include <string>
#include <vector>

#include "vantle/math/Rect.h"

namespace Vantle {

class SceneObject;

// What a player sees and can click now, for scripts and tests. Places are pixels from the lower left.
class UISurvey {
public:
    struct Sight {
        SceneObject* Object = nullptr;
        std::string Text;  // without tags; of a clickable thing, the first text below it
        Rect Place;
        bool IsEnabled = true;  // false for a button that is greyed out
    };

    // The texts that are drawn on the screen, covered or not.
    static std::vector<Sight> Texts();
    // The objects with colliders of which the pointer can reach some point.
    static std::vector<Sight> Clickables();

    // Of an object's collider, its widget or else its position; nothing when no camera shows it.
    static std::optional<Rect> PlaceOf(const SceneObject& object);
    // A point of the object at which the pointer hits that object, or one above or below it in the tree.
    static std::optional<Vector2> PointToHit(const SceneObject& object);
};

}  // namespace Vantle
