#include "Platform/Text/Font.h"
#include "Platform/Base/Console.h"
#include "Platform/Text/KerningTable.h"
#include <ft2build.h>
#include FT_FREETYPE_H
#include FT_OUTLINE_H
#include FT_TRUETYPE_TABLES_H

namespace qd {

// ---- Pages ----

const Ref<GlyphPages>& GlyphPages::Shared() {
    static const Ref<GlyphPages> pages = New<GlyphPages>();
    return pages;
}

void GlyphPages::EndFrame() {
    if (mPages.size() <= KEPT) return;
    mPages.clear();
    mShelves.clear();
    ++mGeneration;
}

// Finds a place for a glyph. Glyphs of similar height lie side by side in a row, called a shelf.
void GlyphPages::Add(Glyph& glyph, const uint8_t* pixels, int rowSize) {
    const int width = glyph.Width + 1, height = glyph.Height + 1;
    auto shelf = std::ranges::find_if(mShelves, [&](const Shelf& s) {
        return s.Height >= height && s.Height <= height + 2 + height / 4 && s.Used + width <= SIDE;
    });
    if (shelf == mShelves.end()) {
        if (mPages.empty() || mNextShelf + height > SIDE) {
            mPages.push_back(std::make_unique<Page>());
            mNextShelf = 1;
        }
        mShelves.push_back({static_cast<uint8_t>(mPages.size() - 1), mNextShelf, height, 1});
        mNextShelf += height;
        shelf = mShelves.end() - 1;
    }
    glyph.Page = shelf->Page;
    glyph.X = static_cast<uint16_t>(shelf->Used);
    glyph.Y = static_cast<uint16_t>(shelf->Y);
    shelf->Used += width;

    Page& page = *mPages[glyph.Page];
    for (int y = 0; y < glyph.Height; ++y)
        std::copy_n(pixels + y * rowSize, glyph.Width, page.Pixels.At(glyph.X, glyph.Y + y));
    const bool isCopied = page.ChangedFrom >= page.ChangedTo;
    page.ChangedFrom = isCopied ? glyph.Y : std::min<int>(page.ChangedFrom, glyph.Y);
    page.ChangedTo = std::max(isCopied ? 0 : page.ChangedTo, glyph.Y + glyph.Height);
}

// ---- Faces ----

struct FontFaces {
    struct Face {
        FT_Face Handle;
        bool IsEmboldened;
        KerningTable Kerning;
        std::vector<KerningPair> Pairs;
    };

    explicit FontFaces(Ref<GlyphPages> pages) : Pages(std::move(pages)) { FT_Init_FreeType(&Library); }

    ~FontFaces() { FT_Done_FreeType(Library); }  // also deletes all faces

