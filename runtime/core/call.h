#pragma once

#include "memory.h"

#include <cstring>
#include <iterator>
#include <tuple>
#include <utility>

// Calls through guest addresses.
//
// Game functions are C++ functions and call each other as such. Where the game calls through a table, a function
// pointer or a pointer to member, the arguments pass in the guest registers: integers and addresses from r3,
// floats from f1, small records by value in the next words, results back the same way. GUEST_FUNCTION makes the
// function that takes them out again and enters it in the function table.

struct Ctx {
    u32 r[32];
    f64 f[32];
};

extern Ctx cpu;  // the running guest thread's; r1 is its stack pointer

using GuestFunction = void (*)(Ctx*);

// The guest address of a function, and the slot of the virtual table that held it, if one did.
struct Target {
    Target(Address function_, Address table_ = 0, u32 slot_ = 0) : function(function_), table(table_), slot(slot_) {}

    Address function;
    Address table;
    u32 slot;
};

// Calls the function. An address without one ends the program with exit code 2.
inline void dispatch(Ctx* ctx, Target target);

struct FunctionEntry {
    FunctionEntry(Address address, GuestFunction function, const char* name);

    Address address;
    GuestFunction function;
    const char* name;
    FunctionEntry* next;
};

const FunctionEntry* function_named(const char* name);  // null when there is none
const FunctionEntry* function_at(Address address);
void register_function(Address address, GuestFunction function, const char* name);  // at run time

// Passing values in registers.

template<class T> constexpr bool kInFloat = std::is_floating_point_v<Native<T>>;
template<class T> constexpr u32 kWords = std::is_pointer_v<T> ? 1 : (sizeof(T) + 3) / 4;

struct RegisterCursor {
    static constexpr u32 kRegisterWords = 8;  // r3 to r10; further words lie on the stack, above the two of its head

    Ctx* ctx;
    u32 word = 3, real = 1;

    be_u32& stack_word() { return at<be_u32>(ctx->r[1] + 8)[word++ - 3 - kRegisterWords]; }
    u32 take_word() { return word < 3 + kRegisterWords ? ctx->r[word++] : u32(stack_word()); }
    void put_word(u32 value) {
        if (word < 3 + kRegisterWords) ctx->r[word++] = value;
        else stack_word() = value;
    }

    template<class T> T take() {
        if constexpr (std::is_pointer_v<T>) {
            return at<std::remove_pointer_t<T>>(take_word());
        } else if constexpr (std::is_reference_v<T>) {
            return *at<std::remove_reference_t<T>>(take_word());
        } else if constexpr (kInFloat<T>) {
            return T(ctx->f[real++]);
        } else if constexpr (sizeof(T) <= 4 && (std::is_integral_v<T> || std::is_enum_v<T>)) {
            return T(take_word());
        } else {
            static_assert(std::is_trivially_copyable_v<T> && !std::is_integral_v<T> && sizeof(T) <= 16);
            u32 words[kWords<T>];
            for (u32& w : words) w = byte_swap(take_word());
            T value;
            std::memcpy(&value, words, sizeof(T));
            return value;
        }
    }

    template<class T> void put(const std::type_identity_t<T>& value) {
        if constexpr (std::is_pointer_v<T>) {
            put_word(address_of(value));
        } else if constexpr (std::is_reference_v<T>) {
            put_word(address_of(&value));
        } else if constexpr (kInFloat<T>) {
            ctx->f[real++] = value;
        } else if constexpr (sizeof(T) <= 4 && (std::is_integral_v<T> || std::is_enum_v<T>)) {
            put_word(u32(value));
        } else {
            static_assert(std::is_trivially_copyable_v<T> && !std::is_integral_v<T> && sizeof(T) <= 16);
            u32 words[kWords<T>] = {};
            std::memcpy(words, &value, sizeof(T));
            for (u32 w : words) put_word(byte_swap(w));
        }
    }
};

template<class R, class... A> inline R call_address(Target target, std::type_identity_t<A>... arguments) {
    constexpr u32 words = (0 + ... + (kInFloat<A> ? 0 : kWords<A>));
    constexpr u32 stack = words <= RegisterCursor::kRegisterWords ? 0 : (8 + (words - 8) * 4 + 15) & ~15u;
    cpu.r[1] -= stack;
    [[maybe_unused]] RegisterCursor out{&cpu};
    (out.put<A>(arguments), ...);
    dispatch(&cpu, target);
    cpu.r[1] += stack;
    if constexpr (!std::is_void_v<R>) return RegisterCursor{&cpu}.take<R>();
}

