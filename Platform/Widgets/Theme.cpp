#include "Platform/Widgets/Theme.h"
#include "Platform/Assets/Assets.h"
#include "Platform/Base/Console.h"
#include "Platform/Base/Json.h"
#include "Platform/Base/TypeInfo.h"

namespace qd {

DESCRIBE_RECORD(TextStyle)
DESCRIBE_RECORD(FrameStyle)
DESCRIBE_RECORD(IconStyle)

bool ReadValue(ThemeColor& field, const Json& json, Reading& reading) {
    if (json.is_string())
        if (const Color* named = Theme::Current().FindColor(json.get_ref<const std::string&>())) return field = *named, true;
    Color color;
    if (!json.is_string() || !FromText(json.get_ref<const std::string&>(), color)) return Expected("a colour of the theme, or one such as \"#FFB659\"", json, reading);
    field = color;
    return true;
}

int FrameStyle::SmallestSide() const {
    const float corner = Corners.empty() ? 0 : std::ranges::max(Corners);
    return 2 * ToInt(std::ceil(std::max(corner, Border)));
}

void Theme::Read(const Json& json, Reading& reading) {
    if (!json.is_object()) return void(Expected("colors, texts, frames and icons", json, reading));
    const auto read = [&](std::string_view part, auto& table, auto readOne) {
        const auto found = json.find(part);
        if (found == json.end()) return;
        if (!found->is_object()) return void(Expected("what is there by name", *found, reading));
        for (const auto& [name, value] : found->template get_ref<const Json::object_t&>()) readOne(table[name], value);
    };
    read("colors", mColors, [&](Color& color, const Json& value) {
        ThemeColor read;
        if (ReadValue(read, value, reading)) color = read;
    });
    read("texts", mStyles, [&](TextStyle& style, const Json& value) { ReadValue(style, value, reading); });
    read("frames", mFrames, [&](FrameStyle& style, const Json& value) {
        const auto like = value.is_object() ? value.find("Like") : value.end();
        if (like != value.end() && like->is_string()) {
            if (const FrameStyle* other = FindFrame(like->get_ref<const std::string&>())) style = *other;
            else Expected("a frame above this one", *like, reading);
        }
        ReadValue(style, value, reading);
    });
    read("icons", mIcons, [&](IconStyle& style, const Json& value) { ReadValue(style, value, reading); });
}

const Theme& Theme::Current() {
    if (sCurrent) return *sCurrent;
    sCurrent.reset(new Theme);                          // its own colours are looked up while it is read
    const Ref<ZelObject> file = Assets::LoadNow("Theme.json", BYTES_KIND);
    if (!file) return *sCurrent;
    const std::string& text = static_cast<const BytesAsset&>(*file).Bytes;
    Json json;
    std::string problem;
    if (!ParseJson(text, json, &problem)) Console::Problem("Theme.json: " + problem);
    Reading reading;
    sCurrent->Read(json, reading);
    for (size_t i = 0; i < reading.Problems.size(); ++i)
        Console::Problem("Theme.json:" + ToText(reading.Places[i] ? LineOf(*reading.Places[i], json, text) : 1) + ": " + reading.Problems[i]);
    return *sCurrent;
}
void Theme::Forget() { sCurrent.reset(); }

}  // namespace qd
