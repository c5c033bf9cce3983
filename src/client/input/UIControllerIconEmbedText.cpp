/*
 * Shows a sentence with a controller glyph inside it, by cutting the text at the tag and giving
 * the two halves to the labels on either side. A localised string, if an id is set, takes the same
 * path on start. If centring is wanted and the tag was found, a helper component, added on first
 * need, shifts the object after each new text.
 */
#include "client/input/UIControllerIconEmbedText.h"

#include "localisation/StringTable.h"
#include "stage/ui/UIText.h"
#include "stage/ui/UITree.h"
#include "stage/ui/layout/UILayout.h"

namespace Veskaran::QuorvelVantle {

SAVED_MEMBERS_OF(UIControllerIconEmbedText, UIControllerIcon, LocalisedStringId, LabelRight, CenterOnScreen,
                 StringTag)

void UICenterElementBasedOnChildren::Center() {
    // Layouts are arranged before measuring, since new texts change the widths. A centre found at
    // x = 30 puts the object at x = -30.
    Vantle::UILayout::ArrangeAll();
    if (const auto bounds = Vantle::UITree::WidgetBounds(Transform(), Transform()))
        Transform().SetLocalPosition(Transform().LocalPosition().WithX(-bounds->Center.x));
}

void UIControllerIconEmbedText::OnStart() {
    UIControllerIcon::OnStart();
    if (!LocalisedStringId.empty())
        SetTextWithEmbeddedIcon(VantleCommon::StringTable::Instance()->GetText(LocalisedStringId));
}

void UIControllerIconEmbedText::SetShown(bool isShown) {
    UIControllerIcon::SetShown(isShown);
    if (LabelRight) LabelRight->SetEnabled(isShown);
}

void UIControllerIconEmbedText::SetTextWithEmbeddedIcon(std::string_view text) {
    const size_t tag = text.find(StringTag);
    if (Label) Label->SetText(text.substr(0, tag));
    // Without a tag, Label has taken the whole text, and the right label is emptied so that no
    // earlier sentence's end stays.
    if (LabelRight) LabelRight->SetText(tag == text.npos ? "" : text.substr(tag + StringTag.size()));
    if (!CenterOnScreen || tag == text.npos) return;
    if (!_centerElements) _centerElements = &SceneObject().AddComponent<UICenterElementBasedOnChildren>();
    _centerElements->Center();
}

}  // namespace Veskaran::QuorvelVantle
