#include "guest/data/text_table.h"

#include "guest/data/tokeniser.h"
#include "guest/platform/os.h"

constexpr Text kMessageList{0x8029AEA0};  // a message a line: its key, then its text in each language
constexpr u32 kMessageListSize = 10743;
constexpr Text kMissingReport{0x8023C0E0}, kMissingText{0x803985A0}, kUnknownText{0x80398B2C};

void text_table_fill() {
    if (!messages->empty()) return;
    u32 column = 1 + text_language;
    for (GameString& line : string_list_build(kMessageList, kMessageListSize, kUtf8)) {
        StringVector tokens = tokenize_line(line, 0, kUtf8);
        if (tokens.empty() || tokens[0].empty()) continue;
        if (column < tokens.size()) {
            text_table_load(tokens[column].c_str());
        } else {
            OSReport(kMissingReport, tokens[0]);
            text_table_load(kMissingText);
        }
    }
}

GUEST_FUNCTION(8006FBA0, text_table_load)
void text_table_load(const char* text) { messages->push_back(text); }

GUEST_FUNCTION(80070050, text_get)
GameString text_get(u32 message) {
    return message < messages->size() ? messages.get()[message] : GameString(kUnknownText);
}

GUEST_FUNCTION(80083880, get_text_language)
u32 get_text_language() { return text_language; }
