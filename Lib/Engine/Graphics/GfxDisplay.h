#pragma once
#include "Platform/Base/Disposable.h"
#include "Platform/Math/Shapes.h"

namespace qd {

class Context;

// A picture in the game, as an entity uses it.
class GfxDisplay : public Disposable {
public:
    virtual void SetPosition(const Vector2& position) = 0;
    virtual Vector2 HotSpot() const { return {}; }      // the point of it that lies at its place
    virtual Vector2 Size() const = 0;                   // none: it takes that of its entity
    virtual void SetSize(const Vector2& size) = 0;
    virtual void SetVisible(bool visible) = 0;
    virtual void SetContext(Context*) {}                // the container whose values it shows
    virtual bool IsLoaded() const { return true; }
};

}  // namespace qd
