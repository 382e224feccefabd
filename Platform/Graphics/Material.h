#pragma once
#include "Platform/Graphics/RenderState.h"
#include "Platform/Graphics/Shader.h"

namespace qd {

// How something is drawn: a shader, its values and the drawing order. Besides the shader's own values, there are some
// that say how colours are mixed and what is hidden:
//   "_BlendOp": 0 adds, 4 takes the larger value.
//   "_AlphaSrcBlend" and "_AlphaDstBlend": 0 zero, 1 one, 5 source alpha, 10 one minus source alpha.
//   "_ZTest": 1 never, 2 less, 3 equal, 4 less or equal, 5 greater, 6 not equal, 7 greater or equal, 8 always.
//   "_ZWrite" and "_Cull": 0 is off.
class Material : public ZelObject, public ShaderValues {
public:
    explicit Material(Ref<Shader> shader);
    explicit Material(std::string_view shader) { mShader = Shader::Find(shader); }
    Ref<Material> Clone() const;
    Ref<Material> CloneFor(uint32_t renderer) const;  // returns a copy that belongs to the renderer with this number
    uint32_t Owner() const { return mOwner; }

    const std::string& Name() const { return mName; }
    void SetName(std::string_view name) { mName = name; }
    const Ref<Shader>& GetShader() const { return mShader; }
    void SetShader(Ref<Shader> shader);  // the material's values stay

    int Queue() const { return mQueue; }  // materials with smaller numbers are drawn first
    void SetQueue(int value) { mQueue = value; }

    void EnableKeyword(Keyword keyword) { mKeywords |= keyword.Bit(); }
    bool IsKeywordEnabled(Keyword keyword) const { return mKeywords & keyword.Bit(); }

    // Tags are texts with names. If the material has no tag of this name, the shader's tag is returned.
    std::string_view Tag(std::string_view name) const;
    void SetTag(std::string_view name, std::string_view value);

    // Used by `Painter`.
    const RenderState& State();
    uint32_t Keywords() const { return mKeywords; }

private:
    std::string mName;
    Ref<Shader> mShader;
    int mQueue = 0;
    uint32_t mKeywords = 0;
    uint32_t mOwner = 0;
    std::vector<std::pair<std::string, std::string>> mTags;
    static constexpr uint64_t UNKNOWN = ~0ull;
    uint64_t mStateRevision = UNKNOWN;
    RenderState mState;
};

}  // namespace qd
