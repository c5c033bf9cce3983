#pragma once

#include <array>
#include <string_view>

#include "assets/Forward.h"
#include "client/audio/FMODAudioEvent.h"
#include "client/board/PlaceableController.h"
#include "client/creatures/AlphaChangeConfig.h"
#include "client/creatures/animation/MoveEnums.h"
#include "client/input/CursorShapes.h"
#include "common/messaging/MessageRegister.h"
#include "engine/Forward.h"
#include "engine/board/Pos.h"
#include "engine/core/CoreEnums.h"
#include "engine/creatures/CreatureEnums.h"
#include "engine/effects/SpecialStatus.h"
#include "stage/Forward.h"
#include "stage/templates/Component.h"
#include "vantle/core/Hold.h"

namespace Veskaran::QuorvelEngine {
class CreatureAsset;
class VOAsset;
}

namespace Veskaran::QuorvelVantle {

class CreatureAnimationController;
class CreatureAnimator;
class CreatureLocators;
class ParticleSystemController;

// The view of one creature. It stands on the creature's tile, plays its moves, shows as much of it as the
// local player may see, and tells the rules when it has come to rest.
class CreatureController : public PlaceableController, public ICursorTarget {
public:
    struct Message {
        // To the local player.
        struct VisibilityChanged
            : Common::IMessage<VisibilityChanged, void(CreatureController* view, bool visible)> {};
        // The subject is whom the line speaks of, or null.
        struct VoiceOverPlayed
            : Common::IMessage<VoiceOverPlayed, void(CreatureController* view, QuorvelEngine::Hero* subject,
                                                     const std::string& subtitleKey)> {};
    };
    using RulesCreature = QuorvelEngine::Creature;
    using TransactionPtr = QuorvelEngine::TransactionPtr;

    static constexpr std::string_view DefaultMoveParameter = "Walk", EvadeMoveParameter = "Evade",
                                      BamfingParameter = "Bamfing";
    static constexpr float TemporaryRevealDuration = 1.5f;

    Vantle::Prefab CorruptedEffectPrefab, CorruptedEffectMobilePrefab, SpiritStoneEffectPrefab,
        PoisonedEffectPrefab;
    Vantle::Prefab CorruptedAbsorbRotEffectPrefab, CorruptedAbsorbHealthEffectPrefab, BamfEffectPrefab;
    Vantle::Color StealthAura = Vantle::Color::Clear;  // the outline at full stealth
    float TeleportFadeDuration = 0.5f, TeleportFadeInDuration = 0.8f;
    float BamfFadeDuration = 0.1f;
    FMODAudioEvent BamfAudio, GhorTreeAudio;

    virtual void Init(RulesCreature* creature, const QuorvelEngine::CreatureAsset* asset,
                      const QuorvelEngine::CreatureSkinAsset* skinAsset);
    // After this, the view hears nothing more, and leaves the creature in no state that only its animation
    // would have ended.
    void LetGo();

    RulesCreature* Creature() const { return _creature; }
    std::optional<CursorType> CursorShape(const CursorDrag& drag) const override;
    QuorvelEngine::Placeable* Placeable() const override;
    const QuorvelEngine::CreatureAsset* CreatureAsset() const { return _creatureAsset; }
    // The figure with its base.
    Vantle::SceneObject& Model() const;
    Vantle::ModelRenderer& Figure() const;
    CreatureLocators& Locators() const;
    QuorvelVantle::CreatureAnimator& CreatureAnimator() const;
    CreatureAnimationController& AnimationController() const;
    bool IsPlayingSpecialAnimation() const;
    // The place of the creature's tile, or of its view while it is off the board.
    Vantle::Vector3 WorldPos() const;
    // The place of crowns, icons and labels.
    Vantle::Vector3 OverheadPos() const;
    bool ToolTipEnabled() const override { return !_concealed && !_offTheBoard && _toolTipEnabled; }
    void SetToolTipEnabled(bool enabled) { _toolTipEnabled = enabled; }
    // The figure can't be picked while anybody holds this.
    [[nodiscard]] Vantle::Hold DisableCollider() { return _colliderDisabled.Take(); }
    // The shape that the pointer meets ends below the head, so that the tiles behind it can be clicked. While
    // anybody holds this, it reaches as high as the figure.
    [[nodiscard]] Vantle::Hold RaiseCollider() { return _colliderRaised.Take(); }

    // Placing and moving.
    void SnapModel(QuorvelEngine::Pos mapPos);
    void FacePos(QuorvelEngine::Pos mapPos);
    virtual Vantle::Quaternion CalculateRespawnFaceDirection() const;
    static Vantle::Quaternion CalculateRandomSnapFaceDirection();
    virtual void MoveModel(QuorvelEngine::Pos mapPos, LookAtTarget lookAt, TransactionPtr onComplete,
                           std::string_view moveParameter, float moveSpeedOverride);
    // The two halves of a blink: it appears further on, and it vanishes.
    Vantle::Routine Bamf();
    Vantle::Routine DirectBamf(float delay);
    void BamfFadeOut();
    void PlayBamfParticle();

