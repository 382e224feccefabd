/*
 * Paints the texture sheet that a faction's ships share, and the surroundings that light them.
 * PaintSheet makes a Painter, which first fills the strips of the hull in the faction's style and
 * then those that all factions have, as an array of texels with colour, height, roughness, metal
 * and glow. Paint turns these into bytes and derives normals and dirt from the heights, so it must
 * come last. Random numbers come from one state in the painter, so the order of drawing shapes the
 * result. PaintSurroundings works apart from this and samples a simple sky over the six faces of a
 * cube.
 */
#include "Content/Tool/Ships/TrimSheet.h"
#include <algorithm>
#include <cmath>
#include <functional>

namespace qd::ships {

// Left, top, width and height in texels. The long strips span the sheet and repeat sideways; the
// last 128 rows hold eight squares. Several fills and the sample for "sac" rely on these sizes and
// places, so a change here must be carried over to them.
static constexpr Strip STRIPS[] = {{"plate", 0, 0, 1024, 256}, {"panel", 0, 256, 1024, 128},
    {"detail", 0, 384, 1024, 128}, {"small", 0, 512, 1024, 64}, {"edge", 0, 576, 1024, 32},
    {"accent", 0, 608, 1024, 64}, {"hazard", 0, 672, 1024, 32}, {"machine", 0, 704, 1024, 64},
    {"vent", 0, 768, 1024, 32}, {"dark", 0, 800, 1024, 32}, {"window", 0, 832, 1024, 32}, {"light", 0, 864, 1024, 32},
    {"nozzle", 0, 896, 128, 128}, {"hangar", 128, 896, 128, 128}, {"emblem", 256, 896, 128, 128},
    {"dome", 384, 896, 128, 128}, {"glow", 512, 896, 128, 128}, {"hatch", 640, 896, 128, 128},
    {"plain", 768, 896, 128, 128}, {"sac", 896, 896, 128, 128}};

// The reference points into the fixed table and so stays valid. An unknown name throws.
static const Strip& Named(const std::string& name) {
    const auto found = std::ranges::find(STRIPS, name, &Strip::Name);
    if (found == std::end(STRIPS)) throw std::runtime_error("there is no strip " + name);
    return *found;
}

// "hull" and "fine" aren't strips but wishes, met by the strip that suits the size in texels.
// "hull" gives "plate" at 200, "panel" at 100, "small" at 40 and "edge" at 10; "fine" gives
// "detail" at 200 and never "plate". Other names are taken as they are.
const Strip& FindStrip(const std::string& name, float texels) {
    const bool isHull = name == "hull";
    if (!isHull && name != "fine") return Named(name);
    if (isHull && texels > 150) return Named("plate");
    if (texels > 56) return Named(isHull ? "panel" : "detail");
    return Named(texels > 20 ? "small" : "edge");
}

namespace {

// A fill that leaves a field alone keeps what an earlier fill has written, or these defaults.
struct Texel {
    Vector3 Color{0.8f};
    float Height = 0, Rough = 0.5f, Metal = 0.3f, Glow = 0;
};

// Eases from 0 at `from` to 1 at `to`. `from` may be the greater one, which makes a falling curve:
// Smooth(5, 1, x) is 0 at 5, 0.5 at 3 and 1 at 1. Equal bounds would divide by zero.
float Smooth(float from, float to, float x) {
    x = std::clamp((x - from) / (to - from), 0.0f, 1.0f);
    return x * x * (3 - 2 * x);
}

// The remainder of a negative number is negative in C++, hence the second step: -1 becomes 1023.
int Wrap(int x) { return ((x % 1024) + 1024) % 1024; }

class Painter {
public:
    // A missing style or colour throws, while a missing seed counts as 1. The seed starts the
    // chain of random numbers, so it varies the sheet between factions of the same style.
    explicit Painter(const Json& faction) : mTexels(1024 * 1024) {
        mStyle = faction.at("style");
        const auto color = [&](const char* name) {
            const auto c = faction.at(name).get<std::vector<float>>();
            return Vector3(c[0], c[1], c[2]);
        };
        mGlow = color("glow");
        mWindow = color("window");
        mAccent = color("accent");
        mState = faction.value("seed", 1U);
    }

    Sheet Paint();

private:
    using Fill = std::function<void(float x, float y, Texel& texel)>;  // x and y are measured from the area's corner

    // Columns wrap round the sheet, so an area may cross its right edge and go on at the left.
    // Rows outside the sheet are skipped, but nothing holds an area inside its strip. If `left`
    // has a fraction, the first x can be slightly negative: 10.7 starts at column 10 with x =
    // -0.2.
    void Each(float left, float top, float width, float height, const Fill& fill) {
        for (int y = static_cast<int>(top); y < static_cast<int>(top + height); ++y)
            for (int x = static_cast<int>(left); x < static_cast<int>(left + width); ++x)
                if (y >= 0 && y < 1024)
                    fill(static_cast<float>(x) - left + 0.5f, static_cast<float>(y) - top + 0.5f,
                        mTexels[static_cast<size_t>(y * 1024 + Wrap(x))]);
    }

    void Each(const char* strip, const Fill& fill) {
        const Strip& s = Named(strip);
        Each(static_cast<float>(s.Left), static_cast<float>(s.Top), static_cast<float>(s.Width),
            static_cast<float>(s.Height), fill);
    }

    // Moves the shared state on, so one more or one fewer call changes whatever is drawn at random
    // afterwards.
    float Rand(float from = 0, float to = 1) { return from + (to - from) * Random(mState); }

    static float Noise(float x, float y, int cells, uint32_t seed);  // repeats after 1,024 texels

