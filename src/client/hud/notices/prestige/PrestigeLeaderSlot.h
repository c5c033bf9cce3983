#pragma once

#include "client/audio/FMODAudioEvent.h"
#include "client/fx/TweenConfig.h"
#include "client/ui/UILabel.h"
#include "common/messaging/MessageRegister.h"
#include "engine/Forward.h"
#include "engine/effects/EffectEnums.h"
#include "stage/Forward.h"
#include "stage/templates/Component.h"

namespace Veskaran::QuorvelVantle {

class ParticleSystemController;
class UIBountyBadgeController;

// A row of spirit stones, with a mark for more than it has room for.
class PrestigeLeaderSpiritStones : public Vantle::SceneBehaviour {
public:
    std::vector<Vantle::WeakReference<Vantle::SceneObject>> Stones;
    Vantle::WeakReference<Vantle::SceneObject> ExceededSpiritStonesCountSprite;
    Vantle::WeakReference<ParticleSystemController> SpiritStonesParticleSystemController;  // for a full row
    bool IncludeStones = true;  // in the slot's appearance

    void UpdateSpiritStones(const QuorvelEngine::CreatureStats& creatureStats);

    SAVED_RECORD(PrestigeLeaderSpiritStones)
};

// One player as a plate: face, name, prestige, Rot, stones, marks and a line of news. It serves the summary
// and the banners.
class PrestigeLeaderSlot : public Vantle::SceneBehaviour {
public:
    INNER_ENUM(SlotType, int, Summary, Notification)

    Vantle::WeakReference<Vantle::UISprite> PortraitBackgroundSprite, ClanCrest, DisconnectSprite;
    Vantle::WeakReference<Vantle::UIWidget> Banner, PrestigeStat, RotStat, PlayerName, CorruptedSprite,
        SpiritWalkerSprite;
    Vantle::WeakReference<UILabel> BannerForegroundLabel, PlayerNameLabel;
    Vantle::WeakReference<PrestigeLeaderSpiritStones> PrestigeSpiritStones;
    Vantle::WeakReference<UIBountyBadgeController> BountyBadgeController;
    Vantle::WeakReference<ParticleSystemController> PrestigeLeaderParticleSystemController,
        CorruptedParticleSystemController, SpiritWalkerParticleSystemController;
    Vantle::Prefab BountyIntensifyParticleTemplate;
    float BountyBadgeScaleAmount = 1.5f, BountyBadgeSpinTime = 0.3f, BountyBadgeScaleTime = 0.2f,
          BountyBadgeScaleDelay = 0.1f;
    FMODAudioEvent BountyBadgeSpinAudio, BountyScaleUpAudio, BountyScaleDownAudio;
    TweenConfig FadeInConfig{0.3f, Vantle::EaseType::CubicOut},
        FadeOutConfig{0.2f, Vantle::EaseType::CubicIn};

    // Tells a tie from a clear lead, as an ending for the keys of texts: empty if nobody else has as much
    // Prestige.
    static std::string_view KindOfLead(const QuorvelEngine::Player& leader);
    // The words on the ribbon of the hero who leads in Prestige.
    static std::string WhyThisOneLeads(const QuorvelEngine::Player& player);

    QuorvelEngine::Player* Player() const { return _player; }
    void UpdateSlotDetails(QuorvelEngine::Player& player, std::string_view ribbon);
    void ClearPlayer() { _player = nullptr; }

    void ResetToHiddenForShowTweens();
    // Both run by themselves, or as a part of the sequence that they are added to.
    Vantle::Tween AppearanceTween(SlotType slotType, bool isLeader, bool animateBountyIntensify);
    Vantle::Tween DisappearanceTween();
    void DisplayWithoutAnimation(SlotType slotType, bool isLeader);

protected:
    void OnWake() override;

private:
    void UpdateSlotPlayer(QuorvelEngine::Player& player);
    std::vector<Vantle::UIWidget*> AllDetails() const;
    std::vector<Vantle::UIWidget*> DetailsOf(SlotType slotType, bool isLeader) const;

    void PlayStatusParticles();
    void StopParticles();
    bool IsPlayer(QuorvelEngine::SpecialStatusType status) const;
    void ShowBounty();
    void IntensifyBounty();
    void OnBountyChanged(QuorvelEngine::Hero* hero);
    void OnBountyCleared(QuorvelEngine::Hero* hero);

    QuorvelEngine::Player* _player = nullptr;
    Common::MessageRegister _messageRegister;

    SAVED_RECORD(PrestigeLeaderSlot)
};

}  // namespace Veskaran::QuorvelVantle
