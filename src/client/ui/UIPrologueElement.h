#pragma once

#include "client/fx/TweenConfig.h"
#include "common/messaging/Message.h"
#include "engine/core/HeldTransaction.h"
#include "stage/Forward.h"
#include "stage/templates/Component.h"
#include "stage/ui/UIPivot.h"
#include "vantle/math/Rect.h"

namespace Veskaran::QuorvelVantle {

// Only the generic ones register themselves, and stay hidden in a saved act.
ENUM(PrologueElementType, int, Generic, Card, LoadoutItem, QuestToken)

class UIPrologueElement;

// Keeps the elements by their keys. It is found in the scene.
class IPrologueElements {
public:
    virtual bool RegisterUIPrologueElement(const std::string& key, UIPrologueElement& element) = 0;
    virtual void DeregisterUIPrologueElement(const std::string& key) = 0;
    virtual UIPrologueElement* GetUIPrologueElement(const std::string& key) const = 0;
    bool IsKeyUsed(const std::string& key) const { return GetUIPrologueElement(key) != nullptr; }

protected:
    ~IPrologueElements() = default;
};

// Gives a part of the interface a key by which the prologue hides it, shows it and points at it. In any other
// match it removes itself.
class UIPrologueElement : public Vantle::SceneBehaviour {
public:
    struct Message {
        // Only of those that stay hidden in a saved act.
        struct Slides : Common::IMessage<Slides, void(const std::string& key, bool isShown)> {};
    };

    static constexpr const char *PrologueLoadoutItemFormatKey = "LOADOUTITEM_{0}",
                                *PrologueEncounterCardFormatKey = "ENCOUNTER_CARD_{0}",
                                *ProloguePlayerHandCardFormatKey = "PLAYERHAND_CARD_{0}",
                                *PrologueQuestSuccessTokenFormatKey = "SUCCESS_TOKEN_{0}",
                                *PrologueQuestFailTokenFormatKey = "FAIL_TOKEN_{0}";

    PrologueElementType ElementType = PrologueElementType::Generic;
    std::string Key;
    Vantle::WeakReference<Vantle::UIWidget> CustomPointToWidget;
    std::optional<Vantle::UIPivot> OverridePivot;  // the corner of the prompt that points at it
    QuorvelVantle::TweenConfig TweenConfig{0.4f, Vantle::EaseType::CubicOut};
    Vantle::Vector3 RelativeTweenPosition;  // by which it hides
    bool IsKeptClear = false;               // no note covers it; nor a card or a token

    // For what is made while the match runs: it gets an element, under this key alone.
    static void Name(Vantle::SceneObject& object, const std::string& key,
                     PrologueElementType type = PrologueElementType::Card);
    // A key that is taken gets a number: "KEY_2".
    void Register(const std::string& key);
    void Deregister();

    bool Shown() const { return _shown; }
    // The transaction may be null.
    void PrologueShow(QuorvelEngine::TransactionPtr onComplete) { Slide(true, std::move(onComplete)); }
    void PrologueHide(QuorvelEngine::TransactionPtr onComplete) { Slide(false, std::move(onComplete)); }
    Vantle::UIWidget* PointToWidget() const;
    // The upright rectangle around a widget.
    static Vantle::Rect PlaceOf(const Vantle::UIWidget& widget);
    // The part of the screen that no note may cover; empty if notes may lie there.
    Vantle::Rect PlaceToKeepClear() const;

protected:
    void OnWake() override;
    void OnDestroy() override { Deregister(); }

private:
    void Register();
    void Slide(bool isShown, QuorvelEngine::TransactionPtr onComplete);

    bool _shown = true;
    float _away = 0;                                     // 1 when it is hidden
    Vantle::WeakReference<IPrologueElements> _register;  // while it is in there
    Vantle::Tween _slide;
    QuorvelEngine::HeldTransaction _onSlid;

    SAVED_RECORD(UIPrologueElement)
};

}  // namespace Veskaran::QuorvelVantle
