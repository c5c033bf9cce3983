#include "client/hud/encounters/fights/FighterWidgets.h"

#include <algorithm>
#include <utility>

#include "assets/CreatureAssets.h"
#include "client/creatures/HeroNameLabel.h"
#include "client/hud/cards/CardSurroundings.h"
#include "client/hud/cards/counters/SmallWidgets.h"
#include "client/hud/notices/banners/PlayerIdPanel.h"
#include "client/hud/shelf/UIHeartDisplayPanel.h"
#include "client/input/InputController.h"
#include "client/input/UIControllerIcon.h"
#include "client/ui/UILabel.h"
#include "client/ui/widgets/WidgetUtilities.h"
#include "data/GameDatabase.h"
#include "engine/cards/Card.h"
#include "engine/cards/CardRuleEnums.h"
#include "engine/combat/Combat.h"
#include "engine/combat/CombatEnums.h"
#include "engine/combat/CombatResult.h"
#include "engine/combat/DiceRollConfig.h"
#include "engine/combat/DiceRollResolver.h"
#include "engine/combat/DiceSymbol.h"
#include "engine/core/BaseGame.h"
#include "engine/core/players/Player.h"
#include "engine/creatures/Creature.h"
#include "engine/creatures/Hero.h"
#include "engine/creatures/stats/CreatureStats.h"
#include "localisation/StringTable.h"
#include "net/rooms/NetworkPlayer.h"
#include "net/session/MultiplayerService.h"
#include "stage/ui/UISprite.h"
#include "stage/ui/events/UIEvents.h"

