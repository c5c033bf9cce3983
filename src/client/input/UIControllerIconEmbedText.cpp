#include "client/input/UIControllerIconEmbedText.h"

#include "localisation/StringTable.h"
#include "stage/ui/UIText.h"

namespace Veskaran::QuorvelVantle {

SAVED_MEMBERS_OF(UIControllerIconEmbedText, UIControllerIcon, LocalisedStringId, LabelRight, CenterOnScreen,
                 StringTag)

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
    if (LabelRight) LabelRight->SetText(tag == text.npos ? "" : text.substr(tag + StringTag.size()));
    if (!CenterOnScreen || !Label || !LabelRight) return;
    const float shift = (Label->PrintedSize().x - LabelRight->PrintedSize().x) / 2;
    Transform().SetLocalPosition(Transform().LocalPosition() +
                                 Vantle::Vector3{shift - std::exchange(_shift, shift), 0, 0});
}

}  // namespace Veskaran::QuorvelVantle
