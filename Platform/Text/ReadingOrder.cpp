#include "Platform/Text/ReadingOrder.h"
#include "Platform/Base/Text.h"
#include <numeric>

namespace qd {
namespace {

// ---- Kinds of characters, by the names that Unicode gives them ----

enum Kind : uint8_t {
    L,    // letters from left to right
    R,    // from right to left
    AL,   // Arabic letters, after which numbers are Arabic
    EN,   // digits
    AN,   // Arabic ones
    ES,   // + and -
    ET,   // such as %
    CS,   // such as : within a number
    NSM,  // marks on the letter before them
    BN,   // seen by nobody
    WS,   // blanks
    ON,   // all else
    LRI,  // what follows stands apart and runs from the left,
    RLI,  // from the right,
    FSI,  // or as its first letter does,
    PDI,  // until here
};

constexpr struct {
    char32_t From;
    Kind What;
} KINDS[] = {
    // clang-format off
    {0x0, BN}, {0x9, WS}, {0xE, BN}, {0x1C, WS}, {0x21, ON}, {0x23, ET}, {0x26, ON}, {0x2B, ES}, {0x2C, CS},
    {0x2D, ES}, {0x2E, CS}, {0x30, EN}, {0x3A, CS}, {0x3B, ON}, {0x41, L}, {0x5B, ON}, {0x61, L}, {0x7B, ON},
    {0x7F, BN}, {0x85, WS}, {0x86, BN}, {0xA0, CS}, {0xA1, ON}, {0xA2, ET}, {0xA6, ON}, {0xAA, L}, {0xAB, ON},
    {0xAD, BN}, {0xAE, ON}, {0xB0, ET}, {0xB2, EN}, {0xB4, ON}, {0xB5, L}, {0xB6, ON}, {0xB9, EN}, {0xBA, L},
    {0xBB, ON}, {0xC0, L}, {0xD7, ON}, {0xD8, L}, {0xF7, ON}, {0xF8, L}, {0x2B9, ON}, {0x2BB, L}, {0x2C2, ON},
    {0x2D0, L}, {0x2D2, ON}, {0x2E0, L}, {0x2E5, ON}, {0x2EE, L}, {0x2EF, ON}, {0x300, NSM}, {0x370, L}, {0x374, ON},
    {0x376, L}, {0x37E, ON}, {0x37F, L}, {0x384, ON}, {0x386, L}, {0x387, ON}, {0x388, L}, {0x3F6, ON}, {0x3F7, L},
    {0x483, NSM}, {0x48A, L}, {0x58A, ON}, {0x58F, ET}, {0x591, NSM}, {0x5BE, R}, {0x5BF, NSM}, {0x5C0, R},
    {0x5C1, NSM}, {0x5C3, R}, {0x5C4, NSM}, {0x5C6, R}, {0x5C7, NSM}, {0x5D0, R}, {0x600, AN}, {0x606, ON},
    {0x608, AL}, {0x609, ET}, {0x60B, AL}, {0x60C, CS}, {0x60D, AL}, {0x60E, ON}, {0x610, NSM}, {0x61B, AL},
    {0x64B, NSM}, {0x660, AN}, {0x66A, ET}, {0x66B, AN}, {0x66D, AL}, {0x670, NSM}, {0x671, AL}, {0x6D6, NSM},
    {0x6DD, AN}, {0x6DE, ON}, {0x6DF, NSM}, {0x6E5, AL}, {0x6E7, NSM}, {0x6E9, ON}, {0x6EA, NSM}, {0x6EE, AL},
    {0x6F0, EN}, {0x6FA, AL}, {0x711, NSM}, {0x712, AL}, {0x730, NSM}, {0x74D, AL}, {0x7A6, NSM}, {0x7B1, AL},
    {0x7C0, R}, {0x7EB, NSM}, {0x7F4, R}, {0x7F6, ON}, {0x7FA, R}, {0x7FD, NSM}, {0x7FE, R}, {0x816, NSM},
    {0x81A, R}, {0x81B, NSM}, {0x824, R}, {0x825, NSM}, {0x828, R}, {0x829, NSM}, {0x830, R}, {0x859, NSM},
    {0x85E, R}, {0x860, AL}, {0x890, AN}, {0x898, NSM}, {0x8A0, AL}, {0x8CA, NSM}, {0x8E2, AN}, {0x8E3, NSM},
    {0x900, L}, {0x2000, WS}, {0x200B, BN}, {0x200E, L}, {0x200F, R}, {0x2010, ON}, {0x2028, WS}, {0x202A, BN},
    {0x202F, CS}, {0x2030, ET}, {0x2035, ON}, {0x2044, CS}, {0x2045, ON}, {0x205F, WS}, {0x2060, BN}, {0x2066, LRI},
    {0x2067, RLI}, {0x2068, FSI}, {0x2069, PDI}, {0x206A, BN}, {0x2070, EN}, {0x207A, ES}, {0x207C, ON},
    {0x2080, EN}, {0x208A, ES}, {0x208C, ON}, {0x2090, L}, {0x20A0, ET}, {0x20D0, NSM}, {0x2100, ON}, {0x2212, ES},
    {0x2213, ET}, {0x2214, ON}, {0x2C00, L}, {0x2E00, ON}, {0x3000, WS}, {0x3001, ON}, {0x3005, L}, {0x3008, ON},
    {0x3021, L}, {0xFB1D, R}, {0xFB1E, NSM}, {0xFB1F, R}, {0xFB29, ES}, {0xFB2A, R}, {0xFB50, AL}, {0xFD3E, ON},
    {0xFD40, AL}, {0xFDFD, ON}, {0xFE00, NSM}, {0xFE10, ON}, {0xFE20, NSM}, {0xFE30, ON}, {0xFE70, AL}, {0xFEFF, BN},
    {0xFF01, ON}, {0xFF10, EN}, {0xFF1A, ON}, {0xFF21, L}, {0xFF3B, ON}, {0xFF41, L}, {0xFF5B, ON}, {0xFF66, L},
    {0xFFE0, ON}, {0x10000, L}, {0x10800, R}, {0x11000, L}, {0x1E800, R}, {0x1EC70, AL}, {0x1EF00, L}, {0x1F000, ON},
    {0x20000, L},
    // clang-format on
};

Kind KindOf(char32_t character) {
    return std::ranges::upper_bound(KINDS, character, {}, [](const auto& row) { return row.From; })[-1].What;
}

bool IsLetter(Kind kind) { return kind <= AL; }
bool IsFromRight(Kind kind) { return kind == R || kind == AL; }
bool IsNumber(Kind kind) { return kind == EN || kind == AN; }
bool BeginsApart(Kind kind) { return kind >= LRI && kind <= FSI; }

// Each beside its partner. The first ones enclose what belongs together, the others are only turned.
constexpr std::u32string_view PARTNERS = U"()[]{}（）［］｛｝「」『』【】《》〈〉<>«»‹›≤≥";
constexpr size_t BRACKETS = 22;

// ---- Levels ----

class Paragraph {
public:
    explicit Paragraph(std::span<OrderedCharacter> text) : mText(text), mKinds(text.size()), mEnds(text.size()) {
        std::vector<uint32_t> open;
        for (uint32_t i = 0; i < text.size(); ++i) {
            mKinds[i] = KindOf(text[i].Shown);
            mEnds[i] = static_cast<uint32_t>(text.size());
            if (BeginsApart(mKinds[i])) open.push_back(i);
            if (mKinds[i] != PDI || open.empty()) continue;
            mEnds[open.back()] = i;
            open.pop_back();
        }
    }

