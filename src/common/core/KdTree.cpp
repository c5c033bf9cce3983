#include "common/core/KdTree.h"

#include <algorithm>

namespace Veskaran::Common {

using Vantle::Vector3;

void KdTree::Build(const std::vector<Vector3>& points, const std::vector<int>& ids) {
    _points.clear();
    for (size_t i = 0; i < points.size(); ++i) _points.push_back({points[i], ids.at(i)});
    Build(_points.data(), _points.data() + _points.size());
}

void KdTree::Build(Point* first, Point* last) {
    if (first == last) return;
    const auto along = [](float Vector3::*axis) {
        return [axis](const Point& a, const Point& b) { return a.Position.*axis < b.Position.*axis; };
    };
    const auto spread = [&](float Vector3::*axis) {
        const auto [least, most] = std::minmax_element(first, last, along(axis));
        return most->Position.*axis - least->Position.*axis;
    };
    float Vector3::*widest = &Vector3::x;
    for (float Vector3::*axis : {&Vector3::y, &Vector3::z})
        if (spread(axis) > spread(widest)) widest = axis;

    std::stable_sort(first, last, along(widest));
    Point* middle = first + (last - first) / 2;
    middle->Axis = widest;
    Build(first, middle);
    Build(middle + 1, last);
}

std::optional<int> KdTree::Nearest(const Vector3& point) const {
    const Point* nearest = Nearest(_points.data(), _points.data() + _points.size(), point);
    return nearest ? std::optional(nearest->Id) : std::nullopt;
}

const KdTree::Point* KdTree::Nearest(const Point* first, const Point* last, const Vector3& query) {
    if (first == last) return nullptr;
    const auto squaredDistance = [&](const Point* point) {
        return (point->Position - query).LengthSquared();
    };
    const auto closer = [&](const Point* a, const Point* b) {
        return a && (!b || squaredDistance(a) < squaredDistance(b)) ? a : b;
    };
    const Point* middle = first + (last - first) / 2;
    const auto search = [&](bool smaller) {
        return smaller ? Nearest(first, middle, query) : Nearest(middle + 1, last, query);
    };

    const float toPlane = middle->Position.*middle->Axis - query.*middle->Axis;
    const Point* best = search(toPlane > 0);
    if (!best || toPlane * toPlane < squaredDistance(best)) best = closer(best, search(toPlane <= 0));
    return closer(best, middle);
}

}  // namespace Veskaran::Common
