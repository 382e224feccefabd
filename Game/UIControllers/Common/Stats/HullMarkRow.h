#pragma once
#include "Lib/Engine/Components/Binding/ContextBindComponent.h"
#include "Platform/Templates/Template.h"

namespace qd {

// A row of signs, one for each mark that the hull at its path can have. Marks above its present one are faint. Hulls
// with a single mark have no signs.
class MarkContextSpriteRow : public ContextBindComponent {
    DESCRIBED(MarkContextSpriteRow, ContextBindComponent)
public:
    FIELD(std::string, m_BindString) = "[type]";  // where the hull's type is
    FIELD(TemplateRef, m_SpriteTemplate);
    DESCRIBED_END
    MarkContextSpriteRow() { UpdateBeforeLayout = true; }
protected:
    std::string_view GetBindString() override { return m_BindString; }
    void UpdateValue(Context& context) override;
};

}  // namespace qd
