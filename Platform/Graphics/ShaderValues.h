#pragma once
#include "Platform/Base/Object.h"
#include "Platform/Math/Color.h"
#include "Platform/Math/Vector.h"
#include <string>
#include <string_view>
#include <variant>
#include <vector>

namespace qd {

class Texture;

// The name of a value that shaders read, such as "_MainTex". Keep one in a constant where it is used every frame.
class Property {
public:
    Property(std::string_view name);
    Property(const char* name) : Property(std::string_view(name)) {}
    Property(const std::string& name) : Property(std::string_view(name)) {}
    const std::string& Name() const;
    Property Offset() const;  // the property with the scale and offset of this texture's coordinates, each x and y
    bool operator==(const Property&) const = default;
private:
    friend class ShaderValues;
    int mId;
};

// Values by name, as a material, a single draw or the whole scene gives them to shaders.
class ShaderValues {
public:
    using Value = std::variant<float, Vector4, Matrix4, Ref<Texture>>;

    void Set(Property name, float value) { Write(name, value); }
    void Set(Property name, int value) { Write(name, static_cast<float>(value)); }
    void Set(Property name, const Vector2& value) { Write(name, Vector4(value, 0, 0)); }
    void Set(Property name, const Vector4& value) { Write(name, value); }
    void Set(Property name, const Color& value) { Write(name, Vector4(value)); }
    void Set(Property name, const Matrix4& value) { Write(name, value); }
    void Set(Property name, Ref<Texture> value) { Write(name, std::move(value)); }  // an empty texture reads as white
    template <class T>
        requires std::derived_from<T, Texture>
    void Set(Property name, const Ref<T>& value) {
        Write(name, Ref<Texture>(value));
    }
    void SetTextureOffset(Property name, const Vector2& offset);
    void SetTextureScale(Property name, const Vector2& scale);
    void Clear();

    // Values that aren't set read as zero, or as no texture.
    bool Has(Property name) const { return Find(name); }
    float GetFloat(Property name) const;
    Vector4 GetVector(Property name) const;
    Color GetColor(Property name) const { return Color(GetVector(name)); }
    Ref<Texture> GetTexture(Property name) const;
    bool ShowsCamera() const;  // has a texture that cameras draw to, whose changes aren't counted

    const Value* Find(Property name) const;
    // Each change gives a new number, which no other values ever have: as long as it stays, nothing has changed.
    uint64_t Revision() const { return mRevision; }

private:
    struct Entry {
        Property Name;
        Value Is;
    };
    void Write(Property name, Value value);
    void Changed();
    std::vector<Entry> mEntries;
    uint64_t mRevision = 0;
};

}  // namespace qd
