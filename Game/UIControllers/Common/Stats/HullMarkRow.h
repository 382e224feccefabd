#pragma once
#include "Lib/Engine/Components/Binding/ContextBindComponent.h"
#include "Platform/Templates/Template.h"

namespace qd {

// A row of marks, one for each version of a ship's hull. The marks of versions above the present one are faint.
class MarkContextSpriteRow : public ContextBindComponent {
    DESCRIBED(MarkContextSpriteRow, ContextBindComponent)
public:
    FIELD(std::string, m_BindString) = "[type]";
    FIELD(TemplateRef, m_SpriteTemplate);
    DESCRIBED_END
    MarkContextSpriteRow() { UpdateBeforeLayout = true; }
protected:
    std::string_view GetBindString() override { return m_BindString; }
    void UpdateValue(Context& context) override;
};

}  // namespace qd
