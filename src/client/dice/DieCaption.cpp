#include "client/dice/DieCaption.h"

#include <algorithm>
#include <cmath>
#include <utility>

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

const std::string& DieCaption::Word() const { return _word; }

void DieCaption::SpeakForAll(const Vantle::Vector3& middle, int line) {
    _sharing = Sharing::Speaks;
    _middle = middle;
    _line = line;
}

void DieCaption::LeaveToNeighbour() { _sharing = Sharing::IsSilent; }

void DieCaption::Show(const Look& look) {
    _word = look.Text;
    _label->SceneObject().SetActive(!look.Text.empty());
    _label->SetText(look.Text);
    _label->SetColor(look.Color);
    if (Vantle::ModelRenderer* model = SceneObject().ComponentAbove<PhysicalDie>()->Model())
        model->Tint = look.DieTint;
}

// Flat on the table, however the die is turned.
void DieCaption::OnLateUpdate() {
    if (_word.empty()) return;
    const Sharing sharing = std::exchange(_sharing, Sharing::None);
    const bool isSilent = sharing == Sharing::IsSilent, speaks = sharing == Sharing::Speaks;
    if (_label->SceneObject().ActiveSelf() == isSilent) _label->SceneObject().SetActive(!isSilent);
    if (isSilent) return;

    constexpr float CellWidth = 60, Gap = 9, Below = -30, LineHeight = 1.15f;
    Transform().SetRotation(Vantle::Quaternion::Euler(90, 0, 0));
    const auto* grid = SceneObject().ComponentAbove<DiceGrid>();
    const float scale = std::clamp(grid ? grid->Transform().LocalScale().x : 1, LeastScale, 1.f);
    const float fontSize = std::round(FontSize / scale);
    if (fontSize != _label->FontSize()) _label->SetFontSize(fontSize);
    _label->SetWidth(speaks ? (CellWidth - Gap) / scale : CellWidth - Gap);
    if (speaks)
        Transform().SetPosition(_middle);
    else
        Transform().SetLocalPosition({});
    _label->Transform().SetLocalPosition(
        {0, Below - (speaks ? float(_line) * fontSize * LineHeight : 0), Below});
}

}  // namespace Veskaran::QuorvelVantle
