#include "Lib/Engine/Components/Values/Pictures.h"
#include "Lib/Core/Data/DataManager.h"
#include "Lib/Core/Math/ColorUtils.h"
#include "Platform/Base/TypeInfo.h"
#include "Platform/Templates/Template.h"
#include "Platform/Widgets/Atlas.h"

namespace qd {

DESCRIBE(ContextSpriteComponent)
DESCRIBE(ContextAtlasAndSprite)
DESCRIBE(ContextHexColourComponent)
DESCRIBE(ContextHexColourMultiplyComponent)

void ContextSpriteComponent::UpdateValue(Context& context) {
    auto* sprite = Object().Get<Sprite>();
    if (!sprite) return;
    bool isMissing = false;
    const std::string name = context.Process(ContextValue, isMissing);
    if (isMissing) return;                              // until the value comes, it shows what it was made with
    sprite->SetName(name);
    sprite->SetEnabled(name != "BLANK");
}

void ContextAtlasAndSprite::SetAtlasAndSprite(std::string_view atlasPath, std::string_view spriteName) {
    AtlasPath = atlasPath;
    SpriteName = spriteName;
    ForceFullRebind();
}
void ContextAtlasAndSprite::UpdateValue(Context& context) {
    const std::string path = context.Process(AtlasPath);
    if (path.empty() || path == AtlasPath || path.find('[') != std::string::npos || SpriteName.empty()) return;
    if (path == mLastAtlasPath) return Show(context);
    mLastAtlas = nullptr;
    mLastAtlasPath = path;
    Show(context);
    DataManager::Inst().Load<&ContextAtlasAndSprite::OnAtlasLoaded>(path, this, path);
}
void ContextAtlasAndSprite::OnAtlasLoaded(Ref<ZelObject> asset, const std::string& path) {
    if (IsDisposed() || path != mLastAtlasPath) return;                 // another one is wanted by now
    const auto* found = dynamic_cast<const Template*>(asset.Get());
    mLastAtlas = found ? found->Root().Get<SpriteAtlas>() : dynamic_cast<SpriteAtlas*>(asset.Get());
    if (Context* context = BoundContext() ? BoundContext() : Context::Root().Exists(FullContextPath())) Show(*context);
}
void ContextAtlasAndSprite::Show(const Context& context) {
    auto* sprite = Object().Get<Sprite>();
    if (!sprite) return;
    sprite->SetEnabled(mLastAtlas != nullptr);
    if (!mLastAtlas) return;
    sprite->SetAtlas(mLastAtlas.Get());
    sprite->SetName(context.Process(SpriteName));
}

void ContextHexColourComponent::SetBindString(std::string_view text) {
    m_SourceColour = text;
    ForceFullRebind();
}
void ContextHexColourComponent::CopyDefaultColourFromWidget() {
    if (auto* widget = Object().Get<Widget>()) m_DefaultColour = widget->GetColor();
}
void ContextHexColourComponent::UpdateValue(Context& context) {
    Color colour = m_DefaultColour, named;
    if (ColorUtils::TryHexToColor(context.Process(m_SourceColour), named) && (m_ShowIfWhite || named != Color::WHITE)) {
        colour = named;
        colour.a = m_Alpha;
    }
    SetColour(colour);
}
void ContextHexColourComponent::SetColour(const Color& colour) {
    if (auto* widget = Object().Get<Widget>()) widget->SetColor(colour);
}

void ContextHexColourMultiplyComponent::SetBaseColor(const Color& colour) {
    m_BaseColor = colour;
    SetColour(mContextColor);
}
void ContextHexColourMultiplyComponent::SetColour(const Color& colour) {
    mContextColor = colour;
    for (const WeakRef<Widget>& widget : m_Widgets)
        if (widget) widget->SetColor(mContextColor * m_BaseColor);
}

}  // namespace qd
