#include "engine/sound/ClipBuffer.h"
#include "engine/core/Log.h"
#include "engine/core/Parallel.h"
#include "engine/sound/SoundFile.h"
#include <al.h>
#include <future>
#include <utility>

static int sOpening = 0;													// Counts how often the device was closed, since closing frees all buffers
static std::vector<std::shared_ptr<ClipBuffer>> sQueue, sBatch;
static std::future<void> sBatchWork;

ClipBuffer::ClipBuffer(const AudioClip &inClip) :
	m_File(inClip.m_File),
	m_Packed(inClip.m_Packed),
	m_NumFrames(inClip.m_NumFrames),
	m_Rate(inClip.m_Rate),
	m_Channels(inClip.m_Channels),
	m_Opening(sOpening)
{
}

ClipBuffer::~ClipBuffer()
{
	if (m_Name != 0 && m_Opening == sOpening) alDeleteBuffers(1, &m_Name);
}

void ClipBuffer::Unpack()
{
	std::call_once(m_IsUnpacked, [this]()
	{
		std::vector<int16_t> samples;
		try { samples = SoundFile(m_Packed).Read(m_NumFrames); }
		catch (const std::exception &e) { m_Problem = e.what(); }
		alGenBuffers(1, &m_Name);
		alBufferData(m_Name, m_Channels == 2? AL_FORMAT_STEREO16 : AL_FORMAT_MONO16, samples.data(), ALsizei(samples.size() * sizeof(int16_t)), m_Rate);
	});
}

void ClipBuffer::LogProblem()
{
	if (!m_Problem.empty()) Log::Error("AudioClip \"", Resources::GetPathOf(m_File), "\" is broken: ", std::exchange(m_Problem, { }));
}

void ClipBuffer::Queue(AudioClip &ioClip)
{
	ioClip.m_Buffer = std::make_shared<ClipBuffer>(ioClip);
	sQueue.push_back(ioClip.m_Buffer);
}

void ClipBuffer::Update()
{
	static constexpr size_t cNumThreads = 3;								// More threads would only wait for each other's memory, and slow down the load
	if (sBatchWork.valid())
	{
		if (sBatchWork.wait_for(std::chrono::seconds(0)) != std::future_status::ready) return;
		sBatchWork.get();
		for (const std::shared_ptr<ClipBuffer> &buffer : std::exchange(sBatch, { })) buffer->LogProblem();
	}
	// Drops the buffers of clips that are gone: only the queue still holds these buffers
	std::erase_if(sQueue, [](const std::shared_ptr<ClipBuffer> &inBuffer) { return inBuffer.use_count() == 1; });
	if (sQueue.empty()) return;
	sBatch = std::exchange(sQueue, { });
	sBatchWork = std::async(std::launch::async, []() { ForAll(sBatch.size(), [](size_t inIndex) { sBatch[inIndex]->Unpack(); }, 1, cNumThreads); });
}

void ClipBuffer::ForgetAll()
{
	sBatchWork = { };														// Waits until the clips of the present batch are unpacked
	sBatch.clear();
	sQueue.clear();
	++sOpening;
}

unsigned ClipBuffer::GetName(AudioClip &ioClip)
{
	if (ioClip.m_Buffer == nullptr || ioClip.m_Buffer->m_Opening != sOpening) ioClip.m_Buffer = std::make_shared<ClipBuffer>(ioClip);
	ioClip.m_Buffer->Unpack();
	ioClip.m_Buffer->LogProblem();
	return ioClip.m_Buffer->m_Name;
}