    bool Begins(size_t from, size_t to) const {
        for (; from < to; ++from) {
            if (IsLetter(mKinds[from])) return IsFromRight(mKinds[from]);
            if (BeginsApart(mKinds[from])) from = mEnds[from];
        }
        return false;
    }

    // What stands apart in it is one neutral character to the rest.
    void Order(size_t from, size_t to, uint8_t level) {
        constexpr uint8_t DEEPEST = 60;
        std::vector<uint32_t> places;
        for (size_t i = from; i < to; ++i) {
            places.push_back(static_cast<uint32_t>(i));
            const Kind kind = mKinds[i];
            if (!BeginsApart(kind) || level > DEEPEST) continue;
            const size_t end = std::min<size_t>(mEnds[i], to);
            const bool isFromRight = kind == FSI ? Begins(i + 1, end) : kind == RLI;
            Order(i + 1, end, static_cast<uint8_t>(isFromRight ? (level + 1) | 1 : (level + 2) & ~1));
            i = end - 1;
        }
        mPlaces = std::move(places);
        mAround = level & 1 ? R : L;
        ReadNumbers();
        ReadBrackets();
        ReadOthers();
        for (const uint32_t place : mPlaces) {
            const Kind kind = mKinds[place];
            int step = kind != mAround;
            if (mAround == L && IsNumber(kind)) step = 2;
            mText[place].Level = static_cast<uint8_t>(level + step);
        }
    }

private:
    Kind& At(size_t i) { return mKinds[mPlaces[i]]; }

