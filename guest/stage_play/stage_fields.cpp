#include "guest/app/video_system.h"
#include "guest/input/input_handlers.h"
#include "guest/kernel/mt_random.h"
#include "guest/platform/gx.h"
#include "guest/scenes/first_scene.h"
#include "guest/stage_play/play_stage.h"
#include "guest/stage_play/stage_points.h"

// Functions that do no more than read or change a field. The game's own code does that itself; the executable's tables
// could ask for them.

namespace {

template<class T> struct OwnerOf;
template<class C, class T> struct OwnerOf<T C::*> { using type = C; };
template<auto field> using Owner = typename OwnerOf<decltype(field)>::type;

template<auto field> auto value_of(Owner<field>* object) {
    return Native<std::remove_reference_t<decltype(object->*field)>>(object->*field);
}
template<auto field> auto* place_of(Owner<field>* object) { return &(object->*field); }
template<auto field, class T> void store(Owner<field>* object, T value) { object->*field = value; }
template<auto field, s32 by> void change(Owner<field>* object) { object->*field += by; }

void mark_player_lost(PlayStage* stage) { stage->player_lost = 1; }
void take_cleared_stage(PlayStage* stage) {
    if (stage->cleared_stages != 0) stage->cleared_stages -= 1;
}
u32 is_no_journey(PlayStage* stage) { return stage->play_mode != kJourney; }
void set_tint(PlayStage* stage, const Rgba& colour) { stage->overlay->set_colour(colour); }
void seed_random(PlayStage* stage, u32 seed) { stage->random->seed(seed); }
void append_player(PlayStage* stage, TaskNode* object) { stage->players->append(object); }

void load_texture(VideoSystem* video, u32 slot, const char* path) {
    video->load_texture_file(slot, path, kGXTlutRGB5A3);
}
void start_at_stage(be_u32* setup, u32 stage) { setup[0] = 0, setup[1] = stage, setup[2] = 0, setup[3] = 0; }
void set_image(ImageRect* image, u32 texture, s32 x, s32 y, s32 width, s32 height) {
    *image = {texture, x, y, width, height, 0, 0, 0};
}

}  // namespace

GUEST_FUNCTION(8007A2E0, value_of<&PlayStage::gauge_row>)
GUEST_FUNCTION(8007A560, value_of<&PlayStage::script>)
GUEST_FUNCTION(8007A550, value_of<&PlayStage::enemy_spawner>)
GUEST_FUNCTION(8007B1B0, value_of<&PlayStage::random>)
GUEST_FUNCTION(8007A4B0, value_of<&PlayStage::scroll_step>)
GUEST_FUNCTION(80077600, value_of<&PlayStage::map_variant>)
GUEST_FUNCTION(80075FB0, value_of<&FirstScene::recording>)
GUEST_FUNCTION(8007A2F0, place_of<&PlayStage::view_top>)
GUEST_FUNCTION(8007AC40, place_of<&PlayStage::end_requested>)
GUEST_FUNCTION(80074470, place_of<&FrameworkObject::children>)

GUEST_FUNCTION(8007B070, value_of<&PlayStage::large_objects>)
GUEST_FUNCTION(8007B050, change<&PlayStage::large_objects, 1>)
GUEST_FUNCTION(8007B060, change<&PlayStage::large_objects, -1>)
GUEST_FUNCTION(8007B080, value_of<&PlayStage::items>)
GUEST_FUNCTION(8007B090, change<&PlayStage::items, 1>)
GUEST_FUNCTION(8007B0D0, value_of<&PlayStage::event_word>)
GUEST_FUNCTION(8007B0E0, store<&PlayStage::event_word, s32>)
GUEST_FUNCTION(8007AC70, store<&PlayStage::end_requested, u8>)
GUEST_FUNCTION(8007AFF0, mark_player_lost)
GUEST_FUNCTION(80074480, value_of<&PlayStage::cleared_stages>)
GUEST_FUNCTION(80074490, take_cleared_stage)

GUEST_FUNCTION(80076080, is_no_journey)
GUEST_FUNCTION(800765E0, set_tint)
GUEST_FUNCTION(8007B1A0, seed_random)
GUEST_FUNCTION(8007A090, append_player)

GUEST_FUNCTION(80074170, load_texture)
GUEST_FUNCTION(80075FC0, start_at_stage)
GUEST_FUNCTION(80075FE0, set_image)
GUEST_FUNCTION(80076060, GuestVector<GuestVector<StagePoint>>::operator[])
GUEST_FUNCTION(80076070, GuestVector<StagePoint>::operator[])
GUEST_FUNCTION(80076020, InputHandler::destroy)
GUEST_FUNCTION(800741A0, FrameworkObject::destroy)
