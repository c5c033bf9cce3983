#pragma once

#include <algorithm>
#include <utility>
#include <vector>

#include "common/logging/Log.h"
#include "engine/effects/PersistentEffect.h"

namespace Veskaran::QuorvelEngine {

// The effects that one holder has, in the order in which they were added, and the kinds that it accepts.
template <class T>
class PersistentEffectList {
public:
    explicit PersistentEffectList(std::vector<PersistentEffectType> validEffectTypes = {})
        : _validEffectTypes(std::move(validEffectTypes)) {}

    const std::vector<T*>& PersistentEffects() const { return _persistentEffects; }
    const std::vector<PersistentEffectType>& ValidEffectTypes() const { return _validEffectTypes; }

    bool IsValidEffectType(PersistentEffectType type) const {
        return std::find(_validEffectTypes.begin(), _validEffectTypes.end(), type) != _validEffectTypes.end();
    }
    // Whoever adds an effect asks this first. Every reason for a refusal is reported.
    bool CanAddEffect(const T* effect) const {
        const bool isValidType = Log::CheckWarn(
            LogTag::Gameplay, IsValidEffectType(effect->Type()),
            "Effect {0} is of an invalid type for this kind of PersistentEffectList - effect has not been "
            "added.",
            effect->Type());
        const bool isOnlyOne = Log::CheckWarn(
            LogTag::Gameplay,
            effect->Type() != PersistentEffectType::PreCombatOpponentEffect || !HasPreCombatOpponentEffect(),
            "Only one effect of type PreCombatOpponentEffect is allowed per creature - effect {0} not added.",
            effect->SourceText());
        return effect->ExpiryIsValid() && isValidType && isOnlyOne;
    }
    void AddEffect(T* effect) { _persistentEffects.push_back(effect); }
    void RemoveEffect(T* effect) {
        effect->ClearMessages();
        const auto found = std::find(_persistentEffects.begin(), _persistentEffects.end(), effect);
        if (found != _persistentEffects.end()) _persistentEffects.erase(found);
    }
    void Reset() {
        for (T* effect : _persistentEffects) effect->ClearMessages();
        _persistentEffects.clear();
    }

    // The first active effect that grants the flag, or null.
    T* FindGrantingEffect(SimplePersistentEffectType type) const {
        for (size_t i = 0; i < _persistentEffects.size(); ++i)
            if (_persistentEffects[i]->DoesGrantSimplePersistentEffect(type)) return _persistentEffects[i];
        return nullptr;
    }

    static const Common::SavedClass& StaticSavedClass() {
        static const Common::SavedClass savedClass{
            "PersistentEffectList", [](void* list, Common::MemberList& members) {
                static_cast<PersistentEffectList*>(list)->ListSavedMembers(members);
            }};
        return savedClass;
    }
    void ListSavedMembers(Common::MemberList& members) {
        static const Common::MemberNames names("_persistentEffects, _validEffectTypes");
        members.Add(names, {_persistentEffects, _validEffectTypes});
    }

private:
    bool HasPreCombatOpponentEffect() const {
        return std::any_of(_persistentEffects.begin(), _persistentEffects.end(), [](const T* effect) {
            return effect->Type() == PersistentEffectType::PreCombatOpponentEffect;
        });
    }

    std::vector<T*> _persistentEffects;
    std::vector<PersistentEffectType> _validEffectTypes;
};

}  // namespace Veskaran::QuorvelEngine
