// Whole stories of online play: the game with its real hub and room table, and guests who are scripted.

#include <set>

#include "assets/BoardAssets.h"
#include "assets/CreatureAssets.h"
#include "assets/GameplayModifierAssets.h"
#include "assets/LoadoutItemAsset.h"
#include "assets/MetaGameAssets.h"
#include "assets/RuleAssets.h"
#include "client/lobby/MultiplayerQueuePlayerRow.h"
#include "client/session/FriendsServer.h"
#include "client/session/HubLobby.h"
#include "client/session/HubParty.h"
#include "client/session/HubScreens.h"
#include "client/session/Lobby.h"
#include "client/session/economy/VictoryServices.h"
#include "client/session/options/GameplayModifierSetupMP.h"
#include "client/ui/menus/UILabelButton.h"
#include "engine/core/BaseGame.h"
#include "engine/core/GameMessages.h"
#include "engine/core/GameplayModifiers.h"
#include "engine/core/SimpleTransaction.h"
#include "engine/core/players/Player.h"
#include "engine/events/NetworkGameEventManager.h"
#include "localisation/StringTable.h"
#include "net/PlayerChat.h"
#include "net/RoomMatchNetwork.h"
#include "net/session/MatchmakingChat.h"
#include "net/session/MultiplayerMessages.h"
#include "net/session/PlayerSelectionMessages.h"
#include "net/session/PlayerSetup.h"
#include "net/session/PreGameQueue.h"
#include "net/session/states/CountdownState.h"
#include "net/session/states/InGameState.h"
#include "persistence/SaveGame.h"
#include "services/users/UserStatInt.h"
#include "stage/ui/controls/UIButton.h"
#include "tests/client/hub/OnlineGame.h"
#include "tests/client/match/PlayedMatch.h"

namespace Veskaran::QuorvelVantle {
namespace {

using namespace QuorvelEngine;
using VantleCommon::RoomEntry;

class OnlineSessionTest : public OnlineGame {
protected:
    using Countdown = CountdownState::NetworkMessages;
    using Selection = PlayerSelection::NetworkMessages;
    using Said = MultiplayerController::NetworkMessages;
    using SetState = PlayerSetup::NetworkMessages::SetPlayerGameState;
    using StartCountdown = InRoomState::NetworkMessages::MatchmakingCountdown;
    using LastWord = PlayerSelectionState::NetworkMessages::AllPlayersReady;
    using Properties = VantleCommon::NetworkRoomProperties;

    static Player& Seat(int number) { return *BaseGame::Instance()->GetPlayer(PlayerId(number)); }
    static GameDatabaseAssetId HeroOf(int seat) { return Seat(seat).PreGameConfig().ChosenHeroAssetId(); }
    static GameDatabaseAssetId Hero(size_t index) {
        return Hub().PlayerSelection().GetAvailableHeros().at(index)->AssetId();
    }
    static PreGameConfig ChoiceOf(GameDatabaseAssetId hero) {
        PreGameConfig config;
        config.SetChosenHeroAssetId(hero);
        return config;
    }
    static std::shared_ptr<LastWord> LastWordOf(std::vector<size_t> heroes) {
        std::vector<PreGameConfig> choices;
        for (const size_t hero : heroes) choices.push_back(ChoiceOf(Hero(hero)));
        return LastWord::Create(choices);
    }
    static auto LaunchOrder() {
        return Countdown::CountdownLaunch::Create(VantleCommon::NetworkGuid(Room().GameGuid()));
    }
    static std::string Queue() {
        std::string names;
        for (const QueuedPlayerPtr& entry : PreGameQueue::Instance().SortedPlayers())
            names += entry->IsAI() ? "AI" + std::to_string(int(entry->PlayerId)) + " " : entry->Name + " ";
        return names;
    }

    // The guest is the master of the room that the game then joins by its code.
    Guest& VisitGuest() {
        OpenRoom();
        Guest& host = NewGuest({RoomEntry::Create, "Code_host", {4, true, false}});
        Session().JoinRoomCode("host", MultiplayerController::JoinAs::Friend);
        Settle();
        Me().SetReady(true);
        return host;
    }

