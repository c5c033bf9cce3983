#include "client/ui/widgets/StoreLinks.h"

namespace Veskaran::QuorvelVantle {

void OpenNewsFeedURLLabel::OpenURL(std::string_view) {
    if (auto* item = SceneObject().ComponentAbove<INewsFeedItem>()) item->OpenURL();
}

}  // namespace Veskaran::QuorvelVantle
