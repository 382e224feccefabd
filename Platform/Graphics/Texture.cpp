#include "Platform/Graphics/Texture.h"
#include "Platform/Base/Console.h"
#include "Platform/Base/Text.h"
#include "Platform/Graphics/Gl.h"
#include <bit>
#include <cstring>

namespace qd {
namespace {

struct GlFormat {
    GLenum Stored, Given;
};

GlFormat FormatOf(PixelFormat format) {
    switch (format) {
        case PixelFormat::COVERAGE: return {GL_R8, GL_RED};
        case PixelFormat::RGB: return {GL_RGB8, GL_RGB};
        case PixelFormat::RGBA: break;
    }
    return {GL_RGBA8, GL_RGBA};
}

}  // namespace

void Texture::SetFilter(TextureFilter value) { Change(mFilter, value); }

void Texture::SetWrap(TextureWrap value) { Change(mWrap, value); }

void Texture::SetMaxMipMap(int level) { Change(mMaxMipMap, level); }

unsigned Texture::Target() const { return GL_TEXTURE_2D; }

bool Texture::Bind(int unit) {
    const unsigned name = Prepare();
    if (name == 0) return false;
    if (GlState::BindTexture(unit, Target(), name)) ++GlState::Counts().TextureChanges;
    if (std::exchange(mSettingsChanged, false)) ApplySettings();
    return true;
}

void Texture::ApplySettings() {
    const GLint smooth = mFilter == TextureFilter::SMOOTH ? GL_LINEAR : GL_NEAREST;
    const GLint wrap = mWrap == TextureWrap::REPEAT ? GL_REPEAT : GL_CLAMP_TO_EDGE;
    glTexParameteri(Target(), GL_TEXTURE_MAG_FILTER, smooth);
    glTexParameteri(Target(), GL_TEXTURE_MIN_FILTER,
        mMipMaps == MipMaps::MADE && mFilter == TextureFilter::SMOOTH ? GL_LINEAR_MIPMAP_LINEAR : smooth);
    glTexParameteri(Target(), GL_TEXTURE_MAX_LEVEL, mMaxMipMap);
    glTexParameteri(Target(), GL_TEXTURE_WRAP_S, wrap);
    glTexParameteri(Target(), GL_TEXTURE_WRAP_T, wrap);
}

// ---- Textures made of pixels ----

PixelTexture::PixelTexture(int width, int height, PixelFormat format, MipMaps mipMaps)
    : Texture(std::max(width, 1), std::max(height, 1)), mFormat(format) {
    mMipMaps = mipMaps;
}

PixelTexture::PixelTexture(const Image& image, MipMaps mipMaps)
    : PixelTexture(image.Width, image.Height, image.Format, mipMaps) {
    SetRows(image, 0, mHeight);
}

// Swaps the rows of the image itself, since a copy would need twice the memory.
static std::vector<uint8_t> UpsideDown(Image image) {
    for (int y = 0; y < image.Height / 2; ++y)
        std::swap_ranges(image.At(0, y), image.At(0, y) + image.RowSize(), image.At(0, image.Height - 1 - y));
    return std::move(image.Pixels);
}

PixelTexture::PixelTexture(std::vector<Image> levels)
    : PixelTexture(levels[0].Width, levels[0].Height, levels[0].Format, MipMaps::MADE) {
    Take(std::move(levels));
}

PixelTexture::PixelTexture(int width, int height, std::function<std::vector<Image>()> read)
    : PixelTexture(width, height, PixelFormat::RGBA, MipMaps::MADE) {
    mRead = std::move(read);
}

void PixelTexture::Take(std::vector<Image> levels) {
    mFormat = levels[0].Format;
    mWaiting.resize(levels.size());
    for (size_t i = 0; i < levels.size(); ++i) mWaiting[i] = UpsideDown(std::move(levels[i]));
}

void PixelTexture::ReadLate() {
    if (const auto read = std::exchange(mRead, nullptr)) Take(read());
}

int PixelTexture::Levels() const {
    return mMipMaps == MipMaps::MADE ? std::bit_width(static_cast<unsigned>(std::max(mWidth, mHeight))) : 1;
}

void PixelTexture::SetImage(const Image& image) {
    if (image.Width < 1 || image.Height < 1) return;
    if (image.Width != mWidth || image.Height != mHeight || image.Format != mFormat) {
        mWidth = image.Width;
        mHeight = image.Height;
        mFormat = image.Format;
        mTexture = {};
        mWaiting.clear();
    }
    SetRows(image, 0, mHeight);
}

void PixelTexture::SetRows(const Image& image, int from, int to) {
    if (image.Width != mWidth || image.Height != mHeight || image.Format != mFormat)
        return Console::Problem(
            FillPlaceholders("The texture {0} gets rows of an image of another size or format.", Name()));
    from = std::max(from, 0);
    to = std::min(to, mHeight);
    if (from >= to) return;
    CountChange();
    static Rows passing;
    const bool isWaiting = !mTexture || (!mWaiting.empty() && !mWaiting[0].empty());
    if (isWaiting && mWaiting.empty()) mWaiting.resize(1);
    Rows& rows = isWaiting ? mWaiting[0] : passing;
    const size_t size = image.RowSize();
    // Images begin with the top row, but `rows` begins with the lowest one.
    const int bottom = isWaiting ? mHeight : to;
    rows.resize(size * static_cast<size_t>(isWaiting ? mHeight : to - from));
    for (int row = from; row < to; ++row)
        std::copy_n(image.At(0, row), size, rows.data() + static_cast<size_t>(bottom - 1 - row) * size);
    if (isWaiting) return;
    GlState::BindTexture(GlState::FILLED_UNIT, GL_TEXTURE_2D, mTexture.Name());
    glTexSubImage2D(
        GL_TEXTURE_2D, 0, 0, mHeight - to, mWidth, to - from, FormatOf(mFormat).Given, GL_UNSIGNED_BYTE, rows.data());
    if (mMipMaps == MipMaps::MADE) glGenerateMipmap(GL_TEXTURE_2D);
}

PixelTexture::Rows* PixelTexture::LevelToFill(int level, size_t pixels) {
    if (level < 0 || level >= Levels() || pixels != LevelPixels(level)) {
        Console::Problem(FillPlaceholders("The texture {0} has {1} x {2} pixels; {3} were given for its level {4}.",
            Name(), mWidth, mHeight, pixels, level));
        return nullptr;
    }
    CountChange();
    if (static_cast<int>(mWaiting.size()) <= level) mWaiting.resize(static_cast<size_t>(level) + 1);
    mWaiting[static_cast<size_t>(level)].resize(pixels * PixelSize());
    return &mWaiting[static_cast<size_t>(level)];
}

void PixelTexture::SetPixels(std::span<const Color32> pixels, int level) {
    Rows* rows = LevelToFill(level, pixels.size());
    if (!rows) return;
    uint8_t* to = rows->data();
    if (mFormat == PixelFormat::RGBA) std::memcpy(to, pixels.data(), rows->size());
    else if (mFormat == PixelFormat::COVERAGE)
        for (const Color32& pixel : pixels) *to++ = pixel.a;
    else
        for (const Color32& pixel : pixels) *to++ = pixel.r, *to++ = pixel.g, *to++ = pixel.b;
}

void PixelTexture::SetPixels(std::span<const Color> pixels, int level) {
    static std::vector<Color32> bytes;
    bytes.assign(pixels.begin(), pixels.end());
    SetPixels(std::span<const Color32>(bytes), level);
}

std::vector<Color32> PixelTexture::GetPixels(int level) {
    if (level < 0 || level >= Levels()) return {};
    ReadLate();
    std::vector<Color32> pixels(LevelPixels(level));
    const auto index = static_cast<size_t>(level);
    if (index < mWaiting.size() && !mWaiting[index].empty()) {
        const uint8_t* from = mWaiting[index].data();
        for (Color32& pixel : pixels) {
            if (mFormat == PixelFormat::COVERAGE) pixel = {255, 255, 255, *from};
            else pixel = {from[0], from[1], from[2], mFormat == PixelFormat::RGBA ? from[3] : uint8_t(255)};
            from += PixelSize();
        }
        return pixels;
    }
    if (!Prepare()) return pixels;
    GLuint reader = 0;
    glGenFramebuffers(1, &reader);
    glBindFramebuffer(GL_READ_FRAMEBUFFER, reader);
    glFramebufferTexture2D(GL_READ_FRAMEBUFFER, GL_COLOR_ATTACHMENT0, GL_TEXTURE_2D, mTexture.Name(), level);
    glReadPixels(0, 0, LevelWidth(level), LevelHeight(level), GL_RGBA, GL_UNSIGNED_BYTE, pixels.data());
    glDeleteFramebuffers(1, &reader);
    if (mFormat == PixelFormat::COVERAGE)
        for (Color32& pixel : pixels) pixel = {255, 255, 255, pixel.r};
    return pixels;
}

unsigned PixelTexture::Prepare() {
    if (!GlObject::HasContext()) return 0;
    ReadLate();
    const GlFormat format = FormatOf(mFormat);
    const bool isNew = !mTexture;
    if (isNew) {
        mTexture = NewGlTexture();
        GlState::BindTexture(GlState::FILLED_UNIT, GL_TEXTURE_2D, mTexture.Name());
        glTexStorage2D(GL_TEXTURE_2D, Levels(), format.Stored, mWidth, mHeight);
        if (mFormat == PixelFormat::COVERAGE) {
            for (GLenum channel : {GL_TEXTURE_SWIZZLE_R, GL_TEXTURE_SWIZZLE_G, GL_TEXTURE_SWIZZLE_B})
                glTexParameteri(GL_TEXTURE_2D, channel, GL_ONE);
            glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_SWIZZLE_A, GL_RED);
        }
        mSettingsChanged = true;
        if (mWaiting.empty()) mWaiting.resize(1);
        mWaiting[0].resize(LevelPixels(0) * PixelSize());  // parts that were never filled are transparent
    }
    bool hasOwnMipMaps = false;
    for (size_t level = mWaiting.size(); level-- > 0;) {
        Rows& rows = mWaiting[level];
        if (rows.empty()) continue;
        GlState::BindTexture(GlState::FILLED_UNIT, GL_TEXTURE_2D, mTexture.Name());
        glTexSubImage2D(GL_TEXTURE_2D, static_cast<GLint>(level), 0, 0, LevelWidth(static_cast<int>(level)),
            LevelHeight(static_cast<int>(level)), format.Given, GL_UNSIGNED_BYTE, rows.data());
        if (level == 0 && !hasOwnMipMaps && mMipMaps == MipMaps::MADE) glGenerateMipmap(GL_TEXTURE_2D);
        hasOwnMipMaps = true;
        if (isNew) rows = Rows();  // assigning `{}` would keep the memory
        else rows.clear();         // keeps the memory, since the texture was filled before and probably will be again
    }
    return mTexture.Name();
}

