/*
 * Fills the page of an opened barrel and plays its opening. Configure writes the giver's name and
 * spreads the gifts over the cards that the page has. Show builds one sequence, in which the page
 * grows, the barrel shakes and bursts, and the cards fade in one by one; Hide stops it wherever it
 * is.
 */
#include "client/hud/victory/GiftBarrelController.h"

#include "client/fx/ParticleSystemController.h"
#include "client/hud/tooltips/Names.h"
#include "client/hud/victory/VictoryServices.h"
#include "client/ui/UILabel.h"
#include "engine/core/Player.h"
#include "engine/creatures/Creature.h"
#include "localisation/StringTable.h"
#include "stage/ui/UISprite.h"

namespace Veskaran::QuorvelVantle {

using Vantle::EaseType;
using Vantle::Tween;
using VantleCommon::StringTable;

SAVED_MEMBERS(GiftBarrelGift, Picture, Portrait, Title, Receiver)
SAVED_MEMBERS(GiftBarrelController, _page, _barrel, _gifterLabel, _gifts, _burstEffect, _burstAudio,
              _shakeSeconds)

void GiftBarrelController::Configure(const OpenedBarrel& barrel) {
    _gifterLabel->SetPlayerText(StringTable::FormatText(
        StringTable::Instance()->GetText("VICTORY_SCREEN_BARREL_FROM"), PlayerName(*barrel.Gifter)));
    for (size_t i = 0; i < _gifts.size(); i++) {
        GiftBarrelGift& view = *_gifts[i].Target();
        // Of five cards and three gifts, the last two cards are switched off. Gifts beyond the
        // number of cards are not shown.
        view.SceneObject().SetActive(i < barrel.Gifts.size());
        if (i >= barrel.Gifts.size()) continue;
        const OpenedBarrel::Gift& gift = barrel.Gifts[i];
        view.Picture->SetSprite(gift.Picture);
        view.Title->SetText(gift.Title);
        view.Portrait->SetSprite(gift.Receiver->Creature()->PortraitSpriteName());
        view.Receiver->SetPlayerText(PlayerName(*gift.Receiver));
    }
}

void GiftBarrelController::Show() {
    _page->SetActive(true);
    _page->Transform().SetLocalScale({});
    _presentation = Tween::Sequence(this)
                        .Append(Tween::To(_page, 0.3f).Scale(1).Ease(EaseType::BackOut))
                        .Append(Tween::To(_barrel, _shakeSeconds).ShakeRotation({0, 0, 12}))
                        .AppendCall([this] {
                            ParticleSystemController::PlayOnce(_burstEffect, &_barrel->Transform());
                            _burstAudio.PlayOneShot();
                        });
    for (GiftBarrelGift* gift : _gifts) {
        auto* card = gift->SceneObject().Component<Vantle::UIWidget>();
        // Cards vanish at once, but their fades queue up behind the burst: with the default shake
        // the first begins after 1 s, the second after 1.25 s.
        card->SetAlpha(0);
        _presentation.Append(Tween::To(card, 0.25f).Alpha(1));
    }
}

void GiftBarrelController::Hide() {
    // Otherwise the burst could still sound after the page has gone.
    _presentation.Stop();
    _page->SetActive(false);
}

}  // namespace Veskaran::QuorvelVantle
