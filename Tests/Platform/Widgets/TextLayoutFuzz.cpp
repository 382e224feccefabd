#include "Platform/Widgets/TextLayout.h"
#include "Tests/Support/Fuzz.h"

namespace qd {

// Labels show texts that players have written. The first byte chooses the label's width, and whether longer texts are
// cut off.
FUZZ(PlaceText) {
    if (bytes.empty()) return;
    const std::string text(bytes.begin() + 1, bytes.end());
    TextLayout layout;
    layout.Place(
        text, {.PixelSize = 12, .Width = static_cast<float>(bytes[0] & 0x7F), .MaxLines = bytes[0] & 0x80 ? 2 : 0});
    ASSERT_FALSE(layout.Lines().empty());
    size_t next = 0, last = 0;
    for (const auto& line : layout.Lines()) {
        EXPECT_EQ(line.First, next);
        EXPECT_LE(line.From, line.To);
        next = line.End;
        for (const auto& character : layout.Characters().subspan(line.First, line.End - line.First)) {
            EXPECT_GE(character.At, last);
            last = character.At;
        }
    }
    EXPECT_EQ(next, layout.Characters().size());
    EXPECT_LE(last, text.size());
    for (const Vector2& point : {Vector2(0), Vector2(30, -20), Vector2(500, -500)}) {
        EXPECT_LT(layout.CharacterAt(point), static_cast<int>(std::max<size_t>(text.size(), 1)));
        EXPECT_LE(layout.NearestGap(point), text.size());
    }
}

}  // namespace qd
