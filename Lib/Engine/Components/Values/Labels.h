// Components that show values from the data tree in a label: the one on their own object, unless a field refers to
// another.
#pragma once
#include "Lib/Engine/Components/Binding/ContextBindComponent.h"
#include "Lib/Engine/Components/Binding/ValueSource.h"
#include "Platform/Widgets/Label.h"

namespace qd {

// Shows a text with placeholders for values in the data tree, such as "[name]".
class ContextLabelComponent : public ContextBindComponent {
    DESCRIBED(ContextLabelComponent, ContextBindComponent)
public:
    FIELD(std::string, SourceText);
    FIELD(bool, SanitiseValue) = false;  // set this if the text may contain something that players have written
    FIELD(float, numbericScale) = -1;    // numbers in the text are multiplied by this, unless it is -1
    DESCRIBED_END

    const std::string& GetText() const { return SourceText; }
    void SetText(std::string_view value);
    void SetNumbericScale(float scale) { numbericScale = scale; }  // used from the next update on
    void ResetNumbericScale() { numbericScale = -1; }
    // Turns off the label's own translation, which would use the text as a key. Reports an error if it was on.
    static void DisableTranslation(Label& label);
protected:
    std::string_view GetBindString() override { return SourceText; }
    void UpdateValue(Context& context) override;
private:
    WeakRef<Label> mLabel;
    bool mIsSet = false;  // false while the label still shows its own text
};

}  // namespace qd
