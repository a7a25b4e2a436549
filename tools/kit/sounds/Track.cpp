#include "tools/kit/sounds/Track.h"
#include "engine/core/Math.h"
#include "engine/core/Resource.h"
#include "tools/kit/sounds/Filter.h"
#include <fstream>
#include <sndfile.hh>
#include <stdexcept>

void Track::Add(const Track &inTrack, size_t inAt, float inPan, float inLoud)
{
	const size_t length = GetLength();
	for (size_t channel = 0; channel < m_Channels.size(); ++channel)
	{
		const std::vector<float> &from = inTrack.m_Channels[std::min(channel, inTrack.m_Channels.size() - 1)];
		std::vector<float> &to = m_Channels[channel];
		const float loud = inLoud * (m_Channels.size() < 2? 1 : std::sqrt(std::max(0.0f, channel == 0? 1 - inPan : 1 + inPan)));
		const size_t count = m_IsRound || inAt > length? from.size() : std::min(from.size(), length - inAt);
		if (!m_IsRound && inAt >= length) return;
		for (size_t i = 0, at = inAt % length; i < count; ++i)
		{
			to[at] += from[i] * loud;
			if (++at == length) at = 0;
		}
	}
}

// ---- Loudness, weighted as broadcasters do

float GetLoudness(const Track &inTrack, float inSeconds)
{
	std::vector<float> power(inTrack.GetLength());
	for (const std::vector<float> &channel : inTrack.m_Channels)
	{
		Filter head, low;													// A head makes what is above 1.5 kHz louder by 4 dB
		head.Set(1500, 0.7f);
		low.Set(38, 0.5f);
		for (size_t i = 0; i < power.size(); ++i)
		{
			head.Push(channel[i]);
			low.Push(channel[i] + 0.58f * head.GetHigh());
			power[i] += low.GetHigh() * low.GetHigh() * (inTrack.m_Channels.size() == 1? 2 : 1);	// One channel is played by two speakers
		}
	}
	const size_t stretch = size_t(inSeconds * Track::cRate);
	double sum = 0, most = 1e-12;
	for (size_t i = 0; i < power.size(); ++i)
	{
		sum += power[i] - (i >= stretch? power[i - stretch] : 0);
		most = std::max(most, sum);
	}
	return float(10 * std::log10(most / double(stretch)) - 0.691);
}

static float Round(float inSample)
{
	constexpr float cEven = 0.6f, cRest = 0.28f;							// Packing overshoots by a little
	const float size = std::abs(inSample);
	return size <= cEven? inSample : std::copysign(cEven + cRest * std::tanh((size - cEven) / cRest), inSample);
}

void SetLoudness(Track &ioTrack, float inLoudness, float inSeconds)
{
	const Track raw = ioTrack;
	float gain = std::pow(10.0f, (inLoudness - GetLoudness(raw, inSeconds)) / 20);
	for (int tries = 0; tries < 6; ++tries)
	{
		for (size_t channel = 0; channel < raw.m_Channels.size(); ++channel)
			for (size_t i = 0; i < raw.GetLength(); ++i) ioTrack.m_Channels[channel][i] = Round(raw.m_Channels[channel][i] * gain);
		const float missing = inLoudness - GetLoudness(ioTrack, inSeconds);
		if (missing < 0.1f) return;
		gain *= std::pow(10.0f, missing * 1.3f / 20);						// Rounding took some away
	}
}

// ---- The file

/// The library numbers its streams by chance. Each page has this number and a check sum
static void Renumber(const std::string &inFile)
{
	std::string file = Resources::ReadFile(inFile);
	auto byte = [&file](size_t inAt) { return uint8_t(file.at(inAt)); };
	auto write = [&file](size_t inAt, uint32_t inValue) { for (int i = 0; i < 4; ++i) file.at(inAt + i) = char(inValue >> 8 * i); };
	for (size_t page = 0; page < file.size(); )
	{
		size_t end = page + 27 + byte(page + 26);
		for (size_t i = page + 27, last = end; i < last; ++i) end += byte(i);
		write(page + 14, 1);
		write(page + 22, 0);
		uint32_t sum = 0;
		for (size_t i = page; i < end; ++i)
		{
			sum ^= uint32_t(byte(i)) << 24;
			for (int bit = 0; bit < 8; ++bit) sum = sum << 1 ^ (sum >> 31) * 0x04c11db7u;
		}
		write(page + 22, sum);
		page = end;
	}
	std::ofstream(inFile, std::ios::binary) << file;
}

void SaveTrack(const Track &inTrack, const std::string &inFile, double inQuality)
{
	const size_t channels = inTrack.m_Channels.size();
	{
		SndfileHandle file(inFile, SFM_WRITE, SF_FORMAT_OGG | SF_FORMAT_VORBIS, int(channels), Track::cRate);
		if (file.error() != 0) throw std::runtime_error(inFile + ": " + file.strError());
		file.command(SFC_SET_VBR_ENCODING_QUALITY, &inQuality, sizeof inQuality);
		std::vector<float> block;
		for (size_t i = 0; i < inTrack.GetLength(); )
		{
			block.clear();
			for (const size_t end = std::min(i + 2048, inTrack.GetLength()); i < end; ++i)
				for (size_t channel = 0; channel < channels; ++channel) block.push_back(inTrack.m_Channels[channel][i]);
			if (file.write(block.data(), sf_count_t(block.size())) != sf_count_t(block.size())) throw std::runtime_error(inFile + ": " + file.strError());
		}
	}
	Renumber(inFile);
}
