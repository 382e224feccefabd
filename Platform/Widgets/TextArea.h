#pragma once
#include "Platform/Widgets/InputField.h"

namespace qd {

// A field with several lines of text. The return key begins a new line. Together with Control, it submits the text. The
// label must have the overflow `CLAMP` and begin at the top. Main thread only.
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
