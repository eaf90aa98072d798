#include "sample/files.h"

#include <iterator>

// sample_builder SOURCE MUSIC OUTPUT: makes the sample game's folder.
int main(int argc, char** argv) {
    if (argc != 4) fail("sample_builder SOURCE MUSIC OUTPUT");
    GameFiles files;
    files.data("plain_prefixes", Bytes(std::begin(kPlainPrefixes[0]), std::end(kPlainPrefixes[1])));
    make_pictures(files);
    make_sprites(files);
    make_sounds(files, argv[2]);
    make_texts(files);
    make_stages(files);
    make_story(files);
    make_menus(files);
    make_home_menu(files);
    make_save_banner(files);
    files.write(argv[1], argv[3]);
}
