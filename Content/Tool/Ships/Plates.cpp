#include "Content/Tool/Ships/Shell.h"
#include <algorithm>
#include <cmath>

namespace qd::ships {

// A raised plate with slanted edges on one side of a loft, such as the top. Its points form columns along the loft and
// rows across this side. There are two layers of points: one inside the loft's surface, one above it.
class Plate {
public:
    // `length` is the plate's length plus the gap behind it.
    Plate(
        const PlateRow& plates, const Shell& shell, const SideGroup& group, const Look& look, float from, float length);
    void AddTo(Part& part, const Patch& top);

private:
    enum Layer { SUNK, RAISED };
    Vector3 Lifted(float at, float across, float lift) const;
    void AddPoints(Part& part, Layer layer) const;
    void AddTop(Part& part, int patch) const;
    void AddRims(Part& part) const;
    void TurnUp(Part& part, size_t firstFace) const;
    int Index(int x, int y, Layer layer) const { return mFirst + (layer * mWidth + x) * mHeight + y; }

    const PlateRow& mPlates;
    const Shell& mShell;
    const SideGroup& mGroup;
    const Look& mLook;
    const float mLow, mSpan;  // where the loft begins, and how long it is
    std::vector<float> mColumns, mRows;
    int mWidth, mHeight, mFirst = 0;
    float mRim;        // how far the slanted edge reaches inward at each end of the plate
    float mRimAcross;  // the same for the plate's sides, as a share of the group's width
};

Plate::Plate(
    const PlateRow& plates, const Shell& shell, const SideGroup& group, const Look& look, float from, float length)
    : mPlates(plates), mShell(shell), mGroup(group), mLook(look), mLow(shell.Rings.front().At),
      mSpan(shell.Rings.back().At - mLow) {
    const float to = from + length - plates.Gap * look.Length;
    mColumns = {from};
    for (const Ring& ring : shell.Rings)
        if (ring.At > from + length * 0.03f && ring.At < to - length * 0.03f && ring.At > mColumns.back() + 1e-4f)
            mColumns.push_back(ring.At);
    mColumns.push_back(to);

    const auto [first, last] = std::pair(plates.Across.x, plates.Across.y);
    mRows = {first};
    for (int i = 1; i < group.Last - group.First; ++i)
        if (const float row = static_cast<float>(i) / static_cast<float>(group.Last - group.First);
            row > first + 0.02f && row < last - 0.02f)
            mRows.push_back(row);
    if (plates.Chevron != 0 && mRows.size() == 1) mRows.push_back(0.5f);
    mRows.push_back(last);
    if (group.IsPort)
        for (float& row : mRows) row = 1 - row;

    mWidth = static_cast<int>(mColumns.size());
    mHeight = static_cast<int>(mRows.size());
    const float width = std::max(glm::distance(Lifted(from, mRows.front(), 0), Lifted(from, mRows.back(), 0)), 1e-4f);
    mRim = std::min({std::abs(plates.Raise * mLook.Length) * 0.8f, width * 0.2f, length * 0.2f});
    mRimAcross = (mRows.back() > mRows.front() ? 1.0f : -1.0f) * mRim / width * std::abs(last - first);
}

void Plate::AddTo(Part& part, const Patch& top) {
    mFirst = static_cast<int>(part.Points.size());
    const size_t firstFace = part.Faces.size();
    AddPoints(part, SUNK);
    AddPoints(part, RAISED);
    AddTop(part, part.AddPatch(top));
    if (!mLook.IsFar) AddRims(part);
    TurnUp(part, firstFace);
}

// Returns a point above the loft's surface. If the plates slant, the point is moved along the loft.
Vector3 Plate::Lifted(float at, float across, float lift) const {
    const float away = mGroup.IsPort ? 1 - across : across;
    at += mPlates.Slant * mLook.Length * (away - 0.5f) + mPlates.Chevron * mLook.Length * (1 - std::abs(away * 2 - 1));
    const float high = mLow + mSpan, d = 0.002f * mSpan, e = 0.02f;
    at = std::clamp(at, mLow, high);
    const auto surface = [&](float x, float y) { return mShell.Surface(mGroup, x, y); };
    const Vector3 here = surface(at, across),
                  along = surface(std::min(at + d, high), across) - surface(std::max(at - d, mLow), across),
                  aside = surface(at, std::min(across + e, 1.0f)) - surface(at, std::max(across - e, 0.0f));
    const Vector3 normal = glm::cross(along, aside);
    if (glm::length(normal) < 1e-12f) return here;
    Vector3 outward = here - mShell.Middle(at);
    if (mShell.Along == Loft::Way::X) outward.x = 0;
    if (mShell.Along == Loft::Way::Y) outward.y = 0;
    const Vector3 up = glm::normalize(normal);
    return here + up * (glm::dot(up, outward) < 0 ? -lift : lift);
}

void Plate::AddPoints(Part& part, Layer layer) const {
    const float raise = mPlates.Raise * mLook.Length;
    const auto inward = [&](int i, int count, float rim) {
        if (layer == SUNK || (i > 0 && i < count - 1)) return 0.0f;
        return i == 0 ? rim : -rim;
    };
    for (int x = 0; x < mWidth; ++x)
        for (int y = 0; y < mHeight; ++y)
            part.Add(Lifted(mColumns[static_cast<size_t>(x)] + inward(x, mWidth, mRim),
                mRows[static_cast<size_t>(y)] + inward(y, mHeight, mRimAcross),
                layer == RAISED ? raise : -raise * 0.3f));
}

void Plate::AddTop(Part& part, int patch) const {
    const auto uv = [&](int x, int y) {
        return Vector2(mColumns[static_cast<size_t>(x)],
            std::abs(mRows[static_cast<size_t>(y)] - mRows.front()) / std::abs(mRows.back() - mRows.front()));
    };
    for (int x = 0; x + 1 < mWidth; ++x)
        for (int y = 0; y + 1 < mHeight; ++y)
            part.Quad(Index(x, y, RAISED), Index(x + 1, y, RAISED), Index(x + 1, y + 1, RAISED),
                Index(x, y + 1, RAISED), patch, {uv(x, y), uv(x + 1, y), uv(x + 1, y + 1), uv(x, y + 1)});
}

void Plate::AddRims(Part& part) const {
    const auto add = [&](int x0, int y0, int x1, int y1) {
        part.Quad(Index(x0, y0, SUNK), Index(x1, y1, SUNK), Index(x1, y1, RAISED), Index(x0, y0, RAISED),
            part.AddPatch(mLook.Edge(mPlates.Skin)));
    };
    const int right = mWidth - 1, top = mHeight - 1;
    for (int x = 0; x < right; ++x) {
        add(x, 0, x + 1, 0);
        add(x + 1, top, x, top);
    }
    for (int y = 0; y < top; ++y) {
        add(right, y, right, y + 1);
        add(0, y + 1, 0, y);
    }
}

// Turns the faces round if they look down, since the points of some groups have the opposite order.
void Plate::TurnUp(Part& part, size_t firstFace) const {
    const auto point = [&](int index) { return part.Points[static_cast<size_t>(index)]; };
    Vector3 up(0), faced(0);
    for (int x = 0; x < mWidth; ++x)
        for (int y = 0; y < mHeight; ++y) up += point(Index(x, y, RAISED)) - point(Index(x, y, SUNK));
    const size_t topFaces = static_cast<size_t>((mWidth - 1) * (mHeight - 1));
    for (size_t i = firstFace; i < firstFace + topFaces; ++i) {
        const auto& p = part.Faces[i].Points;
        faced += glm::cross(point(p[2]) - point(p[0]), point(p[3]) - point(p[1]));
    }
    if (glm::dot(faced, up) * mPlates.Raise * mLook.Length >= 0) return;
    for (size_t i = firstFace; i < part.Faces.size(); ++i) {
        std::ranges::reverse(part.Faces[i].Points);
        std::ranges::reverse(part.Faces[i].Uv);
    }
}

void AddPlates(const PlateRow& plates, const Shell& shell, const Look& look, Part& part) {
    const float low = shell.Rings.front().At, span = shell.Rings.back().At - low;
    if (span < 0) throw std::runtime_error("plates need sections that rise");
    const float from = low + span * plates.From, to = low + span * plates.To,
                length = (to - from) / static_cast<float>(plates.Count);
    const bool isLit = plates.Strip == "window" || plates.Strip == "light";
    for (const SideGroup& group : shell.SideGroups) {
        if (group.Name != plates.On || plates.Only == (group.IsPort ? "starboard" : "port")) continue;
        uint32_t luck = look.Seed + 77;
        for (int i = 0; i < plates.Count; ++i) {
            if (Random(luck) > plates.Chance) continue;
            Patch top = look.Cover(plates.Skin, plates.Strip);
            if (!isLit) top.Paint *= 0.88f + 0.16f * Random(luck);
            top.IsMapped = true;
            top.Seed = Hash(look.Seed + static_cast<uint32_t>(i) * 17);
            const float begin = from + length * static_cast<float>(i) + plates.Gap * look.Length / 2;
            Plate(plates, shell, group, look, begin, length).AddTo(part, top);
        }
    }
}

}  // namespace qd::ships
