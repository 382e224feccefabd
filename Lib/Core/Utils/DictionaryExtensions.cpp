/*
 * Merges maps, prints them, and builds variants of texts with prefixes or suffixes. The functions
 * share no state, and only `MergeInto` changes one of its arguments.
 */
#include "Lib/Core/Utils/DictionaryExtensions.h"

namespace qd {

void DictionaryExtensions::MergeInto(
    const ValueMap& source, ValueMap& target, const MergeCollidingKeysDelegate& onMergeCollision) {
    for (const auto& [key, value] : source.Items) {
        const Value* present = target.Find(key);
        // Keys that came before this one are already set in the target, so after the error it may
        // hold a part of the source.
        if (present && !onMergeCollision) throw Error("Both maps hold \"" + key + "\"");
        target.Set(key, present ? onMergeCollision(key, value, *present) : value);
    }
}

std::string DictionaryExtensions::PrintAsString(const ValueMap& map) {
    std::string text;
    for (const auto& [key, value] : map.Items) {
        text += key;
        text += '=';
        AppendText(text, value);
        text += ", ";
    }
    return text;
}

std::vector<std::string> ArrayUtils::CopyAndAppendToArrayEntries(
    std::span<const std::string> startingArray, std::span<const std::string> modifiers, Modifier place) {
    std::vector<std::string> entries(startingArray.begin(), startingArray.end());
    entries.reserve(startingArray.size() * (modifiers.size() + 1));
    // The modifiers are the outer loop, so the variants of one modifier stay together: "a" and "b"
    // with "x" and "y" behind them give "a", "b", "ax", "bx", "ay", "by", which are the 2 * (2 +
    // 1) entries reserved above.
    for (const std::string& modifier : modifiers)
        for (const std::string& entry : startingArray)
            entries.push_back(place == Modifier::BEFORE ? modifier + entry : entry + modifier);
    return entries;
}

}  // namespace qd
