#include "client/hud/victory/VictoryHeader.h"

#include "assets/CreatureAssets.h"
#include "client/hud/victory/VictorySlot.h"
#include "client/ui/UILabel.h"
#include "engine/core/players/Player.h"
#include "engine/creatures/Creature.h"
#include "localisation/StringTable.h"
#include "stage/ui/UISprite.h"
#include "stage/ui/UISpriteAnimation.h"

namespace Veskaran::QuorvelVantle {

using QuorvelEngine::VictoryType;
using VantleCommon::StringTable;

SAVED_MEMBERS(VictoryHeader::VictoryTypeBanner, Text, Emblem, Backdrop, AudioParameter)
SAVED_MEMBERS(VictoryHeader, _victoryTypeBanners, _onlyInVictory, _onlyInDefeat, _banner, _winner, _emblem,
              _backdrop, _winnerFigure, _winnerCrest, _victoryTypeLabel, _reasonLabel, _winnerLabel,
              _defeatBackdrop, _victoryTypeAudio)

void VictoryHeader::ShowResult(const QuorvelEngine::Player* winner, VictoryType type, bool hasWon) {
    const VictoryTypeBanner& banner =
        _victoryTypeBanners[_victoryTypeBanners.contains(type) ? type : VictoryType::None];
    _victoryTypeLabel->SetText(banner.Text);
    _reasonLabel->SetText(banner.Text);
    _emblem->SetSprite(banner.Emblem);
    _backdrop->SetSprite(hasWon ? banner.Backdrop : _defeatBackdrop);
    PlayVictoryTypeAudio(banner);
    for (Vantle::SceneObject* object : _onlyInVictory) object->SetActive(hasWon);
    for (Vantle::SceneObject* object : _onlyInDefeat) object->SetActive(!hasWon);

    _banner->Transform().SetLocalScale({});
    Vantle::Tween::To(_banner, 0.3f).Scale(1).Delay(0.7f).Ease(Vantle::EaseType::BackOut);
    _winner->SetActive(winner != nullptr);
    if (winner) ShowWinner(*winner);
}

void VictoryHeader::PlayVictoryTypeAudio(const VictoryTypeBanner& banner) const {
    _victoryTypeAudio.PlayOneShot(1, "Victory", float(banner.AudioParameter));
}

void VictoryHeader::ShowWinner(const QuorvelEngine::Player& winner) const {
    _winnerFigure->Play(winner.Creature()->CombatAtlasName() + "-idle");
    if (const auto* clan = ClanOf(winner)) _winnerCrest->SetSprite(clan->ClanShieldSpriteName);
    _winnerLabel->SetText(StringTable::Text("VICTORY_SCREEN_WINNER", HeroNameOf(winner)));
}

}  // namespace Veskaran::QuorvelVantle
