#include "engine/picture/DeviceParts.h"
#include "engine/core/Loading.h"
#include "engine/core/Log.h"
#include <OgreHardwareBufferManager.h>
#include <OgreLogManager.h>
#include <OgreRenderSystem.h>
#include <OgreRenderSystemCapabilities.h>
#include <OgreRenderTexture.h>
#include <OgreRenderWindow.h>
#include <OgreRoot.h>
#include <OgreSceneManager.h>
#include <OgreViewport.h>
#include <OgreWorkQueue.h>
#include <OgreHardwarePixelBuffer.h>
#include <dlfcn.h>
#include <stdexcept>
#include <utility>

// ---- Opening and closing. The library's log is dropped; the errors that it reports or throws are passed on

static Ogre::LogManager *sLog;											// Plain pointers: a program that ends without Close leaves the clean-up to the system
static Ogre::Root *sRoot;
static Ogre::RenderSystem *sSystem;
static Ogre::SceneManager *sPainter;										// Sets the state of passes
static Ogre::RenderWindow *sWindow;
static Ogre::RenderTarget *sTarget;
static bool sIsSoftware;
static void (*sFlush)();													// Null unless the renderer works in software
static int sNumFlushes;														// In the present frame
static uint32_t sNumWaitingIndices;											// Indices drawn since the last flush

/// Finds the system's flush, for which the library has no call
static void FindFlush(const char *inPlugin)
{
	void *const plugin = dlopen(inPlugin, RTLD_NOW | RTLD_NOLOAD);
	if (plugin == nullptr) return;
	sFlush = reinterpret_cast<void (*)()>(dlsym(plugin, "glFlush"));
	dlclose(plugin);
}

void Device::Open(EDialect inDialect, unsigned long inWindow, int inWidth, int inHeight, bool inWaitsForDisplay)
{
	sDialect = inDialect;
	sLog = new Ogre::LogManager;
	sLog->createLog("", true, false, true);
	sRoot = new Ogre::Root("", "", "");
	// Nothing uses its worker threads, and they would write to its log without a lock
	static_cast<Ogre::DefaultWorkQueueBase *>(sRoot->getWorkQueue())->setWorkerThreadCount(0);
	const char *const plugin = inDialect == EDialect::Desktop? OGRE_PLUGINS "/RenderSystem_GL3Plus.so" : OGRE_PLUGINS "/RenderSystem_GLES2.so";
	sRoot->loadPlugin(plugin);
	sSystem = sRoot->getAvailableRenderers().front();
	sRoot->setRenderSystem(sSystem);
	sRoot->initialise(false);
	const Ogre::NameValuePairList settings{ { "parentWindowHandle", std::to_string(inWindow) }, { "vsync", inWaitsForDisplay? "true" : "false" } };
	sWindow = sRoot->createRenderWindow("", inWidth, inHeight, false, &settings);
	if (inDialect == EDialect::Mobile && sSystem->getNativeShadingLanguageVersion() < 300) sDialect = EDialect::OldMobile;
	sPainter = sRoot->createSceneManager();
	sSystem->setCurrentPassIterationCount(1);
	const std::string &name = sSystem->getCapabilities()->getDeviceName();
	sIsSoftware = name.find("llvmpipe") != name.npos || name.find("softpipe") != name.npos || name.find("SwiftShader") != name.npos;
	if (sIsSoftware) FindFlush(plugin);
}

void Device::Open(unsigned long inWindow, int inWidth, int inHeight, bool inWaitsForDisplay)
{
	std::string reason;
	for (const EDialect dialect : sDialects)
	{
		try { return Open(dialect, inWindow, inWidth, inHeight, inWaitsForDisplay); }
		catch (const std::exception &e) { reason = e.what(); }
		Close();															// Outside of the catch block: Close unloads the code that the exception belongs to
	}
	throw std::runtime_error(reason);
}

void Device::Close()
{
	for (Copy *copy : Copy::GetAll())
	{
		copy->Empty();
		copy->m_Version = 0;
	}
	sShaderLevel = 1000;
	sUsed = nullptr;
	sTarget = nullptr;
	sWindow = nullptr;
	sPainter = nullptr;
	sSystem = nullptr;
	sFlush = nullptr;
	delete std::exchange(sRoot, nullptr);
	delete std::exchange(sLog, nullptr);
}

