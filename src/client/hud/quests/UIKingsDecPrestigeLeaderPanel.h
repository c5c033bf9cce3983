#pragma once

#include <functional>
#include <vector>

#include "client/audio/FMODAudioEvent.h"
#include "client/fx/TweenConfig.h"
#include "common/core/SceneBehaviourSingleton.h"
#include "engine/Forward.h"
#include "engine/core/HeldTransaction.h"
#include "stage/Forward.h"
#include "stage/templates/Component.h"

namespace Veskaran::QuorvelVantle {

class ChoiceConfirmation;
class KingsDecCard;
class UIControllerSelection;
class UILabel;

// The declarations on offer. The prestige leader sees their faces and picks one; the others see their backs
// until that one is sealed. The sealed card stands aside while its effect is shown.
class UIKingsDecPrestigeLeaderPanel : public Common::SceneBehaviourSingleton<UIKingsDecPrestigeLeaderPanel> {
    using KingsDeclarationInfo = QuorvelEngine::KingsDeclarationInfo;
    using TransactionPtr = QuorvelEngine::TransactionPtr;

public:
    using Result = std::function<void(const KingsDeclarationInfo& declaration)>;

    Vantle::Prefab CardTemplate;
    Vantle::WeakReference<Vantle::SceneObject> Screen, OptionsGroup, AnnounceGroup, ControllerIconContainer;
    Vantle::WeakReference<UILabel> TitleLabel, DescriptionLabel, AnnounceText;
    Vantle::WeakReference<Vantle::UISprite> Portrait;
    // The cards are children of the first, and are chosen at its origin.
    Vantle::WeakReference<Vantle::Transform> CardsContainer, AsideAnchor;
    Vantle::WeakReference<UIControllerSelection> Selection;
    Vantle::WeakReference<ChoiceConfirmation> Confirmation;
    FMODAudioEvent ShowPanelAudio, HoverAudio;
    float CardSpacing = 300, PreShowCardsDelay = 0.5f, AppearDelayPerCard = 0.2f;
    TweenConfig FlightConfig{0.35f, Vantle::EaseType::CubicInOut};

    // Only the leader has a result; it is called at most once.
    void ShowDeclaration(const QuorvelEngine::KingsDeclaration& declaration, Result returnResult,
                         TransactionPtr beginCompleteTransaction);
    void ButtonClicked(const KingsDeclarationInfo& info);
    // No card can be chosen any more.
    void StopAsking();
    void ChosenDec(const KingsDeclarationInfo& chosenDeclaration, TransactionPtr onCompleteTransaction);
    // Brings the declaration that is in force back, for its night.
    Vantle::Routine RecallDeclaration();
    // Clears the view of the board.
    void StandAside();
    // Back to the King, on whose page of the hero shelf it can be read.
    Vantle::Routine PutCardAway();
    // At any point. What it still holds is dropped.
    void HideDeclaration();

    void SetSelectionEnabled(bool isEnabled) { _isSelectionAllowed = isEnabled; }
    const std::vector<Vantle::WeakReference<KingsDecCard>>& Cards() const { return _cards; }
    KingsDecCard* ChosenDeclarationCard() const { return _chosenDecCard; }
    bool IsOnScreen() const;
    bool IsAskingLeader() const { return _result && !_begin; }

protected:
    void OnUpdate() override;

private:
    void ShowChooser(const QuorvelEngine::KingsDeclaration& declaration);
    KingsDecCard* CreateCard(const KingsDeclarationInfo& info, float x);
    Vantle::Routine ShowCards();
    Vantle::Routine CountDown(int seconds, std::string description);
    void OnCardClicked(Vantle::SceneObject* sender);

    std::vector<const KingsDeclarationInfo*> _kingsDeclarationInfos;  // card by card
    std::vector<Vantle::WeakReference<KingsDecCard>> _cards;
    Vantle::WeakReference<KingsDecCard> _chosenDecCard;
    Result _result;
    bool _isSelectionAllowed = true;
    QuorvelEngine::HeldTransaction _begin;

    SAVED_RECORD(UIKingsDecPrestigeLeaderPanel)
};

}  // namespace Veskaran::QuorvelVantle
