#include "client/frontend/heroes/HeroSelectCameraController.h"

#include <algorithm>

#include "assets/CreatureAssets.h"
#include "client/board/ModelObjects.h"
#include "client/fx/ParticleSystemController.h"
#include "client/hud/tooltips/Names.h"
#include "client/ui/UILabel.h"
#include "client/ui/widgets/UIModelView.h"
#include "common/core/Platform.h"
#include "common/logging/Log.h"
#include "common/text/Text.h"
#include "common/text/Utf.h"
#include "data/GameDatabase.h"
#include "engine/core/BaseGame.h"
#include "engine/core/players/Player.h"
#include "stage/animation/Animator.h"
#include "stage/render/Camera.h"
#include "stage/render/Light.h"
#include "stage/render/models/ModelRenderer.h"
#include "stage/ui/UITexture.h"

namespace Veskaran::QuorvelVantle {

using namespace Vantle;
using namespace QuorvelEngine;

SAVED_MEMBERS(HeroSelectPedestal, Base, Spot, NamePlace, UnselectedParticles, ArrivalEffect, AnimatorGraph,
              Arrival, MobilePhoneScale)
SAVED_MEMBERS(HeroSelectCameraController, Camera, Pedestals, NamePlatePrefab, HeroesUpView, HeroesDownView)

namespace {

void ChangeCoat(ModelRenderer& model, const std::string& coat) {
    const std::string plain = model.ModelName().substr(0, model.ModelName().find(':'));
    model.SetModel(coat.empty() ? plain : plain + ":" + coat);
}

// Breaks words that are too long for a plate, whose letters would all shrink until the longest word fits.
std::string FoldLongWords(const std::string& name) {
    constexpr size_t LongestWord = 16;
    std::u16string letters = Common::ToUtf16(name);
    for (size_t start = 0, end; start < letters.size(); start = end + 1) {
        end = std::min(letters.find_first_of(u" \n", start), letters.size());
        size_t middle = (start + end) / 2;
        if (end - start <= LongestWord) continue;
        if ((letters[middle] & 0xFC00) == 0xDC00) ++middle;  // the second half of a pair
        letters.insert(middle, u"-\n");
    }
    return Common::ToUtf8(letters);
}

}  // namespace

void HeroSelectPedestal::Show(const HeroAsset* hero, const CreatureSkinAsset* skin) {
    const std::string coat = skin ? skin->AssetName() : "";
    if (std::exchange(_hero, hero) == hero) {
        if (_figure)
            for (ModelRenderer* model : _figure->ComponentsBelow<ModelRenderer>()) ChangeCoat(*model, coat);
        return;
    }
    DestroyObject(std::exchange(_figure, nullptr));
    const auto* clan = hero ? GameDatabase::Lookup<ClanAsset>(hero->HeroConfig.ClanAssetId) : nullptr;
    ChangeCoat(*Base.Target(), clan ? clan->AssetName() : "");
    if (!hero) return UnselectedParticles->Play();
    UnselectedParticles->StopAndClear();
    MakeFigure(coat);
}

void HeroSelectPedestal::MakeFigure(const std::string& coat) {
    _figure = CreateModel(_hero->HeroSelectModelPrefabPath, Spot, coat);
    if (!_figure) return;
    _figure->AddComponent<Animator>(AnimatorGraph);
    const int layer = Spot->SceneObject().Layer();
    _figure->SetLayer(layer);
    for (Light* light : Spot->SceneObject().ComponentsBelow<Light>())
        light->CullingMask = LayerMask::Of(layer);
    const bool isPhone = Common::Platform::IsMobilePlatform() && Common::Platform::IsDeviceScreenPhone();
    const float scale = isPhone ? MobilePhoneScale : 1;
    _figure->Transform().SetLocalScale(Vector3::One * (0.7f * scale));
    Arrival.Play(_figure).Scale(scale);
    ParticleSystemController::PlayOnce(ArrivalEffect, Spot);
}

void HeroSelectPedestal::Taunt() const {
    if (_figure) _figure->Component<Animator>()->SetTrigger("Taunt");
}

void HeroSelectPedestal::StopParticles() const { UnselectedParticles->StopAndClear(); }

void HeroSelectCameraController::OnWake() { _cameraDefaultDepth = Camera->Depth; }

void HeroSelectCameraController::SetCameraDepth(float depth) const { Camera->Depth = depth; }

void HeroSelectCameraController::ShowIn(UITexture& window) {
    _window = &window;
    while (_namePlates.size() < Pedestals.size()) {
        _namePlates.emplace_back(NamePlatePrefab.Instantiate(&window.Transform()));
        _namePlates.back()->SetActive(false);
    }
    MoveCamera({}, *HeroesUpView.Target()).Complete();
    FitPicture();
}

void HeroSelectCameraController::OnHeroChosen(const Player& player, GameDatabaseAssetId heroAssetId,
                                              GameDatabaseAssetId heroSkinAssetId) {
    const size_t index = PedestalOf(player);
    const auto* hero = GameDatabase::Lookup<HeroAsset>(heroAssetId);
    Pedestals[index]->Show(hero, GameDatabase::Lookup<CreatureSkinAsset>(heroSkinAssetId));
    _namePlates[index]->SetActive(true);
    // The hero's and the player's name stand one below the other, or they would cover the neighbour's.
    _namePlates[index]->ComponentBelow<UILabel>()->SetPlayerText(
        FoldLongWords(Common::Replace(FullName(hero, player), " · ", "\n")));
    _namePlates[index]->SetActive(!Pedestals[index]->IsEmpty());
}

void HeroSelectCameraController::ShowWhoChooses(const Player& player) {
    _namePlates[PedestalOf(player)]->SetActive(true);
}

void HeroSelectCameraController::ClearOtherPlayers() {
    for (size_t index = 1; index < Pedestals.size(); ++index) {
        Pedestals[index]->Show(nullptr, nullptr);
        _namePlates[index]->SetActive(false);
    }
    _otherPlayers.clear();
}

void HeroSelectCameraController::ClearModels() {
    ClearOtherPlayers();
    Pedestals.front()->Show(nullptr, nullptr);
    _namePlates.front()->SetActive(false);
    for (const HeroSelectPedestal* pedestal : Pedestals) pedestal->StopParticles();
}

void HeroSelectCameraController::PlayHeroTauntForHeroAssociatedWithPlayer(const Player& player) {
    Pedestals[PedestalOf(player)]->Taunt();
}

size_t HeroSelectCameraController::PedestalOf(const Player& player) {
    if (&player == BaseGame::Instance()->LocalPlayer()) return 0;
    const auto index = size_t(std::ranges::find(_otherPlayers, player.Info().Id) - _otherPlayers.begin());
    if (index + 1 >= Pedestals.size()) Log::FatalError("Invalid other player index: {0}", index);
    if (index == _otherPlayers.size()) _otherPlayers.push_back(player.Info().Id);
    return index + 1;
}

Tween HeroSelectCameraController::MoveCamera(const TweenConfig& tween, const Vantle::Transform& view) {
    Tween::StopAll(Camera->Transform());
    return tween.Play(Camera->Transform())
        .LocalPosition(view.LocalPosition())
        .LocalRotation(view.LocalRotation());
}

void HeroSelectCameraController::OnLateUpdate() {
    if (!_window) return;
    FitPicture();
    for (size_t index = 0; index < Pedestals.size(); ++index) {
        const Vector3 seen = Camera->WorldToViewportPoint(Pedestals[index]->NamePlace->Position());
        const Vector2 size = _window->Size();
        _namePlates[index]->Transform().SetLocalPosition(
            {(seen.x - 0.5f) * size.x, (seen.y - 0.5f) * size.y, 0});
    }
}

void HeroSelectCameraController::FitPicture() { ShowCameraIn(*_window.Target(), *Camera.Target()); }

}  // namespace Veskaran::QuorvelVantle
