#include "Platform/Base/Base64.h"
#include <gtest/gtest.h>

namespace qd {

TEST(Base64, EncodesAndDecodesAndRefusesInvalidText) {
    for (const auto& [bytes, text] : {std::pair<std::string_view, std::string_view>{"", ""}, {"f", "Zg=="},
             {"fo", "Zm8="}, {"foo", "Zm9v"}, {"foobar", "Zm9vYmFy"}, {{"\0\xff\xfe", 3}, "AP/+"}}) {
        std::string back;
        EXPECT_EQ(ToBase64(bytes), text);
        EXPECT_TRUE(FromBase64(text, back) && back == bytes) << text;
    }
    std::string kept = "kept";
    for (std::string_view broken : {"Zg", "Zg=a", "Z===", "====", "Zm9v\n", "Zm 9"})
        EXPECT_FALSE(FromBase64(broken, kept)) << broken;
    EXPECT_EQ(kept, "kept");
}

}  // namespace qd
