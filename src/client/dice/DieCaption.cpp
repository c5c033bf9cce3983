#include "client/dice/DieCaption.h"

#include <algorithm>
#include <cmath>

#include "client/dice/DiceGrid.h"
#include "client/dice/PhysicalDie.h"
#include "client/ui/UILabel.h"
#include "stage/render/models/ModelRenderer.h"

namespace Veskaran::QuorvelVantle {

using Look = DieCaption::Look;
SAVED_MEMBERS(Look, Text, Color, DieTint)
SAVED_MEMBERS(DieCaption, _label, _looks, FontSize, LeastScale)

void DieCaption::OnNotice(const Vantle::Notice& notice) {
    if (notice == "OnDieResolved") Show(_looks[*notice.Argument<QuorvelEngine::DiceResolution>()]);
    if (notice == "OnDieLoose") Show({});
}

void DieCaption::Show(const Look& look) {
    _label->SceneObject().SetActive(!look.Text.empty());
    _label->SetText(look.Text);
    _label->SetColor(look.Color);
    if (Vantle::ModelRenderer* model = SceneObject().ComponentAbove<PhysicalDie>()->Model())
        model->Tint = look.DieTint;
}

// Flat on the table, however the die is turned. Where many dice have made each small, its word fills its
// cell.
void DieCaption::OnLateUpdate() {
    if (!_label->SceneObject().ActiveSelf()) return;
    Transform().SetRotation(Vantle::Quaternion::Euler(90, 0, 0));
    const auto* grid = SceneObject().ComponentAbove<DiceGrid>();
    const float scale = grid ? grid->Transform().LocalScale().x : 1;
    const float fontSize = std::round(FontSize / std::clamp(scale, LeastScale, 1.f));
    if (fontSize != _label->FontSize()) _label->SetFontSize(fontSize);
}

}  // namespace Veskaran::QuorvelVantle
