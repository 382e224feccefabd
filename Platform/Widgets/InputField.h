#pragma once
#include "Platform/Base/Event.h"
#include "Platform/Base/Slot.h"
#include "Platform/Math/Shapes.h"
#include "Platform/Templates/TemplateEvent.h"

namespace qd {

class Label;
class Widget;

// A field with one line of text that the player can type; `TextArea` has several lines. While the field has the focus,
// the game itself receives no keys. Main thread only.
class InputField : public Component {
    DESCRIBED(InputField, Component)
protected:
    FIELD(std::string, m_Value);
    FIELD(int, m_CharacterLimit) = 0;  // in UTF-16 units, as the servers count characters; 0: no limit
    FIELD(bool, m_IsPassword) = false;
    REQUIRED_FIELD(WeakRef<Label>, m_Label);
    FIELD(WeakRef<Widget>, m_Caret);  // a widget behind the text that shows the caret, and also the selected text
    FIELD(WeakRef<SceneObject>, m_Placeholder);
    FIELD(TemplateEvent, m_OnChange);
    FIELD(TemplateEvent, m_OnSubmit);
    // its parameter is true when the field gets the focus, and false when it loses it
    FIELD(TemplateEvent, m_OnSelect);
    METHOD(OnPress);
    METHOD(OnDrag);
    METHOD(OnClick);
    METHOD(OnSelect);
    METHOD(OnKey);
    METHOD(Submit);
    DESCRIBED_END
public:
    const std::string& GetValue() const { return m_Value; }
    void SetValue(std::string_view value);  // puts the caret at the end of the text
    void SetCharacterLimit(int value) { m_CharacterLimit = value; }
    void SetPassword(bool value);
    bool IsSelected() const { return mIsSelected; }
    void SetSelected(bool value);
    int CaretIndex() const { return static_cast<int>(mCaret); }  // the number of bytes before the caret
    void SetCaretIndex(int value);                               // also ends the selection
    void SelectAll();
    std::string_view MarkedText() const;  // the selected text; typing replaces it
    void Insert(std::string_view text);   // inserts text at the caret, as if the player had typed it
    void Submit();
    Label* GetLabel() const { return m_Label.Get(); }

    // Called for each typed character. Returns the character to insert, or 0 for none. `place` is where it is inserted.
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
    virtual void ShowText();
    void MoveCaret(size_t place);  // if Shift is held down, selects the text between the old and the new place
    size_t Next(size_t place) const;
    void ShowCaret(bool isSeen);
    size_t mCaret = 0, mMarkedTo = 0;  // if these differ, the text between them is selected
    size_t mShownFrom = 0;             // the label shows the text from this byte on

private:
    void Change(std::string value, size_t caret) { Change(std::move(value), caret, caret); }
    void Change(std::string value, size_t caret, size_t markedTo);
    void Remove(size_t from, size_t to);
    size_t PlaceAt(const Vector3& point) const;
    void FocusNext(bool goesBack);
    size_t Previous(size_t place) const;
    bool IsReadFromRight() const;
    void Show();
    // converts a place in the text to a place in the label, which shows dots for a password
    size_t ShownPlace(size_t place) const;
    void PlaceCaret(Widget& caret, const Rect& area);
    bool mIsSelected = false;
    double mBlinkStart = 0;
    int mCaretWidth = 0;
    // Selected text can cover several areas, for example on several lines. `m_Caret` marks the first area, and these
    // copies mark the others.
    std::vector<WeakRef<Widget>> mMarks;
};

}  // namespace qd
