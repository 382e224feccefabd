#include "Platform/Models/ModelTemplate.h"
#include "Platform/Base/Console.h"
#include "Platform/Base/Text.h"
#include "Platform/Graphics/GraphicsAssets.h"
#include "Platform/Graphics/Renderer.h"
#include "Platform/Graphics/Texture.h"
#include "Platform/Models/ModelAnimator.h"
#include "Platform/Scene/SceneObject.h"

namespace qd {

static std::vector<Ref<Material>> MakeMaterials(const Model& model) {
    std::vector<Ref<Texture>> textures;
    for (const Image& image : model.Images) {
        textures.push_back(New<PixelTexture>(image, MipMaps::MADE));
        textures.back()->SetWrap(TextureWrap::REPEAT);
    }
    std::vector<Ref<Material>> materials;
    for (const Model::Material& look : model.Materials) {
        if (!look.File.empty()) {
            Ref<Material> shared(dynamic_cast<Material*>(Assets::LoadNow(look.File, MATERIAL_KIND).Get()));
            if (!shared) Console::Problem(FillPlaceholders("There is no material {0} for a model.", look.File));
            materials.push_back(shared ? shared : New<Material>("TexturedMesh"));
            continue;
        }
        Ref<Shader> shader = Shader::Find(look.Shader);
        const auto& material = materials.emplace_back(New<Material>(shader ? shader : Shader::Find("TexturedMesh")));
        material->SetName(look.Name);
        material->Set("_Color", look.Tint);
        for (const auto& [name, image] : {std::pair("_MainTex", look.MainImage), {"_BumpMap", look.BumpImage},
                 {"_SpecMap", look.ShineImage}, {"_GlowTex", look.GlowImage}})
            if (image != Model::NONE) material->Set(name, textures[static_cast<size_t>(image)]);
        if (look.ShowsBack) material->Set("_Cull", 0.0f);
        if (look.IsTransparent) {
            material->Set("_AlphaSrcBlend", 5.0f);
            material->Set("_AlphaDstBlend", 10.0f);
            material->Set("_ZWrite", 0.0f);
        }
    }
    return materials;
}

static Ref<Mesh> MakeMesh(const Model::Part& part, const Model::Skin* skin) {
    auto mesh = New<Mesh>();
    mesh->SetShape(MeshShape::TRIANGLES);
    mesh->SetVertices(std::span<const ModelVertex>(part.Vertices));
    mesh->SetTriangles(part.Triangles);
    mesh->CalculateBounds();
    if (skin) mesh->SetBindPoses(skin->BindPoses);
    return mesh;
}

Ref<SceneObject> MakeTemplate(const Model& model) {
    const auto materials = MakeMaterials(model);
    const bool hasOneRoot = std::ranges::count(model.Nodes, Model::NONE, &Model::Node::Parent) == 1;
    const Ref<SceneObject> top = hasOneRoot ? nullptr : New<SceneObject>(SceneObject::Outside(), "Model");
    std::vector<Ref<SceneObject>> objects;
    for (const Model::Node& node : model.Nodes) {
        const auto& object = objects.emplace_back(New<SceneObject>(SceneObject::Outside(), node.Name));
        object->SetLocalPosition(node.Position);
        object->SetLocalRotation(node.Rotation);
        object->SetLocalScale(node.Scale);
        if (node.Parent != Model::NONE)
            object->SetParent(objects[static_cast<size_t>(node.Parent)].Get(), Keep::LOCAL_PLACE);
        else if (top) object->SetParent(top.Get(), Keep::LOCAL_PLACE);
    }
    for (size_t i = 0; i < objects.size(); ++i) {
        const Model::Node& node = model.Nodes[i];
        if (node.Shape == Model::NONE) continue;
        const Model::Skin* skin = node.Skin == Model::NONE ? nullptr : &model.Skins[static_cast<size_t>(node.Skin)];
        for (const Model::Part& part : model.Shapes[static_cast<size_t>(node.Shape)].Parts) {
            MeshRenderer& renderer = skin ? objects[i]->Add<SkinnedMeshRenderer>() : objects[i]->Add<MeshRenderer>();
            renderer.SetMesh(MakeMesh(part, skin));
            renderer.SetMaterial(part.Material == Model::NONE ? New<Material>("TexturedMesh")
                                                              : materials[static_cast<size_t>(part.Material)]);
            if (!skin) continue;
            std::vector<WeakRef<SceneObject>> bones;
            for (int bone : skin->Bones) bones.emplace_back(objects[static_cast<size_t>(bone)]);
            static_cast<SkinnedMeshRenderer&>(renderer).SetBones(std::move(bones));
        }
    }
    const Ref<SceneObject>& root = top ? top : objects.front();
    if (!model.Clips.empty()) {
        auto clips = New<ModelClips>();
        clips->List = model.Clips;
        root->Add<ModelAnimator>().SetModel(clips, {objects.begin(), objects.end()});
    }
    return root;
}

const AssetKind MODEL_KIND{"model", {".glb", ".fbx"},
    [](std::string bytes, std::string& problem) -> Ref<ZelObject> { return Model::Read(bytes, &problem); },
    [](ZelObject& read) -> Ref<ZelObject> { return MakeTemplate(static_cast<Model&>(read)); },
    []() -> Ref<ZelObject> { return MakeTemplate(*Model::Placeholder()); },
    [](const ZelObject& asset) {
        size_t bytes = 0;
        for (const MeshRenderer* renderer :
            static_cast<const SceneObject&>(asset).GetAllInSubtree<MeshRenderer>(Inactive::INCLUDE))
            if (const Ref<Mesh>& mesh = renderer->GetMesh())
                bytes += mesh->VertexCount() * sizeof(ModelVertex) + mesh->Triangles().size_bytes();
        return bytes;
    },
    [](const ZelObject& read) {
        std::vector<AssetNeed> needs;
        for (const Model::Material& look : static_cast<const Model&>(read).Materials)
            if (!look.File.empty()) needs.push_back({look.File, &MATERIAL_KIND});
        return needs;
    }};

}  // namespace qd
