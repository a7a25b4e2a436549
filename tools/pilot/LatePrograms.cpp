#include "engine/core/Log.h"
#include "engine/picture/Device.h"
#include <dlfcn.h>

// A software renderer compiles a shader program when it is first used, and again when it is first used with other render targets, blending, vertex streams or
// kinds of textures. This halts the game, so tests and rehearsals report it as an error if it happens in play. OpenGL doesn't report it

static std::string DescribeDrawn()
{
	const DrawCall *const call = Device::GetDrawn();
	if (call == nullptr) return "something that is no draw call";
	return Text("material \"", call->m_Material->GetPath(), "\" with shader \"", call->m_Material->GetShader()->GetPath(), "\" and ", call->m_NumLamps,
		" lamps on mesh \"", call->m_Mesh->GetPath(), "\"");
}

/// Mesa calls this function for each piece of code that it compiles. The compiler has a function of the same name, but this one is found first, and then calls
/// the compiler's: see CMakeLists.txt
extern "C" void *LLVMModuleCreateWithNameInContext(const char *inName, void *inContext)
{
	// The pieces that set up triangles are small. Mesa keeps only the last 64 of them, so it may compile them again at any time
	const bool isLong = !std::string_view(inName).starts_with("setup");
	if (isLong && Device::sWatchesPrograms && Device::HasAllPrograms()) Log::Error("A shader program was compiled in play, which halts the game, for ", DescribeDrawn());

	Dl_info caller{ };
	dladdr(__builtin_return_address(0), &caller);
	void *const original = dlsym(dlopen(caller.dli_fname, RTLD_NOW | RTLD_NOLOAD), __func__);
	return reinterpret_cast<decltype(&LLVMModuleCreateWithNameInContext)>(original)(inName, inContext);
}