namespace Veskaran::QuorvelVantle {

using namespace QuorvelEngine;
using VantleCommon::StringTable;

namespace {

const char* RoleKey(const Creature& creature) {
    const Combat& combat = *BaseGame::Instance()->Combat();
    if (!combat.InCombat()) return "PERIL_ROLE_CHALLENGER";
    return combat.IsAttacker(&creature) ? "COMBAT_ROLE_ATTACKER" : "COMBAT_ROLE_DEFENDER";
}

// Whether a die is special only when it is rolled. The reverse is no reason not to burn it.
bool IsOnlyRolled(DiceResolution rolled, DiceResolution burnt) {
    const bool isPlain = rolled == DiceResolution::Hit || rolled == DiceResolution::Block;
    return rolled != burnt && rolled != DiceResolution::Miss && (!isPlain || burnt == DiceResolution::Miss);
}

// What the first die with the symbol does.
std::string MeaningOf(DiceSymbol symbol, DiceRollResolver rules) {
    static constexpr const char* Keys[] = {
        "COMBAT_LEGEND_HIT",  "COMBAT_LEGEND_PIERCE", "COMBAT_LEGEND_MISS",    "COMBAT_LEGEND_BLOCK",
        "COMBAT_LEGEND_MISS", "COMBAT_LEGEND_STOLEN", "COMBAT_LEGEND_REFLECT", "COMBAT_LEGEND_POISON"};
    constexpr int MostLimited = 10;
    const auto explodesAs = [symbol](DiceRollResolver pool, RollResolveType type) {
        return pool.ResolveExplode(pool.ResolveSymbol(symbol, type)) > 0;
    };
    const bool explodes = explodesAs(rules, RollResolveType::Rolled);
    const bool explodesBurnt = explodesAs(rules, RollResolveType::Burned);
    DiceRollResolver untouched = rules;
    const SymbolResolutionData burnt = untouched.ResolveSymbol(symbol, RollResolveType::Burned);
    const SymbolResolutionData die = rules.ResolveSymbol(symbol, RollResolveType::Rolled);
    int times = 1;
    while (times <= MostLimited &&
           rules.ResolveSymbol(symbol, RollResolveType::Rolled).Resolution == die.Resolution)
        ++times;

    std::string meaning = StringTable::Text(Keys[size_t(die.Resolution)]);
    if (times <= MostLimited) meaning = StringTable::Text("COMBAT_LEGEND_AT_FIRST", meaning, times);
    if (explodes)
        meaning = StringTable::Text(
            explodesBurnt ? "COMBAT_LEGEND_EXPLODES" : "COMBAT_LEGEND_EXPLODES_ROLLED", meaning);
    // The mark of the footnote.
    if (IsOnlyRolled(die.Resolution, burnt.Resolution) && !meaning.ends_with('*')) meaning += '*';
    return meaning;
}

}  // namespace

void FighterWidget::OnNotice(const Vantle::Notice& notice) {
    if (const auto* info = notice.Argument<BattleablePanelInfo>()) {
        _creature = info->Creature;
        Introduce(*info);
    } else if (notice == "OnHide") {
        _creature = nullptr;
    }
}

void FighterWidget::OnUpdate() {
    if (_creature) Follow(*_creature);
}

SAVED_MEMBERS(FighterPlate, _portrait, _role, _hearts, _playerId)

void FighterPlate::OnNotice(const Vantle::Notice& notice) {
    FighterWidget::OnNotice(notice);
    if (notice == "OnRescued") _isRescued = true;
}

void FighterPlate::Introduce(const BattleablePanelInfo& info) {
    _isRescued = false;
    CreatureStats* stats = info.Creature->CreatureStats();
    _portrait->SetSprite(info.Creature->PortraitSpriteName());
    _role->SetText(RoleKey(*info.Creature));
    SceneObject().ComponentBelow<HeroNameLabel>()->Show(*info.Creature);
    _hearts->SetupHearts(stats);

    const Player* seat = info.Creature->Hero() ? info.Creature->Hero()->Player() : nullptr;
    const VantleCommon::NetworkPlayerPtr person = seat ? MultiplayerService::PersonOf(*seat) : nullptr;
    _playerId->SceneObject().SetActive(person != nullptr);
    if (person) _playerId->UpdateProfile(person->Name(), person->Profile);
}

void FighterPlate::Follow(const Creature& creature) {
    const Combat& combat = *BaseGame::Instance()->Combat();
    if (combat.CombatState() != CombatState::Resolution) return;
    const int taken = _isRescued ? 0 : combat.Result()->GetDamageTaken(&creature);
    _hearts->ShowHealth(creature.CreatureStats()->Health() - taken);
}

SAVED_MEMBERS(SymbolLegend, _heading, _footnote, _meanings, _opponentsPlaces, _turnButton)

void SymbolLegend::OnWake() {
    _turnButton->OnClick.Add(this, &SymbolLegend::Turn);
    _fontSize = _meanings.front()->FontSize();
}

void SymbolLegend::Introduce(const BattleablePanelInfo& info) {
    _phase = info.Phase;
    SceneObject().ComponentBelow<UIDayNightDialSetter>()->SetPhase(_phase);
    _heading->SetPlayerText(PageOf(*info.Creature).Heading);
    for (UILabel* meaning : _meanings) meaning->SetText("");
    _footnote->SceneObject().SetActive(false);
    _pages.clear();
    _shownPage = -1;
    _isTurned = false;
    _restingPoint = Vantle::UIEvents::LastPosition();
}

SymbolLegend::Page SymbolLegend::PageOf(const Creature& fighter) const {
    const char* heading = _phase == PhaseType::Day ? "COMBAT_LEGEND_DAY" : "COMBAT_LEGEND_NIGHT";
    Page page{
        StringTable::Text(heading, GameDatabase::Lookup<CreatureAsset>(fighter.AssetId())->LocalizedName())};
    if (const DiceRollConfig* pool = fighter.CurrentDiceRollConfig())
        for (size_t symbol = 0; symbol < _meanings.size(); ++symbol)
            page.Meanings.push_back(MeaningOf(DiceSymbol(symbol), *pool->RollResolver()));
    return page;
}

// The pointer may still lie there from the click that began the fight, and a hand is never quite still.
bool SymbolLegend::IsOpponentAskedFor() {
    constexpr float Tremble = 24;  // pixels
    if (VantleCommon::InputController::Instance()->IsController()) return _isTurned;
    if (_restingPoint && Distance(*_restingPoint, Vantle::UIEvents::LastPosition()) > Tremble)
        _restingPoint.reset();
    return !_restingPoint && std::ranges::any_of(_opponentsPlaces, [](const Vantle::UIWidget* place) {
        return place->LocalBounds().Contains(Vantle::UIEvents::PointOn(place->Transform()).AddZ(0));
    });
}

void SymbolLegend::Follow(const Creature& creature) {
    if (_pages.empty()) {
        const auto* opponent =
            dynamic_cast<const Creature*>(BaseGame::Instance()->Combat()->GetOpponent(&creature));
        if (!opponent || !creature.CurrentDiceRollConfig() || !opponent->CurrentDiceRollConfig()) return;
        _pages = {PageOf(creature), PageOf(*opponent)};
    }
    const int page = IsOpponentAskedFor();
    if (std::exchange(_shownPage, page) == page) return;
    _heading->SetPlayerText(_pages[page].Heading);
    for (size_t symbol = 0; symbol < _meanings.size(); ++symbol)
        _meanings[symbol]->SetText(_pages[page].Meanings[symbol]);
    SetCommonFontSize(std::vector<Vantle::UIText*>(_meanings.begin(), _meanings.end()), _fontSize);
    _footnote->SceneObject().SetActive(std::ranges::any_of(
        _pages[page].Meanings, [](const std::string& meaning) { return meaning.ends_with('*'); }));
}

SAVED_MEMBERS(FighterWarning, Danger, Mark, WayOut)

namespace {

bool ThrowsHitsBack(const Creature& creature) {
    const DiceRollConfig* pool = creature.CurrentDiceRollConfig();
    if (!pool) return false;
    DiceRollResolver rules = *pool->RollResolver();
    return rules.ResolveSymbol(DiceSymbol::Shield, RollResolveType::Rolled).Resolution ==
           DiceResolution::Reflect;
}

// A hero without Prestige has none to lose.
bool CostsPrestige(const Creature& creature) {
    const Player* player = BaseGame::Instance()->LocalPlayer();
    const Creature* hero = player ? player->Creature() : nullptr;
    return creature.IsKingsGuard() && hero && hero->IsInCombat() && hero->CreatureStats()->Prestige() > 0;
}

// A die that is burnt to a Shield can't hit any more, unless those that lie there already are enough.
bool CanSpare(const Creature& opponent) {
    const Player& player = CardSurroundings::LocalPlayer();
    const DiceRollConfig* dice = player.Creature()->CurrentDiceRollConfig();
    if (dice && std::ssize(dice->RollResolver()->HitResults()) >= opponent.CreatureStats()->Health())
        return false;
    const Combat& combat = *BaseGame::Instance()->Combat();
    return CardSurroundings::IsBurningAllowed(CardBurnContext::Battle) &&
           !combat.WasAmbushed(player.Creature()) &&
           std::ranges::any_of(player.Cards(),
                               [](const Card* card) { return card->Symbol() == DiceSymbol::Shield; });
}

}  // namespace

bool FighterWarning::Threatens(const Creature& creature) const {
    return Danger == Kind::Reflects ? ThrowsHitsBack(creature) : CostsPrestige(creature);
}

void FighterWarning::Follow(const Creature& creature) {
    const CombatState state = BaseGame::Instance()->Combat()->CombatState();
    // By now it is too late to spare the fighter, and what becomes of him is written there.
    if (state >= CombatState::Resolution && Danger == Kind::CostsPrestige) Mark->SetActive(false);
    if (state >= CombatState::DiceRolling) return;
    Mark->SetActive(Threatens(creature));
    const bool hasWayOut = !WayOut.empty() && Mark->ActiveSelf() && CanSpare(creature);
    for (Vantle::SceneObject* part : WayOut) part->SetActive(hasWayOut);
}

}  // namespace Veskaran::QuorvelVantle
