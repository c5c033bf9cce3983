/*
 * Turns BSON bytes back into members in two layers. ElementWalk cuts a document into elements and
 * checks their sizes; BsonReader matches the elements to members and stores each by the kind of
 * its type, calling itself for what is nested. Elements are views into the input, so the bytes
 * have to stay in place for the whole reading. The first failure ends it: every caller passes
 * false on, and the names met on the way back form the path in the error.
 */
#include <algorithm>
#include <cstring>
#include <limits>

#include "common/saving/Bson.h"
#include "common/saving/BsonTypes.h"
#include "common/saving/StoredEnums.h"
#include "common/saving/StoredNames.h"
#include "common/saving/ValueWriter.h"
#include "common/text/Format.h"

namespace Veskaran::Common {
namespace {

// The outermost document is level 1. Records, objects and listed map entries each add a level
// through ReadMembers, which bounds the recursion however deep the input is nested; a list adds
// none of its own.
constexpr int MaxDepth = 100;

struct Element {
    char Type;
    std::string_view Name;
    std::string_view Bytes;  // the value, without type and name

    bool IsDocument() const { return Type == BsonType::Document || Type == BsonType::List; }
    bool IsInteger() const { return Type == BsonType::Integer32 || Type == BsonType::Integer64; }

    // Copied with memcpy because a value can start at any address within the input. Bytes must
    // hold at least sizeof(T), which SizeOf guarantees for the element's own type.
    template <class T>
    T As() const {
        T value;
        std::memcpy(&value, Bytes.data(), sizeof value);
        return value;
    }
    // Only for elements where IsInteger holds: any other type would be read as eight bytes.
    int64_t Integer() const { return Type == BsonType::Integer32 ? As<int32_t>() : As<int64_t>(); }
    // Only for text elements. Drops the length in front and the zero at the end: "abc" takes 8
    // bytes, of which substr(4, 3) is left.
    std::string_view Text() const { return Bytes.substr(4, Bytes.size() - 5); }
};

// Walks over the elements of one document whose bytes have been measured. Every length is checked against
// what is left.
class ElementWalk {
public:
    explicit ElementWalk(std::string_view document) : _rest(document) {
        // The smallest document has 5 bytes, a length and the closing zero. For fewer than four
        // bytes LengthAt gives Impossible, so the first comparison fails before back() could meet
        // an empty view.
        _valid = LengthAt(0) == document.size() && document.size() >= 5 && document.back() == '\0';
        if (_valid) _rest = document.substr(4, document.size() - 5);
    }

    // False at the end and where the document is damaged.
    bool Next(Element& element) {
        if (!_valid || _rest.empty()) return false;
        // The search starts behind the type byte, so an empty name is found too, with its end at
        // 1.
        const size_t end = _rest.find('\0', 1);
        if (end == _rest.npos) return _valid = false;
        element.Type = _rest[0];
        element.Name = _rest.substr(1, end - 1);
        _rest.remove_prefix(end + 1);
        // Type and name are gone from _rest by now, so SizeOf finds the value's length, if it has
        // one, at the very start.
        const size_t size = SizeOf(element.Type);
        if (size > _rest.size()) return _valid = false;
        element.Bytes = _rest.substr(0, size);
        _rest.remove_prefix(size);
        const bool isText = element.Type == BsonType::Text;
        return _valid = !isText || element.Bytes.back() == '\0';
    }
    bool IsValid() const { return _valid; }

private:
    // Larger than any view can be, so the size check in Next refuses it just like a length that
    // runs past the end.
    static constexpr size_t Impossible = std::numeric_limits<size_t>::max();

    size_t LengthAt(size_t at) const {
        int32_t length = -1;
        if (_rest.size() >= at + sizeof length) std::memcpy(&length, _rest.data() + at, sizeof length);
        return length < 0 ? Impossible : size_t(length);
    }
    size_t SizeOf(char type) const {
        const size_t length = LengthAt(0);
        switch (type) {
            case BsonType::Null: return 0;
            case BsonType::Boolean: return 1;
            case BsonType::Integer32: return 4;
            case BsonType::Real:
            case BsonType::Date:
            case BsonType::Timestamp:
            case BsonType::Integer64: return 8;
            case BsonType::ObjectId: return 12;
            // A text counts its closing zero, so a length of 0 is damage. Impossible is caught
            // before the addition, since adding 4 would wrap it round to 3, which could pass as a
            // real size.
            case BsonType::Text: return length == Impossible || length == 0 ? Impossible : length + 4;
            // The four bytes of the length and the one of the subtype stand before the data and
            // aren't counted in it.
            case BsonType::Binary: return length == Impossible ? Impossible : length + 5;
            case BsonType::Document:
            // Unlike the lengths above, this one counts itself, so nothing is added.
            case BsonType::List: return length < 5 ? Impossible : length;
            default: return Impossible;
        }
    }

