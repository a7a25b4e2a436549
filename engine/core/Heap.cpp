#include "engine/core/Heap.h"
#include <cstdlib>
#ifdef __GLIBC__
#include <malloc.h>

/// Freed memory is kept until Trim, since the first touch of fresh pages is slow. A load reads many files of a few megabytes,
/// and a software renderer takes and frees much in each frame: going to the system for that made its pictures 4 times slower
static bool KeepFreedMemory()
{
	static constexpr int cMegabyte = 1 << 20;
	mallopt(M_MMAP_THRESHOLD, 16 * cMegabyte);
	mallopt(M_TRIM_THRESHOLD, 512 * cMegabyte);
	mallopt(M_TOP_PAD, 4 * cMegabyte);
	mallopt(M_ARENA_MAX, 1);											// With one arena, the main thread can use again what the threads of a load have freed
	return true;
}
static const bool sKeepsFreedMemory = KeepFreedMemory();

void Heap::Trim() { malloc_trim(0); }
#else
void Heap::Trim() { }
#endif
