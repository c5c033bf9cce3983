/*
 * Checks pictures from two sides. Records loaded from JSON go through CheckPictures, which returns
 * picture names and adds its mistakes to the same report that loading used. NamesPicture then
 * decides whether a piece of source text can stand for a given picture.
 */
#include <gtest/gtest.h>

#include "assets/ContentForms.h"
#include "client/PictureChecks.h"
#include "data/GameDatabase.h"

namespace Veskaran::QuorvelVantle {
namespace {

using namespace QuorvelEngine;

TEST(PictureChecks, ARecordNeedsItsPicture) {
    RegisterAssetClasses();
    GameDatabase database;
    ContentReport report;
    database.Load({{"a.jsonc", R"({"LoadoutItems": {
        "AMU01": {"Name": "Nail"},
        "AMU99": {"Name": "Undrawn"},
        "AMU98": {"Name": "Borrowed", "Sprite": "icons/sun"}},
        "DiceSymbols": {"Sun": {"CardSymbolIconName": "icons/sun"}},
        "Skins": {"SKIN_WOLF_01_1": {
            "PortraitSpriteName": "heroes/Wolf01", "ChatPortraitSpriteName": "heroes/Wolf01",
            "PortraitWithHeroPowerSpriteName": "heroes/Wolf01-awake",
            "CombatAtlasName": "fighters/Wolf01", "CombatWithHeroPowerAtlasName": "fighters/Wolf01-awake"}}})"}},
                  report);
    EXPECT_TRUE(CheckPictures(database, report).contains("loadout/AMU01"));
    EXPECT_EQ(report.Mistakes(),
              (std::vector<std::string>{
                  "a.jsonc:6: SKIN_WOLF_01_1: there is no picture \"fighters/Wolf01-awake-idle\"",
                  "a.jsonc:6: SKIN_WOLF_01_1: there is no picture \"heroes/Wolf01-awake\"",
                  "a.jsonc:5: Sun: it names no picture",
                  "a.jsonc:3: AMU99: there is no picture \"loadout/AMU99\""}));
}

TEST(PictureChecks, TextsNamePicturesWholeOrByTheirBeginning) {
    // A quoted beginning is enough, even one cut at a placeholder: "kit/{0}-on" leaves "kit/".
    for (const char* text : {R"("kit/tab-on")", R"("kit/tab")", R"("kit/tab-" + state)", R"("kit/{0}-on")"})
        EXPECT_TRUE(NamesPicture(text, "kit/tab-on")) << text;
    // A bare folder or a path without quotes doesn't count.
    for (const char* text : {R"("kit/tab-off")", R"("kit/table")", R"("kit")", "kit/tab-on"})
        EXPECT_FALSE(NamesPicture(text, "kit/tab-on")) << text;
}

}  // namespace
}  // namespace Veskaran::QuorvelVantle
