#include "sample/executable.h"

#include "runtime/core/call.h"

#include <algorithm>
#include <cstdlib>
#include <cstring>
#include <filesystem>
#include <fstream>
#include <set>
#include <sstream>

namespace {

constexpr Address kInitialisers = 0x80230320;  // called before the game's main function, by their addresses
constexpr Address kFirst = 0x80230000, kEnd = 0x803C0000;
constexpr Address kPool = 0x803B0000;  // texts and lists that only need to be somewhere

struct VirtualTable {
    Address base = 0, type = 0;
    s32 offset = 0;
    std::map<u32, std::string> slots;
    std::string where;
};

class Image {
public:
    void read(const std::filesystem::path& path, const std::map<std::string, Bytes>& made) {
        std::ifstream file(path);
        std::string line;
        for (int number = 1; std::getline(file, line); ++number) {
            where = path.filename().string() + ":" + std::to_string(number);
            take_line(line, made);
        }
        table = nullptr;
    }

    void write(const std::string& path) {
        for (auto& [address, t] : tables) put_table(address, t);
        where = "initialisers";
        std::sort(initialisers.begin(), initialisers.end());
        for (std::size_t i = 0; i < initialisers.size(); ++i)
            put(Address(kInitialisers + 4 * i), be_u32(initialisers[i]));
        put(Address(kInitialisers + 4 * initialisers.size()), be_u32(0));

        be_u32 header[64] = {};
        u32 size = kEnd - kFirst;
        header[7] = sizeof header;         // file offset of the first data section
        header[18 + 7] = kFirst;
        header[36 + 7] = size;
        header[56] = 0x80004000;           // entry point
        Bytes file(sizeof header + size);
        std::memcpy(file.data(), header, sizeof header);
        std::copy(bytes.begin(), bytes.end(), file.begin() + sizeof header);
        write_file(path, file);
    }

private:
    [[noreturn]] void error(const std::string& what) { fail(where + ": " + what); }

    Address address(const std::string& text) {
        char* end;
        unsigned long value = std::strtoul(text.c_str(), &end, 16);
        if (*end || text.size() != 8) error("'" + text + "' is no guest address");
        return Address(value);
    }

    Address function(const std::string& name) {
        if (const FunctionEntry* entry = function_named(name.c_str())) return entry->address;
        error("no function is called " + name);
    }

    void put_bytes(Address at, const void* data, std::size_t size) {
        if (at < kFirst || at + size > kEnd) error("outside the executable");
        const std::string* here = &*places.insert(where).first;
        for (std::size_t i = 0; i < size; ++i) {
            const std::string*& owner = owners[at - kFirst + i];
            if (owner) error("overlaps " + *owner);
            owner = here;
        }
        std::copy_n(static_cast<const unsigned char*>(data), size, bytes.data() + (at - kFirst));
    }
    template<class T> void put(Address at, const T& value) { put_bytes(at, &value, sizeof value); }

    Address put_in_pool(const void* data, std::size_t size) {
        Address place = pool;
        put_bytes(place, data, size);
        pool = Address(pool + size + 3) & ~3u;
        return place;
    }

    std::string quoted(std::istream& in) {
        std::string text;
        char c;
        if (!(in >> c) || c != '"') error("a text in double quotes belongs here");
        while (in.get(c) && c != '"') {
            if (c == '\\' && in.get(c)) c = c == 'n' ? '\n' : c == 't' ? '\t' : c == 'r' ? '\r' : c;
            text += c;
        }
        return text;
    }

    // The addresses of texts, each of which has its terminator, and a null.
    void put_texts(Address at, const std::string& texts) {
        Address place = put_in_pool(texts.data(), texts.size());
        for (std::size_t start = 0; start < texts.size(); start = texts.find('\0', start) + 1, at += 4) {
            put(at, be_u32(u32(place + start)));
        }
        put(at, be_u32(0));
    }

    Address text_in_pool(std::istream& in) {
        std::string text = quoted(in);
        return put_in_pool(text.c_str(), text.size() + 1);
    }

    // Among words, a text stands for its address.
    template<class T> void put_numbers(Address at, std::istream& in) {
        for (std::string word; in >> std::ws && in.peek() != '#' && in.peek() != EOF; at += sizeof(T)) {
            if (std::is_same_v<T, u32> && in.peek() == '"') {
                put(at, be_u32(text_in_pool(in)));
                continue;
            }
            in >> word;
            char* end;
            const char* text = word.c_str();
            T value = std::is_floating_point_v<T> ? T(std::strtod(text, &end)) : T(std::strtoll(text, &end, 0));
            if (*end) error("'" + word + "' is no number");
            put(at, Big<T>(value));
        }
    }

