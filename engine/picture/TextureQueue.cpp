#include "engine/picture/TextureQueue.h"
#include "engine/core/Loading.h"
#include "engine/core/Log.h"
#include "engine/core/Parallel.h"
#include "engine/picture/Texture.h"

namespace
{
	struct QueuedTexture
	{
		Res<Texture>	m_Texture;
		std::string		m_File, m_Problem;
	};
}
static std::vector<QueuedTexture> sQueue;
static bool sIsEnabled = false;

void TextureQueue::SetEnabled(bool inIsEnabled) { sIsEnabled = inIsEnabled; }
bool TextureQueue::IsEnabled() { return sIsEnabled; }
void TextureQueue::Add(Texture &ioTexture, const std::string &inFile) { sQueue.push_back({ &ioTexture, inFile }); }

static void Decode(QueuedTexture &ioEntry)
{
	try { ioEntry.m_Texture->Decode(Resources::ReadFile(ioEntry.m_File)); }
	catch (const std::exception &e) { ioEntry.m_Problem = e.what(); }
}

void TextureQueue::DecodeAll()
{
	if (sQueue.empty()) return;
	std::vector<QueuedTexture> queue = std::exchange(sQueue, { });
	Loading::WaitFor([&]() { ForAll(queue.size(), [&](size_t inEntry) { Decode(queue[inEntry]); }); });
	for (const QueuedTexture &entry : queue)
	{
		if (entry.m_Problem.empty()) continue;
		Log::Error("Texture \"", entry.m_Texture->GetPath(), "\" is broken: ", entry.m_Problem);
		*entry.m_Texture = Texture();
	}
}
