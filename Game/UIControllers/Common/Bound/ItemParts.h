#pragma once
#include "Lib/Engine/Components/Binding/ContextBindComponent.h"
#include "Lib/Engine/Components/Values/Labels.h"
#include "Platform/Widgets/Sprite.h"

namespace qd {

class UITextureComponent;

// Shows the category of an item as a picture and a name.
class ContextCategoryBindComponent : public ContextBindComponent {
    DESCRIBED(ContextCategoryBindComponent, ContextBindComponent)
public:
    FIELD(std::string, m_BindString) = "[type.tag]";              // gives the category's id
    FIELD(std::string, m_OverrideString) = "[type.invCategory]";  // gives a more exact category, if there is one
    FIELD(WeakRef<Sprite>, m_IconSprite);
    FIELD(WeakRef<ContextLabelComponent>, m_LabelComponent);
    FIELD(WeakRef<ContextLabelComponent>, m_TypeDescriptionContextLabel);
    FIELD(bool, m_DisableIfEmpty) = false;
    DESCRIBED_END
    void SetBindString(std::string_view text);
    bool SetCategory(std::string_view id);
    void OverrideImage(std::string_view sprite);
protected:
    std::string_view GetBindString() override { return mAllBinds = m_BindString + m_OverrideString + "[cur]"; }
    void UpdateValue(Context& context) override;
private:
    void Show(bool isShown);
    std::string mAllBinds;
};

}  // namespace qd
