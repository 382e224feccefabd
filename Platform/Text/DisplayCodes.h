#pragma once
#include <string_view>
#include <utility>

namespace qd {

// Labels read some characters as mark-up. To show such a character itself, a text has its code.
inline constexpr std::pair<char, std::string_view> DISPLAY_CODES[] = {
    {'[', "&#91;"},
    {']', "&#93;"},
    {'<', "&#60;"},
    {'>', "&#62;"},
    {'{', "&#123;"},
    {'}', "&#125;"},
};

}  // namespace qd
