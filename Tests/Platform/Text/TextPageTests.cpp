/*
 * Writes five titled texts glyph by glyph into one mesh and compares the drawn scene with the
 * picture called "languages". A title is followed by its text in two sizes, and y runs down the
 * page from line to line.
 */
#include "Platform/Base/Text.h"
#include "Platform/Graphics/GlyphTextures.h"
#include "Tests/Support/PictureScene.h"
#include <gtest/gtest.h>

namespace qd {

TEST(Pictures, TextInFiveLanguages) {
    PictureScene scene(560, 420);
    scene.AddCamera(210).SetBackground({0.06f, 0.09f, 0.13f});
    MeshRenderer& page = scene.Add("Font", nullptr, 0);
    {
        SpriteWriter writer(*page.GetMesh());
        float y = 210;
        const auto write = [&](const Ref<Font>& font, int pixels, Color32 color, std::string_view text) {
            SizedFont& size = font->AtSize(pixels);
            // y starts at 210, half the height of the scene, and is lowered first, so that it is
            // the baseline of the line to write.
            y -= std::round(size.LineHeight() * 1.1f);
            float x = -270;
            const Glyph* last = nullptr;
            while (!text.empty()) {
                const Glyph& glyph = size.Get(NextCharacter(text));
                if (last) x += size.Kerning(*last, glyph);
                // The quad is placed on whole pixels, but x keeps its fraction. Otherwise the
                // rounding errors would add up along the line.
                writer.Add(
                    {std::round(x) + glyph.Left, y + glyph.Top - glyph.Height, float(glyph.Width), float(glyph.Height)},
                    GlyphTextures::Uv(glyph), color);
                x += glyph.Advance;
                last = &glyph;
            }
        };
        constexpr std::pair<std::string_view, std::string_view> TEXTS[] = {
            {"Repair Yard", "AVATAR needs 3:45 min. Übergröße, Çağrı, İŞ, ½ “Wave”"},
            {"Ремонтная верфь", "Флоту нужно 3 мин 45 с. Объект готов, ёлка"},
            {"维修厂", "舰队还需要三分四十五秒，请稍候。"}, {"修理ヤード", "艦隊の修理完了まで三分四十五秒です。"},
            {"수리 시설", "함대 수리까지 3분 45초 남았습니다."}};
        for (const auto& [title, text] : TEXTS) {
            write(Font::Bold(), 22, {255, 200, 110}, title);
            write(Font::Plain(), 18, {220, 235, 250}, text);
            write(Font::Plain(), 12, {140, 165, 190}, text);
            y -= 6;
        }
    }
    // The material gets this one texture, so the picture is right only if the glyphs lie on page
    // 0.
    page.SharedMaterial()->Set("_MainTex", GlyphTextures::Page(0));
    scene.Draw();
    ExpectPicture("languages");
}

}  // namespace qd
