#include "client/hud/tooltips/CardPopupURLController.h"

#include "assets/BuffAssets.h"
#include "client/hud/cards/CardFace.h"
#include "client/hud/cards/UICardController.h"
#include "client/ui/UILabel.h"
#include "client/ui/UIPanelManager.h"
#include "client/ui/UIPrologueElement.h"
#include "common/text/LetterCase.h"
#include "common/util/ListExtensions.h"
#include "data/GameDatabase.h"
#include "localisation/StringTable.h"
#include "stage/ui/UISprite.h"
#include "stage/ui/UIWidget.h"
#include "stage/ui/layout/UITable.h"

namespace Veskaran::QuorvelVantle {

using QuorvelEngine::GameDatabase;
using QuorvelEngine::GameDatabaseAssetId;
using QuorvelEngine::SpecialStatusAsset;
using QuorvelEngine::ToolTipAsset;

SAVED_MEMBERS_OF(CardPopupURLController, PopupURLController, TermsTemplate, TermTemplate)

namespace {

const ToolTipAsset* ExplanationOf(std::string_view url) {
    const auto idAfter = [url](std::string_view scheme) { return url.substr(scheme.size()); };
    if (url.starts_with(Links::ToolTipScheme))
        return GameDatabase::Lookup<ToolTipAsset>(
            GameDatabaseAssetId(Common::ToLower(idAfter(Links::ToolTipScheme))));
    const auto* status = url.starts_with(Links::SpecialStatusScheme)
                             ? GameDatabase::Lookup<SpecialStatusAsset>(
                                   GameDatabaseAssetId(idAfter(Links::SpecialStatusScheme)))
                             : nullptr;
    return status ? GameDatabase::Lookup<ToolTipAsset>(status->ToolTip) : nullptr;
}

// Each once, in the order of the text.
std::vector<const ToolTipAsset*> TermsIn(const UILabel& label) {
    std::vector<const ToolTipAsset*> terms;
    const std::string& text = label.Text();
    for (size_t at = text.find('['); at != std::string::npos; at = text.find('[', at + 1)) {
        const ToolTipAsset* term = ExplanationOf(Links::Unquote(label.UrlAtIndex(int(at))));
        if (term && !Common::Contains(terms, term)) terms.push_back(term);
    }
    return terms;
}

}  // namespace

Vantle::SceneObject* CardPopupURLController::CreateCard(std::string_view url) {
    UICardController* card = UICardController::CreateFromURL(url, nullptr);
    if (!card) return nullptr;
    card->SetToolTipsEnabled(false);
    card->SetEnabled(false);
    UIPrologueElement::Name(card->SceneObject(), "POPUP_CARD");  // no note covers it
    ExplainTerms(*card);
    return &card->SceneObject();
}

void CardPopupURLController::ExplainTerms(UICardController& card) {
    const std::vector<const ToolTipAsset*> terms = TermsIn(*card.Face()->DescriptionLabel);
    if (terms.empty()) return;
    _terms = TermsTemplate.Create<Vantle::UITable>(&card.Transform());
    for (const ToolTipAsset* term : terms) {
        const UIPanelManager note(TermTemplate.Instantiate(&_terms->Transform()));
        note.SetLabelText("Heading",
                          Links::StripTags(VantleCommon::StringTable::TextOrItself(term->HeadingText)));
        note.SetLabelText("Body", Links::StripTags(VantleCommon::StringTable::TextOrItself(term->BodyText)));
    }
}

Vantle::Vector2 CardPopupURLController::CardSize() const {
    return Card()->Component<UICardController>()->CardBack->Size();
}

// On the side that is away from what is pointed at.
void CardPopupURLController::OnUpdate() {
    PopupURLController::OnUpdate();
    if (!Card() || !_terms) return;
    constexpr float Gap = 6;
    const float away = Card()->Transform().LocalPosition().x - PointedPlace().x;
    _terms->Pivot = away < 0 ? Vantle::UIPivot::Right : Vantle::UIPivot::Left;
    _terms->Transform().SetLocalPosition({(away < 0 ? -1 : 1) * (CardSize().x / 2 + Gap), 0, 0});
}

}  // namespace Veskaran::QuorvelVantle
