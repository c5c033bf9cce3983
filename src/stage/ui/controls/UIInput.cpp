/*
 * Edits a text with keys, pointer and clipboard, and shows it in Label. The selection lies between
 * _selectionStart and _caret, both byte indices into _value, and is empty when they are equal.
 * Typing, pasting and deleting go through ReplaceSelection, which ends in MoveCaret, and that
 * calls Show to write the label and slide it. OnUpdate reads the keys while UIEvents has this
 * object selected. AddMarks draws the selection and the caret whenever the label's quads are made
 * anew.
 */
#include "stage/ui/controls/UIInput.h"

#include <algorithm>
#include <cctype>
#include <cmath>

#include "stage/ui/UIText.h"
#include "stage/ui/controls/UIToggle.h"
#include "stage/ui/layout/UIAnchor.h"
#include "stage/ui/text/GlyphAtlas.h"
#include "stage/window/Desktop.h"
#include "vantle/core/Clock.h"
#include "vantle/input/Keyboard.h"

namespace Vantle {
namespace {

constexpr std::string_view PasswordDot = "•";
constexpr float BlinkSeconds = 1, CaretWidth = 1.5f;

bool Struck(Key key) { return Keyboard::WentDownOrRepeated(key); }

// Control and Alt together type characters on some keyboards.
bool StruckWithControl(Key key) { return Struck(key) && Keyboard::IsControlDown() && !Keyboard::IsAltDown(); }

}  // namespace

SAVED_MEMBERS(UIInput, _value, Label, Placeholder, Next, FocusMarker, Eye, CharacterLimit, Validation,
              IsPassword, IsMultiline, SelectionColor)

UIInput* UIInput::Focused() {
    const Vantle::SceneObject* selected = UIEvents::Selected();
    UIInput* input = selected ? selected->Component<UIInput>() : nullptr;
    return input && input->IsActiveAndEnabled() ? input : nullptr;
}

void UIInput::SetFocused(bool isFocused) {
    // Giving up the focus clears the selected object only if it is this one, so disabling a field
    // doesn't take the focus from another.
    if (isFocused || UIEvents::Selected() == &SceneObject())
        UIEvents::SetSelected(isFocused ? &SceneObject() : nullptr);
    if (FocusMarker) FocusMarker->SetActive(isFocused);
}

void UIInput::OnWake() {
    // With markup off, what is typed appears as it is, and indices into the label's text agree
    // with those into _value.
    Label->SetMarkup(false);
    Label->Filled.Add(this, &UIInput::AddMarks);
    if (Eye) Eye->Changed.Add(this, &UIInput::OnEyeChanged);
    Show();
}

void UIInput::OnDisable() {
    SetFocused(false);
    if (Eye) Eye->SetValue(false);
}

void UIInput::OnEyeChanged(bool isOpen) {
    Show();
    if (isOpen) SetFocused(true);
}

bool UIInput::IsHidden() const { return IsPassword && !(Eye && Eye->Value()); }

// A text that is proposed to the player before he comes to the field is selected, so that typing replaces it.
void UIInput::SetValue(std::string_view value) {
    // A copy, because value may be a view into _value, which ReplaceSelection changes while it
    // reads.
    const std::string wanted(value);
    // Selects the whole old text, so that the new one passes through the same filter and limit as
    // typing.
    _selectionStart = 0;
    _caret = int(_value.size());
    if (wanted != _value) ReplaceSelection(wanted);
    // Without focus, a start of 0 with the caret at the end is the sign by which OnSelect knows a
    // proposed text.
    _selectionStart = IsFocused() ? _caret : 0;
}

void UIInput::OnSelect(bool isSelected) {
    _focusFrame = Clock::FrameCount();
    if (FocusMarker) FocusMarker->SetActive(isSelected);
    const int end = int(_value.size());
    // Leaving puts both indices at 0, so coming back to a text selects nothing unless SetValue has
    // run in between.
    MoveCaret(isSelected ? end : 0, isSelected && _selectionStart == 0 && _caret == end);
}

void UIInput::OnPress(bool isDown) {
    if (isDown && UIEvents::CurrentPointer() && UIEvents::IsPrimary())
        MoveCaret(IndexAt(Label->ToLayout(UIEvents::LastHitPoint())), Keyboard::IsShiftDown());
}

void UIInput::OnDrag(Vector2) {
    const Vector3 point = Transform().TransformPoint(UIEvents::PointOn(Transform()).AddZ(0));
    if (IsFocused()) MoveCaret(IndexAt(Label->ToLayout(point)), true);
}

void UIInput::OnUpdate() {
    const bool isFocused = UIEvents::Selected() == &SceneObject();
    // Shown for the first .6 seconds of each second. MoveCaret restarts the count, so the caret
    // stays visible while it is moving.
    const bool isCaretShown =
        isFocused && std::fmod(Clock::UnscaledTime() - _blinkStart, BlinkSeconds) < BlinkSeconds * .6f;
    if (std::exchange(_isCaretShown, isCaretShown) != isCaretShown) Label->MarkAsChanged();
    // The key that led here isn't meant for this field.
    if (!isFocused || _focusFrame == Clock::FrameCount()) return;
    ReadMovingKeys();
    ReadEditingKeys();
    // Comes last, so that characters typed in the same frame are in the value before Submitted is
    // raised.
    ReadLeavingKeys();
}

void UIInput::ReadMovingKeys() {
    // Without Shift, an arrow leaves a selection at its edge instead of taking a step: from 2 to
    // 5, left goes to 2 and right to 5.
    const bool extends = Keyboard::IsShiftDown(), leavesSelection = !extends && _caret != _selectionStart;
    const float line = Label->Layout().LineHeight();
    const auto moveBy = [&](Vector2 way) {
        // PlaceOf gives the top of the caret. Half a line further down is the middle of its row,
        // so a step of a whole line lands clearly within the next.
        MoveCaret(IndexAt(PlaceOf(_caret) + Vector2{0, line / 2} + way), extends);
    };
    if (Struck(Key::LeftArrow))
        MoveCaret(leavesSelection ? std::min(_caret, _selectionStart) : StepFromCaret(false), extends);
    if (Struck(Key::RightArrow))
        MoveCaret(leavesSelection ? std::max(_caret, _selectionStart) : StepFromCaret(true), extends);
    if (Struck(Key::UpArrow)) moveBy({0, -line});
    if (Struck(Key::DownArrow)) moveBy({0, line});
    if (Struck(Key::Home)) moveBy({-1e6f, 0});
    if (Struck(Key::End)) moveBy({1e6f, 0});
    if (StruckWithControl(Key::A)) SelectAll();
}

void UIInput::ReadEditingKeys() {
    const auto [first, end] = std::minmax({_caret, _selectionStart});
    // Asks IsPassword rather than IsHidden, so a password stays out of the clipboard even while
    // Eye shows it.
    if ((StruckWithControl(Key::C) || StruckWithControl(Key::X)) && first < end && !IsPassword) {
        Desktop::SetClipboard(_value.substr(first, end - first));
        if (Struck(Key::X)) ReplaceSelection("");
    }
    if (StruckWithControl(Key::V)) ReplaceSelection(Desktop::Clipboard());
    if (Struck(Key::Backspace) || Struck(Key::Delete)) {
        // With nothing selected, only the caret steps and _selectionStart stays, which selects
        // just what the key is to remove.
        if (_caret == _selectionStart) _caret = StepFromCaret(Struck(Key::Delete));
        ReplaceSelection("");
    }
    if (!Keyboard::TypedText().empty()) ReplaceSelection(Keyboard::TypedText());
}

void UIInput::ReadLeavingKeys() {
    const bool isReturn = Struck(Key::Return) || Struck(Key::KeypadEnter);
    // In a multiline field Return writes a line break, and Control with Return submits.
    if (isReturn && IsMultiline && !Keyboard::IsControlDown()) return ReplaceSelection("\n");
    if (isReturn) return Submitted.Raise();
    if (Struck(Key::Tab) && Keyboard::IsShiftDown()) {
        // Fields are linked forwards only, so the previous one is found by searching for the field
        // whose Next is this one.
        for (UIInput* previous : World::FindAll<UIInput>())
            if (previous->Next.Target() == this) return previous->SetFocused(true);
    } else if (Struck(Key::Tab) && Next) {
        return Next->SetFocused(true);
    }
    if (!Struck(Key::Escape)) return;
    SetFocused(false);
    Left.Raise();
}

// By a character, or with Control by a word.
int UIInput::StepFromCaret(bool forwards) const {
    const auto isInWord = [&](int i) { return _value[i] != ' ' && _value[i] != '\n'; };
    int index = _caret;
    // With Control it goes on to the start of a word, a character with a blank before it: in "ab
    // cd" it passes 1, 2 and 3 and stops at 4. In a password it runs through to either end, so no
    // stop tells where a blank is. The checks on index come first and keep both lookups within the
    // text.
    do index = forwards ? NextCharacter(_value, index) : PreviousCharacter(_value, index);
    while (Keyboard::IsControlDown() && index > 0 && index < int(_value.size()) &&
           (IsPassword || isInWord(index - 1) || !isInWord(index)));
    return index;
}

void UIInput::MoveCaret(int index, bool extendsSelection) {
    _caret = index;
    if (!extendsSelection) _selectionStart = index;
    _blinkStart = Clock::UnscaledTime();
    Show();
}

void UIInput::Select(int from, int to) {
    if (_selectionStart == from && _caret == to) return;
    _selectionStart = from;
    MoveCaret(to, true);
}

void UIInput::ReplaceSelection(std::string_view text) {
    const std::string before = _value;
    int index = std::min(_caret, _selectionStart);
    _value.erase(index, std::abs(_caret - _selectionStart));
    // Room is counted in characters once the selection is gone: replacing 2 of 10 under a limit of
    // 10 leaves room for 2. Without a limit the number of bytes will do, as there can't be more
    // characters than that.
    int room = CharacterLimit > 0 ? CharacterLimit - CountCharacters(_value) : int(text.size());
    for (int i = 0; i < int(text.size()) && room > 0; i = NextCharacter(text, i)) {
        const std::string_view character = text.substr(i, NextCharacter(text, i) - i);
        // A refused character takes no room, and the rest is still tried: "1a2" becomes "12" where
        // only digits are accepted.
        if (!Accepts(character, index)) continue;
        _value.insert(index, character);
        index += int(character.size());
        --room;
    }
    MoveCaret(index, false);
    // Raised last, when the caret and the label already fit the new value, and not at all if the
    // text came out the same.
    if (_value != before) Changed.Raise();
}

bool UIInput::Accepts(std::string_view character, int index) const {
    // Unsigned, since a byte above 127 could otherwise be negative, pass for a control character
    // and be out of range for std::isalnum.
    const unsigned char first = character[0];
    if (first < ' ') return first == '\n' && IsMultiline;
    if (Validation == InputValidation::None) return true;
    if (Validation == InputValidation::Alphanumeric) return std::isalnum(first) != 0;
    // Nothing may go in front of a minus, a second one included. The selection has already been
    // erased from _value, so a selected minus or point can be replaced by another.
    if (index == 0 && _value.starts_with('-')) return false;
    if (first == '-') return index == 0;
    if (first == '.') return Validation == InputValidation::Decimal && _value.find('.') == _value.npos;
    return std::isdigit(first) != 0;
}

Vector2 UIInput::PlaceOf(int index) const {
    // The label holds dots while the text is hidden, so the index has to count their bytes: after
    // 2 characters it is 6 if a dot takes 3 bytes.
    if (IsHidden())
        index = CountCharacters(std::string_view(_value).substr(0, index)) * int(PasswordDot.size());
    return Label->Layout().CaretPosition(index);
}

int UIInput::IndexAt(Vector2 place) const {
    const int shown = Label->Layout().CaretAt(place);
    if (!IsHidden()) return shown;
    int index = 0;
    // The reverse of PlaceOf: the dots before the place are counted, and as many characters are
    // passed in _value, whatever their length in bytes.
    for (int dots = shown / int(PasswordDot.size()); dots > 0; --dots) index = NextCharacter(_value, index);
    return index;
}

std::pair<Vector3, Vector3> UIInput::CaretEnds() const {
    const Vector3 top = Label->FromLayout(PlaceOf(_caret)).AddZ(0);
    // The line's height is taken off in the label's own space, before the turn to the world, so
    // the label's scale and rotation apply to it too.
    const Vantle::Transform& label = Label->Transform();
    return {label.TransformPoint(top - Vector3::Up * Label->Layout().LineHeight()),
            label.TransformPoint(top)};
}

void UIInput::Show() {
    std::string dots;
    for (int i = IsHidden() ? CountCharacters(_value) : 0; i > 0; --i) dots += PasswordDot;
    Label->SetText(IsHidden() ? dots : _value);
    // Marked even if the text is the same, because a caret that moves changes nothing but the
    // marks.
    Label->MarkAsChanged();
    if (Placeholder) Placeholder->SetEnabled(_value.empty());
    SlideLabel();
}

void UIInput::SlideLabel() {
    UIAnchor* anchor = Label->SceneObject().Component<UIAnchor>();
    const UIWidget* window = Label->Transform().Parent()->SceneObject().Component<UIWidget>();
    if (IsMultiline || !anchor || !window) return;
    const float room = window->Width() - 2 * CaretWidth, caret = PlaceOf(_caret).x;
    // The old slide is kept as long as the caret stays in view. It shrinks to the caret's place or
    // to the end of a text that got shorter, and grows to caret - room. With a room of 100, a text
    // of 250 and the caret at 180, a slide of 0 becomes 80.
    const float slide =
        std::max({std::min({_slide, caret, Label->PrintedSize().x - room}), caret - room, 0.f});
    // Adds only the difference, so the anchor's own offset is kept: going from 0 to 80 moves the
    // label by -80.
    anchor->SetOffset(anchor->Offset() + Vector2{std::exchange(_slide, slide) - slide, 0});
}

void UIInput::AddMarks(UIGeometry* geometry) const {
    if (!IsFocused()) return;
    const TextLayout& layout = Label->Layout();
    const float line = layout.LineHeight();
    const auto add = [&](Vector2 top, float width, Color32 color) {
        const GlyphAtlas::Entry& solid = GlyphAtlas::Solid();
        // Places in the layout grow downwards, so the lower left corner of a mark is a line
        // further on than its top.
        const Vector2 corner = Label->FromLayout(top + Vector2{0, line});
        geometry->AddQuad(solid.Texture, {corner, corner + Vector2{width, line}}, solid.Uv, color);
    };
    const Vector2 from = PlaceOf(std::min(_caret, _selectionStart)),
                  to = PlaceOf(std::max(_caret, _selectionStart));
    // Rounding finds the row despite small errors in the division: a top of 40 with lines of 20 is
    // row 2.
    const long firstRow = std::lround(from.y / line), lastRow = std::lround(to.y / line);
    for (long row = firstRow; row <= lastRow; ++row) {
        const TextLayout::Line& whole = layout.Lines()[row];
        const float left = row == firstRow ? from.x : whole.Left;
        // The first row begins at the selection's start and the last ends at its end; rows between
        // are covered whole. An empty selection gives a quad of width 0.
        add({left, line * float(row)}, (row == lastRow ? to.x : whole.Left + whole.Width) - left,
            SelectionColor);
    }
    // Added last, after the selection's quads. Its alpha is 1, like that of UIWidget's Tint.
    if (_isCaretShown) add(PlaceOf(_caret), CaretWidth, Label->Color().WithAlpha(1));
}

}  // namespace Vantle
