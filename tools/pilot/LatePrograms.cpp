#include "engine/core/Log.h"
#include "engine/picture/Device.h"
#include <dlfcn.h>

// A software renderer compiles a program when it is first drawn with, and again for each new way to use it: other targets, blending, vertex streams,
// kinds of pictures. In play that halts the game, so it is an error in tests and rehearsals. OpenGL doesn't tell of it

static std::string DescribeDrawn()
{
	const DrawCall *const call = Device::GetDrawn();
	if (call == nullptr) return "something that is no draw call";
	return Text("material \"", call->m_Material->GetPath(), "\" with shader \"", call->m_Material->GetShader()->GetPath(), "\" and ", call->m_NumLamps,
		" lamps on mesh \"", call->m_Mesh->GetPath(), "\"");
}

/// Mesa calls it for each piece that it compiles. This one comes before the compiler's own: see CMakeLists.txt
extern "C" void *LLVMModuleCreateWithNameInContext(const char *inName, void *inContext)
{
	// Those for triangles are small, and it keeps only the last 64 of them
	const bool isLong = !std::string_view(inName).starts_with("setup");
	if (isLong && Device::sWatchesPrograms && Device::HasAllPrograms()) Log::Error("A shader program was compiled in play, which halts the game, for ", DescribeDrawn());

	Dl_info caller{ };
	dladdr(__builtin_return_address(0), &caller);
	void *const original = dlsym(dlopen(caller.dli_fname, RTLD_NOW | RTLD_NOLOAD), __func__);
	return reinterpret_cast<decltype(&LLVMModuleCreateWithNameInContext)>(original)(inName, inContext);
}
