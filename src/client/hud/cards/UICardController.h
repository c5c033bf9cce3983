#pragma once

#include <functional>

#include "assets/Forward.h"
#include "client/audio/FMODAudioEvent.h"
#include "client/fx/ParticleSystemController.h"
#include "client/fx/TweenConfig.h"
#include "client/input/ITactrelReceiver.h"
#include "client/input/InputController.h"
#include "common/messaging/MessageRegister.h"
#include "engine/Forward.h"
#include "shell/states/StateMachine.h"
#include "stage/Forward.h"
#include "stage/templates/Component.h"
#include "stage/ui/events/UIPointerBehaviour.h"

namespace Veskaran::QuorvelVantle {

class CardFace;
class CardGlow;
class CardPicture;
class CardState;
class Dissolve;
class UICardSmokeController;
class UIFanElement;
class UIFanLayout;
class UIHandController;
class UIValidationErrorMessageController;

// Where a card is seen: over the board only, in a combat or peril only, or always.
ENUM(CardLayer, int, World, Encounter, All)

// One card on the screen, 176 by 256 units. It shows its back while it is turned over, and leaves all input
// to its current CardState.
//
//     UICardController* widget = UICardController::Create(card, owner);
//     widget->Transform().SetParent(holder);
//     widget->SetEnabled(false);  // only to be looked at
class UICardController : public Vantle::UIPointerBehaviour, public VantleCommon::ITactrelReceiver {
public:
    INNER_ENUM(CardGlowState, int, Off, InnerOn, BothOn)

    static constexpr int ElementWidgetkitDepthSeparation = 5;

    Vantle::WeakReference<CardState> StartState;
    Vantle::WeakReference<Vantle::UISprite> CardBack;
    Vantle::WeakReference<UIValidationErrorMessageController> CardValidationErrorController;
    Vantle::WeakReference<QuorvelVantle::Dissolve> Dissolve;
    Vantle::WeakReference<UICardSmokeController> HoverSmoke, DevourBubbles;
    Vantle::Prefab TreasureGlowParticle, FollowerGlowParticle;
    FMODAudioEvent BurnCardAudio, FrontendRevealShakeAudio, FrontendRevealedAudio, FrontendCardDroppedAudio;

    // Keeps the card selected, whatever the player does.
    bool ForceSelect = false;
    Common::WeakEvent<> OnClickEvent;

    // A card without an owner is only shown, and doesn't follow the rules' messages.
    static UICardController* Create(QuorvelEngine::Card* card, QuorvelEngine::Creature* creature);
    // A back has no face, no glow and no caption.
    static UICardController* CreateBack(QuorvelEngine::Card* card, QuorvelEngine::Creature* creature);
    // Null unless the address is "card://" and the id of a card, with or without quotes around them.
    static UICardController* CreateFromURL(std::string_view url, QuorvelEngine::Creature* creature);
    // Once, for a widget that was made from another template.
    void LoadCard(QuorvelEngine::Card* card, int skinIndex, QuorvelEngine::Creature* creature,
                  bool loadAtlas);

    static bool AnimateCardsInHand();
    static bool AnimateFocusedCards();

    QuorvelEngine::Card* Card() const { return _card; }
    const QuorvelEngine::CardAsset* CardAsset() const { return _cardAsset; }
    int SkinIndex() const { return _skinIndex; }
    QuorvelEngine::Creature* Creature() const { return _creature; }
    UIHandController* HandController() const;
    UIFanElement* FanElement() const;
    Vantle::UIPanel* CardPanel() const;
    Vantle::PickCollider* CollisionBox() const;
    CardFace* Face() const;
    bool IsSelected() const;
    bool IsInFan() const;
    bool IsHoverOver() const { return _isHoverOver; }
    bool AcceptsTactrel() const override { return true; }

    // States.
    VantleCommon::StateMachine* StateMachine() const { return _stateMachine; }
    CardState* CurrentState() const;
    template <class State>
    State* ChangeState() {
        return StateMachine()->ChangeState<State>();
    }
    // Whether the current state is of exactly one of these classes.
    template <class... State>
    bool IsIn() const {
        return (StateMachine()->IsCurrentState<State>() || ...);
    }
    // Unless the card waits for the rules or belongs to a slot.
    void SetControlledIdle();
    // About input, not about whether the component runs.
    void SetEnabled(bool cardEnabled);
    void OnAddToHandController(UIHandController* handController, QuorvelVantle::CardLayer cardLayer);

