// A small scene for tests that draw.
#pragma once
#include "Platform/Graphics/Camera.h"
#include "Platform/Graphics/QuadWriter.h"
#include "Platform/Graphics/SceneRenderer.h"
#include "Platform/Scene/World.h"
#include "Tests/Support/Pictures.h"

namespace qd {

struct PictureScene {
    PictureScene(int width, int height) : Shown(OpenTestWindow(width, height)) {}

    Camera& AddCamera(float size, float depth = 0) {
        Camera& camera = New<SceneObject>("Camera")->Add<Camera>();
        camera.SetSize(size);
        camera.SetDepth(depth);
        camera.SetNearAndFar(-1000, 1000);
        return camera;
    }
    MeshRenderer& Add(std::string_view shader, const Ref<Texture>& texture, int queue, const Vector3& position = {}) {
        auto object = New<SceneObject>("Shape");
        object->SetPosition(position);
        MeshRenderer& renderer = object->Add<MeshRenderer>();
        renderer.SetMesh(New<Mesh>());
        auto look = New<Material>(shader);
        look->Set("_MainTex", texture);
        look->SetQueue(queue);
        renderer.SetMaterial(look);
        return renderer;
    }
    MeshRenderer& AddSprite(const Rect& area, Color32 tint, int queue = 0, const Vector3& position = {},
        const Ref<Texture>& texture = nullptr) {
        MeshRenderer& renderer = Add("TexturedColorSprite", texture, queue, position);
        SpriteWriter(*renderer.GetMesh()).Add(area, {0, 0, 1, 1}, tint);
        return renderer;
    }
    void Draw() {
        Scene.RunFrame();
        Shown->Present();
    }

    Ref<Window> Shown;
    World Scene;
    Ref<SceneRenderer> Drawing = New<SceneRenderer>(Scene);
};

}  // namespace qd
