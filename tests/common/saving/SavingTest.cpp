/*
 * Sends a graph of objects through BSON and JSON and checks that it returns unchanged, or that
 * reading ends in an error that names the place. The types at the top cover signed and flag
 * enumerations, records, derived classes, optionals and several containers. The fixture fills
 * Original, and the tests write it, read it into Copy and compare digests, so that differences
 * deep in the graph count too. The fixture's constructor registers the classes first, since a
 * document names the class of an object and reading has to find it by that name.
 */
#include <gtest/gtest.h>

#include <ctime>
#include <random>

#include "common/saving/Bson.h"
#include "common/saving/Digest.h"
#include "common/saving/JsonText.h"

namespace Veskaran::Common {

ENUM(Colour, int8_t, None = -1, Red, Green)
ENUM(Sides, int, None = 0, Left = 1, Right = 2, Top = 4)
ENUM_FLAGS(Sides)

struct Point {
    int X = 0;
    uint32_t Y = 0;
    // Lets the tests compare a Centre directly and Marks as a whole.
    bool operator==(const Point&) const = default;
    SAVED_RECORD(Point)
};
SAVED_MEMBERS(Point, X, Y)

class Shape : public SavedObject {
public:
    Point Centre;
    Colour Paint = Colour::None;
    SAVED_CLASS(Shape)
};
SAVED_MEMBERS(Shape, Centre, Paint)

class Circle : public Shape {
public:
    float Radius = 1;
    SAVED_CLASS(Circle)
};
// Naming the base brings in its members as well, so a Circle is saved with Centre and Paint.
SAVED_MEMBERS_OF(Circle, Shape, Radius)

class Group : public Shape {
public:
    std::vector<Shape*> Parts;
    Group* Owner = nullptr;
    SAVED_CLASS(Group)
};
SAVED_MEMBERS_OF(Group, Shape, Parts, Owner)

class Unregistered : public Shape {
    // Has a member list like the others but is left out of RegisterSavedClasses, so a document
    // that asks for it by name is refused.
    SAVED_CLASS(Unregistered)
};
SAVED_MEMBERS_OF(Unregistered, Shape)

struct Drawing {
    std::string Title;
    Group* Root = nullptr;
    std::optional<std::vector<int>> Absent;
    // Holds an empty vector from the start, while Absent holds none. The two must not be mixed up
    // on the way.
    std::optional<std::vector<int>> Empty = std::vector<int>{};
    OrderedMap<Colour, Point> Marks;
    std::map<std::string, double> Weights;
    std::array<Shape*, 3> Slots{};
    // Left and Top make 5, a value without a name of its own that is valid because its bits have
    // names.
    Sides Borders = Sides::Left | Sides::Top;
    bool Done = false;
    SAVED_RECORD(Drawing)
};
SAVED_MEMBERS(Drawing, Title, Root, Absent, Empty, Marks, Weights, Slots, Borders, Done)

namespace {

class SavingTest : public testing::Test {
protected:
    SavingTest() {
        RegisterSavedClasses<Shape, Circle, Group>();
        Original.Title = "Fens \xC3\xA4";
        Original.Root = Region.New<Group>();
        Original.Root->Owner = Original.Root;  // leads back to itself
        auto* circle = Region.New<Circle>();
        circle->Radius = 0.1f;
        // Y is beyond the range of int32, so a signed 32-bit form would bring it back negative.
        circle->Centre = {-7, 4000000000u};
        auto* inner = Region.New<Group>();
        inner->Parts = {circle, nullptr};
        Original.Root->Parts = {inner, Region.New<Shape>()};
        // Green goes in before Red although its value is higher, so a map that sorted its keys
        // would come back different.
        Original.Marks = {{Colour::Green, {1, 2}}, {Colour::Red, {3, 4}}};
        Original.Weights = {{"b", 0.5}, {"a", -1}};
        Original.Slots[1] = circle;
        Original.Done = true;
    }

