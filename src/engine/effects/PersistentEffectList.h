#pragma once

#include <algorithm>
#include <iterator>
#include <utility>
#include <vector>

#include "common/logging/Log.h"
#include "common/util/ListExtensions.h"
#include "engine/effects/PersistentEffect.h"

namespace Veskaran::QuorvelEngine {

// A look at a list of effects that stands changes of the list while it is walked. Asking an effect whether it
// is active may already end others.
template <class T>
class EffectView {
public:
    class Iterator {
    public:
        using value_type = T*;
        using difference_type = std::ptrdiff_t;

        Iterator(const std::vector<T*>& effects, size_t index) : _effects(&effects), _index(index) {}
        T* operator*() const { return (*_effects)[_index]; }
        Iterator& operator++() { return ++_index, *this; }
        void operator++(int) { ++_index; }
        bool operator==(std::default_sentinel_t) const { return _index >= _effects->size(); }

    private:
        const std::vector<T*>* _effects;
        size_t _index;
    };

    explicit EffectView(const std::vector<T*>& effects) : _effects(&effects) {}

    Iterator begin() const { return Iterator(*_effects, 0); }
    std::default_sentinel_t end() const { return {}; }
    size_t size() const { return _effects->size(); }
    bool empty() const { return _effects->empty(); }
    T* operator[](size_t index) const { return (*_effects)[index]; }
    // For walks that must visit exactly what the list holds now.
    std::vector<T*> Snapshot() const { return *_effects; }

private:
    const std::vector<T*>* _effects;
};

// The effects that one holder has, in the order in which they were added, and the kinds that it accepts.
template <class T>
class PersistentEffectList {
public:
    explicit PersistentEffectList(std::vector<PersistentEffectType> validEffectTypes = {})
        : _validEffectTypes(std::move(validEffectTypes)) {}

    EffectView<T> PersistentEffects() const { return EffectView<T>(_persistentEffects); }

    bool IsValidEffectType(PersistentEffectType type) const {
        return Common::Contains(_validEffectTypes, type);
    }
    // To be asked before an effect is added. Every reason for a refusal is reported.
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
            effect->ToString());
        return effect->ExpiryIsValid() && isValidType && isOnlyOne;
    }
    void AddEffect(T* effect) { _persistentEffects.push_back(effect); }
    void RemoveEffect(T* effect) {
        effect->ClearMessages();
        const auto found = std::find(_persistentEffects.begin(), _persistentEffects.end(), effect);
        if (found != _persistentEffects.end()) _persistentEffects.erase(found);
    }
    void Reset() {
        for (T* effect : PersistentEffects()) effect->ClearMessages();
        _persistentEffects.clear();
    }
    // Forgets the effects without touching them.
    void Clear() { _persistentEffects.clear(); }

    // The first active effect that grants the flag, or null.
    T* FindGrantingEffect(SimplePersistentEffectType type) const {
        for (T* effect : PersistentEffects())
            if (effect->DoesGrantSimplePersistentEffect(type)) return effect;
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
        static const Common::MemberNames names("_persistentEffects");
        members.Add(names, {_persistentEffects});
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
