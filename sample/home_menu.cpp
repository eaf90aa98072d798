#include "sample/picture.h"

// The files of the console's HOME menu. The game reads them all at its start, but draws none of them.
void make_home_menu(GameFiles& files) {
    Bytes text = text_bytes("The console's HOME menu would find its parts here.\n");
    Picture remote(16, 48);
    remote.fill(box({2, 1}, 12, 46, 4), rgb(0xF0F0F4));
    remote.fill(circle({8, 12}, 3), rgb(0x8890A0));

    files.add(3, "home/menu_en.bin", text, Packing::kByName);
    files.add(5, "home/notices_en.bin", text, Packing::kByName);
    files.add(3, "home/speaker.bin", text, Packing::kHuffman);
    files.add(3, "home/texts.bin", text, Packing::kPlain);
    files.add_disc("home/settings.txt", text);
    files.add_disc("home/notices.txt", text);
    files.add_disc("home/sounds.bin", pack_huffman(text));
    files.add_disc("home/remote.tpl", texture_file({remote}));
}