namespace detail {

// A large result, or one with a constructor, such as a text, is built where the hidden first argument says.
template<class R> constexpr bool kBuiltInPlace = false;
template<class R>
requires std::is_class_v<R>
constexpr bool kBuiltInPlace<R> = !std::is_trivially_copyable_v<R> || sizeof(R) > 16;

template<class R, class... A, class F> inline void enter(Ctx* ctx, F&& function) {
    [[maybe_unused]] RegisterCursor in{ctx};
    void* place = nullptr;
    if constexpr (kBuiltInPlace<R>) place = in.take<void*>();
    std::tuple<A...> arguments{in.take<A>()...};
    if constexpr (kBuiltInPlace<R>) ::new (place) R(std::apply(function, arguments));
    else if constexpr (std::is_void_v<R>) std::apply(function, arguments);
    else RegisterCursor{ctx}.put<R>(std::apply(function, arguments));
}

template<auto function> struct Entry;
template<class R, class... A, R (*function)(A...)> struct Entry<function> {
    static void call(Ctx* ctx) { enter<R, A...>(ctx, function); }
};
template<class R, class C, class... A, R (C::*function)(A...)> struct Entry<function> {
    static void call(Ctx* ctx) {
        enter<R, C*, A...>(ctx, [](C* self, A... arguments) -> R { return (self->*function)(arguments...); });
    }
};
template<class R, class C, class... A, R (C::*function)(A...) const> struct Entry<function> {
    static void call(Ctx* ctx) {
        enter<R, C*, A...>(ctx, [](C* self, A... arguments) -> R { return (self->*function)(arguments...); });
    }
};

}  // namespace detail

// GUEST_FUNCTION(8003BF70, FormationEnemyA::init) stands before the definition of a function that has a guest entry
// address. Several addresses may lead to one function.
#define GUEST_FUNCTION(address, ...)                                       \
    void f_##address(Ctx* ctx) { detail::Entry<&__VA_ARGS__>::call(ctx); } \
    static FunctionEntry entry_##address{0x##address, f_##address, #__VA_ARGS__};

// A virtual function: its place in the table, and its signature without the object.
template<u32 offset, class Signature> struct Slot;
template<u32 offset_, class R, class... A> struct Slot<offset_, R(A...)> {
    static constexpr u32 offset = offset_;
    static Address find_function(Address table) { return Constant<u32>{table + offset}; }
    static R call(Address table, void* self, A... arguments) {
        return call_address<R, void*, A...>({find_function(table), table, offset}, self, arguments...);
    }
};

// The head of everything that has a virtual table. Classes list their slots in a nested struct vt:
//     struct vt : TaskNode::vt { using set_position = Slot<28, void(Vec2)>; };
//     model->call<DrawObject::vt::set_position>(place);
struct Object {
    be_u32 vtable;

    template<class S, class... A> decltype(auto) call(A&&... arguments) {
        return S::call(vtable, this, std::forward<A>(arguments)...);
    }
};

// A pointer to member function, as the game's data holds it.
struct Member {
    be_s32 this_offset;
    be_s32 table_offset;  // negative: function is its address; else it says where in the object the table pointer is
    be_u32 function;

    explicit operator bool() const { return function != 0 || table_offset > 0; }
    bool operator==(const Member& other) const { return std::memcmp(this, &other, sizeof *this) == 0; }

    template<class R = void, class... A> R call(void* object, A... arguments) const {
        u8* self = static_cast<u8*>(object) + this_offset;
        Target target{function};
        if (table_offset >= 0) {
            Address table = *reinterpret_cast<be_u32*>(self + function);
            target = {*at<be_u32>(table + table_offset), table, u32(table_offset)};
        }
        return call_address<R, void*, A...>(target, self, arguments...);
    }
};
static_assert(sizeof(Member) == 12);

// The function table: one word for each word of the game's code, and a short list for what lies elsewhere.

constexpr Address kCodeStart = 0x80004000, kCodeEnd = 0x80230320;
extern GuestFunction function_table[(kCodeEnd - kCodeStart) / 4];
void dispatch_elsewhere(Ctx* ctx, Address function, Address table, u32 slot);

inline void dispatch(Ctx* ctx, Target target) {
    u32 index = std::rotr(target.function - kCodeStart, 2);  // an odd address becomes a large index
    if (index < std::size(function_table) && function_table[index]) [[likely]]
        return function_table[index](ctx);
    dispatch_elsewhere(ctx, target.function, target.table, target.slot);
    asm volatile("");  // keeps this a call and no jump, or the caller would be missing in the message
}
