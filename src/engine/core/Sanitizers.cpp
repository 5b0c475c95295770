#ifdef __SANITIZE_ADDRESS__
// The sanitizer guesses where a loaded library, such as the graphics driver, keeps its thread-local data. When that lies
// 16 bytes into a page it guesses wrong, and the leak checker crashes at the end of the program.
extern "C" const char* __asan_default_options() { return "intercept_tls_get_addr=0"; }
#endif
