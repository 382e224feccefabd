#pragma once
#include <string_view>
#include <utility>

namespace qd {

// Labels read these characters as mark-up. A text that should show such a character must contain its code instead.
inline constexpr std::pair<char, std::string_view> DISPLAY_CODES[] = {
    {'[', "&#91;"},
    {']', "&#93;"},
    {'<', "&#60;"},
    {'>', "&#62;"},
    {'{', "&#123;"},
    {'}', "&#125;"},
};

}  // namespace qd
