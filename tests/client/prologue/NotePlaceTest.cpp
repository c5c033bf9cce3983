#include "client/prologue/advice/NotePlace.h"

#include <gtest/gtest.h>

namespace Veskaran::QuorvelVantle {
namespace {

using Vantle::Rect, Vantle::Vector2;

constexpr Rect Note{-100, -30, 200, 60}, Room{-400, -250, 800, 500};

Rect At(Vector2 place) { return {Note.x + place.x, Note.y + place.y, Note.width, Note.height}; }

Vector2 Rest(NotePlace& note, Vector2 wanted, const std::vector<Rect>& keptClear) {
    constexpr int FramesToSlide = 80;
    Vector2 place;
    for (int frame = 0; frame < FramesToSlide; ++frame) place = note.Next(wanted, Note, keptClear, Room);
    return place;
}

TEST(NotePlaceTest, ANoteGivesWayOnlyToWhatItWouldCover) {
    const Vector2 wanted{40, 20};
    const struct {
        const char* What;
        std::vector<Rect> KeptClear;
        float Farthest;
    } cases[] = {
        {"nothing", {}, 0},
        {"a card beside it", {{150, -60, 80, 120}}, 0},
        {"a card below its edge", {{100, -60, 80, 120}}, 80},
        {"a hero in its middle", {{0, -20, 60, 90}}, 200},
        {"cards on both sides of the hero",
         {{0, -20, 60, 90}, {-260, -20, 200, 90}, {120, -20, 200, 90}},
         200},
    };
    for (const auto& [what, keptClear, farthest] : cases) {
        SCOPED_TRACE(what);
        NotePlace note;
        const Vector2 place = Rest(note, wanted, keptClear);
        EXPECT_LE(Distance(place, wanted), farthest + 0.01f);
        EXPECT_FALSE(note.IsCovering());
        for (const Rect& kept : keptClear) EXPECT_TRUE(At(place).Intersection(kept).IsEmpty());
    }
}

TEST(NotePlaceTest, ItComesBackOnceThereIsRoomToSpare) {
    NotePlace note;
    const Vector2 away = Rest(note, {}, {{-20, -20, 40, 40}});
    EXPECT_GT(away.Length(), 40);
    EXPECT_EQ(Rest(note, {}, {{102, -20, 40, 40}}), away) << "it goes to and fro";
    EXPECT_LT(Rest(note, {}, {{140, -20, 40, 40}}).Length(), 0.01f);
}

TEST(NotePlaceTest, WhatOnlyStirsDoesNotDriveItAway) {
    const Rect still{-20, -20, 40, 40}, stirring{-27, -27, 54, 54};
    NotePlace free;
    const Vector2 place = Rest(free, {}, {still});
    EXPECT_EQ(Rest(free, {}, {stirring}), place);
    EXPECT_FALSE(free.IsCovering()) << "it would be wrapped anew for a touch";

    const Rect left{-500, -300, 490, 600}, right{10, -300, 490, 600};
    NotePlace covering;
    const Vector2 among = Rest(covering, {}, {left, right});
    EXPECT_EQ(Rest(covering, {}, {left, {7, -303, 490, 600}}), among);
}

TEST(NotePlaceTest, ItTellsWhenThereIsNoRoom) {
    NotePlace note;
    Rest(note, {}, {{-500, -300, 490, 600}, {10, -300, 490, 600}});
    EXPECT_TRUE(note.IsCovering());
}

}  // namespace
}  // namespace Veskaran::QuorvelVantle
