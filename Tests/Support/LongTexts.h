#pragma once
#include "Lib/Engine/GameData/Context.h"
#include <string>
#include <vector>

namespace qd {

// All texts become as long as those of another language: "Build" becomes "Buuiild".
inline void LengthenTexts() {
    Context& texts = *Context::Root().Exists("s");
    std::vector<std::string> keys;
    for (const std::string_view key : texts.Keys()) keys.emplace_back(key);
    for (const std::string& key : keys) {
        std::string text;
        int depth = 0;  // places to fill stay as they are
        for (const char letter : texts.GetValueOrElse(key, std::string_view())) {
            if (letter == '[' || letter == '<') ++depth;
            if (letter == ']' || letter == '>') --depth;
            text.append(depth == 0 && std::string_view("aeiou").find(letter) != std::string_view::npos ? 2 : 1, letter);
        }
        texts.SetItem(key, text);
    }
}

}  // namespace qd
