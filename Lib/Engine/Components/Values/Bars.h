#pragma once
#include "Lib/Engine/Components/Binding/ContextBindComponent.h"
#include "Lib/Engine/Components/Binding/ValueSource.h"

namespace qd {

// Fills the sprite on its own object according to a value between its minimum and its maximum.
class ContextFilledSpriteProgressComponent : public ContextBindComponent {
    DESCRIBED(ContextFilledSpriteProgressComponent, ContextBindComponent)
public:
    FIELD(NumberSource, MinValueContext);
    FIELD(NumberSource, CurValueContext) = NumberSource("[cur]");
    FIELD(NumberSource, MaxValueContext) = NumberSource(1);
    FIELD(bool, invert) = false;
    DESCRIBED_END
    void SetValues(std::string_view min, std::string_view cur, std::string_view max);
protected:
    std::string_view GetBindString() override;
    void UpdateValue(Context& context) override;
private:
    std::string mBindString;
};

}  // namespace qd
