// Types for fields in template files that contain either a value or the path to a value in the data tree.
#pragma once
#include "Lib/Engine/GameData/Context.h"
#include "Platform/Base/JsonForward.h"

namespace qd {

struct Reading;

// A number ("1" or 1), or the path to a number ("cur" or "[cur]").
class NumberSource {
public:
    NumberSource() = default;
    NumberSource(float value) : mValue(value) {}
    NumberSource(std::string_view text, float orElse = 0) : mValue(orElse) { Set(text); }
    void Set(std::string_view text);  // "" removes the path, but keeps the number
    bool IsPath() const { return mPath.has_value(); }
    std::string BindString() const { return mPath ? "[" + mPath->Text() + "]" : std::string(); }
    // Returns the number at the path. If there is none, logs this once and returns the number that was set before the
    // path.
    float Get(const Context& context) const;
    int GetInt(const Context& context) const;
private:
    friend bool ReadValue(NumberSource& field, const Json& json, Reading& reading);
    template <class T> T ReadOr(const Context& context, T orElse) const;
    float mValue = 0;
    std::optional<ContextPath> mPath;
    mutable bool mHasWarned = false;
};
bool ReadValue(NumberSource& field, const Json& json, Reading& reading);

// A text, or the path to a text, which is written in brackets.
class TextSource {
public:
    TextSource() = default;
    TextSource(std::string_view text) { Set(text); }
    void Set(std::string_view text);
    bool IsPath() const { return mPath.has_value(); }
    std::string BindString() const { return mPath ? "[" + mPath->Text() + "]" : std::string(); }
    std::optional<std::string> Get(const Context& context) const;  // nothing if there is no text at the path
private:
    std::string mText;
    std::optional<ContextPath> mPath;
};
bool ReadValue(TextSource& field, const Json& json, Reading& reading);

inline float Fraction(float value, float min, float max) { return max == min ? 0 : (value - min) / (max - min); }

}  // namespace qd
