#include "Platform/Widgets/Theme.h"
#include "Platform/Assets/Assets.h"
#include "Platform/Base/Console.h"
#include "Platform/Base/Json.h"
#include "Platform/Base/Reading.h"
#include "Platform/Base/TypeInfo.h"

namespace qd {

static std::unique_ptr<Theme> sCurrent;

DESCRIBE_RECORD(TextStyle)
DESCRIBE_RECORD(FrameStyle)
DESCRIBE_RECORD(IconStyle)

bool ReadValue(ThemeColor& field, const Json& json, Reading& reading) {
    if (json.is_string())
        if (const Color* named = Theme::Current().FindColor(json.get_ref<const std::string&>()))
            return field = *named, true;
    Color color;
    if (!json.is_string() || !FromText(json.get_ref<const std::string&>(), color))
        return Expected("a colour of the theme, or one such as \"#FFB659\"", json, reading);
    field = color;
    return true;
}

int FrameStyle::SmallestSide() const {
    const float corner = Corners.empty() ? 0 : std::ranges::max(Corners);
    return 2 * ToInt(std::ceil(std::max(corner, Border)));
}

// Reads entries by name. If an entry has `Like`, it begins with the values of the entry that is named there.
template <class T> void Theme::ReadTable(Table<T>& table, const Json& json, Reading& reading) {
    if (!json.is_object()) return void(Expected("what is there by name", json, reading));
    for (const auto& [name, value] : json.get_ref<const Json::object_t&>()) {
        T& entry = table[name];
        if (const auto like = value.is_object() ? value.find("Like") : value.end();
            like != value.end() && like->is_string()) {
            if (const T* other = Find(table, like->template get_ref<const std::string&>())) entry = *other;
            else Expected("the name of one above", *like, reading);
        }
        ReadValue(entry, value, reading);
    }
}

void Theme::ReadLook(const Json& json, Reading& reading) {
    for (const char* part : {"colors", "texts", "frames"})
        if (!json.is_object() || !json.contains(part)) return void(Expected("colors, texts and frames", json, reading));
    ReadTable(mColors, json["colors"], reading);
    ReadTable(mStyles, json["texts"], reading);
    ReadTable(mFrames, json["frames"], reading);
}

void Theme::ReadFile(const char* path, void (Theme::*read)(const Json& json, Reading& reading)) {
    const Ref<ZelObject> file = Assets::LoadNow(path, BYTES_KIND);
    if (!file) return;
    const std::string& text = static_cast<const BytesAsset&>(*file).Bytes;
    Json json;
    std::string problem;
    if (!ParseJson(text, json, &problem)) return Console::Problem(std::string(path) + ": " + problem);
    Reading reading;
    (this->*read)(json, reading);
    for (size_t i = 0; i < reading.Problems.size(); ++i)
        Console::Problem(std::string(path) + ":"
            + ToText(reading.Places[i] ? LineOf(*reading.Places[i], json, text) : 1) + ": " + reading.Problems[i]);
}

const Theme& Theme::Current() {
    if (sCurrent) return *sCurrent;
    sCurrent.reset(new Theme);  // set before the theme is read, since its colours can refer to each other
    sCurrent->ReadFile("Theme.json", &Theme::ReadLook);
    sCurrent->ReadFile("Icons.json", &Theme::ReadIcons);
    return *sCurrent;
}

void Theme::Forget() { sCurrent.reset(); }

}  // namespace qd
