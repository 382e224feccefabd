#pragma once
#include "Platform/Widgets/InputField.h"

namespace qd {

// A text with several lines that the player can type. The return key begins a new line; with Control it submits the
// text. The lines around the caret are shown, or others if the player turns the mouse wheel. Its label needs `CLAMP`,
// and its text must be at the top. Main thread.
class TextArea : public InputField {
    DESCRIBED(TextArea, InputField)
    METHOD(OnScroll);
    DESCRIBED_END
public:
    void OnKey() override;
    void OnScroll(float notches);

protected:
    bool HasLines() const override { return true; }
    void ShowText() override;

private:
    void MoveLines(int lines);
    void ShowLines(const std::vector<size_t>& begins);
    size_t mFirstLine = 0;
};

}  // namespace qd
