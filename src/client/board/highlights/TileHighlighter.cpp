#include "client/board/highlights/TileHighlighter.h"

#include "assets/BoardAssets.h"
#include "assets/GameDatabaseLookups.h"
#include "client/board/BoardMarkers.h"
#include "client/board/MapController.h"
#include "client/board/highlights/PerimeterLine.h"
#include "client/board/tiles/TileController.h"
#include "client/match/LocalHero.h"
#include "engine/board/MapManager.h"
#include "engine/board/TileManager.h"
#include "engine/core/BaseGame.h"
#include "engine/creatures/Creature.h"
#include "engine/creatures/Hero.h"
#include "engine/creatures/StepPrice.h"
#include "engine/creatures/stats/CreatureStats.h"
#include "stage/render/Camera.h"
#include "stage/render/MeshRenderer.h"
#include "stage/tween/Tween.h"
#include "stage/ui/events/UIForwardEvents.h"

namespace Veskaran::QuorvelVantle {

using namespace QuorvelEngine;

namespace {

// A pulsing tile never goes out. It stays brighter while it is the one that the player means, or while he
// means none.
constexpr float PulseFloor = .4f, MeantPulseFloor = .75f;
// The glow below a foe lets his tile show behind him, and behind one's own hero.
constexpr float FoeGlow = .7f;

}  // namespace

SAVED_MEMBERS(TileHighlighter, PulseValidSelectedTiles, KingHeight, _tintPrefab, _perimeterLine, _pointer)

void TileHighlighter::InitSingletonInstance() {
    if (!BaseGame::HasInstance()) return Vantle::World::Destroy(*this);
    const MapController& map = *MapController::Instance();
    _grid = BaseGame::Instance()->MapManager()->HexGrid();
    _highlights.resize(size_t(_grid->PosToIndex(Pos::KingPos)) + 1);
    for (const Pos pos : _grid->Grid()) _perimeter.AddTile(pos, map.GetWorldPos(pos));
    ClearPerimeter();
}

std::optional<size_t> TileHighlighter::GetHighlightIndex(Pos pos) const {
    const int index = _grid ? _grid->PosToIndex(pos) : -1;
    return index >= 0 && index < std::ssize(_highlights) ? std::optional(size_t(index)) : std::nullopt;
}

const TileHighlight* TileHighlighter::GetHighlight(Pos pos) {
    const auto index = HasInstance() ? Instance()->GetHighlightIndex(pos) : std::nullopt;
    const Slot* slot = index ? &Instance()->_highlights[*index] : nullptr;
    return slot && slot->Highlight ? &*slot->Highlight : nullptr;
}

BoardHover TileHighlighter::HoverOver(const Tile& tile, const Creature* figure) {
    using Shows = BoardHover::Highlight;
    BoardHover hover;
    if (const Creature* local = LocalHero() ? LocalHero()->Creature() : nullptr) {
        hover.CanStep = tile.IsAdjacentTo(local->MapPos()) && local->CreatureStats()->ActionPoints() > 0;
        hover.IsGuardToSwapWith = figure && ChangesPlaces(*local, *figure);
    }
    hover.IsKing = figure && figure->IsKing();
    const TileHighlight* highlight = GetHighlight(tile.MapPos());
    if (!highlight) return hover;
    if (highlight->Type == TileHighlightType::Card)
        hover.Shows = highlight->State == TileHighlightState::Invalid ? Shows::InvalidCard : Shows::Card;
    else
        hover.Shows = highlight->Type == TileHighlightType::Combat ? Shows::Combat : Shows::Movement;
    return hover;
}

// Tints.

bool TileHighlighter::SetHighlights(const std::vector<TileHighlight>& highlights) {
    if (highlights.empty()) return false;
    for (Slot& slot : _highlights) slot.IsStale = true;
    for (const TileHighlight& highlight : highlights) SetHighlight(highlight);
    for (const Slot& slot : _highlights)
        if (slot.IsStale && slot.Highlight) ClearHighlight(slot.Highlight->Pos);
    ShowPointer();
    return true;
}

void TileHighlighter::SetMeantTile(const Tile* tile) {
    const Pos before = std::exchange(_meant, tile ? tile->MapPos() : Pos::InvalidPos);
    if (before == _meant) return;
    const bool concernsAll = before == Pos::InvalidPos || _meant == Pos::InvalidPos;
    for (Slot& slot : _highlights)
        if (slot.Highlight && (concernsAll || slot.Highlight->Pos == before || slot.Highlight->Pos == _meant))
            ShowTint(slot);
    ShowPointer();
}

bool TileHighlighter::IsPointedAt(Pos pos) {
    const TileHighlight* mark = pos == MeantTile() ? GetHighlight(pos) : nullptr;
    return mark && (mark->Type != TileHighlightType::Combat || pos == Pos::KingPos);
}

// The pointer hangs so low that it isn't taken for a mark on the tile behind, but over the King's head.
void TileHighlighter::ShowPointer() {
    constexpr float Height = .02f, Rise = .2f, RiseSeconds = .45f;
    const bool isShown = IsPointedAt(_meant);
    if (const Vantle::Camera* board = Vantle::Camera::Main(); isShown && board) {
        _pointer->Component<Vantle::UIForwardEvents>()->Target =
            &MapController::Instance()->GetTileController(_meant)->SceneObject();
        const Tile& tile = *BaseGame::Instance()->TileManager()->GetTile(_meant);
        const bool isKing = _meant == Pos::KingPos;
        const float aside = isKing ? 0 : StepAsideFromLocalHero(tile).value_or(0);
        _pointer->Transform().SetPosition(MapController::Instance()->GetWorldPos(_meant) +
                                          board->Transform().Right() * aside +
                                          Vantle::Vector3::Up * (isKing ? KingHeight : Height));
        _pointer->Transform().SetRotation(Vantle::Quaternion::LookRotation(-board->Transform().Forward()));
    }
    if (_pointer->ActiveSelf() == isShown) return;
    _pointer->SetActive(isShown);
    Vantle::Transform& model = *_pointer->Transform().Children().front();
    Vantle::Tween::StopAll(&model);
    model.SetLocalPosition({});
    if (isShown)
        Vantle::Tween::To(model, RiseSeconds)
            .LocalPosition(Vantle::Vector3::Up * Rise)
            .Ease(Vantle::EaseType::QuadInOut)
            .PingPong(Vantle::Tween::Endless);
}

void TileHighlighter::SetHighlight(const TileHighlight& highlight) {
    const auto index = GetHighlightIndex(highlight.Pos);
    if (!index) return;
    const Tile* tile = BaseGame::Instance()->TileManager()->GetTile(highlight.Pos);
    const bool isBesideHero = LocalHero() && tile && tile->IsAdjacentTo(LocalHero()->Creature()->MapPos());
    if (highlight.Type != TileHighlightType::Card && !isBesideHero) return;

    Slot& slot = _highlights[*index];
    slot.IsStale = false;
    if (std::exchange(slot.Highlight, highlight) != highlight) ShowTint(slot);
}

// A sheet lies over the tile, so that the scenery stays as it is and needn't be drawn again.
void TileHighlighter::ShowTint(Slot& slot, int legs) const {
    const TileHighlight& highlight = *slot.Highlight;
    const TileHighlightAsset* asset = GetTileHighlightAsset(
        IsPointedAt(highlight.Pos) && highlight.Pos == Pos::KingPos ? TileHighlightType::Movement
                                                                    : highlight.Type);
    TileController* view = MapController::Instance()->GetTileController(highlight.Pos);
    if (!asset || !view) return;
    if (!slot.Tint) {
        slot.Tint = _tintPrefab.Instantiate(&view->Transform());
        // The King's mark lies over those of the palace's tiles.
        if (highlight.Pos == Pos::KingPos)
            for (Vantle::Renderer* sheet : slot.Tint->ComponentsBelow<Vantle::Renderer>())
                ++sheet->Material().State.Queue;
    }
    slot.Tint->SetActive(true);

    const bool pulses = PulseValidSelectedTiles && highlight.State != TileHighlightState::Invalid;
    const auto ease = Parse<Vantle::EaseType>(pulses ? asset->PulseTweenEaseType : asset->TweenEaseType);
    for (Vantle::Renderer* sheet : slot.Tint->ComponentsBelow<Vantle::Renderer>()) {
        const Vantle::Color color = asset->GetColor(highlight.State);
        Vantle::Tween::StopAll(sheet);
        const bool isMeant = highlight.Pos == _meant;
        const float glow = isMeant ? 1 : highlight.Type == TileHighlightType::Combat ? FoeGlow : 0;
        const bool stepsBack = !isMeant && _meant != Pos::InvalidPos;
        const float faintest = !pulses ? 0 : stepsBack ? PulseFloor : MeantPulseFloor;
        sheet->Material().SetFloat("_Glow", glow);
        sheet->Material().SetColor("_HighlightColor", {color.r, color.g, color.b, faintest});
        Vantle::Tween::To(sheet, pulses ? asset->PulseTweenDuration : asset->TweenDuration)
            .MaterialColor("_HighlightColor", color, sheet->OwnMaterial())
            .Ease(ease.value_or(Vantle::EaseType::Linear))
            .PingPong(pulses ? Vantle::Tween::Endless : legs);
    }
}

void TileHighlighter::Remind() {
    constexpr int InOutIn = 3;
    for (Slot& slot : _highlights)
        if (slot.Highlight) ShowTint(slot, InOutIn);
}

void TileHighlighter::Clear(Slot& slot) {
    slot.Highlight.reset();
    if (slot.Tint) slot.Tint->SetActive(false);
}

void TileHighlighter::ClearHighlight(Pos pos) {
    if (const auto index = GetHighlightIndex(pos)) Clear(_highlights[*index]);
}

void TileHighlighter::ClearHighlights() {
    for (Slot& slot : _highlights) Clear(slot);
    ShowPointer();
}

// The outline.

void TileHighlighter::DrawPerimeter(const std::vector<TileHighlight>& highlights,
                                    const Vantle::Color& color) {
    _reach.clear();
    for (const TileHighlight& highlight : highlights)
        if (highlight.Type == TileHighlightType::Movement || highlight.Type == TileHighlightType::Combat)
            _reach.push_back(highlight.Pos);
    if (!_reach.empty() && LocalHero()) _reach.push_back(LocalHero()->Creature()->MapPos());
    DrawPerimeter(_reach, color);
}

void TileHighlighter::DrawPerimeter(const std::vector<Pos>& tilePositions, const Vantle::Color& color) {
    if (tilePositions != _outlined) {
        _outlined = tilePositions;
        _perimeterLine->SetLoop(_perimeter.Around(_outlined));
    }
    _perimeterLine->SetColor(color);
    _perimeterLine->SceneObject().SetActive(!_outlined.empty());
}

void TileHighlighter::ClearPerimeter() { _perimeterLine->SceneObject().SetActive(false); }

}  // namespace Veskaran::QuorvelVantle
