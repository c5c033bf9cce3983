/*
 * Checks how gift barrels are opened, shared and shown. In the first fixture a study plays the
 * post and the other players, and tests raise its events by hand; the last test sends real
 * messages between a hosted room and a guest. The manager reads from the post it is given, and its
 * barrels are taken one by one until none is left.
 */
#include "client/hud/victory/barrels/GiftBarrelManager.h"
#include "client/hud/victory/barrels/GiftBarrelStudy.h"
#include "net/session/MultiplayerMessages.h"
#include "services/inventory/Inventory.h"
#include "tests/client/hub/OnlineGame.h"
#include "tests/client/match/PlayedMatch.h"

namespace Veskaran::QuorvelVantle {

namespace {

class GiftBarrelTest : public PlayedMatch {
protected:
    GiftBarrelTest()
        : _post(Vantle::World::NewObject("Post", nullptr).AddComponent<GiftBarrelStudy>()), _barrels(_post) {}

    size_t ItemCount() const { return _post.Inventory().Items().Count(); }

    // Must stay declared before the manager, which is constructed from it: members are initialised
    // in the order of their declaration.
    GiftBarrelStudy& _post;
    GiftBarrelManager _barrels;
};

TEST_F(GiftBarrelTest, ABarrelGivesEverybodySomethingAndIsShownOnce) {
    _barrels.Open();
    // Opening again must not use up or add another barrel.
    _barrels.Open();
    EXPECT_EQ(_barrels.GetBarrelsOwnedCount(), 1);
    // The wait follows the study's own delay, so that the rival's barrel has arrived as well.
    Seconds(_post.RivalOpensAfter + 2);

    const GiftBarrel* own = _barrels.GetNextBarrel();
    ASSERT_TRUE(own);
    EXPECT_EQ(own->Gifter, Match().LocalPlayer());
    EXPECT_EQ(own->GifterItems.size(), 2u);
    EXPECT_EQ(own->ReceivedItems.size(), 3u);

    const GiftBarrel* rivals = _barrels.GetNextBarrel();
    ASSERT_TRUE(rivals);
    EXPECT_TRUE(_post.Inventory().OwnsItem(rivals->ReceivedItems.at(Match().LocalPlayer()).front()->Asset()));
    EXPECT_FALSE(_barrels.GetNextBarrel());
    // Items shown with a barrel must leave the reward queue, or the menus would present them a
    // second time.
    EXPECT_FALSE(_post.Inventory().PopRewardItem()) << "shown already";
    for (const char* share : {"BarrelShare", "BarrelGiftersShare"})
        EXPECT_EQ(_post.Inventory().GetItemCount(share, 0), 0) << share;
}

TEST_F(GiftBarrelTest, APeerCanSendOneShareAndNothingElse) {
    const auto* peer = _post.Peers().back();
    const size_t before = ItemCount();
    // Even the gifter's share is refused when a peer sends it.
    for (const char* item : {"DiceCrown", "GiftBarrel", "BarrelGiftersShare", "NoSuchThing"})
        _post.TradeRequestReceived.Raise(peer, item, 7);
    _post.GiftItemReceived.Raise(peer, peer, "NoSuchThing", 8);
    Seconds(1.5f);
    EXPECT_EQ(ItemCount(), before);
    EXPECT_EQ(_barrels.BarrelsOpened(), 0);

    // Two different instances, so the second is refused for being a second share and not for
    // repeating a number.
    for (uint64_t instance : {9, 10}) _post.TradeRequestReceived.Raise(peer, "BarrelShare", instance);
    Seconds(1.5f);
    EXPECT_EQ(ItemCount(), before + 1);
    // The barrel's gifter has got nothing yet.
    EXPECT_EQ(_barrels.BarrelsOpened(), 1);
    EXPECT_FALSE(_barrels.HasNextBarrel());
    // No barrel has shown this item, so it still waits in the reward queue.
    EXPECT_TRUE(_post.Inventory().PopRewardItem()) << "for the menus";
}

class GiftBarrelPostTest : public OnlineGame {};

TEST_F(GiftBarrelPostTest, SharesAndGiftsTravelBetweenThoseWhoAreSeated) {
    using Said = MultiplayerController::NetworkMessages;
    OpenRoom();
    Guest& guest = HostPrivateMatch();
    GiftBarrelPost& post = GiftBarrelPost::Current();
    post.BeginMatch();
    ASSERT_EQ(post.Peers().size(), 1u);

    post.SendTradeRequest(*post.Peers().front(), "BarrelShare", 1);
    post.SendGiftItemReceived(*QuorvelEngine::BaseGame::Instance()->LocalPlayer(), "KeyWayside", 2);
    const auto announce = [&](const char* gift) {
        guest.Say(Said::GiftItemReceived::Create(guest.Player(), std::string(gift), uint64_t(3)));
        Settle();
    };
    announce("DiceOak");
    EXPECT_EQ(guest.Count<Said::TradeRequest>(), 1);
    EXPECT_EQ(guest.Count<Said::GiftItemReceived>(), 1);

    // The first gift came before anybody here could read of it.
    GiftBarrelManager barrels(post);
    barrels.ReadPost();
    announce("DiceJade");
    ASSERT_TRUE(barrels.HasNextBarrel());
    const GiftBarrel* barrel = barrels.GetNextBarrel();
    EXPECT_EQ(barrel->Gifter, post.Peers().front());
    // Both gifts are in one barrel, so the post kept DiceOak until a manager came to read it.
    EXPECT_EQ(barrel->GifterItems.size(), 2u);
}

}  // namespace

}  // namespace Veskaran::QuorvelVantle