    ObjectRegion Region;
    Drawing Original;
    Drawing Copy;
    std::string Error;
};

TEST_F(SavingTest, AGraphComesBackAsItWasWritten) {
    const std::string bytes = ToBson(Original);
    ASSERT_TRUE(FromBson(bytes, Copy, Region, Error)) << Error;
    // Owner was written as none and is null in Copy, so the second writing gives the same bytes
    // even though Original still has its link.
    EXPECT_EQ(ToBson(Copy), bytes);
    EXPECT_EQ(DigestOf(Copy), DigestOf(Original));

    ASSERT_EQ(Copy.Root->Parts.size(), 2u);
    // Parts holds Shape pointers. The casts succeed only if reading made objects of the derived
    // classes again.
    auto* inner = dynamic_cast<Group*>(Copy.Root->Parts[0]);
    ASSERT_TRUE(inner);
    auto* circle = dynamic_cast<Circle*>(inner->Parts[0]);
    ASSERT_TRUE(circle);
    EXPECT_EQ(circle->Radius, 0.1f);
    EXPECT_EQ(circle->Centre, (Point{-7, 4000000000u}));
    EXPECT_EQ(inner->Parts[1], nullptr);
    EXPECT_EQ(Copy.Root->Owner, nullptr) << "a link back to an object being written counts as none";
    EXPECT_FALSE(Copy.Absent);
    EXPECT_TRUE(Copy.Empty && Copy.Empty->empty());
    EXPECT_EQ(Copy.Marks, Original.Marks) << "in the order of insertion";

    // A change of one float two levels below the root has to reach the digest.
    circle->Radius = 0.2f;
    EXPECT_NE(DigestOf(Copy), DigestOf(Original));
}

TEST_F(SavingTest, AMemberThatTheDocumentLacksCanBeRefused) {
    const std::string bytes = ToBson(Original);
    const std::string name = "Later";
    int later = 5;
    // The list refers to the members of Copy, so reading into it fills Copy, and the added entry
    // fills the local variable.
    MemberList members = MembersOf(Copy);
    members.Add(name, later);
    EXPECT_TRUE(FromBson(bytes, members, Region, Error));
    EXPECT_EQ(later, 5);
    EXPECT_FALSE(FromBson(bytes, members, Region, Error, MissingMember::IsRefused));
    // Drawing has nine members and Later is the tenth. Absent is among the nine found, so BSON
    // keeps a trace of an optional without a value, while JSON leaves it out.
    EXPECT_EQ(Error, "9 of 10 members");
    EXPECT_TRUE(FromBson(bytes, Copy, Region, Error, MissingMember::IsRefused)) << Error;
}

TEST_F(SavingTest, AMemberThatStandsTwiceIsRefused) {
    MemberList members = MembersOf(Original);
    // Joining the list with itself writes each name twice into one document.
    members.Add(MembersOf(Original));
    EXPECT_FALSE(FromBson(ToBson(members), Copy, Region, Error));
    EXPECT_TRUE(Error.ends_with(" stands twice")) << Error;
}

TEST_F(SavingTest, JsonNamesEnumerationsAndReadsBack) {
    const std::string text = ToJson(Original);
    // Marks is written as entries with a Key, and the key is the name of the enumerator rather
    // than its number.
    EXPECT_NE(text.find(R"("Key":"Green")"), text.npos) << text;
    EXPECT_EQ(text.find("Absent"), text.npos);
    ASSERT_TRUE(FromJson(text, Copy, Region, Error)) << Error;
    EXPECT_EQ(DigestOf(Copy), DigestOf(Original));
}

TEST_F(SavingTest, AnyValueMakesTheRoundTripThroughJson) {
    const auto comesBack = []<class T>(const T& value) {
        // T needs a default constructor and a comparison. A region that ends with the call is
        // enough, as none of the values tried here holds pointers.
        T read{};
        ObjectRegion region;
        std::string error;
        return FromJson(ToJson(value), read, region, error) && read == value;
    };
    const std::vector list{1, 2, 3};
    EXPECT_EQ(ToJson(list), "[1,2,3]");
    EXPECT_TRUE(comesBack(list));
    EXPECT_TRUE(comesBack(std::map<std::string, int>{{"a", 1}}));
    EXPECT_TRUE(comesBack(std::string("text")));
    EXPECT_TRUE(comesBack(7));
}

TEST_F(SavingTest, ALongJsonObjectKeepsItsOrderAndIsReadQuickly) {
    std::string text = "{";
    // The keys run downwards and are all different. Comparing each new key with those before it
    // would take about 5 billion steps, which the time limit below is meant to catch.
    for (int key = 100'000; key > 0; --key) text += '"' + std::to_string(key) + "\":1,";
    text += R"("100000":2})";  // of what stands twice the last counts
    std::map<std::string, int> values;
    const std::clock_t start = std::clock();  // of this process alone, however busy the machine is
    ASSERT_TRUE(FromJson(text, values, Region, Error)) << Error;
    EXPECT_LT(double(std::clock() - start) / CLOCKS_PER_SEC, 6);
    EXPECT_EQ(values.size(), 100'000u);
    EXPECT_EQ(values["100000"], 2);

    OrderedMap<std::string, int> ordered, read;
    // From "100" down to "1" is neither the order of text nor of rising numbers, so only a reader
    // that keeps the order passes.
    for (int key = 100; key > 0; --key) ordered[std::to_string(key)] = key;
    ASSERT_TRUE(FromJson(ToJson(ordered), read, Region, Error)) << Error;
    EXPECT_EQ(read, ordered);
}

TEST_F(SavingTest, WhatDoesNotFitIsRefusedWithItsPlace) {
    // A reason starts with the path to the value, with member names and list indexes joined by
    // dots: Root.Parts.1.Paint is the Paint of the second part. The flags value 9 is refused
    // because it is Left plus 8, and no side has the bit 8.
    struct {
        const char* Text;
        const char* Reason;
    } const cases[] = {
        {R"({"Root":{"$type":"Circle"}})", "Root: a Circle can't stand for a Group"},
        {R"({"Root":{"$type":"Unregistered"}})", "Root: there is no saved class Unregistered"},
        {R"({"Root":{"Parts":[null,{"Paint":"Blue"}]}})", "Root.Parts.1.Paint: Colour has no Blue"},
        {R"({"Root":{"Paint":2}})", "Root.Paint: Colour has no 2"},
        {R"({"Borders":9})", "Borders: Sides has no 9"},
        {R"({"Root":{"Centre":{"Y":-1}}})", "Root.Centre.Y: -1 is out of range for uint32"},
        {R"({"Slots":[null,null,null,null]})", "Slots: more than 3 elements"},
        {R"({"Title":5})", "Title: a value of BSON type 18 can't become string"},
        {R"([])", "not a JSON object"},
    };
    for (const auto& [text, reason] : cases) {
        EXPECT_FALSE(FromJson(text, Copy, Region, Error)) << text;
        EXPECT_EQ(Error, reason);
    }
    // An unknown member is passed over together with all it contains, and reading goes on with
    // Done behind it.
    EXPECT_TRUE(FromJson(R"({"Unknown":[1,{"a":2}],"Done":true})", Copy, Region, Error));
    EXPECT_TRUE(Copy.Done);
}

// Whatever becomes of the bytes on their way, reading ends in a value or an error.
TEST_F(SavingTest, DamagedDocumentsDoNoHarm) {
    const std::string bytes = ToBson(Original);
    // A BSON document begins with its own length, so a shorter piece of it never agrees with that
    // number. The empty piece is tried as well.
    for (size_t length = 0; length < bytes.size(); ++length)
        EXPECT_FALSE(FromBson(bytes.substr(0, length), Copy, Region, Error));

    // The fixed seed gives the same damage in each run, so a failure can be repeated.
    std::mt19937 random(1);
    for (int round = 0; round < 20000; ++round) {
        std::string damaged = bytes;
        // Changes one, two or three bytes in turn.
        for (int i = 0; i <= round % 3; ++i) damaged[random() % damaged.size()] = char(random());
        // The result isn't checked, because a changed byte, in the title for instance, can still
        // leave a valid document.
        FromBson(damaged, Copy, Region, Error);
    }

    std::string nested = R"({"Root":)";
    for (int i = 0; i < 50000; ++i) nested += R"({"Owner":)";
    // The braces match: one for Root and 50000 for the owners. The text is therefore valid JSON
    // and has to be refused for its depth, before recursion uses up the stack.
    EXPECT_FALSE(FromJson(nested + "null" + std::string(50001, '}'), Copy, Region, Error));
}

}  // namespace
}  // namespace Veskaran::Common