    FT_Library Library = nullptr;
    std::vector<Face> List;
    Ref<GlyphPages> Pages;
};

// ---- A font in one size ----

const Glyph SizedFont::MISSING;

SizedFont::SizedFont(FontFaces& faces, int size)
    : mFaces(faces), mSize(size), mAscent(static_cast<float>(size)), mLineHeight(mAscent) {
    static const std::vector<KerningPair> NONE(1 << PAIR_BITS);
    mPairs = faces.List.empty() ? NONE.data() : faces.List.front().Pairs.data();
    if (faces.List.empty()) return;
    const FT_Face face = faces.List.front().Handle;
    const float unit = static_cast<float>(size) / face->units_per_EM;
    mAscent = unit * face->ascender;
    mDescent = -unit * face->descender;
    mLineHeight = unit * face->height;
}

void SizedFont::Forget(uint32_t generation) {
    mGeneration = generation;
    for (auto& block : mBlocks) block = nullptr;
    mGlyphs.clear();
    mBox = nullptr;
}

// Whether a character only influences its neighbours and isn't drawn itself. Some fonts have boxes for such characters.
static bool IsFormatCharacter(char32_t character) {
    return character == 0x34F || character == 0x61C || character == 0xFEFF
        || (character >= 0x200B && character <= 0x200F) || (character >= 0x202A && character <= 0x202E)
        || (character >= 0x2060 && character <= 0x206F);
}

const Glyph* SizedFont::Make(char32_t character) {
    if (character >= LIMIT) return nullptr;
    auto& block = mBlocks[character / BLOCK];
    if (!block) block = std::make_unique<Block>();
    const Glyph*& place = (*block)[character % BLOCK];
    if (IsFormatCharacter(character)) return place = &mGlyphs.emplace_back();
    place = &MISSING;

    for (size_t i = 0; i < mFaces.List.size(); ++i) {
        const FT_Face face = mFaces.List[i].Handle;
        const FT_UInt index = FT_Get_Char_Index(face, character);
        if (index == 0) continue;
        FT_Set_Pixel_Sizes(face, 0, static_cast<FT_UInt>(mSize));
        if (FT_Load_Glyph(face, index, FT_LOAD_TARGET_LIGHT | FT_LOAD_NO_BITMAP) != 0) continue;
        const FT_GlyphSlot slot = face->glyph;
        Glyph glyph{.Advance = static_cast<float>(slot->linearHoriAdvance) / 65536.0f};
        if (mFaces.List[i].IsEmboldened && slot->format == FT_GLYPH_FORMAT_OUTLINE) {
            const FT_Pos strength = mSize * 64 / 28;
            FT_Outline_Embolden(&slot->outline, strength);
            glyph.Advance += static_cast<float>(strength) / 64.0f;
        }
        if (FT_Render_Glyph(slot, FT_RENDER_MODE_NORMAL) != 0) continue;
        const FT_Bitmap& bitmap = slot->bitmap;
        if (bitmap.width >= GlyphPages::SIDE - 1 || bitmap.rows >= GlyphPages::SIDE - 1) continue;
        glyph.Left = static_cast<int16_t>(slot->bitmap_left);
        glyph.Top = static_cast<int16_t>(slot->bitmap_top);
        glyph.Width = static_cast<uint16_t>(bitmap.width);
        glyph.Height = static_cast<uint16_t>(bitmap.rows);
        glyph.Face = static_cast<uint8_t>(i);
        glyph.Index = static_cast<uint16_t>(index);
        if (glyph.Width && glyph.Height) mFaces.Pages->Add(glyph, bitmap.buffer, bitmap.pitch);
        return place = &mGlyphs.emplace_back(glyph);
    }
    return nullptr;
}

const Glyph& SizedFont::Box() {
    if (mBox) return *mBox;
    const int width = std::max(3, mSize / 2), height = std::max(4, mSize * 3 / 4), line = 1 + mSize / 24;
    std::vector<uint8_t> pixels(static_cast<size_t>(width * height));
    for (int y = 0; y < height; ++y)
        for (int x = 0; x < width; ++x)
            if (std::min({x, y, width - 1 - x, height - 1 - y}) < line)
                pixels[static_cast<size_t>(y * width + x)] = 255;
    Glyph box{.Advance = static_cast<float>(width + 2 * line),
        .Left = static_cast<int16_t>(line),
        .Top = static_cast<int16_t>(height),
        .Width = static_cast<uint16_t>(width),
        .Height = static_cast<uint16_t>(height)};
    mFaces.Pages->Add(box, pixels.data(), width);
    return *(mBox = &mGlyphs.emplace_back(box));
}

float SizedFont::FindKerning(const Glyph& left, const Glyph& right) const {
    if (left.Face != right.Face || left.Index == 0 || right.Index == 0) return 0;
    FontFaces::Face& face = mFaces.List[left.Face];
    const uint32_t glyphs = uint32_t(left.Index) << 16 | right.Index;
    KerningPair& pair = face.Pairs[PlaceOfPair(glyphs)];
    if (pair.Glyphs != glyphs)
        pair = {glyphs, static_cast<float>(face.Kerning.Find(left.Index, right.Index)) / face.Handle->units_per_EM};
    return pair.Kerning * static_cast<float>(mSize);
}

// ---- Fonts ----

static const std::string FONTS = "/usr/share/fonts/truetype/";

static const FontFace SIGNS{FONTS + "ancient-scripts/Symbola_hint.ttf"};  // emoji as line drawings

const Ref<Font>& Font::Plain() {
    static const Ref<Font> font = New<Font>(std::vector<FontFace>{
        {FONTS + "play/Play-Regular.ttf"}, {FONTS + "dejavu/DejaVuSans.ttf"}, {FONTS + "wqy/wqy-microhei.ttc"}, SIGNS});
    return font;
}

const Ref<Font>& Font::Bold() {
    static const Ref<Font> font = New<Font>(std::vector<FontFace>{{FONTS + "play/Play-Bold.ttf"},
        {FONTS + "dejavu/DejaVuSans-Bold.ttf"}, {FONTS + "wqy/wqy-microhei.ttc", true}, SIGNS});
    return font;
}

static std::string ReadTable(FT_Face face, const char (&name)[5]) {
    const FT_ULong tag = FT_MAKE_TAG(name[0], name[1], name[2], name[3]);
    FT_ULong size = 0;
    if (FT_Load_Sfnt_Table(face, tag, 0, nullptr, &size) != 0) return {};
    std::string table(size, '\0');
    return FT_Load_Sfnt_Table(face, tag, 0, reinterpret_cast<FT_Byte*>(table.data()), &size) == 0 ? table
                                                                                                  : std::string();
}

Font::Font(const std::vector<FontFace>& faces, Ref<GlyphPages> pages)
    : mFaces(std::make_unique<FontFaces>(pages ? std::move(pages) : GlyphPages::Shared())) {
    for (const FontFace& face : faces) {
        FT_Face handle = nullptr;
        if (const FT_Error error = FT_New_Face(mFaces->Library, face.File.c_str(), 0, &handle)) {
            const char* reason = FT_Error_String(error);
            Console::Problem(
                "The font " + face.File + " can't be read: " + (reason ? reason : "error " + std::to_string(error)));
        } else if (!FT_IS_SCALABLE(handle)) {
            Console::Problem("The font " + face.File + " can't be read: its characters have fixed sizes");
        } else {
            mFaces->List.push_back({handle, face.IsEmboldened, KerningTable(ReadTable(handle, "kern")),
                std::vector<KerningPair>(1 << SizedFont::PAIR_BITS)});
        }
    }
}

Font::~Font() = default;

SizedFont& Font::AtSize(int pixels) {
    pixels = std::clamp(pixels, 1, MAX_SIZE);
    auto& size = mSizes[static_cast<size_t>(pixels)];
    if (!size) size.reset(new SizedFont(*mFaces, pixels));
    if (size->mGeneration != mFaces->Pages->Generation()) size->Forget(mFaces->Pages->Generation());
    return *size;
}

}  // namespace qd