    void ReadNumbers() {
        const size_t count = mPlaces.size();
        Kind last = mAround, letter = mAround;
        for (size_t i = 0; i < count; ++i) {
            Kind& kind = At(i);
            if (kind >= LRI) kind = ON;
            if (kind == NSM || kind == BN) kind = last;
            last = kind;
            if (IsLetter(kind)) letter = kind;
            if (kind == EN && letter == AL) kind = AN;
        }
        for (size_t i = 1; i + 1 < count; ++i)
            if (IsNumber(At(i - 1)) && At(i - 1) == At(i + 1) && (At(i) == CS || (At(i) == ES && At(i - 1) == EN)))
                At(i) = At(i - 1);
        for (size_t i = 0, end = 0; i < count; i = std::max(end, i + 1)) {
            for (end = i; end < count && At(end) == ET;) ++end;
            const bool isNumber = (i > 0 && At(i - 1) == EN) || (end < count && At(end) == EN);
            for (size_t k = i; k < end; ++k) At(k) = isNumber ? EN : ON;
        }
        letter = mAround;
        for (size_t i = 0; i < count; ++i) {
            Kind& kind = At(i);
            if (kind == AL) kind = R;
            if (IsLetter(kind)) letter = kind;
            if (kind == EN && letter == L) kind = L;
            if (kind == ES || kind == CS) kind = ON;
        }
    }

    // Numbers count as letters from the right here.
    Kind Side(size_t i) {
        const Kind kind = At(i);
        return IsNumber(kind) ? R : kind;
    }

    // Both of a pair run as what they enclose.
    void ReadBrackets() {
        constexpr size_t MOST = 63;
        struct Open {
            char32_t Partner;
            size_t Place;
        };
        std::vector<Open> open;
        std::vector<std::pair<size_t, size_t>> pairs;
        for (size_t i = 0; i < mPlaces.size(); ++i) {
            const size_t at = At(i) == ON ? PARTNERS.find(mText[mPlaces[i]].Shown) : PARTNERS.npos;
            if (at >= BRACKETS) continue;
            if (at % 2 == 0) {
                if (open.size() == MOST) break;
                open.push_back({PARTNERS[at + 1], i});
                continue;
            }
            for (size_t k = open.size(); k-- > 0;) {
                if (open[k].Partner != PARTNERS[at]) continue;
                pairs.emplace_back(open[k].Place, i);
                open.resize(k);
                break;
            }
        }
        std::ranges::sort(pairs);
        for (const auto& [from, to] : pairs) {
            bool hasOther = false, hasSame = false;
            for (size_t i = from + 1; i < to && !hasSame; ++i) {
                const Kind side = Side(i);
                hasSame = side == mAround;
                hasOther |= IsLetter(side) && !hasSame;
            }
            if (!hasSame && !hasOther) continue;
            Kind side = mAround;
            for (size_t i = from; !hasSame && i-- > 0;)
                if (IsLetter(Side(i))) {
                    side = Side(i);
                    break;
                }
            At(from) = At(to) = side;
        }
    }

    // As both of their neighbours run, if these agree.
    void ReadOthers() {
        const size_t count = mPlaces.size();
        for (size_t i = 0, end = 0; i < count; i = std::max(end, i + 1)) {
            for (end = i; end < count && !IsLetter(At(end)) && !IsNumber(At(end));) ++end;
            const Kind before = i > 0 ? Side(i - 1) : mAround, after = end < count ? Side(end) : mAround;
            for (size_t k = i; k < end; ++k) At(k) = before == after ? before : mAround;
        }
    }

