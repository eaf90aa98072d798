/*
 * The places of the displays are built from constants and written to fixed guest addresses, where
 * they are shared.
 */
#include "guest/stage_play/display_places.h"

namespace {

constexpr Constant<f32> kZero{0x8039CB78}, kMargin{0x8039CBCC}, kLivesY{0x8039CBD0};
constexpr Constant<f32> kScoreX{0x8039CBD4}, kHighScoreLabelX{0x8039CBD8}, kHighScoreX{0x8039CBDC};
constexpr Constant<f32> kStageLabelX{0x8039CBE0}, kStageLabelWidth{0x8039CBE4};

constexpr Global<Vec2> unused_place{0x8039A7F8}, unused_place_b{0x8039A828};

}  // namespace

// Has to run before a display is placed, since the places get their values here. kMargin is the
// height of the whole top row and also the left edge of the score label and the lives.
static void stage_play_static_init() {
    unused_place = {kMargin, kZero};
    score_label_place = {kMargin, kMargin};
    score_place = {kScoreX, kMargin};
    high_score_label_place = {kHighScoreLabelX, kMargin};
    high_score_place = {kHighScoreX, kMargin};
    stage_label_place = {kStageLabelX, kMargin};
    unused_place_b = {kStageLabelWidth + kStageLabelX, kMargin + kZero};
    lives_place = {kMargin, kLivesY};
}
GUEST_FUNCTION(8007C400, stage_play_static_init)
