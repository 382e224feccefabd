#include "Game/UIControllers/DeepSpace/ChartLayout.h"
#include <cmath>
#include <glm/trigonometric.hpp>
#include <limits>
#include <vector>

namespace qd {

struct Spot {
    int Id;
    float Angle;  // degrees
    std::vector<int> Children;
};

static float RadiusOf(int ring) {
    constexpr float INNER_RING_WIDTH = 200, OUTER_RING_WIDTH = 250;
    return ring <= 2 ? static_cast<float>(ring) * INNER_RING_WIDTH
                     : static_cast<float>(ring - 2) * OUTER_RING_WIDTH + 2 * INNER_RING_WIDTH;
}

// A sector can lead to several sectors on the next ring of the chart. Returns the largest angle between the sector and
// one of them, in degrees, seen from the middle of the chart. `ring` is the number of the sector's ring.
static float MaxBranchAngle(int ring) {
    const float limit = glm::radians(ring == 1 ? 90.f : 45.f), i = static_cast<float>(ring);
    return glm::degrees(std::acos((std::cos(limit) + i) / (i + 1)));
}

// The `Children` of the sector `self` are on the next ring, between the angles `low` and `high`. Neighbours of the
// sector may need a part of this space for their own children. Returns how many degrees they get on one side.
// Neighbours with many children get more. `step` is 1 or -1, depending on the side.
static float RoomForNeighbours(
    const std::vector<Spot>& ring, size_t self, int step, float low, float high, float half) {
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
        const float half = MaxBranchAngle(number);
        for (size_t i = 0; i < ring.size(); ++i) {
            const Spot& spot = ring[i];
            const float angle = glm::radians(spot.Angle);
            if (!places.emplace(spot.Id, Vector2(std::cos(angle), std::sin(angle)) * RadiusOf(number)).second
                || spot.Children.empty())
                continue;
            float low = spot.Angle - half, high = spot.Angle + half;
            high -= RoomForNeighbours(ring, i, 1, low, high, half);
            low += RoomForNeighbours(ring, i, -1, low, high, half);
            const float step = (high - low) / static_cast<float>(spot.Children.size());
            for (size_t k = 0; k < spot.Children.size(); ++k)
                next.push_back({spot.Children[k], std::fmod(low + step * (static_cast<float>(k) + 0.5f) + 360, 360.f),
                    children[spot.Children[k]]});
        }
        ring = std::move(next);
    }
    return places;
}

// ---- Fitting the chart to an area ----

// Finds the part of the line between two sectors that crosses a name. `first` and `last` are where this part begins and
// ends, from 0 at `from` to 1 at `to`. Returns false if the line doesn't cross the name.
static bool RunsThroughName(const Rect& name, Vector2 from, Vector2 to, float& first, float& last) {
    const Vector2 low = name.Min() - from, high = name.Max() - from, way = to - from;
    first = 0, last = 1;
    for (int axis = 0; axis < 2; ++axis) {
        if (way[axis] == 0 && (low[axis] > 0 || high[axis] < 0)) return false;
        if (way[axis] == 0) continue;
        const float a = low[axis] / way[axis], b = high[axis] / way[axis];
        first = std::max(first, std::min(a, b));
        last = std::min(last, std::max(a, b));
    }
    return first < last;
}

std::pair<Vector2, Vector2> ChartLayout::LinkBetween(const Named& from, const Named& to) {
    float first = 0, last = 0, begin = 0, end = 1;
    if (RunsThroughName(from.Names, from.Place, to.Place, first, last)) begin = last;
    if (RunsThroughName(to.Names, from.Place, to.Place, first, last)) end = std::max(first, begin);
    return {mix(from.Place, to.Place, begin), mix(from.Place, to.Place, end)};
}

// Rates the layout of a chart. Lower values are better.
static float PenaltyOf(
    const ChartLayout::Places& places, const std::map<int, int>& parents, Vector2 low, Vector2 high) {
    constexpr float OWN_NAME = 0.3f, ASIDE = 2, CORNER = 1, CROWD = 1;
    constexpr Rect NAMES(-84, -114, 168, 64);  // the area for the names of a sector, relative to the sector's place
    // the space that a sector needs for its picture, its names, and the fleets above it
    constexpr Vector2 SECTOR_SIZE{170, 190};
    Vector2 sum(0);
    float penalty = 0, first = 0, last = 0;
    for (const auto& [id, place] : places) {
        sum += place;
        // the buttons are at the lower right
        if (place.x > std::lerp(low.x, high.x, 0.75f) && place.y < std::lerp(low.y, high.y, 0.1f)) penalty += CORNER;
        for (const auto& [other, there] : places)
            if (other > id && glm::all(glm::lessThan(abs(there - place), SECTOR_SIZE))) penalty += CROWD;
        for (const auto& [child, parent] : parents) {
            if (!places.contains(child) || !places.contains(parent)) continue;
            if (RunsThroughName(Rect(NAMES.x + place.x, NAMES.y + place.y, NAMES.width, NAMES.height), places.at(child),
                    places.at(parent), first, last))
                penalty += id == child || id == parent ? OWN_NAME : 1;
        }
    }
    const Vector2 aside = (sum / static_cast<float>(places.size()) - (low + high) / 2.f) / max(high - low, Vector2(1));
    return penalty + ASIDE * length(aside);
}

ChartLayout::Places ChartLayout::Fill(const std::map<int, int>& parents, Vector2 room) {
    constexpr int TURNS = 24;
    constexpr Vector2 LEAST{1, 0.8f}, MOST{1.6f, 1.25f};  // limits for how much the chart may be stretched
    const Places plain = Of(parents);
    Places best = plain;
    float fewest = std::numeric_limits<float>::max();
    for (int turn = 0; turn < TURNS; ++turn) {
        const float angle = glm::radians(360.f * static_cast<float>(turn) / TURNS), c = std::cos(angle),
                    s = std::sin(angle);
        Places turned = plain;
        Vector2 low(0), high(0);
        for (auto& [id, place] : turned) {
            place = {c * place.x - s * place.y, s * place.x + c * place.y};
            low = min(low, place);
            high = max(high, place);
        }
        const Vector2 size = max(high - low, Vector2(1)), factor = clamp(room / size, LEAST, MOST);
        for (auto& [id, place] : turned) place *= factor;
        constexpr float OUTSIDE = 4;
        const Vector2 rest = (room - size * factor) / room;
        float penalty = PenaltyOf(turned, parents, low * factor, high * factor);
        for (const float part : {rest.x, rest.y}) penalty += part < 0 ? -OUTSIDE * part : part;
        if (penalty < fewest) fewest = penalty, best = std::move(turned);
    }
    return best;
}

}  // namespace qd
