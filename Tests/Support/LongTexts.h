#pragma once
#include "Lib/Engine/GameData/Context.h"
#include <map>
#include <string>

namespace qd {

// Makes all texts as long as in other languages, such as "Buuiild" for "Build". Returns the original texts.
inline std::map<std::string, std::string> LengthenTexts() {
    Context& texts = *Context::Root().Exists("s");
    std::map<std::string, std::string> all;
    for (const std::string_view key : texts.Keys()) all.emplace(key, texts.GetValueOrElse(key, std::string_view()));
    for (const auto& [key, old] : all) {
        std::string text;
        int depth = 0;  // above 0 inside of placeholders, which stay as they are
        for (const char letter : old) {
            if (letter == '[' || letter == '<') ++depth;
            if (letter == ']' || letter == '>') --depth;
            text.append(depth == 0 && std::string_view("aeiou").find(letter) != std::string_view::npos ? 2 : 1, letter);
        }
        texts.SetItem(key, text);
    }
    return all;
}

}  // namespace qd
