#pragma once
#include "Lib/Engine/Graphics/AtlasFrameParams.h"
#include "Platform/Base/Call.h"
#include "Platform/Base/Event.h"
#include "Platform/Graphics/Texture.h"

namespace qd {

enum class TextureDetail { None, Low, High };

// A texture that is loaded and dropped as needed. If the full size needs a download, half the size is shown first. A
// texture is never replaced by a worse one. If loading fails, it is tried again after a while. Main thread.
class GfxStreamedTexture : public ZelObject {
public:
    explicit GfxStreamedTexture(std::string_view url, TextureWrap wrap = TextureWrap::CLAMP);
    // Requests what is missing. Null until something has loaded; a conspicuous placeholder when nothing can be loaded.
    const Ref<Texture>& Get(TextureDetail wanted);
    void Drop();
    Event<> OnArrived;  // raised when the texture has loaded, or the placeholder is used

    // Called by the data manager.
    void OnLoaded(Ref<ZelObject> asset, TextureDetail detail);
    void OnFailed(std::string_view url, TextureDetail detail);

private:
    static constexpr double SECONDS_TO_RETRY = 10;
    struct Fetch {
        std::string Url;
        bool IsAwaited = false;
        double NextTry = 0;
    };
    Fetch& Of(TextureDetail detail) { return detail == TextureDetail::High ? mHigh : mLow; }
    void Request(TextureDetail detail);

    Fetch mLow, mHigh;
    const TextureWrap mWrap;
    Ref<Texture> mTexture;
    TextureDetail mHeld = TextureDetail::None, mWanted = TextureDetail::None;
};

enum class Mirroring { NO, YES };

// The frames of one picture in an atlas.
struct GfxTextureAtlasInfo {
    std::vector<SpriteInfoParams> Frames;
    int Count() const { return static_cast<int>(Frames.size()); }
};

// An atlas for drawing: its frames by name, and its textures while they are in use. There is one object for each atlas.
// Main thread.
class GfxTextureAtlas : public ZelObject {
public:
    static constexpr bool ENDS_WITH_FRAME = true;
    GfxTextureAtlas(std::string_view name, Ref<const AtlasFrameParams> params);
    // the substitute for missing pictures: it has a picture of every name, which is a conspicuous tile
    static const Ref<GfxTextureAtlas>& StandIn();

    const std::string& Name() const { return mName; }
    Vector2 Size() const { return mSize; }  // the size of the texture in pixels
    // Null when the atlas has no such picture. The result is valid as long as the atlas exists.
    const GfxTextureAtlasInfo* GetInfo(std::string_view picture, Mirroring mirrored = Mirroring::NO);
    // Only a part of a picture. `subArea` is in pixels from the left top of the picture.
    const GfxTextureAtlasInfo* GetInfo(std::string_view picture, const Rect& subArea);

    Ref<Texture> GetTexture();       // null until it and the alpha texture have loaded; starts to load them
    Ref<Texture> GetAlphaTexture();  // null if the atlas has none, which is usual
    bool IsTextureLoaded() { return GetTexture() != nullptr; }
    // Whether something is visible at this point of the texture. `part` goes from 0 to 1, beginning at the left top.
    bool IsSolidAt(const Vector2& part);
    using LoadedCall = CallWith<Ref<GfxTextureAtlas>>;
    void WhenLoaded(const Ref<LoadedCall>& call);  // calls at once if the textures have loaded already

    // Everything that draws with the atlas counts as a user. Devices with little memory drop the textures when the last
    // user has released them.
    void AddRef() { ++mUsers; }
    void Release();
    void SetCached(bool value) { mIsCached = value; }  // keeps the textures even if there are no users
    void Unload();

private:
    static constexpr Logger log = Log::GetLoggerForClass<GfxTextureAtlas>();
    void OnArrived();

    const std::string mName;
    const Vector2 mSize;
    const Ref<const AtlasFrameParams> mParams;  // null for the substitute atlas
    Ref<GfxStreamedTexture> mTexture, mAlphaTexture;
    WeakRef<Texture> mShaped;  // the texture from which `mSolid` was made
    std::vector<bool> mSolid;
    int mSolidWidth = 0;
    std::map<std::string, GfxTextureAtlasInfo, std::less<>> mInfos;
    std::vector<Ref<LoadedCall>> mWaiting;
    Ref<GfxTextureAtlas> mKeptForThem;  // a `Ref` to this atlas, which keeps it alive while callbacks wait
    int mUsers = 0;
    bool mIsCached = false;
};

}  // namespace qd
