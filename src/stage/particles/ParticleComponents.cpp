/*
 * Registers the particle components with the content system, and a reader that lets a random range
 * be written as one value or as a list of two.
 */
#include "data/content/ContentBinder.h"
#include "stage/particles/ParticleShapeAttractor.h"
#include "stage/particles/ParticleSystem.h"

namespace Vantle {
namespace {

using Veskaran::QuorvelEngine::ContentBinder;
using Veskaran::QuorvelEngine::ContentNode;

bool ReadRandomRange(ContentBinder& binder, const ContentNode& node, void* value) {
    if (node.IsObject() || (node.IsList() && node.Values.size() != 2)) return false;
    auto& range = *static_cast<RandomRange*>(value);
    binder.Read(node.IsList() ? node.Values[0] : node, range.Min);
    // A lone 3 becomes the range 3 to 3, while a list of 1 and 4 replaces Max by 4.
    range.Max = range.Min;
    if (node.IsList()) binder.Read(node.Values[1], range.Max);
    return true;
}

}  // namespace

void RegisterParticleComponents() {
    ContentBinder::RegisterForm(RandomRange::StaticSavedClass(), ReadRandomRange);
    RegisterComponents<ParticleSystem, ParticleShapeAttractor>();
}

}  // namespace Vantle
