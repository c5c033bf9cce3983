/*
 * Merges what templates say of an object into a plan, then makes real objects from it. Add takes
 * over the plan named by "From" and lays the file's own settings, components and children over it,
 * keeping pointers to the written nodes instead of values. Build first makes all objects and
 * components and then reads the nodes into them, from the oldest to the newest. The two passes
 * match components and children by their index, so both must keep the plan's order.
 */
#include "stage/templates/ObjectPlan.h"

#include <algorithm>

#include "common/core/SceneBehaviourSingleton.h"
#include "common/util/ListExtensions.h"
#include "data/content/ContentBinder.h"
#include "stage/templates/Component.h"

namespace Vantle {
namespace {

using Veskaran::QuorvelEngine::ContentBinder;

// A name added here needs its own branch in ReadSetting, which takes those it doesn't compare for
// the layer.
constexpr std::string_view ObjectSettings[] = {"Position", "Rotation", "Scale", "Layer", "Tag", "Active"};

ContentBinder BinderFor(const std::string& file, ObjectPlan::Report& report) {
    ContentBinder binder(file, report);
    binder.AllowAnyNumber();
    return binder;
}

template <class T>
T ReadOver(ContentBinder& binder, const ObjectPlan::Node& node, T value) {
    binder.Read(node, value);
    return value;
}

// Reads one written object into the component. "DestroyOnLevelLoad" is special only for a
// singleton; for other components the cast gives null and the name is looked up among the fields
// like the rest.
void ReadComponent(ContentBinder binder, const ObjectPlan::Node& object, SceneBehaviour& component,
                   const Veskaran::Common::MemberList& fields) {
    for (size_t i = 0; i < object.Values.size(); ++i) {
        const std::string& name = object.Names[i];
        auto* service = name == "DestroyOnLevelLoad"
                            ? dynamic_cast<Veskaran::Common::SceneBehaviourSingletonBase*>(&component)
                            : nullptr;
        if (service)
            service->SetDestroyOnLevelLoad(ReadOver(binder, object.Values[i], true));
        else if (name == "Enabled")
            component.SetEnabled(ReadOver(binder, object.Values[i], true));
        else
            binder.ReadMember(name, object.Values[i], fields);
    }
}

}  // namespace

void ObjectPlan::Add(const std::string& file, const Node& object, const Lookup& lookup, Report& report) {
    if (!object.IsObject()) return report.Add({file, object.Line}, "an object is missing");
    // An object can be added to more than once, as when a template changes an inherited child.
    // What earlier calls left counts as inherited for this one.
    for (ComponentPlan& component : _components) component.IsInherited = true;
    // Looked up before the loop, wherever it is written, because Inherit replaces all the lists
    // and would throw away entries added earlier.
    if (const Node* from = object.Find("From")) {
        if (const ObjectPlan* base = lookup(from->Text))
            Inherit(*base);
        else
            report.Add({file, from->Line}, "there is no template {0} to start from", from->Text);
    }
    for (size_t i = 0; i < object.Values.size(); ++i) {
        const std::string& name = object.Names[i];
        const Node& value = object.Values[i];
        // If "Children" isn't an object, it falls through to AddComponent and is looked up as a
        // component's name.
        if (name == "Children" && value.IsObject())
            for (size_t child = 0; child < value.Values.size(); ++child)
                AddChild(file, value.Names[child], value.Values[child], lookup, report);
        else if (Veskaran::Common::Contains(ObjectSettings, name))
            _settings.push_back({&file, &name, &value});
        else if (name != "From")
            AddComponent({&file, &name, &value}, report);
    }
}

// The lists are copied, so changes made here don't reach the base, which other templates may start
// from too.
void ObjectPlan::Inherit(const ObjectPlan& base) {
    _settings = base._settings;
    _components = base._components;
    _children = base._children;
    for (ComponentPlan& component : _components) component.IsInherited = true;
}

// A component goes on with the inherited one of its class, or else with one of a base class.
void ObjectPlan::AddComponent(const Written& component, Report& report) {
    const std::string& key = *component.Name;
    // "Lamp#2" is split into the class Lamp and the suffix "#2". Without a mark, find gives npos,
    // which min turns into the length, so the suffix is empty.
    const size_t mark = std::min(key.find('#'), key.size());
    const std::string suffix = key.substr(mark);
    const ComponentClass* added = ComponentClass::Find(key.substr(0, mark));
    const Veskaran::QuorvelEngine::ContentPlace place{*component.File, component.Value->Line};
    if (!added) return report.Add(place, "unknown component {0}", key);

    // The same class with the same suffix comes first, whether it is inherited or was written in
    // this object.
    auto known = std::ranges::find_if(_components, [&](const ComponentPlan& other) {
        return other.Class == added && other.Suffix == suffix;
    });
    // Null takes a known component away. For an unknown one it goes on to the report of missing
    // fields.
    if (component.Value->Type == Node::Kind::Null && known != _components.end())
        return void(_components.erase(known));
    if (!component.Value->IsObject()) return report.Add(place, "the fields of {0} are missing", key);
    if (known == _components.end() && !_components.empty()) {
        // Includes tests an instance, so one of the new class is made just to ask which inherited
        // components are of a base class of it.
        const std::unique_ptr<SceneBehaviour> sample(added->Create());
        known = std::ranges::find_if(_components, [&](const ComponentPlan& other) {
            // Only inherited ones count, so a base class and a derived one written in the same
            // object stay two components.
            return other.IsInherited && other.Suffix == suffix && other.Class->Includes(*sample);
        });
    }
    if (known == _components.end()) known = _components.insert(known, {added, suffix, {}});
    // The plan may turn from a base class to the derived one here. It keeps its place and its
    // older written objects, whose fields are then read into the new class.
    known->Class = added;
    // No longer open to another derived class within this call of Add.
    known->IsInherited = false;
    known->Objects.push_back(component);
}

// Follows a path one name at a time: "Arm/Hand/Ring" finds the child Arm, which then gets
// "Hand/Ring". The last name is changed, made or, with null, removed.
void ObjectPlan::AddChild(const std::string& file, std::string_view path, const Node& child,
                          const Lookup& lookup, Report& report) {
    const size_t slash = path.find('/');
    const std::string_view name = path.substr(0, slash);
    auto known = std::ranges::find(_children, name, &ObjectPlan::_name);
    const bool isRemoval = child.Type == Node::Kind::Null;
    if (known == _children.end()) {
        // Only the last name of a path can make a new child. The ones before it must be known, and
        // so must a child that is to be removed.
        if (slash != path.npos || isRemoval)
            return report.Add({file, child.Line}, "there is no child {0}", name);
        known = _children.emplace(known);
        known->_name = name;
    }
    if (slash != path.npos)
        known->AddChild(file, path.substr(slash + 1), child, lookup, report);
    else if (isRemoval)
        _children.erase(known);
    else
        known->Add(file, child, lookup, report);
}

// Every object and component is there before the first field can refer to one.
void ObjectPlan::Build(SceneObject& object, Fields fields, Report& report) const {
    MakeObjects(object);
    ReadFields(object, fields, report);
}

// The object must come without components and children, or the indexes in ReadFields would meet
// the wrong ones.
void ObjectPlan::MakeObjects(SceneObject& object) const {
    for (const ComponentPlan& component : _components)
        object.Adopt(std::unique_ptr<SceneBehaviour>(component.Class->Create()));
    for (const ObjectPlan& child : _children)
        child.MakeObjects(World::NewObject(child._name, &object.Transform()));
}

void ObjectPlan::ReadFields(SceneObject& object, Fields fields, Report& report) const {
    for (const Written& setting : _settings) ReadSetting(object, setting, report);
    // Stays until this method returns, and thus while the components' fields are read. Each child
    // makes its own.
    const ReferenceOrigin origin(object);
    for (size_t i = 0; i < _components.size(); ++i) {
        const ComponentPlan& plan = _components[i];
        SceneBehaviour& component = *object.Components()[i];
        Veskaran::Common::MemberList members;
        plan.Class->ListFields(component, members);
        // Written objects of the base come first, so a field that is given again overrides the
        // earlier value, and one that isn't keeps it.
        for (const Written& written : plan.Objects)
            ReadComponent(BinderFor(*written.File, report), *written.Value, component, members);
        // The check waits until all written objects are read, since only then do the fields have
        // their final values.
        if (fields == Fields::Read) continue;
        FieldCheck check;
        plan.Class->CheckFields(component, check);
        // Mistakes are placed at the newest written object. There is at least one, as AddComponent
        // adds one to each plan it makes.
        for (const std::string& mistake : check.Mistakes)
            report.Add({*plan.Objects.back().File, plan.Objects.back().Value->Line}, "{0}", mistake);
    }
    for (size_t i = 0; i < _children.size(); ++i)
        _children[i].ReadFields(object.Transform().Children()[i]->SceneObject(), fields, report);
}

void ObjectPlan::ReadSetting(SceneObject& object, const Written& setting, Report& report) {
    ContentBinder binder = BinderFor(*setting.File, report);
    const std::string& name = *setting.Name;
    const Node& value = *setting.Value;
    Transform& place = object.Transform();
    if (name == "Position")
        place.SetLocalPosition(ReadOver(binder, value, Vector3::Zero));
    else if (name == "Rotation")
        place.SetLocalRotation(ReadOver(binder, value, Quaternion::Identity));
    else if (name == "Scale")
        place.SetLocalScale(ReadOver(binder, value, Vector3::One));
    else if (name == "Tag")
        object.SetTag(ReadOver(binder, value, std::string()));
    else if (name == "Active")
        object.SetActive(ReadOver(binder, value, true));
    else if (const std::optional<int> layer = Layers::FromName(value.Text))
        object.SetLayer(*layer);
    else
        binder.Report(value, "there is no layer {0}", value.Text);
}

}  // namespace Vantle
