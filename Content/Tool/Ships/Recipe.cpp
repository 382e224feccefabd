#include "Content/Tool/Ships/Recipe.h"
#include <algorithm>
#include <cmath>
#include <map>
#include <memory>

namespace qd::ships {

namespace {

constexpr float TURN = 6.2831853f;

class Builder {
public:
    Builder(const Json& recipe, const Json& faction, Detail detail)
        : mFaction(faction), mStyle(faction.at("style")), mIsFar(detail == Detail::DISTANT) {
        mShip.Length = recipe.value("length", 10.0f);
        mTexels = recipe.value("texels", 850.0f) / mShip.Length;
        size_t index = 0;
        for (const Json& part : recipe.at("parts")) {
            try {
                mSeed = part.value("seed", static_cast<uint32_t>(index) * 97U + 5);
                Add(part);
            } catch (const std::exception& error) {
                throw std::runtime_error(
                    "part " + std::to_string(index) + " " + part.dump().substr(0, 60) + ": " + error.what());
            }
            ++index;
        }
        if (detail == Detail::PLACES) return;
        DropHidden(mShip.Hull, mShip.Length);
        BakeLight(mShip.Hull, mShip.Length, mIsFar ? 0 : recipe.value("triangles", 5000U));
    }

    Ship mShip;

private:
    struct Place {
        Vector3 At{0};
        glm::quat Turn{1, 0, 0, 0};
    };

    void Add(const Json& json);
    void Put(Part part, const Json& json, const Place& place);
    Place PlaceOf(const Json& json, int copy);
    float TopAt(float x, float y, Vector3* normal = nullptr);

    Vector3 PaintOf(const std::string& name) const {
        const auto c = mFaction.at("paints").at(name).get<std::vector<float>>();
        return {c[0], c[1], c[2]};
    }

    Patch Skin(const Json& json, const char* strip, const char* otherwise, const char* paint = "hull") {
        return {json.value(strip, std::string(otherwise)), PaintOf(json.value("paint", std::string(paint))),
            json.contains("root") ? PaintOf(json["root"]) : Vector3(-1), false, mSeed, IsOwners(json, paint)};
    }

    Patch Edge(const Json& json, const char* paint = "hull") {
        return {"edge",
            glm::min(PaintOf(json.value("paint", std::string(paint))) * (mStyle == "grown" ? 0.8f : 1.18f), Vector3(1)),
            Vector3(-1), false, mSeed + 3, IsOwners(json, paint)};
    }

    static bool IsOwners(const Json& json, const std::string& paint) { return json.value("paint", paint) == "accent"; }

    // sides of a loft's ring that take their texture together
    struct Band {
        const char* Name;
        int First, Last;
    };

    struct Loft {
        std::vector<std::vector<Vector3>> Rings;
        std::vector<float> At;
        std::vector<Band> Bands;
        int Axis = 1;
        Vector3 Middle(float at) const;
        Vector3 Surface(const Band& band, float at, float across) const;
    };

    Part MakeLoft(const Json& json);
    void AddPlates(const Json& plates, const Json& loftJson, const Loft& loft, Part& part);
    Part MakeBox(const Json& json, Vector3 size);
    Part MakeLathe(
        const Json& json, const std::vector<std::vector<float>>& points, const std::vector<std::string>& strips);
    void AddEngine(const Json& json, const Place& place);
    void AddTurret(const Json& json, const Place& place);
    void AddHangar(const Json& json, const Place& place);
    void AddGreebles(const Json& json);

