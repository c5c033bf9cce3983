/*
 * Fills the tooltips of creatures from the creature that the pointed object stands for.
 * CreatureToolTip::Show finds it, writes the shared labels, lets the subclass add its own in
 * FillIn and only then opens the panel. While it is open, the OnUpdate methods compare remembered
 * values, such as the body, the spirit stones or the string ids, with the present ones; on a
 * change they refill what depends on them and call KeepPivot.
 */
#include "client/hud/tooltips/CreatureToolTips.h"

#include "assets/BuffAssets.h"
#include "assets/CreatureAssets.h"
#include "assets/GameDatabaseLookups.h"
#include "assets/LoadoutItemAsset.h"
#include "client/creatures/KingController.h"
#include "client/hud/notices/prestige/UIBountyBadgeController.h"
#include "client/hud/shelf/HudQueries.h"
#include "client/hud/shelf/UIHeartDisplayPanel.h"
#include "client/hud/tooltips/Names.h"
#include "client/hud/tooltips/StatLabel.h"
#include "client/hud/tooltips/ToolTipURLController.h"
#include "client/input/InputController.h"
#include "client/match/CostlyStrike.h"
#include "client/ui/UILabel.h"
#include "client/ui/tooltips/ToolTipController.h"
#include "common/logging/Log.h"
#include "data/GameDatabase.h"
#include "engine/core/BaseGame.h"
#include "engine/core/GameConfig.h"
#include "engine/core/players/Player.h"
#include "engine/creatures/Hero.h"
#include "engine/creatures/loadout/LoadoutItem.h"
#include "engine/creatures/stats/CreatureStats.h"
#include "engine/effects/kinds/Bounty.h"
#include "engine/king/KingsDeclarationManager.h"
#include "engine/king/KingsGuard.h"
#include "localisation/StringTable.h"
#include "stage/ui/UISprite.h"

