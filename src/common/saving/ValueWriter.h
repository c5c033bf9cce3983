#pragma once

#include <cstdint>
#include <deque>
#include <span>
#include <string_view>
#include <vector>

#include "common/saving/Saved.h"

namespace Veskaran::Common {

// Takes the stored form of a value piece by piece: documents of named values, lists of values, and plain
// values. Inside a list the names are the indexes.
class ValueSink {
public:
    virtual ~ValueSink() = default;

    virtual void BeginDocument(std::string_view name) = 0;
    virtual void EndDocument() = 0;
    virtual void BeginList(std::string_view name) = 0;
    virtual void EndList() = 0;

    virtual void Null(std::string_view name) = 0;
    virtual void Boolean(std::string_view name, bool value) = 0;
    virtual void Integer(std::string_view name, int64_t value, bool isWide) = 0;
    virtual void Real(std::string_view name, double value) = 0;
    virtual void Text(std::string_view name, std::string_view value) = 0;
};

// Takes values apart for a sink. An object names its class only where that isn't the declared one, and a
// member that leads back to an object being written is left out.
class ValueWriter {
public:
    enum class Style { Saved, Readable };  // readable: enumerations by name, missing values left out

    explicit ValueWriter(ValueSink& sink, Style style = Style::Saved) : _sink(sink), _style(style) {}

    // Members of these names aren't written, wherever they stand; one named "Class.member" only in
    // objects of just that class. The list must outlive the writer.
    void LeaveOut(std::span<const std::string_view> names) { _leftOut = names; }
    void WriteMembers(const MemberList& members, std::string_view className = {});
    void Write(std::string_view name, const ValueType& type, const void* value);

private:
    MemberList& EnterLevel();
    bool IsLeftOut(std::string_view className, std::string_view name) const;
    void WriteObject(std::string_view name, const ValueType& type, SavedObject* object);
    void WriteList(std::string_view name, const ValueType& type, const void* list);
    void WriteMap(std::string_view name, const ValueType& type, const void* map);
    void WriteMissing(std::string_view name);
    void WriteEnumeration(std::string_view name, const ValueType& type, const void* value);

    ValueSink& _sink;
    Style _style;
    std::span<const std::string_view> _leftOut;
    std::vector<const SavedObject*> _beingWritten;
    // Used again for each object: a match holds thousands, and new lists would cost more than all else.
    std::deque<MemberList> _membersByLevel;
    size_t _level = 0;
};

// The number that an integer or enumeration of this type holds.
int64_t ReadInteger(const ValueType& type, const void* value);
// False, with nothing stored, for a number that is out of the type's range.
bool StoreInteger(int64_t number, const ValueType& type, void* target);

}  // namespace Veskaran::Common
