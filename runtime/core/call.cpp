#include "call.h"

#include "call_stack.h"
#include "log.h"

#include <algorithm>
#include <cstdio>
#include <cstdlib>
#include <unordered_map>

GuestFunction function_table[(kCodeEnd - kCodeStart) / 4];

namespace {

FunctionEntry* first_entry;

auto& elsewhere() {
    static std::unordered_map<Address, GuestFunction> functions;
    return functions;
}

}  // namespace

FunctionEntry::FunctionEntry(Address address_, GuestFunction function_, const char* name_)
    : address(address_), function(function_), name(name_), next(std::exchange(first_entry, this)) {
    bool in_table = address >= kCodeStart && address < kCodeEnd;
    GuestFunction& place = in_table ? function_table[(address - kCodeStart) / 4] : elsewhere()[address];
    if (place) {
        std::fprintf(stderr, "%08X is taken, %s needs another address\n", address, name);
        std::abort();
    }
    place = function;
}

const FunctionEntry* function_named(const char* name) {
    for (const FunctionEntry* e = first_entry; e; e = e->next)
        if (std::strcmp(e->name, name) == 0) return e;
    return nullptr;
}

const FunctionEntry* function_at(Address address) {
    for (const FunctionEntry* e = first_entry; e; e = e->next)
        if (e->address == address) return e;
    return nullptr;
}

void register_function(Address address, GuestFunction function, const char* name) {
    new FunctionEntry(address, function, name);  // lives as long as the table
}

// The function whose code holds the address: none returns between its start and there.
static const FunctionEntry* function_around(Address address) {
    constexpr u32 kReturn = 0x4E800020;
    const FunctionEntry* below = nullptr;
    for (const FunctionEntry* e = first_entry; e; e = e->next)
        if (e->address <= address && (!below || e->address > below->address)) below = e;
    if (!below || below->address < kCodeStart || address >= kCodeEnd) return nullptr;
    bool has_ended = std::any_of(at<be_u32>(below->address), at<be_u32>(address & ~3u),
                                 [](u32 instruction) { return instruction == kReturn || instruction == 0; });
    return has_ended ? nullptr : below;
}

void dispatch_elsewhere(Ctx* ctx, Address function, Address table, u32 slot) {
    if (auto found = elsewhere().find(function); found != elsewhere().end()) return found->second(ctx);

    char place[80] = "";
    if (table) std::snprintf(place, sizeof place, ", slot %u of the table at %08X", slot, table);
    const FunctionEntry* around = function_around(function);
    fail(kNoFunction, "[dispatch] no function at %08X%s%s%s, called by %s", function, around ? ", inside " : "",
         around ? around->name : "", place, call_stack().callers.c_str());
}