// ---- Textures made of pieces ----

PiecewiseTexture::PiecewiseTexture(int side, int levels) : Texture(side, side), mLevels(levels) {
    mMipMaps = MipMaps::MADE;
    SetMaxMipMap(levels - 1);
}

void PiecewiseTexture::Fill(int x, int y, std::span<const Image> levels) {
    CountChange();
    const bool isThere = Prepare();
    for (int level = 0; level < mLevels; ++level) {
        const Image& pixels = levels[static_cast<size_t>(level)];
        if (isThere) Send(x >> level, y >> level, level, pixels);
        else mWaiting.push_back({x >> level, y >> level, level, pixels});
    }
}

void PiecewiseTexture::Send(int x, int y, int level, const Image& pixels) {
    const std::vector<uint8_t> rows = UpsideDown(pixels);
    GlState::BindTexture(GlState::FILLED_UNIT, GL_TEXTURE_2D, mTexture.Name());
    glTexSubImage2D(GL_TEXTURE_2D, level, x, (mHeight >> level) - y - pixels.Height, pixels.Width, pixels.Height,
        GL_RGBA, GL_UNSIGNED_BYTE, rows.data());
}

unsigned PiecewiseTexture::Prepare() {
    if (mTexture || !GlObject::HasContext()) return mTexture.Name();
    mTexture = NewGlTexture();
    mWasMade = mSettingsChanged = true;
    GlState::BindTexture(GlState::FILLED_UNIT, GL_TEXTURE_2D, mTexture.Name());
    glTexStorage2D(GL_TEXTURE_2D, mLevels, GL_RGBA8, mWidth, mHeight);
    for (const Piece& piece : std::exchange(mWaiting, {})) Send(piece.X, piece.Y, piece.Level, piece.Pixels);
    return mTexture.Name();
}

