#pragma once

#include <string>
#include <variant>

#include "common/saving/Saved.h"

namespace Veskaran::Analytics {

// The flat list of named values that an event sends. A later value replaces an earlier one of its name.
class Parameters {
public:
    using Value = std::variant<bool, int32_t, int64_t, float, double, std::string>;

    // Enumerations go by name and dates as "2031-01-01 12:00:00Z". An empty optional or text adds nothing. A
    // record adds its members and a map its entries, under their own names.
    void Set(const std::string& name, Common::MemberValue value);
    void Include(const Common::MemberList& members);
    void Include(const Parameters& others);

    const Value* Find(const std::string& name) const { return _values.Find(name); }
    // Empty for a missing one.
    std::string Text(const std::string& name) const;
    // For writing them as a record.
    Common::MemberList Members() const;
    std::string ToJson() const;

    auto begin() const { return _values.begin(); }
    auto end() const { return _values.end(); }
    auto begin() { return _values.begin(); }
    auto end() { return _values.end(); }

private:
    void SetText(const std::string& name, std::string text);

    Common::OrderedMap<std::string, Value> _values;

    SAVED_RECORD(Parameters)
};

}  // namespace Veskaran::Analytics
