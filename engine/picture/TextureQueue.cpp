#include "engine/picture/TextureQueue.h"
#include "engine/core/Heap.h"
#include "engine/core/Loading.h"
#include "engine/core/Log.h"
#include "engine/core/Parallel.h"
#include "engine/core/ResourceSnapshot.h"
#include "engine/picture/Device.h"
#include "engine/picture/Texture.h"
#include <utility>

namespace
{
	struct QueuedTexture
	{
		Res<Texture>	m_Texture;
		std::string		m_Problem;
	};
}
static bool sIsPending = false;

void TextureQueue::MarkPending() { sIsPending = true; }

/// They are looked up, not held, so that a texture that nobody uses any longer can be dropped
static std::vector<QueuedTexture> FindAllShown()
{
	std::vector<QueuedTexture> all;
	for (const ResBase &resource : Resources::TakeSnapshot())
	{
		Texture *const texture = dynamic_cast<Texture *>(resource.GetResource());
		if (texture != nullptr && !texture->GetFile().empty() && Device::Shows(*texture)) all.push_back({ texture });
	}
	return all;
}

static void Decode(QueuedTexture &ioEntry)
{
	if (!ioEntry.m_Texture->m_Pixels.empty()) return;
	try { ioEntry.m_Texture->Decode(Resources::ReadFile(ioEntry.m_Texture->GetFile())); }
	catch (const std::exception &e) { ioEntry.m_Problem = e.what(); }
}

static void Decode(std::vector<QueuedTexture> &ioQueue)
{
	Loading::WaitFor([&]() { ForAll(ioQueue.size(), [&](size_t inEntry) { Decode(ioQueue[inEntry]); }); });
	for (const QueuedTexture &entry : ioQueue)
	{
		if (entry.m_Problem.empty()) continue;
		Log::Error("Texture \"", entry.m_Texture->GetPath(), "\" is broken: ", entry.m_Problem);
		*entry.m_Texture = Texture();
	}
}

void TextureQueue::DecodeAll()
{
	std::vector<QueuedTexture> queue = FindAllShown();
	Decode(queue);
	sIsPending = true;
}

void TextureQueue::UploadAll()
{
	if (!std::exchange(sIsPending, false)) return;
	std::vector<QueuedTexture> queue = FindAllShown();
	std::erase_if(queue, [](const QueuedTexture &inEntry) { return Device::Holds(*inEntry.m_Texture); });
	Decode(queue);
	for (const QueuedTexture &entry : queue)
	{
		Device::Upload(*entry.m_Texture);
		if (entry.m_Problem.empty()) entry.m_Texture->m_Pixels = std::vector<uint32_t>();
	}
	Heap::Trim();
}
