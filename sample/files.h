#pragma once

#include "runtime/core/types.h"
#include "sample/executable.h"

enum class Packing {
    kByName,   // as the game's file loader expects: LZ blocks, but plain under kPlainPrefixes
    kPlain,    // for files that are read in another way
    kHuffman,
};

constexpr char kPlainPrefixes[2][8] = {"sound/", "plain/"};

// All that the sample game's folder holds. Each maker file has one function, declared below and called in main.cpp.
struct GameFiles {
    // A file of the title's content 2 to 6. The game asks for it as "CONTENT#NAME"; folders are parted by '/'.
    void add(int content, const std::string& name, Bytes bytes, Packing packing = Packing::kByName);
    // A file of the disc, asked for by its plain path.
    void add_disc(const std::string& path, Bytes bytes);
    // Bytes that a "data" line of executable/*.txt places under this name.
    void data(const std::string& name, Bytes bytes);

    void write(const std::string& source, const std::string& output) const;

private:
    std::map<int, std::map<std::string, Bytes>> contents;
    std::map<std::string, Bytes> disc, made;
};

Bytes text_bytes(const std::string& text);  // without a terminator
Bytes line_bytes(const std::string& text);  // with the line ends of the game's files, CR LF

Bytes pack_lz(const Bytes& bytes);
Bytes pack_huffman(const Bytes& bytes);

void make_pictures(GameFiles& files);
void make_sprites(GameFiles& files);
void make_sounds(GameFiles& files, const std::string& music);  // the folder that music_builder has filled
void make_texts(GameFiles& files);
void make_stages(GameFiles& files);
void make_story(GameFiles& files);
void make_menus(GameFiles& files);
void make_home_menu(GameFiles& files);
void make_save_banner(GameFiles& files);
