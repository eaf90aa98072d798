/*
 * Draws a model at its carrier's place plus its own offset, and puts the offset back after drawing
 * so that it doesn't add up over the frames.
 */
#include "guest/player_shots/attached_model.h"

#include "guest/object_framework/simple_object.h"

void AttachedModel::construct(SimpleObject* carrier_) {
    ModelInstance::construct(0);
    vtable = kTable;
    carrier = carrier_;
}

GUEST_FUNCTION(80030310, AttachedModel::draw)
void AttachedModel::draw() {
    Vec2 offset = get_position();
    set_position(offset + carrier->get_position());
    ModelInstance::draw();
    set_position(offset);
}

GUEST_FUNCTION(80030690, TaskNode::destroy)
