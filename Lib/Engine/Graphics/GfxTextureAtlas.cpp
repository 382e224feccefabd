#include "Lib/Engine/Graphics/GfxTextureAtlas.h"
#include "Lib/Core/Data/ContentAddress.h"
#include "Lib/Core/Data/DataManager.h"
#include "Lib/Core/GfxQualitySettings.h"
#include "Platform/Base/Clock.h"
#include "Platform/Base/TypeInfo.h"
#include "Platform/Graphics/GraphicsAssets.h"

namespace qd {

DESCRIBE_RECORD(SpriteInfoParams)
DESCRIBE_RECORD(FrameParams)
DESCRIBE(AtlasFrameParams)

// ---- Textures ----

static const Ref<Texture>& StandInTexture() {
    static const Ref<Texture> tile = New<PixelTexture>(StandInImage());
    return tile;
}

GfxStreamedTexture::GfxStreamedTexture(std::string_view url, TextureWrap wrap) : mWrap(wrap) {
    mHigh.Url = url;
    mLow.Url = ContentAddress::GetMipUrl(url);
}

const Ref<Texture>& GfxStreamedTexture::Get(TextureDetail wanted) {
    mWanted = wanted;
    if (mHeld == wanted) return mTexture;
    const bool needsDownload = wanted == TextureDetail::High && mHeld == TextureDetail::None
        && !DataManager::Inst().IsFileOnDisk(mHigh.Url);
    if (needsDownload) Request(TextureDetail::Low);  // shown until the better texture has been loaded
    Request(wanted);
    return mTexture;
}

void GfxStreamedTexture::Request(TextureDetail detail) {
    Fetch& fetch = Of(detail);
    // `Get` can be called in each frame: a resolution has at most one request under way, and after
    // a failure there is none for 10 seconds.
    if (fetch.IsAwaited || Clock::Seconds() < fetch.NextTry) return;
    fetch.IsAwaited = true;
    DataManager::Inst().Load(fetch.Url, DataManager::LoadedCall::Make<&GfxStreamedTexture::OnLoaded>(this, detail),
        DataManager::ErrorCall::Make<&GfxStreamedTexture::OnFailed>(this, detail));
}

void GfxStreamedTexture::OnLoaded(Ref<ZelObject> asset, TextureDetail detail) {
    auto* texture = dynamic_cast<Texture*>(asset.Get());
    if (!texture) return OnFailed(Of(detail).Url, detail);
    Of(detail) = {.Url = std::move(Of(detail).Url)};
    // A texture in another resolution than the wanted one is only used if there is no texture yet.
    if (detail != mWanted && mHeld != TextureDetail::None) return;
    texture->SetWrap(mWrap);
    texture->SetMaxMipMap(2);  // smaller mipmaps would mix the colours of neighbouring pictures
    mTexture = texture;
    mHeld = detail;
    OnArrived.Raise();
}

void GfxStreamedTexture::OnFailed(std::string_view, TextureDetail detail) {
    Of(detail).IsAwaited = false;
    Of(detail).NextTry = Clock::Seconds() + SECONDS_TO_RETRY;
    if (mTexture || mLow.IsAwaited || mHigh.IsAwaited) return;
    mTexture = StandInTexture();
    OnArrived.Raise();
}

void GfxStreamedTexture::Drop() {
    mTexture = nullptr;
    mHeld = TextureDetail::None;
}

// ---- Frames ----

// Converts a fraction of the texture's width or height to pixels. The fractions in files are slightly inaccurate.
static float Pixels(float part, float side) { return std::round(std::abs(part) * side * 64) / 64; }

GfxTextureAtlas::GfxTextureAtlas(std::string_view name, Ref<const AtlasFrameParams> params)
    : mName(name), mSize(params ? trunc(params->Size) : Vector2(StandInImage().Width, StandInImage().Height)),
      mParams(std::move(params)) {
    if (!mParams) return;
    const TextureWrap wrap = mParams->RepeatsSideways ? TextureWrap::REPEAT : TextureWrap::CLAMP;
    mTexture = New<GfxStreamedTexture>(mParams->Url, wrap);
    mTexture->OnArrived.Add<&GfxTextureAtlas::OnArrived>(this);
    if (!mParams->AlphaUrl.empty()) {
        mAlphaTexture = New<GfxStreamedTexture>(mParams->AlphaUrl, wrap);
        mAlphaTexture->OnArrived.Add<&GfxTextureAtlas::OnArrived>(this);
    }
    for (const FrameParams& picture : mParams->Frames) {
        // Of two pictures with the same key, the first one stays.
        const auto [place, isNew] = mInfos.try_emplace(picture.Key, picture.FrameInfo);
        if (!isNew) log.Error("The atlas ", mName, " has two pictures of the name ", picture.Key);
        for (SpriteInfoParams& frame : place->second.Frames) {
            frame.X = frame.HotspotX;
            frame.Y = frame.HotspotY;
            // A difference of 0.1250001 in a texture 1024 pixels wide gives 128.0001, which is
            // rounded to 128.
            frame.Width = Pixels(frame.Umax - frame.Umin, mSize.x);
            frame.Height = Pixels(frame.Vmax - frame.Vmin, mSize.y);
        }
    }
}

const Ref<GfxTextureAtlas>& GfxTextureAtlas::Placeholder() {
    static const Ref<GfxTextureAtlas> atlas = New<GfxTextureAtlas>("stand-in", nullptr);
    return atlas;
}

const GfxTextureAtlasInfo* GfxTextureAtlas::GetInfo(std::string_view picture, Mirroring mirrored) {
    auto found = mInfos.find(picture);
    if (found == mInfos.end() && !mParams) {
        const SpriteInfoParams whole{.Umax = 1,
            .Vmax = 1,
            .HotspotX = mSize.x / 2,
            .HotspotY = mSize.y / 2,
            .X = mSize.x / 2,
            .Y = mSize.y / 2,
            .Width = mSize.x,
            .Height = mSize.y};
        found = mInfos.try_emplace(std::string(picture), std::vector{whole}).first;
    }
    if (found == mInfos.end() || mirrored == Mirroring::NO) return found == mInfos.end() ? nullptr : &found->second;
    // The mirrored copy gets its own entry, and a map doesn't move its entries, so pointers that
    // were returned earlier stay valid. For a width of 40 and a hotspot at 10, the mirrored `X` is
    // 30. If the atlas itself has a picture of this name, that one is returned unchanged.
    const auto [place, isNew] = mInfos.try_emplace(std::string(picture) + "_m", found->second);
    if (isNew)
        for (SpriteInfoParams& frame : place->second.Frames) {
            std::swap(frame.Umin, frame.Umax);
            frame.X = frame.Width - frame.HotspotX;
        }
    return &place->second;
}

const GfxTextureAtlasInfo* GfxTextureAtlas::GetInfo(std::string_view picture, const Rect& subArea) {
    const GfxTextureAtlasInfo* whole = GetInfo(picture);
    if (!whole || whole->Frames.empty()) return nullptr;
    const auto [place, isNew] = mInfos.try_emplace(
        FillPlaceholders("{0}({1},{2},{3},{4})", picture, subArea.x, subArea.y, subArea.width, subArea.height));
    if (!isNew) return &place->second;
    const SpriteInfoParams& frame = whole->Frames[0];
    // Starts from whole pixels: with a `Umin` of 0.25 and a texture width of 1024, the picture
    // begins at 256, so an area at 10 with a width of 20 covers 266 to 286.
    const Vector2 corner = roundEven(Vector2(frame.Umin, frame.Vmin) * mSize) + subArea.Min(), from = corner / mSize,
                  to = (corner + subArea.Size()) / mSize;
    place->second.Frames.push_back(
        {.Umin = from.x, .Umax = to.x, .Vmin = from.y, .Vmax = to.y, .Width = subArea.width, .Height = subArea.height});
    return &place->second;
}

// ---- Loading ----

Ref<Texture> GfxTextureAtlas::GetTexture() {
    if (!mParams) return StandInTexture();
    const Ref<Texture>& texture = mTexture->Get(TextureDetail::High);
    return !mAlphaTexture || mAlphaTexture->Get(TextureDetail::High) ? texture : nullptr;
}

Ref<Texture> GfxTextureAtlas::GetAlphaTexture() {
    return mAlphaTexture ? mAlphaTexture->Get(TextureDetail::High) : nullptr;
}

static bool IsSolid(Color32 pixel) {  // Bright transparent pixels, such as glass, count as solid; shadows don't.
    constexpr int BRIGHT = 60;
    return pixel.a >= 128 || (pixel.a >= 40 && std::max({pixel.r, pixel.g, pixel.b}) >= BRIGHT);
}

bool GfxTextureAtlas::IsSolidAt(const Vector2& part) {
    constexpr int LEVEL = 2;  // uses a quarter of the texture's resolution, which is enough to test touches
    const Ref<Texture> texture = mAlphaTexture ? GetAlphaTexture() : GetTexture();
    // The mask is only built again when another texture has arrived, such as the full resolution
    // after the low one. While no texture is loaded, an older mask still answers.
    if (texture && texture.Get() != mShaped.Get()) {
        auto* pixels = dynamic_cast<PixelTexture*>(texture.Get());
        mSolid.clear();
        if (pixels)
            for (const Color32& pixel : pixels->GetPixels(std::min(LEVEL, pixels->Levels() - 1)))
                mSolid.push_back(mAlphaTexture ? pixel.r >= 128 : IsSolid(pixel));
        mSolidWidth = std::max(texture->Width() >> LEVEL, 1);
        mShaped = texture.Get();
    }
    // Without a mask, each point counts as solid.
    if (mSolid.empty()) return true;
    const int height = static_cast<int>(mSolid.size()) / mSolidWidth;
    // The limits matter at the edges: a `part.x` of 1 in a row of 256 gives 256, which becomes
    // 255.
    const int x = std::clamp(static_cast<int>(part.x * static_cast<float>(mSolidWidth)), 0, mSolidWidth - 1);
    // `part` is measured from the top, but `mSolid` begins at the bottom.
    const int y = std::clamp(static_cast<int>((1 - part.y) * static_cast<float>(height)), 0, height - 1);
    return mSolid[static_cast<size_t>(y * mSolidWidth + x)];
}

void GfxTextureAtlas::WhenLoaded(const Ref<LoadedCall>& call) {
    if (GetTexture()) return call->Process(this);
    mWaiting.push_back(call);
    // The object holds a reference to itself until `OnArrived` takes it out.
    mKeptForThem = this;
}

void GfxTextureAtlas::OnArrived() {
    if (mWaiting.empty() || !GetTexture()) return;
    // Letting go of `mKeptForThem` could destroy this object at once, so `kept` holds it until the
    // loop is done.
    const Ref<GfxTextureAtlas> kept = std::exchange(mKeptForThem, nullptr);
    // emptied before the calls, since they may call `WhenLoaded`
    for (const Ref<LoadedCall>& call : std::exchange(mWaiting, {})) {
        try {
            call->Process(this);
        } catch (const std::exception& error) {
            log.Remote("CRITICAL.GfxTextureAtlas.OnArrived", "The callback for ", mName, " failed: ", error);
        }
    }
}

void GfxTextureAtlas::Release() {
    if (--mUsers <= 0) Unload();
}

void GfxTextureAtlas::Unload() {
    // An atlas without `mParams` has no `mTexture`, so this test must come before the drop. The
    // number of users isn't checked here.
    if (mIsCached || !mParams || !GfxQualitySettings::Inst().IsLowMemoryDevice()) return;
    mTexture->Drop();
    if (mAlphaTexture) mAlphaTexture->Drop();
}

}  // namespace qd
