#include "Platform/Graphics/Material.h"
#include "Platform/Base/Text.h"
#include "Platform/Graphics/ShaderSources.h"

namespace qd {

Material::Material(Ref<Shader> shader) : mShader(std::move(shader)) {}

Ref<Material> Material::Clone() const {
    Ref<Material> copy = New<Material>(mShader);
    static_cast<ShaderValues&>(*copy) = *this;
    copy->mName = mName + "(Clone)";
    copy->mQueue = mQueue;
    copy->mKeywords = mKeywords;
    copy->mTags = mTags;
    return copy;
}

Ref<Material> Material::CloneFor(uint32_t renderer) const {
    Ref<Material> copy = Clone();
    copy->mOwner = renderer;
    return copy;
}

void Material::SetShader(Ref<Shader> shader) {
    mShader = std::move(shader);
    mStateRevision = UNKNOWN;
}

std::string_view Material::Tag(std::string_view name) const {
    for (const auto& [known, value] : mTags)
        if (known == name) return value;
    return mShader ? mShader->Tag(name) : std::string_view();
}

void Material::SetTag(std::string_view name, std::string_view value) {
    for (auto& [known, old] : mTags)
        if (known == name) return void(old = value);
    mTags.emplace_back(name, value);
}

const RenderState& Material::State() {
    if (std::exchange(mStateRevision, Revision()) == Revision()) return mState;

    static const struct {
        Property Name;
        uint8_t RenderState::* Field;
    } NUMBERS[] = {{"_BlendOp", &RenderState::BlendOperation}, {"_SrcBlend", &RenderState::BlendSource},
        {"_DstBlend", &RenderState::BlendTarget}, {"_AlphaSrcBlend", &RenderState::BlendSource},
        {"_AlphaDstBlend", &RenderState::BlendTarget}, {"_ZTest", &RenderState::DepthTest},
        {"_Cull", &RenderState::Cull}};

    static const Property WRITES_DEPTH = "_ZWrite";
    mState = mShader ? mShader->Source().State : RenderState();
    for (const auto& number : NUMBERS)
        if (Has(number.Name)) mState.*number.Field = static_cast<uint8_t>(ToInt(GetFloat(number.Name)));
    if (Has(WRITES_DEPTH)) mState.WritesDepth = GetFloat(WRITES_DEPTH) != 0;
    return mState;
}

}  // namespace qd
