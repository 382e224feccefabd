#include "Game/UIControllers/DeepSpace/ChartLayout.h"
#include <cmath>
#include <glm/trigonometric.hpp>
#include <vector>

namespace qd {

struct Spot {
    int Id;
    float Angle;  // degrees
    std::vector<int> Children;
};

static float RadiusOf(int ring) {
    constexpr float FIRST = 200, NEXT = 250;
    return ring <= 2 ? static_cast<float>(ring) * FIRST : static_cast<float>(ring - 2) * NEXT + 2 * FIRST;
}

// Half of the room that the children of a sector on this ring may take, in degrees.
static float HalfFan(int ring) {
    const float limit = glm::radians(ring == 1 ? 90.f : 45.f), i = static_cast<float>(ring);
    return glm::degrees(std::acos((std::cos(limit) + i) / (i + 1)));
}

// How much of the room from one end on belongs to neighbours that have children there, too. `step` is the side on which
// they are.
static float Shared(const std::vector<Spot>& ring, size_t self, int step, float low, float high, float half) {
    const auto own = static_cast<float>(ring[self].Children.size());
    float all = own, last = step > 0 ? low : high, taken = 0;
    const auto count = static_cast<int>(ring.size());
    for (int i = 1; i < count; ++i) {
        const Spot& other = ring[static_cast<size_t>((static_cast<int>(self) + step * i % count + count) % count)];
        float end = other.Angle - static_cast<float>(step) * half;
        if (end < low) {
            if ((end += 360) > high) break;
        } else if (end > high && (end -= 360) < low) break;
        taken += std::abs(end - last) * (all - own) / all;
        all += static_cast<float>(other.Children.size());
        last = end;
    }
    return taken + std::abs((step > 0 ? high : low) - last) * (all - own) / all;
}

ChartLayout::Places ChartLayout::Of(const std::map<int, int>& parents) {
    std::map<int, std::vector<int>> children;
    for (const auto& [child, parent] : parents) children[parent].push_back(child);
    Places places{{HOME, Vector2(0)}};
    std::vector<Spot> ring;
    const std::vector<int>& first = children[HOME];
    for (size_t i = 0; i < first.size(); ++i)
        ring.push_back(
            {first[i], 360.f * static_cast<float>(i) / static_cast<float>(first.size()), children[first[i]]});
    for (int number = 1; !ring.empty(); ++number) {
        std::vector<Spot> next;
        const float half = HalfFan(number);
        for (size_t i = 0; i < ring.size(); ++i) {
            const Spot& spot = ring[i];
            const float angle = glm::radians(spot.Angle);
            if (!places.emplace(spot.Id, Vector2(std::cos(angle), std::sin(angle)) * RadiusOf(number)).second
                || spot.Children.empty())
                continue;
            float low = spot.Angle - half, high = spot.Angle + half;
            high -= Shared(ring, i, 1, low, high, half);
            low += Shared(ring, i, -1, low, high, half);
            const float step = (high - low) / static_cast<float>(spot.Children.size());
            for (size_t k = 0; k < spot.Children.size(); ++k)
                next.push_back({spot.Children[k], std::fmod(low + step * (static_cast<float>(k) + 0.5f) + 360, 360.f),
                    children[spot.Children[k]]});
        }
        ring = std::move(next);
    }
    return places;
}

}  // namespace qd