    // Three layers of noise, each twice as fine as the one before. Their shares add up to 1, so
    // the sum keeps the range of Noise, from 0 to 1.
    static float Clouds(float x, float y, int cells, uint32_t seed) {
        return Noise(x, y, cells, seed) * 0.55f + Noise(x, y, cells * 2, seed + 1) * 0.3f
            + Noise(x, y, cells * 4, seed + 2) * 0.15f;
    }

    void Panel(float x, float y, float w, float h, float seam);
    void Panels(float x, float y, float w, float h, float least, float seam);
    void Plates(const char* strip, float least, float seam);
    void Flow(const char* strip, int lines);
    void Scales(const char* strip, float size, float glow);
    void Chitin(const char* strip, float height);
    void Hulls();
    void Common();

    std::vector<Texel> mTexels;
    std::string mStyle;
    Vector3 mGlow, mWindow, mAccent;
    uint32_t mState = 1;
};

// Blends the random values at the four corners of a grid cell. The column is wrapped before
// hashing, which makes the pattern repeat: with 64 cells of 16 texels, x = 1030 falls into column
// 64, which counts as 0, just as x = 6 does. Rows aren't wrapped. Dropping eight bits leaves 24,
// which a float holds exactly, and dividing by 2^24 keeps the value below 1.
float Painter::Noise(float x, float y, int cells, uint32_t seed) {
    const float size = 1024.0f / static_cast<float>(cells), u = x / size, v = y / size;
    const int i = static_cast<int>(std::floor(u)), j = static_cast<int>(std::floor(v));
    const float fu = Smooth(0, 1, u - static_cast<float>(i)), fv = Smooth(0, 1, v - static_cast<float>(j));
    const auto at = [&](int a, int b) {
        return static_cast<float>(Hash(static_cast<uint32_t>((a % cells + cells) % cells) * 7919U
                                      + static_cast<uint32_t>(b) * 104729U + seed * 31U)
                   >> 8)
            / 16777216.0f;
    };
    return glm::mix(glm::mix(at(i, j), at(i + 1, j), fu), glm::mix(at(i, j + 1), at(i + 1, j + 1), fu), fv);
}

// ---- Metal plates, for factions that build machines ----

void Painter::Panel(float x, float y, float w, float h, float seam) {
    // Drawn once for the whole panel, so that it has one tone. About one panel in seven is clearly
    // darker, and about as many are bare metal.
    const float shade = Rand(0.8f, 0.93f) * (Rand() < 0.14f ? 0.74f : 1.0f), rough = Rand(-0.1f, 0.12f),
                lift = Rand(0, 0.7f), metal = Rand() < 0.15f ? 0.8f : 0.25f;
    Each(x, y, w, h, [&](float px, float py, Texel& t) {
        const float edge = std::min({px, py, w - px, h - py});
        // Zero in the seam and 1 on the plate. With a seam of 3.2, it rises between 1.12 and 2.72
        // texels from the panel's side.
        const float inside = Smooth(seam * 0.35f, seam * 0.35f + 1.6f, edge);
        t.Height = inside * (1.6f + lift);
        // Wear clings to the rim and is broken up by clouds. These are measured on the sheet and
        // not in the panel, so that they run on across neighbouring panels.
        const float worn = Smooth(5, 1, edge - seam * 0.4f) * Smooth(0.45f, 0.75f, Clouds(x + px, y + py, 64, 5));
        t.Color = Vector3(shade) * glm::mix(0.5f, 1.0f, inside) * (0.93f + 0.07f * Clouds(x + px, y + py, 24, 9))
            + worn * 0.1f;
        t.Rough = 0.5f + rough - worn * 0.12f;
        t.Metal = std::max(metal, worn * 0.7f);
    });
    const float area = w * h;
    if (area > 900 && w > 26 && h > 20 && Rand() < 0.6f) {  // four bolts at the corners
        for (const auto& [bx, by] : {std::pair(7.0f, 7.0f), {w - 7, 7.0f}, {7.0f, h - 7}, {w - 7, h - 7}})
            Each(x + bx - 2, y + by - 2, 4, 4, [&](float px, float py, Texel& t) {
                // Bolts add to the plate's height and colour, so they must follow its fill. A
                // bright head sits in a darker ring.
                const float d = std::hypot(px - 2, py - 2);
                if (d < 2) {
                    t.Height += 1.1f;
                    t.Color *= d < 1.2f ? 1.12f : 0.75f;
                    t.Metal = 0.8f;
                }
            });
    }
    // A single draw picks at most one ornament. A panel too small for its first choice falls
    // through to the next one it has room for: with kind 0.1, a panel of 42 by 50 is too narrow
    // for slots and gets a hatch.
    const float kind = Rand();
    if (w > 44 && h > 36 && kind < 0.2f) {  // a row of ventilation slots
        const float sw = std::min(w * 0.5f, 46.0f), sx = x + w * 0.5f - sw / 2, sy = y + h * 0.5f - 11;
        for (int i = 0; i < 4; ++i)
            Each(sx, sy + static_cast<float>(i) * 6, sw, 3,
                [&](float, float, Texel& t) { t.Height -= 1.8f, t.Color *= 0.3f, t.Rough = 0.7f; });
    } else if (w > 40 && h > 40 && kind < 0.36f) {  // a hatch
        const float s = std::min({w, h, 60.0f}) * 0.5f, cx = x + w * Rand(0.35f, 0.65f) - s / 2, cy = y + h / 2 - s / 2;
        Each(cx, cy, s, s, [&](float px, float py, Texel& t) {
            const float e = std::min({px, py, s - px, s - py});
            if (e < 2) {
                t.Height -= 1.2f;
                t.Color *= 0.5f;
            } else {
                t.Color *= 0.93f;
                t.Height += 0.5f;
            }
        });
    } else if (w > 50 && h > 24 && kind < 0.5f) {  // small writing
        // Copies the state without moving it on, so the writing costs no random numbers. A letter
        // is four columns and three rows of bits from one hash, plus a gap of one texel. At px
        // 12.5 and py 3.5, it is letter 2, row 1, column 2, so bit 6 decides.
        uint32_t letters = mState;
        Each(x + 9, y + h - 14, std::min(w - 20, 34.0f), 6, [&](float px, float py, Texel& t) {
            const uint32_t letter = Hash(letters + static_cast<uint32_t>(px / 5));
            if (std::fmod(px, 5.0f) < 4
                && (letter >> (static_cast<uint32_t>(py / 2) * 4 + static_cast<uint32_t>(std::fmod(px, 5.0f)))) % 2)
                t.Color *= 0.35f;
        });
    } else if (w > 60 && kind < 0.58f) {  // a stripe in the faction's second colour
        const float at = Rand(0.2f, 0.7f) * w;
        Each(x + at, y + 3, 9, h - 6, [&](float, float, Texel& t) {
            // Multiplied by the plate's colour, so that shade and wear still show through the
            // paint.
            t.Color = mAccent * t.Color;
            t.Metal = 0.1f;
        });
    }
}

void Painter::Panels(float x, float y, float w, float h, float least, float seam) {
    // Halves the longer side again and again until the pieces are small. Below twice `least`, a
    // piece is always kept; below four times, it is kept by chance. With `least` 46, a side of 256
    // must be cut, while one of 150 may stay. Cuts are whole texels, so that neighbours meet
    // without a gap.
    const bool isWide = w > h * 1.1f;
    const float length = isWide ? w : h;
    if (length < least * 2 || (length < least * 4 && Rand() < 0.28f)) return Panel(x, y, w, h, seam);
    const float cut = std::floor(length * Rand(0.32f, 0.68f));
    if (isWide) {
        Panels(x, y, cut, h, least, seam);
        Panels(x + cut, y, w - cut, h, least, seam);
    } else {
        Panels(x, y, w, cut, least, seam);
        Panels(x, y + cut, w, h - cut, least, seam);
    }
}

void Painter::Plates(const char* name, float least, float seam) {
    const Strip& strip = Named(name);
    const float top = static_cast<float>(strip.Top), height = static_cast<float>(strip.Height),
                begin = std::floor(Rand(0, 300));
    // Lays blocks side by side round the whole strip, starting at a random column that Each wraps.
    // A remainder narrower than half the height joins the last block: with height 256, x 700 and
    // width 240, 84 texels would be left, so the block becomes 324 wide.
    for (float x = 0; x < 1020;) {
        const float width = std::min(std::floor(height * Rand(0.9f, 1.9f)), 1024 - x),
                    w = 1024 - x - width < height * 0.5f ? 1024 - x : width;
        Panels(begin + x, top, w, height, least, seam);
        x += w;
    }
}

// ---- Long smooth hulls with few seams ----

void Painter::Flow(const char* name, int lines) {
    const Strip& strip = Named(name);
    const float height = static_cast<float>(strip.Height);

    struct Line {
        float At, Swing, Phase;
        int Waves;
    };

    // Long seams that bound the rows of plates. The first and last don't swing, because they lie
    // on the strip's borders. The number of waves is whole, from 1 to 3, so that a seam meets
    // itself after 1,024 texels.
    std::vector<Line> all;
    for (int i = 0; i <= lines; ++i)
        all.push_back({height * static_cast<float>(i) / static_cast<float>(lines),
            i == 0 || i == lines ? 0.0f : height * 0.07f, Rand(0, 6.28f), 1 + static_cast<int>(Rand(0, 2.99f))});
    // Cross seams of each row and the shade of the plate to the right of each. Both lists run in
    // step and are never empty, since the first cut lies before 120.
    std::vector<std::vector<float>> cuts(static_cast<size_t>(lines));
    std::vector<std::vector<float>> shades(static_cast<size_t>(lines));
    for (size_t i = 0; i < cuts.size(); ++i)
        for (float x = Rand(0, 120); x < 1024; x += Rand(1.2f, 3.0f) * height * (lines > 2 ? 0.8f : 1.0f)) {
            cuts[i].push_back(x);
            shades[i].push_back(Rand(0.9f, 1.0f));
        }
    Each(name, [&](float x, float y, Texel& t) {
        float seam = 1e9f;
        size_t row = 0;
        for (size_t i = 0; i < all.size(); ++i) {
            const float at = all[i].At
                + all[i].Swing * std::sin(x / 1024 * 6.2831853f * static_cast<float>(all[i].Waves) + all[i].Phase);
            seam = std::min(seam, std::abs(y - at));
            if (y > at && i < cuts.size()) row = i;
        }
        // Left of the first cut, the plate that began at the last one goes on round the sheet.
        float shade = shades[row].back();
        for (size_t i = 0; i < cuts[row].size(); ++i) {
            const float at = cuts[row][i] + (y - height / 2) * 0.45f;  // a slanted seam
            // The shortest way round the sheet, from -512 to 512; positive means right of the cut.
            // Cuts are sorted, so the last match is the nearest one on the left. The factor 0.91
            // turns the distance along x into the distance across the slanted seam.
            const float d = std::remainder(x - at, 1024.0f);
            seam = std::min(seam, std::abs(d) * 0.91f);
            if (d > 0 && d < 512) shade = shades[row][i];
        }
        const float inside = Smooth(0.8f, 2.4f, seam);
        t.Height = inside * 1.5f;
        t.Color = Vector3(shade) * glm::mix(0.45f, 1.0f, inside) * (0.97f + 0.03f * Clouds(x, y, 16, 3));
        t.Color *= 1 - 0.07f * Smooth(12, 3, seam);
        // Darker plates are also rougher: 0.22 at shade 1, but 0.31 at 0.9.
        t.Rough = 0.22f + (1 - shade) * 0.9f;
        t.Metal = 0.5f;
    });
    for (int i = 0; i < 26; ++i) {
        // Scatters small details over the plates. `kind` decides size and look alike: slots below
        // 0.5, of which those below 0.12 glow, then hatches below 0.75, then grilles of 48 by 4.
        // Low strips get them at 0.6 of the size.
        const float kind = Rand(), x = Rand(0, 1024), y = static_cast<float>(strip.Top) + Rand(0.12f, 0.8f) * height,
                    big = height > 100 ? 1.0f : 0.6f;
        float w = 48, h = 4;
        if (kind < 0.5f) {
            w = Rand(24, 80);
            h = 6;
        } else if (kind < 0.75f) {
            w = Rand(26, 40);
            h = Rand(14, 24);
        }
        w *= big;
        h *= big;
        const bool isLit = kind < 0.12f;
        Each(x, y, w, h, [&](float px, float py, Texel& t) {
            // Distance to the nearest side of a parallelogram whose ends both lean by half its
            // height. Texels outside it keep the hull.
            const float e = std::min({px - (h - py) * 0.5f, w - px - py * 0.5f, py, h - py});
            if (e < 0) return;
            if (isLit) {
                t.Color = mGlow;
                t.Glow = Smooth(0.5f, 2, e) * 0.9f;
            } else if (kind < 0.5f) {
                t.Color *= 0.34f;
                t.Height -= 1;
                t.Rough = 0.45f;
            } else if (kind < 0.75f) {
                t.Color *= e < 1.6f ? 0.45f : 0.88f;
                t.Height += e < 1.6f ? -1.0f : 0.4f;
            } else if (std::fmod(px, 7.0f) < 3.5f) {
                t.Color *= 0.3f;
                t.Height -= 1;
            }
        });
    }
}

// ---- Grown hulls ----

void Painter::Scales(const char* name, float size, float glow) {
    const Strip& strip = Named(name);
    // Whole numbers of cells must fit, or the pattern would break where the sheet repeats. For
    // size 110 on a strip 256 high, this gives 9 columns of about 114 texels and 3 rows of about
    // 85.
    const int columns = static_cast<int>(1024 / size),
              rows = std::max(1, static_cast<int>(std::lround(static_cast<float>(strip.Height) / size * 1.5f)));
    const float w = 1024.0f / static_cast<float>(columns),
                h = static_cast<float>(strip.Height) / static_cast<float>(rows);
    // Gives this strip its own pattern and moves the state on, so that the next one differs.
    const uint32_t seed = mState++;
    Each(name, [&](float x, float y, Texel& t) {
        // Shifts the point by clouds before looking for its cell, which bends the otherwise
        // straight borders between scales.
        const float wx = x + (Clouds(x, y, 12, seed) - 0.5f) * size * 0.9f,
                    wy = y + (Clouds(x, y, 14, seed + 9) - 0.5f) * h * 0.8f;
        const int i = static_cast<int>(std::floor(wx / w)), j = static_cast<int>(std::floor(wy / h));
        float first = 1e9f, second = 1e9f;
        uint32_t cell = 0;
        // Finds the nearest and the second nearest centre. A centre is random within its cell, so
        // neighbouring cells must be searched too. Its state is seeded from the wrapped column and
        // the row, so all texels agree on where it lies.
        for (int a = i - 2; a <= i + 2; ++a)
            for (int b = j - 2; b <= j + 2; ++b) {
                uint32_t state = static_cast<uint32_t>((a % columns + columns) % columns) * 131U
                    + static_cast<uint32_t>(b + 10) * 7177U + seed;
                const float cx = (static_cast<float>(a) + 0.15f + 0.7f * Random(state)) * w,
                            cy = (static_cast<float>(b) + 0.15f + 0.7f * Random(state)) * h;
                const float d = std::hypot((wx - cx) / w, (wy - cy) / h);
                if (d < first) {
                    second = first;
                    first = d;
                    // Kept to draw the shade later, which gives a scale one tone throughout.
                    cell = state;
                } else second = std::min(second, d);
            }
        // Both distances are equal on the line between two scales, so `border` is 0 there and
        // grows inwards.
        const float border = second - first, shell = Smooth(0.0f, 0.3f, border), crack = Smooth(0.09f, 0.0f, border);
        // The 56 rings are a whole number over the width and therefore repeat without a break.
        const float shade = 0.78f + 0.2f * Random(cell), fibres = Noise(x * 2, y * 9, 128, seed + 4),
                    rings = 0.5f + 0.5f * std::sin((x + 26 * Clouds(x, y, 16, seed + 5)) * 6.2831853f / 1024 * 56);
        t.Height = 3.4f * std::sqrt(shell) + fibres * 0.55f + rings * 0.6f;
        t.Color = Vector3(shade * glm::mix(0.72f, 1.0f, shell)) * (0.84f + 0.12f * fibres + 0.08f * rings);
        t.Color = glm::mix(t.Color, mAccent * 0.42f, crack * 0.75f);
        t.Rough = glm::mix(0.55f, 0.26f, shell) + fibres * 0.14f;
        t.Metal = 0.3f;
        // Veins follow the cracks, but just where the clouds are dense, so that they come in
        // patches.
        const float vein = Smooth(0.07f, 0.0f, border) * Smooth(0.58f, 0.7f, Clouds(x, y, 10, seed + 20));
        if (vein * glow > 0.02f) {
            t.Glow = vein * glow;
            t.Color = glm::mix(t.Color, mGlow, vein);
        }
    });
}

// Paints a shell with ridges along it, rings of growth across it, and pores. Its edges are darker.
void Painter::Chitin(const char* name, float height) {
    const uint32_t seed = mState++;
    Each(name, [&](float x, float y, Texel& t) {
        // `height` must be that of the strip, since `rim` is measured from both its sides: 0 at
        // the edges and 0.5 in the middle.
        const float rim = std::min(y, height - y) / height, cloud = Clouds(x, y, 24, seed);
        // Distance to the nearest groove, from 0 to 0.5 of the spacing. High strips have five
        // ridges, low ones three, and the clouds make them waver.
        const float ridge = std::abs(
            std::remainder(y / height * (height > 100 ? 5.0f : 3.0f) + 0.22f * (cloud - 0.5f), 1.0f));
        // 42 rings over the width. The squared rim shifts them by up to 34 texels in the middle,
        // which bends them into arcs.
        const float growth = std::abs(std::remainder((x + 34 * rim * rim * 4 + 10 * cloud) * 42 / 1024, 1.0f));
        const float groove = Smooth(0.09f, 0.02f, ridge), line = Smooth(0.11f, 0.03f, growth);
        float pore = 0;
        constexpr float CELL = 32;
        const int i = static_cast<int>(x / CELL), j = static_cast<int>(y / CELL);
        // About two cells in five have a pore. Its centre stays at least 8 texels from the cell's
        // sides and its soft rim reaches 6.2 at most, so looking into neighbouring cells isn't
        // needed.
        if (uint32_t luck = Hash(static_cast<uint32_t>(i % 32) * 57U + static_cast<uint32_t>(j) * 3571U + seed);
            luck % 5 < 2) {
            const float px = (static_cast<float>(i) + 0.25f + 0.5f * Random(luck)) * CELL,
                        py = (static_cast<float>(j) + 0.25f + 0.5f * Random(luck)) * CELL;
            const float radius = 2.2f + 3.2f * Random(luck);
            pore = Smooth(radius + 0.8f, radius - 0.8f, std::hypot(x - px, (y - py) * 1.4f));
        }
        // The root makes ridges rise steeply from the groove and round off above.
        t.Height = 2.5f * std::sqrt(std::min(ridge * 2.2f, 1.0f)) - 0.9f * line - 2 * pore;
        t.Color = Vector3(glm::mix(0.55f, 0.97f, Smooth(0.0f, 0.25f, rim)) * (0.82f + 0.3f * (cloud - 0.3f)));
        t.Color *= (1 - 0.42f * groove) * (1 - 0.24f * line);
        t.Color = glm::mix(t.Color, mAccent * 0.35f, pore * 0.85f);
        t.Rough = 0.26f + 0.3f * std::max(groove, pore);
        t.Metal = 0.3f;
    });
}

// Fills the four strips that FindStrip picks for larger hull faces. A style other than "plates"
// and "flow" gets scales and shell. The sizes shrink with the strips, so that details keep fitting
// in.
void Painter::Hulls() {
    if (mStyle == "plates") {
        Plates("plate", 46, 3.2f);
        Plates("panel", 34, 2.8f);
        Plates("detail", 18, 2.4f);
        Plates("small", 20, 2.4f);
    } else if (mStyle == "flow") {
        Flow("plate", 3);
        Flow("panel", 2);
        Flow("detail", 4);
        Flow("small", 1);
    } else {
        Scales("plate", 110, 1);
        Scales("panel", 78, 0.8f);
        Chitin("detail", 128);
        Chitin("small", 64);
    }
}

// ---- Strips that every faction has ----

void Painter::Common() {
    // Fills the sixteen strips that Hulls leaves out. The style changes details here, but the
    // meaning of a strip stays the same.
    const bool isGrown = mStyle == "grown", isSmooth = mStyle == "flow";
    Each("edge", [&](float x, float y, Texel& t) {
        const float worn = Clouds(x, y, 64, 77);
        t.Color = Vector3(isSmooth ? 0.95f : 0.82f + 0.1f * worn);
        t.Height = 1;
        t.Rough = (isSmooth ? 0.28f : 0.44f) + 0.12f * worn;
        t.Metal = isGrown ? 0.15f : 0.3f;
    });
    Each("plain", [&](float x, float y, Texel& t) {
        t.Color = Vector3(0.9f + 0.06f * Clouds(x, y, 32, 8));
        t.Height = 1;
        t.Rough = isSmooth ? 0.25f : 0.5f;
        t.Metal = 0.3f;
    });
    if (isGrown)
        Each("accent", [&](float x, float y, Texel& t) {  // on grown ships, this strip shows bone with rings of growth
            const float ring = std::pow(
                            0.5f + 0.5f * std::sin((x + 9 * Clouds(x, y, 32, 4)) * 6.2831853f / 1024 * 72), 0.6f),
                        grain = Noise(x, y * 8, 128, 6);
            t.Color = Vector3(0.88f + 0.06f * ring + 0.06f * grain);
            t.Height = 0.7f * ring + 0.3f * grain;
            t.Rough = 0.38f;
            t.Metal = 0.1f;
        });
    else
        Each("accent", [&](float x, float y, Texel& t) {
            // Seven seams at 146.3 texels come to 1,024.1, so they close almost exactly at the
            // sheet's edge.
            const float edge = std::min(y, 64 - y),
                        seam = std::abs(std::remainder(x + (isSmooth ? y * 0.5f : 0), 146.3f));
            const float inside = Smooth(1, 3, std::min(seam, edge));
            t.Color = mAccent * glm::mix(0.4f, 1.0f, inside) * (0.9f + 0.1f * Clouds(x, y, 64, 3));
            t.Height = inside * 1.5f;
            t.Rough = isSmooth ? 0.2f : 0.42f;
            t.Metal = isSmooth ? 0.7f : 0.1f;
        });
    Each("hazard", [&](float x, float y, Texel& t) {
        // The period of 32 divides 1,024, so the slanted stripes go on unbroken where the strip
        // repeats.
        const float stripe = std::fmod(x + y, 32.0f);
        const float chip = Smooth(0.62f, 0.7f, Clouds(x, y, 128, 19));
        t.Color = glm::mix(stripe < 16 ? mAccent : Vector3(0.07f), Vector3(0.4f), chip * 0.7f);
        t.Height = 1;
        t.Rough = 0.5f;
        t.Metal = 0.1f;
    });
    Each("machine", [&](float x, float y, Texel& t) {
        t.Color = Vector3(0.2f);
        // The dark ground between the pipes lies lower than they do, and shows where no pipe
        // covers it.
        t.Height = -2;
        t.Rough = 0.55f;
        t.Metal = 0.7f;
        for (const auto& [at, radius, tone] :
            {std::tuple(10.0f, 6.0f, 0.55f), {27.0f, 8.0f, 0.42f}, {41.0f, 4.0f, 0.7f}, {54.0f, 6.0f, 0.5f}}) {
            const float swing = isGrown ? 4 * std::sin(x / 1024 * 6.2831853f * 6 + at) : 0,
                        d = std::abs(y - at - swing) / radius;
            // `d` is the distance from the pipe's middle in radii, so the root below gives the
            // round profile of a cylinder. On grown ships, the pipes sway; where two overlap, the
            // later one wins.
            if (d > 1) continue;
            t.Height = std::sqrt(1 - d * d) * radius * 0.8f;
            const bool isRing = std::fmod(x + at * 13, 64.0f) < 8;
            t.Color = Vector3(tone * (isRing ? 1.3f : 1.0f)) * (0.6f + 0.4f * std::sqrt(1 - d * d));
            if (isRing) t.Height += 1;
        }
    });
    Each("vent", [&](float x, float y, Texel& t) {
        // A slat climbs over 8 texels and then drops sharply. Height and contrast fade out towards
        // the strip's sides.
        const float slat = std::fmod(x, 8.0f) / 8, edge = Smooth(1, 4, std::min(y, 32 - y));
        t.Color = Vector3(glm::mix(0.5f, glm::mix(0.06f, 0.5f, Smooth(0.35f, 0.9f, slat)), edge));
        t.Height = 2 * slat * edge;
        t.Rough = 0.5f;
        t.Metal = 0.7f;
    });
    Each("dark", [&](float x, float y, Texel& t) {
        t.Color = Vector3(0.16f + 0.07f * Clouds(x, y, 64, 12));
        t.Height = 0;
        t.Rough = 0.6f;
        t.Metal = 0.5f;
    });
    Each("window", [&](float x, float y, Texel& t) {
        const int pane = static_cast<int>(x / 8);
        const float px = std::fmod(x, 8.0f), row = std::fmod(y + 1, 11.0f);
        // Positive inside the glass. Smooth ships have one band from y 10 to 22; others have three
        // rows of panes, 5 by 5 texels each, in a grid of 8 by 11.
        const float e = isSmooth ? std::min(y - 10, 22 - y) : std::min({px - 1.5f, 6.5f - px, row - 3.5f, 8.5f - row});
        // Hashes the pane and its row, so all texels of a window agree. Six of ten results light
        // it, at differing strength; the others leave a faint 0.03.
        const uint32_t luck = Hash(static_cast<uint32_t>(pane * 3 + static_cast<int>((y + 1) / 11) * 977));
        float lit = 0.03f;
        if (isSmooth) lit = 0.75f + 0.25f * std::sin(x / 1024 * 6.2831853f * 5);
        else if (luck % 10 < 6) lit = 0.55f + static_cast<float>(luck % 7) * 0.08f;
        t.Color = Vector3(0.5f);
        t.Height = 1;
        t.Rough = 0.4f;
        t.Metal = 0.4f;
        if (e > 0) {
            t.Color = mWindow;
            t.Glow = lit * Smooth(0, 1.5f, e);
            t.Height = 0;
            t.Rough = 0.15f;
        }
    });
    Each("light", [&](float x, float y, Texel& t) {
        const float pulse = isGrown ? 0.55f + 0.45f * Noise(x, y, 48, 5) : 1;
        // Full within 7 texels of the middle line and gone at 15, so the strip's borders stay
        // dark.
        const float glow = Smooth(15, 7, std::abs(y - 16));
        t.Color = glm::mix(Vector3(0.1f), glm::mix(mGlow, Vector3(1), 0.25f * Smooth(6, 2, std::abs(y - 16))), glow);
        t.Glow = glow * pulse;
        t.Height = 0;
        t.Rough = 0.3f;
    });
    Each("nozzle", [&](float x, float y, Texel& t) {
        const float d = std::hypot(x - 64, y - 64) / 64, ring = 0.5f + 0.5f * std::cos(d * 26);
        t.Color = glm::mix(glm::mix(mGlow, Vector3(1), 0.85f), mGlow * 0.5f, Smooth(0.1f, 0.95f, d));
        t.Glow = Smooth(1.4f, 0.4f, d) * (0.85f + 0.15f * ring);
        t.Rough = 0.6f;
    });
    Each("glow", [&](float, float y, Texel& t) {  // the wall of a nozzle, which is hotter inside
        const float deep = y / 128;
        t.Color = glm::mix(
            mGlow * glm::mix(0.3f, 1.0f, Smooth(0, 0.6f, deep)), Vector3(1), 0.75f * Smooth(0.45f, 1, deep));
        t.Glow = 0.3f + 0.6f * deep;
    });
    Each("hangar", [&](float x, float y, Texel& t) {
        // Four lamps across the hangar, at y 16, 48, 80 and 112, which fade out towards both
        // sides.
        const float lamp = Smooth(5, 2, std::abs(std::fmod(y, 32.0f) - 16)) * Smooth(0, 10, std::min(x - 10, 118 - x));
        const float depth = Smooth(0, 128, y);
        t.Color = glm::mix(mWindow * (0.18f + 0.35f * depth), mWindow, lamp);
        t.Glow = 0.28f + 0.3f * depth + 0.45f * lamp;
        t.Rough = 0.6f;
    });
    // Some factions build their ships, others let them grow like animals. The dome of a built ship is glass, that of a
    // grown ship a shining bubble.
    Each("dome", [&](float, float y, Texel& t) {
        if (isGrown) {
            t.Color = glm::mix(mGlow * 0.45f, glm::mix(mGlow, Vector3(1), 0.12f), y / 128);
            t.Glow = 0.2f + 0.4f * y / 128;
            t.Rough = 0.12f;
        } else {
            t.Color = glm::mix(Vector3(0.3f), mWindow, 0.35f) * (0.5f + 0.5f * Smooth(30, 110, y));
            t.Rough = 0.05f;
            t.Metal = 0.9f;
        }
    });
    // Must follow the fill of "dome", or it would copy default values. The place is row 124 of
    // that square; its fill depends on y alone, so the column within it doesn't matter.
    const Texel top = mTexels[1020 * 1024 + 448];  // the cap of a dome looks like the dome's upper edge
    Each("sac", [&](float, float, Texel& t) { t = top; });
    Each("hatch", [&](float x, float y, Texel& t) {
        // Two round grooves, about 51 and 29 texels from the middle.
        const float d = std::hypot(x - 64, y - 64) / 64, groove = std::min(std::abs(d - 0.8f), std::abs(d - 0.45f));
        t.Color = Vector3(0.8f * Smooth(0.01f, 0.05f, groove) + 0.1f);
        t.Height = 2 * Smooth(0.01f, 0.06f, groove);
        t.Rough = 0.4f;
        t.Metal = 0.6f;
    });
    Each("emblem", [&](float x, float y, Texel& t) {
        const float u = (x - 64) / 64, v = (y - 64) / 64, d = std::hypot(u, v);
        // Negative inside the sign, which takes the accent colour, and positive on the light
        // ground. Smooth ships get a ring that is open at the top, grown ones a line with three
        // lobes, others a square with a notch cut down from the top.
        float sign;
        if (isSmooth) sign = std::max(std::abs(d - 0.62f) - 0.1f, -(std::abs(u) * 1.6f + v * 0.5f));
        else if (isGrown) sign = std::abs(d - 0.4f - 0.25f * std::sin(std::atan2(v, u) * 3)) - 0.1f;
        else sign = std::max(std::max(std::abs(u), std::abs(v)) - 0.72f, 0.45f - std::abs(u) - std::max(v, 0.0f));
        t.Color = glm::mix(mAccent, Vector3(0.86f), Smooth(-0.02f, 0.02f, sign));
        t.Height = 1;
        t.Rough = 0.4f;
    });
}

Sheet Painter::Paint() {
    Hulls();
    Common();
    Sheet sheet;
    sheet.Color.resize(1024 * 1024 * 4);
    sheet.Detail.resize(1024 * 1024 * 4);
    // Rounds to the nearest step after clamping, so sums slightly above 1, such as the glow of a
    // hangar lamp, don't overflow.
    const auto byte = [](float value) { return static_cast<uint8_t>(std::clamp(value, 0.0f, 1.0f) * 255 + 0.5f); };
    for (const Strip& strip : STRIPS) {
        const auto height = [&](int x, int y) {  // reads only this strip, never the neighbouring ones
            // Long strips wrap sideways because they repeat, so x = -1 reads column 1023. Squares
            // repeat their border instead. Otherwise, a neighbour's height would leave a false
            // edge in the normals.
            y = std::clamp(y, strip.Top, strip.Top + strip.Height - 1);
            x = strip.Width == 1024 ? Wrap(x) : std::clamp(x, strip.Left, strip.Left + strip.Width - 1);
            return mTexels[static_cast<size_t>(y * 1024 + x)].Height;
        };
        for (int y = strip.Top; y < strip.Top + strip.Height; ++y)
            for (int x = strip.Left; x < strip.Left + strip.Width; ++x) {
                const Texel& t = mTexels[static_cast<size_t>(y * 1024 + x)];
                // The mean height of eight points, 3 or 5 texels to the side and 4 above or below.
                float around = 0;
                for (int k = 0; k < 8; ++k)
                    around += height(x + (k % 4 < 2 ? 5 : 3) * (k % 2 ? 1 : -1), y + (k < 4 ? 4 : -4)) / 8;
                // Darkens seams, where dirt gathers, and lightens ridges.
                const float hollow = std::clamp((t.Height - around) * 0.09f, -0.3f, 0.12f);
                // Ground that rises to the right tilts the normal to the left. A smaller third
                // value would make slopes look steeper. Just x and y are stored; z follows from
                // the length of 1, as it is positive here. Flat ground gives 128 for both.
                const Vector3 normal = glm::normalize(
                    Vector3(height(x - 1, y) - height(x + 1, y), height(x, y - 1) - height(x, y + 1), 2.2f));
                const size_t at = static_cast<size_t>(y * 1024 + x) * 4;
                // Glowing texels keep their colour, since light doesn't gather dirt. Elsewhere, a
                // texel 2 lower than its surroundings is darkened by 18 percent.
                const Vector3 color = t.Color * (t.Glow > 0.05f ? 1.0f : 1 + hollow);
                for (int i = 0; i < 3; ++i) sheet.Color[at + static_cast<size_t>(i)] = byte(color[i]);
                sheet.Color[at + 3] = byte(t.Glow);
                sheet.Detail[at] = byte(normal.x * 0.5f + 0.5f);
                sheet.Detail[at + 1] = byte(normal.y * 0.5f + 0.5f);
                sheet.Detail[at + 2] = byte(t.Rough);
                sheet.Detail[at + 3] = byte(t.Metal);
            }
    }
    return sheet;
}

}  // namespace

// A fresh painter starts again from the faction's seed, so sheets don't influence each other.
Sheet PaintSheet(const Json& faction) { return Painter(faction).Paint(); }

// ---- Surroundings ----

const Vector3 TO_LIGHT = glm::normalize(Vector3(-0.66f, -0.70f, -0.20f));

static Vector3 Space(const Vector3& d) {
    // A round light with a soft rim, full up to the angle size - soft and gone from size + soft.
    // The main light is full up to 0.22 radians and ends at 0.62. The maximum with 0 matters if
    // `soft` exceeds `size`, since the cosine of a negative angle would shrink the core again.
    const auto lamp = [&](const Vector3& at, float size, float soft) {
        const float t = glm::clamp((glm::dot(d, glm::normalize(at)) - std::cos(size + soft))
                / (std::cos(std::max(size - soft, 0.0f)) - std::cos(size + soft)),
            0.0f, 1.0f);
        return t * t * (3 - 2 * t);
    };
    const float up = glm::dot(d, glm::normalize(Vector3(0, -0.7f, -0.7f)));
    Vector3 color = glm::mix(
        Vector3(0.03f, 0.045f, 0.09f), Vector3(0.16f, 0.22f, 0.34f), glm::clamp(up * 0.6f + 0.4f, 0.0f, 1.0f));
    color += Vector3(0.95f, 0.86f, 0.72f) * lamp(TO_LIGHT, 0.42f, 0.2f) * 0.75f;
    color += Vector3(0.35f, 0.55f, 0.95f) * lamp({0.9f, 0.25f, -0.35f}, 0.55f, 0.3f) * 0.55f;
    color += Vector3(0.30f, 0.42f, 0.62f) * lamp({0.1f, -0.9f, -0.5f}, 0.35f, 0.2f) * 0.6f;
    color += Vector3(0.25f, 0.3f, 0.5f) * lamp({-0.4f, 0.9f, 0.1f}, 0.5f, 0.4f) * 0.3f;
    return color;
}

// Samples Space over a cube for sharp reflections and at the same time sums it up as nine
// coefficients per colour, from which soft light for a direction can be computed.
Surroundings PaintSurroundings() {
    Surroundings around;
    constexpr int SIDE = Surroundings::SIDE;
    around.Color.resize(static_cast<size_t>(SIDE * SIDE) * 6 * 4);
    std::array<Vector3, 9> sums{}, soft{};
    std::array<float, 9> norms{};
    for (int face = 0; face < 6; ++face)
        for (int y = 0; y < SIDE; ++y)
            for (int x = 0; x < SIDE; ++x) {
                const float u = (static_cast<float>(x) + 0.5f) / SIDE * 2 - 1,
                            v = (static_cast<float>(y) + 0.5f) / SIDE * 2 - 1;
                // Directions through the pixel on the faces +x, -x, +y, -y, +z and -z, the usual
                // order of a cube map.
                const Vector3 ways[] = {{1, -v, -u}, {-1, -v, u}, {u, 1, v}, {u, -1, -v}, {u, -v, 1}, {-u, -v, -1}};
                const Vector3 d = glm::normalize(ways[face]), color = Space(d);
                // A pixel near a cube's corner covers less of the sky than one in the middle: 1
                // there, but about 0.19 at the corner. Without this weight, the corners would
                // count too much.
                const float area = std::pow(1 + u * u + v * v, -1.5f);
                // Spherical harmonics up to the second order, without their constant factors.
                // Dividing by `norms` later makes up for these.
                const float parts[] = {
                    1, d.x, d.y, d.z, d.x * d.y, d.y * d.z, 3 * d.z * d.z - 1, d.z * d.x, d.x * d.x - d.y * d.y};
                for (size_t i = 0; i < 9; ++i) {
                    sums[i] += color * parts[i] * area;
                    norms[i] += parts[i] * parts[i] * area;
                }
                // The six faces lie side by side, so a row of the picture holds row y of all of
                // them.
                uint8_t* pixel = &around.Color[static_cast<size_t>((y * 6 + face) * SIDE + x) * 4];
                for (int i = 0; i < 3; ++i)
                    pixel[i] = static_cast<uint8_t>(std::sqrt(glm::clamp(color[i], 0.0f, 1.0f)) * 255);
                pixel[3] = 255;
            }
    // The shares that remain of each order when light is gathered over a half sphere and weighted
    // by the cosine: all of the constant, two thirds of the linear and a quarter of the square
    // terms.
    constexpr float SHARES[] = {1, 0.667f, 0.667f, 0.667f, 0.25f, 0.25f, 0.25f, 0.25f, 0.25f};
    for (size_t i = 0; i < 9; ++i) soft[i] = sums[i] / norms[i] * SHARES[i] * 1.7f;
    for (int c = 0; c < 3; ++c) {
        // For each colour, the linear terms come first and the constant last, so a dot product
        // with (x, y, z, 1) gives their sum. The next three vectors take xy, yz, 3z² - 1 and zx,
        // and the last one holds x² - y² for all colours.
        around.Soft[static_cast<size_t>(c)] = {soft[1][c], soft[2][c], soft[3][c], soft[0][c]};
        around.Soft[static_cast<size_t>(3 + c)] = {soft[4][c], soft[5][c], soft[6][c], soft[7][c]};
    }
    around.Soft[6] = Vector4(soft[8], 1);
    return around;
}

}  // namespace qd::ships
