// The keys of an object in a template that create widgets, such as {"size": [200, 40], "label": {"Text": "Repairs"}}.
#include "Platform/Base/Json.h"
#include "Platform/Templates/TemplateReader.h"
#include "Platform/Widgets/Label.h"
#include "Platform/Widgets/Panel.h"
#include "Platform/Widgets/Sprite.h"
#include "Platform/Widgets/TextureWidget.h"

namespace qd {
namespace {

// Each use with another `T` makes a separate function with the signature that the table of keys
// needs, so a new kind of component takes one more row there.
template <class T> void AddPart(TemplateReader& reader, SceneObject& object, const Json& json) {
    reader.Add<T>(object, json);
}

// Calls `visit` for each widget and panel of the object. Other keys or another template may have added them already. If
// there are none, a widget is added first.
template <class F> void ForEachElement(SceneObject& object, F visit) {
    // Without this, `size` or `depth` on an object with no other widget keys would have nothing to
    // act on. The plain widget draws nothing but takes up room.
    if (!object.Get<InterfaceElement>()) object.Add<Widget>();
    for (InterfaceElement* element : object.GetAll<InterfaceElement>()) visit(*element);
}

struct Place {
    std::string_view Name;
    Vector2 Pivot;
};

constexpr float MIDDLE = 0.5f;
// The y axis points up, so the top row has 1 and the bottom row 0. The names are matched exactly.
const Place PLACES[] = {
    {"top-left", {0, 1}},
    {"top", {MIDDLE, 1}},
    {"top-right", {1, 1}},
    {"left", {0, MIDDLE}},
    {"centre", {MIDDLE, MIDDLE}},
    {"right", {1, MIDDLE}},
    {"bottom-left", {0, 0}},
    {"bottom", {MIDDLE, 0}},
    {"bottom-right", {1, 0}},
};

// The keys that change elements are marked `LAST`, since they need those that `label`, `sprite`,
// `texture` and `panel` create. If `size` ran before `label`, `ForEachElement` would add a plain
// widget and the label would miss the size.
const TemplateKey KEYS[] = {
    {"label", &AddPart<Label>},
    {"sprite", &AddPart<Sprite>},
    {"texture", &AddPart<TextureWidget>},
    {"panel", &AddPart<Panel>},
    {"size",
        [](TemplateReader& reader, SceneObject& object, const Json& json) {
            Vector2 size;
            // Leaves before `ForEachElement`, so a value that can't be read adds no widget.
            if (!reader.Read(size, json)) return;
            // A widget rounds the numbers and respects its minimum size: 99.6 becomes 100.
            ForEachElement(object, [&](InterfaceElement& element) { element.Resize(size); });
        },
        KeyOrder::LAST},
    {"pivot",
        [](TemplateReader& reader, SceneObject& object, const Json& json) {
            Vector2 pivot;
            // The end of the table stands for "no name found", both for an unknown string and for
            // a value that isn't a string.
            const auto* place = json.is_string()
                ? std::ranges::find(PLACES, json.get_ref<const std::string&>(), &Place::Name)
                : std::end(PLACES);
            // "top" gives (0.5, 1) from the table, and [0.25, 1] is read as two numbers. An
            // unknown name such as "middle" is not an array, so it is reported and the pivots stay
            // as they are.
            if (place != std::end(PLACES)) pivot = place->Pivot;
            else if (!json.is_array() || !reader.Read(pivot, json))
                return void(reader.Expected("a place such as \"top-left\", or two numbers from 0 to 1", json));
            ForEachElement(object, [&](InterfaceElement& element) {
                // Panels are visited as well but have no pivot, so the cast leaves them out.
                if (auto* widget = dynamic_cast<Widget*>(&element)) widget->SetPivot(pivot);
            });
        },
        KeyOrder::LAST},
    {"depth",
        [](TemplateReader& reader, SceneObject& object, const Json& json) {
            int depth = 0;
            if (reader.Read(depth, json))
                ForEachElement(object, [&](InterfaceElement& element) { element.SetDepth(depth); });
        },
        KeyOrder::LAST},
};

}  // namespace
}  // namespace qd
