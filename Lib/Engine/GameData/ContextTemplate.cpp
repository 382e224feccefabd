#include "Lib/Engine/GameData/ContextTemplate.h"
#include "Lib/Core/Logging/RepeatedFaults.h"
#include "Lib/Core/Utils/TextFormat.h"
#include "Lib/Engine/GameData/Context.h"
#include "Platform/Text/Bidi.h"

namespace qd {

static constexpr size_t KEPT_TEMPLATES = 4096, KEPT_LENGTH = 1024;

std::shared_ptr<const ContextTemplate> ContextTemplate::Of(std::string_view text) {
    if (text.size() > KEPT_LENGTH) return std::make_shared<ContextTemplate>(text);
    static auto& kept =
        *new std::unordered_map<std::string, std::shared_ptr<const ContextTemplate>, TextHash, std::equal_to<>>;
    const auto found = kept.find(text);
    if (found != kept.end()) return found->second;
    if (kept.size() >= KEPT_TEMPLATES) kept.clear();
    return kept.emplace(text, std::make_shared<ContextTemplate>(text)).first->second;
}

static ContextTemplate::Placeholder ParsePlaceholder(std::string_view before, std::string_view contents) {
    const size_t colon = contents.find(':'), at = contents.substr(0, colon).find('@');
    const std::string_view path = contents.substr(0, std::min(colon, at));
    ContextTemplate::Placeholder placeholder{std::string(before), ContextPath(path), {}, {}, {}, {}, {}};
    if (colon != std::string_view::npos) placeholder.Format = contents.substr(colon + 1);
    if (at != std::string_view::npos) {
        placeholder.In.emplace(contents.substr(at + 1, colon == std::string_view::npos ? colon : colon - at - 1));
        placeholder.Inner.append("[")
            .append(path)
            .append(colon == std::string_view::npos ? "" : contents.substr(colon))
            .append("]");
    } else if (placeholder.Format) {
        const size_t open = placeholder.Format->find("?{"), close = placeholder.Format->find('}', open);
        if (close != std::string::npos)
            placeholder.Operand = "[" + placeholder.Format->substr(open + 2, close - open - 2) + "]";
        const size_t choices = placeholder.Format->find("s("), end = placeholder.Format->find(')', choices);
        if (choices != std::string::npos && end != std::string::npos)
            for (const std::string_view choice :
                Split(std::string_view(*placeholder.Format).substr(choices + 2, end - choices - 2), ','))
                if (choice.starts_with('!')) placeholder.Choices.push_back(fmt::format("[{}]", choice.substr(1)));
    }
    return placeholder;
}

ContextTemplate::ContextTemplate(std::string_view text) {
    struct Pair {
        size_t Open, Close;
    };

    std::vector<Pair> pairs;  // pairs of brackets that contain no other brackets
    constexpr size_t NONE = std::string_view::npos;
    size_t outermost = 0, latest = NONE, depth = 0;
    for (size_t i = text.find('['); i < text.size(); ++i) {
        if (text[i] == '[') {
            if (depth++ == 0) outermost = i;
            latest = i;
        } else if (text[i] == ']' && depth > 0) {
            --depth;
            if (latest != NONE) pairs.push_back({std::exchange(latest, NONE), i});
        }
    }
    size_t done = 0;
    for (const Pair& pair : pairs) {
        // a bracket that is never closed, and everything after it, is plain text
        if (depth > 0 && pair.Open > outermost) break;
        if (Placeholders.size() > PLACEHOLDERS_MAX) break;  // the other placeholders stay as they are
        Placeholders.push_back(ParsePlaceholder(
            text.substr(done, pair.Open - done), text.substr(pair.Open + 1, pair.Close - pair.Open - 1)));
        done = pair.Close + 1;
    }
    After = text.substr(done);
}

// ---- Replacing placeholders ----

// Brackets in plain texts aren't placeholders, so these unused characters stand for them until the whole text is
// complete.
static constexpr std::string_view BRACKETS[][2] = {{"[", "\uFDD0"}, {"]", "\uFDD1"}};

static void Replace(std::string& text, size_t from, std::string_view what, std::string_view with) {
    for (size_t at = text.find(what, from); at != std::string::npos; at = text.find(what, at + with.size()))
        text.replace(at, what.size(), with);
}

namespace {

class Expander {
public:
    explicit Expander(float scale) : mScale(scale) {}

    // Appends `text` to `result`, with values in place of its placeholders. `hasError` becomes true if there is an
    // error, and otherwise stays as it is.
    void Expand(const Context& context, std::string_view text, int depth, bool& hasError, std::string& result) {
        if (!ContextTemplate::HasBrackets(text)) {
            result += text;
            return;
        }
        if (depth > Context::PROCESS_RECURSE_MAX) return GiveUp(text);
        const auto parsed = ContextTemplate::Of(text);
        const size_t start = result.size();
        for (const auto& placeholder : parsed->Placeholders) {
            result += placeholder.Before;
            if (mPlaceholdersLeft-- > 0 && result.size() < LENGTH_MAX)
                AddValue(context, placeholder, depth, hasError, result);
            else GiveUp(text);
        }
        if (mPlaceholdersLeft < 0) return;
        result += parsed->After;
        if (hasError || parsed->Placeholders.empty()
            || !ContextTemplate::HasBrackets(std::string_view(result).substr(start)))
            return;
        const std::string again = result.substr(start);
        result.resize(start);
        Expand(context, again, depth + 1, hasError, result);
    }

