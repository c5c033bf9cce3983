/*
 * Covers small helpers that have little to do with each other: paths, web addresses, currencies,
 * choices, a dictionary kept in step with a list, a stack of states and asserts. The dictionary
 * and the state machine are checked by a string of events, which shows both what was called and in
 * what order.
 */
#include <gtest/gtest.h>

#include "common/core/Currencies.h"
#include "common/util/Assert.h"
#include "common/util/LogicStateMachine.h"
#include "common/util/MathUtils.h"
#include "common/util/Paths.h"
#include "common/util/SynchedDictionary.h"
#include "common/util/WebAddress.h"

namespace Veskaran::Common {
namespace {

TEST(PathsTest, JoinsPartsWithOneSlash) {
    // Slashes of either kind are dropped where parts meet. Those inside a part stay as they are,
    // and empty parts add nothing.
    EXPECT_EQ(VantlePath::Combine("Assets/", "/Bundles\\", "x"), "Assets/Bundles/x");
    EXPECT_EQ(VantlePath::Combine("", "a\\b"), "a\\b");
    EXPECT_EQ(VantlePath::Combine("/", "b"), "/b");
    EXPECT_EQ(VantlePath::ChangeSlashes("a\\b\\c"), "a/b/c");
}

TEST(PathsTest, MakesFileNamesValid) {
    // A run of unfit characters becomes a single underscore, and dots at the end belong to the
    // run: "a/." gives "a_". Dots elsewhere stay.
    const std::pair<const char*, const char*> cases[] = {
        {"a/b", "a_b"}, {"a//b", "a_b"}, {"name.", "name_"}, {"name...", "name_"}, {"..a", "..a"},
        {"a/.", "a_"},  {"a/", "a_"},    {"..", "_"},        {"a./b", "a._b"},     {"", ""}};
    for (const auto& [name, valid] : cases) EXPECT_EQ(MakeValidFileName(name), valid) << name;
}

TEST(WebAddressTest, EscapesWhatComesFromOutside) {
    EXPECT_EQ(EscapeHttpURL("a b+c/d"), "a%20b%2bc%2fd");
    EXPECT_EQ(EscapeHttpURL("é-._~*()"), "%c3%a9-._~*()");
    EXPECT_EQ(UrlQueryString("api/appdetails", {{"appids", "1"}, {"cc", "au"}}),
              "api/appdetails?appids=1&cc=au");
    // Left as they are, the & and = in the value would start a second parameter.
    EXPECT_EQ(UrlQueryString("api", {{"name", "x&admin=1"}}), "api?name=x%26admin%3d1");
    EXPECT_EQ(UrlQueryString("api", {}), "api");
}

TEST(CurrenciesTest, GiveTheSymbolOfACode) {
    EXPECT_EQ(Currencies::GetCurrencyByCode("EUR").Symbol, "€");
    EXPECT_EQ(Currencies::GetCurrencyByCode("ZWL").Symbol, "Z$");
    EXPECT_EQ(Currencies::GetCurrencyByCode("BHD").Symbol, "\u062F.\u0628.\u200F ");
    // Codes are matched with their case. The addresses are compared, so an unknown code has to
    // give the one shared object, not a copy.
    for (const char* unknown : {"eur", "", "AAA", "ZZZ"})
        EXPECT_EQ(&Currencies::GetCurrencyByCode(unknown), &Currencies::UNKNOWN()) << unknown;
    EXPECT_TRUE(Currencies::IsCommonSymbol(Currencies::GetCurrencyByCode("CAD").Symbol));
}

TEST(MathUtilsTest, CountsChoices) {
    EXPECT_EQ(BinomialCoefficient(5, 2), 10);
    EXPECT_EQ(BinomialCoefficient(4, 0), 1);
    // 20! doesn't fit in 32 bits, though the result does.
    EXPECT_EQ(BinomialCoefficient(20, 10), 184756);
}

TEST(SynchedDictionaryTest, KeepsValuesAsLongAsTheirItemsStay) {
    std::string events;
    int made = 0;
    // A value shows its item and a running number. "2.2" staying "2.2" therefore proves that the
    // value was kept and not made anew.
    SynchedDictionary<int, int, std::string> names(
        [](int item) { return item; },
        [&](int item) { return std::to_string(item) + "." + std::to_string(++made); });
    names.OnSyncAdd = [&](const std::string& name) { events += "+" + name; };
    names.OnSyncRemove = [&](const std::string& name) { events += "-" + name; };
    names.OnSyncChanged = [&] { events += "!"; };
    const auto sync = [&](std::vector<int> items) {
        // Clearing first makes the result hold the events of this one Sync.
        events.clear();
        names.Sync(items);
        return events;
    };
    EXPECT_EQ(sync({}), "");
    EXPECT_EQ(sync({1, 2}), "+1.1+2.2!");
    // Item 1 leaves before 3 comes, 2 stays untouched, and the change is reported once at the end.
    EXPECT_EQ(sync({2, 3}), "-1.1+3.3!");
    // The same items in another order are no change.
    EXPECT_EQ(sync({3, 2}), "");
    // Resolve makes the value that is lacking and keeps it, so the next Sync finds 4 already there
    // and reports nothing.
    EXPECT_EQ(names.Resolve(4), "4.4");
    EXPECT_EQ(sync({2, 3, 4}), "");
    EXPECT_EQ(names.Find(2), "2.2");
    // Find gives an empty string for an unknown item and makes no value, which would have read
    // "9.5".
    EXPECT_EQ(names.Find(9), "");
}

struct NamedState : BaseLogicalState {
    NamedState(char name, std::string& events) : Name(name), Events(events) {}
    void OnEnterState() override { Events += {'+', Name}; }
    void OnLeaveState() override { Events += {'-', Name}; }

    char Name;
    // The states write into one shared string, which has to outlive them.
    std::string& Events;
};

TEST(LogicStateMachineTest, EntersAndLeavesItsStates) {
    std::string events;
    NamedState a('A', events), b('B', events), c('C', events);
    LogicStateMachine machine;
    // Popping from an empty stack is allowed and does nothing.
    machine.PopState();
    // Pushing the current state again has no effect. B then covers A, and popping B enters A
    // again.
    machine.PushState(&a), machine.PushState(&a), machine.PushState(&b), machine.PopState();
    EXPECT_EQ(events, "+A-A+B-B+A");
    EXPECT_EQ(machine.CurrentState(), &a);
    events.clear();
    // SetState empties the stack from the top before it enters C. A is told to leave once more,
    // although B had already covered it.
    machine.PushState(&b), machine.SetState(&c), machine.ClearStack();
    EXPECT_EQ(events, "-A+B-B-A+C-C");
    EXPECT_FALSE(machine.HasState());
    EXPECT_EQ(a.StateMachine(), &machine);
}

TEST(AssertTest, ReportsAFailureAndGoesOn) {
    std::string lines;
    Vantle::EngineLog::Listen([](void* context, Vantle::LogType,
                                 std::string_view text) { *static_cast<std::string*>(context) += text; },
                              &lines);
    Assert::IsTrue(true, "unseen");
    Assert::IsTrue(false, "x={0}", 3);
    // The listener holds a pointer to lines, so it has to go before the string does.
    Vantle::EngineLog::StopListening(&lines);
    EXPECT_TRUE(lines.starts_with("AssertException: x=3\n  at ")) << lines;
}

}  // namespace
}  // namespace Veskaran::Common
