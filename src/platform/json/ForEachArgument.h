#pragma once

// FOR_EACH_ARGUMENT(MACRO, a, b, c) becomes MACRO(a) MACRO(b) MACRO(c), for up to some 300 arguments. A macro can't
// call itself, so each expansion only handles one argument, and the nested EXPAND macros have the text expanded some
// 300 times. `FOR_NEXT_ARGUMENT NO_ARGUMENTS` first becomes `FOR_NEXT_ARGUMENT ()`, which only the next expansion
// calls.
#define FOR_EACH_ARGUMENT(macro, ...) __VA_OPT__(EXPAND_ARGUMENTS(FOR_THIS_ARGUMENT(macro, __VA_ARGS__)))
#define FOR_THIS_ARGUMENT(macro, first, ...) macro(first) __VA_OPT__(FOR_NEXT_ARGUMENT NO_ARGUMENTS(macro, __VA_ARGS__))
#define FOR_NEXT_ARGUMENT() FOR_THIS_ARGUMENT
#define NO_ARGUMENTS ()

#define EXPAND_ARGUMENTS(...) EXPAND_4(EXPAND_4(EXPAND_4(EXPAND_4(__VA_ARGS__))))
#define EXPAND_4(...) EXPAND_3(EXPAND_3(EXPAND_3(EXPAND_3(__VA_ARGS__))))
#define EXPAND_3(...) EXPAND_2(EXPAND_2(EXPAND_2(EXPAND_2(__VA_ARGS__))))
#define EXPAND_2(...) EXPAND_1(EXPAND_1(EXPAND_1(EXPAND_1(__VA_ARGS__))))
#define EXPAND_1(...) __VA_ARGS__
