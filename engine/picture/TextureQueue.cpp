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
		Texture *		m_Texture;
		bool			m_IsUploaded;
		std::string		m_Problem;
	};
}
static bool sIsPending = false;
static constexpr size_t cMostAtOnce = 24;									// Enough for all processors

void TextureQueue::MarkPending() { sIsPending = true; }

/// All textures that materials and widgets use. They are looked up each time, so that the queue doesn't keep unused ones from being dropped
static std::set<Texture *> FindAllShown()
{
	std::set<Texture *> all;
	for (const ResBase &resource : Resources::TakeSnapshot())
	{
		Texture *const texture = dynamic_cast<Texture *>(resource.GetResource());
		if (texture != nullptr && !texture->GetFile().empty() && Device::Shows(*texture)) all.insert(texture);
	}
	return all;
}

static void DecodeFile(QueuedTexture &ioEntry)
{
	try
	{
		const std::string bytes = Resources::ReadFile(ioEntry.m_Texture->GetFile());
		if (ioEntry.m_IsUploaded) ioEntry.m_Texture->ReadPixels(bytes);
		else ioEntry.m_Texture->Decode(bytes);
	}
	catch (const std::exception &e) { ioEntry.m_Problem = e.what(); }
}

static void DecodeFiles(const std::set<Texture *> &inTextures)
{
	std::vector<QueuedTexture> queue;
	for (Texture *texture : inTextures)
		if (texture->m_Pixels.empty() && !texture->GetFile().empty()) queue.push_back({ texture, Device::Holds(*texture) });
	if (queue.empty()) return;
	Loading::WaitFor([&]() { ForAll(queue.size(), [&](size_t inEntry) { DecodeFile(queue[inEntry]); }); });
	for (const QueuedTexture &entry : queue)
	{
		if (entry.m_Problem.empty()) continue;
		Log::Error("Texture \"", entry.m_Texture->GetPath(), "\" is broken: ", entry.m_Problem);
		*entry.m_Texture = Texture();
	}
}

void TextureQueue::Decode(const std::set<Texture *> &inTextures)
{
	DecodeFiles(inTextures);
	MarkPending();
}

static void UploadAndFree(Texture &ioTexture)
{
	Device::Upload(ioTexture);
	if (!ioTexture.GetFile().empty()) ioTexture.m_Pixels = std::vector<uint32_t>();	// A damaged file's texture has no file any more and keeps its checkerboard
}

void TextureQueue::UploadAll()
{
	if (!std::exchange(sIsPending, false)) return;
	std::set<Texture *> missing;
	for (Texture *texture : FindAllShown())
	{
		if (texture->m_Pixels.empty() && !Device::Holds(*texture)) missing.insert(texture);
		else UploadAndFree(*texture);
	}
	while (!missing.empty())
	{
		std::set<Texture *> some;											// All at once would need more memory than the whole level later on
		while (!missing.empty() && some.size() < cMostAtOnce) some.insert(missing.extract(missing.begin()));
		DecodeFiles(some);
		for (Texture *texture : some) UploadAndFree(*texture);
	}
	if (Loading::IsUnderWay()) Heap::Trim();								// It would halt the game where a single picture comes into sight
}
