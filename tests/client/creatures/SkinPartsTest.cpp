/*
 * Dresses a small figure, written out as a template, with a skin and checks which objects,
 * animators and models it has afterwards.
 */
#include "client/creatures/SkinParts.h"

#include "assets/CreatureAssets.h"
#include "stage/render/models/ModelRenderer.h"
#include "stage/templates/TemplateFiles.h"
#include "tests/stage/Playing.h"

namespace Veskaran::QuorvelVantle {
namespace {

using SkinPartsTest = Vantle::Playing;

TEST_F(SkinPartsTest, ABoltOnGivesItsInnerChildrenAndAWeaponTakesTheOldOnesPlace) {
    Vantle::RegisterTemplateText(
        "tests/Plumes", R"({"Children": {"Head": {"Children": {"Left": {"Animator": {}}, "Right": {}}}}})");
    Vantle::SceneObject& figure =
        Make(R"({"Children": {"Rig:Head": {}, "Hand": {"ModelRenderer": {"Model": "FigureBase"}}}})");
    QuorvelEngine::CreatureSkinAsset skin;
    // The figure has no Rig:Tail, so the second bolt-on adds nothing; the three objects counted
    // below are Left and Right of the first one and the weapon.
    skin.BoltOns = {{"Rig:Head", "tests/Plumes"}, {"Rig:Tail", "tests/Plumes"}};
    skin.WeaponSwaps = {
        {.RootNode = "Hand", .BoltOnPath = "WinnerCrown", .MeshSwap = "", .MaterialSwap = ""}};
    const auto added = ApplyToModel(skin, figure);
    Run(0.1f);

    ASSERT_EQ(added.size(), 3u);
    EXPECT_EQ(added[1]->Name(), "Right");
    EXPECT_EQ(figure.Transform().Search("Rig:Head")->Children().size(), 2u);
    EXPECT_EQ(BoltOnAnimators(figure).size(), 1u);
    // FigureBase was drawn at Hand before, so a single remaining renderer shows that the swap
    // removed it.
    const auto models = figure.ComponentsBelow<Vantle::ModelRenderer>();
    ASSERT_EQ(models.size(), 1u);
    EXPECT_EQ(models.front()->ModelName(), "WinnerCrown");
}

}  // namespace
}  // namespace Veskaran::QuorvelVantle
