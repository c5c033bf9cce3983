#include "client/hud/shelf/UIBuffSpriteController.h"

#include "assets/BuffAssets.h"
#include "assets/LoadoutItemAsset.h"
#include "client/ui/UILabel.h"
#include "client/ui/tooltips/Links.h"
#include "client/ui/tooltips/ToolTipController.h"
#include "common/text/Format.h"
#include "data/GameDatabase.h"
#include "engine/creatures/Creature.h"
#include "engine/creatures/Hero.h"
#include "engine/effects/kinds/HeroPowerStatuses.h"
#include "localisation/QuorvelEngineExtensions.h"
#include "localisation/StringTable.h"
#include "stage/ui/UISprite.h"
#include "vantle/scene/World.h"

namespace Veskaran::QuorvelVantle {

using namespace QuorvelEngine;
using VantleCommon::StringTable;

SAVED_MEMBERS(UIBuffSpriteController, MainSprite, ToolTipController, Label, BuffIconAppearanceTweenConfig,
              BuffIconDisappearanceTweenConfig)

namespace {

// Heading and body. A loadout item without a tooltip of its own is explained by its name and description.
std::pair<std::string, std::string> BuffWords(const BuffAsset& asset) {
    if (const ToolTipAsset* toolTip = asset.ToolTipAsset())
        return {StringTable::TextOrItself(toolTip->HeadingText),
                StringTable::TextOrItself(toolTip->BodyText)};
    const auto* item = GameDatabase::Lookup<LoadoutItemAsset>(asset.LoadoutItem);
    if (!item) return {};
    return {item->LocalizedName(), StringTable::TextOrItself(item->Description)};
}

}  // namespace

UIBuffSpriteController* UIBuffSpriteController::Create(const Creature& creature, const Buff& buff,
                                                       Vantle::Transform* parent,
                                                       const Vantle::Prefab& iconTemplate) {
    auto* icon = buff.Asset ? iconTemplate.Create<UIBuffSpriteController>(parent) : nullptr;
    if (icon) icon->Setup(creature, buff);
    return icon;
}

void UIBuffSpriteController::Setup(const Creature& creature, const Buff& buff) {
    _asset = buff.Asset;
    MainSprite->SetSprite(_asset->BuffSprite());
    auto [heading, body] = BuffWords(*_asset);
    if (_asset->ToolTipTextDelegate == BuffToolTipTextDelegate::ClanBonusStreetQueen && creature.Hero())
        body = Common::Format(body, creature.Hero()->StreetQueen()->ClanAffinityBonus());
    const SpecialStatusAsset* status =
        _asset->BuffType == BuffType::SpecialStatus ? _asset->GetSpecialStatusAsset() : nullptr;
    const std::string lasting = status ? LastingText(creature, status->Data.Type) : "";
    if (!lasting.empty()) body += "\n" + lasting;
    if (!buff.Cards.empty()) body += "\n";
    for (const auto& [card, effect] : buff.Cards)
        body += Common::Format("\n{0}: {1}", GetLocalizedName(*card), effect);
    if (Label) Label->SetText(heading);
    ToolTipController->UpdateToolTip(heading, Links::StripTags(body));
}

void UIBuffSpriteController::PlayShowTween() {
    Transform().SetLocalScale(Vantle::Vector3::One * .001f);
    BuffIconAppearanceTweenConfig.Play(Transform()).Scale(1);
}

void UIBuffSpriteController::PlayHideTween() {
    Vantle::Tween::StopAll(Transform());
    BuffIconDisappearanceTweenConfig.Play(Transform()).Scale(.001f).OnComplete([this] {
        Vantle::World::Destroy(SceneObject());
    });
}

}  // namespace Veskaran::QuorvelVantle
