#pragma once
#include "Platform/Base/Event.h"
#include "Platform/Base/Slot.h"
#include "Platform/Math/Shapes.h"
#include "Platform/Templates/TemplateEvent.h"

namespace qd {

class Label;
class Widget;

// A line of text that the player can type; `TextArea` has several lines. Its label shows the part of the text around
// the caret. While it has the keyboard's focus, the game doesn't receive keys. Tab moves the focus to the next field of
// the same dialog. Main thread.
class InputField : public Component {
    DESCRIBED(InputField, Component)
protected:
    FIELD(std::string, m_Value);
    FIELD(int, m_CharacterLimit) = 0;  // in UTF-16 units, as other systems count characters; 0: no limit
    FIELD(bool, m_IsPassword) = false;
    REQUIRED_FIELD(WeakRef<Label>, m_Label);
    FIELD(WeakRef<Widget>, m_Caret);             // a widget behind the label's text; it also shows the selected text
    FIELD(WeakRef<SceneObject>, m_Placeholder);  // shown while the field is empty
    FIELD(TemplateEvent, m_OnChange);
    FIELD(TemplateEvent, m_OnSubmit);
    FIELD(TemplateEvent, m_OnSelect);  // called with true or false
    METHOD(OnPress);
    METHOD(OnDrag);
    METHOD(OnClick);
    METHOD(OnSelect);
    METHOD(OnKey);
    METHOD(Submit);
    DESCRIBED_END
public:
    const std::string& GetValue() const { return m_Value; }
    void SetValue(std::string_view value);  // the caret goes to the text's end
    void SetCharacterLimit(int value) { m_CharacterLimit = value; }
    void SetPassword(bool value);
    bool IsSelected() const { return mIsSelected; }
    void SetSelected(bool value);
    int CaretIndex() const { return static_cast<int>(mCaret); }  // the number of bytes before the caret
    void SetCaretIndex(int value);                               // after this, no text is selected
    void SelectAll();
    std::string_view MarkedText() const;  // the selected text, which the next character replaces
    void Insert(std::string_view text);   // inserts text at the caret, as if it were typed
    void Submit();
    Label* GetLabel() const { return m_Label.Get(); }

    // Returns the character to insert for one that was typed at a place of the text, or 0 to ignore it.
    Slot<char32_t(std::string_view text, int place, char32_t typed)> Validate;
    Event<> OnValueChanged;
    Event<> OnSubmitted;
    Event<bool> OnSelected;
    static inline Event<SceneObject*> OnAnyClicked;

    void OnPress(bool isDown);
    void OnDrag();
    void OnClick();
    void OnSelect(bool isSelected);
    virtual void OnKey();

protected:
    void OnFirstFrame() override;
    void OnFrame() override;
    void OnDisabled() override;
    virtual bool HasLines() const { return false; }
    virtual void ShowText();       // shows the part of the text around the caret that fits into the label
    void MoveCaret(size_t place);  // while shift is held, it selects the text up to there
    size_t Next(size_t place) const;
    void ShowCaret(bool isSeen);       // shows the caret or the selection on the label's text
    size_t mCaret = 0, mMarkedTo = 0;  // the text between these two places is selected
    size_t mShownFrom = 0;             // how many bytes of the text come before the part that the label shows

private:
    void Change(std::string value, size_t caret) { Change(std::move(value), caret, caret); }
    void Change(std::string value, size_t caret, size_t markedTo);
    void Remove(size_t from, size_t to);
    size_t PlaceAt(const Vector3& point) const;
    void FocusNext(bool goesBack);
    size_t Previous(size_t place) const;
    bool IsReadFromRight() const;
    void Show();
    size_t ShownPlace(size_t place) const;  // the same place in the label's text, which has dots instead of a password
    void PlaceCaret(Widget& caret, const Rect& area);
    bool mIsSelected = false;
    double mBlinkStart = 0;
    int mCaretWidth = 0;                  // the width that content has given the caret
    std::vector<WeakRef<Widget>> mMarks;  // copies of the caret, for selected text in several pieces
};

}  // namespace qd
