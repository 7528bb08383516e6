// The database engine takes itself apart at exit in an order that leak detection doesn't survive.
extern "C" const char *__asan_default_options();
extern "C" const char *__asan_default_options() { return "detect_leaks=0"; }
