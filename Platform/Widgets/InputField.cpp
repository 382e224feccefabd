#include "Platform/Widgets/InputField.h"
#include "Platform/Base/TypeInfo.h"
#include "Platform/Device/Application.h"
#include "Platform/Input/KeyCode.h"
#include "Platform/Scene/World.h"
#include "Platform/Widgets/Label.h"
#include "Platform/Widgets/Pointer.h"

namespace qd {

DESCRIBE(InputField)

constexpr std::string_view DOT = "•";                   // for a character of a password
constexpr double BLINK = 0.5;

// ---- Text ----

static bool IsInside(char byte) { return (byte & 0xC0) == 0x80; }      // of a character's bytes, not the first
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

void InputField::Change(std::string value, size_t caret) {
    if (m_CharacterLimit > 0) value.resize(Utf16Prefix(value, static_cast<size_t>(m_CharacterLimit)).size());
    const bool isOther = value != m_Value;
    m_Value = std::move(value);
    mCaret = std::min(caret, m_Value.size());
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

void InputField::Insert(std::string_view text) {
    std::string value = m_Value;
    size_t caret = mCaret;
    while (!text.empty()) {
        char32_t character = NextCharacter(text);
        if (character == '\n' || character == '\t') character = ' ';
        if (character < ' ' || character == KeyCode::DELETE) continue;
        if (Validate) character = Validate(value, static_cast<int>(caret), character);
        if (character == 0) continue;
        std::string typed;
        AppendCharacter(typed, character);
        if (m_CharacterLimit > 0 && Utf16Length(value) + Utf16Length(typed) > static_cast<size_t>(m_CharacterLimit)) break;
        value.insert(caret, typed);
        caret += typed.size();
    }
    Change(std::move(value), caret);
}

void InputField::OnKey() {
    const KeyEvent& key = Pointer::Shared().Key();
    const bool isCommand = key.HasControl || key.HasCommand;
    const auto remove = [this](size_t from, size_t to) { Change(std::string(m_Value).erase(from, to - from), from); };
    switch (key.Key) {
        case KeyCode::BACKSPACE: return remove(isCommand ? 0 : Previous(mCaret), mCaret);
        case KeyCode::DELETE: return remove(mCaret, Next(mCaret));
        case KeyCode::LEFT: return Change(m_Value, Previous(mCaret));
        case KeyCode::RIGHT: return Change(m_Value, Next(mCaret));
        case KeyCode::HOME: return Change(m_Value, 0);
        case KeyCode::END: return Change(m_Value, m_Value.size());
        case KeyCode::ESCAPE: return SetSelected(false);
        case KeyCode::RETURN: case KeyCode::KEYPAD_ENTER: return Submit();
        default: break;
    }
    if (isCommand && key.Key == 'v') Insert(Application::Clipboard());
    else if (!isCommand) Insert(key.Text);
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
    mBlinkStart = World::Current().Now();
    Show();
    OnSelected.Raise(isSelected);
    m_OnSelect.Raise(isSelected);
}
void InputField::OnDisabled() {
    if (!mIsSelected) return;
    Pointer::Shared().SetFocus(nullptr);
    OnSelect(false);                                    // what is inactive isn't told
}
void InputField::OnClick() { OnAnyClicked.Raise(&Object()); }

void InputField::OnPress(bool isDown) {
    if (!isDown || !m_Label) return;
    const size_t shown = mShownFrom + m_Label->NearestGap(Pointer::Shared().LastHit().Point);
    size_t place = 0;
    while (place < m_Value.size() && ShownPlace(place) < shown) place = Next(place);
    SetCaretIndex(static_cast<int>(place));
}

// ---- What is seen ----

size_t InputField::ShownPlace(size_t place) const {
    return m_IsPassword ? static_cast<size_t>(std::ranges::count_if(std::string_view(m_Value).substr(0, place), [](char byte) { return !IsInside(byte); })) * DOT.size() : place;
}
void InputField::SetPassword(bool value) {
    if (std::exchange(m_IsPassword, value) != value) Show();
}

void InputField::Show() {
    if (!m_Label) return;
    std::string text;
    if (m_IsPassword) while (text.size() < ShownPlace(m_Value.size())) text += DOT;
    else text = m_Value;
    const size_t caret = ShownPlace(mCaret);
    m_Label->SetMarkUp(MarkUp::SHOW);

    // From where it began last, or so far on that the caret is seen; where the end has room, what is in front fills it up.
    const float room = static_cast<float>(m_Label->Width()) - 1;
    const auto hasRoom = [&](size_t from, size_t to) { return m_Label->WidthOf(std::string_view(text).substr(from, to - from)) <= room; };
    std::vector<size_t> places;
    for (size_t i = 0; i <= text.size(); ++i)
        if (i == text.size() || !IsInside(text[i])) places.push_back(i);
    const auto atCaret = std::ranges::lower_bound(places, caret);
    auto from = std::ranges::lower_bound(places, std::min(mShownFrom, caret));
    from = std::partition_point(from, atCaret, [&](size_t place) { return !hasRoom(place, caret); });
    const auto to = std::partition_point(atCaret, places.end(), [&](size_t place) { return hasRoom(*from, place); });
    const size_t end = to == atCaret ? caret : to[-1];
    if (end == text.size()) from = std::partition_point(places.begin(), from, [&](size_t place) { return !hasRoom(place, end); });
    mShownFrom = *from;
    m_Label->SetText(std::string_view(text).substr(mShownFrom, end - mShownFrom));

    if (m_Placeholder) m_Placeholder->SetActive(m_Value.empty() && !mIsSelected);
    if (!m_Caret) return;
    SceneObject& object = m_Caret->Object();
    object.SetActive(mIsSelected);
    const Vector3 place = m_Label->Object().ToWorld({m_Label->PositionOf(caret - mShownFrom).x, 0, 0}), old = object.LocalPosition();
    object.SetLocalPosition({object.Parent()->ToLocal(place).x, old.y, old.z});
}

void InputField::OnFirstFrame() {
    if (m_Label) m_Label->OnDimensionsChanged.Add<&InputField::Show>(this);
    if (mCaret == 0) mCaret = m_Value.size();
    Show();
}
void InputField::OnFrame() {
    if (!mIsSelected || !m_Caret) return;
    const bool isShown = std::fmod(World::Current().Now() - mBlinkStart, 2 * BLINK) < BLINK;
    m_Caret->SetAlpha(isShown ? 1 : 0);
}

}  // namespace qd