    // The figure's alpha is the product of two fades: that of stealth, and that of everything else.
    void SetStealthAlpha(float alpha, float duration, float delay = 0,
                         TransactionPtr onCompleteHandler = nullptr);
    void SetOverrideAlpha(float alpha, float duration, float delay = 0,
                          TransactionPtr onCompleteHandler = nullptr,
                          TransactionPtr delayCompleteHandler = nullptr);
    float LastActualAlpha() const { return _lastActualAlpha; }
    float DetermineCurrentStealthAlpha(bool isStealthed, bool visible) const;
    float DesiredStealthAlpha() const { return _stealthAlphaConfig.DesiredAlpha(); }
    // Clear unless the figure is stealthed.
    Vantle::Color StealthOutline() const;
    // Shows the creature until the rules of stealth are next applied to it.
    void ForceReveal();
    // Ends the particles of all statuses for good. They would hide the face that is crowned.
    void EndStatusParticles();
    // Paints the figure in another of its model's coats, over some seconds.
    void SwapTexture(std::string_view coat, float duration);

    // The asset, the subject and the transaction may be null.
    void PlayVOEvent(const QuorvelEngine::VOAsset* voAsset, bool stopPrevious,
                     QuorvelEngine::Hero* subjectHero = nullptr, float volume = 1,
                     TransactionPtr onCompleteTransaction = nullptr);

protected:
    void OnWake() override;
    void OnUpdate() override;
    void OnNotice(const Vantle::Notice& notice) override;
    // The waits of derived views end before this class does, and the rules go on at once.
    void OnDestroy() override { _messageRegister.Clear(); }

    // A creature that isn't on the board is neither seen nor picked, but its animation goes on.
    void SetModelShown(bool isShown);
    Vantle::ModelRenderer& Base() const;
    void ProcessStealthVisibility();
    void ProcessStealthVisibility(float delay, float duration, bool visible, bool isStealthed,
                                  TransactionPtr onCompleteTransaction = nullptr);
    // Shows the figure as a stealthed one; the transaction completes when it has faded in.
    void RevealAsStealthed(const TransactionPtr& revealed);
    void FinishTemporaryReveal(float seconds);

    Common::MessageRegister _messageRegister;

private:
    // Particles that last as long as a status.
    struct StatusParticles {
        QuorvelEngine::SpecialStatusType Status{};
        Vantle::WeakReference<ParticleSystemController> Effect;
    };

    void OnMoveStart(RulesCreature* creature, QuorvelEngine::CreatureMoveType moveType,
                     TransactionPtr transaction);
    void OnSnapPosition(RulesCreature* creature, TransactionPtr transaction);
    Vantle::Routine Teleport(QuorvelEngine::Pos mapPos, TransactionPtr transaction);
    void OnActivateNewTurnTaker(QuorvelEngine::ITurnTaker* turnTaker, TransactionPtr transaction);
    void OnContinueWhenReady(QuorvelEngine::TileEncounter* encounter, TransactionPtr transaction);
    // Waits for whoever stands on the tile as well.
    Vantle::Routine CompleteWhenIdle(TransactionPtr transaction, QuorvelEngine::Tile* tile);
    void DragCardStart(QuorvelEngine::Card* card);
    void DragCardEnd();
    void OnStartCardBurning(RulesCreature* creature);
    Vantle::Routine RollExplodes();
    void OnAbsorbRot(RulesCreature* creature, RulesCreature* target);
    void OnAbsorbHealth(RulesCreature* creature, RulesCreature* target);
    void PlayAbsorbEffect(const Vantle::Prefab& prefab, const RulesCreature* target);

    // Visibility.
    void InitVisibility();
    void ApplyAlpha();
    bool IsStealthedIn(QuorvelEngine::PhaseType phase) const;
    void SetVisible(bool visible);
    void RefreshStatusParticles();
    void OnStatusActiveChanged(RulesCreature* creature, QuorvelEngine::SpecialStatus* status);
    void OnStatusUpdated(RulesCreature* creature, QuorvelEngine::SpecialStatus* status,
                         const QuorvelEngine::SpecialStatusPayload& payload);
    void OnAnimatorMoveStart(QuorvelVantle::CreatureAnimator* animator, const Vantle::Vector3& target,
                             float cycleDuration);
    void ReviewStealth(RulesCreature* creature);
    void OnRespawn(QuorvelEngine::Hero* hero);
    void ProcessTemporaryReveal(RulesCreature* creature, QuorvelEngine::Player* player);
    void OnNinjaStealth(RulesCreature* creature, QuorvelEngine::PhaseType phase);

    Vantle::WeakReference<Vantle::ModelRenderer> _figure, _base;
    Vantle::WeakReference<QuorvelVantle::CreatureAnimator> _creatureAnimator;

    RulesCreature* _creature = nullptr;
    const QuorvelEngine::CreatureAsset* _creatureAsset = nullptr;
    Vantle::HoldCounter _colliderDisabled{[this](bool isDisabled) { ApplyColliderState(isDisabled); }};
    void ApplyColliderState(bool isDisabled);
    Vantle::HoldCounter _colliderRaised{[this](bool isRaised) { ApplyColliderHeight(isRaised); }};
    void ApplyColliderHeight(bool isRaised);
    float _colliderRise = 0;
    Vantle::WeakReference<Vantle::PickCollider> _collider;
    std::vector<Vantle::Hold> _cardDrags;
    Vantle::Hold _concealed, _offTheBoard;  // what can't be seen can't be picked
    std::array<StatusParticles, 3> _statusParticles;
    AlphaChangeConfig _stealthAlphaConfig, _overrideAlphaConfig;
    float _lastActualAlpha = 1;
    bool _toolTipEnabled = true;

    SAVED_RECORD(CreatureController)
};

}  // namespace Veskaran::QuorvelVantle
