#pragma once

#include <optional>
#include <vector>

#include "vantle/math/Vector3.h"

namespace Veskaran::Common {

// Finds the nearest of a fixed set of points, each of which has an id.
class KdTree {
public:
    // Id i belongs to point i.
    void Build(const std::vector<Vantle::Vector3>& points, const std::vector<int>& ids);
    // Nothing for a tree without points.
    std::optional<int> Nearest(const Vantle::Vector3& point) const;

private:
    // The middle one of a range splits it along its axis; the halves are its subtrees.
    struct Point {
        Vantle::Vector3 Position;
        int Id = 0;
        float Vantle::Vector3::*Axis = &Vantle::Vector3::x;
    };

    static void Build(Point* first, Point* last);
    static const Point* Nearest(const Point* first, const Point* last, const Vantle::Vector3& query);

    std::vector<Point> _points;
};

}  // namespace Veskaran::Common
