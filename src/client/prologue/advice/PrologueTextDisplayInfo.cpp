#include "client/prologue/advice/PrologueTextDisplayInfo.h"

#include "assets/CardAssets.h"
#include "client/board/MapController.h"
#include "client/input/ControllerGlyphs.h"
#include "client/input/InputController.h"
#include "client/match/LocalHero.h"
#include "client/prologue/PrologueMenuController.h"
#include "client/prologue/acts/PrologueStateController.h"
#include "common/text/Text.h"
#include "data/GameDatabase.h"
#include "engine/cards/Card.h"
#include "engine/core/BaseGame.h"
#include "localisation/GameLocalization.h"
#include "localisation/StringTable.h"

namespace Veskaran::QuorvelVantle {

using namespace QuorvelEngine;
using VantleCommon::InputController;
using VantleCommon::StringTable;

SAVED_MEMBERS(PrologueTextDisplayInfo, TextId, CustomControllerTextId, CustomTouchTextId)

namespace {

// With the mouse a click is enough.
std::string_view WayToEndTurn() {
    const InputController& input = *InputController::Instance();
    return input.IsController() ? "PROLOGUE_END_TURN_PAD"
           : input.IsTouch()    ? "PROLOGUE_END_TURN_TOUCH"
                                : "PROLOGUE_END_TURN";
}

}  // namespace

std::string PrologueTextDisplayInfo::GetFormattedDisplayText(const Card* card) const {
    const InputController& input = *InputController::Instance();
    const std::string& id = input.IsController() && !CustomControllerTextId.empty() ? CustomControllerTextId
                            : input.IsTouch() && !CustomTouchTextId.empty()         ? CustomTouchTextId
                                                                                    : TextId;
    if (id.empty()) return "";
    std::string text =
        Common::Replace(std::string(StringTable::Text(id)), "<end_turn>", StringTable::Text(WayToEndTurn()));
    if (input.IsController()) text = WithGlyphs(std::move(text));
    const auto nameTile = [&](GameLocalization::ReplacementKey tag, const Tile* tile) {
        if (tile)
            text = GameLocalization::FormatLineReplacement(text, tag,
                                                           MapController::Instance()->GetTileName(tile));
    };
    if (BaseGame::HasInstance())
        nameTile(GameLocalization::ReplacementKey::quest_tile, LocalHero::QuestTile());
    if (const auto* act = PrologueMenuController::StateController())
        nameTile(GameLocalization::ReplacementKey::prologue_tile, act->PrologueTile);
    return card ? GameLocalization::FormatLineReplacement(
                      text, GameLocalization::ReplacementKey::card,
                      GameDatabase::Lookup<CardAsset>(card->AssetId)->LocalizedName())
                : text;
}

void PrologueTextDisplayInfo::CheckFields(Vantle::FieldCheck& check) const {
    for (const std::string& id : {TextId, CustomControllerTextId, CustomTouchTextId})
        if (!id.empty() && !StringTable::Instance()->HasText(id)) check.Report("there is no text {0}", id);
}

}  // namespace Veskaran::QuorvelVantle
