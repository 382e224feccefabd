#include "Platform/Graphics/RenderTexture.h"
#include "Platform/Base/Console.h"
#include "Platform/Base/Text.h"

namespace qd {
namespace {

struct Returned {
    Ref<RenderTexture> Texture;
    int Age = 0;  // frames since it was last used
};

std::vector<Returned> sReturned;
constexpr int OLDEST_RETURNED = 60;

}  // namespace

RenderTexture::RenderTexture(int width, int height, DepthBuffer depth, std::string_view name)
    : Texture(std::max(width, 1), std::max(height, 1)), mDepth(depth) {
    SetName(name);
    Buffer();
}

void RenderTexture::Resize(int width, int height) {
    mWidth = std::max(width, 1);
    mHeight = std::max(height, 1);
    Buffer();
}

void RenderTexture::SetSmoothing(int samples) {
    mSamples = samples;
    Buffer();
}

void RenderTexture::Reserve() {
    const auto first = New<RenderTexture>(10, 10, DepthBuffer::MADE, "first");
    first->SetSmoothing(4);
    first->Bind(0);
}

void RenderTexture::Release() { mMemory.Free(); }

Framebuffer* RenderTexture::Buffer() {
    if (!GlObject::HasContext()) return nullptr;
    const Framebuffer::Format format{
        .Width = mWidth, .Height = mHeight, .HasDepth = mDepth == DepthBuffer::MADE, .Samples = mSamples};
    if (mMemory.IsMade() && mMemory.GetFormat() == format) return &mMemory;
    mSettingsChanged = true;
    if (mMemory.Make(format)) return &mMemory;
    Console::Problem(
        FillPlaceholders("The graphics device has no memory for {0}, {1} x {2} pixels.", Name(), mWidth, mHeight));
    return nullptr;
}

unsigned RenderTexture::Prepare() {
    if (!Buffer()) return 0;
    mMemory.Resolve();
    return mMemory.Texture();
}

Image RenderTexture::ReadPixels() {
    Image image(mWidth, mHeight);
    if (Framebuffer* memory = Buffer()) {
        memory->Resolve();
        memory->ReadImage(image);
    }
    return image;
}

Ref<RenderTexture> RenderTexture::Temporary(int width, int height, DepthBuffer depth) {
    for (Returned& returned : sReturned) {
        const RenderTexture& texture = *returned.Texture;
        if (texture.Width() != std::max(width, 1) || texture.Height() != std::max(height, 1) || texture.mDepth != depth
            || texture.mSamples)
            continue;
        Ref<RenderTexture> found = std::move(returned.Texture);
        returned = std::move(sReturned.back());
        sReturned.pop_back();
        return found;
    }
    return New<RenderTexture>(width, height, depth, "temporary");
}

void RenderTexture::ReturnTemporary(const Ref<RenderTexture>& texture) {
    if (!texture || std::ranges::any_of(sReturned, [&](const Returned& other) { return other.Texture == texture; }))
        return;
    sReturned.push_back({texture});
}

void RenderTexture::EndFrame() {
    std::erase_if(sReturned, [](Returned& returned) { return ++returned.Age > OLDEST_RETURNED; });
}

}  // namespace qd