bool Device::IsSoftware() { return sIsSoftware; }

void Device::SetWindowSize(int inWidth, int inHeight)
{
	sWindow->resize(inWidth, inHeight);
	sWindow->windowMovedOrResized();
}

// ---- Meshes: a buffer for each stream

void Device::MeshCopy::Empty()
{
	m_Vertices.reset();
	m_Indices.reset();
}

template <class Buffer> static bool Fits(const Buffer &inBuffer, size_t inBytes)
{
	return inBuffer && inBuffer->getSizeInBytes() >= inBytes && inBuffer->getSizeInBytes() <= 4 * inBytes;
}

template <class T> void Device::MeshCopy::FillStream(uint16_t inStream, const std::vector<T> &inValues, Ogre::VertexElementType inType,
	Ogre::VertexElementSemantic inMeaning, int inIndex)
{
	Ogre::VertexDeclaration &streams = *m_Vertices->vertexDeclaration;
	Ogre::VertexBufferBinding &buffers = *m_Vertices->vertexBufferBinding;
	const bool isThere = buffers.isBufferBound(inStream);
	if (inValues.empty() || inValues.size() < m_Vertices->vertexCount)			// A stream that is too short counts as none
	{
		if (!isThere) return;
		streams.removeElement(inMeaning, uint16_t(inIndex));
		return buffers.unsetBinding(inStream);
	}
	const size_t bytes = inValues.size() * sizeof(T);
	Ogre::HardwareVertexBufferSharedPtr buffer = isThere? buffers.getBuffer(inStream) : Ogre::HardwareVertexBufferSharedPtr();
	if (!isThere) streams.addElement(inStream, 0, inType, inMeaning, uint16_t(inIndex));
	if (!Fits(buffer, bytes))
	{
		buffer = Ogre::HardwareBufferManager::getSingleton().createVertexBuffer(sizeof(T), GetRoom(inValues.size()), GetUsage());
		buffers.setBinding(inStream, buffer);
	}
	buffer->writeData(0, bytes, inValues.data(), true);
}

void Device::MeshCopy::Fill(const Mesh &inMesh)
{
	using namespace Ogre;
	++m_NumFills;
	if (inMesh.m_BindPoses.size() > DrawCall::cMaxBones)
		::Log::Error("Mesh \"", inMesh.GetPath(), "\" has ", inMesh.m_BindPoses.size(), " bones; the picture knows only ", DrawCall::cMaxBones);
	if (m_Vertices == nullptr)
	{
		m_Vertices = std::make_unique<VertexData>();
		m_Indices = std::make_unique<IndexData>();
	}
	m_Vertices->vertexCount = inMesh.m_Positions.size();
	FillStream(0, inMesh.m_Positions, VET_FLOAT3, VES_POSITION);
	FillStream(1, inMesh.m_Normals, VET_FLOAT3, VES_NORMAL);
	FillStream(2, inMesh.m_Tangents, VET_FLOAT3, VES_TANGENT);
	m_IsTinted = std::any_of(inMesh.m_Colors.begin(), inMesh.m_Colors.end(), [](uint32_t inColor) { return inColor != ~0u; });
	FillStream(3, inMesh.m_Colors.empty()? std::vector<uint32_t>(inMesh.m_Positions.size(), ~0u) : inMesh.m_Colors, VET_UBYTE4_NORM, VES_DIFFUSE);
	FillStream(4, inMesh.m_UVs, VET_FLOAT2, VES_TEXTURE_COORDINATES, 0);
	FillStream(5, inMesh.m_LightUVs, VET_FLOAT2, VES_TEXTURE_COORDINATES, 1);
	FillStream(6, std::vector<float>(inMesh.m_Bones.begin(), inMesh.m_Bones.end()), VET_FLOAT1, VES_BLEND_INDICES);

	const size_t bytes = inMesh.m_Indices.size() * sizeof(uint32_t);
	if (bytes == 0) return;
	HardwareIndexBufferSharedPtr &buffer = m_Indices->indexBuffer;
	if (!Fits(buffer, bytes))
		buffer = HardwareBufferManager::getSingleton().createIndexBuffer(HardwareIndexBuffer::IT_32BIT, GetRoom(inMesh.m_Indices.size()), GetUsage());
	buffer->writeData(0, bytes, inMesh.m_Indices.data(), true);
}

