#include "Platform/Models/Model.h"
#include "Tests/Support/Fuzz.h"

namespace qd {

FUZZ(ReadModel) {
    const Ref<Model> model = Model::Read({reinterpret_cast<const char*>(bytes.data()), bytes.size()});
    if (!model) return;
    for (const Model::Shape& shape : model->Shapes)
        for (const Model::Part& part : shape.Parts)
            for (uint32_t index : part.Triangles) ASSERT_LT(index, part.Vertices.size());
    for (size_t i = 0; i < model->Nodes.size(); ++i) ASSERT_LT(model->Nodes[i].Parent, static_cast<int>(i));
    for (const Model::Clip& clip : model->Clips)
        for (const Model::Track& track : clip.Tracks)
            for (float part : {-1.0f, 0.0f, 0.5f, 1.0f}) track.At(clip.Length * part);
}

}  // namespace qd
