#include "runtime/audio/variables.h"

#include <algorithm>

s32 ScoreCommons::random_between(s32 one, s32 other) {
    return std::uniform_int_distribution<s32>(std::min(one, other), std::max(one, other))(random);
}

bool is_comparison(u8 calculation) { return calculation >= Command::kIsEqual && calculation <= Command::kIsOther; }

bool compare(u8 calculation, s32 value, s32 operand) {
    switch (calculation) {
    case Command::kIsEqual: return value == operand;
    case Command::kIsAtLeast: return value >= operand;
    case Command::kIsMore: return value > operand;
    case Command::kIsAtMost: return value <= operand;
    case Command::kIsLess: return value < operand;
    default: return value != operand;
    }
}

s32 calculate(u8 calculation, s32 value, s32 operand, ScoreCommons& commons) {
    switch (calculation) {
    case Command::kSet: return operand;
    case Command::kAdd: return value + operand;
    case Command::kSubtract: return value - operand;
    case Command::kMultiply: return value * operand;
    case Command::kDivide: return operand ? value / operand : value;
    case Command::kShift: return operand >= 0 ? value << std::min(operand, 15) : value >> std::min(-operand, 15);
    case Command::kRandomUpTo: return commons.random_between(0, operand);
    case Command::kAnd: return value & operand;
    case Command::kOr: return value | operand;
    case Command::kXor: return value ^ operand;
    case Command::kNot: return ~operand;
    case Command::kModulo: return operand ? value % operand : value;
    default: return value;
    }
}
