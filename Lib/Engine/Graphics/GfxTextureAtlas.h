#pragma once
#include "Lib/Engine/Graphics/AtlasFrameParams.h"
#include "Platform/Base/Call.h"
#include "Platform/Base/Event.h"
#include "Platform/Graphics/Texture.h"

namespace qd {

enum class TextureDetail { None, Low, High };

// A texture that comes in half its size first where the whole one needs a download, and goes and comes back as it is
// needed. It never gets worse than the best one held, and a fetch that failed is tried again after a while. Main
// thread.
class GfxStreamedTexture : public ZelObject {
public:
    explicit GfxStreamedTexture(std::string_view url, TextureWrap wrap = TextureWrap::CLAMP);
    // Asks for what is missing. Null until something has come; a conspicuous placeholder when nothing can be loaded.
    const Ref<Texture>& Get(TextureDetail wanted);
    void Drop();
    Event<> OnArrived;  // the texture or its placeholder

    // For the data manager.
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

// An atlas as the renderer draws with it: its frames by name, and its textures while somebody uses them. All who draw
// with it share the one object. Main thread.
class GfxTextureAtlas : public ZelObject {
public:
    static constexpr bool ENDS_WITH_FRAME = true;
    GfxTextureAtlas(std::string_view name, Ref<const AtlasFrameParams> params);
    static const Ref<GfxTextureAtlas>& StandIn();  // for missing pictures: has every name, and shows a conspicuous tile

    const std::string& Name() const { return mName; }
    Vector2 Size() const { return mSize; }  // of its texture, in pixels
    // Null when it has no such picture. They stay as long as the atlas.
    const GfxTextureAtlasInfo* GetInfo(std::string_view picture, Mirroring mirrored = Mirroring::NO);
    // A part of a picture, in pixels from its left top.
    const GfxTextureAtlasInfo* GetInfo(std::string_view picture, const Rect& subArea);

    Ref<Texture> GetTexture();       // null until it and its alpha texture have loaded; asks for them
    Ref<Texture> GetAlphaTexture();  // null for most
    bool IsTextureLoaded() { return GetTexture() != nullptr; }
    // Whether a player sees something at this part of its texture, counted from the left top.
    bool IsSolidAt(const Vector2& part);
    using LoadedCall = CallWith<Ref<GfxTextureAtlas>>;
    void WhenLoaded(const Ref<LoadedCall>& call);  // at once, if it is

    // Who draws with it counts as a user. Devices with little memory drop the textures with the last one.
    void AddRef() { ++mUsers; }
    void Release();
    void SetCached(bool value) { mIsCached = value; }  // keeps its textures whatever happens
    void Unload();

private:
    static constexpr Logger log = Log::GetLoggerForClass<GfxTextureAtlas>();
    void OnArrived();

    const std::string mName;
    const Vector2 mSize;
    const Ref<const AtlasFrameParams> mParams;  // null for the stand-in
    Ref<GfxStreamedTexture> mTexture, mAlphaTexture;
    WeakRef<Texture> mShaped;  // the texture from which `mSolid` was made
    std::vector<bool> mSolid;
    int mSolidWidth = 0;
    std::map<std::string, GfxTextureAtlasInfo, std::less<>> mInfos;
    std::vector<Ref<LoadedCall>> mWaiting;
    Ref<GfxTextureAtlas> mKeptForThem;  // this atlas, so that it lives while they wait
    int mUsers = 0;
    bool mIsCached = false;
};

}  // namespace qd
