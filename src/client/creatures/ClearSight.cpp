/*
 * Finds out what stands between the camera and the things the player needs to see, and fades it.
 * Look gathers those things as points and casts rays at them from the camera; for whatever is in
 * the way it only sets a time to stay faint. OnLateUpdate counts these times down each frame and
 * moves the alphas after them, so looking can be rarer than fading. The figures' alphas are kept
 * here and fetched through AlphaOf, while the palace and the own hero's double are set directly.
 */
#include "client/creatures/ClearSight.h"

#include <algorithm>

#include "client/board/MapController.h"
#include "client/board/PalaceScenery.h"
#include "client/board/highlights/TileHighlighter.h"
#include "client/board/tiles/TileController.h"
#include "client/creatures/CoatFade.h"
#include "client/creatures/CreatureControllerManager.h"
#include "client/creatures/TargetOutlines.h"
#include "client/fx/GameplayTime.h"
#include "client/match/GameController.h"
#include "engine/board/Tile.h"
#include "engine/creatures/Creature.h"
#include "engine/creatures/Hero.h"
#include "stage/render/Camera.h"
#include "stage/render/models/ModelPicking.h"
#include "stage/render/models/ModelRenderer.h"
#include "vantle/math/Scalars.h"
#include "vantle/scene/World.h"

