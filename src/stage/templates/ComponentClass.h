#pragma once

#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "common/core/TypeName.h"
#include "common/saving/Saved.h"
#include "common/text/Format.h"
#include "vantle/scene/SceneBehaviour.h"

namespace Vantle {

// Takes what a component's "void CheckFields(FieldCheck&) const" finds wrong with its fields, such as the
// name of a picture that doesn't exist. Only the check of all content asks for that.
struct FieldCheck {
    template <class... T>
    void Report(std::string_view message, const T&... arguments) {
        Mistakes.push_back(Veskaran::Common::Format(message, arguments...));
    }

    std::vector<std::string> Mistakes;
};

// A class of components that templates may name.
struct ComponentClass {
    std::string_view Name;
    SceneBehaviour* (*Create)();
    bool (*Includes)(const SceneBehaviour& component);
    void (*ListFields)(SceneBehaviour& component, Veskaran::Common::MemberList& fields);
    void (*CheckFields)(const SceneBehaviour& component, FieldCheck& check);

    static const ComponentClass* Find(std::string_view name);
    static void Register(const ComponentClass& componentClass);
};

template <class T>
inline constexpr ComponentClass ComponentClassOf{
    Veskaran::Common::ShortNameOf<T>(), []() -> SceneBehaviour* { return new T(); },
    [](const SceneBehaviour& component) { return dynamic_cast<const T*>(&component) != nullptr; },
    [](SceneBehaviour& component, Veskaran::Common::MemberList& fields) {
        if constexpr (requires(T & own) { own.ListSavedMembers(fields); })
            static_cast<T&>(component).ListSavedMembers(fields);
    },
    [](const SceneBehaviour& component, FieldCheck& check) {
        if constexpr (requires(const T& own) { own.CheckFields(check); })
            static_cast<const T&>(component).CheckFields(check);
    }};

template <class... T>
void RegisterComponents() {
    (ComponentClass::Register(ComponentClassOf<T>), ...);
}

}  // namespace Vantle
