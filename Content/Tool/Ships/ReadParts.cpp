#include "Content/Tool/Ships/Parts.h"
#include "Platform/Base/Json.h"

namespace qd::ships {

// ---- Values: if the recipe doesn't have one, the default stays ----

template <class T> static void Read(const Json& json, const char* name, T& value) {
    if (const auto found = json.find(name); found != json.end()) found->get_to(value);
}

static Vector2 ToVector2(const Json& json, size_t first = 0) {
    return {json.at(first).get<float>(), json.at(first + 1).get<float>()};
}

static Vector3 ToVector3(const Json& json, size_t first = 0) {
    return {json.at(first).get<float>(), json.at(first + 1).get<float>(), json.at(first + 2).get<float>()};
}

static void Read(const Json& json, const char* name, Vector2& value) {
    if (const auto found = json.find(name); found != json.end()) value = ToVector2(*found);
}

// ---- Parts ----

Look ReadLook(const Json& faction) {
    Look look;
    const std::string style = faction.at("style");
    if (style == "flow") look.Style = Look::Kind::FLOW;
    else if (style == "grown") look.Style = Look::Kind::GROWN;
    else if (style != "plates") throw std::runtime_error("there is no style \"" + style + "\"");
    for (const auto& [name, paint] : faction.at("paints").items()) look.Paints[name] = ToVector3(paint);
    return look;
}

static Coat ReadCoat(const Json& json, const std::string& otherwise = "hull") {
    Coat coat{otherwise};
    Read(json, "paint", coat.Paint);
    Read(json, "root", coat.Root);
    return coat;
}

Placement ReadStand(const Json& json) {
    Placement stand;
    if (const auto at = json.find("at"); at != json.end()) {
        stand.IsOnHull = at->size() == 2;
        stand.At = stand.IsOnHull ? Vector3(ToVector2(*at), 0) : ToVector3(*at);
    }
    Read(json, "sink", stand.Sink);
    if (const auto turn = json.find("turn"); turn != json.end()) stand.Turn = ToVector3(*turn);
    if (const auto repeat = json.find("repeat"); repeat != json.end()) {
        stand.Copies = repeat->at(0);
        stand.Step = ToVector3(*repeat, 1);
    }
    Read(json, "mirror", stand.IsMirrored);
    return stand;
}

static Section ReadSection(std::vector<float> s, Loft::Way along) {
    s.resize(5);
    switch (along) {
        case Loft::Way::PATH: return {{s[0], s[1], s[2]}, s[3], s[4]};
        case Loft::Way::X: return {{s[0], s[3], s[4]}, s[1], s[2]};
        default: return {{s[3], s[0], s[4]}, s[1], s[2]};
    }
}

static PlateRow ReadPlates(const Json& json, const std::string& paint) {
    PlateRow plates;
    Read(json, "on", plates.On);
    Read(json, "only", plates.Only);
    Read(json, "count", plates.Count);
    Read(json, "chance", plates.Chance);
    Read(json, "from", plates.From);
    Read(json, "to", plates.To);
    Read(json, "across", plates.Across);
    Read(json, "gap", plates.Gap);
    Read(json, "raise", plates.Raise);
    Read(json, "slant", plates.Slant);
    Read(json, "chevron", plates.Chevron);
    Read(json, "strip", plates.Strip);
    plates.Skin = ReadCoat(json, paint);
    return plates;
}

Loft ReadLoft(const Json& json) {
    Loft loft;
    const std::string along = json.value("along", "y");
    if (along == "path") loft.Along = Loft::Way::PATH;
    else if (along == "x") loft.Along = Loft::Way::X;
    else if (along != "y") throw std::runtime_error("a loft can't go along \"" + along + "\"");
    for (const Json& section : json.at("loft")) loft.Sections.push_back(ReadSection(section, loft.Along));
    if (loft.Sections.size() < 2) throw std::runtime_error("a loft needs two sections");
    Read(json, "smooth", loft.Smooth);
    Read(json, "top", loft.Top);
    Read(json, "bottom", loft.Bottom);
    Read(json, "shoulder", loft.Shoulder);
    Read(json, "belly", loft.Belly);
    Read(json, "sides", loft.Sides);
    Read(json, "power", loft.Power);
    Read(json, "flare", loft.Flare);
    Read(json, "glows", loft.Glows);
    Read(json, "strip", loft.Strip);
    Read(json, "front", loft.Front);
    Read(json, "strips", loft.Strips);
    Read(json, "paints", loft.Paints);
    loft.Skin = ReadCoat(json);
    for (const Json& plates : json.value("plates", Json::array()))
        loft.Plates.push_back(ReadPlates(plates, loft.Skin.Paint));
    return loft;
}

Box ReadBox(const Json& json, const Look& look) {
    Box box{.Size = ToVector3(json.at("box")), .Bevel = 0.008f * look.Length};
    Read(json, "taper", box.Taper);
    Read(json, "shift", box.Shift);
    Read(json, "corners", box.HasCorners);
    Read(json, "side", box.Side);
    Read(json, "top", box.Top);
    box.Skin = ReadCoat(json);
    return box;
}

Lathe ReadLathe(const Json& json) {
    Lathe lathe;
    for (const Json& point : json.at("lathe")) lathe.Points.push_back(ToVector2(point));
    if (lathe.Points.size() < 2) throw std::runtime_error("a lathe needs two points");
    Read(json, "sides", lathe.Sides);
    Read(json, "squash", lathe.Squash);
    Read(json, "strip", lathe.Strip);
    Read(json, "strips", lathe.Strips);
    Read(json, "cap", lathe.Cap);
    lathe.Skin = ReadCoat(json);
    return lathe;
}

Hangar ReadHangar(const Json& json) { return {ToVector3(json.at("hangar")), ReadCoat(json)}; }

Engine ReadEngine(const Json& json) {
    const Vector2 size = ToVector2(json.at("engine"));
    return {size.x, size.y, ReadCoat(json)};
}

Turret ReadTurret(const Json& json) {
    Turret turret{.Size = json.at("turret"), .Skin = ReadCoat(json, "light")};
    Read(json, "barrels", turret.Barrels);
    Read(json, "slot", turret.Slot);
    return turret;
}

Greebles ReadGreebles(const Json& json) {
    const Json& area = json.at("area");
    Greebles greebles{.Count = json.at("greebles"), .X = ToVector2(area), .Y = ToVector2(area, 2)};
    Read(json, "size", greebles.Size);
    return greebles;
}

}  // namespace qd::ships
