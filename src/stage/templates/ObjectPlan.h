#pragma once

#include <functional>
#include <string>
#include <vector>

#include "data/content/ContentNode.h"
#include "data/content/ContentReport.h"

namespace Vantle {

class SceneObject;
struct ComponentClass;

// How to make one object of a template and those below it, with all that it starts "From" worked in. It
// points into the files' contents, which must outlive it.
class ObjectPlan {
public:
    using Node = Veskaran::QuorvelEngine::ContentNode;
    using Report = Veskaran::QuorvelEngine::ContentReport;
    // Gives the plan of another template, or null.
    using Lookup = std::function<const ObjectPlan*(const std::string& path)>;
    enum class Fields { Read, ReadAndCheck };

    // Adds what a file says of the object.
    void Add(const std::string& file, const Node& object, const Lookup& lookup, Report& report);
    // Furnishes an empty object.
    void Build(SceneObject& object, Fields fields, Report& report) const;

private:
    // Values are read in the order in which they were added, so the last one holds.
    struct Written {
        const std::string* File;
        const std::string* Name;
        const Node* Value;
    };
    struct ComponentPlan {
        const ComponentClass* Class;
        std::string Suffix;  // "#2" of the second of a class
        std::vector<Written> Objects;
        bool IsInherited = false;
    };

    void Inherit(const ObjectPlan& base);
    void AddComponent(const Written& component, Report& report);
    void AddChild(const std::string& file, std::string_view path, const Node& child, const Lookup& lookup,
                  Report& report);
    void MakeObjects(SceneObject& object) const;
    void ReadFields(SceneObject& object, Fields fields, Report& report) const;
    static void ReadSetting(SceneObject& object, const Written& setting, Report& report);

    std::string _name;
    std::vector<Written> _settings;
    std::vector<ComponentPlan> _components;
    std::vector<ObjectPlan> _children;
};

}  // namespace Vantle
