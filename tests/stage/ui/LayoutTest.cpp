/*
 * Checks where anchors, tables and grids put widgets. A test builds a small screen from text,
 * changes a window, widget or child, lets frames pass and compares places and sizes. Places count
 * from the middle of the screen with y upwards, in units of which the first window shows 1280 by
 * 720.
 */
#include "stage/ui/UIWidget.h"
#include "tests/stage/ui/Interface.h"

using namespace Vantle;

namespace {

using LayoutTest = Interface;

TEST_F(LayoutTest, AnchorsFollowTheWindowAndKeepMovedThingsAsFarAway) {
    Show(R"("Screen": {"From": "kit/Screen", "Children": {
             "Corner": {"UIAnchor": {"Side": "BottomRight", "Offset": [-24, 24]}},
             "Bar": {"UIWidget": {"Size": [0, 40], "Pivot": "TopLeft"},
                     "UIAnchor": {"Side": "Top", "Stretch": "Horizontal", "Margin": 10}}}})");
    EXPECT_EQ(PlaceOf("Corner"), (Vector2{616, -336}));
    // From 640 - 24 it moves 200 to the right, so from now on its distance is 176 beyond the right
    // edge.
    Object("Corner").Transform().SetLocalPosition({816, -336, 0});
    The<UIWidget>("Bar").SetHeight(50);
    Frames();
    EXPECT_EQ(PlaceOf("Corner"), (Vector2{816, -336}));

    Screen::SetResolution(1024, 768, false);
    Frames();
    // The window is narrower than 16:9, so the width stays 1280 and the height grows to 960: -480
    // + 24 = -456.
    EXPECT_EQ(PlaceOf("Corner"), (Vector2{816, -456}));
    Screen::SetResolution(3360, 1440, false);
    Frames();
    // Here the height stays 720 and the width grows to 1680: the bar begins at -840 + 10 and is
    // 1680 - 20 wide.
    EXPECT_EQ(PlaceOf("Bar"), (Vector2{-830, 360}));
    EXPECT_EQ(The<UIWidget>("Bar").Size(), (Vector2{1660, 50}));
}

TEST_F(LayoutTest, NestedTablesEncloseTheirContentWithinAFrame) {
    Show(
        R"("Note": {"UIWidget": {"Pivot": "TopLeft"}, "UITable": {"Padding": 10, "Spacing": 4, "CellAlignment": "Left"},
         "Children": {"Back": {"UIWidget": {}, "UIAnchor": {"Stretch": "Both"}}, "A": {"UIWidget": {"Size": [50, 20]}},
             "Row": {"UIWidget": {}, "UITable": {"Columns": 0}, "Children": {
                 "B": {"UIWidget": {"Size": 30}}, "C": {"UIWidget": {"Size": 30}}}}}})");
    // The row is 60 by 30, which makes 10 + 60 + 10 wide and 10 + 20 + 4 + 30 + 10 high. Back is
    // stretched over the table and takes no cell.
    EXPECT_EQ(The<UIWidget>("Back").Size(), (Vector2{80, 74}));
    EXPECT_EQ(PlaceOf("A"), (Vector2{35, -20}));
    EXPECT_EQ(PlaceOf("C"), (Vector2{55, -49}));
    Object("B").SetActive(false);
    Frames();
    // With the row down to 30, A's 50 sets the width.
    EXPECT_EQ(The<UIWidget>("Back").Size(), (Vector2{70, 74}));
    EXPECT_EQ(PlaceOf("C"), (Vector2{25, -49}));
}

TEST_F(LayoutTest, AGridClosesUp) {
    Show(R"("Grid": {"UIGrid": {"CellSize": [10, 20], "MaxPerLine": 2, "Pivot": "Center"},
                     "Children": {"A": {"UIWidget": {}}, "B": {}, "C": {}}})");
    EXPECT_EQ(PlaceOf("C"), (Vector2{-5, -10}));
    World::Destroy(Object("A"));
    Frames(2);
    // B and C now fill a single line, so C moves from the second line to its right half.
    EXPECT_EQ(PlaceOf("C"), (Vector2{5, 0}));
}

}  // namespace
