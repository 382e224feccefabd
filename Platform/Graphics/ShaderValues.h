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

// The name of a shader's value, such as "_MainTex". Keep it in a constant if you use it in every frame, since finding
// the name takes time.
class Property {
public:
    Property(std::string_view name);
    Property(const char* name) : Property(std::string_view(name)) {}
    Property(const std::string& name) : Property(std::string_view(name)) {}
    const std::string& Name() const;
    // For a texture: returns the name of another value, which scales the texture (x and y) and moves it (z and w).
    Property Offset() const;
    bool operator==(const Property&) const = default;
private:
    friend class ShaderValues;
    int mId;
};

// Values for shaders, by name. A material, a single draw call and the whole scene each have some.
class ShaderValues {
public:
    using Value = std::variant<float, Vector4, Matrix4, Ref<Texture>>;

    void Set(Property name, float value) { Write(name, value); }
    void Set(Property name, int value) { Write(name, static_cast<float>(value)); }
    void Set(Property name, const Vector2& value) { Write(name, Vector4(value, 0, 0)); }
    void Set(Property name, const Vector4& value) { Write(name, value); }
    void Set(Property name, const Color& value) { Write(name, Vector4(value)); }
    void Set(Property name, const Matrix4& value) { Write(name, value); }
    // A texture that is null looks white.
    void Set(Property name, Ref<Texture> value) { Write(name, std::move(value)); }
    template <class T>
        requires std::derived_from<T, Texture>
    void Set(Property name, const Ref<T>& value) {
        Write(name, Ref<Texture>(value));
    }
    void SetTextureOffset(Property name, const Vector2& offset);
    void SetTextureScale(Property name, const Vector2& scale);
    void Clear();

    // A value that isn't set is 0, or null for a texture.
    bool Has(Property name) const { return Find(name); }
    float GetFloat(Property name) const;
    Vector4 GetVector(Property name) const;
    Color GetColor(Property name) const { return Color(GetVector(name)); }
    Ref<Texture> GetTexture(Property name) const;
    // Whether a camera draws to one of the textures. `Revision` doesn't change when the camera draws.
    bool ShowsCamera() const;

    const Value* Find(Property name) const;
    // Changes with every change of this object. Objects with the same number have the same values.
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
