#include "Platform/Text/Regex.h"
#include "Platform/Base/Console.h"
#include "Platform/Base/Text.h"
#define PCRE2_CODE_UNIT_WIDTH 8
#include <pcre2.h>

namespace qd {

static PCRE2_SPTR Units(std::string_view text) { return reinterpret_cast<PCRE2_SPTR>(text.data() ? text.data() : ""); }

Regex::Regex(std::string_view pattern, Letters letters) {
    const uint32_t flags = PCRE2_MATCH_INVALID_UTF | (letters == Letters::ANY_CASE ? PCRE2_CASELESS : 0);
    int error = 0;
    size_t place = 0;
    pcre2_code* code = pcre2_compile(Units(pattern), pattern.size(), flags, &error, &place, nullptr);
    if (!code) {
        PCRE2_UCHAR reason[120] = {};
        pcre2_get_error_message(error, reason, sizeof reason);
        throw Error("The pattern \"" + std::string(pattern) + "\" is broken at " + ToText(place) + ": "
            + reinterpret_cast<const char*>(reason));
    }
    (void)pcre2_jit_compile(code, PCRE2_JIT_COMPLETE);  // ignored if it fails, since it only makes searches faster
    mCode = {code, [](const void* held) { pcre2_code_free(static_cast<pcre2_code*>(const_cast<void*>(held))); }};
}

bool Regex::Find(std::string_view text, Match& match, size_t from) const {
    static pcre2_match_context* const limits = [] {
        pcre2_match_context* context = pcre2_match_context_create(nullptr);
        pcre2_set_match_limit(context, 1'000'000);  // steps
        pcre2_set_heap_limit(context, 64 * 1024);   // KiB
        return context;
    }();
    const std::unique_ptr<pcre2_match_data, void (*)(pcre2_match_data*)> data(
        pcre2_match_data_create(std::tuple_size_v<Match>, nullptr), pcre2_match_data_free);
    match = {};
    if (from > text.size()) return false;
    auto run = [&](uint32_t flags) {
        return pcre2_match(
            static_cast<const pcre2_code*>(mCode.get()), Units(text), text.size(), from, flags, data.get(), limits);
    };
    int found = run(0);
    // Compiled patterns have only a small stack. If it isn't enough, the search is repeated without compilation.
    if (found == PCRE2_ERROR_JIT_STACKLIMIT) found = run(PCRE2_NO_JIT);
    if (found == PCRE2_ERROR_NOMATCH) return false;
    if (found < 0) {
        Console::Warning(
            "A regular expression gave up on a text of " + ToText(text.size()) + " bytes: error " + ToText(found));
        return false;
    }
    const size_t* places = pcre2_get_ovector_pointer(data.get());
    // 0 means that there are more groups than `match` has room for
    const size_t groups = found ? static_cast<size_t>(found) : match.size();
    for (size_t i = 0; i < groups; ++i)
        if (places[2 * i] != PCRE2_UNSET && places[2 * i] <= places[2 * i + 1])
            match[i] = text.substr(places[2 * i], places[2 * i + 1] - places[2 * i]);
    return true;
}

void Regex::ForEach(std::string_view text, const std::function<void(const Match& match)>& tell) const {
    Match match;
    for (size_t from = 0; Find(text, match, from);) {
        from = static_cast<size_t>(match[0].data() - text.data()) + match[0].size();
        if (match[0].empty()) {  // after an empty match, the search continues one character later
            std::string_view rest = text.substr(from);
            if (rest.empty()) from = text.npos;
            else (void)NextCharacter(rest), from = text.size() - rest.size();
        }
        tell(match);
    }
}

std::string Regex::Replace(
    std::string_view text, const std::function<std::string(const Match& match)>& replacement) const {
    std::string result;
    size_t copied = 0;
    ForEach(text, [&](const Match& match) {
        const auto start = static_cast<size_t>(match[0].data() - text.data());
        (result += text.substr(copied, start - copied)) += replacement(match);
        copied = start + match[0].size();
    });
    return result += text.substr(copied);
}

}  // namespace qd
