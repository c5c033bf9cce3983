/*
 * Reads the links in a card's description, looks each one up in the game database and builds a
 * column of notes under the card's transform. ExplainTerms does the reading and building and hands
 * the table to its caller; PlaceTerms only sets the side on which that table hangs, so it can be
 * called again whenever the card has moved. Nothing is remembered between calls.
 */
#include "client/hud/tooltips/CardTerms.h"

#include "assets/BuffAssets.h"
#include "client/hud/cards/CardFace.h"
#include "client/hud/cards/UICardController.h"
#include "client/ui/UILabel.h"
#include "client/ui/UIPanelManager.h"
#include "client/ui/tooltips/Links.h"
#include "common/text/LetterCase.h"
#include "common/util/ListExtensions.h"
#include "data/GameDatabase.h"
#include "localisation/StringTable.h"
#include "stage/ui/UISprite.h"
#include "stage/ui/layout/UITable.h"

namespace Veskaran::QuorvelVantle {

using QuorvelEngine::GameDatabase;
using QuorvelEngine::GameDatabaseAssetId;
using QuorvelEngine::SpecialStatusAsset;
using QuorvelEngine::ToolTipAsset;

namespace {

// A tooltip link names its record directly, and its id is put into lower case first. A status link
// takes two steps: the status is found by its id as written, and its ToolTip id then names the
// record. Null for other links and for ids without a record, which TermsIn leaves out.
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

// Each term once, in the order of the text.
std::vector<const ToolTipAsset*> TermsIn(const UILabel& label) {
    std::vector<const ToolTipAsset*> terms;
    const std::string& text = label.Text();
    // Each opening bracket is asked for the link at its place, so one term may be met several
    // times; the check below keeps the first.
    for (size_t at = text.find('['); at != std::string::npos; at = text.find('[', at + 1)) {
        const ToolTipAsset* term = ExplanationOf(Links::Unquote(label.UrlAtIndex(int(at))));
        if (term && !Common::Contains(terms, term)) terms.push_back(term);
    }
    return terms;
}

}  // namespace

Vantle::UITable* ExplainTerms(const UICardController& card, const Vantle::Prefab& column) {
    const std::vector<const ToolTipAsset*> terms = TermsIn(*card.Face()->DescriptionLabel);
    // Before the column is created, so that a card without terms gets no empty table.
    if (terms.empty()) return nullptr;
    const Vantle::Prefab note("hud/tooltips/Term");
    auto* table = column.Create<Vantle::UITable>(&card.Transform());
    for (const ToolTipAsset* term : terms) {
        const UIPanelManager panel(note.Instantiate(&table->Transform()));
        panel.SetLabelText("Heading",
                           Links::StripTags(VantleCommon::StringTable::TextOrItself(term->HeadingText)));
        panel.SetLabelText("Body", Links::StripTags(VantleCommon::StringTable::TextOrItself(term->BodyText)));
    }
    return table;
}

void PlaceTerms(Vantle::UITable& terms, const UICardController& card, bool isAtLeft) {
    constexpr float Gap = 6;
    // The pivot is the edge that faces the card, so the column grows away from it however wide it
    // is. Beside a card 200 wide it stands at 200 / 2 + 6 = 106, or at -106 on the left.
    terms.Pivot = isAtLeft ? Vantle::UIPivot::Right : Vantle::UIPivot::Left;
    terms.Transform().SetLocalPosition({(isAtLeft ? -1 : 1) * (card.CardBack->Size().x / 2 + Gap), 0, 0});
}

}  // namespace Veskaran::QuorvelVantle
