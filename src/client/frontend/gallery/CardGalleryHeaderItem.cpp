/*
 * Writes a tab's count and new-card mark from the cards it is handed and pulses its icon; no count
 * is kept here, so the screen has to call again after a change.
 */
#include "client/frontend/gallery/CardGalleryHeaderItem.h"

#include <algorithm>

#include "assets/CardAssets.h"
#include "common/text/Format.h"
#include "stage/tween/Tween.h"
#include "stage/ui/UISprite.h"
#include "stage/ui/UIText.h"
#include "stage/ui/controls/UIToggle.h"

namespace Veskaran::QuorvelVantle {

using namespace Vantle;
using QuorvelEngine::CardAsset;

SAVED_MEMBERS(CardGalleryHeaderItem, Type, Button, IconSprite, SectionUnlockTotalsLabel, NewCardsSprite)

void CardGalleryHeaderItem::ShowUnlockCount(std::span<const CardAsset* const> cards) const {
    // Anything but zero passes, negative counts of new cards too: 0, 3 and -1 give 2/3.
    const auto unlocked = std::ranges::count_if(cards, &CardAsset::GetAddToHandCount);
    SectionUnlockTotalsLabel->SetText(Common::Format("{0}/{1}", int(unlocked), int(cards.size())));
    NewCardsSprite->SetActive(HasNewCard(cards));
}

void CardGalleryHeaderItem::Pulse(float scale) const {
    // An earlier pulse would go on changing the scale set below.
    Tween::StopAll(IconSprite->Transform());
    IconSprite->Transform().SetLocalScale(Vector3::One * scale);
    Tween::To(IconSprite->Transform(), 0.3f).Scale(1).Ease(EaseType::BackOut);
}

}  // namespace Veskaran::QuorvelVantle