    std::string_view _rest;
    bool _valid = true;
};

// Serves one reading only: after a failure the depth and the path stay as they were left.
class BsonReader {
public:
    BsonReader(ObjectRegion& region, MissingMember missing) : _region(region), _missing(missing) {}

    bool ReadMembers(std::string_view document, const MemberList& members) {
        if (_depth >= MaxDepth) return Fail("more than {0} levels of documents", MaxDepth);
        ++_depth;
        ElementWalk walk(document);
        Element element;
        size_t count = 0;
        std::vector<bool> areRead(members.Count());
        auto expected = members.begin();  // members usually come in the order in which they are listed
        while (walk.Next(element)) {
            // Find is needed only where the order differs. With members A, B, C and elements A, X,
            // B, C, it runs for X, which leaves expected at the end, and therefore for B; C is
            // then simply the next.
            if (expected == members.end() || *expected->Name != element.Name)
                expected = Find(members, element.Name);
            if (expected == members.end()) continue;
            // Objects of a member's first value would stay behind, half known to the others.
            const size_t index = size_t(expected - members.begin());
            if (areRead[index]) return Fail("{0} stands twice", element.Name);
            areRead[index] = true;
            if (!ReadNamed(element, *expected->Type, expected->Address)) return false;
            ++expected;
            ++count;
        }
        // The returns above skip this, since a failure ends the whole reading.
        --_depth;
        // Next also returns false for damage, so the end of the loop alone doesn't mean that the
        // document was read to its end.
        if (!walk.IsValid()) return Fail("damaged document");
        // No member is counted twice and unknown elements aren't counted, so the full number is
        // reached only when each member was read.
        return _missing == MissingMember::KeepsItsValue || count >= members.Count() ||
               Fail("{0} of {1} members", count, members.Count());
    }

    // Once reading has failed: where and why.
    std::string Error() const { return _path.empty() ? _error : _path + ": " + _error; }

private:
    using MemberIterator = decltype(std::declval<const MemberList&>().begin());

    static MemberIterator Find(const MemberList& members, std::string_view name) {
        return std::find_if(members.begin(), members.end(),
                            [&](const auto& member) { return *member.Name == name; });
    }

    // An error is told with the names that lead to it.
    bool ReadNamed(const Element& element, const ValueType& type, void* target) {
        if (Read(element, type, target)) return true;
        // Names are put in front as the calls return, the innermost first: "Count" becomes
        // "2.Count" and then "Items.2.Count".
        _path = std::string(element.Name) + (_path.empty() ? "" : ".") + _path;
        return false;
    }

    // Returns false in every case, so that a check can end in "|| Fail(...)".
    template <class... T>
    bool Fail(std::string_view reason, const T&... arguments) {
        _error = Format(reason, arguments...);
        return false;
    }
    bool FailType(const Element& element, const ValueType& type) {
        return Fail("a value of BSON type {0} can't become {1}", int(element.Type), type.Name());
    }

    bool Read(const Element& element, const ValueType& type, void* target) {
        switch (type.Kind) {
            case ValueKind::Boolean:
                if (element.Type != BsonType::Boolean) return FailType(element, type);
                *static_cast<bool*>(target) = element.Bytes[0] != 0;
                return true;
            case ValueKind::Text: return ReadText(element, type, target);
            // An integer may also come as a text, if its type can be set from one. A real number
            // ends in ReadText too and is refused there, so 2.5 isn't cut to 2.
            case ValueKind::Integer:
                return element.IsInteger() ? StoreInteger(element.Integer(), type, target)
                                           : ReadText(element, type, target);
            case ValueKind::Enumeration: return ReadEnumeration(element, type, target);
            case ValueKind::Real: return ReadReal(element, type, target);
            case ValueKind::Record: return ReadRecord(element, type, target);
            case ValueKind::Object: return ReadObject(element, type, target);
            case ValueKind::Optional: return ReadOptional(element, type, target);
            case ValueKind::List: return ReadList(element, type, target);
            case ValueKind::Map: return ReadMap(element, type, target);
        }
        return false;
    }

