/*
 * Reads a record whose members have their own JSON forms, writes it back and tries texts that must
 * be refused. Inner holds a JSON document inside a string, which is turned into a Parcel when
 * Value<Parcel>() asks for it.
 */
#include "common/saving/JsonConverters.h"

#include <gtest/gtest.h>

#include "common/saving/ValueText.h"

namespace Veskaran::Common {
namespace {

struct Parcel {
    UInt64HexJsonConverter Id;
    UnixTimeJsonConverter Sent;
    JsonStringDeserializeConverter Inner;

    SAVED_RECORD(Parcel)
};

SAVED_MEMBERS(Parcel, Id, Sent, Inner)

TEST(JsonConvertersTest, ReadAndWriteTheirOwnForms) {
    Parcel parcel;
    ObjectRegion none;
    std::string error;
    ASSERT_TRUE(FromJson(R"({"Id": " ff ", "Sent": 60, "Inner": "{\"Id\": \"FFFFFFFFFFFFFFFF\"}"})", parcel,
                         none, error));
    EXPECT_EQ(parcel.Sent.Value().time_since_epoch(), std::chrono::minutes(1));
    EXPECT_EQ(parcel.Inner.Value<Parcel>()->Id.Value, UINT64_MAX);
    EXPECT_TRUE(ToJson(parcel).starts_with(R"({"Id":"FF","Sent":60,)"));
    EXPECT_EQ(ValueText(TypeOf<UInt64HexJsonConverter>(), &parcel.Id), "FF") << "in a log line as well";
    // Seconds may also come as a string of digits.
    ASSERT_TRUE(FromJson(R"({"Sent": "120"})", parcel, none, error));
    EXPECT_EQ(parcel.Sent.Seconds, 120);
    // The third text has 17 hex digits and stands for 2^64, one more than UINT64_MAX.
    for (const char* bad :
         {R"({"Sent": "soon"})", R"({"Id": "0xFF"})", R"({"Id": "10000000000000000"})", R"({"Id": ""})"})
        EXPECT_FALSE(FromJson(bad, parcel, none, error)) << bad;
}

}  // namespace
}  // namespace Veskaran::Common
