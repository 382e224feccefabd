// Labels that show values of the data tree. Each sets the label on its own object, unless its fields name others.
#pragma once
#include "Lib/Engine/Components/Binding/ContextBindComponent.h"
#include "Lib/Engine/Components/Binding/ValueSource.h"
#include "Platform/Widgets/Label.h"

namespace qd {

// A text with placeholders: "[name] [level:L]". The most used component of all.
class ContextLabelComponent : public ContextBindComponent {
    DESCRIBED(ContextLabelComponent, ContextBindComponent)
public:
    FIELD(std::string, SourceText);
    FIELD(bool, SanitiseValue) = false;  // set it for texts that may hold what players wrote
    FIELD(float, numbericScale) = -1;    // a factor for numbers in the text; -1: none
    DESCRIBED_END

    const std::string& GetText() const { return SourceText; }
    void SetText(std::string_view value);
    void SetNumbericScale(float scale) { numbericScale = scale; }  // takes effect at the next update
    void ResetNumbericScale() { numbericScale = -1; }
    // Turns off the label's own translation, which would use the text as a key, and reports if it was on.
    static void TakeOver(Label& label);
protected:
    std::string_view GetBindString() override { return SourceText; }
    void UpdateValue(Context& context) override;
private:
    WeakRef<Label> mLabel;
    bool mIsSet = false;  // whether a text was set; until then the label keeps its own
};

}  // namespace qd
