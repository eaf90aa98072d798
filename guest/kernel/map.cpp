/*
 * Walks and balances a red-black tree without knowing its keys: the caller finds the empty place,
 * and map_link hangs the node there and repairs the colours. The parent's address shares a word
 * with the colour. The root's parent is the end mark, whose left is the root, so rotations and
 * walks need no case for the root.
 */
#include "guest/kernel/map.h"

namespace {

bool is_red(MapLink* link) { return link && link->parent_and_colour & 1; }
void paint(MapLink* link, bool red) { link->parent_and_colour = (link->parent_and_colour & ~1u) | u32(red); }
void set_parent(MapLink* link, MapLink* parent) {
    link->parent_and_colour = address_of(parent) | (link->parent_and_colour & 1);
}

// Lifts a child into its parent's place; the child's inner subtree moves over to the parent.
void lift(MapLink* child) {
    MapLink *parent = child->parent(), *above = parent->parent();
    bool was_left = parent->left == child;
    // A reference to the slot, not a copy: its subtree must move to the parent before the parent
    // is stored in it.
    Ptr<MapLink>& inner = was_left ? child->right : child->left;
    (was_left ? parent->left : parent->right) = inner;
    if (inner) set_parent(inner, parent);
    (above->left == parent ? above->left : above->right) = child;
    set_parent(child, above);
    inner = parent;
    set_parent(parent, child);
}

}  // namespace

MapLink* MapLink::next() const {
    if (MapLink* link = right) {
        while (link->left) link = link->left;
        return link;
    }
    // Climbs until it leaves a left side. From the greatest key that is the root itself, so the
    // end mark is returned.
    const MapLink* link = this;
    while (link->parent()->left != link) link = link->parent();
    return link->parent();
}

void map_link(MapLink* end, MapLink* parent, Ptr<MapLink>& place, MapLink* node) {
    place = node;
    node->left = node->right = nullptr;
    // Starts red, so the number of black links on each path stays the same and only two reds in a
    // row need repair.
    node->parent_and_colour = address_of(parent) | 1;
    while (node != end->left && is_red(node->parent())) {
        parent = node->parent();
        MapLink* grandparent = parent->parent();  // there is one: the root is black
        bool on_left = grandparent->left == parent;
        MapLink* uncle = on_left ? grandparent->right : grandparent->left;
        if (is_red(uncle)) {
            paint(parent, false);
            paint(uncle, false);
            paint(grandparent, true);
            node = grandparent;
            continue;
        }
        // Keys 10, 30, 20: 20 is left of 30, which is right of 10. 20 is lifted over 30, then over
        // 10, and ends black with two red children.
        if ((parent->left == node) != on_left) {
            lift(node);
            parent = node;
        }
        lift(parent);
        paint(parent, false);
        paint(grandparent, true);
        break;
    }
    paint(end->left, false);
}
