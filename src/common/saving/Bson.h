#pragma once

#include <string>
#include <string_view>

#include "common/saving/Saved.h"
#include "common/saving/ValueWriter.h"

namespace Veskaran::Common {

// Writes one BSON document.
class BsonSink : public ValueSink {
public:
    BsonSink() { BeginLength(); }
    // Closes the document; nothing can be written afterwards.
    std::string Take();

    void BeginDocument(std::string_view name) override;
    void EndDocument() override { EndLength(); }
    void BeginList(std::string_view name) override;
    void EndList() override { EndLength(); }
    void Null(std::string_view name) override;
    void Boolean(std::string_view name, bool value) override;
    void Integer(std::string_view name, int64_t value, bool isWide) override;
    void Real(std::string_view name, double value) override;
    void Text(std::string_view name, std::string_view value) override;

private:
    void Begin(char type, std::string_view name);
    void BeginLength();
    void EndLength();
    template <class T>
    void Append(T value);

    std::string _bytes;
    std::vector<size_t> _open;  // where the lengths of open documents stand
};

// One BSON document of the members, in their order.
std::string ToBson(const MemberList& members);
std::string ToBson(MemberValue value);

// What happens to a member that a document lacks. ToBson writes every one, so where a document must come from
// the same version a missing member means damage.
enum class MissingMember { KeepsItsValue, IsRefused };

// Reads members from the first document of the bytes. An unknown one is passed over, lists and objects are
// replaced. New objects belong to the region. On false, "error" says what is wrong and where, and the members
// may be read in part.
bool FromBson(std::string_view bytes, const MemberList& members, ObjectRegion& region, std::string& error,
              MissingMember missing = MissingMember::KeepsItsValue);
bool FromBson(std::string_view bytes, MemberValue value, ObjectRegion& region, std::string& error,
              MissingMember missing = MissingMember::KeepsItsValue);

}  // namespace Veskaran::Common
