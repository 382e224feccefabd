#include "Game/Utils/GameContextUtils.h"
#include "Lib/Engine/Components/Binding/ContextBindComponent.h"
#include "Lib/Engine/Graphics/AtlasLoader.h"
#include "Platform/Base/TypeInfo.h"
#include "Platform/Widgets/TextureWidget.h"

namespace qd {

// The building at its place in the data tree, as sharp as it stands on the base.
class ModulePicture : public ContextBindComponent {
    DESCRIBED(ModulePicture, ContextBindComponent)
    REQUIRED_FIELD(WeakRef<TextureWidget>, m_Picture);
    FIELD(float, m_MostWidth) = 560;
    FIELD(float, m_MostScale) = 1.25f;                  // smaller buildings stay smaller
    DESCRIBED_END
protected:
    std::string_view GetBindString() override { return "[rootPath]"; }
    void UpdateValue(Context& context) override {
        const std::string path = TextAt(context, "rootPath"), name = path.substr(path.rfind('/') + 1);
        if (name.empty() || std::exchange(mName, name) == name) return;
        AtlasLoader::Load(name, GfxTextureAtlas::LoadedCall::Make<&ModulePicture::OnLoaded>(this, name));
    }
private:
    void OnLoaded(Ref<GfxTextureAtlas> atlas, std::string_view name) {
        const GfxTextureAtlasInfo* info = name == mName ? atlas->GetInfo(name) : nullptr;
        if (!info || info->Frames.empty()) return;
        const SpriteInfoParams& frame = info->Frames[0];
        m_Picture->SetTexture(atlas->GetTexture());
        m_Picture->SetPart({frame.Umin, 1 - frame.Vmax, frame.Umax - frame.Umin, frame.Vmax - frame.Vmin});
        const float scale = std::min(m_MostWidth / std::max(frame.Width, 1.f), m_MostScale);
        m_Picture->SetSize(ToInt(frame.Width * scale), ToInt(frame.Height * scale));
        mAtlas = atlas;
    }
    std::string mName;
    Ref<GfxTextureAtlas> mAtlas;
};
DESCRIBE(ModulePicture)

}  // namespace qd
