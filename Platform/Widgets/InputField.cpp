#include "Platform/Widgets/InputField.h"
#include "Platform/Base/TypeInfo.h"
#include "Platform/Device/Application.h"
#include "Platform/Input/KeyCode.h"
#include "Platform/Scene/World.h"
#include "Platform/Text/Bidi.h"
#include "Platform/Widgets/InputLock.h"
#include "Platform/Widgets/Label.h"
#include "Platform/Widgets/Panel.h"
#include "Platform/Widgets/Pointer.h"

namespace qd {

DESCRIBE(InputField)

constexpr std::string_view DOT = "•";  // shown in place of each character of a password
constexpr const char* MORE = "…";
constexpr double BLINK = 0.5;
constexpr float MARKED_ALPHA = 0.4f;

// ---- Text ----

static bool IsInside(char byte) { return (byte & 0xC0) == 0x80; }  // whether this isn't the first byte of a character

size_t InputField::Next(size_t place) const {
    if (place < m_Value.size()) ++place;
    while (place < m_Value.size() && IsInside(m_Value[place])) ++place;
    return place;
}

size_t InputField::Previous(size_t place) const {
    if (place > 0) --place;
    while (place > 0 && IsInside(m_Value[place])) --place;
    return place;
}

void InputField::Change(std::string value, size_t caret, size_t markedTo) {
    if (m_CharacterLimit > 0) value.resize(Utf16Prefix(value, static_cast<size_t>(m_CharacterLimit)).size());
    const bool isOther = value != m_Value;
    m_Value = std::move(value);
    mCaret = std::min(caret, m_Value.size());
    mMarkedTo = std::min(markedTo, m_Value.size());
    mBlinkStart = World::Current().Now();
    Show();
    if (!isOther) return;
    OnValueChanged.Raise();
    m_OnChange.Raise();
}

void InputField::SetValue(std::string_view value) { Change(std::string(value), value.size()); }

void InputField::SetCaretIndex(int value) {
    size_t caret = std::min(static_cast<size_t>(std::max(value, 0)), m_Value.size());
    while (caret > 0 && caret < m_Value.size() && IsInside(m_Value[caret])) --caret;
    Change(m_Value, caret);
}

void InputField::SelectAll() { Change(m_Value, m_Value.size(), 0); }

std::string_view InputField::MarkedText() const {
    const auto [from, to] = std::minmax(mCaret, mMarkedTo);
    return std::string_view(m_Value).substr(from, to - from);
}

void InputField::Remove(size_t from, size_t to) { Change(std::string(m_Value).erase(from, to - from), from); }

void InputField::Insert(std::string_view text) {
    if (text.empty()) return;  // keys without text, such as Shift, mustn't replace the selected text
    const auto [from, to] = std::minmax(mCaret, mMarkedTo);
    std::string value = m_Value;
    value.erase(from, to - from);
    size_t caret = from;
    while (!text.empty()) {
        char32_t character = NextCharacter(text);
        const bool isBreak = character == '\n' && HasLines();
        if (character == '\t' || (character == '\n' && !isBreak)) character = ' ';
        if ((character < ' ' && !isBreak) || character == KeyCode::DELETE) continue;
        if (Validate) character = Validate(value, static_cast<int>(caret), character);
        if (character == 0) continue;
        std::string typed;
        AppendCharacter(typed, character);
        if (m_CharacterLimit > 0 && Utf16Length(value) + Utf16Length(typed) > static_cast<size_t>(m_CharacterLimit))
            break;
        value.insert(caret, typed);
        caret += typed.size();
    }
    Change(std::move(value), caret);
}

// Whether the paragraph with the caret is written from right to left.
bool InputField::IsReadFromRight() const {
    const size_t last = mCaret > 0 ? m_Value.rfind('\n', mCaret - 1) : m_Value.npos;
    const size_t from = last == m_Value.npos ? 0 : last + 1;
    return !m_IsPassword && BeginsRightToLeft(std::string_view(m_Value).substr(from, m_Value.find('\n', from) - from));
}

void InputField::MoveCaret(size_t place) {
    Change(m_Value, place, Pointer::Shared().Key().HasShift ? mMarkedTo : place);
}

void InputField::OnKey() {
    const KeyEvent& key = Pointer::Shared().Key();
    const bool isCommand = key.HasControl || key.HasCommand, isMarked = mCaret != mMarkedTo,
               isPlainMove = isMarked && !key.HasShift;
    const auto [from, to] = std::minmax(mCaret, mMarkedTo);
    const auto isForward = [&] { return (key.Key == KeyCode::RIGHT) != IsReadFromRight(); };
    switch (key.Key) {
        case KeyCode::BACKSPACE:
            if (isMarked) return Remove(from, to);
            return Remove(isCommand ? 0 : Previous(mCaret), mCaret);
        case KeyCode::DELETE: return isMarked ? Remove(from, to) : Remove(mCaret, Next(mCaret));
        case KeyCode::LEFT:
        case KeyCode::RIGHT:
            if (isForward()) return MoveCaret(isPlainMove ? to : Next(mCaret));
            return MoveCaret(isPlainMove ? from : Previous(mCaret));
        case KeyCode::HOME: return MoveCaret(0);
        case KeyCode::END: return MoveCaret(m_Value.size());
        case KeyCode::ESCAPE: return SetSelected(false);
        case KeyCode::TAB: return FocusNext(key.HasShift);
        case KeyCode::RETURN:
        case KeyCode::KEYPAD_ENTER: return Submit();
        default: break;
    }
    if (!isCommand) return Insert(key.Text);
    switch (key.Key) {
        case 'a': return SelectAll();
        case 'v': return Insert(Application::Clipboard());
        case 'c':
        case 'x':
            if (!isMarked || m_IsPassword) return;  // passwords can't be copied to the clipboard
            Application::SetClipboard(std::string(MarkedText()));
            if (key.Key == 'x') Remove(from, to);
            return;
        default: return;
    }
}

// Moves the focus to the next field of the dialog, or to the previous one. After the last field comes the first.
void InputField::FocusNext(bool goesBack) {
    const SceneObject* dialog = &Object();
    while (dialog->Parent()) {
        const auto* panel = dialog->Get<Panel>();
        if (panel && panel->IsLayer()) break;
        dialog = dialog->Parent();
    }
    std::vector<InputField*> fields = dialog->GetAllInSubtree<InputField>();
    std::erase_if(
        fields, [](const InputField* field) { return !field->IsRunning() || !InputLock::Allows(field->Object()); });
    const auto own = std::ranges::find(fields, this);
    if (own == fields.end() || fields.size() < 2) return;
    const size_t count = fields.size(), place = static_cast<size_t>(own - fields.begin());
    const Ref<InputField> next = fields[(place + (goesBack ? count - 1 : 1)) % count];
    next->SetSelected(true);
    next->SelectAll();
}

void InputField::Submit() {
    OnSubmitted.Raise();
    m_OnSubmit.Raise();
}

// ---- Focus ----

void InputField::SetSelected(bool value) {
    if (value != mIsSelected) Pointer::Shared().SetFocus(value ? &Object() : nullptr);
}

void InputField::OnSelect(bool isSelected) {
    if (std::exchange(mIsSelected, isSelected) == isSelected) return;
    if (!isSelected) mMarkedTo = mCaret;
    mBlinkStart = World::Current().Now();
    Show();
    OnSelected.Raise(isSelected);
    m_OnSelect.Raise(isSelected);
}

void InputField::OnDisabled() {
    if (!mIsSelected) return;
    Pointer::Shared().LoseTextField();
    OnSelect(false);  // called here, since `Pointer` calls no functions of inactive objects
}

void InputField::OnClick() { OnAnyClicked.Raise(&Object()); }

size_t InputField::PlaceAt(const Vector3& point) const {
    const size_t shown = mShownFrom + m_Label->NearestGap(point);
    size_t place = 0;
    while (place < m_Value.size() && ShownPlace(place) < shown) place = Next(place);
    return place;
}

void InputField::OnPress(bool isDown) {
    if (isDown && m_Label) SetCaretIndex(static_cast<int>(PlaceAt(Pointer::Shared().LastHit().Point)));
}

// Selects the text between the point where the finger went down and the point where it is now.
void InputField::OnDrag() {
    if (m_Label) Change(m_Value, PlaceAt(Vector3(Pointer::Shared().WorldPosition(), 0)), mMarkedTo);
}

// ---- Drawing ----

size_t InputField::ShownPlace(size_t place) const {
    return m_IsPassword ? static_cast<size_t>(std::ranges::count_if(
                              std::string_view(m_Value).substr(0, place), [](char byte) { return !IsInside(byte); }))
            * DOT.size()
                        : place;
}

void InputField::SetPassword(bool value) {
    if (std::exchange(m_IsPassword, value) != value) Show();
}

void InputField::Show() {
    if (!m_Label) return;
    m_Label->SetMarkUp(MarkUp::SHOW);
    if (m_Placeholder) m_Placeholder->SetActive(m_Value.empty() && !mIsSelected);
    ShowText();
}

void InputField::ShowText() {
    std::string text;
    if (m_IsPassword)
        while (text.size() < ShownPlace(m_Value.size())) text += DOT;
    else text = m_Value;
    const size_t caret = ShownPlace(mCaret);

    // Chooses the part of a long text that the label shows. It begins at the same place as before, unless the caret
    // would be hidden or there would be empty room after the text.
    const float room = static_cast<float>(m_Label->Width()) - 1;
    const auto hasRoom = [&](size_t from, size_t to) {
        return m_Label->WidthOf(std::string_view(text).substr(from, to - from)) <= room;
    };
    std::vector<size_t> places;
    for (size_t i = 0; i <= text.size(); ++i)
        if (i == text.size() || !IsInside(text[i])) places.push_back(i);
    if (!mIsSelected && !hasRoom(0, text.size())) {  // a field without the focus shows the beginning of its text
        const auto end = std::partition_point(places.begin() + 1, places.end(),
            [&](size_t place) { return m_Label->WidthOf(text.substr(0, place) + MORE) <= room; });
        mShownFrom = 0;
        m_Label->SetText(text.substr(0, end[-1]) + MORE);
        return ShowCaret(true);
    }
    const auto atCaret = std::ranges::lower_bound(places, caret);
    auto from = std::ranges::lower_bound(places, std::min(mShownFrom, caret));
    from = std::partition_point(from, atCaret, [&](size_t place) { return !hasRoom(place, caret); });
    const auto to = std::partition_point(atCaret, places.end(), [&](size_t place) { return hasRoom(*from, place); });
    const size_t end = to == atCaret ? caret : to[-1];
    if (end == text.size())
        from = std::partition_point(places.begin(), from, [&](size_t place) { return !hasRoom(place, end); });
    mShownFrom = *from;
    m_Label->SetText(std::string_view(text).substr(mShownFrom, end - mShownFrom));

    ShowCaret(true);
}

void InputField::ShowCaret(bool isSeen) {
    if (!m_Caret) return;
    const size_t end = mShownFrom + m_Label->Text().size();
    const auto placeOf = [&](size_t place) { return std::clamp(ShownPlace(place), mShownFrom, end) - mShownFrom; };
    const auto [from, to] = std::minmax({placeOf(mCaret), placeOf(mMarkedTo)});
    std::vector<Rect> areas;
    if (isSeen || from != to) areas = m_Label->AreasOf(from, to);
    while (mMarks.size() + 1 < areas.size())
        mMarks.push_back(m_Caret->Object().Instantiate(m_Caret->Object().Parent()).Get<Widget>());
    m_Caret->Object().SetActive(mIsSelected && !areas.empty());
    for (size_t i = 0; i < mMarks.size(); ++i) mMarks[i]->Object().SetActive(mIsSelected && i + 1 < areas.size());
    for (size_t i = 0; i < areas.size(); ++i) PlaceCaret(i == 0 ? *m_Caret : *mMarks[i - 1], areas[i]);
}

// Places the caret, or stretches it over the selected text. In a field with one line, its vertical position doesn't
// change.
void InputField::PlaceCaret(Widget& caret, const Rect& area) {
    SceneObject& object = caret.Object();
    const auto placeOf = [&](const Vector2& at) {
        return object.Parent()->ToLocal(m_Label->Object().ToWorld(Vector3(at, 0)));
    };
    const float left = placeOf({area.x, 0}).x, width = placeOf({area.Max().x, 0}).x - left;
    const bool isThin = width <= 0;
    if (mCaretWidth == 0) mCaretWidth = std::max(m_Caret->Width(), 1);
    caret.SetWidth(isThin ? mCaretWidth : ToInt(width));
    caret.SetAlpha(isThin ? 1 : MARKED_ALPHA);
    const Vector3 old = object.LocalPosition();
    const float x = isThin ? left : left + caret.Pivot().x * width;
    object.SetLocalPosition({x, HasLines() ? placeOf({0, area.Center().y}).y : old.y, old.z});
}

void InputField::OnFirstFrame() {
    if (m_Label) m_Label->OnDimensionsChanged.Add<&InputField::Show>(this);
    if (mCaret == 0) mCaret = mMarkedTo = m_Value.size();
    Show();
}

void InputField::OnFrame() {
    if (!mIsSelected || !m_Caret || mCaret != mMarkedTo) return;
    const bool isShown = std::fmod(World::Current().Now() - mBlinkStart, 2 * BLINK) < BLINK;
    m_Caret->SetAlpha(isShown ? 1 : 0);
}

}  // namespace qd
