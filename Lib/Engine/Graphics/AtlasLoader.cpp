#include "Lib/Engine/Graphics/AtlasLoader.h"
#include "Lib/Core/Data/AtlasManifestLoader.h"
#include "Lib/Core/Data/ContentAddress.h"
#include "Lib/Core/Data/DataManager.h"
#include "Lib/Engine/Graphics/Gfx.h"
#include <set>

namespace qd {

static constexpr Logger atlasLoaderLog = Log::GetLoggerForClass<AtlasLoader>();

std::string AtlasLoader::AtlasOf(std::string_view picture) {
    AtlasManifestLoader::Inst().ImageToAtlas();  // loads the list of pictures if necessary
    return AtlasManifestLoader::Inst().GetAtlas(ContentAddress::StripExtension(picture));
}

Ref<GfxTextureAtlas> AtlasLoader::Find(std::string_view picture) {
    const Ref<GfxTextureAtlas> known = Gfx::Inst().FindTextureAtlas(AtlasOf(picture));
    return known ? known : GfxTextureAtlas::Placeholder();
}

void AtlasLoader::Load(std::string_view picture, const Ref<GfxTextureAtlas::LoadedCall>& onLoaded) {
    const std::string url = AtlasOf(picture);
    if (url.empty()) {
        static std::set<std::string, std::less<>> missed;
        if (missed.emplace(picture).second)
            atlasLoaderLog.Error("No atlas has the picture \"", picture, "\"; a tile stands in for it.");
        return GfxTextureAtlas::Placeholder()->WhenLoaded(onLoaded);
    }
    if (const Ref<GfxTextureAtlas> known = Gfx::Inst().FindTextureAtlas(url)) return known->WhenLoaded(onLoaded);
    DataManager::Inst().Load(url, DataManager::LoadedCall::Make<&AtlasLoader::OnFramesLoaded>(nullptr, url, onLoaded),
        DataManager::ErrorCall::Make<&AtlasLoader::OnFramesFailed>(nullptr, onLoaded));
}

void AtlasLoader::OnFramesLoaded(Ref<ZelObject> asset, std::string_view url, GfxTextureAtlas::LoadedCall& onLoaded) {
    const Ref<const AtlasFrameParams> params = dynamic_cast<AtlasFrameParams*>(asset.Get());
    if (!params) {
        atlasLoaderLog.Error("There is no atlas in ", url);
        return OnFramesFailed(url, onLoaded);
    }
    Gfx::Inst().GetTextureAtlas(url, params)->WhenLoaded(&onLoaded);
}

void AtlasLoader::OnFramesFailed(std::string_view, GfxTextureAtlas::LoadedCall& onLoaded) {
    GfxTextureAtlas::Placeholder()->WhenLoaded(&onLoaded);
}

}  // namespace qd