    // From the countdown on.
    static void LeadToChoice(Guest& host) {
        host.Say(StartCountdown::Create(5));
        host.Say(LaunchOrder());
        Settle();
        host.Say(BeginMatchState::NetworkMessages::AllPlayersReady::Create());
        Settle();
        ASSERT_EQ(State(), "PlayerSelectionState");
    }
    static void AskFor(const PreGameConfig& choice) {
        Player& own = *BaseGame::Instance()->LocalPlayer();
        own.PreGameConfig().Copy(choice);
        Hub().PlayerSelection().SendPreGameConfig(own, 1);
        Settle();
    }
    static std::string KeyOf(const char* rule) {
        const auto& asset = *GameDatabase::Lookup<GameplayModifierAsset>(GameDatabaseAssetId(rule));
        const auto rules = GameDatabaseManager::Instance()->GetAssets<GameplayModifierAsset>();
        return Properties::GameplayModifiers[size_t(std::ranges::find(rules, &asset) - rules.begin())].Name;
    }
    static std::string ValueOf(const char* option) {
        return std::to_string(int(GameDatabaseAssetId(option)));
    }
    void LeaveAll() {
        Session().Disconnect();
        for (Guest* guest : std::exchange(_guests, {})) guest->Client.Disconnect();
    }

public:
    void OnChat(PlayerId, ChatMessage, PlayerId) { ++_phrases; }
    void OnTick(int seconds) { _ticks.push_back(seconds); }
    void OnAllReady() { ++_launches; }
    void OnCommended(const Player* from, const Player* to) { _commendations.emplace(from, to); }

protected:
    Common::MessageRegister _messages;
    int _phrases = 0, _launches = 0;
    std::vector<int> _ticks;
    std::set<std::pair<const Player*, const Player*>> _commendations;
};

TEST_F(OnlineSessionTest, TwoFriendsAndTwoRecruitsCountDownFromFive) {
    MultiplayerController::Events::CountdownTick.Add(this, &OnlineSessionTest::OnTick);
    OpenRoom();
    EXPECT_EQ(Session().GetPrivateRoomCode().value_or("").size(), 4u);
    Session().Players().RecruitAI();
    Settle();
    EXPECT_EQ(Queue(), "Ann AI3 AI4 ");
    Guest& guest = Admit();
    EXPECT_EQ(Queue(), "Ann Guest1 AI3 AI4 ");
    EXPECT_EQ(Session().Chat().MatchmakingChatBacklog().back().Message, "Guest1 has joined.");

    Me().SetReady(true);
    SetForAllGuests(Keys::Ready);
    ASSERT_EQ(State(), "CountdownState");
    EXPECT_FALSE(Room().IsOpen());
    guest.Set(Keys::Ready, false);
    Settle();
    EXPECT_EQ(State(), "InPrivateRoomState");
    EXPECT_TRUE(Room().IsOpen() && !Me().IsReady());
    EXPECT_EQ(guest.Count<Countdown::CountdownCancel>(), 1);

    _ticks.clear();
    Launch();
    EXPECT_EQ(std::pair(_ticks.front(), _ticks.back()), std::pair(5, 0));
    EXPECT_EQ(_menus->Screen, "Heroes");
    const BaseGame& game = *BaseGame::Instance();
    EXPECT_EQ(game.GameMode(), GameMode::PrivateMultiplayer);
    EXPECT_TRUE(game.IsAuthority() && game.LocalPlayer() == &Seat(1) && Seat(3).IsAIPlayer() &&
                Seat(4).IsAIPlayer());
    EXPECT_EQ(Seat(2).Info().Name, "Guest1");
}

TEST_F(OnlineSessionTest, ANewcomerTakesARecruitsSeat) {
    OpenRoom();
    Admit();
    Session().Players().RecruitAI();
    Settle();
    Admit();
    EXPECT_EQ(Queue(), "Ann Guest1 Guest2 AI4 ");
    Room().SetNumAIPlayers(INT32_MIN);
    Settle();
    EXPECT_EQ(Queue(), "Ann Guest1 Guest2 ");
}

TEST_F(OnlineSessionTest, ARecruitTakesTheSeatOfWhoeverLeaves) {
    OpenRoom();
    Guest& leaver = Admit();
    Admit();
    Session().Players().RecruitAI();
    Settle();
    leaver.Client.Leave();
    Settle();
    EXPECT_EQ(Queue(), "Ann Guest2 AI3 AI4 ");
}

TEST_F(OnlineSessionTest, ARecruitTakesTheSeatOfAMasterWhoLeaves) {
    Guest& master = VisitGuest();
    Admit();
    master.Client.ChangeRoom({.Properties = {{Properties::NumAIPlayers.Name, "1"}}});
    Settle();
    master.Client.Leave();
    Settle();
    EXPECT_EQ(Queue(), "Ann Guest2 AI3 AI4 ");
}

TEST_F(OnlineSessionTest, FourStrangersLaunchAsSoonAsAllHaveAccepted) {
    OpenRoom();
    Session().FindGame();
    Settle();
    for (int stranger = 0; stranger < 3; ++stranger) NewGuest({RoomEntry::JoinRandom});
    EXPECT_EQ(_menus->Screen, "Ready");
    EXPECT_GE(Session().CountdownRemaining(), 29);
    Me().SetReady(true);
    SetForAllGuests(Keys::Ready);
    ASSERT_EQ(State(), "BeginMatchState");
    EXPECT_EQ(_guests[0]->Count<Countdown::CountdownLaunch>(), 1);
    EXPECT_EQ(BaseGame::Instance()->GameMode(), GameMode::PublicMultiplayer);
}

TEST_F(OnlineSessionTest, OnlyGamesWithTheSameRulesMeet) {
    const auto keepsOthersOut = [](int& number) {
        const std::string before = VantleCommon::MatchmakingPhoton::ApplicationIdWithContent();
        ++number;
        const bool isAnother = VantleCommon::MatchmakingPhoton::ApplicationIdWithContent() != before;
        --number;
        return isAnother;
    };
    const GameDatabase& content = *GameDatabase::Instance();
    EXPECT_TRUE(keepsOthersOut(content.GetAsset<GameAsset>()->Config.SpiritStonesToBanishKing));
    EXPECT_TRUE(keepsOthersOut(content.GetAsset<TileAsset>()->Data.MovementCost));
    EXPECT_TRUE(keepsOthersOut(content.GetAsset<HeroAsset>()->HeroConfig.StatsConfig.Health));
}

// All know the room's, and only one clock may say that the next brawl has begun.
TEST_F(OnlineSessionTest, ABrawlIsPlayedByTheRulesOfItsRoom) {
    const auto announce = [](const char* map) {
        const BrawlRulesData brawl{-1, "", "", {{"GM_MAP", map}}};
        MetaGame::Message::BrawlHouseRules::Send(&brawl);
    };
    announce("GMM_WINTER");
    Session().DesiredLobbyType = GameLobbyType::PublicEvent;
    Session().ConnectAndCreateRoom();
    Settle();
    Session().FindGame();
    Settle();
    while (Room().NumPlayers() < 4) Admit();
    announce("GMM_AUTUMN");
    Launch();
    const auto& map = *GameDatabase::Lookup<GameplayModifierAsset>(GameDatabaseAssetId("GM_MAP"));
    EXPECT_EQ(GameplayModifierSetupMP::Instance().TryGetSelectedOptionAsset(map)->AssetName(), "GMM_WINTER");
}

TEST_F(OnlineSessionTest, AfterAFailedReadyCheckOnlyThoseWhoAcceptedSearchOn) {
    for (const bool accepts : {true, false}) {
        OpenRoom();
        Session().FindGame();
        while (Room().NumPlayers() < 4) Admit();
        Me().SetReady(accepts);
        Seconds(32);
        EXPECT_EQ(State(), accepts ? "InRandomRoomState" : "InPrivateRoomState");
        EXPECT_EQ(Queue(), "Ann ");
        EXPECT_EQ(Session().IsJerkPenalty(), !accepts);
    }
    Session().FindGame();
    Settle();
    EXPECT_EQ(std::pair(State(), _menus->Shown),
              std::pair(std::string("DisconnectedState"), Text("MP_MSG_JERK")));
    Seconds(60);
    EXPECT_FALSE(Session().IsJerkPenalty());
}

TEST_F(OnlineSessionTest, NoStrangerHoldsUpASearchForEver) {
    OpenRoom();
    Session().FindGame();
    Settle();
    Guest& idler = NewGuest({RoomEntry::JoinRandom});
    idler.Set(Keys::IsActive, false);
    while (Room().NumPlayers() < 4) NewGuest({RoomEntry::JoinRandom});
    Seconds(40);
    EXPECT_EQ(State(), "InRandomRoomState");
    EXPECT_EQ(Queue(), "Ann Guest2 Guest3 ");

    // A room that nobody else can join, and whose master begins nothing.
    Session().Disconnect();
    for (Guest* guest : _guests) guest->Client.Disconnect();
    FindStranger(2);
    Seconds(35);
    EXPECT_NE(Room().Name(), "strangers");
}

// There no clock would run.
TEST_F(OnlineSessionTest, NobodyWhoSearchesIsTakenIntoAPrivateMatch) {
    for (const bool isLaunched : {true, false}) {
        Guest& host = FindStranger(4);
        Admit();  // one who doesn't put the master out, either
        const int type = int(VantleCommon::NetworkRoom::RoomMatchType::Private);
        host.Client.ChangeRoom(
            {.Properties = {{VantleCommon::NetworkRoomProperties::MatchType.Name, std::to_string(type)}}});
        host.Say(StartCountdown::Create(5));
        Settle();
        EXPECT_EQ(State(), "CountdownState");
        if (isLaunched) host.Say(LaunchOrder());
        Seconds(isLaunched ? 5 : 60);
        EXPECT_EQ(State(), "InRandomRoomState");
        Session().Disconnect();
        for (Guest* guest : std::exchange(_guests, {})) guest->Client.Disconnect();
    }
}

TEST_F(OnlineSessionTest, AStrangersChoiceOfHeroesEndsUnlessItsMasterEndsItAtLast) {
    for (const bool endsIt : {true, false}) {
        Guest& host = FindStranger(4);
        for (int other = 0; other < 2; ++other) Admit();  // who don't put the master out, either
        Me().SetReady(true);
        LeadToChoice(host);
        // Friends may take as long as they like, but that is no match among friends.
        const int type = int(VantleCommon::NetworkRoom::RoomMatchType::Private);
        host.Client.ChangeRoom(
            {.Properties = {{VantleCommon::NetworkRoomProperties::MatchType.Name, std::to_string(type)}}});
        Seconds(130);
        host.Say(Selection::MasterSelectionChanged::Create(PlayerId::Player2, ChoiceOf(Hero(1)), 1));
        host.Say(endsIt ? LastWordOf({0, 1, 2, 3}) : LastWordOf({0, 1, 2}));
        Settle();
        ASSERT_EQ(State(), "PlayerSelectionState");
        Seconds(30);
        EXPECT_EQ(State(), endsIt ? "PlayerSelectionState" : "InRandomRoomState");
        LeaveAll();
    }
}

TEST_F(OnlineSessionTest, AMatchThatSomebodyNeverLoadsIsCalledOff) {
    OpenRoom();
    HostPrivateMatch();
    Session().StateMachine().ChangeState<InGameState>();
    Seconds(175);
    EXPECT_EQ(State(), "InGameState");
    Seconds(10);
    EXPECT_EQ(State(), "DisconnectedState");
    EXPECT_FALSE(Hub().GameExists());
}

// A player who loads slowly hears at once that the other has reached the board and has left. He must decide
// like a player who heard the two one after the other.
TEST_F(OnlineSessionTest, WhoeverLeavesCallsTheMatchOffOnlyBeforeAllHaveReachedTheBoard) {
    for (const bool leavesBefore : {true, false}) {
        OpenRoom();
        Guest& guest = HostPrivateMatch();
        Session().StateMachine().ChangeState<InGameState>();
        guest.Set(Keys::IsAtBoard, true);
        Settle();
        if (leavesBefore) guest.Client.Leave();
        Hub().PlayerSetup().ReachBoard();
        if (!leavesBefore) guest.Client.Leave();
        Settle();
        EXPECT_EQ(Hub().PlayerSetup().IsEverybodyAtBoard(), !leavesBefore);
        EXPECT_EQ(BaseGame::Instance()->NetworkPlayers().size(), leavesBefore ? 1u : 2u);
        Session().Disconnect();
        for (Guest* former : std::exchange(_guests, {})) former->Client.Disconnect();
    }
}

TEST_F(OnlineSessionTest, AMatchThatEndsBeforeItsLoadingScreenIsThereLeadsBackToTheMenus) {
    for (const bool isOwnLineLost : {false, true}) {
        OpenRoom();
        Guest& guest = HostPrivateMatch();
        Session().StateMachine().ChangeState<InGameState>();
        if (isOwnLineLost)
            Session().Disconnect();
        else
            guest.Client.Leave();
        Settle();
        ASSERT_TRUE(Hub().GameExists());
        Vantle::World::LoadScene(Scenes::Loading);
        Seconds(1);
        EXPECT_EQ(Vantle::World::ActiveScene(), Scenes::Frontend);
        EXPECT_FALSE(Hub().GameExists());
        EXPECT_TRUE(std::exchange(FrontendScreen::ShowDisconnectedStateOnLoad, false));
        for (Guest* former : std::exchange(_guests, {})) former->Client.Disconnect();
        Arrive();
    }
}

TEST_F(OnlineSessionTest, WhoeverIsGivenUpByAllButOneGoesOnceThatOneHasLeft) {
    OpenRoom();
    Guest& accomplice = Admit();
    Guest& dawdler = HostPrivateMatch();
    Session().StateMachine().ChangeState<InGameState>();
    const PlayerId seat = SeatOf(dawdler.Player());
    NetworkGameEventManager::Message::GaveUpOnPlayer::Send(seat);
    Seconds(10);
    ASSERT_TRUE(dawdler.Player()) << "one alone can't put out another of three";
    accomplice.Client.Leave();
    Seconds(10);
    EXPECT_FALSE(dawdler.Player());
}

TEST_F(OnlineSessionTest, WhoSearchesAloneFindsAnothersRoomAndTheClockRunsOn) {
    MultiplayerController::Events::QueueDurationTick.Add(this, &OnlineSessionTest::OnTick);
    OpenRoom();
    const std::string first = Room().Name();
    Session().FindGame();
    Seconds(26);
    ASSERT_EQ(State(), "InRandomRoomState");
    EXPECT_NE(Room().Name(), first);
    const auto open = [&](const char* name, GameLobbyType type) {
        NewGuest({RoomEntry::Create, name})
            .Client.ChangeRoom({.Properties = {{VantleCommon::NetworkRoomProperties::LobbyType.Name,
                                                std::to_string(int(type))}}});
    };
    open("brawl", GameLobbyType::PublicEvent);
    open("other", GameLobbyType::Public);
    Seconds(26);
    EXPECT_EQ(Room().Name(), "other");
    EXPECT_TRUE(Session().IsJoinedAsPublic);
    EXPECT_EQ(std::pair(_ticks.front(), _ticks.back()), std::pair(0, 53));
}

TEST_F(OnlineSessionTest, AFailedJoinSaysWhy) {
    NewGuest({RoomEntry::Create, "Code_full", {1, true, false}});
    NewGuest({RoomEntry::Create, "Code_closed", {4, false, false}});
    for (const auto& [code, text] :
         {std::pair("full", Text("MP_ERROR_SESSION_FULL")),
          {"closed", Text("MP_ERROR_SESSION_CLOSED")},
          {"none", VantleCommon::StringTable::Text("MP_ERROR_NO_SUCH_CODE", "none")}}) {
        OpenRoom();
        const std::string own = Room().Name();
        Session().JoinRoomCode(code, MultiplayerController::JoinAs::Friend);
        Settle();
        EXPECT_EQ(_menus->Shown, text);
        ASSERT_EQ(State(), "InPrivateRoomState");
        EXPECT_EQ(Room().Name(), own) << "a friend may be on his way there";
    }
    VantleCommon::UserManager::Current().SetCurrentUser(nullptr);
    Session().ConnectAndCreateRoom();
    Settle();
    EXPECT_EQ(_menus->Shown, Text("MP_ERROR_NOT_SIGNED_IN"));
}

// Each friend leaves his room for the other's, and one of them is soon back in his.
TEST_F(OnlineSessionTest, TwoFriendsWhoLookForEachOtherAtOnceMeet) {
    OpenRoom();
    Session().JoinRoomCode("-", MultiplayerController::JoinAs::Friend);  // lower than any of digits
    Seconds(1);
    NewGuest({RoomEntry::Create, "Code_-"});
    Seconds(2);
    EXPECT_EQ(std::pair(State(), Session().NumHumanPlayers()),
              std::pair(std::string("InPrivateRoomState"), 2));
}

TEST_F(OnlineSessionTest, SearchesRecoverByThemselves) {
    NewGuest({RoomEntry::Create, "taken"});
    OpenRoom();
    Session().CreatePrivateRoom("taken");
    Settle();
    EXPECT_TRUE(Session().GetPrivateRoomCode());

    // The first request is replaced while it is under way.
    Session().JoinRoom("none", MultiplayerController::JoinAs::Friend);
    Frames();
    Session().JoinRoom("taken", MultiplayerController::JoinAs::Friend);
    Settle();
    ASSERT_EQ(State(), "InPrivateRoomState");
    EXPECT_EQ(Room().Name(), "taken");

    Session().JoinRoomRetry("late", MultiplayerController::JoinAs::Friend);
    Seconds(7);
    NewGuest({RoomEntry::Create, "late"});
    Seconds(4);
    ASSERT_EQ(State(), "InPrivateRoomState");
    EXPECT_EQ(Room().Name(), "late");
}

TEST_F(OnlineSessionTest, FriendsMeetInTheirRoomAgainThoughItHasGoneWithItsServer) {
    OpenRoom();
    const std::string room = Room().Name(), code = Session().GetPrivateRoomCode().value();
    Session().DisconnectWithError(NetworkErrorCode::Timeout, Text("MP_ERROR_DISCONNECTED"));
    Settle();
    OpenRoom();
    ASSERT_NE(Room().Name(), room);
    Session().JoinRoomCode(code, MultiplayerController::JoinAs::Friend);
    Settle();
    EXPECT_EQ(std::pair(State(), Room().Name()), std::pair(std::string("InPrivateRoomState"), room));
    Admit();
    EXPECT_EQ(Session().NumHumanPlayers(), 2);
}

TEST_F(OnlineSessionTest, AHeroGoesToWhoeverAsksFirstAndTheClockChoosesTheRest) {
    OpenRoom();
    Guest& guest = HostPrivateMatch();
    Seat(1).PreGameConfig().SetChosenHeroAssetId(Hero(0));
    Hub().PlayerSelection().SendPreGameConfig(Seat(1), 1);
    guest.Say(Selection::RequestChange::Create(PlayerId::Player2, ChoiceOf(Hero(0)), 1));
    Settle();
    EXPECT_EQ(guest.Count<Selection::ChangeRejected>(), 1);
    EXPECT_EQ(HeroOf(2), GameDatabaseAssetId::Invalid);
    guest.Say(Selection::RequestChange::Create(PlayerId::Player2, ChoiceOf(Hero(1)), 1));
    Hub().PlayerSetup().SendPlayerSetupCountdown();
    Seconds(89);
    EXPECT_EQ(HeroOf(3), GameDatabaseAssetId::Invalid);

    // The master has earned everything, the guest nothing.
    for (const auto* item : GameDatabase::Instance()->GetAssets<LoadoutItemAsset>())
        for (const auto* clan : GameDatabase::Instance()->GetAssets<ClanAsset>())
            VantleCommon::UserStatInt(item->GetUnlockUserStatKey(clan->AssetId())).SetValue(1000);
    Seconds(3);
    EXPECT_EQ(std::pair(HeroOf(1), HeroOf(2)), std::pair(Hero(0), Hero(1)));
    EXPECT_EQ((std::set{HeroOf(1), HeroOf(2), HeroOf(3), HeroOf(4)}).size(), 4u);
    for (Player* player : BaseGame::Instance()->Players()) {
        const PreGameConfig& choices = player->PreGameConfig();
        EXPECT_TRUE(choices.ChosenSignetId() != GameDatabaseAssetId::Invalid &&
                    choices.ChosenAmuletId() != GameDatabaseAssetId::Invalid && choices.ChosenDie());
    }
    const PreGameConfig& guests = Seat(2).PreGameConfig();
    for (const GameDatabaseAssetId item : {guests.ChosenSignetId(), guests.ChosenAmuletId()})
        EXPECT_EQ(GameDatabase::Lookup<LoadoutItemAsset>(item)->Data.UnlockCount(), 0)
            << "who has earned it?";
    // A player who is ready only now doesn't end the choice a second time.
    Hub().PlayerSetup().SendPlayerReady();
    guest.Say(SetState::Create(PlayerId::Player2, PlayerGameState::PreGameReady));
    Settle();
    EXPECT_EQ(guest.Count<PlayerSelectionState::NetworkMessages::AllPlayersReady>(), 1);
}

TEST_F(OnlineSessionTest, WhoIsLeftAloneAsTheMatchIsLaunchedReadsWhy) {
    OpenRoom();
    Guest& guest = HostPrivateMatch();
    Hub().PlayerSetup().SendPlayerSetupCountdown();
    Seconds(92);  // the clock has chosen for both
    guest.Client.Leave();
    Settle();
    EXPECT_EQ(_menus->Shown, Text("MP_LOST_LOADING"));
}

TEST_F(OnlineSessionTest, WhenSomebodyLeavesTheChoiceTheRestStartAgain) {
    OpenRoom();
    Guest& leaver = Admit();
    HostPrivateMatch();
    leaver.Client.Leave();
    Settle();
    EXPECT_EQ(std::pair(State(), _menus->Screen),
              std::pair(std::string("InPrivateRoomState"), std::string("Queue")));
    EXPECT_FALSE(Hub().GameExists() || Me().IsReady() || Me().IsBeginMatchComplete());

    Session().Players().RecruitAI();
    Launch();
    EXPECT_EQ(Seat(2).Info().Name, "Guest2");
    const std::string room = Room().Name();
    Hub().DestroyGame(MetaGame::GameExitReason::LeaveHeroSelect);
    EXPECT_TRUE(State() == "DisconnectedState" && !Session().IsInRoom());
    EXPECT_EQ(Hub().Service<HubParty>()->PartyRoom(), room) << "his friends stay there";
}

TEST_F(OnlineSessionTest, WhoeverStartsTheGameAnewFindsHisFriends) {
    const auto startAnew = [] {
        HubParty& party = Vantle::World::NewObject("Started anew").AddComponent<HubParty>();
        const MatchLeftBehind match = party.TakeMatchLeftBehind();
        EXPECT_EQ(party.TakeMatchLeftBehind(), MatchLeftBehind::None);
        const std::pair result(match, party.IsInPartyRoom() ? Room().Name() : party.PartyRoom());
        Vantle::World::Destroy(party.SceneObject());
        Frames(1);
        return result;
    };
    const HubParty& party = *Hub().Service<HubParty>();
    OpenRoom();
    const std::string firstRoom = Room().Name();
    HostPrivateMatch();
    PlayerSelectionState::Event::AllPlayersReady.Raise();
    const std::string nextRoom = party.PartyRoom();
    EXPECT_NE(nextRoom, firstRoom);
    BaseGame::Message::StartRound::Send(SimpleTransaction::Create([] {}));
    EXPECT_EQ(startAnew(), std::pair(MatchLeftBehind::GoesOn, nextRoom));
    EXPECT_EQ(startAnew(), std::pair(MatchLeftBehind::None, nextRoom)) << "he is told of the match once";
    for (const auto& peer : Room().Peers()) {
        peer->IsNobodyHeard = true;
        peer->SetConnectionTimedOut(true);
    }
    BaseGame::Message::StartRound::Send(SimpleTransaction::Create([] {}));
    EXPECT_EQ(startAnew().first, MatchLeftBehind::GoesOn) << "although his own line was silent";
    Hub().DestroyGame(MetaGame::GameExitReason::GameExit);
    EXPECT_EQ(startAnew(), std::pair(MatchLeftBehind::None, nextRoom)) << "after the match";

    OpenRoom();
    Session().JoinOrCreatePrivateRoom(nextRoom);
    Settle();
    ASSERT_TRUE(party.IsInPartyRoom());
    EXPECT_TRUE(party.LedHere(firstRoom.substr(MultiplayerController::RoomCodePrefix.size())));
    EXPECT_EQ(startAnew().second, nextRoom) << "while he waits there";
}

TEST_F(OnlineSessionTest, FriendsCountAsInAMatchOnlyForAsLongAsItMayLast) {
    OpenRoom();
    HostPrivateMatch();
    PlayerSelectionState::Event::AllPlayersReady.Raise();
    Hub().DestroyGame(MetaGame::GameExitReason::GameExit);
    for (Guest* guest : std::exchange(_guests, {})) guest->Client.Disconnect();
    VantleCommon::SaveGameRuntime& device = *VantleCommon::SaveGame::DevicePrefs();
    constexpr auto Category = VantleCommon::SaveGameCategory::Account;
    const std::string place = std::string(VantleCommon::SaveGameRuntime::PartyKey) + "0";
    auto kept = device.Deserialize<KeptParty>(Category, place);
    OpenRoom();
    Session().JoinOrCreatePrivateRoom(kept.Party.Room);
    Settle();

    for (const auto& [turn, minutes, mayPlay] :
         {std::tuple(std::optional(11), 90, true), {11, 300, false}, {{}, 0, false}}) {
        kept.Party.Match.Turn = turn;
        kept.Party.Match.Time = std::time(nullptr) - minutes * 60;
        device.Serialize(Category, place, kept);
        HubParty& anew = Vantle::World::NewObject("Started anew").AddComponent<HubParty>();
        anew.TakeMatchLeftBehind();
        Lobby::Events::JoinedRoom.Raise();
        EXPECT_EQ(anew.FriendsInMatch().empty(), !mayPlay) << minutes;
        EXPECT_EQ(anew.FriendsGone().empty(), mayPlay) << minutes;
        Vantle::World::Destroy(anew.SceneObject());
        Frames(1);
    }
}

TEST_F(OnlineSessionTest, AGameThatLetsFriendsInDoesSoAgainWheneverItsPlayerReturnsToThem) {
    VantleCommon::RoomLink::Interpose([] { return Guest::BackEnd().LocalService().NewLink(); });
    std::string& present = Guest::BackEnd().FriendsAddress;
    Session().DesiredLobbyType = GameLobbyType::Private;
    FriendsServer::Instance().Open();
    Settle();
    const std::string address = std::exchange(present, "");
    EXPECT_NE(address, "");

    Session().Disconnect();
    HubLobby::Instance().Play(GameLobbyType::Private);
    Settle();
    EXPECT_EQ(present, address) << "although nobody answered there any more";
    present.clear();
    VantleCommon::RoomLink::Interpose(nullptr);
}

TEST_F(OnlineSessionTest, AFriendsGameThatHasClosedIsFoundAsSoonAsItAnswersAgain) {
    const std::string address = "127.0.0.1:9";
    bool answers = true;
    VantleCommon::RoomLink::Interpose(
        [&] { return answers ? Guest::BackEnd().LocalService().NewLink() : nullptr; });
    const std::string& present = Guest::BackEnd().FriendsAddress;
    FriendsServer::Instance().Join(address + " 3504");
    Settle();
    Admit();
    const std::string room = Room().Name();
    Session().Disconnect();

    // The player starts his own game anew, too.
    Guest::BackEnd().FriendsAddress.clear();
    HubParty& anew = Vantle::World::NewObject("Started anew").AddComponent<HubParty>();
    anew.TakeMatchLeftBehind();
    EXPECT_EQ(present, address);
    Vantle::World::Destroy(anew.SceneObject());

    answers = false;
    Session().ConnectAndCreateRoom();
    Settle();
    EXPECT_EQ(_menus->Shown, VantleCommon::StringTable::Text("MP_ERROR_TIMED_OUT", address));
    _menus->OK();
    Seconds(5);
    ASSERT_EQ(std::pair(State(), present), std::pair(std::string("InPrivateRoomState"), std::string()));
    answers = true;
    Seconds(5);
    EXPECT_EQ(std::pair(State(), present), std::pair(std::string("InPrivateRoomState"), address));
    EXPECT_EQ(Hub().Service<HubParty>()->PartyRoom(), room);
    VantleCommon::RoomLink::Interpose(nullptr);
}

TEST_F(OnlineSessionTest, ComputersDontTakeTheSeatOfAFriendWhoHasOnlyLeftTheMatch) {
    OpenRoom();
    Admit();
    Guest& leaver = HostPrivateMatch();
    PlayerSelectionState::Event::AllPlayersReady.Raise();
    Session().StateMachine().ChangeState<InGameState>();
    SetForAllGuests(Keys::IsAtBoard);
    Hub().PlayerSetup().ReachBoard();
    leaver.Client.Leave();
    Settle();
    Hub().DestroyGame(MetaGame::GameExitReason::GameExit);
    for (Guest* guest : std::exchange(_guests, {})) guest->Client.Disconnect();

    const HubParty& party = *Hub().Service<HubParty>();
    const std::string room = party.PartyRoom();
    OpenRoom();
    Session().JoinOrCreatePrivateRoom(room);
    Settle();
    Admit();
    EXPECT_EQ(Queue(), "Ann Guest1 ");
    EXPECT_EQ(party.FriendsGone(), std::vector<std::string>{"Guest2"});
    Admit();
    EXPECT_EQ(Queue(), "Ann Guest1 Guest2 AI4 ");
}

TEST_F(OnlineSessionTest, WhoeverHasLeftTheRoomCantTellWhereTheFriendsMeetNext) {
    OpenRoom();
    const std::string known = Room().GameGuid();
    HostPrivateMatch();
    EXPECT_NE(Room().GameGuid(), known);
    std::set<std::string> rooms;
    for (const char* match : {"0", "1", "2"}) {
        Room().SetGameGuid("00000000-0000-4000-8000-00000000000" + std::string(match));
        PlayerSelectionState::Event::AllPlayersReady.Raise();
        rooms.insert(Hub().Service<HubParty>()->PartyRoom());
    }
    EXPECT_EQ(rooms.size(), 3u);
}

TEST_F(OnlineSessionTest, NobodyIsExpectedFromAMatchThatWasCalledOffBeforeItBegan) {
    OpenRoom();
    HostPrivateMatch();
    PlayerSelectionState::Event::AllPlayersReady.Raise();
    HubParty& party = *Hub().Service<HubParty>();
    const std::string room = party.PartyRoom();
    Hub().DestroyGame(MetaGame::GameExitReason::LeaveHeroSelect);
    for (Guest* guest : std::exchange(_guests, {})) guest->Client.Disconnect();

    OpenRoom();
    Session().JoinOrCreatePrivateRoom(room);
    Settle();
    Guest& leaver = Admit();
    Guest& friendOfHis = HostPrivateMatch();
    leaver.Client.Leave();
    Settle();
    ASSERT_EQ(std::pair(State(), Room().Name()), std::pair(std::string("InPrivateRoomState"), room));
    friendOfHis.Client.Leave();
    Settle();
    EXPECT_TRUE(party.FriendsInMatch().empty());
}

TEST_F(OnlineSessionTest, AGuestFollowsItsMaster) {
    Guest& host = VisitGuest();
    EXPECT_EQ(Queue(), "Ann Guest1 ");
    host.Say(StartCountdown::Create(5));
    host.Say(Countdown::CountdownTick::Create(3));
    Seconds(8);
    EXPECT_EQ(Session().CountdownRemaining(), 3);
    host.Say(LaunchOrder());
    Settle();
    host.Say(BeginMatchState::NetworkMessages::AllPlayersReady::Create());
    Settle();
    ASSERT_EQ(State(), "PlayerSelectionState");
    EXPECT_TRUE(BaseGame::Instance()->LocalPlayer() == &Seat(2) && !BaseGame::Instance()->IsAuthority());

    Seat(2).PreGameConfig().SetChosenHeroAssetId(Hero(0));
    Hub().PlayerSelection().SendPreGameConfig(Seat(2), 1);
    Hub().PlayerSetup().SendPlayerReady();
    host.Say(Selection::ChangeAccepted::Create(PlayerId::Player1, ChoiceOf(Hero(0)), 1));
    host.Say(Selection::ChangeRejected::Create(PlayerId::Player2, {}, 1));
    Settle();
    EXPECT_EQ(host.Count<Selection::RequestChange>(), 1);
    EXPECT_EQ(HeroOf(2), GameDatabaseAssetId::Invalid);
    EXPECT_NE(Seat(2).PlayerGameState(), PlayerGameState::PreGameReady);
    host.Say(SetState::Create(PlayerId::Player2, PlayerGameState::PreGameReady));
    Settle();
    EXPECT_EQ(Seat(2).PlayerGameState(), PlayerGameState::PreGameReady);
}

TEST_F(OnlineSessionTest, AMastersRuleIsThatOfTheRoomAndAsksTheGuestsAgain) {
    const auto& map = *GameDatabase::Lookup<GameplayModifierAsset>(GameDatabaseAssetId("GM_MAP"));
    GameplayModifierSetupMP& rules = GameplayModifierSetupMP::Instance();
    OpenRoom();
    const Guest& guest = Admit();
    SetForAllGuests(Keys::Ready);
    EXPECT_FALSE(rules.IsCustomMultiplayer(GameLobbyType::Private));
    rules.UpdateGameplayModifierOption(map, map.FindOption(GameDatabaseAssetId("GMM_WINTER")));
    Settle();
    EXPECT_TRUE(rules.IsCustomMultiplayer(GameLobbyType::Private));
    EXPECT_FALSE(rules.IsCustomMultiplayer(GameLobbyType::Public));
    EXPECT_EQ(guest.Client.Room()->Properties.at(KeyOf("GM_MAP")), ValueOf("GMM_WINTER"));
    EXPECT_EQ(Session().Chat().MatchmakingChatBacklog().back().Message, Text("MP_MSG_OWN_RULE_CHANGED"));
}

// Or the guests would play different matches, and take each other's games for changed ones.
TEST_F(OnlineSessionTest, AMasterTellsAllGuestsOfTheSameMatch) {
    const auto& map = *GameDatabase::Lookup<GameplayModifierAsset>(GameDatabaseAssetId("GM_MAP"));
    const auto chosenMap = [&] {
        return GameplayModifierSetupMP::Instance().TryGetSelectedOptionAsset(map)->AssetName();
    };
    Guest& host = VisitGuest();
    const auto choose = [&](const std::string& option) {
        host.Client.ChangeRoom({.Properties = {{KeyOf("GM_MAP"), option}}});
        Settle();
    };
    host.Client.ChangeRoom(
        {.Properties = {{Properties::LobbyType.Name, std::to_string(int(GameLobbyType::Private))}}});
    choose(ValueOf("GMM_WINTER"));
    EXPECT_EQ(chosenMap(), "GMM_WINTER");
    choose("0");
    EXPECT_EQ(chosenMap(), "GMM_DEFAULT") << "who comes later knows of no winter";
    choose(ValueOf("GMT_DISABLED"));
    EXPECT_EQ(chosenMap(), "GMM_DEFAULT") << "although that is an option of another rule";
    choose(ValueOf("GMM_WINTER"));
    EXPECT_FALSE(Me().IsReady()) << "he was so for other rules";
    Me().SetReady(true);
    Hub().StartSingleplayerGame();  // leaving it takes its time
    host.Say(StartCountdown::Create(5));
    host.Say(LaunchOrder(), false);
    Settle();
    EXPECT_EQ(State(), "CountdownState") << "others might not have heard it";
    host.Say(LaunchOrder());
    host.Say(BeginMatchState::NetworkMessages::AllPlayersReady::Create());
    host.Client.ChangeRoom({.Properties = {{KeyOf("GM_MAP"), ValueOf("GMM_AUTUMN")}}});
    EXPECT_TRUE(RunUntil([] { return State() == "PlayerSelectionState"; }, 5)) << "the others are there";
    EXPECT_EQ(chosenMap(), "GMM_WINTER");
    Admit();
    EXPECT_EQ(State(), "InPrivateRoomState") << "others may have no seat for him";
    EXPECT_EQ(Queue(), "Ann Guest1 Guest2 ") << "in the next match all have one";
    FrontendScreen::ShowMultiplayerQueueStateOnLoad = false;  // or the next menu leads back to the room
}

// Whatever each player has heard before, all make the same match.
TEST_F(OnlineSessionTest, AMastersLastWordOnTheHeroesCountsOnceAndForAll) {
    PlayerSelectionState::Event::AllPlayersReady.Add(this, &OnlineSessionTest::OnAllReady);
    Guest& host = VisitGuest();
    LeadToChoice(host);
    AskFor(ChoiceOf(Hero(1)));
    host.Say(Selection::ChangeAccepted::Create(PlayerId::Player2, ChoiceOf(Hero(1)), 1));
    host.Say(Selection::ChangeAccepted::Create(PlayerId::Player1, ChoiceOf(Hero(5)), 1));
    host.Say(LastWordOf({0, 1, 2}));
    host.Say(LastWordOf({0, 1, 2, 0}));
    host.Say(LastWord::Create(std::vector<PreGameConfig>(4)));
    Settle();
    ASSERT_EQ(std::pair(_launches, State()), std::pair(0, std::string("PlayerSelectionState")));
    host.Say(LastWordOf({0, 1, 2, 3}));
    host.Say(LastWordOf({4, 1, 2, 3}));
    host.Say(Selection::ChangeAccepted::Create(PlayerId::Player1, {}, 1));
    Settle();
    EXPECT_EQ(_launches, 1);
    for (const int seat : {1, 2, 3, 4}) EXPECT_EQ(HeroOf(seat), Hero(size_t(seat - 1))) << seat;
}

TEST_F(OnlineSessionTest, AGuestLeavesAMasterWhoChangesWhatHeHasChosen) {
    constexpr auto Own = PlayerId::Player2;
    PreGameConfig choice = ChoiceOf(GameDatabaseAssetId("Wolf01")), changed = choice;
    choice.SetChosenSignetId(GameDatabaseAssetId("SIG14"));
    const auto grant = Selection::ChangeAccepted::Create(Own, choice, 1);
    const std::pair<const char*, std::vector<VantleCommon::NetworkMessagePtr>> cases[] = {
        {"another ring", {Selection::ChangeAccepted::Create(Own, changed, 1)}},
        {"a ring taken away", {grant, Selection::MasterSelectionChanged::Create(Own, changed, 1)}},
        {"a hero given at once", {Selection::MasterSelectionChanged::Create(Own, changed, 1)}},
        {"a hero refused whom nobody has", {Selection::ChangeRejected::Create(Own, {}, 1)}},
        {"a hero taken away unasked", {grant, Selection::ChangeRejected::Create(Own, {}, 1)}},
        {"another hero in the last word", {grant, nullptr}},
        {"no answer", {}}};
    for (const auto& [what, words] : cases) {
        Guest& host = VisitGuest();
        LeadToChoice(host);
        AskFor(choice);
        for (const auto& word : words) {
            EXPECT_EQ(State(), "PlayerSelectionState") << what;
            host.Say(word ? word : LastWordOf({0, 1, 2, 3}));
            Settle();
        }
        if (words.empty()) Seconds(45);
        EXPECT_EQ(State(), "DisconnectedState") << what;
        LeaveAll();
    }
}

TEST_F(OnlineSessionTest, WhoeverSearchesGoesOnWithThatWhenAMasterIgnoresWhatHeChooses) {
    for (const bool answers : {false, true}) {
        Guest& host = FindStranger(4);
        for (int other = 0; other < 2; ++other) Admit();
        Me().SetReady(true);
        LeadToChoice(host);
        AskFor(ChoiceOf(Hero(1)));
        if (answers) host.Say(Selection::ChangeAccepted::Create(PlayerId::Player2, ChoiceOf(Hero(2)), 1));
        const auto isSearching = [] {
            return State() == "InRandomRoomState" && Room().Name() != "strangers";
        };
        EXPECT_TRUE(RunUntil(isSearching, 50)) << State();
        LeaveAll();
    }
}

TEST_F(OnlineSessionTest, NoMasterSwitchesOffTheClocksAmongStrangers) {
    Guest& host = FindStranger(4);
    for (int other = 0; other < 2; ++other) Admit();
    host.Client.ChangeRoom({.Properties = {{KeyOf("GM_TIMERS"), ValueOf("GMT_DISABLED")}}});
    Settle();
    Me().SetReady(true);
    LeadToChoice(host);
    const GameplayModifierTimersEngineData* timers = TimersOf(*BaseGame::Instance());
    EXPECT_TRUE(timers && timers->TurnTimer.Enabled && timers->HeroSelectTimer.Duration == 90);
}

TEST_F(OnlineSessionTest, NobodyComesIntoAMatchAsItIsLaunched) {
    OpenRoom();
    HostPrivateMatch();
    Hub().PlayerSetup().SendPlayerSetupCountdown();
    Seconds(92);  // the clock has chosen for both
    Room().SetOpen(true);
    Admit();
    Session().StateMachine().ChangeState<InGameState>();
    Settle();
    EXPECT_EQ(State(), "DisconnectedState") << "he would have a voice, but no seat";
}

TEST_F(OnlineSessionTest, WhoSignsOutLeavesTheRoomAndWhoSignsInAgainStays) {
    OpenRoom();
    Arrive();
    EXPECT_TRUE(Session().IsInRoom());
    VantleCommon::UserManager::Current().SetCurrentUser(std::make_unique<VantleCommon::UserDefault>());
    EXPECT_FALSE(Session().IsInRoom());
    Arrive();
    OpenRoom();
}

TEST_F(OnlineSessionTest, WhoeverBeginsAMatchAloneBeforeHeIsReadyIsAskedToLeaveHisFriends) {
    VisitGuest();
    Me().SetReady(false);
    Hub().StartSingleplayerGame();
    EXPECT_TRUE(Session().IsInRoom() && !Hub().GameExists());
    ASSERT_TRUE(_menus->OK);
    _menus->OK();
    EXPECT_TRUE(!Session().IsInRoom() && Hub().GameExists());
    LeaveAll();

    VisitGuest();
    Hub().StartSingleplayerGame();
    EXPECT_TRUE(Session().IsInRoom() && Hub().GameExists());
}

TEST_F(OnlineSessionTest, TheRoomKeepsOutOfAMatchAlone) {
    Guest& host = VisitGuest();
    Hub().StartSingleplayerGame();
    Hub().PlayerSelection().MakeAISelections();
    const GameDatabaseAssetId hero = HeroOf(1);
    EXPECT_NE(hero, GameDatabaseAssetId::Invalid);
    host.Say(Selection::MasterSelectionChanged::Create(PlayerId::Player1, {}, 1));
    Settle();
    EXPECT_EQ(HeroOf(1), hero);
}

TEST_F(OnlineSessionTest, ALaunchEndsAMatchAloneWhereverThatIs) {
    PlayedMatch::RegisterBoard();
    Guest& host = VisitGuest();
    const std::pair<std::string, bool> places[] = {
        {Scenes::Frontend, false}, {Scenes::Loading, false}, {Scenes::Board, false}, {Scenes::Board, true}};
    for (const auto& [scene, beginsAnew] : places) {
        Me().SetReady(true);
        scene == Scenes::Frontend ? Hub().StartSingleplayerGame() : Hub().StartQuickMatch(7);
        ASSERT_TRUE(Reach(scene.c_str()));
        Settle();
        if (beginsAnew) GameController::Instance()->RestartPrologueAct(PrologueAct::Act1);
        host.Say(StartCountdown::Create(5));
        host.Say(LaunchOrder());
        ASSERT_TRUE(RunUntil([] { return Me().IsBeginMatchComplete(); }, 5)) << scene;
        EXPECT_TRUE(MetaGame::IsInFrontendScene() && BaseGame::Instance()->IsMultiplayer() &&
                    !Hub().IsSinglePlayer);
        Session().UndoMatch();
    }
}

TEST_F(OnlineSessionTest, OnlyTheMasterGivesOrdersAndEverybodySpeaksForThemselves) {
    using Phrase = MatchmakingChat::NetworkMessages::MatchmakingChatMessage;
    using Kick = VantleCommon::MatchmakingCommon::NetworkMessages::KickPlayer;
    OpenRoom();
    Guest& guest = Admit();
    const size_t lines = Session().Chat().MatchmakingChatBacklog().size();
    guest.Say(Said::EnterFindGame::Create());
    guest.Say(StartCountdown::Create(5));
    guest.Say(Kick::Create(Session().LocalNetworkPlayer(), NetworkErrorCode::PeerKickedAFK));
    guest.Say(Phrase::Create("Ann", ChatMessage::Oops));
    guest.Say(Phrase::Create("Guest1", ChatMessage::Invalid));
    guest.Say(Phrase::Create("Guest1", ChatMessage::Greetings));
    Seconds(3);
    EXPECT_TRUE(State() == "InPrivateRoomState" && Room().NumPlayers() == 2);
    EXPECT_EQ(Session().Chat().MatchmakingChatBacklog().size(), lines + 1);

    Session().Players().RecruitAI();
    Me().SetReady(true);
    SetForAllGuests(Keys::Ready);
    guest.Say(LaunchOrder());
    guest.Say(Countdown::CountdownCancel::Create());
    Settle();
    EXPECT_EQ(State(), "CountdownState");

    Launch();
    guest.Say(Selection::RequestChange::Create(PlayerId::Player1, ChoiceOf(Hero(0)), 1));
    guest.Say(Selection::ChangeAccepted::Create(PlayerId::Player3, ChoiceOf(Hero(1)), 1));
    guest.Say(Selection::RequestChange::Create(PlayerId::Player2, ChoiceOf(GameDatabaseAssetId("SIG01")), 1));
    guest.Say(SetState::Create(PlayerId::Player1, PlayerGameState::PreGameReady));
    guest.Say(PlayerSetup::NetworkMessages::TransitionFromLoadingToGame::Create());
    Settle();
    for (const int seat : {1, 2, 3}) EXPECT_EQ(HeroOf(seat), GameDatabaseAssetId::Invalid) << seat;
    EXPECT_EQ(Seat(1).PlayerGameState(), PlayerGameState::PreGameSetup);
    EXPECT_TRUE(MetaGame::IsInFrontendScene());
}

TEST_F(OnlineSessionTest, NobodyPlaysWithWhatBelongsToAnotherHero) {
    OpenRoom();
    Guest& guest = HostPrivateMatch();
    const auto accepts = [&](auto choose, const char* id) {
        PreGameConfig choice = ChoiceOf(GameDatabaseAssetId("Wolf01"));
        (choice.*choose)(GameDatabaseAssetId(id));
        guest.Say(Selection::RequestChange::Create(PlayerId::Player2, choice, 1));
        Settle();
        return HeroOf(2) != GameDatabaseAssetId::Invalid;
    };
    EXPECT_FALSE(accepts(&PreGameConfig::SetPreferredHeroSkinAssetId, "SKIN_WOLF_02_0"));
    EXPECT_FALSE(accepts(&PreGameConfig::SetChosenSignetId, "SIG17")) << "a rats' ring";
    EXPECT_FALSE(accepts(&PreGameConfig::SetChosenHeroPowerAssetId, "POW05"));
    EXPECT_TRUE(accepts(&PreGameConfig::SetPreferredHeroSkinAssetId, "SKIN_WOLF_01_1"));
    EXPECT_TRUE(accepts(&PreGameConfig::SetChosenSignetId, "SIG14"));
}

// With zeros ahead, a name keeps its number.
TEST_F(OnlineSessionTest, NobodyChoosesWhatTheMasterCannotTellTheOthers) {
    OpenRoom();
    Guest& guest = HostPrivateMatch();
    const auto request = [&](size_t zeros) {
        PreGameConfig choice = ChoiceOf(Hero(1));
        choice.SetChosenBadge({{std::string(zeros, '\0') + "BadgeAcorn"}});
        return Selection::RequestChange::Create(PlayerId::Player2, choice, 1);
    };
    const size_t usualBytes = Guest::BackEnd().Serializer().Serialize(*request(0)).size();
    guest.Say(request(VantleCommon::RoomLimits::RequestBytes - usualBytes - 20));
    Hub().PlayerSetup().SendPlayerSetupCountdown();
    Seconds(92);
    EXPECT_EQ(guest.Count<Selection::ChangeRejected>(), 1);
    EXPECT_EQ(guest.Count<PlayerSelectionState::NetworkMessages::AllPlayersReady>(), 1);
}

TEST_F(OnlineSessionTest, PhrasesAndCommendationsCountOnce) {
    using Phrase = PlayerChat::NetworkMessages::PlayerChatMessage;
    _messages.Add<PlayerChat::Message::ChatMessageReceived>(this, &OnlineSessionTest::OnChat);
    VictoryServices::Events::CommendationReceived.Add(this, &OnlineSessionTest::OnCommended);
    OpenRoom();
    Guest& guest = HostPrivateMatch();
    PlayerChat::SendMessageToAll(ChatMessage::Greetings, PlayerId::Invalid);
    guest.Say(Phrase::Create(PlayerId::Player2, ChatMessage::Truce, PlayerId::Player1));
    guest.Say(Phrase::Create(PlayerId::Player1, ChatMessage::Sorry, PlayerId::Invalid));
    guest.Say(Said::PlayerCommendation::Create(guest.Player()));
    for (int time = 0; time < 2; ++time) {
        guest.Say(Said::PlayerCommendation::Create(Session().LocalNetworkPlayer()));
        Session().SendCommendation(guest.Player());
    }
    Settle();
    EXPECT_EQ(std::pair(_phrases, guest.Count<Phrase>()), std::pair(2, 1));
    EXPECT_EQ(std::pair(Me().CommendationCount, guest.Player()->CommendationCount), std::pair(1, 1));
    const Player *own = &Seat(1), *guests = &Seat(2);
    EXPECT_EQ(_commendations, std::set({std::pair(guests, own), std::pair(own, guests)}));
}

TEST_F(OnlineSessionTest, PingsGoOnInTheNextRoom) {
    OpenRoom();
    Session().CreatePrivateRoom();
    Settle();
    const Guest& guest = Admit();
    Seconds(MultiplayerController::SecondsPerPing);
    EXPECT_GE(guest.Count<Said::Ping>(), 1);
    EXPECT_GT(Me().LastPingTime, 0);
}

TEST_F(OnlineSessionTest, TheMasterPutsOutThoseWhoAreNotReady) {
    OpenRoom();
    Session().CreatePrivateDebugRoom();
    Settle();
    ASSERT_EQ(Room().Name(), MultiplayerController::DebugRoomName);
    Admit().Set(Keys::Ready, true);
    EXPECT_TRUE(Admit().Player()->Profile);
    Me().SetReady(true);
    Session().Players().KickAllUnreadyPlayers();
    Seconds(6);
    EXPECT_EQ(Queue(), "Ann Guest1 ");
}

TEST_F(OnlineSessionTest, ASecondBackEndFollowsIntoEveryRoom) {
    auto& second = Vantle::World::NewObject("Second").AddComponent<VantleCommon::MatchmakingPhoton>();
    VantleCommon::NetworkManager::Instance()->MatchmakingSecondary = &second;
    second.Initialize();
    Session().ConnectAndCreateRoom();
    Seconds(1);
    ASSERT_TRUE(State() == "InPrivateRoomState" && second.IsInRoom());
    EXPECT_EQ(second.Room()->Name(), Room().Name());

    // A friend's room must be on both.
    NewGuest({RoomEntry::Create, "friend"});
    Session().JoinRoom("friend", MultiplayerController::JoinAs::Friend);
    Seconds(1);
    EXPECT_EQ(_menus->Shown, Text("MP_ERROR_SESSION_JOIN_FAIL"));
    EXPECT_NE(Room().Name(), "friend");
}

// The room service, with a ranked search, invitations and pages about players that the test answers.
struct RicherBackEnd : VantleCommon::MatchmakingPhoton {
    bool SupportsRanked() const override { return true; }
    bool FindRankedRoom(GameLobbyType, float) override { return ++Searches; }
    bool JoinRoomById(const std::string& id) override { return JoinRoom(id); }
    bool InviteFriends() override { return true; }
    bool HasPlayerOverlay() const override { return true; }
    std::string PlayerOverlayString() const override { return "Page"; }
    bool ShowPlayerOverlay(VantleCommon::NetworkPlayerId player) override {
        Pages.push_back(player);
        return true;
    }

