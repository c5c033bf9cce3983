#include "data/EngineDataManager.h"

#include <gtest/gtest.h>

namespace Veskaran::QuorvelEngine {
namespace {

struct Plain : EngineData {
    explicit Plain(int id) { AssetId = GameDatabaseAssetId(id); }
};
struct Option : EngineData {};
struct Colour : Option {
    explicit Colour(int id) { AssetId = GameDatabaseAssetId(id); }
};
struct Shape : Option {
    explicit Shape(int id) { AssetId = GameDatabaseAssetId(id); }
};
struct Unused : EngineData {};

template <class Records>
std::vector<int> IdsOf(const Records& records) {
    std::vector<int> ids;
    for (const EngineData* record : records) ids.push_back(int(record->AssetId));
    return ids;
}

TEST(GameDatabaseAssetIdTest, IsMadeFromTheName) {
    const struct {
        const char* Name;
        int Id;
        const char* Text;
    } cases[] = {{"", 0, "0x00000000"},
                 {"abc", 96354, "0x00017862"},
                 {"ABC", 64578, "0x0000FC42"},
                 {"é", 233, "0x000000E9"},
                 {"zzzzzzzzzz", -1580979136, "0xA1C42C40"}};
    for (const auto& [name, id, text] : cases) {
        EXPECT_EQ(GameDatabaseAssetId(name), id) << name;
        EXPECT_EQ(GameDatabaseAssetId(name).ToString(), text);
    }
    EXPECT_LT(GameDatabaseAssetId("zzzzzzzzzz"), GameDatabaseAssetId::Invalid);
}

TEST(EngineDataManagerTest, FindsRecordsByClassAndId) {
    const Plain five(5), minusOne(-1), three(3), none(0), secondFive(5);
    const Shape shape(5);
    const Colour red(9), blue(2);
    EngineDataManager::Initialize({&five, &shape, &minusOne, &red, &three, &none, &blue, &secondFive},
                                  {{GameDatabaseAssetId(5), "Five"}});
    const EngineDataManager* data = EngineDataManager::Instance();

    EXPECT_EQ(IdsOf(data->GetData<Plain>()), (std::vector{-1, 0, 3, 5}));
    EXPECT_EQ(data->GetData<Unused>().Count(), 0u);
    EXPECT_EQ(IdsOf(data->GetDerivedData<Option>()), (std::vector{5, 2, 9}))
        << "class by class, as they were met first";

    EXPECT_EQ(data->GetAsset<Plain>(GameDatabaseAssetId(5)), &five) << "the first of two stays";
    EXPECT_EQ(data->GetAsset<Shape>(GameDatabaseAssetId(5)), &shape);
    EXPECT_EQ(data->GetAsset<Option>(GameDatabaseAssetId(5)), nullptr) << "only the exact class counts";
    EXPECT_EQ(data->GetAsset<Plain>(GameDatabaseAssetId(4)), nullptr);
    EXPECT_EQ(data->GetAsset<Plain>(GameDatabaseAssetId::Invalid), nullptr);

    EXPECT_EQ(data->LookupAssetIdString(GameDatabaseAssetId(5)), "Five");
    EXPECT_EQ(data->LookupAssetIdString(GameDatabaseAssetId(6)), "");
    EXPECT_EQ(data->LookupAssetIdString(GameDatabaseAssetId::Invalid), "<INVALID>");
}

}  // namespace
}  // namespace Veskaran::QuorvelEngine
