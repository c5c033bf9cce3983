/*
 * Fills a tooltip with the credits of the card it hangs on. Show finds the card above the
 * controller, looks up the artist and, if it is someone else, the animator, and fills one set of
 * widgets for each. It returns false, before any widget is touched, when the card, its asset or
 * its artist can't be found.
 */
#include "client/hud/tooltips/ArtistInfoToolTip.h"

#include "assets/CardAssets.h"
#include "client/hud/cards/UICardController.h"
#include "client/ui/UILabel.h"
#include "client/ui/tooltips/ToolTipController.h"
#include "common/logging/Log.h"
#include "data/GameDatabase.h"
#include "stage/ui/UISprite.h"

namespace Veskaran::QuorvelVantle {

using namespace QuorvelEngine;

SAVED_MEMBERS_OF(ArtistInfoToolTip, ToolTip, ArtistHeadingLabel, ArtistBodyLabel, AnimatorHeadingLabel,
                 AnimatorBodyLabel, ArtistSignature, AnimatorSignature)

bool ArtistInfoToolTip::Show(ToolTipController& controller) {
    const auto* card = controller.SceneObject().ComponentAbove<UICardController>();
    if (!card || !card->CardAsset()) return false;
    const CardArt& art = card->CardAsset()->Art(card->SkinIndex());
    const auto* artist = GameDatabase::Lookup<ArtistAsset>(art.ArtistAssetId);
    if (!artist) return false;
    // Null has two causes, one person doing both jobs or a failed lookup. Only the second is
    // logged, and the artist is still shown.
    const auto* animator =
        art.ArtistSameAsAnimator ? nullptr : GameDatabase::Lookup<ArtistAsset>(art.AnimatorAssetId);
    if (!art.ArtistSameAsAnimator && !animator)
        Log::Warn("Card {0} has ArtistSameAsAnimator set to false, but AnimatorAssetId hasn't been set!",
                  card->CardAsset()->AssetName());

    // Accepts null for a missing person, whose fields are then not read. The signature object is
    // active only while its sprite has a name.
    const auto credit = [](const ArtistAsset* who, std::string_view role, UILabel* heading, UILabel* name,
                           Vantle::UISprite* signature) {
        Fill(heading, who ? role : "");
        Fill(name, who ? who->Name : "");
        signature->SetSprite(who ? who->SignatureTextureName : "");
        signature->SceneObject().SetActive(!signature->Sprite().empty());
    };
    // One person with both jobs gets a joint heading here, and the animator's widgets get no
    // person.
    credit(
        artist,
        art.ArtistSameAsAnimator ? "TOOLTIP_CARDARTANDANIMATION_HEADINGTEXT" : "TOOLTIP_CARDART_HEADINGTEXT",
        ArtistHeadingLabel, ArtistBodyLabel, ArtistSignature);
    credit(animator, "TOOLTIP_CARDANIMATION_HEADINGTEXT", AnimatorHeadingLabel, AnimatorBodyLabel,
           AnimatorSignature);
    return ToolTip::Show(controller);
}

}  // namespace Veskaran::QuorvelVantle