    bool IsTooDeep() const { return mIsTooDeep; }

    bool HidesBrackets() const { return mHidesBrackets; }

private:
    static constexpr size_t LENGTH_MAX = 1 << 20;

    void GiveUp(std::string_view text) {
        if (std::exchange(mIsTooDeep, true)) return;
        ContextNode::log.Error("Process has recursed too many times, current string: ", text);
        ContextNode::log.Remote("CRITICAL.Context.Process", "Process(...) has recursively called itself more than ",
            Context::PROCESS_RECURSE_MAX, " times. (see log for more info)");
    }

    void AddValue(const Context& context, const ContextTemplate::Placeholder& placeholder, int depth, bool& hasError,
        std::string& result) {
        if (placeholder.In) {
            if (const Context* inner = context.Exists(*placeholder.In))
                return Expand(*inner, placeholder.Inner, depth + 1, hasError, result);
            return AddMissing(hasError, result);
        }
        const ContextValue value = mScale > 0 ? context.GetDataWithNumbericScale(placeholder.Path, mScale)
                                              : context.Item(placeholder.Path);
        if (!placeholder.Format) {
            if (!value || value.Node()) return AddMissing(hasError, result);
            return AddText(context, value, depth, hasError, result);
        }
        std::string text;
        if (!value || value.Node()) {
            const auto other = StringUtil::ExtractDefaultValue(*placeholder.Format);
            if (!other) return AddMissing(hasError, result);
            AddText(context, *other, depth, hasError, text);
        } else {
            AddText(context, value, depth, hasError, text);
        }
        if (!placeholder.Operand.empty()) return AddSum(context, placeholder, text, depth, hasError, result);
        const size_t start = result.size();
        try {
            StringUtil::AppendTextFormat(result, text, *placeholder.Format);
        } catch (const Error& error) {  // for example, the format needs a number and the value is a word
            static auto& sFaults = *new RepeatedFaults;
            if (sFaults.IsFirst(*placeholder.Format, ContextNode::log))
                ContextNode::log.Error("Can't show \"", text, "\" as \"", *placeholder.Format, "\". ", error);
            result.replace(start, std::string::npos, text);
        }
    }

    static void AddMissing(bool& hasError, std::string& result) {
        hasError = true;
        result += ' ';
    }

    void AddText(const Context& context, ContextValue value, int depth, bool& hasError, std::string& result) {
        if (value.GetKind() == ContextValue::Kind::TEXT) {
            bool failed = false;
            Expand(context, value.Text(), depth + 1, failed, result);
            hasError |= failed;
            return;
        }
        const size_t start = result.size();
        if (value.GetKind() != ContextValue::Kind::PLAIN_TEXT) return AppendText(result, value);
        result += BidiIsolated(value.Text());
        if (value.Text().find_first_of("[]") == std::string_view::npos) return;
        for (auto [shown, hidden] : BRACKETS) Replace(result, start, shown, hidden);
        mHidesBrackets = true;
    }

    void AddSum(const Context& context, const ContextTemplate::Placeholder& placeholder, const std::string& text,
        int depth, bool& hasError, std::string& result) {
        std::string operand;
        bool failed = false;
        Expand(context, placeholder.Operand, depth + 1, failed, operand);
        hasError |= failed;
        float sum = 0, other = 0;  // a text that isn't a number counts as 0
        if (!ContextValue(text).Read(sum)) sum = 0;
        if (hasError) return AppendText(result, sum);
        if (!placeholder.Format->starts_with('+')) return;
        if (ContextValue(operand).Read(other)) sum += other;
        AppendText(result, sum);
    }

    const float mScale;
    int mPlaceholdersLeft = ContextTemplate::PLACEHOLDERS_MAX;
    bool mIsTooDeep = false;
    bool mHidesBrackets = false;
};

}  // namespace

Context::Expansion Context::AppendProcessed(std::string& text, std::string_view value, float numbericScale) const {
    const size_t start = text.size();
    bool hasError = false;
    Expander expander(numbericScale);
    expander.Expand(*this, value, 0, hasError, text);
    if (expander.HidesBrackets())
        for (auto [shown, hidden] : BRACKETS) Replace(text, start, hidden, shown);
    if (const std::string_view alone = WithoutBidiIsolation(std::string_view(text).substr(start));
        alone.size() < text.size() - start)
        text.replace(start, text.npos, std::string(alone));
    if (expander.IsTooDeep()) return Expansion::TOO_DEEP;
    return hasError ? Expansion::HAS_ERROR : Expansion::DONE;
}

std::string Context::Process(std::string_view value, float numbericScale) const {
    std::string text;
    AppendProcessed(text, value, numbericScale);
    return text;
}

std::string Context::Process(std::string_view value, bool& hasError) const {
    std::string text;
    const Expansion expansion = AppendProcessed(text, value);
    if (ContextTemplate::HasBrackets(value)) hasError = expansion != Expansion::DONE;
    return text;
}

int Context::ProcessOrElse(std::string_view value, int orElse) const {
    int number = 0;
    return FromText(Process(value), number) ? number : orElse;
}

}  // namespace qd
