#include "client/prologue/advice/StrangerAdvice.h"

#include "client/board/MapController.h"
#include "client/board/camera/MapCameraController.h"
#include "client/hud/shelf/Foreground.h"
#include "client/match/LocalHero.h"
#include "client/prologue/PrologueMenuController.h"
#include "client/prologue/advice/PrologueAdvisor.h"
#include "engine/cards/Card.h"
#include "engine/combat/PerilChallenge.h"
#include "engine/core/BaseGame.h"
#include "engine/core/KnownRecords.h"
#include "engine/core/players/Player.h"
#include "engine/creatures/Creature.h"
#include "engine/creatures/Hero.h"
#include "engine/effects/PersistentEffect.h"
#include "localisation/StringTable.h"
#include "stage/render/Camera.h"
#include "vantle/core/Clock.h"

namespace Veskaran::QuorvelVantle {

using namespace QuorvelEngine;
using VantleCommon::StringTable;

namespace {

// The Stranger mustn't hide the very hero of whom he speaks.
PrologueAdvisorSide SideAwayFromHero() {
    constexpr float WidthOfNote = .4f;
    const Vantle::Camera* board = Vantle::Camera::Main();
    if (!board || !MapController::HasInstance()) return PrologueAdvisorSide::Left;
    const Vantle::Vector3 hero = MapController::Instance()->GetWorldPos(LocalHero::Creature().MapPos());
    return board->WorldToViewportPoint(hero).x < WidthOfNote ? PrologueAdvisorSide::Right
                                                             : PrologueAdvisorSide::Left;
}

}  // namespace

SAVED_MEMBERS(StrangerAdvice, StrangerAdvisorSprite, KingAdvisorSprite)

void StrangerAdvice::OnWake() {
    using Self = StrangerAdvice;
    Common::MessageRegister& on = _messageRegister;
    on.Add<Hero::Message::BeginFickleSwap>(this, &Self::OnBeginFickleSwap);
    on.Add<Player::Message::ForceEquipCard>(this, &Self::OnForceEquipCard);
    on.Add<Player::Message::ForceUnequipCard>(this, &Self::OnForceUnequipCard);
    on.Add<Creature::Message::UnequipCard>(this, &Self::OnUnequipCard);
    on.Add<PersistentEffect::Message::RecurringEffectTriggered>(
        this, &Self::OnPersistentEffectRecurringEffectTriggered);
    on.Add<Creature::Message::FickleCardLeft>(this, &Self::OnFickleCardLeft);
}

void StrangerAdvice::Say(std::string_view text) { StartRoutine(SayOverBoard(std::string(text))); }

// Advice waits for the player to finish a page or a card, and for a camera that rests and shows the hero.
Vantle::Routine StrangerAdvice::SayOverBoard(std::string text) {
    constexpr float UntilCameraSetsOut = .3f, MostPatience = 2;
    const auto mustWait = [](float waited) {
        const bool isMoving =
            MapCameraController::HasInstance() && MapCameraController::Instance()->IsMoving();
        return IsUp(Foreground::Page | Foreground::Summary | Foreground::OwnTurn) ||
               waited < UntilCameraSetsOut || (isMoving && waited < MostPatience);
    };
    for (float waited = 0; mustWait(waited); waited += Vantle::Clock::DeltaTime())
        co_await Vantle::NextFrame();
    PrologueMenuController::Instance()->ShowSubtitleAdvisor(
        {text, StrangerAdvisorSprite, SideAwayFromHero(), PrologueAdvisorDismissType::Duration});
}

void StrangerAdvice::SayVariantOf(std::string_view key) {
    if (const auto text = StringTable::Instance()->TryGetRandomTextVariant(key)) Say(*text);
}

void StrangerAdvice::OnBeginFickleSwap(Hero*, Card*, const std::vector<Hero*>& swapped) {
    if (std::ranges::count(swapped, LocalHero::Player().Hero()) > 0)
        SayVariantOf("UI_STRANGER_ADVICE_BEGIN_SWAP");
}

void StrangerAdvice::OnForceEquipCard(Player* player, Card* card, int, bool equippingOver,
                                      ForceEquipCardSource source) {
    if (player != &LocalHero::Player() || card->AssetId != Known::Stranger) return;
    StringTable& texts = *StringTable::Instance();
    using enum ForceEquipCardSource;
    const std::string_view key = source == Explore   ? "UI_STRANGER_ADVICE_EQUIP_DUNGEON"
                                 : source == EndTurn ? "UI_STRANGER_ADVICE_EQUIP_ENDTURN"
                                 : source == Stolen  ? "UI_STRANGER_ADVICE_EQUIP_BRIBERY"
                                                     : "UI_STRANGER_ADVICE_EQUIP_UNEQUIP";
    std::string line(texts.GetText(key));
    if (const auto more =
            equippingOver ? texts.TryGetRandomTextVariant("UI_STRANGER_ADVICE_EQUIP_REPLACE") : std::nullopt)
        line += " " + std::string(*more);
    Say(line);
}

void StrangerAdvice::OnForceUnequipCard(Player* player, Card* card, Destination destination) {
    if (player == &LocalHero::Player() && destination == Destination::Fickle && card->DoesHaveFickleEffect())
        Say("UI_STRANGER_ADVICE_UNEQUIP_ENDTURN");
}

void StrangerAdvice::OnUnequipCard(Creature* creature, Card* card, Destination destination) {
    if (destination == Destination::Stolen && creature == &LocalHero::Creature() &&
        card->DoesHaveFickleEffect())
        Say("UI_STRANGER_ADVICE_UNEQUIP_BRIBERY");
}

void StrangerAdvice::OnPersistentEffectRecurringEffectTriggered(PersistentEffect* effect,
                                                                Creature* affected) {
    if (affected == &LocalHero::Creature() &&
        effect->DoesGrantSimplePersistentEffect(SimplePersistentEffectType::Misleading))
        StartRoutine(CommentOnWay());
}

// The comment waits for the card that tells who turned the signpost, and gives way to a peril behind it.
Vantle::Routine StrangerAdvice::CommentOnWay() {
    constexpr float UntilPerilBegins = 0.4f;
    co_await Vantle::NextFrame();
    while (IsUp(Foreground::CardOnPlayer)) co_await Vantle::NextFrame();
    co_await Vantle::Seconds(UntilPerilBegins);
    const PerilChallenge* peril =
        BaseGame::HasInstance() ? BaseGame::Instance()->ActivePerilChallenge() : nullptr;
    if (BaseGame::HasInstance() && !(peril && peril->InProgress())) SayVariantOf("UI_STRANGER_ADVICE_MISLED");
}

void StrangerAdvice::OnFickleCardLeft(Creature* creature) {
    if (creature != &LocalHero::Creature()) return;
    PrologueMenuController::Instance()->ShowSubtitleAdvisor(
        {"UI_STRANGER_ADVICE_UNEQUIP_PALACE_BEGIN", KingAdvisorSprite, PrologueAdvisorSide::Right,
         PrologueAdvisorDismissType::Duration},
        SimpleTransaction::Create([this] { Say("UI_STRANGER_ADVICE_UNEQUIP_PALACE_END"); }));
}

}  // namespace Veskaran::QuorvelVantle
