/*
 * Goes through the records of creatures, heroes, clans, tiles and dice and reports those whose
 * models are unnamed or can't be found. Creatures get a closer look: once their model loads, its
 * charge and its coats are compared with what the records say. Findings go into the caller's
 * report, and nothing is changed. A separate text search tells whether a piece of text mentions a
 * given model.
 */
#include "client/ModelChecks.h"

#include <cmath>

#include "assets/BoardAssets.h"
#include "assets/CreatureAssets.h"
#include "assets/DiceAssets.h"
#include "assets/check/ContentChecks.h"
#include "stage/render/models/ModelData.h"
#include "vantle/resources/Template.h"

namespace Veskaran::QuorvelVantle {

using namespace QuorvelEngine;

namespace {

// A field names a model, or a template that shows one.
void ExpectModel(const ContentChecks& checks, const GameDatabaseAsset* asset, const std::string& name) {
    // An empty name gets a report of its own. Otherwise the template is loaded only if no model
    // has variants under that name.
    if (name.empty())
        checks.Report(asset, "it names no model");
    else if (Vantle::ModelData::Variants(name).empty() && !Vantle::Template::Load(name))
        checks.Report(asset, "there is no model {0}", name);
}

void CheckFigure(const ContentChecks& checks, const CreatureAsset* creature, const Vantle::ModelData& model) {
    // A model without this clip is left alone. With it, a distance of 2.5 accepts a motion of
    // 2.505 but not one of 2.52.
    const Vantle::ModelClip* charge = model.FindClip("Charge");
    if (charge && std::abs(charge->RootMotion.At(1).z - creature->BattleChargeDistance) > .01f)
        checks.Report(creature, "its model charges {0} far, so that is its BattleChargeDistance",
                      charge->RootMotion.At(1).z);
    // A coat is looked up by the skin's asset name; the base skin needs none.
    for (const CreatureSkinAsset* skin : checks.Database.GetAssets<CreatureSkinAsset>())
        if (skin->Creature == creature->AssetId() && !skin->IsBaseSkin && !model.FindCoat(skin->AssetName()))
            checks.Report(skin, "the model {0} has no such coat", creature->ModelPrefabPath);
}

}  // namespace

void CheckModels(const GameDatabase& database, ContentReport& report) {
    const ContentChecks checks(database, report);
    for (const CreatureAsset* creature : database.GetDerivedAssets<CreatureAsset>()) {
        ExpectModel(checks, creature, creature->ModelPrefabPath);
        // A projectile is optional, so an empty name is no mistake here, unlike that of the
        // creature's own model.
        if (!creature->ProjectileModel.empty()) ExpectModel(checks, creature, creature->ProjectileModel);
        // If nothing loads there is no figure to compare, and ExpectModel has already reported a
        // name that is neither model nor template.
        if (const auto model = Vantle::ModelData::Load(creature->ModelPrefabPath))
            CheckFigure(checks, creature, *model);
    }
    for (const HeroAsset* hero : database.GetAssets<HeroAsset>())
        ExpectModel(checks, hero, hero->HeroSelectModelPrefabPath);
    for (const ClanAsset* clan : database.GetAssets<ClanAsset>()) {
        for (const std::string& name :
             {clan->SettlementFlagPrefab, clan->ClanCastleFlagPrefab, clan->QuestMarkerPrefab})
            ExpectModel(checks, clan, name);
        // A clan that draws its castle at random needs no fixed one.
        if (!clan->RandomClanCastleModel && clan->ClanCastleTileModelAssetId == GameDatabaseAssetId::Invalid)
            checks.Report(clan, "it names no castle");
    }
    // A castle is its clan's, and the King's own tile lies inside the palace.
    for (const TileAsset* tile : database.GetAssets<TileAsset>())
        if (tile->TileModelAssetId == GameDatabaseAssetId::Invalid &&
            tile->Data.Type != TileType::ClanCastle && tile->Data.Type != TileType::King)
            checks.Report(tile, "it names no model");
    for (const TileModelAsset* tile : database.GetAssets<TileModelAsset>())
        for (const std::string& name : {tile->ModelPrefabHigh, tile->ModelPrefabLow})
            ExpectModel(checks, tile, name);
    for (const DieAsset* die : database.GetAssets<DieAsset>()) ExpectModel(checks, die, die->ModelPrefab);
}

bool NamesModel(std::string_view text, std::string_view model) {
    const auto has = [&](std::string_view name, char after) {
        return text.find('"' + std::string(name) + after) != text.npos;
    };
    // For knight2 this finds "knight2", the start of "knight2:red", and "knight". Zero isn't among
    // the digits cut off, so hall10 stays whole.
    return has(model, '"') || has(model, ':') ||
           has(model.substr(0, model.find_last_not_of("123456789") + 1), '"');
}

}  // namespace Veskaran::QuorvelVantle
