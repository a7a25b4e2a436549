#include "engine/picture/TextureQueue.h"
#include "engine/core/Loading.h"
#include "engine/core/Log.h"
#include "engine/core/Parallel.h"
#include "engine/core/ResourceSnapshot.h"
#include "engine/picture/Texture.h"
#include <utility>

namespace
{
	struct QueuedTexture
	{
		Res<Texture>	m_Texture;
		std::string		m_File, m_Problem;
	};
}
static bool sIsPending = false;

void TextureQueue::MarkPending() { sIsPending = true; }

/// They are looked up, not held, so that a texture that nobody uses any longer can be dropped
static std::vector<QueuedTexture> FindPending()
{
	std::vector<QueuedTexture> pending;
	for (const ResBase &resource : Resources::TakeSnapshot())
		if (Texture *const texture = dynamic_cast<Texture *>(resource.GetResource()); texture != nullptr && texture->m_Pixels.empty())
			pending.push_back({ texture, Resources::FindFile(texture->GetPath(), "png jpg jpeg tga") });
	return pending;
}

static void Decode(QueuedTexture &ioEntry)
{
	try { ioEntry.m_Texture->Decode(Resources::ReadFile(ioEntry.m_File)); }
	catch (const std::exception &e) { ioEntry.m_Problem = e.what(); }
}

void TextureQueue::DecodeAll()
{
	if (!std::exchange(sIsPending, false)) return;
	std::vector<QueuedTexture> queue = FindPending();
	Loading::WaitFor([&]() { ForAll(queue.size(), [&](size_t inEntry) { Decode(queue[inEntry]); }); });
	for (const QueuedTexture &entry : queue)
	{
		if (entry.m_Problem.empty()) continue;
		Log::Error("Texture \"", entry.m_Texture->GetPath(), "\" is broken: ", entry.m_Problem);
		*entry.m_Texture = Texture();
	}
}
