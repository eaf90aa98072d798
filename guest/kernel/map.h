#pragma once

#include "guest/kernel/strings.h"
#include "runtime/core/loops.h"

// The game's ordered map: a red-black tree of nodes from the heap. Each key occurs once; texts are ordered by their
// bytes, a prefix first. A map lies in guest memory, because its nodes lead back to it.
//     for (auto& [key, value] : map)

struct MapLink {
    Ptr<MapLink> left, right;
    be_u32 parent_and_colour;  // bit 0: red

    MapLink* parent() const { return at<MapLink>(parent_and_colour & ~1u); }
    MapLink* next() const;  // in key order; after the last one the end mark
};
void map_link(MapLink* end, MapLink* parent, Ptr<MapLink>& place, MapLink* node);

template<class Key, class Value> struct GuestMap {
    static constexpr bool kTextKeys = std::is_same_v<Key, GameString>;
    using KeyValue = std::conditional_t<kTextKeys, std::string_view, Native<Key>>;

    struct Entry {
        Key key;
        Value value;
    };
    struct Node : MapLink {
        Entry entry;
    };
    struct Iterator {
        MapLink* link;
        Entry& operator*() const { return static_cast<Node*>(link)->entry; }
        void operator++() {
            link = link->next();
            irq_check();
        }
        bool operator!=(const Iterator& end) const { return link != end.link; }
    };

    GuestMap() { construct(); }
    ~GuestMap() { destroy(-1); }
    GuestMap(const GuestMap&) = delete;
    GuestMap& operator=(const GuestMap&) = delete;

    void construct() {
        static_assert(offsetof(Node, entry) == 12 && offsetof(GuestMap, first) == (kTextKeys ? 12 : 8));
        count = 0, root = nullptr, first = end_mark();
    }
    void* destroy(s32 flag) {
        clear();
        if (flag > 0) game_delete(this);
        return this;
    }

    u32 size() const { return count; }
    bool empty() const { return count == 0; }
    Iterator begin() const { return {first}; }
    Iterator end() const { return {end_mark()}; }

    Value* find(KeyValue key) const {  // null when it isn't there
        for (MapLink* link = root; link;) {
            Entry& entry = static_cast<Node*>(link)->entry;
            if (key < KeyValue(entry.key)) link = link->left;
            else if (KeyValue(entry.key) < key) link = link->right;
            else return &entry.value;
        }
        return nullptr;
    }

    Value& operator[](KeyValue key) {  // with a new, empty value when it wasn't there
        if (Value* value = find(key)) return *value;
        MapLink* parent = end_mark();
        Ptr<MapLink>* place = &root;
        while (*place) {
            parent = *place;
            place = key < KeyValue(static_cast<Node*>(parent)->entry.key) ? &parent->left : &parent->right;
        }
        Node* node = ::new (game_new(sizeof(Node))) Node{{}, {Key(key), Value{}}};
        if (place == &end_mark()->left || place == &first->left) first = node;
        map_link(end_mark(), parent, *place, node);
        ++count;
        return node->entry.value;
    }

    void clear() {
        remove(root);
        construct();
    }

private:
    struct Nothing {};

    // The end mark is the link whose left is the root: only that much of it exists.
    MapLink* end_mark() const { return reinterpret_cast<MapLink*>(const_cast<Ptr<MapLink>*>(&root)); }

    static void remove(MapLink* link) {
        if (!link) return;
        remove(link->left);
        remove(link->right);
        static_cast<Node*>(link)->entry.~Entry();
        game_delete(link);
    }

    be_u32 count;
    Ptr<MapLink> root;
    [[no_unique_address]] std::conditional_t<kTextKeys, be_u32, Nothing> unused;
    Ptr<MapLink> first;
};
