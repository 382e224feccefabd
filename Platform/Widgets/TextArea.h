#pragma once
#include "Platform/Widgets/InputField.h"

namespace qd {

// Text of several lines that the player types: the return key begins one, and with Control it submits. The lines around
// the caret are seen, or those to which the wheel leads. Its label needs `CLAMP`, and its text at the top. Main thread.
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
