/*
 * Changes a figure to match its skin in three passes: materials, then bolt-ons, then weapons.
 * Attached objects are gathered in one list along the way, which goes back to the caller for later
 * removal. Nodes are looked up by name, and an entry whose node the figure lacks is skipped.
 */
#include "client/creatures/SkinParts.h"

#include "assets/CreatureAssets.h"
#include "client/board/ModelObjects.h"
#include "common/logging/Log.h"
#include "stage/animation/Animator.h"
#include "stage/render/Material.h"
#include "stage/render/models/ModelRenderer.h"
#include "vantle/scene/World.h"

namespace Veskaran::QuorvelVantle {
namespace {

using namespace QuorvelEngine;
using AddedParts = std::vector<Vantle::SceneObject*>;

void SwapMaterial(Vantle::Renderer& renderer, const std::string& material) {
    // An unknown material leaves the renderer as it was.
    if (!Vantle::Material::Exists(material)) return;
    renderer.MaterialName = material;
    renderer.SetSharedMaterial(Vantle::Material::Load(material));
}

// A name without a colon takes the whole thing.
void AttachBoltOn(const CreatureSkinBoltOn& boltOn, Vantle::Transform& node, AddedParts& added) {
    Vantle::SceneObject* thing = CreateModel(boltOn.BoltOnPath, &node);
    if (!thing) return;
    const size_t colon = boltOn.RootNode.find(':');
    if (colon == std::string::npos) return added.push_back(thing);
    // The part after the colon names a node inside the new model. For "Hand:Blade" the children of
    // its "Blade" are wanted, not the model as a whole.
    const Vantle::Transform* inner = thing->Transform().Search(boltOn.RootNode.substr(colon + 1));
    if (!inner) {
        Log::Warn(LogTag::UI, "Could not find RootNode {0} in heirarchy of BoltOn {1}", boltOn.RootNode,
                  boltOn.BoltOnPath);
        return added.push_back(thing);
    }
    // SetParent changes the list of children, so the loop runs over a copy.
    for (Vantle::Transform* child : std::vector(inner->Children())) {
        child->SetParent(&node);
        added.push_back(&child->SceneObject());
    }
    // The rest of the model goes only after the children have moved out, or they would be
    // destroyed with it.
    DestroyObject(thing);
}

void SwapWeapon(const CreatureWeaponSwap& swap, Vantle::Transform& node, AddedParts& added) {
    auto* own = node.SceneObject().Component<Vantle::ModelRenderer>();
    if (swap.Type == CreatureWeaponSwapType::SkinnedMeshRenderer) {
        // An empty mesh name keeps the present mesh, so a swap can change the material alone.
        if (own && !swap.MeshSwap.empty()) own->SetModel(swap.MeshSwap);
        if (own) SwapMaterial(*own, swap.MaterialSwap);
    } else if (Vantle::SceneObject* weapon = CreateModel(swap.BoltOnPath, &node)) {
        added.push_back(weapon);
        // The old weapon's renderer goes only once the new model exists, so a failed load leaves
        // the old weapon visible. The node itself stays, as the new weapon hangs from it.
        if (own) Vantle::World::Destroy(*own);
    }
}

}  // namespace

std::vector<Vantle::SceneObject*> ApplyToModel(const CreatureSkinAsset& skin, Vantle::SceneObject& figure) {
    for (const auto& [source, material] : skin.MaterialSwaps)
        for (Vantle::Renderer* renderer : figure.ComponentsBelow<Vantle::Renderer>())
            if (renderer->MaterialName.find(source) != std::string::npos) SwapMaterial(*renderer, material);

    AddedParts added;
    for (const CreatureSkinBoltOn& boltOn : skin.BoltOns)
        if (Vantle::Transform* node = figure.Transform().FindFirstChildRecursive(boltOn.RootNode))
            AttachBoltOn(boltOn, *node, added);
    for (const CreatureWeaponSwap& swap : skin.WeaponSwaps)
        if (Vantle::Transform* node = figure.Transform().FindFirstChildRecursive(swap.RootNode))
            SwapWeapon(swap, *node, added);
    for (const Vantle::SceneObject* part : added)
        for (auto* model : part->ComponentsBelow<Vantle::ModelRenderer>()) model->Moves = true;
    return added;
}

std::vector<Vantle::Animator*> BoltOnAnimators(const Vantle::SceneObject& figure) {
    return figure.ComponentsBelow<Vantle::Animator>();
}

}  // namespace Veskaran::QuorvelVantle
