#include "engine/light/RoomLight.h"
#include "engine/light/LightMath.h"
#include <cstring>
#include <filesystem>
#include <fstream>
#include <unistd.h>

namespace fs = std::filesystem;

/// Goes through all values in the same order for reading and writing
struct Stream
{
	template <class T> void Take(T &ioValue) { TakeBytes(&ioValue, sizeof(T)); }
	template <class T> void Take(std::vector<T> &ioList) { TakeList(ioList); }
	void Take(RoomLight::Group &ioGroup)
	{
		Take(ioGroup.m_Channel);
		Take(ioGroup.m_Color);
		Take(ioGroup.m_Probes);
		for (auto &level : ioGroup.m_Mirror)
			for (auto &side : level) Take(side);
	}
	void Take(RoomLight &ioRoom)
	{
		Take(ioRoom.m_Width);
		Take(ioRoom.m_Height);
		Take(ioRoom.m_Direction);
		Take(ioRoom.m_FirstProbe);
		Take(ioRoom.m_ProbeStep);
		Take(ioRoom.m_ProbeCounts);
		Take(ioRoom.m_MirrorFrom);
		TakeItems(ioRoom.m_Groups);
	}
	template <class T> void TakeItems(std::vector<T> &ioList)
	{
		uint32_t size = uint32_t(ioList.size());
		Take(size);
		if (size > 1000) m_IsGood = false;
		if (!m_IsGood) return;
		ioList.resize(size);
		for (T &item : ioList) Take(item);
	}

	std::string m_Bytes;
	size_t m_At = 0;
	bool m_Reads = false, m_IsGood = true;

private:
	template <class List> void TakeList(List &ioList)
	{
		uint32_t size = uint32_t(ioList.size());
		Take(size);
		const size_t bytes = size_t(size) * sizeof(ioList[0]);
		if (m_Reads && bytes > m_Bytes.size() - m_At) m_IsGood = false;
		if (!m_IsGood) return;
		ioList.resize(size);
		TakeBytes(ioList.data(), bytes);
	}
	void TakeBytes(void *ioBytes, size_t inSize)
	{
		if (!m_Reads) { m_Bytes.append(static_cast<const char *>(ioBytes), inSize); return; }
		if (inSize > m_Bytes.size() - m_At) m_IsGood = false;
		if (!m_IsGood) return;
		std::memcpy(ioBytes, m_Bytes.data() + m_At, inSize);
		m_At += inSize;
	}
};

static uint64_t GetSum(std::string_view inBytes)
{
	uint64_t sum = inBytes.size();
	Mix(sum, inBytes.data(), inBytes.size());
	return sum;
}

struct Head { uint64_t m_Mark, m_Sum; };

bool ReadLight(const std::string &inFile, uint64_t inMark, std::vector<RoomLight> &outRooms)
{
	Stream stream;
	Head head{ };
	try { stream.m_Bytes = Resources::ReadFile(inFile); }
	catch (const std::runtime_error &) { return false; }
	stream.m_Reads = true;
	stream.Take(head);
	if (!stream.m_IsGood || head.m_Mark != inMark || GetSum(std::string_view(stream.m_Bytes).substr(sizeof(head))) != head.m_Sum) return false;
	stream.TakeItems(outRooms);
	return stream.m_IsGood;
}

bool WriteLight(const std::string &inFile, uint64_t inMark, const std::vector<RoomLight> &inRooms)
{
	Stream stream;
	std::vector<RoomLight> rooms = inRooms;
	stream.TakeItems(rooms);
	const Head head{ inMark, GetSum(stream.m_Bytes) };
	const std::string made = inFile + "." + std::to_string(getpid());			// Nobody ever reads half a file
	std::error_code error;
	fs::create_directories(fs::path(inFile).parent_path(), error);
	const bool isWritten = bool(std::ofstream(made, std::ios::binary).write(reinterpret_cast<const char *>(&head), sizeof(head)).write(stream.m_Bytes.data(), std::streamsize(stream.m_Bytes.size())).flush());
	if (isWritten) fs::rename(made, inFile, error);
	if (!isWritten || error) fs::remove(made, error);
	return isWritten && fs::exists(inFile, error);
}