    const std::span<OrderedCharacter> mText;
    std::vector<Kind> mKinds;
    std::vector<uint32_t> mEnds;    // of what stands apart
    std::vector<uint32_t> mPlaces;  // that are read together
    Kind mAround = L;
};

// ---- Letters that join ----

// The picture of a letter alone; behind it stand those that join the letter before it, the next one and both.
constexpr struct JoinedLetter {
    char32_t Letter, Alone;
    int Pictures;
} JOINED_LETTERS[] = {
    // clang-format off
    {0x621, 0xFE80, 1}, {0x622, 0xFE81, 2}, {0x623, 0xFE83, 2}, {0x624, 0xFE85, 2}, {0x625, 0xFE87, 2},
    {0x626, 0xFE89, 4}, {0x627, 0xFE8D, 2}, {0x628, 0xFE8F, 4}, {0x629, 0xFE93, 2}, {0x62A, 0xFE95, 4},
    {0x62B, 0xFE99, 4}, {0x62C, 0xFE9D, 4}, {0x62D, 0xFEA1, 4}, {0x62E, 0xFEA5, 4}, {0x62F, 0xFEA9, 2},
    {0x630, 0xFEAB, 2}, {0x631, 0xFEAD, 2}, {0x632, 0xFEAF, 2}, {0x633, 0xFEB1, 4}, {0x634, 0xFEB5, 4},
    {0x635, 0xFEB9, 4}, {0x636, 0xFEBD, 4}, {0x637, 0xFEC1, 4}, {0x638, 0xFEC5, 4}, {0x639, 0xFEC9, 4},
    {0x63A, 0xFECD, 4}, {0x641, 0xFED1, 4}, {0x642, 0xFED5, 4}, {0x643, 0xFED9, 4}, {0x644, 0xFEDD, 4},
    {0x645, 0xFEE1, 4}, {0x646, 0xFEE5, 4}, {0x647, 0xFEE9, 4}, {0x648, 0xFEED, 2}, {0x649, 0xFEEF, 2},
    {0x64A, 0xFEF1, 4}, {0x671, 0xFB50, 2}, {0x677, 0xFBDD, 1}, {0x679, 0xFB66, 4}, {0x67A, 0xFB5E, 4},
    {0x67B, 0xFB52, 4}, {0x67E, 0xFB56, 4}, {0x67F, 0xFB62, 4}, {0x680, 0xFB5A, 4}, {0x683, 0xFB76, 4},
    {0x684, 0xFB72, 4}, {0x686, 0xFB7A, 4}, {0x687, 0xFB7E, 4}, {0x688, 0xFB88, 2}, {0x68C, 0xFB84, 2},
    {0x68D, 0xFB82, 2}, {0x68E, 0xFB86, 2}, {0x691, 0xFB8C, 2}, {0x698, 0xFB8A, 2}, {0x6A4, 0xFB6A, 4},
    {0x6A6, 0xFB6E, 4}, {0x6A9, 0xFB8E, 4}, {0x6AD, 0xFBD3, 4}, {0x6AF, 0xFB92, 4}, {0x6B1, 0xFB9A, 4},
    {0x6B3, 0xFB96, 4}, {0x6BA, 0xFB9E, 2}, {0x6BB, 0xFBA0, 4}, {0x6BE, 0xFBAA, 4}, {0x6C0, 0xFBA4, 2},
    {0x6C1, 0xFBA6, 4}, {0x6C5, 0xFBE0, 2}, {0x6C6, 0xFBD9, 2}, {0x6C7, 0xFBD7, 2}, {0x6C8, 0xFBDB, 2},
    {0x6C9, 0xFBE2, 2}, {0x6CB, 0xFBDE, 2}, {0x6CC, 0xFBFC, 4}, {0x6D0, 0xFBE4, 4}, {0x6D2, 0xFBAE, 2},
    {0x6D3, 0xFBB0, 2},
    // clang-format on
};
constexpr char32_t LAM = 0x644, STROKE = 0x640, JOINER = 0x200D, NOTHING = 0x34F;
constexpr struct {
    char32_t Alef, Alone;
} LAM_WITH[] = {{0x622, 0xFEF5}, {0x623, 0xFEF7}, {0x625, 0xFEF9}, {0x627, 0xFEFB}};

const JoinedLetter* FindLetter(char32_t character) {
    const auto found = std::ranges::lower_bound(JOINED_LETTERS, character, {}, &JoinedLetter::Letter);
    return found != std::end(JOINED_LETTERS) && found->Letter == character ? found : nullptr;
}

void JoinLetters(std::span<OrderedCharacter> text) {
    OrderedCharacter* last = nullptr;  // joins the next one
    const JoinedLetter* lastLetter = nullptr;
    for (OrderedCharacter& character : text) {
        const char32_t written = character.Shown;
        if (KindOf(written) == NSM) continue;
        const JoinedLetter* letter = FindLetter(written);
        const bool joins = last && letter && letter->Pictures > 1;
        if (joins && lastLetter) {
            const auto* both = std::ranges::find(LAM_WITH, written, [](const auto& row) { return row.Alef; });
            if (lastLetter->Letter == LAM && both != std::end(LAM_WITH) && &character == last + 1) {
                last->Shown = both->Alone + (last->Shown - lastLetter->Alone);
                character.Shown = NOTHING;
                last = nullptr;
                continue;
            }
            last->Shown += 2;
        }
        if (letter) character.Shown = letter->Alone + joins;
        const bool joinsNext = (letter && letter->Pictures == 4) || written == STROKE || written == JOINER;
        if (lastLetter && last && !joins && (written == STROKE || written == JOINER)) last->Shown += 2;
        last = joinsNext ? &character : nullptr;
        lastLetter = letter;
    }
}

}  // namespace

// ---- For others ----

bool HasRunsFromRight(std::string_view text) {
    while (!text.empty()) {
        if (static_cast<signed char>(text.front()) >= 0) text.remove_prefix(1);
        else if (RunsFromRight(NextCharacter(text))) return true;
    }
    return false;
}

static std::vector<OrderedCharacter> Characters(std::string_view text) {
    std::vector<OrderedCharacter> characters;
    while (!text.empty()) characters.push_back({NextCharacter(text)});
    return characters;
}

bool BeginsFromRight(std::string_view text) {
    if (!HasRunsFromRight(text)) return false;
    std::vector<OrderedCharacter> characters = Characters(text);
    return Paragraph(characters).Begins(0, characters.size());
}

void ReadOrder(std::span<OrderedCharacter> paragraph) {
    Paragraph order(paragraph);
    const uint8_t level = order.Begins(0, paragraph.size());
    order.Order(0, paragraph.size(), level);
    JoinLetters(paragraph);
    for (OrderedCharacter& character : paragraph) {
        character.Paragraph = level;
        const size_t pair = character.Level & 1 ? PARTNERS.find(character.Shown) : PARTNERS.npos;
        if (pair != PARTNERS.npos) character.Shown = PARTNERS[pair ^ 1];
    }
}

std::vector<uint32_t> FromLeft(std::span<const OrderedCharacter> line) {
    std::vector<uint32_t> places(line.size());
    std::iota(places.begin(), places.end(), 0);
    std::vector<uint8_t> levels;
    for (const OrderedCharacter& character : line) levels.push_back(character.Level);
    for (size_t i = line.size(); i > 0 && KindOf(line[i - 1].Shown) >= BN && KindOf(line[i - 1].Shown) != ON; --i)
        levels[i - 1] = line[i - 1].Paragraph;
    for (int level = levels.empty() ? 0 : *std::ranges::max_element(levels); level > 0; --level)
        for (size_t i = 0, end = 0; i < line.size(); i = end + 1) {
            for (end = i; end < line.size() && levels[places[end]] >= level;) ++end;
            std::reverse(places.begin() + static_cast<ptrdiff_t>(i), places.begin() + static_cast<ptrdiff_t>(end));
        }
    return places;
}

std::string AsSeen(std::string_view line) {
    if (!HasRunsFromRight(line)) return std::string(line);
    std::vector<OrderedCharacter> characters = Characters(line);
    ReadOrder(characters);
    std::string seen;
    for (const uint32_t place : FromLeft(characters)) {
        const char32_t shown = characters[place].Shown;
        if (shown != NOTHING && KindOf(shown) != BN && KindOf(shown) < LRI) AppendCharacter(seen, shown);
    }
    return seen;
}

constexpr std::string_view APART = "\u2068", UNTIL_HERE = "\u2069";

std::string Apart(std::string_view value) {
    if (!HasRunsFromRight(value)) return std::string(value);
    return std::string(APART).append(value).append(UNTIL_HERE);
}

std::string_view WithoutMarksAround(std::string_view text) {
    if (!text.starts_with(APART) || text.find(UNTIL_HERE) + UNTIL_HERE.size() != text.size()) return text;
    return text.substr(APART.size(), text.size() - APART.size() - UNTIL_HERE.size());
}

}  // namespace qd
