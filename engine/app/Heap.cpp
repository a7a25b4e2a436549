#include <cstdlib>
#ifdef __GLIBC__
#include <malloc.h>

/// A load reads many files of a few megabytes. By default each would get fresh pages from the system, and their first touch costs more than the reading
static bool KeepFreedMemory()
{
	static constexpr int cMegabyte = 1 << 20;
	mallopt(M_MMAP_THRESHOLD, 16 * cMegabyte);
	mallopt(M_TRIM_THRESHOLD, 64 * cMegabyte);
	mallopt(M_TOP_PAD, 4 * cMegabyte);
	return true;
}
static const bool sKeepsFreedMemory = KeepFreedMemory();
#endif