    bool ReadText(const Element& element, const ValueType& type, void* target) {
        if (element.Type != BsonType::Text || !type.Text) return FailType(element, type);
        return type.Text->Set(target, element.Text()) ||
               Fail("\"{0}\" can't become {1}", element.Text(), type.Name());
    }

    // A number must be one of the enumeration's values and a text the name of one of its members;
    // both are then stored as an integer of the type's size.
    bool ReadEnumeration(const Element& element, const ValueType& type, void* target) {
        if (element.IsInteger())
            return IsValueOf(type.Enumeration(), element.Integer())
                       ? StoreInteger(element.Integer(), type, target)
                       : Fail("{0} has no {1}", type.Name(), element.Integer());
        if (element.Type != BsonType::Text) return FailType(element, type);
        const EnumInfo::Member* member = type.Enumeration().Find(element.Text());
        return member ? StoreInteger(member->Value, type, target)
                      : Fail("{0} has no {1}", type.Name(), element.Text());
    }

    bool StoreInteger(int64_t value, const ValueType& type, void* target) {
        return Common::StoreInteger(value, type, target) ||
               Fail("{0} is out of range for {1}", value, type.Name());
    }

    bool ReadReal(const Element& element, const ValueType& type, void* target) {
        // Integers are taken as well. Beyond 2^53 a double can't hold each of them:
        // 9007199254740993 becomes 9007199254740992.
        if (element.Type != BsonType::Real && !element.IsInteger()) return FailType(element, type);
        const double value = element.IsInteger() ? double(element.Integer()) : element.As<double>();
        // The size tells a float from a double; storing the wrong one would write past the target
        // or fill only half of it.
        if (type.Size == 4)
            *static_cast<float*>(target) = float(value);
        else
            *static_cast<double*>(target) = value;
        return true;
    }

    bool ReadRecord(const Element& element, const ValueType& type, void* target) {
        if (!element.IsDocument()) return FailType(element, type);
        MemberList members;
        // The members are listed at the target itself, so a record is filled in place and what the
        // document lacks can keep its value. An object, in contrast, is made anew.
        type.Class().ListMembers(target, members);
        return ReadMembers(element.Bytes, members);
    }

    // An object may name its class first; only registered classes that fit the declared one can be made.
    bool ReadObject(const Element& element, const ValueType& type, void* target) {
        if (element.Type == BsonType::Null) return type.Object->Set(target, nullptr);
        if (!element.IsDocument()) return FailType(element, type);
        const SavedClass* savedClass = &type.Class();
        ElementWalk walk(element.Bytes);
        Element first;
        // The class name counts only as the first element and as a text; otherwise the declared
        // class is made.
        if (walk.Next(first) && first.Name == StoredNames::Type && first.Type == BsonType::Text) {
            savedClass = SavedClass::Find(first.Text());
            if (!savedClass || !savedClass->Create) return Fail("there is no saved class {0}", first.Text());
        }
        SavedObject* object = savedClass->Create();
        if (!object) return Fail("{0} is abstract", savedClass->Name);
        // Adopted before anything can fail, so the region owns the object even if the target
        // refuses it or its members can't be read.
        _region.Adopt(object);
        if (!type.Object->Set(target, object))
            return Fail("a {0} can't stand for a {1}", savedClass->Name, type.Name());
        MemberList members;
        object->ListSavedMembers(members);
        // Walks the same document again from its start, so the class name comes by once more, now
        // as an element like the others.
        return ReadMembers(element.Bytes, members);
    }

    bool ReadOptional(const Element& element, const ValueType& type, void* target) {
        // Null leaves the optional empty, even where its element is an object that could itself be
        // null.
        type.Container->Clear(target);
        if (element.Type == BsonType::Null) return true;
        return Read(element, type.Container->Element(), type.Container->Place(target, 0));
    }