// ---- Drawing

static Ogre::Viewport &GetViewport(Ogre::RenderTarget &ioTarget)
{
	return ioTarget.getNumViewports() > 0? *ioTarget.getViewport(0) : *ioTarget.addViewport(nullptr);
}

void Device::SetTarget(RenderTexture *inTarget)
{
	sTarget = inTarget == nullptr? static_cast<Ogre::RenderTarget *>(sWindow) : GetCopy<TextureCopy>(*inTarget).m_Texture->getBuffer()->getRenderTarget();
	sSystem->_setViewport(&GetViewport(*sTarget));
	sUsed = nullptr;
}

void Device::Clear(const Color *inColor)
{
	const Color color = inColor != nullptr? *inColor : Color();
	sSystem->clearFrameBuffer(Ogre::FBT_DEPTH | (inColor != nullptr? Ogre::FBT_COLOUR : 0), Ogre::ColourValue(color.r, color.g, color.b, color.a));
}

void Device::SetView(const View &inView)
{
	sView = inView;
	if (sTarget != nullptr && sTarget->requiresTextureFlipping())				// Turned over, so that a texture's first row is the top one
		for (float *value : { &sView.m_View[1].x, &sView.m_View[1].y, &sView.m_View[1].z, &sView.m_View[1].w }) *value = -*value;
	sUsed = nullptr;
}

void Device::Use(Pass &ioPass)
{
	uint16_t number = 0;
	auto setNext = [&](const Ogre::TexturePtr &inTexture)
	{
		Ogre::TextureUnitState &unit = *ioPass.m_Pass->getTextureUnitState(number++);
		if (unit._getTexturePtr() != inTexture) unit.setTexture(inTexture);
	};
	for (const Pass::Unit &unit : ioPass.m_Units) setNext(GetCopy<TextureCopy>(*unit.m_Texture).m_Texture);
	if (ioPass.m_Mirror) setNext(GetCopy<TextureCopy>(*ioPass.m_Mirror).m_Texture);
	ioPass.m_Vertex.SetView(sView);
	ioPass.m_Pixel.SetView(sView);
	sPainter->_setPass(ioPass.m_Pass);
	sSystem->bindGpuProgramParameters(Ogre::GPT_VERTEX_PROGRAM, ioPass.m_Vertex.m_Parameters, Ogre::GPV_GLOBAL);
	sSystem->bindGpuProgramParameters(Ogre::GPT_FRAGMENT_PROGRAM, ioPass.m_Pixel.m_Parameters, Ogre::GPV_GLOBAL);
	sUsed = &ioPass;
}

/// A software renderer works out the corners on this thread, and starts its own
/// threads on the pixels only at a flush. A few flushes in a frame keep both at work
static void FlushNowAndThen(uint32_t inNumIndices)
{
	static constexpr uint32_t cIndicesPerFlush = 30000, cIndicesPerCall = 300;	// A call costs as much time as cIndicesPerCall indices
	static constexpr int cMostFlushes = 4;		// More would need too much memory: each flush takes a queue, which holds its textures until it is used again
	sNumWaitingIndices += inNumIndices + cIndicesPerCall;
	if (sNumWaitingIndices < cIndicesPerFlush || sNumFlushes >= cMostFlushes || Loading::IsUnderWay()) return;
	sNumWaitingIndices = 0;
	++sNumFlushes;
	sFlush();
}

