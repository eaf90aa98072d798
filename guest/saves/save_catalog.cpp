/*
 * Sets up the catalogue that the save jobs share, and hands out its texts. construct unpacks one
 * of two built-in documents, first from its Huffman block and then from the LZ block inside, and
 * fills the text map from one column. add_file registers one file per call, and text looks a
 * message up by its key.
 */
#include "guest/saves/save_catalog.h"

#include "guest/platform/compression.h"
#include "guest/platform/os.h"

#include <cstring>

namespace {

constexpr Global<Ptr<const char>> file_name_format{0x803993F0};
constexpr Text kStockText{0x803993F8};

// The texts about saving: a document in a packed block in a packed block.
struct PackedDocument {
    Address address;
    u32 size;
};
constexpr PackedDocument kSaveTexts{0x8029E258, 2460}, kOtherSaveTexts{0x8029D898, 2492};

using Unpack = bool (*)(const void* block, u32 size, void* target, u32 target_size);

GameString decode_string(const GameString& packed, Unpack unpack) {
    // The unpacked size is read from the block's header, so the buffer can be made before anything
    // is unpacked.
    u32 size = compressed_size_from_header(packed.c_str(), packed.size());
    char* buffer = static_cast<char*>(game_new_array(size));
    if (!unpack(packed.c_str(), packed.size(), buffer, size)) OSReport("a built-in document is damaged");
    GameString text(buffer, size);
    game_delete_array(buffer);
    return text;
}

}  // namespace

static GameString huffman_decode_string(const GameString& packed) { return decode_string(packed, huffman_uncompress); }
GUEST_FUNCTION(800C4E60, huffman_decode_string)

static GameString lz_decode_string(const GameString& packed) { return decode_string(packed, lz_uncompress); }
GUEST_FUNCTION(800C4DA0, lz_decode_string)

GUEST_FUNCTION(800BD3B0, SaveCatalog::construct)
void SaveCatalog::construct(const void* banner_, u32 text_column, u32 variant) {
    result = 0;
    files.construct();
    std::memcpy(banner, banner_, kBannerSize);
    texts.construct();

    PackedDocument document = variant == 0 ? kSaveTexts : kOtherSaveTexts;
    GameString packed(at<char>(document.address), document.size);
    GameString text = lz_decode_string(huffman_decode_string(packed));
    // Column 0 holds the keys, so text_column 0 becomes column 1, the first with texts.
    table_to_map(&texts, document_parse(text, 1), text_column + 1);
}

GUEST_FUNCTION(800BDD40, SaveCatalog::add_file)
void SaveCatalog::add_file(u32 size, u8 permissions) {
    char name[64];
    // The number is the count before the new entry: the first file gets 0, and the order of the
    // add_file calls decides the names.
    game_sprintf(name, file_name_format.get(), files.size());
    // The second size is rounded up to a multiple of 32 bytes: 4316 becomes 4320, while 4320 stays
    // as it is.
    files.push_back({name, size, (size + 31) & ~31u, kWhole, permissions});
}

GUEST_FUNCTION(800BDA50, SaveCatalog::text)
GameString SaveCatalog::text(std::string_view key) {
    const GameString* found = texts.find(key);
    return found ? *found : GameString(kStockText);
}
