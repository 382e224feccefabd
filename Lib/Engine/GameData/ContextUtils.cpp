#include "Lib/Engine/GameData/ContextUtils.h"
#include <fmt/format.h>

namespace qd {

void ContextPathException::AppendPath(std::string_view key) {
    mPath.insert(0, std::string(key) + (mPath.empty() ? "" : "."));
    Compose();
}

void ContextPathException::Compose() {
    mMessage = "[ContextPathException] Path: " + mPath + ". Exception: " + mProblem;
}

namespace ContextUtils {

static constexpr int DUMP_DEPTH_MAX = 100;

static void Dump(const Context& context, std::string& text, std::string_view tab, const std::string& startTab,
    std::string_view filter, int depth) {
    using Kind = ContextValue::Kind;
    if (depth > DUMP_DEPTH_MAX)
        throw ContextPathException("containers hold each other more than " + ToText(DUMP_DEPTH_MAX) + " deep");
    const std::string innerTab = startTab + std::string(tab);
    const std::string_view only = filter.substr(0, filter.find('.'));
    text.append(startTab).append("{");
    bool isFirst = true;
    for (std::string_view key : context.Keys()) {
        if (!filter.empty() && only != "*" && only != key) continue;
        text.append(std::exchange(isFirst, false) ? "\n" : ",\n")
            .append(innerTab)
            .append("\"")
            .append(key)
            .append("\":");
        const ContextValue value = context.GetRawValue(key);
        float number = 0;
        if (ContextNode* node = value.Node()) {
            text += '\n';
            try {
                Dump(*node->GetContext(), text, tab, innerTab, {}, depth + 1);
            } catch (ContextPathException& error) {
                error.AppendPath(key);
                throw;
            }
        } else if (value.GetKind() == Kind::INT) {
            text.append(" ").append(ToText(value));
        } else if (value.GetKind() == Kind::FLOAT && value.Read(number)) {
            text.append(" ").append(fmt::format("{:.4f}", number));
        } else {
            text.append(" \"")
                .append(value ? ToText(value) : "<b><u><font color = '#FF0000'>VALUE IS NULL</font></u></b>")
                .append("\"");
        }
    }
    text.append("\n").append(startTab).append("}");
}

std::string& GetDebugString(const Context& context, std::string& text, std::string_view tab, std::string_view startTab,
    std::string_view filter) {
    Dump(context, text, tab, std::string(startTab), filter, 0);
    return text;
}

std::string_view RemoveContextStringBrackets(std::string_view text) {
    const size_t end = text.find(']');
    return text.starts_with('[') && end != std::string_view::npos ? text.substr(1, end - 1) : text;
}

void GetUniqueKeysFromContextString(std::string_view text, std::vector<std::string>& keys) {
    size_t close = 0;
    for (size_t open = text.find('['); open != std::string_view::npos; open = text.find('[', close)) {
        close = text.find(']', open);
        if (close == std::string_view::npos) return;
        const std::string_view key = text.substr(open + 1, close - open - 1);
        if (!key.empty() && std::ranges::find(keys, key) == keys.end()) keys.emplace_back(key);
    }
}

std::string GetObjectContextStringFromStr(std::string_view object) {
    if (object.starts_with("/objects.")) return std::string(object);
    return std::string(object.starts_with("objects.") ? "/" : "/objects.").append(object);
}

Context* GetObjectContextFromStr(std::string_view object) {
    return Context::Root().Exists(GetObjectContextStringFromStr(object));
}

std::vector<int> NumberedKeys(const Context* list, int count) {
    std::vector<int> numbers;
    if (!list) return numbers;
    for (const std::string_view key : list->Keys())
        if (int number = 0; FromText(key, number) && number >= 0 && number < count) numbers.push_back(number);
    std::ranges::sort(numbers);
    return numbers;
}

void CreateSaleTagContext(Context& output, std::string_view saleTag, std::string_view bannerParameter) {
    static constexpr std::string_view THEMES = "dialog.saleTagThemes.", NO_TAG = "SALE_TAG_NONE";
    std::string theme = std::string(THEMES).append(saleTag.empty() ? NO_TAG : saleTag);
    if (!Context::Root().Exists(theme)) theme = std::string(THEMES).append(NO_TAG);
    output.SetItem("saleTag", ">!/" + theme);
    output.SetItem(
        "saleBannerText", Context::Filled(output.GetValueOrElse("saleTag.bannerMessage", ""), {bannerParameter}));
}

}  // namespace ContextUtils

}  // namespace qd
