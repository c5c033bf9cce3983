#pragma once

#include <vector>

#include "client/audio/FMODAudioEvent.h"
#include "client/dice/EncounterParts.h"
#include "engine/Forward.h"
#include "stage/Forward.h"
#include "stage/templates/Component.h"

namespace Veskaran::QuorvelVantle {

class UILabel;

// Stamps a skull where a symbol of the peril is struck out.
class PerilEffect : public Vantle::SceneBehaviour {
public:
    Vantle::WeakReference<Vantle::ParticleSystem> SkullSmashParticles;
    float MaxSmashRotation = 20;  // degrees

    void SkullSmash(const Vantle::Vector3& pos);

private:
    FMODAudioEvent _skullSmashAudio;

    SAVED_RECORD(PerilEffect)
};

// The row of symbols that a peril demands. The die that matches one comes to lie on it.
class UIPerilSymbolPanel : public Vantle::SceneBehaviour, public IPerilSymbols {
public:
    Vantle::Prefab Symbol, DestroyEffect;
    std::string MatchedSprite = "kit/token-win";  // under a symbol that has been struck out
    float Spacing = 47;
    float MaxWidth = 400;  // a longer row is drawn together

    void CreateSymbolsForData(const QuorvelEngine::Peril& peril);
    // An index without a symbol is passed over.
    void DestroySymbolAtIndex(int index);
    void PlayEffect(int index, float delay) override;
    Vantle::Vector3 DiePlace(int index) const override;

private:
    Vantle::UISprite* SymbolAt(int index) const;

    std::vector<Vantle::WeakReference<Vantle::UISprite>> _perilSymbolArray;

    SAVED_RECORD(UIPerilSymbolPanel)
};

// Names the stat that the peril tests.
class UIPerilInfo : public Vantle::SceneBehaviour {
public:
    Vantle::WeakReference<UILabel> StatVsPerilLabel;

protected:
    void OnNotice(const Vantle::Notice& notice) override;

    SAVED_RECORD(UIPerilInfo)
};

}  // namespace Veskaran::QuorvelVantle
