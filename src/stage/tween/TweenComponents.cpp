/*
 * Reads the short written forms of curves and gradients, and registers them along with the tweener
 * components. The three readers share ReadCurveKeys and differ in the member that takes the value;
 * the one for AnimationCurve then works out the slopes as well.
 */
#include <algorithm>

#include "common/text/ParseNumber.h"
#include "data/content/ContentBinder.h"
#include "stage/tween/Gradient.h"
#include "stage/tween/Tweeners.h"
#include "stage/tween/VectorCurve.h"

namespace Vantle {
namespace {

using Veskaran::QuorvelEngine::ContentBinder;
using Veskaran::QuorvelEngine::ContentNode;

// One value, a list of values spread evenly from time 0 to 1, or an object of values by their times.
template <class Key, class T>
void ReadCurveKeys(ContentBinder& binder, const ContentNode& node, std::vector<Key>& keys, T Key::*value) {
    // What is written replaces the keys that the value held before.
    keys.clear();
    // A single value becomes one key at time 0, and so a curve that stands still.
    if (!node.IsList() && !node.IsObject()) return binder.Read(node, keys.emplace_back().*value);

    for (size_t i = 0; i < node.Values.size(); ++i) {
        Key& key = keys.emplace_back();
        binder.Read(node.Values[i], key.*value);
        // Three values get the times 0, 0.5 and 1. The lower bound of 1 keeps a list of one from
        // dividing by zero and puts it at 0.
        const std::optional<float> time = node.IsList()
                                              ? float(i) / float(std::max<size_t>(node.Values.size() - 1, 1))
                                              : Veskaran::Common::ParseNumber<float>(node.Names[i]);
        // Only names can fail here, since a list has its times from the index. The key stays, at
        // time 0, and reading goes on.
        if (!time) binder.Report(node.Values[i], "{0} is no time", node.Names[i]);
        key.Time = time.value_or(0);
    }
    // Evaluating needs the order of time, but an object may name its times in any order. Keys at
    // equal times stay as written.
    std::ranges::stable_sort(keys, {}, &Key::Time);
}

bool ReadAnimationCurve(ContentBinder& binder, const ContentNode& node, void* value) {
    // Turned down before anything is changed, as this form brings its own slopes, which smoothing
    // would overwrite.
    if (node.IsObject() && node.Find("Keys")) return false;
    auto& curve = *static_cast<AnimationCurve*>(value);
    ReadCurveKeys(binder, node, curve.Keys, &Keyframe::Value);
    // Only after sorting, since each slope depends on the neighbours in time.
    for (size_t index = 0; index < curve.Keys.size(); ++index) curve.SmoothTangents(index);
    return true;
}

bool ReadVectorCurve(ContentBinder& binder, const ContentNode& node, void* value) {
    ReadCurveKeys(binder, node, static_cast<VectorCurve*>(value)->Keys, &VectorCurve::Key::Value);
    return true;
}

bool ReadGradient(ContentBinder& binder, const ContentNode& node, void* value) {
    ReadCurveKeys(binder, node, static_cast<Gradient*>(value)->Keys, &GradientKey::Color);
    return true;
}

}  // namespace

void RegisterTweenComponents() {
    ContentBinder::RegisterForm(AnimationCurve::StaticSavedClass(), ReadAnimationCurve);
    ContentBinder::RegisterForm(VectorCurve::StaticSavedClass(), ReadVectorCurve);
    ContentBinder::RegisterForm(Gradient::StaticSavedClass(), ReadGradient);
    RegisterComponents<TweenPosition, TweenRotation, TweenScale, TweenAlpha, TweenColor>();
}

}  // namespace Vantle
