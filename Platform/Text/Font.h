// Characters as small pictures on shared pages. Main thread.
#pragma once
#include "Platform/Base/Object.h"
#include "Platform/Images/Image.h"
#include <array>
#include <deque>
#include <memory>
#include <string>
#include <vector>

namespace qd {

// All sizes are pixels of the screen.
struct Glyph {
    float Advance = 0;               // how far the pen moves on; not rounded
    int16_t Left = 0, Top = 0;       // the picture's left top corner: so far right of the pen, and above the baseline
    uint16_t Width = 0, Height = 0;  // nothing to draw when 0
    uint16_t X = 0, Y = 0;           // its corner on the page, from the top
    uint8_t Page = 0;
    uint8_t Face = 0;  // this and `Index` tell `Kerning` which glyph it is
    uint16_t Index = 0;
};

// The pages that all fonts write to: coverage, one byte a pixel, with an empty pixel around each glyph. A glyph never
// moves within a frame. Once there are more than `KEPT` pages, `EndFrame` drops them all, and glyphs are made anew.
class GlyphPages : public ZelObject {
public:
    static constexpr int SIDE = 2048, KEPT = 4;
    struct Page {
        Image Pixels{SIDE, SIDE, PixelFormat::COVERAGE};
        // rows that the page's texture lacks; whoever copies them empties the range
        int ChangedFrom = 0, ChangedTo = SIDE;
    };
    static const Ref<GlyphPages>& Shared();

    void EndFrame();
    uint32_t Generation() const { return mGeneration; }  // changes when all glyphs have lost their places
    std::vector<std::unique_ptr<Page>>& Pages() { return mPages; }
    void Add(Glyph& glyph, const uint8_t* pixels, int rowSize);  // sets the glyph's place; its size is known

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
    bool IsEmboldened = false;  // for a bold font whose face has no bold form
};
struct FontFaces;
struct KerningPair {
    uint32_t Glyphs = 0;  // the indices of both glyphs; the left one is in the upper half
    float Kerning = 0;    // in ems
};

// A font at one size. Ask the font for it anew in each frame.
class SizedFont {
public:
    // Null when no face has the character. Valid until the end of the frame.
    const Glyph* Find(char32_t character) {
        const auto block = character < LIMIT ? mBlocks[character / BLOCK].get() : nullptr;
        const Glyph* glyph = block ? (*block)[character % BLOCK] : nullptr;
        if (!glyph) return Make(character);
        return glyph == &MISSING ? nullptr : glyph;
    }
    const Glyph& Get(char32_t character) {  // an empty box when no face has it
        const Glyph* glyph = Find(character);
        return glyph ? *glyph : Box();
    }
    // What to add between two neighbours so that "AV" isn't torn apart; mostly 0 or below.
    float Kerning(const Glyph& left, const Glyph& right) const {
        const uint32_t glyphs = uint32_t(left.Index) << 16 | right.Index;
        // The table has only pairs of the first face, which has most characters.
        const KerningPair& pair = mPairs[PlaceOfPair(glyphs)];
        return pair.Glyphs == glyphs && (left.Face | right.Face) == 0 ? pair.Kerning * static_cast<float>(mSize)
                                                                      : FindKerning(left, right);
    }

    int Size() const { return mSize; }
    float Ascent() const { return mAscent; }    // of the first face: so far above the baseline
    float Descent() const { return mDescent; }  // and so far below it, as a positive number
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

// A chain of faces: each character comes from the first one that has it.
class Font : public ZelObject {
public:
    static constexpr int MAX_SIZE = 512;
    static const Ref<Font>& Plain();  // the game's fonts: Latin, Cyrillic, Chinese, Japanese, Korean
    static const Ref<Font>& Bold();

    // A face that can't be read is reported and left out. Without pages of its own it writes to the shared ones.
    explicit Font(const std::vector<FontFace>& faces, Ref<GlyphPages> pages = nullptr);
    ~Font() override;
    SizedFont& AtSize(int pixels);  // the nearest size that there is: 1 to `MAX_SIZE`

private:
    std::unique_ptr<FontFaces> mFaces;
    std::array<std::unique_ptr<SizedFont>, MAX_SIZE + 1> mSizes;
};

}  // namespace qd
