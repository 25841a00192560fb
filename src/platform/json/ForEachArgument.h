#pragma once

// FOR_EACH_ARGUMENT(MACRO, a, b, c) is MACRO(a) MACRO(b) MACRO(c), for up to some 300 arguments: the preprocessor reads
// the text again once for every nested REREAD, and each reading turns one more argument over.
#define FOR_EACH_ARGUMENT(macro, ...) __VA_OPT__(REREAD_ARGUMENTS(FOR_THIS_ARGUMENT(macro, __VA_ARGS__)))
#define FOR_THIS_ARGUMENT(macro, first, ...) macro(first) __VA_OPT__(FOR_NEXT_ARGUMENT NO_ARGUMENTS(macro, __VA_ARGS__))
#define FOR_NEXT_ARGUMENT() FOR_THIS_ARGUMENT
#define NO_ARGUMENTS ()

#define REREAD_ARGUMENTS(...) REREAD_4(REREAD_4(REREAD_4(REREAD_4(__VA_ARGS__))))
#define REREAD_4(...) REREAD_3(REREAD_3(REREAD_3(REREAD_3(__VA_ARGS__))))
#define REREAD_3(...) REREAD_2(REREAD_2(REREAD_2(REREAD_2(__VA_ARGS__))))
#define REREAD_2(...) REREAD_1(REREAD_1(REREAD_1(REREAD_1(__VA_ARGS__))))
#define REREAD_1(...) __VA_ARGS__