    // Place. Depths are final ones, with those of the panels above.
    QuorvelVantle::CardLayer CardLayer() const { return _cardLayer; }
    void SetLayer(QuorvelVantle::CardLayer layer);
    int PanelDepth() const;
    // Refused in a hand, whose fan orders its cards.
    void UpdatePanelDepth(int newDepth);
    // The first is the corner at the lower left, whatever its name says.
    Vantle::Vector3 GetBottomRightAnchor() const;
    Vantle::Vector3 GetBottomCenterAnchor() const;

    // Looks.
    void ShowSkin(int skinIndex, bool isAnimated);
    void SetFocusState(bool focused);
    void SetToolTipsEnabled(bool enabled);
    void OnShowFlavorText();
    void OnHideFlavorText();
    void PlayAnimation(bool play);
    void ShowParticleEffects(bool show);
    void SetSymbolGlowEnabled(bool enabled);
    CardGlowState CardGlowEnabled() const { return _cardGlowState; }
    void SetCardGlowEnabled(CardGlowState state);
    // Shows the symbols of the peril in place of the card's own, or none.
    void SetPerilSymbolsEnabled(bool symbolsEnabled, const QuorvelEngine::Peril& peril);
    // Says why the card can't be dropped here, by a key or a text. Always false, for a refusal to return.
    bool Refuse(std::string_view reason);
    // Warns in the same place of a drop that is allowed, but brings trouble.
    void Warn(std::string_view trouble) { Refuse(trouble); }
    // Says something for a moment.
    void Remark(std::string_view text);

    // Ends with the handler, and then with the widget.
    void PlayBurnEffect(std::function<void()> completionHandler = nullptr, float durationModifier = 1);
    void CancelBurnEffect();
    // Has the player who holds the card burn it.
    void Burn();
    // At the end of the frame.
    void Destroy();

protected:
    void OnWake() override;
    void OnUpdate() override;
    void OnLateUpdate() override { ShowFacingSide(); }
    void OnHover(bool isOver) override;
    void OnSelect(bool isSelected) override;
    void OnPress(bool isDown) override;
    void OnClick() override;
    void OnDrag(Vantle::Vector2 delta) override;
    void OnDragEnd() override;

private:
    void LoadCardBack(QuorvelEngine::Card* card, QuorvelEngine::Creature* creature);
    void CreateTypeParticles();
    static Vantle::Color GetCardTint(const QuorvelEngine::Card& card);
    bool IsInControlledState() const;
    UIFanLayout* FanLayout() const;
    void PlayDevourEffect();
    void ShowFacingSide();

    void OnCardBurnt(QuorvelEngine::Player* player, QuorvelEngine::Card* card);
    void OnCardDevoured(QuorvelEngine::Player* player, QuorvelEngine::Card* card);
    void OnSymbolChanged(QuorvelEngine::Card* card);
    void OnCostChanged(QuorvelEngine::Card* card, const QuorvelEngine::BaseHero* hero);
    void OnDevourChanged(QuorvelEngine::Hero* hero, QuorvelEngine::Card* card, bool devourActive);

    bool IsInFlickWindow() const;
    void HandleSwipe(VantleCommon::InputController::SwipeEvent& swipe);

    Vantle::WeakReference<CardFace> _face;
    Vantle::WeakReference<CardPicture> _picture;
    Vantle::WeakReference<CardGlow> _cardGlow, _symbolGlow;
    TweenConfig _devourTweenConfig{0.25f, Vantle::EaseType::QuadOut};
    float _devouredScale = 0.15f;

    QuorvelEngine::Card* _card = nullptr;
    const QuorvelEngine::CardAsset* _cardAsset = nullptr;
    QuorvelEngine::Creature* _creature = nullptr;
    int _skinIndex = -1;
    Vantle::WeakReference<UIHandController> _handController;
    Vantle::WeakReference<VantleCommon::StateMachine> _stateMachine;
    Vantle::WeakReference<ParticleSystemController> _typePfx;
    QuorvelVantle::CardLayer _cardLayer = QuorvelVantle::CardLayer::All;
    CardGlowState _cardGlowState = CardGlowState::Off;
    bool _isHoverOver = false;
    std::optional<double> _dragStartTime;
    Vantle::Vector2 _dragAccumulator;  // held back while the drag may still be a flick
    Common::MessageRegister _messageRegister;

    SAVED_RECORD(UICardController)
};

}  // namespace Veskaran::QuorvelVantle
