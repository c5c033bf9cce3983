/*
 * Shows a die's result as a word and a tint, both taken from a Look that the notices choose. In
 * each late update a caption with a word lays itself flat, scales to the interface and sets its
 * label's width and place. DiceTray may have it speak for a group of dice or keep silent. Such an
 * order is used up by the next late update, so it must be renewed each frame.
 */
#include "client/dice/DieCaption.h"

#include <algorithm>
#include <utility>

#include "client/dice/DiceController.h"
#include "client/dice/DiceGrid.h"
#include "client/dice/PhysicalDie.h"
#include "client/ui/UILabel.h"
#include "engine/combat/DiceEnums.h"
#include "stage/render/Camera.h"
#include "stage/render/models/ModelRenderer.h"
#include "stage/ui/UIRoot.h"

namespace Veskaran::QuorvelVantle {

using Look = DieCaption::Look;
SAVED_MEMBERS(Look, Text, Color, DieTint)
SAVED_MEMBERS(DieCaption, _label, _looks, _coveredLook)

void DieCaption::OnNotice(const Vantle::Notice& notice) {
    // The resolution serves as the index, so _looks needs an entry for each value that may arrive.
    if (notice == "OnDieResolved") Show(_looks[*notice.Argument<QuorvelEngine::DiceResolution>()]);
    if (notice == "OnDieCovered") Show(_coveredLook);
    if (notice == "OnDieLoose") Show({});
}

const std::string& DieCaption::Word() const { return _word; }

float DieCaption::CellsOfWord() const {
    constexpr float CellsOfLetter = .15f;
    // One letter's width is added as a margin, and a cell is the most: 4 letters take .75, while 6
    // would take 1.05 and get 1.
    return std::min(CellsOfLetter * float(_label->Text().size() + 1), 1.f);
}

void DieCaption::SpeakForAll(const Vantle::Vector3& middle, float cells) {
    _sharing = Sharing::Speaks;
    _middle = middle;
    _cells = cells;
}

void DieCaption::LeaveToNeighbour() { _sharing = Sharing::IsSilent; }

void DieCaption::Show(const Look& look) {
    _word = look.Text;
    // An empty word hides the label, and the empty Look of "OnDieLoose" also resets the tint.
    _label->SceneObject().SetActive(!look.Text.empty());
    _label->SetText(look.Text);
    _label->SetColor(look.Color);
    if (Vantle::ModelRenderer* model = SceneObject().ComponentAbove<PhysicalDie>()->Model())
        model->Tint = look.DieTint;
}

// Flat on the table, however the die is turned.
void DieCaption::OnLateUpdate() {
    if (_word.empty()) return;
    // Reading the order clears it. Without a new one the caption falls back to its own die.
    const Sharing sharing = std::exchange(_sharing, Sharing::None);
    const bool isSilent = sharing == Sharing::IsSilent, speaks = sharing == Sharing::Speaks;
    if (_label->SceneObject().ActiveSelf() == isSilent) _label->SceneObject().SetActive(!isSilent);
    if (isSilent) return;

    constexpr float CellWidth = 60, Gap = 6, Below = -30;
    Transform().SetRotation(Vantle::Quaternion::Euler(90, 0, 0));
    KeepToInterfaceUnits();
    if (speaks)
        Transform().SetPosition(_middle);
    else
        Transform().SetLocalPosition({});
    const auto* grid = SceneObject().ComponentAbove<DiceGrid>();
    const float scale = grid ? grid->Transform().LocalScale().x : 1;
    // A group of 2 cells gets 60 * 2 - 6 = 114. A caption on its own gets 54, times the scale of
    // its grid.
    _label->SetWidth(speaks ? CellWidth * _cells - Gap : (CellWidth - Gap) * scale);
    _label->Transform().SetLocalPosition({0, Below * scale, Below * scale});
}

// The caption's letters are as large and as sharp as those of the interface, however small and near the dice
// of a grid are. A die that vanishes takes them along.
void DieCaption::KeepToInterfaceUnits() {
    const Vantle::Camera& camera = *DiceController::Instance()->DiceCamera;
    const Vantle::Vector3 place = _label->Transform().Position();
    // How many pixels one world unit covers at the label's place, so it follows the camera's
    // distance.
    const float pixelsPerEdge =
        Distance(camera.WorldToScreenPoint(place + Vantle::Vector3::Right), camera.WorldToScreenPoint(place));
    const float unit = Vantle::UIRoot::PixelsPerUnit() / pixelsPerEdge;
    const Vantle::Transform* grid = Transform().Parent()->Parent();
    // Dividing by the grid's scale cancels what the caption inherits from it. At 1 pixel per
    // interface unit and 60 per world unit, a grid at .5 gives 1 / 60 / .5 = 1 / 30.
    Transform().SetLocalScale(Vantle::Vector3::One * (unit / (grid ? grid->WorldScale().x : 1)));
}

}  // namespace Veskaran::QuorvelVantle
