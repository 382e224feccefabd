#pragma once
#include "Platform/Base/Event.h"
#include "Platform/Base/Slot.h"
#include "Platform/Math/Shapes.h"
#include "Platform/Templates/WiredEvent.h"

namespace qd {

class Label;
class Widget;

// One line of text that the player types; `TextArea` takes several. Its label shows as much as there is room for around
// the caret. While it has the keyboard's focus, keys don't reach the game; Tab leads to the next field of the same
// dialog. Main thread.
class InputField : public Component {
    DESCRIBED(InputField, Component)
protected:
    FIELD(std::string, m_Value);
    FIELD(int, m_CharacterLimit) = 0;  // in UTF-16 units, as other systems count; 0: none
    FIELD(bool, m_IsPassword) = false;
    REQUIRED_FIELD(WeakRef<Label>, m_Label);
    FIELD(WeakRef<Widget>, m_Caret);             // lies below the label; it also shows what is marked
    FIELD(WeakRef<SceneObject>, m_Placeholder);  // seen while there is no text
    FIELD(WiredEvent, m_OnChange);
    FIELD(WiredEvent, m_OnSubmit);
    FIELD(WiredEvent, m_OnSelect);  // called with true or false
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
    int CaretIndex() const { return static_cast<int>(mCaret); }  // how many bytes are in front of the caret
    void SetCaretIndex(int value);                               // after that, nothing is marked
    void SelectAll();
    std::string_view MarkedText() const;  // what the next character replaces
    void Insert(std::string_view text);   // at the caret, as if it were typed
    void Submit();
    Label* GetLabel() const { return m_Label.Get(); }

    // Returns the character to insert for one that is typed at a place of the text, or 0 for none.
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
    virtual void ShowText();       // shows as much text as there is room for around the caret
    void MoveCaret(size_t place);  // while shift is held, it marks what lies between
    size_t Next(size_t place) const;
    void ShowCaret(bool isSeen);       // shows the caret, or what is marked, on the label's text
    size_t mCaret = 0, mMarkedTo = 0;  // the text between them is marked
    size_t mShownFrom = 0;             // bytes of the text in front of what the label shows

private:
    void Change(std::string value, size_t caret) { Change(std::move(value), caret, caret); }
    void Change(std::string value, size_t caret, size_t markedTo);
    void Remove(size_t from, size_t to);
    size_t PlaceAt(const Vector3& point) const;
    void FocusNext(bool goesBack);
    size_t Previous(size_t place) const;
    bool IsReadFromRight() const;
    void Show();
    size_t ShownPlace(size_t place) const;  // the same place in the label's whole text, which has dots for a password
    void PlaceCaret(Widget& caret, const Rect& area);
    bool mIsSelected = false;
    double mBlinkStart = 0;
    int mCaretWidth = 0;                  // the width that content gave it
    std::vector<WeakRef<Widget>> mMarks;  // copies of the caret, for marked text in several pieces
};

}  // namespace qd
