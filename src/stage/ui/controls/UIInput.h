#pragma once

#include "stage/Forward.h"
#include "stage/ui/events/UIPointerBehaviour.h"

namespace Vantle {

struct UIGeometry;

ENUM(InputValidation, int, None, Integer, Decimal, Alphanumeric)

// A field in which the player types while it is the selected object. Its label has no height of its own. One
// line slides within the widget above it to keep the caret in view; several lines need a UITextArea.
class UIInput : public UIPointerBehaviour {
public:
    // After every change, by the player or by SetValue.
    Veskaran::Common::WeakEvent<> Changed;
    // By Return; in a field of several lines, by Control and Return.
    Veskaran::Common::WeakEvent<> Submitted;
    // By Escape.
    Veskaran::Common::WeakEvent<> Left;

    WeakReference<UIText> Label;
    WeakReference<UIText> Placeholder;  // shown while the field is empty
    WeakReference<UIInput> Next;        // where Tab leads
    WeakReference<Vantle::SceneObject> FocusMarker;
    WeakReference<UIToggle> Eye;  // while it is on, the password can be read
    int CharacterLimit = 0;       // 0 for none
    InputValidation Validation = InputValidation::None;
    bool IsPassword = false, IsMultiline = false;
    Color SelectionColor{1, 1, 1, .3f};

    // The one that takes the keys, or null.
    static UIInput* Focused();
    bool IsFocused() const { return Focused() == this; }
    void SetFocused(bool isFocused);

    const std::string& Value() const { return _value; }
    // Keeps what the field accepts of it.
    void SetValue(std::string_view value);
    // An index in the value.
    int Caret() const { return _caret; }
    // Selects what lies between two such indexes; the caret is at the second.
    void Select(int from, int to);
    // The line at the caret, in the world: its foot and its top.
    std::pair<Vector3, Vector3> CaretEnds() const;

protected:
    void OnWake() override;
    void OnDisable() override;
    void OnUpdate() override;
    void OnSelect(bool isSelected) override;
    void OnPress(bool isDown) override;
    void OnDrag(Vector2 pixels) override;
    void OnDoubleClick() override { SelectAll(); }

private:
    void ReadMovingKeys();
    void ReadEditingKeys();
    void ReadLeavingKeys();
    int StepFromCaret(bool forwards) const;
    void MoveCaret(int index, bool extendsSelection);
    void SelectAll() { Select(0, int(_value.size())); }
    void ReplaceSelection(std::string_view text);
    bool Accepts(std::string_view character, int index) const;

    void OnEyeChanged(bool isOpen);
    // Then the label shows one dot for each character.
    bool IsHidden() const;
    Vector2 PlaceOf(int index) const;
    int IndexAt(Vector2 place) const;
    void Show();
    void SlideLabel();
    void AddMarks(UIGeometry* geometry) const;

    std::string _value;
    int _caret = 0, _selectionStart = 0;
    double _blinkStart = 0;
    int _focusFrame = 0;
    bool _isCaretShown = false;
    float _slide = 0;

    SAVED_RECORD(UIInput)
};

}  // namespace Vantle
