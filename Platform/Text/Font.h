// Draws characters into small pictures on shared pages. Main thread.
#pragma once
#include "Platform/Base/Object.h"
#include "Platform/Images/Image.h"
#include <array>
#include <deque>
#include <memory>
#include <string>
#include <vector>

namespace qd {

// All sizes are in pixels of the screen.
struct Glyph {
    float Advance = 0;  // the distance to the next character; not rounded
    // The picture's left top corner: the distance to the right from the character's start, and the height above the
    // baseline.
    int16_t Left = 0, Top = 0;
    uint16_t Width = 0, Height = 0;  // 0 if there is nothing to draw
    uint16_t X = 0, Y = 0;           // the left top corner on the page, from the top
    uint8_t Page = 0;
    uint8_t Face = 0;  // `Face` and `Index` identify the glyph for `Kerning`
    uint16_t Index = 0;
};

// The pages on which all fonts put their glyphs: one byte of coverage for each pixel, with an empty pixel around each
// glyph. A glyph is never moved during a frame. If there are more than `KEPT` pages, `EndFrame` removes them all, and
// glyphs are drawn again.
class GlyphPages : public ZelObject {
public:
    static constexpr int SIDE = 2048, KEPT = 4;
    struct Page {
        Image Pixels{SIDE, SIDE, PixelFormat::COVERAGE};
        // The rows that the page's texture doesn't have yet. After copying them, empty this range.
        int ChangedFrom = 0, ChangedTo = SIDE;
    };
    static const Ref<GlyphPages>& Shared();

    void EndFrame();
    // Changes when the pages were removed, so that all glyphs have lost their places.
    uint32_t Generation() const { return mGeneration; }
    std::vector<std::unique_ptr<Page>>& Pages() { return mPages; }
    // Sets the glyph's place; its size must be set already.
    void Add(Glyph& glyph, const uint8_t* pixels, int rowSize);

private:
    struct Shelf {
        uint8_t Page;
        int Y, Height, Used;
    };
    std::vector<std::unique_ptr<Page>> mPages;
    std::vector<Shelf> mShelves;
    int mNextShelf = 0;  // the height at which the next shelf begins, on the last page
    uint32_t mGeneration = 0;
};

struct FontFace {
    std::string File;
    bool IsEmboldened = false;  // whether letters are made thicker, for a bold font whose face has no bold form
};
struct FontFaces;
struct KerningPair {
    uint32_t Glyphs = 0;  // the indices of both glyphs; the left one is in the upper half
    float Kerning = 0;    // in ems
};

// A font in one size. Ask the font for it again in each frame.
class SizedFont {
public:
    // Returns null if no face has the character. The result is valid until the end of the frame.
    const Glyph* Find(char32_t character) {
        const auto block = character < LIMIT ? mBlocks[character / BLOCK].get() : nullptr;
        const Glyph* glyph = block ? (*block)[character % BLOCK] : nullptr;
        if (!glyph) return Make(character);
        return glyph == &MISSING ? nullptr : glyph;
    }
    const Glyph& Get(char32_t character) {  // returns an empty box if no face has the character
        const Glyph* glyph = Find(character);
        return glyph ? *glyph : Box();
    }
    // The correction of the distance between two characters, so that "AV" looks even; mostly 0 or negative.
    float Kerning(const Glyph& left, const Glyph& right) const {
        const uint32_t glyphs = uint32_t(left.Index) << 16 | right.Index;
        // Only pairs of the first face are in the table. That face has most characters.
        const KerningPair& pair = mPairs[PlaceOfPair(glyphs)];
        return pair.Glyphs == glyphs && (left.Face | right.Face) == 0 ? pair.Kerning * static_cast<float>(mSize)
                                                                      : FindKerning(left, right);
    }

    int Size() const { return mSize; }
    float Ascent() const { return mAscent; }    // the height of the first face above the baseline
    float Descent() const { return mDescent; }  // the depth of the first face below the baseline, as a positive number
    float LineHeight() const { return mLineHeight; }

private:
    friend class Font;
    static constexpr char32_t LIMIT = 0x30000, BLOCK = 256;
    static const Glyph MISSING;
    using Block = std::array<const Glyph*, BLOCK>;

    SizedFont(FontFaces& faces, int size);
    static constexpr int PAIR_BITS = 12;
    static uint32_t PlaceOfPair(uint32_t glyphs) { return glyphs * 2654435761u >> (32 - PAIR_BITS); }  // a hash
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

// A list of faces. Each character is taken from the first face that has it.
class Font : public ZelObject {
public:
    static constexpr int MAX_SIZE = 512;
    static const Ref<Font>& Plain();  // the game's fonts: Latin, Cyrillic, Chinese, Japanese, Korean
    static const Ref<Font>& Bold();

    // A face that can't be read is logged and left out. Without `pages`, the font uses the shared ones.
    explicit Font(const std::vector<FontFace>& faces, Ref<GlyphPages> pages = nullptr);
    ~Font() override;
    SizedFont& AtSize(int pixels);  // the nearest possible size, from 1 to `MAX_SIZE`

private:
    std::unique_ptr<FontFaces> mFaces;
    std::array<std::unique_ptr<SizedFont>, MAX_SIZE + 1> mSizes;
};

}  // namespace qd
