#pragma once

#include "guest/app/draw_commands.h"
#include "guest/kernel/vector.h"
#include "guest/object_framework/simple_object.h"

struct RectObject;

// The silhouettes are lines of pieces. What these look like is in the game's data, their places are filled in at its
// start.
struct StringPiece {
    be_s32 x, y, width, height;  // in the texture; no width: the end
    Vec2i place;                 // in its line, in units of two pixels
};
struct StringLine {
    Ptr<StringPiece> pieces;  // null: the end
    Vec2 place;               // in the map
    be_u32 flags;             // DrawFlags
};
static_assert(sizeof(StringPiece) == 24 && sizeof(StringLine) == 16);

// The end of the scenery: the screen turns white, the map's layers go black and vanish, and the black silhouettes that
// are left of them fly apart.
struct StringSpriteObject : SimpleObject {
    static constexpr Address kTable = 0x8023E148;

    struct PieceCommand {
        DrawCommand command;  // where the piece is in the map
        Vec2 unused;
    };

    GuestVector<PieceCommand> pieces;
    Member state_function;
    Ptr<LockedList> layer_fade;
    Ptr<RectObject> flash;

    void construct(PlayStage* owner);
    void* destroy(s32 flag);

    void update();
    void state_fade();
    void state_scatter();

private:
    void add_line(const StringLine& line);
    TaskNode* make_flight(const DrawCommand& piece);
};
static_assert(sizeof(StringSpriteObject) == 204 && offsetof(StringSpriteObject, layer_fade) == 196);
