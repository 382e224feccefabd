#include "Platform/Widgets/TextArea.h"
#include "Platform/Base/TypeInfo.h"
#include "Platform/Input/KeyCode.h"
#include "Platform/Scene/SceneObject.h"
#include "Platform/Widgets/Label.h"
#include "Platform/Widgets/Pointer.h"

namespace qd {

DESCRIBE(TextArea)

static size_t LineAt(const std::vector<size_t>& begins, size_t place) {
    const auto next = std::ranges::upper_bound(begins, place);
    return static_cast<size_t>(std::max<ptrdiff_t>(next - begins.begin() - 1, 0));
}

// What stands in a line, without the break at its end.
static std::string_view Line(std::string_view text, const std::vector<size_t>& begins, size_t line) {
    const bool isLast = line + 1 >= begins.size();
    text = text.substr(begins[line], isLast ? text.npos : begins[line + 1] - begins[line]);
    if (!isLast && text.ends_with('\n')) text.remove_suffix(1);
    return text;
}

void TextArea::OnKey() {
    const KeyEvent& key = Pointer::Shared().Key();
    const bool isCommand = key.HasControl || key.HasCommand;
    const auto lineEnd = [&](bool isEnd) {
        const std::vector<size_t> begins = m_Label->LinesOf(m_Value);
        const size_t line = LineAt(begins, mCaret);
        MoveCaret(begins[line] + (isEnd ? Line(m_Value, begins, line).size() : 0));
    };
    switch (key.Key) {
        case KeyCode::RETURN:
        case KeyCode::KEYPAD_ENTER: return isCommand ? Submit() : Insert("\n");
        case KeyCode::UP: return MoveLines(-1);
        case KeyCode::DOWN: return MoveLines(1);
        case KeyCode::HOME:
        case KeyCode::END:
            if (!isCommand && m_Label) return lineEnd(key.Key == KeyCode::END);
            break;
        default: break;
    }
    InputField::OnKey();
}

// To the nearest place above or below the caret.
void TextArea::MoveLines(int lines) {
    if (!m_Label) return;
    const std::vector<size_t> begins = m_Label->LinesOf(m_Value);
    const size_t line = LineAt(begins, mCaret);
    if (lines < 0 && line == 0) return MoveCaret(0);
    if (lines > 0 && line + 1 >= begins.size()) return MoveCaret(m_Value.size());
    const std::string_view target = Line(m_Value, begins, lines < 0 ? line - 1 : line + 1);
    const auto from = static_cast<size_t>(target.data() - m_Value.data());
    const float wanted = m_Label->WidthOf(std::string_view(m_Value).substr(begins[line], mCaret - begins[line]));
    size_t place = from;
    const auto distance = [&](size_t at) { return std::abs(m_Label->WidthOf(target.substr(0, at - from)) - wanted); };
    while (place < from + target.size() && distance(Next(place)) < distance(place)) place = Next(place);
    MoveCaret(place);
}

void TextArea::OnScroll(float notches) {
    if (!m_Label) return;
    const std::vector<size_t> begins = m_Label->LinesOf(m_Value);
    const auto most = static_cast<float>(begins.size() - std::min(begins.size(), size_t(m_Label->LinesThatFit())));
    mFirstLine = static_cast<size_t>(std::clamp(static_cast<float>(mFirstLine) - notches, 0.0f, most));
    ShowLines(begins);
}

void TextArea::ShowText() {
    const std::vector<size_t> begins = m_Label->LinesOf(m_Value);
    const size_t line = LineAt(begins, mCaret), room = static_cast<size_t>(m_Label->LinesThatFit());
    mFirstLine = std::min({std::max(mFirstLine, line + 1 - std::min(line + 1, room)), line,
        begins.size() - std::min(begins.size(), room)});
    ShowLines(begins);
}

void TextArea::ShowLines(const std::vector<size_t>& begins) {
    const size_t room = static_cast<size_t>(m_Label->LinesThatFit()), end = std::min(mFirstLine + room, begins.size());
    const std::string_view last = Line(m_Value, begins, end - 1);
    mShownFrom = begins[mFirstLine];
    m_Label->SetText({m_Value.data() + mShownFrom, last.data() + last.size()});
    if (!m_Caret) return;

    const auto [from, to] = std::minmax(mCaret, mMarkedTo);
    size_t used = 0;
    const auto mark = [&]() -> Widget& {
        if (used++ == 0) return *m_Caret;
        if (used - 1 > mMarks.size())
            mMarks.push_back(m_Caret->Object().Instantiate(m_Caret->Object().Parent()).Get<Widget>());
        return *mMarks[used - 2];
    };
    for (size_t i = mFirstLine; i < end; ++i) {
        const std::string_view line = Line(m_Value, begins, i);
        const size_t next = i + 1 < begins.size() ? begins[i + 1] : m_Value.size() + 1;
        if (to < begins[i] || from >= next || (from != to && to == begins[i])) continue;
        const auto placeOf = [&](size_t place) {
            const size_t inside = std::clamp(place, begins[i], begins[i] + line.size()) - begins[i];
            return m_Label->LocalRect().x + m_Label->WidthOf(line.substr(0, inside));
        };
        Widget& shown = mark();
        shown.Object().SetActive(IsSelected());
        const float height = m_Label->LineHeight(), top = m_Label->LocalRect().Max().y;
        PlaceCaret(shown, placeOf(from), placeOf(to), top - height * (static_cast<float>(i - mFirstLine) + 0.5f));
    }
    if (used == 0) m_Caret->Object().SetActive(false);  // the wheel has led away from it
    for (size_t i = std::max(used, size_t(1)) - 1; i < mMarks.size(); ++i) mMarks[i]->Object().SetActive(false);
}

}  // namespace qd
