/*
 * Checks how loosely typed values are converted, how maps are read and merged, and how arrays are
 * joined. Conversions either give a value or throw an Error, and the map helpers build on this
 * with defaults for missing keys.
 */
#include "Lib/Core/Utils/DictionaryExtensions.h"
#include <gtest/gtest.h>

namespace qd {

using namespace DictionaryExtensions;

// Turns the result into text and a refusal into "!", so that one table can list both.
template <class T> static std::string Converted(const Value& value) {
    try {
        return ToText(ConvertTo<T>(value));
    } catch (const Error&) {
        return "!";
    }
}

TEST(DictionaryExtensions, ConvertsValuesOrRefusesThem) {
    auto map = New<ValueMap>();

    // Halves round to the even neighbor, so 2.5 gives 2 and 3.5 gives 4. A number too large for
    // int is refused, but one too large for float becomes infinity. An empty value is valid only
    // as text.
    struct {
        const char* name;
        Value value;
        const char *asInt, *asFloat, *asBool, *asText;
    } rows[] = {
        {"text 12", "12", "12", "12", "!", "12"},
        {"text abc", "abc", "!", "!", "!", "abc"},
        {"text TRUE", " TRUE", "!", "!", "True", " TRUE"},
        {"half", 2.5, "2", "2.5", "True", "2.5"},
        {"odd half", 3.5f, "4", "3.5", "True", "3.5"},
        {"large", int64_t(1) << 40, "!", "1.099512E+12", "True", "1099511627776"},
        {"huge", 1e300, "!", "Infinity", "True", "1E+300"},
        {"truth", true, "1", "1", "True", "True"},
        {"none", Value(), "!", "!", "!", ""},
        {"object", map, "!", "!", "!", "!"},
    };

    for (const auto& row : rows) {
        SCOPED_TRACE(row.name);
        EXPECT_EQ(Converted<int>(row.value), row.asInt);
        EXPECT_EQ(Converted<float>(row.value), row.asFloat);
        EXPECT_EQ(Converted<bool>(row.value), row.asBool);
        EXPECT_EQ(Converted<std::string>(row.value), row.asText);
    }
    // The largest int64_t is about 9.22e18, so this number is refused instead of wrapping around.
    EXPECT_EQ(Converted<int64_t>(9.3e18), "!");
    EXPECT_EQ(ConvertTo<Ref<ValueMap>>(map).Get(), map.Get());
    EXPECT_THROW(ConvertTo<Ref<ValueList>>(map), Error);
}

TEST(DictionaryExtensions, UsesDefaultValuesAndMergesMaps) {
    auto map = New<ValueMap>(), other = New<ValueMap>();
    map->Set("a", 1);
    map->Set("none", Value());
    EXPECT_EQ(GetAsTypeOrElse(*map, "b", 7), 7);
    // The default only replaces a missing key. This key exists, and its empty value converts to an
    // empty text.
    EXPECT_EQ(GetAsTypeOrElse(*map, "none", std::string("x")), "");
    EXPECT_EQ(GetValueOrElse(*map, "a", 5), Value(1));
    int value = 5;
    EXPECT_FALSE(TryGetAsType(*map, "none", value));
    // A failed attempt overwrites the variable, so its earlier 5 is lost.
    EXPECT_EQ(value, 0);
    EXPECT_TRUE(TryGetAsType(*map, "a", value));

    other->Set("a", 10);
    other->Set("b", 2);
    EXPECT_THROW(MergeInto(*map, *other, nullptr), Error);
    // The first map is merged into the second. The function settles keys that both have: "a" with
    // 1 from the source and 10 from the target gives "a110". Without a function such a key throws,
    // as above.
    MergeInto(*map, *other, [](std::string_view key, const Value& source, const Value& target) {
        return ToText(key) + ToText(source) + ToText(target);
    });
    EXPECT_EQ(PrintAsString(*other), "a=a110, b=2, none=, ");
}

TEST(ArrayUtils, JoinsArraysAndAddsPrefixes) {
    const std::vector<std::string> names = {"a", "b"}, modifiers = {"x.", "y."};
    // The unchanged names come first, followed by all names for one modifier after the other.
    EXPECT_EQ(ArrayUtils::CopyAndAppendToArrayEntries(names, modifiers, ArrayUtils::Modifier::BEFORE),
        (std::vector<std::string>{"a", "b", "x.a", "x.b", "y.a", "y.b"}));
    EXPECT_EQ(ArrayUtils::CopyAndAppendToArrayEntries(names, {}, ArrayUtils::Modifier::BEHIND), names);
    EXPECT_EQ(ArrayUtils::Join(names, modifiers, names).size(), 6u);
}

}  // namespace qd