    void take_line(const std::string& line, const std::map<std::string, Bytes>& made) {
        std::istringstream in(line);
        std::string kind, word;
        if (!(in >> kind) || kind[0] == '#') return;
        if (line[0] == ' ') {
            if (!table || !(in >> word)) error("a slot outside a table");
            table->slots[u32(std::strtoul(kind.c_str(), nullptr, 10))] = word;
            return;
        }
        table = nullptr;
        if (kind == "initialiser") {
            in >> word;
            initialisers.push_back(function(word));
            return;
        }
        if (!(in >> word)) error("an address is missing");
        Address at = address(word);
        if (kind == "table") return take_table(at, in);
        if (kind == "type") return take_type(at, in);
        if (kind == "member") {
            in >> word;
            put(at, Member{0, -1, function(word)});
        } else if (kind == "text") {
            std::string text = quoted(in);
            put_bytes(at, text.c_str(), text.size() + 1);
        } else if (kind == "pointer") {
            put(at, be_u32(text_in_pool(in)));
        } else if (kind == "data" || kind == "texts") {
            in >> word;
            auto found = made.find(word);
            if (found == made.end()) error("nothing makes " + word);
            const Bytes& bytes = found->second;
            if (kind == "data") put_bytes(at, bytes.data(), bytes.size());
            else put_texts(at, std::string(bytes.begin(), bytes.end()));
        }
        else if (kind == "f32") put_numbers<f32>(at, in);
        else if (kind == "f64") put_numbers<f64>(at, in);
        else if (kind == "u8") put_numbers<u8>(at, in);
        else if (kind == "u16") put_numbers<u16>(at, in);
        else if (kind == "u32") put_numbers<u32>(at, in);
        else error("unknown kind " + kind);
    }

    void take_table(Address at, std::istream& in) {
        if (tables.count(at)) error("the table is there already, from " + tables[at].where);
        table = &tables[at];
        table->where = where;
        for (std::string word; in >> word && word[0] != '#';) {
            std::string value;
            if (!(in >> value)) error("a value is missing after " + word);
            if (word == "base") table->base = address(value);
            else if (word == "type") table->type = address(value);
            else if (word == "offset") table->offset = std::atoi(value.c_str());
            else error("unknown word " + word);
        }
    }

    // The record of a class for __dynamic_cast: its name and its bases with their offsets.
    void take_type(Address at, std::istream& in) {
        std::string name, word;
        in >> name;
        std::vector<be_u32> bases;
        while (in >> word && word[0] != '#') {
            auto plus = word.find('+');
            bases.push_back(address(word.substr(0, plus)));
            bases.push_back(plus == std::string::npos ? 0u : u32(std::atoi(word.c_str() + plus + 1)));
        }
        put(at, be_u32(put_in_pool(name.c_str(), name.size() + 1)));
        Address list = 0;
        if (!bases.empty()) {
            bases.push_back(0);
            list = put_in_pool(bases.data(), bases.size() * 4);
        }
        put(at + 4, be_u32(list));
    }

    // A table starts as its base's; its own slots replace or follow.
    std::map<u32, std::string> all_slots(const VirtualTable& t) {
        std::map<u32, std::string> slots = t.slots;
        where = t.where;
        if (t.base && !tables.count(t.base)) error("its base is no table");
        if (t.base) slots.merge(all_slots(tables[t.base]));
        return slots;
    }

    void put_table(Address at, const VirtualTable& t) {
        auto slots = all_slots(t);
        where = t.where;
        put(at, be_u32(t.type));
        put(at + 4, be_s32(t.offset));
        for (auto& [slot, name] : slots) put(at + slot, be_u32(function(name)));
    }

    Bytes bytes = Bytes(kEnd - kFirst);
    std::vector<const std::string*> owners = std::vector<const std::string*>(kEnd - kFirst);  // of each byte
    std::set<std::string> places;
    std::map<Address, VirtualTable> tables;
    std::vector<Address> initialisers;
    VirtualTable* table = nullptr;
    Address pool = kPool;
    std::string where;
};

}  // namespace

void build_executable(const std::string& folder, const std::map<std::string, Bytes>& made, const std::string& output) {
    std::vector<std::filesystem::path> paths;
    for (auto& entry : std::filesystem::directory_iterator(folder)) paths.push_back(entry.path());
    std::sort(paths.begin(), paths.end());
    Image image;
    for (auto& path : paths) image.read(path, made);
    image.write(output);
}
