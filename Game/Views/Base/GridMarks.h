#pragma once
#include "Lib/Core/Math/IsoCartXForms.h"
#include "Platform/Base/Disposable.h"
#include "Platform/Graphics/QuadWriter.h"
#include "Platform/Scene/SceneObject.h"
#include <map>

namespace qd {

// Marks on the ground of a base. They show which building is selected, whether there is room for a building that the
// player is moving, and where objects without a picture are. Main thread.
class GridMarks : public Disposable {
public:
    enum Kind { PLACE, CHOSEN, FREE, UNPOWERED, TAKEN, HINT, POWERED_CELL };
    struct Mark {
        std::array<Vector2, 4> Corners;  // left, top, bottom, right
        Kind Is;
        Color32 Color = {};
    };
    // An area of the ground that a script of the server marks.
    struct Hint {
        Vector2 Cell, Size;
        Color32 Color;
    };
    // All marked areas, by the name of the mark. Call `GameView::RequestRefresh` after a change.
    static inline std::map<std::string, Hint, std::less<>> Hints;
    GridMarks(const IsoCartXForms& iso, SceneObject& scene);
    void Dispose() override;
    void Show(std::vector<Mark> marks);
    void Update(float dt);
private:
    void Draw();
    void DrawGrid(SpriteWriter& writer) const;
    const IsoCartXForms mIso;
    const Ref<SceneObject> mRoot;
    const Ref<Mesh> mGround = New<Mesh>(), mFront = New<Mesh>();  // below the buildings, and above them
    std::vector<Mark> mMarks;
    bool mHasChosen = false;
    float mTime = 0;
};

}  // namespace qd
