#include "sample/files.h"

namespace {

// The game's messages; their order is their number. After the key comes a column for a font of wide letters, which the
// sample doesn't have.
constexpr char kMessages[] = R"(
; The options, each with what it does: 0
music_volume     - "How loud the music plays."
effects_volume   - "How loud everything else is."
music_test       - "Left, right: choose a piece of music.\nSpace (pad: A) plays it, X (B) stops."
effects_test     - "Left, right: choose a sound.\nSpace (pad: A) plays it."
level_0          - "For a first flight: few bullets."
level_1          - "You can shoot the bullets down."
level_2          - "The way the game is meant to be."
level_3          - "Enemies fire a lot."
level_4          - "Enemies fire as soon as they see\nyou, and they see you at once."
lives            - "How many ships you have."
; 10
extra_lives      - "Scores that bring you another ship."
name             - "Space (A) begins, adds. X (B) erases.\nLeft/right choose. Enter (Start) ends."
adjust           - "The size of the picture, and the\nplaces of the score and the gauge."
buttons          - "Rapid fire: open the bright name, and\npress a button there. Space (A) opens."
defaults         - "Puts these options back to what\nthey were at first."
back             - "Space (pad: A): back to the title."
; Questions: 16
recording_full   - "This flight is too long to be\nrecorded any further.\nEnd it here?"
leave_play       - "End this flight? After a no,\nEnter (pad: Start) flies on."
leave_replay     - "Stop watching?"
yes              - "Yes"
no               - "No"
no_room          - "There is no room for this flight.\nDelete another one first."
delete_play      - "Delete the flight in place %d?"
save_play        - "Save this flight in place %d?"
replace_play     - "Replace the flight in place %d?"
leave_unsaved    - "Leave without saving this flight?"
; The online rankings: 26
send_score       - "Send this score\nto the online ranking?"
sending          - "Sending your score"
see_ranking      - "Look at the online ranking?"
fetching         - "Fetching the ranking"
connecting       - "Connecting"
; 31
read_error       - "The game's files can't be read.\nClose the game and check its folder."
; The five ships, by name and by what they can do: 32
ship_0           - "Comet"
ship_1           - "Lamp"
ship_2           - "Thorn"
ship_3           - "Convoy"
ship_4           - "Needle"
ship_0_parts     - "Missiles and a straight beam.\nA good ship for a first flight.\nShoot: X (pad: B). Power: space (A)."
ship_1_parts     - "Walls of light, and missiles\nthat fall and rise.\nShoot: X (pad: B). Power: space (A)."
ship_2_parts     - "Fires forward and back.\n\nShoot: X (pad: B). Power: space (A)."
ship_3_parts     - "Takes more helpers along\nthan the others.\nShoot: X (pad: B). Power: space (A)."
ship_4_parts     - "Fires three ways at once,\nand its missiles burst.\nShoot: X (pad: B). Power: space (A)."
; Online errors: 42
error_number     - "Error "
error_name       - "This name can't be used."
error_login      - "The online service didn't let you in."
error_answer     - "The online service doesn't answer.\nPlease try again later."
error_closed     - "The online service is closed for now."
error_busy       - "Too many players want to connect.\nPlease try again later."
error_ended      - "The online service has ended."
error_offline    - "The online rankings aren't available."
error_version    - "This game is too old\nfor the online service."
error_unknown    - "Something went wrong\nwith the connection."
error_request    - "The online ranking can't be read."
error_network    - "There is no network connection."
error_console    - "The connection couldn't be set up."
; Before going online, in three languages each time: 55
online           - "The online rankings need a\nconnection to the network."
online_es        - "Los rankings en linea necesitan\nuna conexion a la red."
online_fr        - "Les classements en ligne ont besoin\nd'une connexion au reseau."
no_saves         - "There are no online rankings\nwhile saving is off."
no_saves_es      - "No hay rankings en linea\nsin guardar los datos."
no_saves_fr      - "Pas de classements en ligne\nsans sauvegarde."
offline          - "This console doesn't go online."
offline_es       - "Esta consola no se conecta."
offline_fr       - "Cette console reste hors ligne."
)";
constexpr std::size_t kMessagesSize = 10743;

// The texts about saving, by the keys in executable/saves.txt.
constexpr char kSaveTexts[] = R"(damaged,-,"The saved data is damaged.
Delete it and start anew?"
damaged_yes,-,Delete it
damaged_no,-,Leave it
deleted,-,The damaged data has been deleted.
no_space,-,"%d more blocks are needed
to save, and there is no room."
no_files,-,There are too many files to save.
play_on,-,Play on
make_room,-,Make room
leave,-,Leave the game to make room?
yes,-,Yes
no,-,No
unsaved,-,Play without saving?
creating,-,Making the file
checking,-,Looking for saved data
loading,-,Loading
saving,-,Saving
error,-,"The saved data can't be reached.
Press space (pad: A) to go on."
error_access,-,"The saved data belongs
to another player.
Press space (pad: A) to go on."
error_memory,-,"The memory is damaged.
Press space (pad: A) to go on."
error_full,-,"There is no room to save.
Press space (pad: A) to go on."
error_busy,-,"The memory is busy.
Press space (pad: A) to go on."
)";
constexpr std::size_t kSaveTextsSize = 2460, kOtherSaveTextsSize = 2492;

constexpr char kParameters[] = R"(; Values of the game's play. What isn't here keeps its default.
bullet_speed = 2
falling_limit = 6
falling_limit_step = 2
gauge = speed, missile, spread, beam, helper, shield
option_limit = 6
)";

// The rankings that a new player finds, a table for each difficulty: score, name, loop, stage, ship.
std::string rankings() {
    constexpr const char* kNames[] = {"AMBER", "BIRCH", "CLOVER", "DUNE",  "EMBER",
                                      "FERN",  "GALE",  "HAZEL",  "IRIS",  "JUNE"};
    std::string lines = "// score, name, loop, stage, ship\n";
    for (int table = 1; table <= 5; ++table) {
        for (int rank = 0; rank < 10; ++rank) {
            int score = (10 - rank) * (20 + 10 * table) * 100;
            lines += std::to_string(score) + " " + kNames[(rank + 3 * table) % 10] + " 1 " +
                     std::to_string(5 - rank / 2) + " " + "CLTVN"[(rank + table) % 5] + "\n";
        }
    }
    return lines;
}

Bytes filled(Bytes bytes, std::size_t size) {
    if (bytes.size() > size)
        fail(std::to_string(bytes.size()) + " bytes of texts don't fit into " + std::to_string(size));
    bytes.resize(size);
    return bytes;
}

}  // namespace

void make_texts(GameFiles& files) {
    files.data("messages", filled(line_bytes(kMessages), kMessagesSize));
    Bytes save_texts = pack_huffman(pack_lz(text_bytes(kSaveTexts)));
    files.data("save_texts", filled(save_texts, kSaveTextsSize));
    files.data("other_save_texts", filled(save_texts, kOtherSaveTextsSize));
    files.add(2, "parameters.txt", line_bytes(kParameters));
    files.add(2, "rankings.txt", line_bytes(rankings()));
}
