#pragma once
#include "Platform/Math/Shapes.h"
#include "Platform/Scene/Component.h"

namespace qd {

// A box in its object's coordinates, such as the size of a model, or the area of a widget that reacts to touches.
class BoxCollider : public Component {
    DESCRIBED(BoxCollider, Component)
    FIELD(Vector3, m_Center);
    FIELD(Vector3, m_Size);
    DESCRIBED_END
public:
    virtual Bounds LocalBounds() const { return {m_Center, m_Size * 0.5f}; }
    Vector3 Center() const { return LocalBounds().Center; }
    Vector3 Size() const { return LocalBounds().Size(); }
    void SetCenter(const Vector3& value) { m_Center = value; }
    void SetSize(const Vector3& value) { m_Size = value; }
protected:
    bool HasSize() const { return m_Size != Vector3(0); }
};

}  // namespace qd
