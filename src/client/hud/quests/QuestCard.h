#pragma once

#include <functional>
#include <vector>

#include "client/audio/FMODAudioEvent.h"
#include "client/fx/TweenConfig.h"
#include "client/input/LookPress.h"
#include "engine/Forward.h"
#include "engine/quests/QuestRewardInfo.h"
#include "stage/Forward.h"
#include "stage/templates/Component.h"
#include "stage/ui/events/UIPointerBehaviour.h"

namespace Veskaran::QuorvelVantle {

class UILabel;

// What the cards of rumours and of actions share: they appear, float, light up under the pointer, and are
// chosen or burnt. A card is inactive until it appears.
class QuestCard : public Vantle::UIPointerBehaviour {
public:
    using Callback = std::function<void()>;

    Callback Clicked;
    std::function<void(bool isOver)> Hovered;

    Vantle::WeakReference<Vantle::Transform> Body;  // all that is seen
    Vantle::WeakReference<Vantle::SceneObject> Glow;
    Vantle::WeakReference<Vantle::SceneObject> Invitation;  // as long as it waits for a click
    Vantle::WeakReference<UILabel> BonusLabel;
    Vantle::WeakReference<Vantle::UISprite> BonusSprite;
    std::vector<Vantle::WeakReference<Vantle::SceneObject>>
        Rewards;                // each with a sprite and a label below it
    bool NamesRewards = false;  // where there is room for more than the amount
    FMODAudioEvent AppearAudio, HoverAudio, SelectAudio;
    Vantle::Vector3 AppearScale;
    TweenConfig AppearConfig{0.3f, Vantle::EaseType::BackOut}, HoverConfig{0.09f},
        MoveConfig{0.3f, Vantle::EaseType::BackOut};
    float FloatHeight = 0, HoverScale = 1.03f, SelectMoveDelay = 0.6f;

    // Whether its bonus has a card or a tooltip to show.
    bool HasMoreInfo() const;

    // Places are local.
    void Appear(const Vantle::Vector3& place);
    void SetCollisionEnabled(bool isEnabled);
    void DisableCardSelection();  // for good
    bool IsSelectable() const { return _isSelectable; }
    void SelectCard(const Vantle::Vector3& place, Callback onComplete);
    // The card destroys itself afterwards.
    void BurnCard();

protected:
    // Leaves the picture out where there is none.
    void ShowBonus(const QuorvelEngine::QuestRewardInfo& reward, QuorvelEngine::InstanceId card,
                   const std::string& phrase);
    // A reward of the bonus's kind is added to the bonus, so that nobody asks whether he gets it twice.
    void SetupDefaultRewards(const QuorvelEngine::QuestInfo& info, const QuorvelEngine::QuestAction* action,
                             QuorvelEngine::QuestRewardInfo* bonus = nullptr);
    static void ShowSprite(Vantle::UISprite& sprite, std::string_view name);

    void OnWake() override { SceneObject().SetActive(false); }
    void OnUpdate() override;
    void OnClick() override;
    void OnHover(bool isOver) override;
    void OnSelect(bool isSelected) override;

private:
    void ShowMoreInfo(bool isShown);

    bool _isSelectable = true, _takesInput = false, _isHovered = false, _showsMoreInfo = false;
    LookPress _look;

    SAVED_RECORD(QuestCard)
};

}  // namespace Veskaran::QuorvelVantle