    const Json& mFaction;
    std::string mStyle;
    bool mIsFar;
    float mTexels = 100;
    uint32_t mSeed = 0;
    // Finds what rays hit of the parts that stand so far; made anew when asked after a change.
    std::unique_ptr<RayTree> mTree;
    size_t mTreeSize = 0;
    std::map<std::string, int> mNames;
    int mTurret = 0;  // whose parts are being made
};

// ---- Placing ----

float Builder::TopAt(float x, float y, Vector3* normal) {
    if (!mTree || mTreeSize != mShip.Hull.size()) {
        mTree = std::make_unique<RayTree>(mShip.Hull);
        mTreeSize = mShip.Hull.size();
    }
    const float high = mShip.Length * 3;
    const RayTree::Hit hit = mTree->Find({x, y, high}, {1e-5f, 1e-5f, -1}, high * 2);
    if (hit.Triangle < 0) return -1e9f;
    const Corner* c = &mShip.Hull[static_cast<size_t>(hit.Triangle) * 3];
    if (normal) *normal = glm::normalize(glm::cross(c[1].Position - c[0].Position, c[2].Position - c[0].Position));
    return high - hit.Distance;
}

Builder::Place Builder::PlaceOf(const Json& json, int copy) {
    Place place;
    const auto at = json.value("at", std::vector<float>{0, 0, 0});
    place.At = {at.at(0), at.at(1), at.size() > 2 ? at[2] : 0};
    if (const auto step = json.value("repeat", std::vector<float>{}); !step.empty())
        place.At += Vector3(step.at(1), step.at(2), step.at(3)) * static_cast<float>(copy);
    if (at.size() == 2) {  // two numbers: it stands on what is below
        const float top = TopAt(place.At.x, place.At.y);
        if (top < -1e8f) throw std::runtime_error("nothing below it to stand on");
        place.At.z = top - json.value("sink", 0.01f) * mShip.Length / 10;
    }
    if (const auto turn = json.value("turn", std::vector<float>{}); !turn.empty())
        place.Turn = glm::quat(glm::radians(Vector3(turn.at(0), turn.at(1), turn.at(2))));
    return place;
}

void Builder::Put(Part part, const Json& json, const Place& place) {
    part.Crease = json.value("crease", part.Crease);
    for (Vector3& point : part.Points) point = place.Turn * point + place.At;
    Append(part, mTexels, mTurret, mShip.Hull);
    if (!json.value("mirror", false)) return;
    for (Vector3& point : part.Points) point.x = -point.x;
    part.TurnFaces();
    Append(part, mTexels, mTurret ? mTurret + 1 : 0, mShip.Hull);
}

void Builder::Add(const Json& json) {
    const int copies = json.contains("repeat") ? json["repeat"].at(0).get<int>() : 1;
    if (json.contains("greebles")) return mIsFar ? void() : AddGreebles(json);
    for (int copy = 0; copy < copies; ++copy) {
        const Place place = PlaceOf(json, copy);
        if (json.contains("loft")) Put(MakeLoft(json), json, place);
        else if (json.contains("box")) {
            const auto s = json["box"].get<std::vector<float>>();
            Put(MakeBox(json, {s.at(0), s.at(1), s.at(2)}), json, place);
        } else if (json.contains("lathe"))
            Put(MakeLathe(json, json["lathe"], json.value("strips", std::vector<std::string>{})), json, place);
        else if (json.contains("engine")) AddEngine(json, place);
        else if (json.contains("turret")) AddTurret(json, place);
        else if (json.contains("hangar")) AddHangar(json, place);
        else if (json.contains("point")) mShip.Dummies.push_back({json["point"], place.At, json.value("radius", 0.0f)});
        else throw std::runtime_error("unknown kind of part");
    }
}

// ---- Lofts: hulls, wings, fins, claws ----

Vector3 Builder::Loft::Surface(const Band& band, float at, float across) const {
    size_t ring = 0;
    while (ring + 2 < At.size() && At[ring + 1] < at) ++ring;
    const float f = std::clamp((at - At[ring]) / std::max(At[ring + 1] - At[ring], 1e-6f), 0.0f, 1.0f);
    const float side = static_cast<float>(band.First) + across * static_cast<float>(band.Last - band.First);
    const int first = std::min(static_cast<int>(side), band.Last - 1);
    const size_t count = Rings[0].size(), a = static_cast<size_t>(first) % count, b = (a + 1) % count;
    const float g = side - static_cast<float>(first);
    return glm::mix(
        glm::mix(Rings[ring][a], Rings[ring][b], g), glm::mix(Rings[ring + 1][a], Rings[ring + 1][b], g), f);
}

Vector3 Builder::Loft::Middle(float at) const {
    size_t ring = 0;
    while (ring + 2 < At.size() && At[ring + 1] < at) ++ring;
    const float f = std::clamp((at - At[ring]) / std::max(At[ring + 1] - At[ring], 1e-6f), 0.0f, 1.0f);
    Vector3 middle(0);
    for (size_t i = 0; i < Rings[0].size(); ++i)
        middle += glm::mix(Rings[ring][i], Rings[ring + 1][i], f) / static_cast<float>(Rings[0].size());
    return middle;
}

Part Builder::MakeLoft(const Json& json) {
    std::vector<std::vector<float>> sections = json["loft"];
    const std::string along = json.value("along", "y"),
                      profile = json.value("profile", mStyle == "plates" ? "block" : "round");
    const bool isPath = along == "path";
    for (auto& section : sections) {
        // A section is: at, width, height, moved to the side, moved up, turned.
        section.resize(6, 0.0f);
        // Along a path it is written as x, y, z, width, height.
        if (isPath) section = {0, section[3], section[4], section[0], section[1], section[2]};
    }
    if (const int steps = mIsFar ? (json.value("smooth", 1) + 1) / 2 : json.value("smooth", 1); steps > 1) {
        std::vector<std::vector<float>> fine;
        for (size_t i = 0; i + 1 < sections.size(); ++i) {
            const auto &a = sections[i ? i - 1 : 0], &b = sections[i], &c = sections[i + 1],
                       &d = sections[std::min(i + 2, sections.size() - 1)];
            for (int step = 0; step < steps; ++step) {
                const float t = static_cast<float>(step) / static_cast<float>(steps);
                auto& section = fine.emplace_back(6);
                for (size_t k = 0; k < 6; ++k)
                    section[k] = 0.5f
                        * (2 * b[k] + (c[k] - a[k]) * t + (2 * a[k] - 5 * b[k] + 4 * c[k] - d[k]) * t * t
                            + (3 * b[k] - a[k] - 3 * c[k] + d[k]) * t * t * t);
                for (size_t k = 1; k < 3; ++k) section[k] = std::max(section[k], std::min(b[k], c[k]) * 0.8f);
            }
        }
        fine.push_back(sections.back());
        sections = std::move(fine);
    }

    if (isPath)
        for (size_t i = 1; i < sections.size(); ++i)
            sections[i][0] = sections[i - 1][0]
                + glm::distance(Vector3(sections[i][3], sections[i][4], sections[i][5]),
                    Vector3(sections[i - 1][3], sections[i - 1][4], sections[i - 1][5]));
    // overlapping segments: each stands off at its aft end
    if (const float flare = json.value("flare", 0.0f); flare > 0) {
        std::vector<std::vector<float>> segments;
        for (size_t i = 0; i < sections.size(); ++i) {
            if (i > 0) segments.push_back(sections[i]);
            if (i + 1 == sections.size()) break;
            segments.push_back(sections[i]);
            segments.back()[1] *= 1 + flare;
            segments.back()[2] *= 1 + flare;
            if (i > 0) segments.back()[0] += 0.0005f * mShip.Length;
        }
        sections = std::move(segments);
    }
    const float bevel = mIsFar ? 0 : json.value("bevel", 0.006f * mShip.Length);
    Loft loft;
    if (isPath) loft.Axis = -1;
    else if (along == "x") loft.Axis = 0;
    else loft.Axis = along == "y" ? 1 : 2;
    constexpr const char* NAMES[] = {"slope", "side", "under", "bottom", "under", "side", "slope", "top"};
    const int sides = mIsFar ? 8 : json.value("sides", 16);
    if (profile == "block")
        for (int i = 0; i < 8; ++i) {
            loft.Bands.push_back({"edge", 2 * i, 2 * i + 1});
            loft.Bands.push_back({NAMES[i], 2 * i + 1, 2 * i + 2});
        }
    else
        for (int i = 0; i < 8; ++i) loft.Bands.push_back({NAMES[i], i * sides / 8, (i + 1) * sides / 8});

    const auto frame = [&](const std::vector<float>& s, Vector3& side, Vector3& up) {
        const auto at = [&](size_t i) { return Vector3(sections[i][3], sections[i][4], sections[i][5]); };
        const size_t here = static_cast<size_t>(&s - sections.data());
        size_t before = here, after = here;
        while (before > 0 && glm::distance(at(before), at(here)) < 1e-4f) --before;
        while (after + 1 < sections.size() && glm::distance(at(after), at(here)) < 1e-4f) ++after;
        const Vector3 way = glm::normalize(at(after) - at(before));
        side = glm::normalize(glm::cross(way, std::abs(way.z) < 0.95f ? Vector3(0, 0, 1) : Vector3(0, 1, 0)));
        up = glm::cross(side, way);
    };
    const auto ring = [&](const std::vector<float>& s, float shrink, float move) {
        std::vector<Vector2> points;
        const float w = std::max(s[1] / 2 - shrink, 0.0005f), h = std::max(s[2] / 2 - shrink, 0.0005f);
        if (profile == "block") {
            const float top = json.value("top", 0.6f) * w, bottom = json.value("bottom", 0.6f) * w;
            const float shoulder = json.value("shoulder", 0.3f) * h, belly = json.value("belly", -0.3f) * h;
            const Vector2 corners[] = {{top, h}, {w, shoulder}, {w, belly}, {bottom, -h}, {-bottom, -h}, {-w, belly},
                {-w, shoulder}, {-top, h}};
            for (int i = 0; i < 8; ++i)
                for (int other : {i + 7, i + 1}) {
                    const Vector2 to = corners[other % 8] - corners[i];
                    const float length = glm::length(to);
                    points.push_back(corners[i] + to * std::min(bevel / std::max(length, 1e-5f), 0.25f));
                }
        } else {
            const float power = 2 / json.value("power", 2.3f), keel = json.value("keel", 0.7f);
            for (int i = 0; i < sides; ++i) {
                const float angle = TURN * (static_cast<float>(i) / static_cast<float>(sides) + 1.0f / 16),
                            x = std::sin(angle), z = std::cos(angle);
                points.push_back({w * std::copysign(std::pow(std::abs(x), power), x),
                    h * std::copysign(std::pow(std::abs(z), power), z) * (z < 0 ? keel : 1)});
            }
        }
        const float turn = glm::radians(s[5]);
        std::vector<Vector3> placed;
        Vector3 side, up;
        if (isPath) frame(s, side, up);
        for (const Vector2& p : points) {
            if (isPath) placed.push_back(Vector3(s[3], s[4], s[5]) + side * p.x + up * p.y);
            else if (along == "x") placed.push_back({s[0] + move, p.x + s[3], p.y + s[4]});
            else if (along == "z") placed.push_back({p.y + s[4], p.x + s[3], s[0] + move});
            else placed.push_back({p.x * std::cos(turn) + s[3], s[0] + move + p.x * std::sin(turn), p.y + s[4]});
        }
        loft.Rings.push_back(placed);
        loft.At.push_back(s[0] + move);
    };
    const float forward = sections.back()[0] > sections.front()[0] ? 1.0f : -1.0f;
    const auto isBlunt = [&](const std::vector<float>& s) {
        return bevel > 0 && !isPath && std::min(s[1], s[2]) > bevel * 5;
    };
    if (isBlunt(sections.front())) ring(sections.front(), bevel, 0);
    for (size_t i = 0; i < sections.size(); ++i) {
        float inward = 0;
        if (isBlunt(sections[i])) {
            if (i == 0) inward = bevel;
            else if (i + 1 == sections.size()) inward = -bevel;
        }
        ring(sections[i], 0, inward * forward);
    }
    if (isBlunt(sections.back())) ring(sections.back(), bevel, 0);

    Part part;
    const int count = static_cast<int>(loft.Rings[0].size());
    for (const auto& points : loft.Rings) part.Points.insert(part.Points.end(), points.begin(), points.end());
    const Json strips = json.value("strips", Json::object()), paints = json.value("paints", Json::object());
    for (const Band& band : loft.Bands) {
        const bool isEdge = std::string_view(band.Name) == "edge";
        Patch patch = isEdge ? Edge(json) : Skin(json, "strip", "hull");
        if (strips.contains(band.Name)) patch.Strip = strips[band.Name];
        if (paints.contains(band.Name)) {
            patch.Paint = PaintOf(paints[band.Name]);
            patch.Root = Vector3(-1);
            patch.IsOwners = paints[band.Name] == "accent";
        }
        patch.IsMapped = true;
        patch.Seed = Hash(mSeed * 31 + static_cast<uint32_t>(band.Name[0]) * 7 + static_cast<uint32_t>(band.Name[1]));
        // Port is told apart, so that both sides show the same.
        const bool isPort = band.First * 2 >= count - 1 && std::string_view(band.Name) != "top";
        const int rings = static_cast<int>(loft.Rings.size()), segment = json.contains("flare") ? 2 : rings;
        for (int first = 0; first + 1 < rings; first += segment) {
            Patch piece = patch;
            // each segment darkens where the next one covers it
            if (segment == 2) {
                const Vector3 root = patch.Root.x < 0 ? patch.Paint : patch.Root;
                const float shade = 0.94f
                    + 0.12f * static_cast<float>(Hash(mSeed + static_cast<uint32_t>(first)) % 100) / 100;
                piece.Root = glm::mix(root, patch.Paint, static_cast<float>(first) / static_cast<float>(rings)) * shade
                    * 1.12f;
                piece.Paint = glm::mix(root, patch.Paint, static_cast<float>(first + 2) / static_cast<float>(rings))
                    * shade * 0.62f;
            }
            const int index = part.AddPatch(piece);
            const int lip = segment == 2 && json.value("glows", false)
                ? part.AddPatch({"light", Vector3(0.6f), Vector3(-1), true, mSeed})
                : index;
            for (int side = band.First; side < band.Last; ++side) {
                float v0 = static_cast<float>(side - band.First) / static_cast<float>(band.Last - band.First),
                      v1 = static_cast<float>(side + 1 - band.First) / static_cast<float>(band.Last - band.First);
                if (isPort) {
                    v0 = 1 - v0;
                    v1 = 1 - v1;
                }
                for (int i = first; i < std::min(first + segment, rings - 1); ++i) {
                    const int a = i * count + side % count, b = i * count + (side + 1) % count;
                    const float u0 = loft.At[static_cast<size_t>(i)], u1 = loft.At[static_cast<size_t>(i) + 1];
                    if (i > first && lip != index)
                        part.Quad(a, a + count, b + count, b, lip, {Vector2(v0, 1), {v0, 0.5f}, {v1, 0.5f}, {v1, 1}});
                    else part.Quad(a, a + count, b + count, b, index, {Vector2(u0, v0), {u1, v0}, {u1, v1}, {u0, v1}});
                }
            }
        }
    }
    for (const bool isEnd : {false, true}) {
        Patch cap = Skin(json, isEnd ? "front" : "back", "fine");
        const int index = part.AddPatch(cap), first = isEnd ? static_cast<int>(loft.Rings.size() - 1) * count : 0;
        for (int i = 0; i < count / 2 - 1; ++i) {  // rungs from the top to the bottom
            const int a = first + i, b = first + i + 1, c = first + count - 2 - i, d = first + count - 1 - i;
            if (isEnd) part.Quad(a, d, c, b, index);
            else part.Quad(a, b, c, d, index);
        }
    }
    // Outward is seen from the loft's own middle line, since it may be bent.
    float outward = 0;
    for (const Face& face : part.Faces) {
        const auto& p = face.Points;
        const Vector3 middle = (part.Points[static_cast<size_t>(p[0])] + part.Points[static_cast<size_t>(p[2])]) * 0.5f;
        outward += glm::dot(part.AreaNormal(face),
            middle
                - loft.Middle(glm::mix(
                    loft.At[static_cast<size_t>(p[0] / count)], loft.At[static_cast<size_t>(p[2] / count)], 0.5f)));
    }
    if (outward < 0) part.TurnFaces();
    for (const Json& plates : json.value("plates", Json::array())) AddPlates(plates, json, loft, part);
    if (mStyle != "plates") part.Crease = 55;
    return part;
}

// Raised plates on the sides of a loft, with slanted rims.
void Builder::AddPlates(const Json& json, const Json& owner, const Loft& loft, Part& part) {
    const std::string on = json.value("on", "top");
    const int count = json.value("count", 1);
    const float low = std::min(loft.At.front(), loft.At.back()), span = std::abs(loft.At.back() - loft.At.front());
    if (loft.At.front() > loft.At.back()) throw std::runtime_error("plates need sections that rise");
    const float from = low + span * json.value("from", 0.05f), to = low + span * json.value("to", 0.95f),
                gap = json.value("gap", 0.012f) * mShip.Length;
    const float raise = json.value("raise", 0.006f) * mShip.Length, chance = json.value("chance", 1.0f),
                slant = json.value("slant", 0.0f) * mShip.Length;
    const float chevron = json.value("chevron", 0.0f) * mShip.Length;  // how far its middle lies ahead of its sides
    // Tilted plates lie like scales: flush towards the bow, standing off aft.
    const float tilt = json.value("tilt", 0.0f);
    const auto across = json.value("across", std::vector<float>{0.06f, 0.94f});
    Json skin = json;
    if (!skin.contains("paint")) skin["paint"] = owner.value("paint", "hull");
    const std::string only = json.value("only", "");
    for (const Band& band : loft.Bands) {
        if (band.Name != on) continue;
        const bool isPort = band.First * 2 >= static_cast<int>(loft.Rings[0].size()) - 1 && on != "top";
        if ((only == "starboard" && isPort) || (only == "port" && !isPort)) continue;
        uint32_t luck = mSeed + json.value("seed", 1U) * 77;
        for (int i = 0; i < count; ++i) {
            if (Random(luck) > chance) continue;
            const float length = (to - from) / static_cast<float>(count),
                        a0 = from + length * static_cast<float>(i) + gap / 2, a1 = a0 + length - gap;
            std::vector<float> columns{a0}, rows{across[0]};
            for (float at : loft.At)
                if (at > a0 + length * 0.03f && at < a1 - length * 0.03f && at > columns.back() + 1e-4f)
                    columns.push_back(at);
            columns.push_back(a1);
            const int sides = band.Last - band.First;
            for (int k = 1; k < sides; ++k)
                if (const float t = static_cast<float>(k) / static_cast<float>(sides);
                    t > across[0] + 0.02f && t < across[1] - 0.02f)
                    rows.push_back(t);
            if (chevron != 0 && rows.size() == 1) rows.push_back(0.5f);
            rows.push_back(across[1]);
            if (isPort)
                for (float& row : rows) row = 1 - row;
            const int w = static_cast<int>(columns.size()), h = static_cast<int>(rows.size());
            const auto point = [&](float at, float t, float lift) {
                const float away = (isPort ? 1 - t : t);
                at += slant * (away - 0.5f) + chevron * (1 - std::abs(away * 2 - 1));
                at = std::clamp(at, low, low + span);
                const float d = 0.002f * span, e = 0.02f;
                const Vector3 x = loft.Surface(band, std::min(at + d, low + span), t)
                    - loft.Surface(band, std::max(at - d, low), t);
                const Vector3 y = loft.Surface(band, at, std::min(t + e, 1.0f))
                    - loft.Surface(band, at, std::max(t - e, 0.0f));
                Vector3 normal = glm::cross(x, y);
                const Vector3 here = loft.Surface(band, at, t);
                if (glm::length(normal) < 1e-12f) return here;
                normal = glm::normalize(normal);
                Vector3 out = here - loft.Middle(at);
                if (loft.Axis >= 0) out[loft.Axis] = 0;
                return here + normal * (glm::dot(normal, out) < 0 ? -lift : lift);
            };
            const Vector3 corner = point(a0, rows.front(), 0), other = point(a0, rows.back(), 0);
            const float width = std::max(glm::distance(corner, other), 1e-4f),
                        rim = std::min({std::abs(raise) * 0.8f, width * 0.2f, length * 0.2f});
            const int first = static_cast<int>(part.Points.size()), firstFace = static_cast<int>(part.Faces.size());
            for (int isTop = 0; isTop < 2; ++isTop)
                for (int x = 0; x < w; ++x)
                    for (int y = 0; y < h; ++y) {
                        float at = columns[static_cast<size_t>(x)], t = rows[static_cast<size_t>(y)];
                        const float inward = (rows.back() > rows.front() ? 1.0f : -1.0f) * rim / width
                            * std::abs(across[1] - across[0]);
                        if (isTop) {
                            if (x == 0) at += rim;
                            else if (x == w - 1) at -= rim;
                            if (y == 0) t += inward;
                            else if (y == h - 1) t -= inward;
                        }
                        part.Add(point(at, t,
                            isTop ? raise * (1 - tilt * static_cast<float>(x) / static_cast<float>(w - 1))
                                  : -raise * 0.3f));
                    }
            Patch top = Skin(skin, "strip", "hull");
            top.Paint *= json.value("strip", "hull") == "window" || json.value("strip", "hull") == "light"
                ? 1.0f
                : 0.88f + 0.16f * Random(luck);
            top.IsMapped = true;
            top.Seed = Hash(mSeed + static_cast<uint32_t>(i) * 17);
            const int patch = part.AddPatch(top);
            const auto index = [&](int x, int y, int isTop) { return first + (isTop * w + x) * h + y; };
            const auto uv = [&](int x, int y) {
                return Vector2(columns[static_cast<size_t>(x)],
                    std::abs(rows[static_cast<size_t>(y)] - rows.front()) / std::abs(rows.back() - rows.front()));
            };
            for (int x = 0; x + 1 < w; ++x)
                for (int y = 0; y + 1 < h; ++y)
                    part.Quad(index(x, y, 1), index(x + 1, y, 1), index(x + 1, y + 1, 1), index(x, y + 1, 1), patch,
                        {uv(x, y), uv(x + 1, y), uv(x + 1, y + 1), uv(x, y + 1)});
            Json rimSkin = skin;
            const auto rimQuad = [&](int x0, int y0, int x1, int y1) {
                if (mIsFar) return;
                part.Quad(index(x0, y0, 0), index(x1, y1, 0), index(x1, y1, 1), index(x0, y0, 1),
                    part.AddPatch(Edge(rimSkin)));
            };
            for (int x = 0; x + 1 < w; ++x) {
                rimQuad(x, 0, x + 1, 0);
                rimQuad(x + 1, h - 1, x, h - 1);
            }
            for (int y = 0; y + 1 < h; ++y) {
                rimQuad(w - 1, y, w - 1, y + 1);
                rimQuad(0, y + 1, 0, y);
            }
            // bands run either way round: the top must look up
            Vector3 up(0), faced(0);
            for (int p = 0; p < w * h; ++p)
                up += part.Points[static_cast<size_t>(first + w * h + p)] - part.Points[static_cast<size_t>(first + p)];
            for (size_t f = static_cast<size_t>(firstFace); f < static_cast<size_t>(firstFace + (w - 1) * (h - 1));
                ++f) {
                const auto& p = part.Faces[f].Points;
                faced += glm::cross(part.Points[static_cast<size_t>(p[2])] - part.Points[static_cast<size_t>(p[0])],
                    part.Points[static_cast<size_t>(p[3])] - part.Points[static_cast<size_t>(p[1])]);
            }
            if (glm::dot(faced, up) * raise < 0)
                for (size_t f = static_cast<size_t>(firstFace); f < part.Faces.size(); ++f) {
                    Face& turned = part.Faces[f];
                    std::reverse(turned.Points.begin(), turned.Points.end());
                    std::reverse(turned.Uv.begin(), turned.Uv.end());
                }
        }
    }
}

// ---- Boxes ----

Part Builder::MakeBox(const Json& json, Vector3 size) {
    Part part;
    const auto taper = json.value("taper", std::vector<float>{1, 1}),
               shift = json.value("shift", std::vector<float>{0, 0});
    const float bevel = mIsFar
        ? 0
        : std::min(json.value("bevel", 0.008f * mShip.Length), std::min({size.x, size.y, size.z}) * 0.3f);
    const bool isFine = !mIsFar && std::min(size.x, size.y) > 0.05f * mShip.Length && json.value("corners", true);
    const auto ring = [&](float z, float inset) {
        const float up = z / size.z, w = size.x / 2 * glm::mix(1.0f, taper[0], up) - inset,
                    l = size.y / 2 * glm::mix(1.0f, taper[1], up) - inset;
        const float x = shift[0] * up, y = shift[1] * up, c = std::min(bevel * 1.5f, std::min(w, l) * 0.4f);
        if (isFine)
            for (const auto& [px, py] : {std::pair(w, l - c), {w - c, l}, {-w + c, l}, {-w, l - c}, {-w, -l + c},
                     {-w + c, -l}, {w - c, -l}, {w, -l + c}})
                part.Add({x + px, y + py, z});
        else
            for (const auto& [px, py] : {std::pair(w, l), {-w, l}, {-w, -l}, {w, -l}}) part.Add({x + px, y + py, z});
    };
    ring(0, 0);
    ring(size.z - bevel, 0);
    ring(size.z, bevel);
    const int count = isFine ? 8 : 4;
    const char* sideNames[] = {"side", "front", "side", "back"};
    for (int i = 0; i < count; ++i) {
        const int next = (i + 1) % count;
        const bool isCorner = isFine && i % 2 == 0;
        // Sides: 0 between +x/+y corner and so on; with fine corners the even ones are the corners themselves.
        const int wall = isFine ? ((i + 1) / 2) % 4 : (i + 1) % 4;
        const char* name = json.contains(sideNames[wall]) ? sideNames[wall] : "side";
        const Patch side = isCorner ? Edge(json) : Skin(json, name, "hull");
        part.Quad(i, next, count + next, count + i, part.AddPatch(side));
        part.Quad(count + i, count + next, 2 * count + next, 2 * count + i, part.AddPatch(Edge(json)));
    }
    const int top = part.AddPatch(Skin(json, "top", "hull"));
    const int t = 2 * count;
    if (isFine) {
        part.Quad(t, t + 1, t + 2, t + 3, top);
        part.Quad(t, t + 3, t + 4, t + 7, top);
        part.Quad(t + 4, t + 5, t + 6, t + 7, top);
    } else part.Quad(t, t + 1, t + 2, t + 3, top);
    return part;
}

// ---- Turned shapes: points (radius, height), about the z axis ----

Part Builder::MakeLathe(
    const Json& json, const std::vector<std::vector<float>>& points, const std::vector<std::string>& strips) {
    Part part;
    part.Crease = 42;
    const int sides = mIsFar ? 6 : json.value("sides", 12);
    const auto squash = json.value("squash", std::vector<float>{1, 1});
    for (const auto& p : points)
        for (int i = 0; i < sides; ++i) {
            const float angle = TURN * (static_cast<float>(i) + 0.5f) / static_cast<float>(sides);
            part.Add({std::cos(angle) * p.at(0) * squash[0], std::sin(angle) * p.at(0) * squash[1], p.at(1)});
        }
    for (int i = 0; i + 1 < static_cast<int>(points.size()); ++i) {
        Patch patch = Skin(json, "strip", "fine");
        if (static_cast<size_t>(i) < strips.size()) patch.Strip = strips[static_cast<size_t>(i)];
        if (patch.Strip == "edge") patch = Edge(json);
        if (patch.Strip == "glow") patch.Paint = Vector3(0.95f);
        if (patch.Strip == "dark" || patch.Strip == "machine") patch.Paint = Vector3(1);
        patch.IsMapped = true;
        const int index = part.AddPatch(patch);
        const float radius = std::max(points[static_cast<size_t>(i)][0], points[static_cast<size_t>(i) + 1][0]);
        const bool isWhole = patch.Strip == "dome";  // one picture over all its rings
        const float low = isWhole ? points[static_cast<size_t>(i)][1] / points.back()[1] : 0,
                    high = isWhole ? points[static_cast<size_t>(i) + 1][1] / points.back()[1] : 1;
        for (int k = 0; k < sides; ++k) {
            const int a = i * sides + k, b = i * sides + (k + 1) % sides;
            const float u0 = TURN * radius * static_cast<float>(k) / static_cast<float>(sides),
                        u1 = TURN * radius * static_cast<float>(k + 1) / static_cast<float>(sides);
            part.Quad(a, b, b + sides, a + sides, index, {Vector2(u0, low), {u1, low}, {u1, high}, {u0, high}});
        }
    }
    Patch cap = Skin(json, "cap", "fine");
    if (cap.Strip == "nozzle" || cap.Strip == "dome") cap.Paint = Vector3(1);
    if (cap.Strip == "dome") cap.Strip = "sac";
    const int index = part.AddPatch(cap), first = static_cast<int>(points.size() - 1) * sides;
    if (points.back()[0] > 1e-4f)
        for (int i = 0; i < sides / 2 - 1; ++i)
            part.Quad(first + i, first + i + 1, first + sides - 2 - i, first + sides - 1 - i, index);
    return part;
}

void Builder::AddEngine(const Json& json, const Place& place) {
    const float r = json["engine"].at(0), l = json["engine"].at(1);
    Json skin = json;
    skin["cap"] = "nozzle";
    if (!skin.contains("sides")) skin["sides"] = mStyle == "plates" ? 8 : 14;
    const bool isBell = mStyle != "plates";
    const std::vector<std::vector<float>> points = isBell
        ? std::vector<std::vector<float>>{{0.62f * r, 0}, {0.95f * r, 0.3f * l}, {r, 0.65f * l}, {0.9f * r, l},
              {0.8f * r, l}, {0.66f * r, 0.72f * l}}
        : std::vector<std::vector<float>>{{0.8f * r, 0}, {r, 0.12f * l}, {r, 0.55f * l}, {0.86f * r, 0.6f * l},
              {0.86f * r, 0.74f * l}, {0.98f * r, 0.8f * l}, {0.94f * r, l}, {0.78f * r, l}, {0.62f * r, 0.66f * l}};
    const std::vector<std::string> strips = isBell
        ? std::vector<std::string>{"fine", "fine", "fine", "edge", "glow"}
        : std::vector<std::string>{"edge", "fine", "edge", "machine", "edge", "fine", "edge", "glow"};
    Place turned = place;
    turned.Turn = place.Turn * glm::angleAxis(TURN / 4, Vector3(1, 0, 0));  // its z axis looks aft
    Put(MakeLathe(skin, points, strips), json, turned);
    for (float side : {1.0f, -1.0f}) {
        if (side < 0 && !json.value("mirror", false)) break;
        const Vector3 end = place.At + place.Turn * Vector3(0, -l, 0);
        mShip.Dummies.push_back({"exhaust_" + std::to_string(++mNames["exhaust"]), {end.x * side, end.y, end.z}, r});
    }
}

void Builder::AddTurret(const Json& json, const Place& place) {
    const float s = json["turret"];
    const int barrels = mIsFar ? 0 : json.value("barrels", 2);
    const auto part = [&](const Json& more = Json::object()) {
        Json all = more;
        all["mirror"] = json.value("mirror", false);
        all["paint"] = more.value("paint", json.value("paint", "light"));
        return all;
    };
    const auto at = [&](Vector3 offset) {
        Place moved = place;
        moved.At += place.Turn * offset;
        return moved;
    };
    const int first = static_cast<int>(mShip.Turrets.size()) + 1;
    const auto turn = [&](bool value) { mTurret = value && !mIsFar ? first : 0; };
    if (mStyle == "plates") {
        Put(MakeLathe(
                part({{"sides", 8}, {"paint", "dark"}}), {{0.56f * s, -0.1f * s}, {0.52f * s, 0.16f * s}}, {"dark"}),
            part(), place);
        turn(true);
        Put(MakeBox(
                part({{"taper", {0.72f, 0.62f}}, {"shift", {0, -0.06f * s}}, {"bevel", 0.06f * s}, {"corners", false}}),
                {0.92f * s, 1.0f * s, 0.44f * s}),
            part(), at({0, -0.05f * s, 0.14f * s}));
    } else {
        turn(true);
        Put(MakeLathe(part({{"sides", 10}, {"cap", "fine"}}),
                {{0.6f * s, -0.1f * s}, {0.55f * s, 0.14f * s}, {0.4f * s, 0.34f * s}, {0.16f * s, 0.43f * s}},
                {"dark", "fine", "fine"}),
            part(), place);
    }
    for (int i = 0; i < barrels; ++i) {
        const float x = (static_cast<float>(i) - static_cast<float>(barrels - 1) / 2) * 0.27f * s;
        Put(MakeLathe(part({{"sides", 5}, {"paint", "dark"}, {"cap", "dark"}}),
                {{0.085f * s, 0}, {0.06f * s, 0.85f * s}, {0.085f * s, 0.86f * s}, {0.085f * s, 1.02f * s}},
                {"plain", "plain", "edge"}),
            part(), [&] {
                Place p = at({x, 0.3f * s, 0.32f * s});
                p.Turn = p.Turn * glm::angleAxis(-TURN / 4, Vector3(1, 0, 0));
                return p;
            }());
    }
    turn(false);
    const std::string slot = json.value("slot", "LB");
    for (float side : {1.0f, -1.0f}) {
        if (side < 0 && !json.value("mirror", false)) break;
        const std::string name = slot + "_" + std::to_string(++mNames[slot]);
        mShip.Dummies.push_back({name, {place.At.x * side, place.At.y, place.At.z + 0.3f * s}, s});
        if (!mIsFar) mShip.Turrets.push_back({name, {place.At.x * side, place.At.y, place.At.z}, s});
    }
}

// A box with a lit room in its bow-side face.
void Builder::AddHangar(const Json& json, const Place& place) {
    const auto size = json["hangar"].get<std::vector<float>>();
    const float w = size.at(0) / 2, h = size.at(1) / 2, l = size.at(2), frame = std::min(w, h) * 0.2f;
    Part part;
    const auto ring = [&](float x, float z, float y) {
        for (const auto& [a, b] : {std::pair(x, z), {x, -z}, {-x, -z}, {-x, z}}) part.Add({a, y, b});
    };
    ring(w, h, -l);
    ring(w, h, -frame * 0.4f);
    ring(w - frame * 0.4f, h - frame * 0.4f, 0);
    ring(w - frame, h - frame, 0);
    ring(w - frame, h - frame, -l * 0.7f);
    for (int r = 0; r < 4; ++r)
        for (int i = 0; i < 4; ++i) {
            Patch patch;
            switch (r) {
                case 0: patch = Skin(json, "strip", "hull"); break;
                case 1: patch = Edge(json); break;
                case 2: patch = {"hazard", Vector3(1), Vector3(-1), false, mSeed}; break;
                case 3: patch = Skin(json, "inside", i == 1 ? "hangar" : "dark"); patch.Paint = Vector3(1);
            }
            part.Quad(r * 4 + i, r * 4 + (i + 1) % 4, r * 4 + 4 + (i + 1) % 4, r * 4 + 4 + i, part.AddPatch(patch));
        }
    part.Quad(16, 17, 18, 19, part.AddPatch({"hangar", Vector3(1), Vector3(-1), false, mSeed}));
    Vector3 normal = glm::cross(part.Points[1] - part.Points[0], part.Points[4] - part.Points[0]);
    if (normal.x < 0) part.TurnFaces();
    Put(part, json, place);
    for (float side : {1.0f, -1.0f}) {
        if (side < 0 && !json.value("mirror", false)) break;
        mShip.Dummies.push_back(
            {"hangar_" + std::to_string(++mNames["hangar"]), {place.At.x * side, place.At.y, place.At.z}, w});
    }
}

// ---- Greebles: small things strewn over flat places ----

void Builder::AddGreebles(const Json& json) {
    const int wanted = json["greebles"];
    const auto area = json.at("area").get<std::vector<float>>();  // x from, to, y from, to
    const auto sizes = json.value("size", std::vector<float>{0.02f, 0.06f});
    uint32_t luck = mSeed * 7 + 1;

    struct Spot {
        Vector3 At, Normal;
        Vector3 Size;
        int Kind;
    };

    std::vector<Spot> spots;
    for (int tries = 0; tries < wanted * 12 && static_cast<int>(spots.size()) < wanted; ++tries) {
        const float x = glm::mix(area[0], area[1], Random(luck)), y = glm::mix(area[2], area[3], Random(luck));
        const float size = glm::mix(sizes[0], sizes[1], std::pow(Random(luck), 1.8f)) * mShip.Length,
                    ratio = glm::mix(0.45f, 2.2f, Random(luck)), tall = glm::mix(0.22f, 0.6f, Random(luck));
        const int kind = static_cast<int>(Random(luck) * 6);
        Vector3 normal(0, 0, 1);
        const float z = TopAt(x, y, &normal);
        const Vector3 box(size / std::sqrt(ratio), size * std::sqrt(ratio), size * tall);
        if (z < -1e8f || normal.z < 0.6f) continue;
        bool isFlat = true;
        for (const auto& [sx, sy] : {std::pair(1.0f, 1.0f), {-1.0f, 1.0f}, {-1.0f, -1.0f}, {1.0f, -1.0f}}) {
            const float dx = box.x * 0.55f * sx, dy = box.y * 0.55f * sy,
                        expected = z - (normal.x * dx + normal.y * dy) / normal.z;
            isFlat &= std::abs(TopAt(x + dx, y + dy) - expected) < box.z * 0.35f;
        }
        for (const Spot& spot : spots)
            isFlat &= std::abs(spot.At.x - x) > (spot.Size.x + box.x) * 0.52f
                || std::abs(spot.At.y - y) > (spot.Size.y + box.y) * 0.52f;
        if (isFlat) spots.push_back({{x, y, z}, normal, box, kind});
    }
    for (const Spot& spot : spots) {
        Place place;
        place.At = spot.At - spot.Normal * spot.Size.z * 0.15f;
        const Vector3 axis = glm::cross(Vector3(0, 0, 1), spot.Normal);
        if (glm::length(axis) > 1e-4f)
            place.Turn = glm::angleAxis(std::asin(std::min(glm::length(axis), 1.0f)), glm::normalize(axis));
        Json skin = json;
        skin["corners"] = false;
        skin["bevel"] = std::min(spot.Size.x, spot.Size.y) * 0.14f;
        ++mSeed;
        if (mStyle == "grown") {
            skin["sides"] = 6;
            skin["squash"] = {spot.Size.x, spot.Size.y};
            skin["cap"] = spot.Kind < 2 ? "dome" : "plain";
            Put(MakeLathe(skin,
                    {{0.5f, 0}, {0.4f, spot.Size.z * 0.7f}, {0.14f, spot.Size.z * (spot.Kind > 3 ? 2.2f : 1.0f)}},
                    {"small", "small"}),
                json, place);
            continue;
        }
        constexpr const char* PAINTS[] = {"dark", "hull", "light"};
        if (!json.contains("paint")) skin["paint"] = PAINTS[spot.Kind % 3];
        const char* tops[] = {"vent", "fine", "small", "machine", "fine", "vent"};
        skin["top"] = tops[spot.Kind];
        skin["side"] = spot.Kind == 2 ? "vent" : "small";
        skin["taper"] = {0.86f, spot.Kind % 2 ? 0.7f : 0.92f};
        Put(MakeBox(skin, spot.Size), json, place);
    }
}

}  // namespace

Ship Build(const Json& recipe, const Json& faction, Detail detail) {
    return std::move(Builder(recipe, faction, detail).mShip);
}

}  // namespace qd::ships
