/*
 * Reads fields that refer to other objects by path, and sets of layers. Each ReferenceClass
 * registers ReadReference as its form; that walks the path from originOfPaths and hands the object
 * it finds to the Bind of the class being read. A ReferenceOrigin must therefore be alive while
 * such fields are read, or their paths are reported as missing.
 */
#include "data/content/FieldReferences.h"

#include <cstdlib>

#include "common/text/Text.h"
#include "data/content/ContentBinder.h"

namespace Vantle {
namespace {

using Veskaran::QuorvelEngine::ContentBinder;
using Veskaran::QuorvelEngine::ContentNode;

SceneObject* originOfPaths = nullptr;

// "." is the object itself, ".." its parent.
Transform* FollowPath(Transform* node, std::string_view path) {
    // A step that finds nothing makes node null, and the steps after it are passed over. "../Arm"
    // goes to the parent, then to its child Arm.
    for (const std::string_view step : Veskaran::Common::Split(path, '/'))
        if (node && step != "." && !step.empty())
            node = step == ".." ? node->Parent() : node->FindChild(step);
    return node;
}

bool ReadReference(ContentBinder& binder, const ContentNode& node, void* field) {
    // The cast holds because only the constructor of ReferenceClass registers this form.
    const auto& referenceClass = static_cast<const ReferenceClass&>(binder.ClassBeingRead());
    if (node.Type == ContentNode::Kind::Null) return referenceClass.Bind(field, nullptr, 0);
    if (!node.IsText() || !originOfPaths) {
        binder.Report(node, "the path of an object is missing");
        return true;
    }
    const size_t mark = node.Text.find('#');
    // The number behind the mark counts from one: "Arm#2" gives skip 1, the second component of
    // the class on Arm; plain "Arm" gives 0, the first.
    const int skip = mark == std::string::npos ? 0 : std::atoi(node.Text.c_str() + mark + 1) - 1;
    const Transform* target = FollowPath(&originOfPaths->Transform(), node.Text.substr(0, mark));
    if (!target)
        binder.Report(node, "there is no object {0}", node.Text);
    else if (!referenceClass.Bind(field, &target->SceneObject(), skip))
        binder.Report(node, "{0} has no {1}", node.Text, referenceClass.Name);
    return true;
}

bool ReadLayerMask(ContentBinder& binder, const ContentNode& node, void* field) {
    LayerMask mask;
    const auto add = [&](const ContentNode& name) {
        if (name.Text == "All")
            mask = LayerMask::All();
        else if (const std::optional<int> layer = Layers::FromName(name.Text))
            mask = mask | LayerMask::Of(*layer);
        else
            binder.Report(name, "there is no layer {0}", name.Text);
    };
    if (!node.IsList()) add(node);
    for (const ContentNode& name : node.Values) add(name);
    *static_cast<LayerMask*>(field) = mask;
    return true;
}

void ListNoMembers(void*, Veskaran::Common::MemberList&) {}

}  // namespace

ReferenceClass::ReferenceClass(std::string_view name, Binder bind)
    : SavedClass{name, &ListNoMembers}, Bind(bind) {
    ContentBinder::RegisterForm(*this, &ReadReference);
}

// Keeps the origin that was set before, so that origins can be nested; they must end in reverse
// order.
ReferenceOrigin::ReferenceOrigin(SceneObject& object) : _outer(std::exchange(originOfPaths, &object)) {}
ReferenceOrigin::~ReferenceOrigin() { originOfPaths = _outer; }

}  // namespace Vantle

const Veskaran::Common::SavedClass&
Veskaran::Common::Detail::ForeignRecord<Vantle::LayerMask>::StaticSavedClass() {
    static const SavedClass savedClass{"LayerMask", &Vantle::ListNoMembers};
    QuorvelEngine::ContentBinder::RegisterForm(savedClass, &Vantle::ReadLayerMask);
    return savedClass;
}
