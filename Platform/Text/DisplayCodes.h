#pragma once
#include <string_view>
#include <utility>

namespace qd {

// Characters that a label reads as mark-up, and the codes with which it shows them as they are.
inline constexpr std::pair<char, std::string_view> DISPLAY_CODES[] = {
    {'[', "&#91;"},
    {']', "&#93;"},
    {'<', "&#60;"},
    {'>', "&#62;"},
    {'{', "&#123;"},
    {'}', "&#125;"},
};

}  // namespace qd
