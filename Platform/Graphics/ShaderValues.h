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

// The name of a value for shaders, such as "_MainTex". If it is used in every frame, keep it in a constant.
class Property {
public:
    Property(std::string_view name);
    Property(const char* name) : Property(std::string_view(name)) {}
    Property(const std::string& name) : Property(std::string_view(name)) {}
    const std::string& Name() const;
    Property Offset() const;  // the property with the scale and offset of this texture's coordinates, as x and y each
    bool operator==(const Property&) const = default;
private:
    friend class ShaderValues;
    int mId;
};

// Named values for shaders, from a material, a single draw or the whole scene.
class ShaderValues {
public:
    using Value = std::variant<float, Vector4, Matrix4, Ref<Texture>>;

    void Set(Property name, float value) { Write(name, value); }
    void Set(Property name, int value) { Write(name, static_cast<float>(value)); }
    void Set(Property name, const Vector2& value) { Write(name, Vector4(value, 0, 0)); }
    void Set(Property name, const Vector4& value) { Write(name, value); }
    void Set(Property name, const Color& value) { Write(name, Vector4(value)); }
    void Set(Property name, const Matrix4& value) { Write(name, value); }
    // An empty texture is read as white.
    void Set(Property name, Ref<Texture> value) { Write(name, std::move(value)); }
    template <class T>
        requires std::derived_from<T, Texture>
    void Set(Property name, const Ref<T>& value) {
        Write(name, Ref<Texture>(value));
    }
    void SetTextureOffset(Property name, const Vector2& offset);
    void SetTextureScale(Property name, const Vector2& scale);
    void Clear();

    // Values that aren't set are read as 0 or as no texture.
    bool Has(Property name) const { return Find(name); }
    float GetFloat(Property name) const;
    Vector4 GetVector(Property name) const;
    Color GetColor(Property name) const { return Color(GetVector(name)); }
    Ref<Texture> GetTexture(Property name) const;
    // Whether it has a texture to which cameras draw; changes of such textures aren't counted.
    bool ShowsCamera() const;

    const Value* Find(Property name) const;
    // A number that no other object of this class ever has and that changes with each change of this one. As long as it
    // is the same, nothing has changed.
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
