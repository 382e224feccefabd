// Names on maps. Where two would cover each other, the less important one waits until there is room; what it belongs to is still seen.
#pragma once
#include "Lib/Engine/Graphics/GfxText.h"

namespace qd {

class MapLabels;

// A name with a smaller line below it. It keeps its size on the screen.
class MapLabel : public Disposable {
public:
    enum Importance { PLACE, FLEET, WORLD, OWN };
    explicit MapLabel(MapLabels& labels);
    void Dispose() override;
    // Texts with places to fill in follow the container. The second one may be empty.
    void SetTexts(std::string_view name, std::string_view second, Context* context);
    void SetColors(Color32 name, Color32 second);
    void SetImportance(Importance value) { mImportance = value; }
    void SetVisible(bool value) { mIsVisible = value; }
    void SetPlace(const Vector2& top, float unit);      // its upper middle; what one unit of the interface is there
    bool IsSeen() const { return mName.Shown > 0; }

private:
    friend class MapLabels;
    struct Line {
        Ref<GfxText> Text;
        float Height, Shown = 0;                        // how much of it is seen
        bool HasRoom = false;
        Rect Area() const;
    };
    void Fade(Line& line, float step) const;
    WeakRef<MapLabels> mLabels;
    Line mName, mSecond;
    Importance mImportance = PLACE;
    Vector2 mTop{};
    float mUnit = 1;
    bool mIsVisible = true;
};

// All of a view: a job of it.
class MapLabels : public Disposable {
public:
    void Dispose() override;
    void Update(float dt);
    void SetDetails(bool areShown) { mHasDetails = areShown; }  // from far away, only worlds and what is the player's have names
private:
    friend class MapLabel;
    void FindRoom();
    std::vector<MapLabel*> mAll;                        // they leave when they are disposed
    std::vector<Rect> mTaken;
    float mWait = 0;
    bool mHasDetails = true;
};

}  // namespace qd