void Device::Draw(const DrawCall &inCall)
{
	const Mesh &mesh = *inCall.m_Mesh;
	const Mesh::Part all{ 0, uint32_t(mesh.m_Indices.size()) };
	const Mesh::Part &whole = size_t(inCall.m_Part) < mesh.m_Parts.size()? mesh.m_Parts[inCall.m_Part] : all;
	const Mesh::Part &part = inCall.m_Range.m_NumIndices > 0? inCall.m_Range : whole;
	if (part.m_NumIndices == 0) return;
	MeshCopy &copy = GetCopy<MeshCopy>(mesh);
	if (mesh.m_IsOnlyDrawn && !mesh.m_Positions.empty()) inCall.m_Mesh->FreeVertices();
	bool isNew;
	Pass &pass = GetCopy<MaterialCopy>(*inCall.m_Material).GetPass(*inCall.m_Material, inCall, copy.m_IsTinted, isNew);
	if (&pass != sUsed) Use(pass);

	pass.m_Vertex.Set(pass.m_Vertex.m_Bones, inCall.m_Bones, inCall.m_NumBones * 3);
	if (inCall.m_NumLamps > 0) pass.m_Pixel.Set(pass.m_Pixel.m_Lamps, inCall.m_Lamps, inCall.m_NumLamps * 3);
	if (inCall.m_Probe != nullptr)
	{
		pass.m_Vertex.Set(pass.m_Vertex.m_Probe, inCall.m_Probe, 3);
		pass.m_Pixel.Set(pass.m_Pixel.m_Probe, inCall.m_Probe, 3);
		pass.m_Pixel.Set(pass.m_Pixel.m_MainLight, inCall.m_Probe + 3, 1);
		pass.m_Pixel.Set(pass.m_Pixel.m_Clearness, inCall.m_Probe + 4, 1);
	}
	sSystem->bindGpuProgramParameters(Ogre::GPT_VERTEX_PROGRAM, pass.m_Vertex.m_Parameters, Ogre::GPV_PER_OBJECT);
	sSystem->bindGpuProgramParameters(Ogre::GPT_FRAGMENT_PROGRAM, pass.m_Pixel.m_Parameters, Ogre::GPV_PER_OBJECT);

	auto turnFaces = [&](bool inIsMirrored)
	{
		sSystem->setInvertVertexWinding(inIsMirrored);
		sSystem->_setCullingMode(pass.m_Pass->getCullingMode());
	};
	if (inCall.m_IsMirrored) turnFaces(true);
	Ogre::RenderOperation operation;
	operation.vertexData = copy.m_Vertices.get();
	operation.indexData = copy.m_Indices.get();
	operation.indexData->indexStart = part.m_FirstIndex;
	operation.indexData->indexCount = sIsAhead? 3 : part.m_NumIndices;
	operation.useGlobalInstancingVertexBufferIsAvailable = false;
	sSystem->_render(operation);
	if (inCall.m_IsMirrored) turnFaces(false);
	if (sFlush != nullptr) FlushNowAndThen(uint32_t(operation.indexData->indexCount));

	if (isNew && !sIsAhead && inCall.m_Material->GetShader()->m_IsLit) PrepareForLamps(inCall);
	if (isNew) Loading::Pulse();
}

/// Shots and explosions add up to four lamps at once. Their shader programs are made now, so that the game needn't wait for them then
void Device::PrepareForLamps(const DrawCall &inCall)
{
	static constexpr Row cNowhere[3 * DrawCall::cMaxBones] = { };				// All bones at scale 0: every corner is at one point, so nothing shows
	Lamp lamps[DrawCall::cMaxLamps];
	for (Lamp &dark : lamps) dark.m_Position = { 0, 1000, 0 };
	std::copy_n(inCall.m_Lamps, inCall.m_NumLamps, lamps);
	DrawCall more = inCall;
	more.m_Bones = cNowhere;
	more.m_Lamps = lamps;
	sIsAhead = true;
	for (const int num : { 1, 2, DrawCall::cMaxLamps })
		if (num > inCall.m_NumLamps)
		{
			more.m_NumLamps = num;
			Draw(more);
		}
	sIsAhead = false;
}

void Device::Present()
{
	sWindow->swapBuffers();
	sNumFlushes = 0;
	sNumWaitingIndices = 0;
}

void Device::Interrupt(void (*inDraw)())
{
	Ogre::RenderTarget *const target = sTarget;
	const View view = sView;
	const bool isAhead = std::exchange(sIsAhead, false);
	inDraw();
	Present();
	sIsAhead = isAhead;
	sView = view;
	sUsed = nullptr;
	if (target == nullptr) return;
	sTarget = target;
	sSystem->_setViewport(&GetViewport(*sTarget));
}

void Device::ReadWindow(Texture &outPicture)
{
	outPicture.SetSize(int(sWindow->getWidth()), int(sWindow->getHeight()));
	const Ogre::PixelBox pixels(sWindow->getWidth(), sWindow->getHeight(), 1, Ogre::PF_BYTE_RGBA, outPicture.m_Pixels.data());
	sWindow->copyContentsToMemory(pixels, pixels, Ogre::RenderTarget::FB_BACK);
	for (uint32_t &pixel : outPicture.m_Pixels) pixel |= 0xFF000000;
}
