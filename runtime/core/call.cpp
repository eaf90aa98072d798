#include "call.h"

#include "log.h"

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

const FunctionEntry* functions() { return first_entry; }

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

void dispatch_elsewhere(Ctx* ctx, Address target) {
    if (auto found = elsewhere().find(target); found != elsewhere().end()) return found->second(ctx);

    const FunctionEntry* below = nullptr;
    for (const FunctionEntry* e = first_entry; e; e = e->next)
        if (e->address <= target && (!below || e->address > below->address)) below = e;
    fail(kNoFunction, "[dispatch] no function at %08X (inside %s) lr=%08X", target, below ? below->name : "?", ctx->lr);
}
