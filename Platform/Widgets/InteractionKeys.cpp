// The keys of an object in a template that concern its layout, its motion and the player's input:
//     "anchor": "fill"                 as large as the parent; [4, 4, 4, 30] leaves margins: left, bottom, right, top
//     "anchor": ["top", 46, 2, 1]      a bar along that side: 46 high, 2 shorter at each end, and 1 away from the side
//     "anchor": "top-right"            "pos" is measured from that corner of the parent, or of the screen
//     "hit": false, [60, 60]           receives no input, or receives it in an area of this size
//     "enter": "left"                  slides in from the left, see `Motion.h`
#include "Platform/Base/Json.h"
#include "Platform/Templates/TemplateReader.h"
#include "Platform/Widgets/Anchor.h"
#include "Platform/Widgets/HitArea.h"
#include "Platform/Widgets/InputField.h"
#include "Platform/Widgets/LayoutTable.h"
#include "Platform/Widgets/Motion.h"
#include "Platform/Widgets/ScrollView.h"
#include "Platform/Widgets/TextArea.h"
#include "Platform/Widgets/Tween.h"
#include "Platform/Widgets/Widget.h"

namespace qd {
namespace {

template <class T> void AddPart(TemplateReader& reader, SceneObject& object, const Json& json) {
    reader.Add<T>(object, json);
}

constexpr std::string_view SIDES[] = {
    "top-left", "top", "top-right", "left", "centre", "right", "bottom-left", "bottom", "bottom-right"};
static_assert(std::size(SIDES) == static_cast<size_t>(AnchorSide::BOTTOM_RIGHT) + 1);

// Reads a bar along one side of the parent: its thickness, how much shorter it is at each end, and its distance from
// the side.
bool ReadBar(TemplateReader& reader, const Json& json, SideAnchors& sides, SceneObject* parent) {
    float numbers[3] = {};
    for (size_t i = 1; i < json.size(); ++i)
        if (i > std::size(numbers) || !reader.Read(numbers[i - 1], json[i])) return false;
    const int inside = ToInt(numbers[1]), from = ToInt(numbers[2]), to = from + ToInt(numbers[0]);
    const std::string_view side = json[0].get_ref<const std::string&>();
    const bool isLeft = side == "left", isRight = side == "right", isTop = side == "top", isBottom = side == "bottom";
    if (!isLeft && !isRight && !isTop && !isBottom) return false;
    std::pair across(inside, -inside), upwards = across;
    if (isLeft) across = {from, to};
    else if (isRight) across = {-to, -from};
    else if (isBottom) upwards = {from, to};
    else upwards = {-to, -from};
    sides.Left.Set(parent, isRight, across.first);
    sides.Right.Set(parent, !isLeft, across.second);
    sides.Bottom.Set(parent, isTop, upwards.first);
    sides.Top.Set(parent, !isBottom, upwards.second);
    return true;
}

void ReadAnchor(TemplateReader& reader, SceneObject& object, const Json& json) {
    const std::string_view name = json.is_string() ? std::string_view(json.get_ref<const std::string&>())
                                                   : std::string_view();
    if (const auto side = std::ranges::find(SIDES, name); side != std::end(SIDES)) {
        auto& anchor = object.Add<Anchor>();
        anchor.SetContainer(object.Parent());
        anchor.SetSide(static_cast<AnchorSide>(side - SIDES));
        return anchor.SetOffset(Vector2(object.LocalPosition()));
    }
    Vector4 inside;
    SceneObject* parent = object.Parent();
    auto* area = object.Get<InterfaceElement>();
    if (!area) area = &object.Add<Widget>();
    if (!parent && name == "fill") return void(object.Add<Stretch>());
    SideAnchors& sides = area->Anchors();
    const bool isBar = json.is_array() && !json.empty() && json[0].is_string();
    const bool fits = isBar ? ReadBar(reader, json, sides, parent)
                            : name == "fill" || (json.is_array() && reader.Read(inside, json));
    if (!fits)
        return void(reader.Expected("\"fill\", a side such as \"top-left\", [\"top\", 40], or four distances", json));
    if (isBar) return;
    sides.Left.Set(parent, 0, ToInt(inside.x));
    sides.Bottom.Set(parent, 0, ToInt(inside.y));
    sides.Right.Set(parent, 1, -ToInt(inside.z));
    sides.Top.Set(parent, 1, -ToInt(inside.w));
}

void ReadHit(TemplateReader& reader, SceneObject& object, const Json& json) {
    bool takes = true;
    Vector2 size(0);
    if (!(json.is_array() ? reader.Read(size, json) : reader.Read(takes, json))) return;
    auto& area = object.GetOrAdd<HitArea>();
    area.SetEnabled(takes);
    area.SetSize(Vector3(size, 0));
}

void ReadEnter(TemplateReader& reader, SceneObject& object, const Json& json) {
    static const struct {
        std::string_view Name;
        VisualOverride From;
    } WAYS[] = {{"left", {.Offset = {-Motion::SLIDE, 0}, .Alpha = 0}},
        {"right", {.Offset = {Motion::SLIDE, 0}, .Alpha = 0}}, {"top", {.Offset = {0, Motion::SLIDE}, .Alpha = 0}},
        {"bottom", {.Offset = {0, -Motion::SLIDE}, .Alpha = 0}}, {"grow", {.Scale = 0.96f, .Alpha = 0}},
        {"fade", {.Alpha = 0}}};

    if (json.is_object()) return void(reader.Add<Motion>(object, json));
    const auto* way = json.is_string()
        ? std::ranges::find(WAYS, json.get_ref<const std::string&>(), [](const auto& row) { return row.Name; })
        : std::end(WAYS);
    if (way == std::end(WAYS))
        return void(reader.Expected(
            "\"left\", \"right\", \"top\", \"bottom\", \"grow\", \"fade\" or the fields of a motion", json));
    object.Add<Motion>().SetStart(way->From);
}

// Adds a hit area if the object has a component that handles clicks, drags or the like.
void AddHitArea(TemplateReader&, SceneObject& object, const Json&) {
    if (object.Get<HitArea>()) return;
    for (const Ref<Component>& component : object.Components())
        for (const std::string_view method :
            {"OnPress", "OnClick", "OnDoubleClick", "OnDrag", "OnHover", "OnScroll", "OnTooltip"})
            if (const Member* member = component->GetTypeInfo().Find(method); member && member->Call)
                return void(object.Add<HitArea>());
}

const TemplateKey KEYS[] = {
    {"table", &AddPart<LayoutTable>},
    {"grid", &AddPart<Grid>},
    {"scroll", &AddPart<ScrollView>},
    {"input", &AddPart<InputField>},
    {"textArea", &AddPart<TextArea>},
    {"tween",
        [](TemplateReader& reader, SceneObject& object, const Json& json) {  // for example {"is": "AlphaTween", …}
            const auto is = json.is_object() ? json.find("is") : json.end();
            if (is != json.end() && is->is_string()) reader.Add(object, is->get_ref<const std::string&>(), json);
            else reader.Expected("a tween that says what it \"is\"", json);
        }},
    {"enter", ReadEnter},
    {"anchor", ReadAnchor, KeyOrder::LAST},
    {"hit", ReadHit, KeyOrder::LAST},
    {"", AddHitArea, KeyOrder::LAST},
};

}  // namespace
}  // namespace qd
