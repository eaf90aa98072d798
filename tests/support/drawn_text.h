#pragma once

#include "guest/app/draw_commands.h"
#include "guest/display/glyph_rows.h"

#include <string>
#include <vector>

// What the letters in a draw command buffer say: each is known by its place in the font's picture, and stands where it
// is on the screen, in cells of its size. A cell without a letter is an underscore.
class DrawnText {
public:
    explicit DrawnText(DrawCommandBuffer& buffer) {
        for (u32 i = 0; i < buffer.count; ++i) {
            commands.push_back(*reinterpret_cast<DrawCommand*>(buffer.index[i].record + 1));
            put(commands.back());
        }
    }

    std::vector<DrawCommand> commands;
    std::string text;  // lines end with a slash

private:
    static char letter(const DrawCommand& command) {
        u32 width = u32(command.size.x), height = u32(command.size.y);
        u32 column = u32(command.source.x) / width, y = u32(command.source.y);
        if (command.texture == 18) {
            u32 top = width == 24 ? 0 : 96;
            return char(wide_glyph_rows.get()[(y - top) / height][column]);
        }
        bool large = width == 16;
        Table<Ptr<const char>> rows{large ? 0x802462B0 : 0x80246258};
        return rows[(y - (large ? 24 : 0)) / height][column];
    }

    void put(const DrawCommand& command) {
        Vec2 start = commands.front().position;
        s32 column = s32((command.position.x - start.x) / (command.size.x * command.scale.x));
        s32 line = s32((command.position.y - start.y) / (command.size.y * command.scale.y));
        for (; lines < line; ++lines) text += '/', length = 0;
        for (; length < column; ++length) text += '_';
        text += letter(command);
        ++length;
    }

    s32 lines = 0, length = 0;  // a frame that isn't finished may begin with its last letter
};
