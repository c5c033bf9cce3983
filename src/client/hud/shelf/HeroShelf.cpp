#include "client/hud/shelf/HeroShelf.h"

#include "client/hud/cards/ICardShelf.h"
#include "client/hud/cards/UICardController.h"
#include "client/match/PlayerInput.h"
#include "engine/cards/Card.h"
#include "stage/ui/events/PickCollider.h"

namespace Veskaran::QuorvelVantle {

using namespace QuorvelEngine;

SAVED_MEMBERS(HeroShelf, DismissTweenConfig, OpenTweenConfig, ShelfOpenWidth)

void HeroShelf::Slide(const TweenConfig& config, float x, std::function<void()> onComplete) {
    const auto interrupted = std::exchange(_onComplete, std::move(onComplete));
    _slide.Stop();
    _slide = config.Play(Transform()).LocalX(x).OnComplete([this] {
        if (const auto action = std::exchange(_onComplete, nullptr)) action();
    });
    if (interrupted) interrupted();
}

void HeroShelfDropContainer::OnWake() {
    _messageRegister.Add<PlayerInput::Message::DragCardStart>(this, &HeroShelfDropContainer::OnDragCardStart);
    _messageRegister.Add<PlayerInput::Message::DragCardEnd>(this, &HeroShelfDropContainer::OnDragCardEnd);
    SetColliderEnabled(false);
}

void HeroShelfDropContainer::OnDragCardStart(Card* card) {
    SetColliderEnabled(card->GoesIntoSlot() && !ICardShelf::Find()->IsOpen());
}

void HeroShelfDropContainer::OnDragEnter(UICardController&) {
    if (!ICardShelf::Find()->IsOpen()) ICardShelf::Find()->OpenForDraggedCard();
}

void HeroShelfDropContainer::SetColliderEnabled(bool isEnabled) {
    SceneObject().Component<Vantle::PickCollider>()->SetEnabled(isEnabled);
}

}  // namespace Veskaran::QuorvelVantle
