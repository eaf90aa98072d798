#include "guest/data/document.h"

#include "guest/platform/os.h"

constexpr Text kTrimmed{0x80399448};               // characters that count for nothing around a field
constexpr Table<be_u32> kTrailCounts{0x802319B0};  // by the first byte's high half
constexpr Text kOpenQuoteReport{0x8029F868}, kSourceFile{0x80399450}, kOpenQuotePanic{0x8029F880};
constexpr s32 kSourceLine = 162;

static GameString field_trim(const GameString& field) {
    u32 first = field.find_first_not_of(kTrimmed), last = field.find_last_not_of(kTrimmed);
    return first == GameString::kNotFound ? GameString() : field.substr(first, last - first + 1);
}
GUEST_FUNCTION(800C2720, field_trim)

// A character whose last bytes are missing gets 0xFF in their place.
static GameString read_text_char(TextStream& in, s32 first) {
    GameString character;
    character += char(first);
    for (u32 missing = kTrailCounts[first >> 4 & 15]; missing; --missing) character += char(in.get());
    return character;
}
GUEST_FUNCTION(800C2910, read_text_char)

GUEST_FUNCTION(800C2AA0, document_parse)
DocumentTable document_parse(const GameString& text, u32 fill) {
    DocumentTable table;
    StringVector row;
    GameString field;
    u32 width = 0;
    auto end_field = [&] {
        row.push_back(field_trim(field));
        field.clear();
    };
    auto end_row = [&] {
        width = std::max(width, row.size());
        table.push_back(row);
        row.clear();
    };

    enum { kBetweenFields, kInQuotes, kInField } state = kBetweenFields;
    s32 quote = 0;
    TextStream in(text.c_str());
    while (!in.failed) {
        s32 c = in.get();
        if (c == '\r') continue;
        if (state == kInQuotes) {
            if (c < 0) {
                OSReport(kOpenQuoteReport, table.size());
                OSPanic(kSourceFile, kSourceLine, kOpenQuotePanic);
            }
            if (c != quote) field += read_text_char(in, c);
            else if (in.peek() == quote) field += char(in.get());  // doubled, it stands for itself
            else state = kBetweenFields;
        } else if (c < 0 || c == '\n') {
            if (state == kInField || !field.empty()) end_field();
            end_row();
            state = kBetweenFields;
        } else if (c == ',') {
            end_field();
            state = kBetweenFields;
        } else if (state == kBetweenFields && (c == '"' || c == '\'')) {
            quote = c;
            state = kInQuotes;
        } else if (state == kInField || c != ' ') {
            field += read_text_char(in, c);
            state = kInField;
        }
    }
    // The text can end within a character.
    if (!field.empty()) end_field();
    if (!row.empty()) end_row();

    if (fill)
        for (StringVector& filled : table) filled.resize(width);
    return table;
}

GUEST_FUNCTION(800C3BE0, table_to_map)
void table_to_map(TextMap* map, const DocumentTable& table, u32 column) {
    for (StringVector& row : table)
        if (row.size() > std::max(column, 1u)) (*map)[row[0]] = row[column];
}
