#pragma once
#include "Lib/Engine/Graphics/AtlasFrameParams.h"
#include "Platform/Base/Call.h"
#include "Platform/Base/Event.h"
#include "Platform/Graphics/Texture.h"

namespace qd {

enum class TextureDetail { None, Low, High };

// A texture that is loaded when it is needed. If the full resolution must be downloaded, half the resolution is shown
// first. If loading fails, it is tried again after a while. Main thread.
class GfxStreamedTexture : public ZelObject {
public:
    explicit GfxStreamedTexture(std::string_view url, TextureWrap wrap = TextureWrap::CLAMP);
    // Begins to load the texture if necessary. Null until something has been loaded, and a bright placeholder if
    // loading fails.
    const Ref<Texture>& Get(TextureDetail wanted);
    void Drop();
    Event<> OnArrived;  // also raised when loading has failed

    // Called by `DataManager`.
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

struct GfxTextureAtlasInfo {
    std::vector<SpriteInfoParams> Frames;
    int Count() const { return static_cast<int>(Frames.size()); }
};

// A texture with many pictures. Knows the position of each picture, and loads the texture when it is needed. Main
// thread.
class GfxTextureAtlas : public ZelObject {
public:
    static constexpr bool ENDS_WITH_FRAME = true;
    GfxTextureAtlas(std::string_view name, Ref<const AtlasFrameParams> params);
    // Returns an atlas in which every picture is a bright tile. It is used for pictures that are missing.
    static const Ref<GfxTextureAtlas>& Placeholder();

    const std::string& Name() const { return mName; }
    Vector2 Size() const { return mSize; }  // in pixels
    // Null if the atlas doesn't contain the picture. The result is valid as long as the atlas exists.
    const GfxTextureAtlasInfo* GetInfo(std::string_view picture, Mirroring mirrored = Mirroring::NO);
    // A part of a picture. `subArea` is in pixels from the upper left corner of the picture.
    const GfxTextureAtlasInfo* GetInfo(std::string_view picture, const Rect& subArea);

    Ref<Texture> GetTexture();       // begins to load the textures if necessary; null until all have been loaded
    Ref<Texture> GetAlphaTexture();  // null if the atlas has no separate texture for opacity, which is usual
    bool IsTextureLoaded() { return GetTexture() != nullptr; }
    // Whether something is visible at this point of the texture, from (0, 0) in the upper left corner to (1, 1) in the
    // lower right one.
    bool IsSolidAt(const Vector2& part);
    using LoadedCall = CallWith<Ref<GfxTextureAtlas>>;
    void WhenLoaded(const Ref<LoadedCall>& call);  // if the textures are in memory, `call` runs at once

    // Call `AddRef` while you draw pictures of the atlas, and `Release` afterwards. On devices with little memory,
    // unused textures are removed.
    void AddRef() { ++mUsers; }
    void Release();
    void SetCached(bool value) { mIsCached = value; }  // keeps the textures even if nothing uses them
    void Unload();

private:
    static constexpr Logger log = Log::GetLoggerForClass<GfxTextureAtlas>();
    void OnArrived();

    const std::string mName;
    const Vector2 mSize;
    const Ref<const AtlasFrameParams> mParams;  // null for the atlas that `Placeholder` returns
    Ref<GfxStreamedTexture> mTexture, mAlphaTexture;
    WeakRef<Texture> mShaped;  // the texture from which `mSolid` was created
    std::vector<bool> mSolid;
    int mSolidWidth = 0;
    std::map<std::string, GfxTextureAtlasInfo, std::less<>> mInfos;
    std::vector<Ref<LoadedCall>> mWaiting;
    Ref<GfxTextureAtlas> mKeptForThem;  // keeps this object alive until the callbacks have run
    int mUsers = 0;
    bool mIsCached = false;
};

}  // namespace qd