    int Searches = 0;
    std::vector<VantleCommon::NetworkPlayerId> Pages;
};

class RicherBackEndTest : public OnlineGame {
protected:
    void SetUp() override {
        Vantle::World::Clear();
        VantleCommon::NetworkManager& manager = *VantleCommon::NetworkManager::Instance();
        Vantle::World::Destroy(manager.Matchmaking->SceneObject());
        _backEnd = &Vantle::World::NewObject("Richer", &manager.Transform()).AddComponent<RicherBackEnd>();
        manager.Matchmaking = manager.MatchmakingInvite = _backEnd;
        Vantle::World::LoadScene(Scenes::Splash);
        ASSERT_TRUE(Reach(Scenes::Frontend));
        Arrive();
    }

    RicherBackEnd* _backEnd = nullptr;
};

TEST_F(RicherBackEndTest, ARankedRoomWidensItsWindowUntilAnotherIsFound) {
    OpenRoom();
    VantleCommon::UserStats::Current()->Set(VantleCommon::UserStatKey::Rank, 6);
    Session().JoinRandomRoom();
    Settle();
    ASSERT_EQ(State(), "InRankedRoomState");
    EXPECT_EQ(std::tuple(Room().MinimumRank(), Room().MaximumRank(), Room().RankOrder()),
              std::tuple(6.f, 6.f, 11));
    _backEnd->FindRoomFailed.Raise(NetworkErrorCode::RandomRoomDoesNotExist);
    Seconds(100);
    EXPECT_EQ(std::pair(Room().MinimumRank(), Room().MaximumRank()),
              std::pair(-1.f, float(7 + *InRankedRoomState::MaxRank())));
    EXPECT_GE(_backEnd->Searches, 20);

    _backEnd->FoundRoom.Raise("gone");
    Settle();
    EXPECT_TRUE(State() == "InRankedRoomState" && Room().RankTicker() == 1);
    NewGuest({RoomEntry::Create, "found"});
    _backEnd->FoundRoom.Raise("found");
    Settle();
    _backEnd->FoundRoom.Raise("another");
    Settle();
    EXPECT_EQ(Room().Name(), "found");
}

TEST_F(RicherBackEndTest, OnlyAPersonsRowOpensThePlatformsPage) {
    OpenRoom();
    const Guest& guest = Admit();
    Session().Players().RecruitAI();
    Settle();
    Vantle::SceneObject& root = *Vantle::Prefab("kit/Root").Instantiate(nullptr);
    const auto rows = Vantle::Prefab("lobby/Seats")
                          .Instantiate(&root.Transform())
                          ->ComponentsBelow<MultiplayerQueuePlayerRow>();
    for (MultiplayerQueuePlayerRow* row : rows) row->Refresh();
    EXPECT_FALSE(rows.at(2)->OverlayButton->SceneObject().ActiveSelf());
    rows.at(1)->OverlayButton->Button->Clicked.Raise();
    EXPECT_EQ(_backEnd->Pages, std::vector{guest.Player()->Id()});
}

TEST_F(RicherBackEndTest, AnInvitationLeadsOnlyIntoARoomOfTheSameVersion) {
    Guest& host = NewGuest({RoomEntry::Create, "party"});
    const int version = VantleCommon::App::Instance()->HashedNetworkVersionId();
    const auto runsVersion = [&](int number) {
        host.Client.ChangeRoom({.Properties = {{VantleCommon::NetworkRoomProperties::HashedVersion.Name,
                                                std::to_string(number)}}});
    };
    runsVersion(version + 1);
    _backEnd->FriendRequestJoinRoom.Raise("party", nullptr);
    Seconds(1);
    EXPECT_EQ(_menus->Shown, Text("MP_ERROR_INVALID_VERSION"));
    _menus->OK();

    runsVersion(version);
    _backEnd->FriendRequestJoinRoom.Raise("party", nullptr);
    Seconds(1);
    ASSERT_EQ(State(), "InPrivateRoomState");
    EXPECT_EQ(Room().Name(), "party");

    Session().InviteFriends();
    EXPECT_EQ(State(), "InviteFriendsState");
    _backEnd->InviteFriendsFailed.Raise(NetworkErrorCode::Failure);
    EXPECT_EQ(std::pair(State(), _menus->Shown),
              std::pair(std::string("InPrivateRoomState"), Text("MP_ERROR_NO_MATCHMAKING")));
}

}  // namespace
}  // namespace Veskaran::QuorvelVantle
