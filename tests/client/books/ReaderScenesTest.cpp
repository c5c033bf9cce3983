#include "client/books/ReaderBook.h"
#include "client/books/ReaderContentManager.h"
#include "client/books/ReaderController.h"
#include "client/books/ReaderDevice.h"
#include "client/books/ReaderLayoutController.h"
#include "client/ui/menus/MessagePanel.h"
#include "localisation/StringTable.h"
#include "stage/render/Image.h"
#include "stage/ui/UIText.h"
#include "stage/window/Screen.h"
#include "tests/client/hub/RunningGame.h"
#include "vantle/core/DataFolder.h"

namespace Veskaran::QuorvelVantle {
namespace {

class ReaderScenesTest : public RunningGame {
protected:
    ~ReaderScenesTest() override {
        Vantle::World::Clear();
        ReaderContentManager::Dispose();
    }
};

TEST_F(ReaderScenesTest, AMissingBookLeadsBackToTheMenu) {
    StartProgram();
    ReaderController::Open("Missing");
    ASSERT_TRUE(Reach(Scenes::ReaderLoading));
    EXPECT_TRUE(Reach(Scenes::Frontend));
    EXPECT_FALSE(ReaderContentManager::Instance().Book());
}

TEST_F(ReaderScenesTest, ABookIsReadInThePlayersLanguageWhereItHasOne) {
    using VantleCommon::StringTable, VantleCommon::StringTableLanguage;
    StartProgram();
    StringTable::Instance()->SetLanguage(StringTableLanguage::German);
    EXPECT_EQ(ReaderBook::GetTranslatedBookPath("TheKingsTaster").filename(), "TheKingsTaster.German.epub");
    EXPECT_EQ(ReaderBook::GetTranslatedBookPath("Missing").filename(), "Missing.epub");
    StringTable::Instance()->SetLanguage(StringTableLanguage::English);
    EXPECT_EQ(ReaderBook::GetTranslatedBookPath("TheKingsTaster").filename(), "TheKingsTaster.epub");
}

TEST_F(ReaderScenesTest, TheHubMayShowAMessageAndCloseTheBook) {
    StartProgram();
    ReaderController::Open("TheKingsTaster");
    ASSERT_TRUE(Reach("Reader"));
    Frames();
    ReaderController& reader = *ReaderController::Instance();
    const Vantle::SceneObject& panel = reader.CurrentLayout()->MessagePanel->SceneObject();
    reader.ShowMessage("UI_OK", "UI_OK", nullptr);
    Seconds(0.5f);
    EXPECT_TRUE(panel.ActiveSelf());
    reader.CurrentLayout()->MessagePanel->OnMessageDone.Raise();
    Seconds(0.5f);
    EXPECT_FALSE(panel.ActiveSelf());

    reader.QuitToMainMenu();
    EXPECT_TRUE(Reach(Scenes::Frontend));
    EXPECT_FALSE(ReaderContentManager::Instance().Book());
}

TEST_F(ReaderScenesTest, TheLettersGrowWithTheWindow) {
    StartProgram();
    ReaderController::Open("TheKingsTaster");
    ASSERT_TRUE(Reach("Reader"));
    for (const auto& [width, height] : {std::pair{1280, 720}, {1920, 1080}, {2560, 1440}, {1024, 768}}) {
        Vantle::Screen::SetResolution(width, height, false);
        Seconds(1.5f);
        std::map<std::pair<bool, float>, size_t> lengths;  // of each page's lines
        for (const Vantle::Transform* word :
             ReaderController::Instance()->CurrentLayout()->ContentRoot->Children())
            if (const auto* text = word->SceneObject().Component<Vantle::UIText>())
                lengths[{word->LocalPosition().x > 0, word->LocalPosition().y}] += text->Text().size() + 1;
        ASSERT_FALSE(lengths.empty());
        const size_t longest = std::ranges::max(lengths | std::views::values);
        EXPECT_TRUE(longest > 62 && longest < 80) << longest << " in a window of " << width;
    }
    Vantle::Screen::SetResolution(1280, 720, false);
}

TEST_F(ReaderScenesTest, ASinglePageKeepsItsPlaceWhenTheLettersChange) {
    StartProgram();
    ReaderController::Open("TheKingsTaster");
    ASSERT_TRUE(Reach("Reader"));
    const ReaderController& reader = *ReaderController::Instance();
    const auto readPage = [&] {
        Frames();
        std::string page;
        for (const Vantle::Transform* word : reader.CurrentLayout()->ContentRoot->Children())
            if (const auto* text = word->SceneObject().Component<Vantle::UIText>())
                page.append(text->Text()).append(" ");
        return page;
    };
    ReaderController::Instance()->SwitchLayouts();
    Seconds(1);
    EXPECT_TRUE(readPage().starts_with("The King’s Taster")) << readPage();
    for (int page = 2; page < 8; ++page) {
        reader.CurrentLayout()->NextPage();
        const std::string beginning = readPage().substr(0, 20);
        for (const auto zoom : {&ReaderLayoutController::ZoomIn, &ReaderLayoutController::ZoomOut}) {
            for (int step = 0; step < 3; ++step) (reader.CurrentLayout()->*zoom)();
            EXPECT_NE(readPage().find(beginning), std::string::npos) << "page " << page << ": " << beginning;
        }
    }
}

TEST_F(ReaderScenesTest, OnlyAPictureThatDecodesIsCalledBack) {
    const std::filesystem::path& folder = Vantle::DataFolder();
    Vantle::ReplaceFile(folder / "whole.png", Vantle::Image(3, 2).EncodePng());
    Vantle::ReplaceFile(folder / "broken.png", "PNG");
    ReaderDevice device;
    std::vector<int> widths;
    for (const char* file : {"missing.png", "whole.png", "broken.png"})
        device.StartLoadTexture(folder / file,
                                [&](Vantle::TexturePtr texture) { widths.push_back(texture->Width()); });
    device.UpdateAsyncLoadList();
    device.UpdateAsyncLoadList();
    EXPECT_EQ(widths, std::vector{3});
}

}  // namespace
}  // namespace Veskaran::QuorvelVantle
