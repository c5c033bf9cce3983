#include "client/hud/notices/banners/FallNotice.h"

#include <utility>

#include "assets/CardAssets.h"
#include "assets/GameDatabaseLookups.h"
#include "client/board/MapController.h"
#include "client/board/camera/MapCameraController.h"
#include "client/hud/notices/NoticeWords.h"
#include "client/hud/shelf/Foreground.h"
#include "client/hud/shelf/HudQueries.h"
#include "client/match/GameController.h"
#include "client/ui/UILabel.h"
#include "common/text/LetterCase.h"
#include "common/text/Text.h"
#include "engine/cards/Card.h"
#include "engine/core/BaseGame.h"
#include "engine/core/TurnManager.h"
#include "engine/core/players/Player.h"
#include "engine/creatures/Creature.h"
#include "engine/creatures/Hero.h"
#include "engine/creatures/stats/CreatureStats.h"
#include "localisation/StringTable.h"

namespace Veskaran::QuorvelVantle {

using namespace QuorvelEngine;
using VantleCommon::StringTable;

SAVED_MEMBERS(FallNotice, Cause, Loss, Homecoming, ShowTime, FadeTime, Audio)

namespace {

bool IsPeril(CreatureHealthChangeSource source) {
    return source == CreatureHealthChangeSource::Peril || source == CreatureHealthChangeSource::PalacePeril;
}

// Empty where there is nothing to say.
std::string CauseOf(const Creature& fallen) {
    const CreatureStats& stats = *fallen.CreatureStats();
    const StringTable& texts = *StringTable::Instance();
    // A player whose hero is beaten with hearts left wants to know why he fell all the same.
    const bool isRouted = stats.HealthChangeSource() == CreatureHealthChangeSource::Routed;
    const Creature* killer = isRouted || stats.Killer() == &fallen ? nullptr : stats.Killer();
    if (const auto* card = GetCardAsset(stats.KillingCard()))
        return texts.FormatSentence(
            IsPeril(stats.HealthChangeSource()) ? StringTable::Text("UI_FALL_BY_PERIL", card->LocalizedName())
            : killer ? StringTable::Text("UI_FALL_BY_CARD", NameInSentence(*killer), card->LocalizedName())
                     : StringTable::Text("UI_FALL_BY", card->LocalizedName()));
    if (killer)
        return texts.FormatSentence(StringTable::Text(
            killer->CreatureStats()->IsDead() ? "UI_FALL_TOGETHER" : "UI_FALL_BY", NameInSentence(*killer)));
    const std::string key = "UI_FALL_" + Common::ToUpper(NameOf(stats.HealthChangeSource()));
    return texts.HasText(key) ? StringTable::Text(key) : "";
}

// All the Prestige that the fall costs. A fighter who takes his killer along pays for that, too.
int PrestigeLostBy(const Creature& fallen) {
    const CreatureStats& stats = *fallen.CreatureStats();
    const Creature* killer = stats.Killer();
    const bool fallTogether = killer && killer != &fallen && killer->CreatureStats()->IsDead();
    return -stats.Toll.Prestige - (fallTogether ? killer->CreatureStats()->Toll.KillersPrestige : 0);
}

void ShowLine(UILabel& label, const std::string& text) {
    label.SceneObject().SetActive(!text.empty());
    label.SetText(text);
}

}  // namespace

void FallNotice::OnWake() {
    _messageRegister.Add<Creature::Message::DeathBegin>(this, &FallNotice::OnDeathBegin);
    _messageRegister.Add<Hero::Message::Respawn>(this, &FallNotice::OnRespawn);
    _messageRegister.Add<Creature::Message::DeathEnd>(this, &FallNotice::OnDeathEnd);
}

void FallNotice::OnDeathBegin(Creature* creature) {
    if (creature != Hud::LocalCreature()) return;
    const bool ownTurn = BaseGame::Instance()->LocalPlayer()->IsOnTurn();
    ShowLine(*Cause, CauseOf(*creature));
    _lostPrestige = PrestigeLostBy(*creature);
    ShowLine(*Homecoming, StringTable::Text(ownTurn ? "UI_FALL_HOME_ENDS_TURN" : "UI_FALL_HOME"));
    _isDue = true;
}

// The camera goes to the hero's tile. If it followed a hero who fell in a fight, it would go to where his
// figure still is.
void FallNotice::OnRespawn(Hero* hero) {
    if (hero->Creature() == Hud::LocalCreature() && _floor)
        MapCameraController::Instance()->LookAt(
            MapController::Instance()->GetWorldPos(hero->Creature()->MapPos()));
}

// In the hero's own turn, the end of the turn waits anyway. Online, nobody waits for what another is reading.
void FallNotice::OnDeathEnd(Creature* creature, TransactionPtr transaction) {
    const BaseGame& game = *BaseGame::Instance();
    if (creature == Hud::LocalCreature() && _floor && game.IsSingleplayer() &&
        !game.LocalPlayer()->IsOnTurn())
        _death.Hold(std::move(transaction));
}

void FallNotice::OnUpdate() {
    // A hero who falls with the King has no home to wake in: the end of the match tells of both.
    if (IsUp(Foreground::End)) _isDue = false;
    if (!_isDue || IsUp(Foreground::OverBoard)) return;
    _isDue = false;
    const CreatureStats& stats = *Hud::LocalCreature()->CreatureStats();
    std::vector<std::string> price;
    if (_lostPrestige > 0) price.push_back(StringTable::Text("UI_FALL_LOSS", _lostPrestige));
    if (stats.Toll.Rot > 0) price.push_back(StringTable::Text("UI_FALL_ROT", stats.Toll.Rot));
    // Of a Bane, everybody knows that it feeds on the dead.
    if (stats.Toll.KillersHealth > 0 && !stats.Killer()->IsBane())
        price.push_back(StringTable::Instance()->FormatSentence(
            StringTable::Text("UI_FALL_FEEDS", NameInSentence(*stats.Killer()))));
    ShowLine(*Loss, Common::Join(" ", price));
    StartRoutine(Show());
}

Vantle::Routine FallNotice::Show() {
    MapCameraController& camera = *MapCameraController::Instance();
    const bool wasFollowing = camera.FollowsGameplay();
    _floor = GameController::Instance()->Floor.Take();
    GameController::Instance()->GiveMoment(ShowTime);
    camera.FollowCreature(Hud::LocalCreature());
    Audio.PlayOneShot();
    SceneObject().Notify("OnShow", Vantle::Reach::Below);
    co_await Vantle::Seconds(ShowTime);

    SceneObject().Notify("OnHide", Vantle::Reach::Below);
    co_await Vantle::Seconds(FadeTime);
    _floor.Release();
    if (wasFollowing && BaseGame::HasInstance())
        camera.FollowCreature(BaseGame::Instance()->TurnManager()->CurrentCreature());
    _death.Complete();
}

}  // namespace Veskaran::QuorvelVantle
