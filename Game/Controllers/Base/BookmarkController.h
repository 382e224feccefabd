#pragma once
#include "Game/Controllers/Base/BaseObjectController.h"
#include "Platform/Base/Value.h"
#include "Platform/Math/Vector.h"

namespace qd {

// What bookmarks of places and of kinds of fleets have in common.
class BaseBookmarkController : public BaseObjectController {
public:
    std::string GetContextMenuTag() const override { return "Bookmark"; }
    void Delete();  // at once, without waiting for the server
    // Shown at once, too. A colour or name that the server tells before it has handled this is an older one.
    void SetFlag(int flag) { Set("flag", flag, Node().GetValueOrElse("flag", 0)); }
    void SetName(const std::string& name) { Set("name", name, Node().GetValueOrElse("name", "")); }
    void OnPropertySet(std::string_view name, const Value& value) override;
    bool DispatchEvent(Tokens line) override;
protected:
    virtual void Show(std::string_view name, const Value& value);
private:
    struct Change {
        std::string Name;
        Value Chosen{}, Told{};  // by the player, and by the server since then, if it has said anything
        int Receipt = 0;
    };
    void Set(std::string_view name, const Value& value, const Value& before);
    void OnReceipt();
    std::vector<Change> mChanges;  // that the server has yet to handle
};

// A place on a map that the player keeps.
class BookmarkController : public BaseBookmarkController {
    using Text = std::string_view;
public:
    void OnPropertySet(Text name, const Value& value) override;
    int MapId() const { return mMapId; }
    Vector2 Pos() const { return mPos; }  // in the map's units
    // "MAP,X,Y" as players read it; a planet, which moves on, adds ",PLANET", whatever else does ",0,ID"
    const std::string& ClientPos() const { return mClientPos; }
    int Planet() const;  // 0: it is only a place

    Event<Vector2> OnPosChanged;
private:
    static const PropertyTable<BookmarkController> PROPERTIES;
    void ResponseOnMap(int mapId);
    void ResponseOnX(int x) { MoveTo({x, mPos.y}); }
    void ResponseOnY(int y) { MoveTo({mPos.x, y}); }
    void ResponseOnClientPos(std::string place);
    void MoveTo(Vector2 pos);
    int mMapId = -1;
    Vector2 mPos{};
    std::string mClientPos;
};

// A kind of fleet that the player wants to find again. One of them is what they look for now:
// "hud.bookmarks.lastTarget", also after the next start.
class BookmarkTagController : public BaseBookmarkController {
    using Text = std::string_view;
public:
    static constexpr Text BOOKMARK_HUD_PATH = "hud.bookmarks.lastTarget";
    enum class Where { PLANET, SECTOR };  // as the server has it
    enum class IfMissing { NOTHING, ADD };

    void Dispose() override;
    void OnPropertySet(Text name, const Value& value) override;
    const std::string& Type() const { return mTypeName; }      // "objects.TYPE"
    const std::string& TagNames() const { return mTagNames; }  // "elite;ore"
    enum class Save { NO, YES };
    void SetTarget(Save save);

    // Makes the bookmark of this type, or with all of these tags, the one that they look for.
    static void SetAsTarget(Text type, Text tags, Where where, IfMissing ifMissing);
    static bool BookmarkExists(Text type, Text tags);
    static Ref<BookmarkTagController> Target();  // the one that they look for, beside the map
private:
    static const PropertyTable<BookmarkTagController> PROPERTIES;
    void Show(Text name, const Value& value) override;
    void ShowNameOfTarget() const;
    void ResponseOnType(const std::string& type);
    void OnTypeKnown(Text known);
    void LookAgain(int requestId);
    void ResponseOnTags(const std::string& tags);
    bool HasAll(const std::vector<Text>& tags) const;  // these, and no others
    static std::vector<Ref<BookmarkTagController>> All();
    std::string mTypeName, mTagNames, mAwaitedType;
    bool mIsNamed = false;                           // by the player: its type may become known later
    inline static std::string sPendingSelectedType;  // of a bookmark that was ordered, and becomes the target
};

}  // namespace qd
