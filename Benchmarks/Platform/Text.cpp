#include "Platform/Base/Text.h"
#include "Benchmarks/Support/Goals.h"
#include "Platform/Text/Font.h"

namespace qd {

// Finds the glyphs of 300 characters with their kerning, and adds up their widths.
static void FindGlyphs(benchmark::State& state) {
    std::string text;
    while (text.size() < 300) text += "Repair yard: 3:45 left, AVATAR is on her way Toward Waypoint 12. ";
    text.resize(300);
    for (auto _ : state) {
        SizedFont& size = Font::Plain()->AtSize(20);
        float width = 0;
        const Glyph* last = &size.Get(' ');
        for (std::string_view rest = text; !rest.empty();) {
            const Glyph& glyph = size.Get(NextCharacter(rest));
            width += size.Kerning(*last, glyph) + glyph.Advance;
            last = &glyph;
        }
        benchmark::DoNotOptimize(width);
    }
}

BENCHMARK(FindGlyphs);
GOAL_TIME("find 300 glyphs with their kerning", "FindGlyphs", 3us);

}  // namespace qd