namespace Veskaran::QuorvelVantle {

using namespace QuorvelEngine;
using VantleCommon::StringTable;

SAVED_MEMBERS_OF(CreatureToolTip, ToolTip, HeadingLabel, BodyLabel, OddsLabel, ClickLabel, Portrait, Hearts)
SAVED_MEMBERS_OF(HeroToolTip, CreatureToolTip, PlayerNameLabel, SpiritStonesLabel, BountyLabel, StartLabel,
                 SpiritStoneSprites, BountyBadgeController)
SAVED_MEMBERS_OF(KingsGuardToolTip, CreatureToolTip, HostileStatusLabel, MissionLabel)
SAVED_MEMBERS_OF(PortraitToolTip, GenericToolTip, PlayerNameLabel)

namespace {

// Null for a creature on the board that the local player can't see.
Creature* CreatureAt(const Vantle::SceneObject& source) {
    // An object that stands for a creature off the board comes first and decides alone, without a
    // check of visibility. It may answer null.
    if (const auto* shown = source.ComponentAbove<IShowsCreature>()) return shown->ShownCreature();
    const auto* view = source.ComponentAbove<CreatureController>();
    return view && view->Creature()->IsVisibleToLocalPlayer() ? view->Creature() : nullptr;
}

// The hero's first Gold, and the item that brought him more than others have: before anybody has done much,
// they ask why.
std::string WhatHeBeganWith(const Hero& hero) {
    std::string text = StringTable::Text("TOOLTIP_HERO_START", hero.HeroConfig()->InitialGold);
    for (const LoadoutItem* item : hero.Creature()->LoadoutItems()) {
        const auto* asset = GameDatabase::Lookup<LoadoutItemAsset>(item->AssetId);
        // An item counts if at least one of its effects is Instant. Each such item adds a line
        // with its name and description, and the others add nothing.
        if (asset &&
            std::ranges::count(item->Effects, LoadoutItemEffectType::Instant, &LoadoutItemEffect::Type) > 0)
            text += "\n" + StringTable::Text("TOOLTIP_HERO_START_ITEM", asset->LocalizedName(),
                                             StringTable::TextOrItself(asset->Description));
    }
    return text;
}

// Without a player, or with an empty name, the whole label is switched off.
void ShowPlayerName(UILabel& label, const Player* player) {
    label.SetPlayerText(player ? WhoPlays(*player) : "");
    label.SceneObject().SetActive(!label.Text().empty());
}

}  // namespace

// Returns false without touching a label or _creature if there is no creature or its asset is
// unknown. Otherwise _creature is set before the labels, as SetupHearts and the FillIn methods
// read it.
bool CreatureToolTip::Show(ToolTipController& controller) {
    Creature* creature = CreatureAt(controller.SceneObject());
    if (!creature) return false;
    const auto* asset = GameDatabase::Lookup<CreatureAsset>(creature->AssetId());
    if (!asset) {
        Log::Error("CreatureToolTip.Show() - _creatureAsset not found.\n_creature: {0}",
                   creature->ToString());
        return false;
    }
    _creature = creature;
    controller.HeadingText = asset->LocalizedName();
    Fill(HeadingLabel, asset->NameStringTableId());
    Fill(BodyLabel, asset->ToolTipBodyText);
    const Player* player = BaseGame::Instance()->LocalPlayer();
    // Odds need a local player who has a creature; without one, the label stays blank.
    const std::string odds = player && player->Creature() ? OddsOfAttack(*player, *creature) : "";
    Fill(OddsLabel, odds.empty() ? "" : StringTable::Text("TOOLTIP_ATTACK_ODDS", odds));
    const bool isOffTheBoard = controller.SceneObject().ComponentAbove<IShowsCreature>();
    // Blank for a creature on the board itself. Off the board, a visible creature gets the way to
    // find it and a concealed one a note that it is hidden; one that is neither gets nothing.
    Fill(ClickLabel, !isOffTheBoard                         ? ""
                     : creature->IsVisibleToLocalPlayer()   ? WayToFind()
                     : creature->IsConcealedToLocalPlayer() ? "TOOLTIP_CREATURE_HIDDEN"
                                                            : "");
    Portrait->SetSprite(creature->PortraitSpriteName());
    StatLabel::FollowAll(SceneObject(), creature);
    SetupHearts();
    // After the labels above, since FillIn reads them: HeroToolTip asks whether OddsLabel is
    // empty, and KingToolTip builds on the text of BodyLabel. Before ToolTip::Show, so that the
    // added texts count towards the size of the panel.
    FillIn();
    return ToolTip::Show(controller);
}

// The row is as large as its hearts, for the table to centre it.
void CreatureToolTip::SetupHearts() {
    // Remembered for OnUpdate, which sets the row up anew when the body differs from it.
    _body = _creature->CreatureStats()->Body();
    Hearts->SetupHearts(_creature->CreatureStats());
    const Vantle::Vector2 size = Hearts->Size(), step = Hearts->HeartOffset;
    Hearts->SceneObject().Component<Vantle::UIWidget>()->SetSize(size);
    // The container is moved half a step inwards from the upper left corner of the row. With a
    // size of 100 by 40 and a step of 20 by 20, the corner is at (-50, 20) and the container at
    // (-40, 10).
    Hearts->HeartContainer->SetLocalPosition({(step.x - size.x) / 2, (size.y - step.y) / 2, 0});
}

void CreatureToolTip::OnUpdate() {
    ToolTip::OnUpdate();
    if (!_creature || !BaseGame::Instance()) return;
    // With the same body, the hearts in place only need new states. Another body means another
    // row, which is set up and measured again, and as that can change the size of the panel, its
    // pivot has to be kept.
    if (_body == _creature->CreatureStats()->Body()) return Hearts->UpdateHearts(_creature->CreatureStats());
    SetupHearts();
    KeepPivot();
}

void HeroToolTip::FillIn() {
    const Hero* hero = _creature->Hero();
    if (!hero) return;
    ShowPlayerName(*PlayerNameLabel, hero->Player());
    // Only in round 0, and only if no odds are shown. CreatureToolTip::Show has written OddsLabel
    // by then.
    const bool tellsStart = BaseGame::Instance()->RoundIndex() == 0 && OddsLabel->Text().empty();
    Fill(StartLabel, tellsStart ? WhatHeBeganWith(*hero) : "");
    UpdateSpiritStones(_creature->CreatureStats()->SpiritStones());
    UpdateBountyBadge(*hero);
}

void HeroToolTip::OnUpdate() {
    CreatureToolTip::OnUpdate();
    if (!_creature || !_creature->Hero()) return;
    // UpdateSpiritStones remembers the count, while the badge itself knows the level it shows. If
    // either is out of date, everything in FillIn is written again.
    if (_spiritStones == _creature->CreatureStats()->SpiritStones() &&
        BountyBadgeController->Level() == UIBountyBadgeController::LevelOf(*_creature->Hero()))
        return;
    FillIn();
    KeepPivot();
}

void HeroToolTip::UpdateSpiritStones(int count) {
    _spiritStones = count;
    // With five sprites, a count of 3 lights slots 0 to 2 and leaves the label blank; a count of 7
    // lights all five, and the label says 7.
    for (int slot = 0; const auto& sprite : SpiritStoneSprites)
        sprite->SceneObject().SetActive(slot++ < count);
    Fill(SpiritStonesLabel, count > std::ssize(SpiritStoneSprites) ? std::to_string(count) : "");
}

void HeroToolTip::UpdateBountyBadge(const Hero& hero) {
    const BountyLevel level = UIBountyBadgeController::LevelOf(hero);
    const BuffAsset* buff = GetBountyLevelBuffAsset(level);
    BountyBadgeController->UpdateBounty(level);
    const GameConfig& config = *BaseGame::Instance()->Config();
    // The rewards grow with the level: at a level of value 2 and a BountyGold of 5, the text names
    // 10 Gold. A level without a buff or without a tooltip for it leaves the label blank.
    Fill(BountyLabel,
         buff && buff->ToolTipAsset()
             ? StringTable::Text("TOOLTIP_HERO_BOUNTY",
                                 StringTable::TextOrItself(buff->ToolTipAsset()->HeadingText),
                                 int(level) * config.BountyPrestige, int(level) * config.BountyGold)
             : "");
}

// The King is revealed only once the tooltip has its creature, and only with mouse and keyboard.
// The controller is remembered so that Hide can take back this very reveal.
bool KingToolTip::Show(ToolTipController& controller) {
    if (!CreatureToolTip::Show(controller)) return false;
    if (VantleCommon::InputController::Instance()->IsMouseAndKeyboard())
        _kingController = controller.SceneObject().Component<KingController>();
    if (_kingController) _kingController->RevealKing(KingRevealReason::Tooltip);
    return true;
}

void KingToolTip::FillIn() {
    // The usual warning would only frighten whoever has the stones.
    const bool canBanish =
        BaseGame::Instance()->LocalPlayer()->Creature()->HasActiveStatus(SpecialStatusType::SpiritWalker);
    // Show has just put the usual body into BodyLabel, so its text can serve as the beginning.
    // This holds because FillIn runs once per showing here: no OnUpdate of this class or its base
    // calls it again, which would add the law a second time.
    std::string text = canBanish ? StringTable::Text("TOOLTIP_KING_BANISH") : BodyLabel->Text();
    // A declaration that is over is told, too, since it has ended the law before it.
    if (const auto* declaration = BaseGame::Instance()->KingsDecManager()->ChosenDeclaration())
        text += "\n\n" + Hud::LawText(*declaration);
    Fill(BodyLabel, text);
}

void KingToolTip::Hide() {
    // The field is emptied as it is read, so that a second Hide does nothing and a tooltip that
    // revealed nobody hides nobody.
    if (KingController* king = std::exchange(_kingController, nullptr))
        king->HideKing(KingRevealReason::Tooltip);
}

// The order is the precedence: martial law hides night maneuvers, and these hide the defence of
// the palace.
std::string_view KingsGuardToolTip::GetMissionStringTableId() const {
    const auto* guard = dynamic_cast<const KingsGuard*>(_creature);
    if (!guard) return "";
    if (guard->MartialLaw()) return "TOOLTIP_KG_MARTIALLAW";
    if (guard->NightManeuversActive()) return "TOOLTIP_KG_NIGHTMANEUVERS";
    return guard->PatrolType() == PatrolType::Palace ? "TOOLTIP_KG_DEFENDINGPALACE" : "";
}

// An active bounty on the local hero comes first, whatever the guard does. Night maneuvers make
// the guard hostile even if there is no local player to ask about.
std::string_view KingsGuardToolTip::GetHostileStatusStringTableId() const {
    const auto* guard = dynamic_cast<const KingsGuard*>(_creature);
    const Player* local = BaseGame::Instance() ? BaseGame::Instance()->LocalPlayer() : nullptr;
    if (local && local->Hero()->Bounty()->IsActive()) return "TOOLTIP_KG_HUNTING";
    const bool isHostile =
        guard && (guard->NightManeuversActive() || (local && guard->IsHostileTo(local->Hero()->Creature())));
    return isHostile ? "TOOLTIP_KG_HOSTILE" : "TOOLTIP_KG_NEUTRAL";
}

void KingsGuardToolTip::FillIn() {
    // The ids are kept as they are written, for OnUpdate to compare. They are views of string
    // literals, so they stay valid, and they are compared by content.
    Fill(MissionLabel, _missionStringTableId = GetMissionStringTableId());
    Fill(HostileStatusLabel, _hostileStatusStringTableId = GetHostileStatusStringTableId());
}

void KingsGuardToolTip::OnUpdate() {
    CreatureToolTip::OnUpdate();
    if (!_creature || !BaseGame::Instance()) return;
    // Polled on each update, so that a bounty or a change of orders shows while the tooltip is
    // open.
    if (_missionStringTableId == GetMissionStringTableId() &&
        _hostileStatusStringTableId == GetHostileStatusStringTableId())
        return;
    FillIn();
    KeepPivot();
}

// Without a creature the texts of the portrait still show, just without a name; the same goes for
// one whose turns no player takes. A creature that takes no turns at all gets no tooltip.
bool PortraitToolTip::Show(ToolTipController& controller) {
    const Creature* creature = CreatureAt(controller.SceneObject());
    if (creature && !creature->TurnTaker()) return false;
    ShowPlayerName(*PlayerNameLabel, creature ? creature->TurnTaker()->AsPlayer() : nullptr);
    return GenericToolTip::Show(controller);
}

}  // namespace Veskaran::QuorvelVantle
