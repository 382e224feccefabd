// Names on maps. They lie below what they belong to, or above it where something else is in their way. Where two would
// cover each other, or the display one of them, the less important one waits until there is room; what it belongs to is
// still seen.
#pragma once
#include "Lib/Engine/Graphics/Fx/FxHandle.h"
#include "Lib/Engine/Graphics/GfxText.h"
#include <functional>

namespace qd {

class MapLabels;

// A name with a smaller line below it. It keeps its size on the screen.
class MapLabel : public Disposable {
public:
    // Who gets a name first where there is little room. Other players' fleets need free space around their names, so in
    // a crowd only some have one, enemies first. What the player looks at comes before all others.
    enum Importance { FLEET, FOE, PLACE, WORLD, OWN, CHOSEN };
    explicit MapLabel(MapLabels& labels);
    void Dispose() override;
    // Placeholders in the texts follow the values of the container. The second text may be empty.
    void SetTexts(std::string_view name, std::string_view second, Context* context);
    void SetColors(Color32 name, Color32 second);
    // Cuts names that are longer than this; 0: none. What the player looks at keeps its whole name, if there is room
    // for it.
    void SetMostWidth(float width) { mMostWidth = width; }
    void SetSign(std::string_view effect);  // a picture before the name; empty: none
    void SetImportance(Importance value) { mImportance = value; }
    void SetVisible(bool value) { mIsVisible = value; }
    void SetHasRoom() { mHasRoom = true; }  // the caller has found a free place for it
    // `top` is the middle of its upper edge, `unit` the size of an interface unit there, and `picture` the one to which
    // it belongs, if there is one.
    void SetPlace(const Vector2& top, float unit, const Rect& picture = {});
    bool IsSeen() const { return mName.Shown > 0; }
    Rect NameArea() { return mName.Area(); }

private:
    friend class MapLabels;
    struct Line {
        Ref<GfxText> Text;
        float Height, Shown = 0;  // its opacity, from 0 to 1
        bool HasRoom = false, IsBold = false;
        std::string Measured = {};
        float Width = 0;  // of that text, in units of the interface
        Rect Area();
        void Show(float part);
    };
    void Fade(Line& line, float step) const;
    Vector2 SignPlace();
    void ShowSign();
    void PutLines();
    WeakRef<MapLabels> mLabels;
    Line mName, mSecond;
    std::string mSignName;
    FxHandle mSign;
    Importance mImportance = PLACE;
    Vector2 mTop{};
    Rect mPicture;
    float mUnit = 1, mMostWidth = 0;
    bool mIsVisible = true, mIsAbove = false, mHasRoom = false, mIsTooLong = false;
    int mRoundsAbove = 0, mRests = 0;  // both in rounds of `MapLabels::FindRoom`
};

// All names of a view, which owns and updates this.
class MapLabels : public Disposable {
public:
    void Dispose() override;
    void Update(float dt);
    void SetDetails(bool areShown) { mHasDetails = areShown; }  // false from far away, where fleets have no names
    void SetSeen(const Rect& area) { mSeen = area; }  // the part of the map in the picture: names outside need no room
    const Rect& Seen() const { return mSeen; }
    void SetQuiet(bool areFaint) { mIsQuiet = areFaint; }      // makes all names faint but that of the selected object
    std::function<void(std::vector<Rect>& areas)> AddCovered;  // adds areas that the display covers; may be empty
    // adds the areas of routes, which hide names but no pictures; may be empty
    std::function<void(std::vector<Rect>& areas)> AddRoutes;
    void AddPlaces(std::vector<Rect>& areas) const;  // adds the areas of names of bases and worlds that are seen
    // The lines that can be read now, and where their letters are.
    void ForAllRead(const std::function<void(std::string_view text, const Rect& letters)>& use);
private:
    friend class MapLabel;
    void FindRoom();
    bool IsFree(const Rect& area) const;
    bool HasRoom(const MapLabel& label, MapLabel::Line& line) const;
    void ChooseSide(MapLabel& label) const;
    bool FindRoomForName(MapLabel& label) const;
    std::vector<MapLabel*> mAll;  // labels leave this list when they are disposed
    std::vector<Rect> mTaken;
    std::vector<const MapLabel*> mPictures;  // labels whose pictures are seen
    Rect mSeen{-1e9f, -1e9f, 2e9f, 2e9f};
    float mWait = 0;
    bool mHasDetails = true, mIsQuiet = false;
};

}  // namespace qd
