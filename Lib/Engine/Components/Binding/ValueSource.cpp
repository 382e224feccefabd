#include "Lib/Engine/Components/Binding/ValueSource.h"
#include "Lib/Core/Logger.h"
#include "Platform/Base/Json.h"
#include "Platform/Base/TypeInfo.h"

namespace qd {

static constexpr Logger sourceLog{"ValueSource"};

// Returns the text between the first pair of brackets, if the text begins with one.
static std::optional<std::string_view> Bracketed(std::string_view text) {
    const size_t end = text.find(']');
    return text.starts_with('[') && end != std::string_view::npos ? std::optional(text.substr(1, end - 1))
                                                                  : std::nullopt;
}

void NumberSource::Set(std::string_view text) {
    mHasWarned = false;
    mPath.reset();
    float value = 0;
    if (text.empty()) return;
    if (FromText(text, value)) mValue = value;
    else mPath.emplace(Bracketed(text).value_or(text));
}

template <class T> T NumberSource::ReadOr(const Context& context, T orElse) const {
    T value{};
    if (!mPath) return orElse;
    if (context.TryGetValue(*mPath, value)) return value;
    if (!std::exchange(mHasWarned, true)) sourceLog.Warn("There is no number at ", mPath->Text());
    return orElse;
}

float NumberSource::Get(const Context& context) const { return ReadOr(context, mValue); }

int NumberSource::GetInt(const Context& context) const { return ReadOr(context, ToInt(mValue)); }

bool ReadValue(NumberSource& field, const Json& json, Reading& reading) {
    if (json.is_number()) field = NumberSource(json.get<float>());
    else if (json.is_string()) field.Set(json.get_ref<const std::string&>());
    else return Expected("a number, or a path to one such as \"[cur]\"", json, reading);
    return true;
}

void TextSource::Set(std::string_view text) {
    mPath.reset();
    mText = text;
    if (const auto path = Bracketed(text)) mPath.emplace(*path);
}

std::optional<std::string> TextSource::Get(const Context& context) const {
    if (!mPath) return mText;
    std::string value;
    return context.TryGetValue(*mPath, value) ? std::optional(value) : std::nullopt;
}

bool ReadValue(TextSource& field, const Json& json, Reading& reading) {
    if (!json.is_string()) return Expected("a text, or a path to one such as \"[name]\"", json, reading);
    field.Set(json.get_ref<const std::string&>());
    return true;
}

}  // namespace qd
