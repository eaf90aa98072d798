/*
 * The game's string, vector and map are put through long random sequences of operations side by
 * side with their standard counterparts, and compared after the steps. Smaller tests pin down the
 * string's layout in memory, the conversion from UTF-8 and the end of a text stream. The long
 * tests also measure the heap's largest free block before and after; the containers live in an
 * inner scope so that their destructors have run by the second measurement. All random values come
 * from one generator.
 */
#include "guest/kernel/map.h"
#include "guest/kernel/vector.h"

#include <gtest/gtest.h>

#include <map>
#include <random>
#include <string>
#include <vector>

namespace {

// A fixed seed makes a failure come again in the next run. The tests share the sequence, so
// running one of them alone gives it other values than running them all.
std::mt19937 generator(1);
u32 random(u32 below) { return u32(generator() % below); }

std::string random_text(u32 longest) {
    std::string text(random(longest + 1), ' ');
    // Four different letters make searches succeed often. The byte 0xE4 is negative as a signed
    // char and so shows comparisons that mix up the two.
    for (char& c : text) c = "abc\xE4"[random(4)];
    return text;
}

// The largest block that the first heap can give: smaller than before means that something wasn't freed.
u32 largest_block() {
    u32 size = 0;
    // Finds the size bit by bit: each step is added if a block of that size can still be had, then
    // the step is halved, down to 32 bytes. Each block is given back at once, and a failed try
    // passes null to the free function.
    for (u32 step = kMem1Size; step >= 32; step /= 2) {
        void* block = heap_a_alloc(size + step);
        if (block) size += step;
        heap_a_free(block);
    }
    return size;
}

}  // namespace

TEST(GameString, DoesWhatAStandardStringDoes) {
    u32 free_before = largest_block();
    {
        GameString text;
        std::string model;
        for (u32 i = 0; i < 20000; ++i) {
            std::string other = random_text(14);
            // The position may equal the length, which is the last value that std::string accepts.
            // The count may run past the end and is then cut short by both.
            u32 position = random(u32(model.size()) + 1), count = random(8);
            switch (random(8)) {
            case 0:
                text = other;
                model = other;
                break;
            case 1:
                text += other;
                model += other;
                break;
            case 2:
                text.replace(position, count, other.data(), other.data() + other.size());
                model.replace(position, count, other);
                break;
            case 3:  // by a part of itself
                // The source lies in the very buffer that is being changed or replaced. The model
                // takes a copy of that part first.
                text.replace(position, count, text.begin(), text.begin() + position);
                model.replace(position, count, std::string(model, 0, position));
                break;
            case 4:
                text = text.substr(position, count);
                model = model.substr(position, count);
                break;
            case 5:
                text = text + other;
                model = model + other;
                break;
            case 6:
                text.clear();
                model.clear();
                break;
            // The cast turns the standard's npos into 0xFFFFFFFF, which find has to return when
            // there is no match.
            case 7: ASSERT_EQ(text.find(other, position), u32(model.find(other, position))); break;
            }
            // Keeps the texts short, so that they pass often between lying inside the record and
            // lying on the heap.
            if (model.size() > 60) text = text.substr(0, 3), model.resize(3);
            ASSERT_EQ(std::string(text), model);
            ASSERT_EQ(text.c_str()[model.size()], 0);
            ASSERT_EQ(GameString(text) == model, true);
        }
    }
    EXPECT_EQ(largest_block(), free_before);
}

TEST(GameString, LiesInTheRecordAsTheGameReadsIt) {
    GameString text = "0123456789";
    auto* bytes = reinterpret_cast<const char*>(&text);
    // Up to ten letters fit into the 12 bytes: the length, the letters and the closing zero. The
    // literal is in two pieces because the digits would otherwise be read as part of the \x0A.
    EXPECT_EQ(std::string(bytes, 12), std::string("\x0A"
                                                  "0123456789\0",
                                                  12));
    text += 'x';
    auto* words = reinterpret_cast<const be_u32*>(&text);
    // The eleventh letter moves the text out of the record. The top bit of the first word marks
    // this, the second word is the length and the third the address.
    EXPECT_EQ(words[0] >> 31, 1u);
    EXPECT_EQ(words[1], 11u);
    EXPECT_STREQ(at<char>(words[2]), "0123456789x");
}

TEST(GameString, BecomesWideOnlyWhenItIsUtf8) {
    struct Case {
        std::string text;
        std::u16string wide;
    };
    // One bad sequence empties the whole result: "ab" is lost as well when the character after it
    // is cut off. The character beyond U+FFFF becomes a pair, so it takes two units.
    for (const Case& c : std::vector<Case>{
             {"", u""},
             {"Ab\xC3\xA9", u"Ab\u00E9"},
             {"\xE3\x81\x82\xE3\x81\x84\xE3\x81\x86\xE3\x81\x88\xE3\x81\x8A", u"\u3042\u3044\u3046\u3048\u304A"},
             {"\xF0\x9F\x9A\x80", u"\U0001F680"},
             {"ab\xC3", u""},        // cut off
             {"a\x80z", u""},        // a byte that can't begin a character
             {"\xC0\xAF", u""},      // longer than it need be
             {"\xED\xA0\x80", u""},  // half a pair
         }) {
        WideString wide = to_wstring(c.text);
        ASSERT_EQ(std::u16string(wide.begin(), wide.end()), c.wide) << c.text;
        EXPECT_EQ(wide.c_str()[wide.size()], 0);
    }
}

