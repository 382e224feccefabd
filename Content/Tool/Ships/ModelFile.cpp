#include "Content/Tool/Ships/Recipe.h"
#include <cmath>
#include <cstring>
#include <unordered_map>

namespace qd::ships {

// The client's models look along -y with z up: ship space turned round by half a turn.
static Vector3 Turned(const Vector3& v) { return {-v.x, -v.y, v.z}; }

std::string WriteModel(const Ship& ship, const std::string& material) {
    struct Vertex {
        float Position[3];
        int16_t Normal[4];
        int8_t Tangent[4];
        float Uv[2];
        uint8_t Tint[4], Sun[4], Bone[4], Weight[4];
    };

    std::vector<Vertex> vertices;
    std::vector<uint16_t> indices;
    std::unordered_map<std::string, uint16_t> known;
    Vector3 low(1e9f), high(-1e9f);
    const auto byte = [](float value) { return static_cast<uint8_t>(glm::clamp(value, 0.0f, 1.0f) * 255 + 0.5f); };
    const auto share = [](float value, float most) { return std::lround(glm::clamp(value, -1.0f, 1.0f) * most); };
    // finer steps only take room
    const auto fine = [&](float value) { return static_cast<int16_t>(share(value, 511) * 64); };
    const auto step = [](float value, float steps) { return std::round(value * steps) / steps; };
    const auto rough = [&](float value) { return static_cast<int8_t>(share(value, 127)); };
    for (const Corner& corner : ship.Hull) {
        const Vector3 place = Turned(corner.Position), p(step(place.x, 1024), step(place.y, 1024), step(place.z, 1024)),
                      n = Turned(corner.Normal), t = Turned(Vector3(corner.Tangent));
        low = glm::min(low, p);
        high = glm::max(high, p);
        const Vector4 sun = PackedSun(corner);
        const Vertex vertex{{p.x, p.y, p.z}, {fine(n.x), fine(n.y), fine(n.z), 0},
            {rough(t.x), rough(t.y), rough(t.z), rough(corner.Tangent.w)},
            {step(corner.Uv.x, 8192), step(corner.Uv.y, 8192)},
            {byte(corner.Paint.x), byte(corner.Paint.y), byte(corner.Paint.z), byte(corner.Light)},
            {static_cast<uint8_t>(sun.x), static_cast<uint8_t>(sun.y), static_cast<uint8_t>(sun.z),
                static_cast<uint8_t>(sun.w)},
            {static_cast<uint8_t>(corner.Turret), 0, 0, 0}, {255, 0, 0, 0}};
        const auto [found, isNew] = known.try_emplace(
            std::string(reinterpret_cast<const char*>(&vertex), sizeof vertex), static_cast<uint16_t>(vertices.size()));
        if (isNew) vertices.push_back(vertex);
        indices.push_back(found->second);
    }
    if (vertices.size() > 65535) throw std::runtime_error("too many vertices");

    const auto append = [](std::string& to, const auto& list) {
        to.append(reinterpret_cast<const char*>(list.data()), list.size() * sizeof(list[0]));
    };
    std::string binary;
    append(binary, vertices);
    append(binary, indices);
    binary.resize((binary.size() + 3) / 4 * 4);
    const size_t vertexBytes = vertices.size() * sizeof(Vertex), posesAt = binary.size();
    const auto channel = [&](size_t offset, const char* type, int kind = 5126, bool isShare = true) {
        Json json{{"bufferView", 0}, {"byteOffset", offset}, {"componentType", kind}, {"count", vertices.size()},
            {"type", type}};
        if (kind != 5126 && isShare) json["normalized"] = true;
        return json;
    };
    Json accessors = Json::array({channel(0, "VEC3"), channel(12, "VEC3", 5122), channel(20, "VEC4", 5120),
        channel(24, "VEC2"), channel(32, "VEC4", 5121), channel(36, "VEC4", 5121),
        {{"bufferView", 1}, {"componentType", 5123}, {"count", indices.size()}, {"type", "SCALAR"}}});
    accessors[0]["min"] = {low.x, low.y, low.z};
    accessors[0]["max"] = {high.x, high.y, high.z};
    Json channels = {{"POSITION", 0}, {"NORMAL", 1}, {"TANGENT", 2}, {"TEXCOORD_0", 3}, {"COLOR_0", 4}, {"COLOR_1", 5}};
    Json views = Json::array(
        {{{"buffer", 0}, {"byteLength", vertexBytes}, {"byteStride", sizeof(Vertex)}, {"target", 34962}},
            {{"buffer", 0}, {"byteOffset", vertexBytes}, {"byteLength", indices.size() * 2}, {"target", 34963}}});
    Json nodes = Json::array({{{"name", "Hull"}, {"mesh", 0}}}), skins = Json::array();

    // All turrets are one mesh with the hull, so a ship is one draw. Their bones stand where they turn.
    if (!ship.Turrets.empty()) {
        nodes = Json::array({{{"name", "Ship"}, {"children", {1, 2}}}, {{"name", "Hull"}, {"mesh", 0}, {"skin", 0}},
            {{"name", "Body"}, {"children", Json::array()}}});
        Json joints = Json::array({2});
        std::vector<float> poses = {1, 0, 0, 0, 0, 1, 0, 0, 0, 0, 1, 0, 0, 0, 0, 1};
        for (const Dummy& turret : ship.Turrets) {
            const Vector3 p = Turned(turret.Position);
            joints.push_back(nodes.size());
            nodes[2]["children"].push_back(nodes.size());
            nodes.push_back({{"name", turret.Name}, {"translation", {p.x, p.y, p.z}}});
            for (float number : {1.f, 0.f, 0.f, 0.f, 0.f, 1.f, 0.f, 0.f, 0.f, 0.f, 1.f, 0.f, -p.x, -p.y, -p.z, 1.f})
                poses.push_back(number);
        }
        append(binary, poses);
        views.push_back({{"buffer", 0}, {"byteOffset", posesAt}, {"byteLength", poses.size() * sizeof(float)}});
        accessors.push_back(channel(40, "VEC4", 5121, false));
        accessors.push_back(channel(44, "VEC4", 5121));
        accessors.push_back({{"bufferView", 2}, {"componentType", 5126}, {"count", joints.size()}, {"type", "MAT4"}});
        channels["JOINTS_0"] = 7;
        channels["WEIGHTS_0"] = 8;
        skins.push_back({{"joints", joints}, {"inverseBindMatrices", 9}});
    }

    Json json{{"asset", {{"version", "2.0"}}}, {"scene", 0}, {"scenes", {{{"nodes", {0}}}}}, {"nodes", nodes},
        {"materials", {{{"name", "Hull"}, {"extras", {{"Material", material}}}}}},
        {"meshes", {{{"name", "Hull"}, {"primitives", {{{"attributes", channels}, {"indices", 6}, {"material", 0}}}}}}},
        {"accessors", accessors}, {"buffers", {{{"byteLength", binary.size()}}}}, {"bufferViews", views}};
    if (!skins.empty()) json["skins"] = skins;
    std::string text = json.dump();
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
    file += "JSON";
    file += text;
    number(binary.size());
    file.append("BIN\0", 4);
    file += binary;
    return file;
}

// In the client's own directions: the model reader turns the file's x round.
Json WriteDummies(const Ship& ship) {
    Json list = Json::array();
    for (const Dummy& dummy : ship.Dummies) {
        const Vector3 p = Turned(dummy.Position);
        list.push_back({{"Name", dummy.Name}, {"Position", {-p.x, p.y, p.z}}, {"Radius", dummy.Radius}});
    }
    return list;
}

}  // namespace qd::ships
