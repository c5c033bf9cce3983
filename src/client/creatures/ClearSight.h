#pragma once

#include <vector>

#include "common/core/SceneBehaviourSingleton.h"
#include "common/messaging/MessageRegister.h"
#include "stage/Forward.h"
#include "stage/templates/Component.h"

namespace Veskaran::QuorvelVantle {

class CreatureController;

// Whatever stands before something that the local player needs to see grows faint, be it the palace or a
// figure. He needs to see his own hero, whom he can attack, the tiles that are lit for him, and the signs of
// the perils on those. The own hero also shines through all of them.
class ClearSight : public Common::SceneBehaviourSingleton<ClearSight> {
public:
    float Alpha = 0.5f;
    float HeroAlpha = 0.6f;  // so much of him shines through
    float FadeSeconds = 0.3f;
    float LookInterval = 0.1f;
    float Patience = 0.6f;  // for so long it stays faint after it has hidden something, lest it flickers

    // The factor for the figure's own alpha. The King fades by a rule of his own, which asks IsFaint.
    static float AlphaOf(const CreatureController& figure);
    static bool IsFaint(const CreatureController& figure);

protected:
    void InitSingletonInstance() override;
    void OnLateUpdate() override;

private:
    // The middle of a thing and some points of it. It is hidden when half of them are.
    struct Sight {
        Vantle::Vector3 Place;
        std::vector<Vantle::Vector3> Points;
        bool IsOwnHero = false;
    };
    struct Screen {
        Vantle::WeakReference<CreatureController> Figure;
        float Alpha = 1, FaintFor = 0;
    };

    static std::vector<Sight> WhatMustBeSeen(const Vantle::Camera& camera);
    static int HiddenPoints(const Vantle::ModelRenderer& model, const Sight& sight,
                            const Vantle::Camera& camera);
    static bool Hides(const Vantle::ModelRenderer& model, const Sight& sight, const Vantle::Camera& camera) {
        return 2 * HiddenPoints(model, sight, camera) >= std::ssize(sight.Points);
    }
    static bool HidesAny(const CreatureController& figure, const std::vector<Sight>& sights,
                         const Vantle::Camera& camera);
    static const Screen* Find(const CreatureController& figure);
    void OnBoardCleared() { _isMatchDecided = true; }
    void Look();
    void ShowOwnHero(float seconds);

    std::vector<Screen> _figures;  // that are faint, or were a moment ago
    float _palaceFaintFor = 0, _heroHiddenFor = 0, _untilLook = 0;
    float _heroAlpha = 0;
    bool _isMatchDecided = false;  // from then on the winner alone needs to be seen
    Vantle::WeakReference<Vantle::ModelRenderer> _heroDouble;
    Common::MessageRegister _messageRegister;

    SAVED_RECORD(ClearSight)
};

}  // namespace Veskaran::QuorvelVantle
