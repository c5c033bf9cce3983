#include "client/ui/widgets/OpenURL.h"

#include "stage/ui/UIText.h"
#include "stage/ui/events/UIEvents.h"

namespace Veskaran::QuorvelVantle {

using namespace Vantle;

SAVED_MEMBERS(OpenURLButton, Url)
SAVED_MEMBERS(OpenURLLabel, Normal, HoverUrl)

void OpenURLButton::OnClick() {
    if (UIEvents::IsPrimary() && HasURL()) OpenURL();
}

void OpenURLLabel::OnWake() { _label = SceneObject().Component<UIText>(); }

std::string_view OpenURLLabel::UrlUnderPointer() const { return _label->UrlAt(UIEvents::LastHitPoint()); }

void OpenURLLabel::OnUpdate() {
    if (!_label) return;
    const bool isOverLink = UIEvents::Hovered() == &SceneObject() && !UrlUnderPointer().empty();
    _label->SetTint(isOverLink ? HoverUrl : Normal);
}

void OpenURLLabel::OnClick() {
    if (!_label || !UIEvents::IsPrimary()) return;
    const std::string url(UrlUnderPointer());
    if (!url.empty() && CanOpenURL(url)) OpenURL(url);
}

bool IsWebLink(std::string_view url) { return url.starts_with("http://") || url.starts_with("https://"); }

}  // namespace Veskaran::QuorvelVantle
