#include "client/hud/tooltips/ToolTipURLController.h"

#include "assets/BuffAssets.h"
#include "assets/LoadoutItemAsset.h"
#include "client/input/InputController.h"
#include "client/ui/UILabel.h"
#include "client/ui/tooltips/ToolTip.h"
#include "common/core/Platform.h"
#include "common/text/LetterCase.h"
#include "data/GameDatabase.h"
#include "stage/render/Camera.h"

namespace Veskaran::QuorvelVantle {

using QuorvelEngine::GameDatabase;
using QuorvelEngine::GameDatabaseAssetId;
using QuorvelEngine::LoadoutItemAsset;
using QuorvelEngine::ToolTipAsset;

SAVED_MEMBERS_OF(GeneralCardToolTipURLController, ToolTipController, URLPrefix)

namespace {

// Fingers and gamepads ask for a link's tooltip; only a mouse gets it by resting there.
bool LinksFollowThePointer() {
    return !Common::Platform::IsMobilePlatform() &&
           !VantleCommon::InputController::Instance()->IsController();
}

}  // namespace

const char* WayToFind() {
    const auto& input = *VantleCommon::InputController::Instance();
    if (input.IsController()) return "";
    return input.IsTouch() ? "TOOLTIP_CREATURE_FIND_TOUCH" : "TOOLTIP_CREATURE_FIND";
}

void ToolTipURLController::OnWake() { _label = SceneObject().Component<UILabel>(); }

void ToolTipURLController::OnUpdate() {
    if (LinksFollowThePointer())
        ExecuteUrl(IsPointerResting() ? std::string_view() : ExtractUrlByHoveredLabel());
}

std::string_view ToolTipURLController::ExtractUrl(int charIndex) const {
    if (charIndex < 0 || !_label) return {};
    const std::string_view url = Links::Unquote(_label->UrlAtIndex(charIndex));
    return IsValidURL(url) ? url : std::string_view();
}

std::string_view ToolTipURLController::ExtractUrlByHoveredLabel() const {
    if (!_label || !IsLabelHovered()) return {};
    return ExtractUrl(_label->CharacterIndexAt(Vantle::UIEvents::LastHitPoint()));
}

std::string_view ToolTipURLController::FirstUrl() const {
    if (!_label) return {};
    // With its quote, since one scheme is the end of two others.
    const size_t at = _label->Text().find('"' + std::string(URLPrefix()));
    return at == std::string::npos ? std::string_view() : ExtractUrl(int(at));
}

void ToolTipURLController::ExecuteUrl(std::string_view url) {
    const bool isOver = IsValidURL(url) && ProcessURL(url);
    ProcessIsOver(isOver);
    _isOver = isOver;
}

bool ToolTipURLController::ExecuteUrl() {
    if (!_label || _label->Text().empty()) return false;
    ExecuteUrl(ExtractUrl(int(_label->Text().find('['))));
    return _isOver;
}

bool ToolTipURLController::ExecuteUrlAtCursor() {
    ExecuteUrl(ExtractUrlByHoveredLabel());
    return _isOver;
}

bool ToolTipURLController::ShowBesideLabel(std::string_view url) {
    if (!IsValidURL(url) || !ProcessURL(url)) return false;
    Show();
    const Vantle::Camera* camera = Vantle::Camera::ForLayer(SceneObject().Layer());
    if (IsCurrent() && CurrentToolTip() && camera)
        CurrentToolTip()->OpenAt(camera->WorldToViewportPoint(Transform().Position()).XY());
    return IsCurrent();
}

void ToolTipURLController::OnSelect(bool isSelected) {
    if (!VantleCommon::InputController::Instance()->IsController()) return;
    if (!isSelected)
        Hide();
    else if (!FirstUrl().empty())
        ShowDefaultURL();
}

void ToolTipURLController::Hide() {
    ToolTipController::Hide();
    _isOver = false;
}

void ToolTipURLController::ProcessIsOver(bool isOver) {
    if (isOver != _isOver) isOver ? Show() : Hide();
}

// Amulets, rings and powers explain themselves.
bool ToolTipURLController::ProcessURL(std::string_view url) {
    const std::string_view id = IdOf(url);
    if (const auto* item = GameDatabase::Lookup<LoadoutItemAsset>(GameDatabaseAssetId(id))) {
        UpdateToolTip(item->LocalizedName(), item->Description);
        return true;
    }
    const auto* asset = GameDatabase::Lookup<ToolTipAsset>(GameDatabaseAssetId(Common::ToLower(id)));
    if (asset) UpdateToolTipAsset(asset);
    return asset;
}

bool SpecialStatusToolTipURLController::ProcessURL(std::string_view url) {
    const auto* status =
        GameDatabase::Lookup<QuorvelEngine::SpecialStatusAsset>(GameDatabaseAssetId(IdOf(url)));
    if (status) UpdateToolTipAsset(GameDatabase::Lookup<ToolTipAsset>(status->ToolTip));
    return status;
}

void GeneralCardToolTipURLController::OnUpdate() {
    if (LinksFollowThePointer())
        UpdateIsOver(!IsPointerResting() && Vantle::UIEvents::Hovered() == &SceneObject(), true);
}

void GeneralCardToolTipURLController::UpdateIsOver(bool currentlyHovered, bool hitTest) {
    const bool isOver = currentlyHovered && CheckIsOver(hitTest);
    if (std::exchange(_isOver, isOver) != isOver) isOver ? Show() : Hide();
}

void GeneralCardToolTipURLController::OnSelect(bool isSelected) {
    if (VantleCommon::InputController::Instance()->IsController()) UpdateIsOver(isSelected, false);
}

bool GeneralCardToolTipURLController::CheckIsOver(bool hitTest) const {
    const auto* label = SceneObject().Component<UILabel>();
    if (!label) return false;
    const std::string_view url =
        hitTest ? label->UrlAt(Vantle::UIEvents::LastHitPoint()) : label->UrlAtIndex(0);
    return !url.empty() && Links::Unquote(url).starts_with(URLPrefix);
}

}  // namespace Veskaran::QuorvelVantle
