#include "client/hud/victory/VictoryHeader.h"

#include <algorithm>

#include "assets/CreatureAssets.h"
#include "client/hud/notices/NoticeWords.h"
#include "client/hud/notices/prestige/PrestigeLeaderSlot.h"
#include "client/hud/tooltips/Names.h"
#include "client/hud/victory/VictorySlot.h"
#include "client/ui/UILabel.h"
#include "data/GameDatabase.h"
#include "engine/core/BaseGame.h"
#include "engine/core/players/Player.h"
#include "engine/creatures/Creature.h"
#include "engine/creatures/stats/CreatureStats.h"
#include "engine/king/King.h"
#include "localisation/StringTable.h"
#include "stage/ui/UISprite.h"
#include "stage/ui/UISpriteAnimation.h"

namespace Veskaran::QuorvelVantle {

using QuorvelEngine::VictoryType;
using VantleCommon::StringTable;

SAVED_MEMBERS(VictoryHeader::VictoryTypeBanner, Text, Emblem, Backdrop, DefeatBackdrop, Epilogue,
              AudioParameter)
SAVED_MEMBERS(VictoryHeader, _victoryTypeBanners, _onlyInVictory, _onlyInDefeat, _banner, _winner, _emblem,
              _backdrop, _winnerFigure, _winnerCrest, _victoryTypeLabel, _reasonLabel, _winnerLabel,
              _heroEpilogue, _landEpilogue, _announcement, _announcementRibbon, _announcementCrest,
              _announcementTitle, _announcementLine, _defeatRibbon, _placeLabel, _placeTexts,
              _victoryTypeAudio)

namespace {

// An end by Prestige is nobody's deed, so it says how it came to that.
std::string_view WhyPrestigeDecides(const QuorvelEngine::Player& winner) {
    if (!PrestigeLeaderSlot::KindOfLead(winner).empty()) return "VICTORY_ANNOUNCE_TIED";
    const QuorvelEngine::King* king = QuorvelEngine::BaseGame::Instance()->King();
    return king && king->CreatureStats()->Killer() ? "VICTORY_ANNOUNCE_BOTH_FELL" : "VICTORY_ANNOUNCE_ROTTED";
}

std::string_view HowHeFell(const QuorvelEngine::King& king, VictoryType type) {
    if (type == VictoryType::BanishKing) return "VICTORY_SCREEN_SPIRIT_STONES";
    return king.CreatureStats()->Killer() ? "VICTORY_SCREEN_KINGSLAYER" : "VICTORY_FALL_ROTTED";
}

// Names the hero who has struck the King down: in a fight, the King dies without a word.
std::string WhoFelledHim(const QuorvelEngine::King& king) {
    const QuorvelEngine::Creature* killer = king.CreatureStats()->Killer();
    if (!killer || !killer->Hero()) return "";
    const bool fellToo = killer->CreatureStats()->IsDead();
    return StringTable::Text(fellToo ? "VICTORY_FALL_TOGETHER" : "VICTORY_FALL_BY", NameInSentence(*killer));
}

std::string WithEmblem(const VictoryHeader::VictoryTypeBanner& banner, std::string_view reason) {
    return Common::Format("[icon={0}] {1}", banner.Emblem, StringTable::Text(reason));
}

}  // namespace

const VictoryHeader::VictoryTypeBanner& VictoryHeader::BannerOf(VictoryType type) const {
    const auto found = _victoryTypeBanners.find(type);
    return found == _victoryTypeBanners.end() ? _victoryTypeBanners.at(VictoryType::None) : found->second;
}

void VictoryHeader::AnnounceFall(const QuorvelEngine::King& king, VictoryType type) {
    _announcementCrest->SetSprite(king.PortraitSpriteName());
    ShowAnnouncement(StringTable::Text(HowHeFell(king, type)),
                     type == VictoryType::BanishKing ? "" : WhoFelledHim(king));
}

void VictoryHeader::ShowLastWords(const std::string& words) {
    ShowLine(StringTable::Text("VICTORY_FALL_WORDS", words));
}

void VictoryHeader::Announce(const QuorvelEngine::Player& winner, VictoryType type, bool hasWon) {
    const VictoryTypeBanner& banner = BannerOf(type);
    if (!hasWon) _announcementRibbon->SetSprite(_defeatRibbon);
    if (const auto* clan = ClanOf(winner)) _announcementCrest->SetSprite(clan->ClanShieldSpriteName);
    ShowAnnouncement(
        StringTable::Text("VICTORY_SCREEN_WINNER", FullName(winner)),
        WithEmblem(banner, type == VictoryType::Prestige ? WhyPrestigeDecides(winner) : banner.Text));
}

void VictoryHeader::ShowAnnouncement(const std::string& title, const std::string& line) {
    _announcement->SetActive(false);
    _announcementTitle->SetPlayerText(title);
    ShowLine(line);
    _announcement->SetActive(true);
}

void VictoryHeader::ShowLine(const std::string& line) {
    _announcementLine->SetText(line);
    _announcementLine->Transform().Parent()->SceneObject().SetActive(!line.empty());
}

void VictoryHeader::ShowResult(const QuorvelEngine::Player* winner, VictoryType type, bool hasWon,
                               int place) {
    const VictoryTypeBanner& banner = BannerOf(type);
    _announcement->SetActive(false);
    const std::string reason(type == VictoryType::Prestige && winner ? WhyPrestigeDecides(*winner)
                                                                     : std::string_view(banner.Text));
    _victoryTypeLabel->SetText(reason);
    _reasonLabel->SetText(WithEmblem(banner, reason));
    _emblem->SetSprite(banner.Emblem);
    _placeLabel->SetText(_placeTexts[std::min(size_t(place), _placeTexts.size()) - 1]);
    _backdrop->SetSprite(hasWon ? banner.Backdrop : banner.DefeatBackdrop);
    PlayVictoryTypeAudio(banner);
    for (Vantle::SceneObject* object : _onlyInVictory) object->SetActive(hasWon);
    for (Vantle::SceneObject* object : _onlyInDefeat) object->SetActive(!hasWon);

    _banner->Transform().SetLocalScale({});
    Vantle::Tween::To(_banner, 0.3f).Scale(1).Delay(0.7f).Ease(Vantle::EaseType::BackOut);
    _winner->SetActive(winner != nullptr);
    _landEpilogue->SetText(banner.Epilogue);
    if (winner) ShowWinner(*winner);
}

void VictoryHeader::PlayVictoryTypeAudio(const VictoryTypeBanner& banner) const {
    _victoryTypeAudio.PlayOneShot(1, "Victory", float(banner.AudioParameter));
}

void VictoryHeader::ShowWinner(const QuorvelEngine::Player& winner) const {
    _winnerFigure->Play(winner.Creature()->CombatAtlasName() + "-idle");
    if (const auto* clan = ClanOf(winner)) _winnerCrest->SetSprite(clan->ClanShieldSpriteName);
    _winnerLabel->SetPlayerText(StringTable::Text("VICTORY_SCREEN_WINNER", FullName(winner)));
    const auto* hero =
        QuorvelEngine::GameDatabase::Lookup<QuorvelEngine::HeroAsset>(winner.Creature()->AssetId());
    _heroEpilogue->SetText(hero ? hero->Epilogue : "");
}

}  // namespace Veskaran::QuorvelVantle
