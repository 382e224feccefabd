// Fields of components that hold a value, or say where in the data tree one is found.
#pragma once
#include "Lib/Engine/GameData/Context.h"
#include "Platform/Base/JsonForward.h"

namespace qd {

struct Reading;

// A number, "1" or 1, or a path to one, "cur" or "[cur]".
class NumberSource {
public:
    NumberSource() = default;
    NumberSource(float value) : mValue(value) {}
    NumberSource(std::string_view text, float orElse = 0) : mValue(orElse) { Set(text); }
    void Set(std::string_view text);  // an empty text drops the path and keeps the value
    bool IsPath() const { return mPath.has_value(); }
    std::string BindString() const { return mPath ? "[" + mPath->Text() + "]" : std::string(); }
    // Without a number at the path, returns the fixed value. That is logged once for each path.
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

// A text, or a path to one in brackets.
class TextSource {
public:
    TextSource() = default;
    TextSource(std::string_view text) { Set(text); }
    void Set(std::string_view text);
    bool IsPath() const { return mPath.has_value(); }
    std::string BindString() const { return mPath ? "[" + mPath->Text() + "]" : std::string(); }
    std::optional<std::string> Get(const Context& context) const;  // none when there is no text at the path
private:
    std::string mText;
    std::optional<ContextPath> mPath;
};
bool ReadValue(TextSource& field, const Json& json, Reading& reading);

// Where a value is in its range, from 0 to 1. Returns 0 if the range has no length.
inline float Fraction(float value, float min, float max) { return max == min ? 0 : (value - min) / (max - min); }

}  // namespace qd
