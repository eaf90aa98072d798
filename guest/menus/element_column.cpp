/*
 * Stacks its elements from one fixed corner, placing and ticking them anew in each update, and
 * deletes them with itself.
 */
#include "guest/menus/element_column.h"

#include "guest/display/text_object.h"
#include "guest/kernel/heap.h"

constexpr Constant<f32> kPlace{0x8039CDC4};
constexpr u32 kDistance = 8;

GUEST_FUNCTION(800928C0, ElementColumn::destroy)
void* ElementColumn::destroy(s32 flag) {
    // The elements go before the array that holds their pointers.
    for (u32 i : times(count)) delete_node(elements[i]);
    game_delete(elements);
    return FrameworkObject::destroy(flag);
}

GUEST_FUNCTION(80092A40, ElementColumn::update)
void ElementColumn::update() {
    for (u32 i : times(count)) {
        DrawObject* element = elements[i];
        // Element 3 stands 24 below the first.
        element->set_position(kPlace, kPlace + f32(kDistance * i));
        element->tick();
    }
}

GUEST_FUNCTION(800929D0, TextObject::destroy)