    bool ReadList(const Element& element, const ValueType& type, void* target) {
        if (!element.IsDocument()) return FailType(element, type);
        type.Container->Clear(target);
        ElementWalk walk(element.Bytes);
        Element item;
        for (size_t index = 0; walk.Next(item); ++index) {
            // Elements are placed by their order; their names serve only for the path of an error.
            // A container may run out of places: one that holds 4 gives null for index 4, which is
            // told as "more than 4 elements".
            void* place = type.Container->Place(target, index);
            if (!place) return Fail("more than {0} elements", index);
            if (!ReadNamed(item, type.Container->Element(), place)) return false;
        }
        return walk.IsValid() || Fail("damaged list");
    }

    bool ReadMap(const Element& element, const ValueType& type, void* target) {
        if (!element.IsDocument()) return FailType(element, type);
        type.Container->Clear(target);
        ElementWalk walk(element.Bytes);
        Element entries, entry;
        // An empty document is an empty map in either form, so keys that aren't texts need no list
        // of entries here.
        if (!walk.Next(entries)) return walk.IsValid() || Fail("damaged map");
        // In JSON, texts as keys are the names of the members.
        const bool isListed = entries.Name == StoredNames::Entries && entries.IsDocument();
        // A map comes either as a list of Key and Value pairs or with its keys as element names. A
        // name can only stand for a text, so other keys need the list.
        if (!isListed && type.Container->Key().Kind != ValueKind::Text)
            return Fail("a map without its entries");
        // The function given to Insert captures nothing, so all it needs goes through this. Read
        // reports whether key and value could be read, apart from Insert's own result on whether
        // the key was new.
        struct Context {
            BsonReader& Reader;
            const ValueType& Type;
            const Element& Entry;
            bool IsListed;
            bool Read = false;
        };
        ElementWalk items(isListed ? entries.Bytes : element.Bytes);
        while (items.Next(entry)) {
            Context context{*this, type, entry, isListed};
            const bool isNew =
                type.Container->Insert(target, &context, [](void* raw, void* key, void* value) {
                    Context& self = *static_cast<Context*>(raw);
                    return self.Read = self.IsListed
                                           ? self.Reader.ReadEntry(self.Entry, self.Type, key, value)
                                           : self.Reader.ReadNamedEntry(self.Entry, self.Type, key, value);
                });
            // Checked before isNew, so that the reason and path from the entry aren't overwritten
            // by the message about a double key.
            if (!context.Read) return false;
            if (!isNew) return Fail("a key stands twice in a map");
        }
        return items.IsValid() || Fail("damaged map");
    }

    bool ReadNamedEntry(const Element& entry, const ValueType& type, void* key, void* value) {
        if (!type.Container->Key().Text->Set(key, entry.Name)) return Fail("\"{0}\" is no key", entry.Name);
        return ReadNamed(entry, type.Container->Element(), value);
    }

    // Reads the entry as a document with two members, so Key and Value may stand in either order,
    // neither may stand twice, and with IsRefused both must be there.
    bool ReadEntry(const Element& entry, const ValueType& type, void* key, void* value) {
        static const MemberNames names("Key, Value");
        if (!entry.IsDocument()) return FailType(entry, type);
        MemberList members;
        members.Add(names,
                    {MemberValue(key, type.Container->Key()), MemberValue(value, type.Container->Element())});
        return ReadMembers(entry.Bytes, members);
    }

    ObjectRegion& _region;
    MissingMember _missing;
    std::string _error;
    std::string _path;  // to the member that failed
    // The documents that ReadMembers has open at the moment.
    int _depth = 0;
};

}  // namespace

bool FromBson(std::string_view bytes, const MemberList& members, ObjectRegion& region, std::string& error,
              MissingMember missing) {
    int32_t length = 0;
    if (bytes.size() >= sizeof length) std::memcpy(&length, bytes.data(), sizeof length);
    // With fewer than four bytes the length is still 0 and is refused here, as is a negative one,
    // before the conversion to size_t could make it huge.
    if (length < 5 || size_t(length) > bytes.size()) {
        error = "not a BSON document";
        return false;
    }
    BsonReader reader(region, missing);
    // Bytes after the first document are cut off, because ElementWalk wants the length to match
    // the size exactly: of 20 bytes that begin with a length of 12, it gets 12.
    if (reader.ReadMembers(bytes.substr(0, size_t(length)), members)) return true;
    error = reader.Error();
    return false;
}

}  // namespace Veskaran::Common