TEST(TextStream, FailsOnlyAfterReadingTheEnd) {
    TextStream stream("\xE4 ");
    // Bytes come out as 0 to 255, which keeps them apart from the -1 for the end. Peeking at the
    // end returns -1 without setting failed; the next get() sets it.
    EXPECT_EQ(stream.peek(), 0xE4);
    EXPECT_EQ(stream.get(), 0xE4);
    EXPECT_EQ(stream.get(), ' ');
    EXPECT_EQ(stream.peek(), -1);
    EXPECT_FALSE(stream.failed);
    EXPECT_EQ(stream.get(), -1);
    EXPECT_TRUE(stream.failed);
}

TEST(GuestVector, KeepsItsElementsWhileItGrowsAndShrinks) {
    u32 free_before = largest_block();
    {
        GuestVector<GameString> vector;
        std::vector<std::string> model;
        for (u32 i = 0; i < 5000; ++i) {
            switch (random(8)) {
            case 0:
                if (model.empty()) break;
                // The element to add lies in the vector itself. If the vector has to grow, the new
                // element must be copied before the old storage goes.
                vector.push_back(vector[0]);
                model.push_back(model[0]);
                break;
            case 1: {
                if (model.empty()) break;
                u32 index = random(u32(model.size()));
                vector.erase(index);
                model.erase(model.begin() + index);
                break;
            }
            case 2:
                // Goes on in one case of 20, so that the vector can grow long in between. The new
                // size is larger for short vectors and smaller for long ones: 2 becomes 4, 100
                // becomes 53.
                if (random(20)) break;
                vector.resize(model.size() / 2 + 3);
                model.resize(model.size() / 2 + 3);
                break;
            default: model.push_back(random_text(20)); vector.push_back(model.back());
            }
            ASSERT_EQ(vector.size(), model.size());
        }
        GuestVector<GameString> copy = vector;
        // The copy is read after the original has been emptied, so it must own its texts.
        vector.clear();
        u32 i = 0;
        for (const GameString& text : copy) ASSERT_EQ(std::string(text), model[i++]);
        EXPECT_EQ(i, model.size());
    }
    EXPECT_EQ(largest_block(), free_before);
}

namespace {

// -> the number of black links down to any end, or a failure
u32 check_tree(const MapLink* link, const MapLink* parent) {
    if (!link) return 1;
    // The lowest bit of the parent's address holds the colour, 1 for red. parent() has to leave it
    // out.
    bool red = link->parent_and_colour & 1;
    EXPECT_EQ(link->parent(), parent);
    for (const MapLink* child : {link->left, link->right})
        EXPECT_FALSE(red && child && child->parent_and_colour & 1) << "two red links in a row";
    u32 left = check_tree(link->left, link), right = check_tree(link->right, link);
    // Equal counts on both sides at every link, along with no two reds in a row, keep the longest
    // way down within twice the shortest.
    EXPECT_EQ(left, right);
    return left + !red;
}

template<class Map, class Model> void compare(Map& map, const Model& model) {
    auto* words = reinterpret_cast<Ptr<MapLink>*>(&map);  // the count, the root
    // The map's root field itself serves as the parent of the topmost link.
    check_tree(words[1], reinterpret_cast<MapLink*>(words + 1));
    ASSERT_EQ(map.size(), model.size());
    auto next = model.begin();
    for (auto& [key, value] : map) {
        ASSERT_EQ(typename Model::key_type(key), next->first);
        ASSERT_EQ(value, next->second);
        ++next;
    }
    ASSERT_EQ(next, model.end());
}

}  // namespace

TEST(GuestMap, IsOrderedBalancedAndComplete) {
    u32 free_before = largest_block();
    {
        OnGuestStack<GuestMap<GameString, be_u32>> texts;
        OnGuestStack<GuestMap<be_s32, be_u32>> numbers;
        std::map<std::string, u32> text_model;
        std::map<s32, u32> number_model;
        for (u32 i = 0; i < 2000; ++i) {
            std::string key = random_text(12);
            (*texts)[key] = text_model[key] = i;
            // Ascending keys would turn a tree without rebalancing into a list of 500 links. After
            // them come random keys from -2000 to 1999, many of which exist already and get a new
            // value.
            s32 number = i < 500 ? s32(i) : s32(random(4000)) - 2000;  // in order first
            (*numbers)[number] = number_model[number] = i;
            if (i % 100 == 0) compare(*texts, text_model), compare(*numbers, number_model);
        }
        EXPECT_EQ(*texts->find(text_model.begin()->first), text_model.begin()->second);
        EXPECT_EQ(texts->find("not there"), nullptr);
        texts->clear();
        // An emptied map must have no elements to walk over and must still take new ones.
        EXPECT_FALSE(texts->begin() != texts->end());
        (*texts)["again"] = 1;
        EXPECT_EQ(texts->size(), 1u);
    }
    EXPECT_EQ(largest_block(), free_before);
}
