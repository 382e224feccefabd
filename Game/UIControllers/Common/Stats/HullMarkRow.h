#pragma once
#include "Lib/Engine/Components/Binding/ContextBindComponent.h"
#include "Platform/Templates/Template.h"

namespace qd {

// The marks that the line of the hull at its place has, a sign each; those above the hull's own are faint. Hulls with
// one mark have none.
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
