/*
 * Keeps the sectors in a map by index, each with a weak reference to its parent, and finds routes
 * by comparing the chains of parents that `Up` collects. The map holds the strong references, so a
 * chain's plain pointers are valid only until the tree changes. `Set` refuses a parent that would
 * close a loop, since `Up` would then never end.
 */
#include "Game/Controllers/Base/Events/SectorConnections.h"

namespace qd {

EventSectorLinkData* SectorConnections::Find(int index) const {
    const auto found = mLinks.find(index);
    return found == mLinks.end() ? nullptr : found->second.Get();
}

std::vector<SectorConnections::Link> SectorConnections::All() const {
    std::vector<Link> all;
    for (const auto& [index, link] : mLinks) all.push_back(link);
    return all;
}

std::pair<SectorConnections::Link, bool> SectorConnections::FindOrAdd(int index) {
    // An unknown index gets an empty reference here. It must be filled before the loop below,
    // which reads every entry.
    Link& link = mLinks[index];
    if (link) return {link, false};
    link = New<EventSectorLinkData>();
    link->Id = index;
    // If this sector was removed before, the sectors below it get their parent back.
    for (const auto& [other, orphan] : mLinks)
        if (orphan->ParentId == index && !orphan->Parent) orphan->Parent = link.Get();
    return {link, true};
}

SectorConnections::Chain SectorConnections::Up(int index) const {
    Chain chain;
    for (const EventSectorLinkData* link = Find(index); link; link = link->Parent.Get()) chain.push_back(link);
    return chain;
}

SectorConnections::Change SectorConnections::Set(int index, int parentIndex, EventSectorWarpingMode mode) {
    Change change;
    const auto [link, isNew] = FindOrAdd(index);
    if (isNew) change.Added = link;
    // Must be read before the parent is added: `FindOrAdd(parentIndex)` may already connect this
    // sector, because its new `ParentId` is set by then, and `HasNewParent` would stay false.
    const Link before = link->Parent.Hold();
    link->ParentId = parentIndex;
    link->WarpingMode = mode;
    Link parent;
    if (parentIndex >= 0) {
        const auto [above, isParentNew] = FindOrAdd(parentIndex);
        if (isParentNew) change.AddedParent = above;
        // The chain starts with the parent itself, so this also refuses a sector as its own
        // parent. `ParentId` keeps the refused index.
        if (!std::ranges::count(Up(parentIndex), link.Get())) parent = above;
    }
    change.HasNewParent = before.Get() != parent.Get();
    link->Parent = parent.Get();
    return change;
}

SectorConnections::Link SectorConnections::Remove(int index) {
    const auto found = mLinks.find(index);
    if (found == mLinks.end()) return nullptr;
    const Link removed = found->second;
    mLinks.erase(found);
    removed->Parent = nullptr;
    // `ParentId` stays as it is, so that `FindOrAdd` can connect these sectors again.
    for (const auto& [other, link] : mLinks)
        if (link->Parent.Get() == removed.Get()) link->Parent = nullptr;
    return removed;
}

std::optional<int> SectorConnections::WarpPath(int from, int to) const {
    const Chain start = Up(from), end = Up(to);
    if (!start.empty() && !end.empty() && start[0] == end[0])
        return start[0]->WarpingMode == EventSectorWarpingMode::DISABLE ? std::optional<int>() : 0;
    // The route leads up the tree from both sectors, and meets at the first sector that is above both.
    const auto meeting = std::ranges::find_if(
        end, [&](const auto* link) { return std::ranges::count(start, link) > 0; });
    Chain path(end.begin(), meeting);
    for (const EventSectorLinkData* link : start) {
        path.push_back(link);
        if (meeting != end.end() && link == *meeting) break;
    }
    if (!std::ranges::all_of(path, &EventSectorLinkData::LetsPass)) return {};
    // The meeting sector must let ships pass but isn't counted. With 3 and 4 both below 1, the
    // path is 4, 3, 1 and the result 2. Without a meeting sector all count: from 3 below 1 to a
    // separate 5 gives 3.
    return static_cast<int>(path.size()) - (meeting != end.end() ? 1 : 0);
}

bool SectorConnections::CanFly(int from, int to) const {
    const Chain start = Up(from), end = Up(to);
    const auto inside = std::ranges::find_if(
        end, [&](const auto* link) { return std::ranges::count(start, link) > 0; });
    return std::none_of(end.begin(), inside, [](const auto* link) { return link->LockState == 1; });
}

bool SectorConnections::CanMoveFromHome(int index) const {
    const Chain chain = Up(index);
    // An unknown sector has an empty chain, for which `none_of` alone would be true.
    return !chain.empty() && std::ranges::none_of(chain, [](const auto* link) { return link->LockState == 1; });
}

}  // namespace qd
