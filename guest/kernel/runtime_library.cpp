#include "guest/kernel/runtime_library.h"

#include <cstring>
#include <utility>
#include <vector>

namespace {

struct BaseRecord;

struct TypeRecord {
    Ptr<const char> name;
    Ptr<BaseRecord> bases;  // ended by a record without a type; null when there are none
};

struct BaseRecord {
    Ptr<TypeRecord> type;
    be_s32 offset;
};

struct TableHead {
    Ptr<TypeRecord> type;
    be_s32 to_whole;  // from the part of the object that has this table to the whole object
};

template<class T> bool is_there(const Ptr<T>& pointer) { return memory_contains(pointer.address, sizeof(T)); }

// Files of the game that were compiled apart have records of their own for the same class.
bool same_class(const TypeRecord* a, const TypeRecord* b) {
    constexpr u32 kLongest = 128;
    if (a == b) return true;
    return memory_contains(a->name.address, kLongest) && memory_contains(b->name.address, kLongest) && *a->name &&
           std::strncmp(a->name, b->name, kLongest) == 0;
}

struct Search {
    const TypeRecord* target;
    u32 steps = 200;  // no class has that many bases; a damaged record ends here

    u8* find(const Ptr<TypeRecord>& type, u8* part) {
        if (!is_there(type) || steps == 0) return nullptr;
        --steps;
        if (same_class(type, target)) return part;
        for (BaseRecord* base = type->bases;
             steps && base && memory_contains(address_of(base), sizeof *base) && base->type; ++base)
            if (u8* found = find(base->type, part + base->offset)) return found;
        return nullptr;
    }
};

std::vector<std::function<void()>>& program_end() {
    static std::vector<std::function<void()>> actions;
    return actions;
}

}  // namespace

void* cast_to(Object* object, Address type) {
    if (!object || !memory_contains(object->vtable, sizeof(TableHead)) || !memory_contains(type, sizeof(TypeRecord)))
        return nullptr;
    auto* head = at<TableHead>(object->vtable);
    return Search{at<TypeRecord>(type)}.find(head->type, reinterpret_cast<u8*>(object) + head->to_whole);
}

void at_program_end(std::function<void()> action) { program_end().push_back(std::move(action)); }

void destroy_global_objects() {
    while (!program_end().empty()) {
        auto action = std::move(program_end().back());
        program_end().pop_back();
        action();
    }
}
