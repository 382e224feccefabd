#include "Content/Tool/Ships/Recipe.h"
#include <cmath>
#include <cstddef>
#include <cstring>
#include <unordered_map>

namespace qd::ships {

// Recipes describe ships with the bow towards y. In the client's models it is towards -y, so the model is turned by 180
// degrees.
static Vector3 ToModelAxes(const Vector3& v) { return {-v.x, -v.y, v.z}; }

// ---- Vertices in the form that the file needs ----

struct Vertex {
    float Position[3];
    int16_t Normal[4];
    int8_t Tangent[4];
    float Uv[2];
    uint8_t Tint[4], Sun[4], Bone[4], Weight[4];
};

struct PackedHull {
    std::vector<Vertex> Vertices;
    std::vector<uint16_t> Indices;
    Vector3 Low{1e9f}, High{-1e9f};
};

static Vertex Pack(const Corner& corner) {
    const auto byte = [](float value) { return static_cast<uint8_t>(glm::clamp(value, 0.0f, 1.0f) * 255 + 0.5f); };
    const auto share = [](float value, float most) { return std::lround(glm::clamp(value, -1.0f, 1.0f) * most); };
    // Rounded, since more exact values would only make the file larger.
    const auto fine = [&](float value) { return static_cast<int16_t>(share(value, 511) * 64); };
    const auto step = [](float value, float steps) { return std::round(value * steps) / steps; };
    const auto rough = [&](float value) { return static_cast<int8_t>(share(value, 127)); };
    const Vector3 p = ToModelAxes(corner.Position), n = ToModelAxes(corner.Normal),
                  t = ToModelAxes(Vector3(corner.Tangent));
    const Vector4 sun = PackedSun(corner);
    return {{step(p.x, 1024), step(p.y, 1024), step(p.z, 1024)}, {fine(n.x), fine(n.y), fine(n.z), 0},
        {rough(t.x), rough(t.y), rough(t.z), rough(corner.Tangent.w)},
        {step(corner.Uv.x, 8192), step(corner.Uv.y, 8192)},
        {byte(corner.Paint.x), byte(corner.Paint.y), byte(corner.Paint.z), byte(corner.Light)},
        {static_cast<uint8_t>(sun.x), static_cast<uint8_t>(sun.y), static_cast<uint8_t>(sun.z),
            static_cast<uint8_t>(sun.w)},
        {static_cast<uint8_t>(corner.Turret), 0, 0, 0}, {255, 0, 0, 0}};
}

// Joins corners with the same values into one vertex.
static PackedHull Pack(const Corners& corners) {
    PackedHull hull;
    std::unordered_map<std::string, uint16_t> known;
    for (const Corner& corner : corners) {
        const Vertex vertex = Pack(corner);
        const auto [found, isNew] = known.try_emplace(
            std::string(reinterpret_cast<const char*>(&vertex), sizeof vertex),
            static_cast<uint16_t>(hull.Vertices.size()));
        hull.Indices.push_back(found->second);
        if (!isNew) continue;
        const Vector3 place(vertex.Position[0], vertex.Position[1], vertex.Position[2]);
        hull.Vertices.push_back(vertex);
        hull.Low = glm::min(hull.Low, place);
        hull.High = glm::max(hull.High, place);
    }
    if (hull.Vertices.size() > 65535) throw std::runtime_error("too many vertices");
    return hull;
}

// ---- The file: a JSON description, then the data ----

enum Number { INT8 = 5120, UINT8 = 5121, INT16 = 5122, UINT16 = 5123, FLOAT = 5126 };

template <class T> static void AppendBytes(std::string& to, const std::vector<T>& list) {
    to.append(reinterpret_cast<const char*>(list.data()), list.size() * sizeof(T));
}

// Describes where one field of all vertices lies in the file.
static Json FieldAt(size_t offset, size_t count, const char* type, Number number) {
    return {{"bufferView", 0}, {"byteOffset", offset}, {"componentType", number}, {"count", count}, {"type", type}};
}

static Json NormalizedFieldAt(size_t offset, size_t count, const char* type, Number number) {
    Json field = FieldAt(offset, count, type, number);
    field["normalized"] = true;
    return field;
}

static Json Describe(const PackedHull& hull, const std::string& material) {
    const size_t count = hull.Vertices.size(), size = count * sizeof(Vertex);
    Json place = FieldAt(offsetof(Vertex, Position), count, "VEC3", FLOAT);
    place["min"] = {hull.Low.x, hull.Low.y, hull.Low.z};
    place["max"] = {hull.High.x, hull.High.y, hull.High.z};
    const Json fields = Json::array({place, NormalizedFieldAt(offsetof(Vertex, Normal), count, "VEC3", INT16),
        NormalizedFieldAt(offsetof(Vertex, Tangent), count, "VEC4", INT8),
        FieldAt(offsetof(Vertex, Uv), count, "VEC2", FLOAT),
        NormalizedFieldAt(offsetof(Vertex, Tint), count, "VEC4", UINT8),
        NormalizedFieldAt(offsetof(Vertex, Sun), count, "VEC4", UINT8),
        {{"bufferView", 1}, {"componentType", UINT16}, {"count", hull.Indices.size()}, {"type", "SCALAR"}}});
    const Json names = {
        {"POSITION", 0}, {"NORMAL", 1}, {"TANGENT", 2}, {"TEXCOORD_0", 3}, {"COLOR_0", 4}, {"COLOR_1", 5}};
    const Json views = Json::array(
        {{{"buffer", 0}, {"byteLength", size}, {"byteStride", sizeof(Vertex)}, {"target", 34962}},
            {{"buffer", 0}, {"byteOffset", size}, {"byteLength", hull.Indices.size() * 2}, {"target", 34963}}});
    return {{"asset", {{"version", "2.0"}}}, {"scene", 0}, {"scenes", {{{"nodes", {0}}}}},
        {"nodes", Json::array({{{"name", "Hull"}, {"mesh", 0}}})},
        {"materials", {{{"name", "Hull"}, {"extras", {{"Material", material}}}}}},
        {"meshes", {{{"name", "Hull"}, {"primitives", {{{"attributes", names}, {"indices", 6}, {"material", 0}}}}}}},
        {"accessors", fields}, {"buffers", {{{"byteLength", 0}}}}, {"bufferViews", views}};
}

// The hull and its turrets are one mesh, so that a ship takes one draw call. Each turret has a bone at the point about
// which it turns.
static void AddBones(const std::vector<Dummy>& turrets, size_t vertices, Json& json, std::string& binary) {
    Json nodes = Json::array({{{"name", "Ship"}, {"children", {1, 2}}}, {{"name", "Hull"}, {"mesh", 0}, {"skin", 0}},
        {{"name", "Body"}, {"children", Json::array()}}});
    Json joints = Json::array({2});
    std::vector<float> poses = {1, 0, 0, 0, 0, 1, 0, 0, 0, 0, 1, 0, 0, 0, 0, 1};
    for (const Dummy& turret : turrets) {
        const Vector3 p = ToModelAxes(turret.Position);
        joints.push_back(nodes.size());
        nodes[2]["children"].push_back(nodes.size());
        nodes.push_back({{"name", turret.Name}, {"translation", {p.x, p.y, p.z}}});
        for (float number : {1.f, 0.f, 0.f, 0.f, 0.f, 1.f, 0.f, 0.f, 0.f, 0.f, 1.f, 0.f, -p.x, -p.y, -p.z, 1.f})
            poses.push_back(number);
    }
    json["nodes"] = nodes;
    json["bufferViews"].push_back(
        {{"buffer", 0}, {"byteOffset", binary.size()}, {"byteLength", poses.size() * sizeof(float)}});
    AppendBytes(binary, poses);
    Json &fields = json["accessors"], &names = json["meshes"][0]["primitives"][0]["attributes"];
    names["JOINTS_0"] = fields.size();
    fields.push_back(FieldAt(offsetof(Vertex, Bone), vertices, "VEC4", UINT8));
    names["WEIGHTS_0"] = fields.size();
    fields.push_back(NormalizedFieldAt(offsetof(Vertex, Weight), vertices, "VEC4", UINT8));
    json["skins"] = Json::array({{{"joints", joints}, {"inverseBindMatrices", fields.size()}}});
    fields.push_back({{"bufferView", 2}, {"componentType", FLOAT}, {"count", joints.size()}, {"type", "MAT4"}});
}

static std::string MakeGlbFile(std::string text, const std::string& binary) {
    text.resize((text.size() + 3) / 4 * 4, ' ');
    std::string file;
    const auto number = [&](size_t value) {
        const auto n = static_cast<uint32_t>(value);
        file.append(reinterpret_cast<const char*>(&n), 4);
    };
    file += "glTF";
    number(2);
    number(12 + 8 + text.size() + 8 + binary.size());
    number(text.size());
    file += "JSON" + text;
    number(binary.size());
    file.append("BIN\0", 4);
    return file + binary;
}

std::string WriteModel(const Ship& ship, const std::string& material) {
    const PackedHull hull = Pack(ship.Hull);
    Json json = Describe(hull, material);
    std::string binary;
    AppendBytes(binary, hull.Vertices);
    AppendBytes(binary, hull.Indices);
    binary.resize((binary.size() + 3) / 4 * 4);
    if (!ship.Turrets.empty()) AddBones(ship.Turrets, hull.Vertices.size(), json, binary);
    json["buffers"][0]["byteLength"] = binary.size();
    return MakeGlbFile(json.dump(), binary);
}

// Writes the ship's named points, such as its engines. The client mirrors the ship's model along the x axis, but not
// these points, so they are mirrored here.
Json WriteDummies(const Ship& ship) {
    Json list = Json::array();
    for (const Dummy& dummy : ship.Dummies) {
        const Vector3 p = ToModelAxes(dummy.Position);
        list.push_back({{"Name", dummy.Name}, {"Position", {-p.x, p.y, p.z}}, {"Radius", dummy.Radius}});
    }
    return list;
}

}  // namespace qd::ships