// ---- Cube maps ----

CubeMap::CubeMap(const Image& image) : Texture(image.Height, image.Height) {
    mMipMaps = MipMaps::MADE;  // the mipmaps serve as blurred reflections on rough surfaces
    for (int face = 0; face < 6; ++face) {
        Image& own = mFaces[static_cast<size_t>(face)] = Image(mWidth, mHeight, image.Format);
        const int left = face * mWidth, width = std::clamp(image.Width - left, 0, mWidth);
        for (int y = 0; y < mHeight && width > 0; ++y)
            std::copy_n(
                image.At(left, y), static_cast<size_t>(width) * static_cast<size_t>(image.Format), own.At(0, y));
    }
}

unsigned CubeMap::Target() const { return GL_TEXTURE_CUBE_MAP; }

unsigned CubeMap::Prepare() {
    if (mTexture || !GlObject::HasContext()) return mTexture.Name();
    const GlFormat format = FormatOf(mFaces[0].Format);
    mTexture = NewGlTexture();
    GlState::BindTexture(GlState::FILLED_UNIT, GL_TEXTURE_CUBE_MAP, mTexture.Name());
    glTexStorage2D(GL_TEXTURE_CUBE_MAP, std::bit_width(static_cast<unsigned>(mWidth)), format.Stored, mWidth, mHeight);
    for (unsigned face = 0; face < 6; ++face) {
        // The driver could also make the mipmaps, but some drivers would first have to compile a shader.
        GLint level = 0;
        for (const Image& image : WithMipMaps(mFaces[face], 32, FourthChannel::ANYTHING))
            glTexSubImage2D(GL_TEXTURE_CUBE_MAP_POSITIVE_X + face, level++, 0, 0, image.Width, image.Height,
                format.Given, GL_UNSIGNED_BYTE, image.Pixels.data());
    }
    mSettingsChanged = true;
    return mTexture.Name();
}

}  // namespace qd