namespace Veskaran::QuorvelVantle {

using Vantle::Vector3;

SAVED_MEMBERS(ClearSight, Alpha, HeroAlpha, FadeSeconds, LookInterval, Patience)

namespace {

// From the legs to the head, as the camera sees the figure lean.
std::vector<Vector3> PointsOf(const CreatureController& figure, const Vantle::Camera& camera) {
    // The points must lean as the drawn figure does, or the rays would pass beside what the camera
    // shows.
    const Vantle::Matrix4 toWorld =
        Vantle::Leaning(figure.Figure().Transform().LocalToWorld(), camera.Transform().Rotation());
    std::vector<Vector3> points;
    for (const float height : {0.2f, 0.5f, 0.8f, 1.1f})
        points.push_back(toWorld.TransformPoint({0, height, 0}));
    return points;
}

bool IsOwn(const CreatureController& figure) {
    // Without a local hero, no figure counts as his own.
    return LocalHero() && figure.Creature() == LocalHero()->Creature();
}

}  // namespace

float ClearSight::AlphaOf(const CreatureController& figure) {
    // The King gets 1 even while he has an entry, so that his alpha isn't lowered twice.
    const Screen* screen = figure.Creature()->IsKing() ? nullptr : Find(figure);
    return screen ? screen->Alpha : 1;
}

bool ClearSight::IsFaint(const CreatureController& figure) {
    const Screen* screen = Find(figure);
    // Asks for the remaining time, not the alpha: a figure that is fading back in no longer counts
    // as faint.
    return screen && screen->FaintFor > 0;
}

const ClearSight::Screen* ClearSight::Find(const CreatureController& figure) {
    if (!HasInstance()) return nullptr;
    const std::vector<Screen>& figures = Instance()->_figures;
    const auto found =
        std::ranges::find_if(figures, [&](const Screen& each) { return each.Figure.Target() == &figure; });
    // Points into the vector, so it holds only until an entry is added or erased.
    return found == figures.end() ? nullptr : &*found;
}

void ClearSight::InitSingletonInstance() {
    _messageRegister.Add<GameController::Message::BoardCleared>(this, &ClearSight::OnBoardCleared);
}

void ClearSight::OnLateUpdate() {
    const float seconds = GameplayTime::GameplayDeltaTime();
    // The times may run below zero, since they are only compared with it.
    _palaceFaintFor -= seconds;
    _heroHiddenFor -= seconds;
    for (Screen& screen : _figures) screen.FaintFor -= seconds;
    _untilLook -= seconds;
    // Looking comes after the countdown, so a time renewed now is at its full Patience when the
    // alphas are set. With the defaults, something that hides a sight at each look is renewed long
    // before its 0.6 seconds are over.
    if (_untilLook <= 0) {
        _untilLook = LookInterval;
        Look();
    }
    // A full fade takes FadeSeconds whatever the Alpha: with 0.5 and 0.3 seconds, a frame of 0.03
    // seconds moves it by 0.05. Without a fade time, a step of 1 covers the whole range.
    const float step = FadeSeconds > 0 ? (1 - Alpha) * seconds / FadeSeconds : 1;
    for (Screen& screen : _figures)
        screen.Alpha = Vantle::MoveTowards(screen.Alpha, screen.FaintFor > 0 ? Alpha : 1, step);
    // An entry stays until its alpha is back at 1; dropped sooner, the figure would jump to full
    // alpha. Entries whose figure is gone are dropped at once.
    std::erase_if(_figures, [](const Screen& screen) {
        return !screen.Figure || (screen.FaintFor <= 0 && screen.Alpha == 1);
    });
    if (PalaceScenery::HasInstance()) PalaceScenery::Instance()->SetOpacity(_palaceFaintFor > 0 ? Alpha : 1);
    ShowOwnHero(seconds);
}

// Shows the own hero by a double, which is drawn in front of all that hides him. Where nobody hides him, the
// two look like one.
void ClearSight::ShowOwnHero(float seconds) {
    constexpr float BeforeAll = 4;
    CreatureController* own =
        LocalHero() ? CreatureControllerManager::ViewOf(LocalHero()->Creature()) : nullptr;
    const float step = FadeSeconds > 0 ? HeroAlpha * seconds / FadeSeconds : 1;
    _heroAlpha = Vantle::MoveTowards(_heroAlpha, own && _heroHiddenFor > 0 ? HeroAlpha : 0, step);
    // The double copies one model, so when the hero's model changes it is destroyed and, if still
    // needed, built anew below in the same frame.
    const bool isOld = _heroDouble && (!own || _heroDouble->ModelName() != own->Figure().ModelName());
    if (_heroDouble && (isOld || _heroAlpha == 0)) {
        Vantle::World::Destroy(_heroDouble->SceneObject());
        _heroDouble = nullptr;
    }
    if (!own || _heroAlpha == 0) return;
    if (!_heroDouble) {
        Vantle::SceneObject& object = Vantle::World::NewObject("Seen Through", &own->Figure().Transform());
        _heroDouble = &object.AddComponent<Vantle::ModelRenderer>(own->Figure().ModelName());
        _heroDouble->Lift = BeforeAll;
    }
    // Follows the hero's own alpha: at 0.5, a double at 0.6 is drawn at 0.3.
    _heroDouble->SetAlpha(_heroAlpha * own->LastActualAlpha());
    // The pose is taken over in each frame the double is shown, so that it moves with the figure.
    CoatFade::TakePose(*_heroDouble, own->Figure());
}

void ClearSight::Look() {
    const Vantle::Camera* camera = Vantle::Camera::Main();
    // Returning early leaves the times to run out, so whatever is still faint comes back by
    // itself.
    if (_isMatchDecided || !camera || !MapController::HasInstance() ||
        !CreatureControllerManager::HasInstance())
        return;
    const std::vector<Sight> sights = WhatMustBeSeen(*camera);
    if (sights.empty()) return;

    // One part that hides one sight is enough to make the whole palace faint.
    if (const Vantle::SceneObject* palace = MapController::Instance()->Palace())
        for (const auto* part : palace->ComponentsBelow<Vantle::ModelRenderer>())
            if (std::ranges::any_of(sights,
                                    [&](const Sight& sight) { return Hides(*part, sight, *camera); })) {
                _palaceFaintFor = Patience;
                break;
            }
    const auto ownHero = std::ranges::find_if(sights, &Sight::IsOwnHero);
    for (const auto& figure : CreatureControllerManager::Instance()->CreatureControllers()) {
        // A figure that can't be seen hides nothing, and fighters stay solid.
        if (figure->LastActualAlpha() == 0 || figure->Creature()->IsInCombat()) continue;
        // One hidden point of the own hero is enough to show his double, whereas a figure grows
        // faint only when half the points are hidden. With his four points, that is one against
        // two.
        if (!IsOwn(*figure) && ownHero != sights.end() &&
            HiddenPoints(figure->Figure(), *ownHero, *camera) > 0)
            _heroHiddenFor = Patience;
        if (!HidesAny(*figure, sights, *camera)) continue;
        auto screen = std::ranges::find_if(
            _figures, [&](const Screen& each) { return each.Figure.Target() == figure.Target(); });
        // insert returns the new entry's iterator, which stays valid where the old end would not.
        // The entry begins at alpha 1, so the fade starts from solid.
        if (screen == _figures.end()) screen = _figures.insert(screen, {figure});
        screen->FaintFor = Patience;
    }
}

std::vector<ClearSight::Sight> ClearSight::WhatMustBeSeen(const Vantle::Camera& camera) {
    std::vector<Sight> sights;
    // A creature without a tile, or one that is invisible itself, isn't worth clearing the view
    // for.
    for (const auto& figure : CreatureControllerManager::Instance()->CreatureControllers())
        if (figure->Creature()->GetTile() && figure->LastActualAlpha() > 0 &&
            (IsOwn(*figure) || IsTarget(*figure)))
            sights.push_back({figure->Transform().Position(), PointsOf(*figure, camera), IsOwn(*figure)});
    constexpr float Breadth = 0.25f;  // in tiles
    const MapController& map = *MapController::Instance();
    // The outer points lie a quarter of a tile to either side as the camera sees it. Of the three,
    // two must be hidden before the tile counts as hidden.
    const Vector3 aside = camera.Transform().Right() * (Breadth * map.GetTileSize().Width());
    for (const auto& view : map.TileControllers()) {
        const TileHighlight* mark = TileHighlighter::GetHighlight(view->Tile()->MapPos());
        if (!mark || mark->State == TileHighlightState::Invalid) continue;
        const Vector3 middle = map.GetWorldPos(view->Tile());
        sights.push_back({middle, {middle, middle + aside, middle - aside}});
        // The peril's sign is a sight of its own, with one point, so hiding it is enough even when
        // the tile is clear. Its Place is still the tile's middle, which exempts a figure standing
        // there.
        if (view->Tile()->HasPeril()) sights.push_back({middle, {view->GetPerilFlagTransform().Position()}});
    }
    return sights;
}

int ClearSight::HiddenPoints(const Vantle::ModelRenderer& model, const Sight& sight,
                             const Vantle::Camera& camera) {
    const Vector3 eye = camera.Transform().Position();
    return int(std::ranges::count_if(sight.Points, [&](const Vector3& point) {
        // A model behind the point also meets the ray, so only a hit nearer than the point counts.
        const auto distance =
            Vantle::Meet(model, {eye, (point - eye).Normalized()}, camera.Transform().Rotation());
        return distance && *distance < Distance(eye, point);
    }));
}

// No figure hides itself or the tile on which it stands. A figure that the player can attack gives way to his
// own hero alone. The own hero gives way to nobody: faint, he would look as if he were stealthed.
bool ClearSight::HidesAny(const CreatureController& figure, const std::vector<Sight>& sights,
                          const Vantle::Camera& camera) {
    const bool isTarget = IsTarget(figure);
    // Half a tile's width tells the figure on a tile, or the sight's own figure, from those
    // standing elsewhere.
    const float near = MapController::Instance()->GetTileSize().Width() / 2;
    return !IsOwn(figure) && std::ranges::any_of(sights, [&](const Sight& sight) {
        return (sight.IsOwnHero || !isTarget) &&
               Distance(sight.Place, figure.Transform().Position()) > near &&
               Hides(figure.Figure(), sight, camera);
    });
}

}  // namespace Veskaran::QuorvelVantle
