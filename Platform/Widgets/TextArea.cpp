/*
 * Adds lines to the input field: the caret moves between them, and the label gets only those that
 * fit, beginning with `mFirstLine`. Typing and caret movement bring the caret's line into view
 * through `ShowText`, while scrolling moves only the view. Both end in `ShowLines`, which needs a
 * valid `mFirstLine`.
 */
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

// Returns the text of a line, without the line break at its end.
static std::string_view Line(std::string_view text, const std::vector<size_t>& begins, size_t line) {
    const bool isLast = line + 1 >= begins.size();
    text = text.substr(begins[line], isLast ? text.npos : begins[line + 1] - begins[line]);
    // A line that was broken for lack of width has no line break to remove.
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

void TextArea::MoveLines(int lines) {
    if (m_Label) MoveCaret(m_Label->PlaceLinesAway(m_Value, mCaret, lines));
}

void TextArea::OnScroll(float notches) {
    if (!m_Label) return;
    const std::vector<size_t> begins = m_Label->LinesOf(m_Value);
    // Subtracting at most the number of lines keeps the unsigned result from wrapping around. If 4
    // of 10 lines fit, the first line can be at most 6.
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
    // `last` is a view into `m_Value`, so both pointers belong to the same text.
    m_Label->SetText({m_Value.data() + mShownFrom, last.data() + last.size()});
    // The caret is hidden if the player has scrolled its line out of view.
    ShowCaret(mCaret >= mShownFrom && (end == begins.size() || mCaret < begins[end]));
}

}  // namespace qd
