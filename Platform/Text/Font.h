// Draws characters of fonts as small pictures ("glyphs"). Main thread only.
#pragma once
#include "Platform/Base/Object.h"
#include "Platform/Images/Image.h"
#include <array>
#include <deque>
#include <memory>
#include <string>
#include <vector>

namespace qd {

// All lengths are in pixels of the screen.
struct Glyph {
    float Advance = 0;  // distance to the next character; not rounded
    // The position of the picture's top left corner: to the right of the character's start, and above the baseline.
    int16_t Left = 0, Top = 0;
    uint16_t Width = 0, Height = 0;  // 0 for characters such as a space
    uint16_t X = 0, Y = 0;           // the picture's top left corner on its page
    uint8_t Page = 0;
    uint8_t Face = 0;  // `Kerning` needs `Face` and `Index` to find the glyph
    uint16_t Index = 0;
};

// Large pictures ("pages") that contain the glyphs of all fonts. Each pixel is one byte, which says how much the glyph
// covers it. Glyphs don't move during a frame. If a frame ends with more than `KEPT` pages, all pages are removed, and
// glyphs are drawn again when they are needed.
class GlyphPages : public ZelObject {
public:
    static constexpr int SIDE = 2048, KEPT = 4;
    struct Page {
        Image Pixels{SIDE, SIDE, PixelFormat::COVERAGE};
        // Rows that have changed since the page was last copied to its texture. After copying them, the caller must
        // make this range empty.
        int ChangedFrom = 0, ChangedTo = SIDE;
    };
    static const Ref<GlyphPages>& Shared();

    void EndFrame();
    // Changes when all pages were removed. The positions of all glyphs are invalid then.
    uint32_t Generation() const { return mGeneration; }
    std::vector<std::unique_ptr<Page>>& Pages() { return mPages; }
    // Sets the glyph's position on the pages. Its size must be set before.
    void Add(Glyph& glyph, const uint8_t* pixels, int rowSize);

private:
    struct Shelf {
        uint8_t Page;
        int Y, Height, Used;
    };
    std::vector<std::unique_ptr<Page>> mPages;
    std::vector<Shelf> mShelves;
    int mNextShelf = 0;  // the first free row of pixels on the last page
    uint32_t mGeneration = 0;
};

struct FontFace {
    std::string File;
    bool IsEmboldened = false;  // whether letters are made thicker, because there is no bold form of this font
};
struct FontFaces;
struct KerningPair {
    uint32_t Glyphs = 0;  // two `Glyph::Index`; the left glyph's is in the upper half
    float Kerning = 0;    // a share of the font's size
};

// A font in one size. Don't keep references to it for longer than a frame.
class SizedFont {
public:
    // Returns null if the font doesn't have the character. The glyph is valid until the end of the frame.
    const Glyph* Find(char32_t character) {
        const auto block = character < LIMIT ? mBlocks[character / BLOCK].get() : nullptr;
        const Glyph* glyph = block ? (*block)[character % BLOCK] : nullptr;
        if (!glyph) return Make(character);
        return glyph == &MISSING ? nullptr : glyph;
    }
    const Glyph& Get(char32_t character) {  // returns an empty box if the font doesn't have the character
        const Glyph* glyph = Find(character);
        return glyph ? *glyph : Box();
    }
    // How much the distance between two characters differs from the usual one, so that "AV" looks even. Mostly 0 or
    // negative.
    float Kerning(const Glyph& left, const Glyph& right) const {
        const uint32_t glyphs = uint32_t(left.Index) << 16 | right.Index;
        // The table only has pairs of the first face, which contains most characters.
        const KerningPair& pair = mPairs[PlaceOfPair(glyphs)];
        return pair.Glyphs == glyphs && (left.Face | right.Face) == 0 ? pair.Kerning * static_cast<float>(mSize)
                                                                      : FindKerning(left, right);
    }

    int Size() const { return mSize; }
    float Ascent() const { return mAscent; }    // the height of letters above the baseline
    float Descent() const { return mDescent; }  // the depth of letters below the baseline, as a positive number
    float LineHeight() const { return mLineHeight; }

private:
    friend class Font;
    static constexpr char32_t LIMIT = 0x30000, BLOCK = 256;
    static const Glyph MISSING;
    using Block = std::array<const Glyph*, BLOCK>;

    SizedFont(FontFaces& faces, int size);
    static constexpr int PAIR_BITS = 12;
    static uint32_t PlaceOfPair(uint32_t glyphs) { return glyphs * 2654435761u >> (32 - PAIR_BITS); }
    float FindKerning(const Glyph& left, const Glyph& right) const;
    void Forget(uint32_t generation);
    const Glyph* Make(char32_t character);
    const Glyph& Box();

    FontFaces& mFaces;
    const int mSize;
    const KerningPair* mPairs;
    float mAscent = 0, mDescent = 0, mLineHeight = 0;
    uint32_t mGeneration = 0;
    std::array<std::unique_ptr<Block>, LIMIT / BLOCK> mBlocks;
    std::deque<Glyph> mGlyphs;
    const Glyph* mBox = nullptr;
};

// A font that consists of several font files ("faces"). Each character is taken from the first face that has it.
class Font : public ZelObject {
public:
    static constexpr int MAX_SIZE = 512;
    static const Ref<Font>& Plain();  // the game's normal font, for Latin, Cyrillic, Chinese, Japanese and Korean
    static const Ref<Font>& Bold();

    // A face that can't be read is logged and left out. If `pages` is null, the font shares the pages of all others.
    explicit Font(const std::vector<FontFace>& faces, Ref<GlyphPages> pages = nullptr);
    ~Font() override;
    SizedFont& AtSize(int pixels);

private:
    std::unique_ptr<FontFaces> mFaces;
    std::array<std::unique_ptr<SizedFont>, MAX_SIZE + 1> mSizes;
};

}  // namespace qd
