#include "tools/kit/sounds/Source.h"
#include "engine/core/Random.h"
#include "tools/kit/sounds/Filter.h"

// ---- Tones

/// Takes off the edge of a step, which would sound harsh
static float Smooth(float inPhase, float inStep)
{
	if (inPhase < inStep) { const float t = inPhase / inStep; return t + t - t * t - 1; }
	if (inPhase > 1 - inStep) { const float t = (inPhase - 1) / inStep; return t * t + t + t + 1; }
	return 0;
}

static float GetWave(EWave inWave, float inPhase, float inStep)
{
	switch (inWave)
	{
	case EWave::Triangle:	return 1 - 4 * std::abs(inPhase - 0.5f);
	case EWave::Saw:		return 2 * inPhase - 1 - Smooth(inPhase, inStep);
	case EWave::Square:		return (inPhase < 0.5f? 1.0f : -1.0f) + Smooth(inPhase, inStep) - Smooth(inPhase < 0.5f? inPhase + 0.5f : inPhase - 0.5f, inStep);
	default:				return std::sin(2 * cPi * inPhase);
	}
}

/// In a round track every swing must come to its end
static float GetWhole(float inTimes, const Track &inTrack) { return inTrack.m_IsRound? std::max(1.0f, std::round(inTimes)) / inTimes : 1; }

void Sound(const ToneSource &inTone, Track &outTrack)
{
	const size_t length = outTrack.GetLength();
	const std::vector<float> pitches = inTone.pitch.Draw(length), depths = inTone.bellDepth.Draw(inTone.bell > 0? length : 0);
	const float swing = inTone.vibratoRate * GetWhole(inTone.vibratoRate * outTrack.GetSeconds(), outTrack) / Track::cRate;
	double sum = 0;
	for (const float pitch : pitches) sum += pitch / Track::cRate;
	const int voices = std::max(inTone.voices, 1);
	for (int voice = 0; voice < voices; ++voice)
	{
		const float side = voices > 1? float(voice) / float(voices - 1) * 2 - 1 : 0, apart = std::exp2(side * inTone.apart / 12);
		const float step = apart * GetWhole(float(sum) * apart, outTrack) / Track::cRate, bell = inTone.bell * GetWhole(float(sum) * apart * inTone.bell, outTrack);
		double phase = voices > 1? Random::Float() : 0, second = 0;
		const float left = std::sqrt((1 - side * 0.8f) / float(voices)), right = std::sqrt((1 + side * 0.8f) / float(voices)), one = 1 / std::sqrt(float(voices));
		for (size_t i = 0; i < length; ++i)
		{
			float forward = pitches[i] * step;
			if (inTone.vibrato > 0) forward *= 1 + inTone.vibrato * 0.0595f * std::sin(2 * cPi * std::fmod(swing * float(i), 1.0f));
			phase += forward;
			phase -= std::floor(phase);
			float at = float(phase);
			if (inTone.bell > 0)
			{
				second += forward * bell;
				second -= std::floor(second);
				at += depths[i] * std::sin(2 * cPi * float(second)) / (2 * cPi);
				at -= std::floor(at);
			}
			const float sample = GetWave(inTone.wave, at, forward);
			if (outTrack.m_Channels.size() == 1) outTrack.m_Channels[0][i] += sample * one;
			else
			{
				outTrack.m_Channels[0][i] += sample * left;
				outTrack.m_Channels[1][i] += sample * right;
			}
		}
	}
}

void Sound(const RingSource &inRing, Track &outTrack)
{
	const std::vector<float> pitches = inRing.pitch.Draw(outTrack.GetLength());
	for (const Vec3 &partial : inRing.partials)
	{
		const float fade = std::pow(0.001f, 1 / (std::max(partial.z, 0.001f) * Track::cRate));
		double phase = 0;
		float loud = partial.y;
		for (size_t i = 0; i < pitches.size() && loud > partial.y * 0.0005f; ++i, loud *= fade)
		{
			phase += pitches[i] * partial.x / Track::cRate;
			if (pitches[i] * partial.x < Track::cRate * 0.45f) outTrack.m_Channels[0][i] += loud * std::sin(2 * cPi * float(phase - std::floor(phase)));
		}
	}
	if (outTrack.m_Channels.size() > 1) outTrack.m_Channels[1] = outTrack.m_Channels[0];
}

void Sound(const NoiseSource &, Track &outTrack)
{
	for (std::vector<float> &channel : outTrack.m_Channels) for (float &sample : channel) sample = Random::Float() * 2 - 1;
}

// ---- Throats

/// How the air flows while the vocal folds open and fall shut; phase 0 to 1
static float GetPush(float inPhase)
{
	constexpr float cOpening = 0.4f, cClosing = 0.16f;
	if (inPhase < cOpening) return 0.3f * std::sin(cPi * inPhase / cOpening);
	const float part = (inPhase - cOpening) / cClosing;
	return part < 1? -std::sin(cPi / 2 * part) : 0;
}

void Sound(const ThroatSource &inThroat, Track &outTrack)
{
	const size_t length = outTrack.GetLength();
	const std::vector<float> pitches = inThroat.pitch.Draw(length), jaws = inThroat.jaw.Draw(length), tongues = inThroat.tongue.Draw(length), roughs = inThroat.rough.Draw(length), breaths = inThroat.breath.Draw(length);
	static constexpr float cLoud[] = { 1, 0.7f, 0.4f, 0.25f, 0.12f };
	Filter mouth[5];
	float phase = 0, pace = 1, loud = 1;
	int beat = 0;
	for (size_t i = 0; i < length; ++i)
	{
		const float rough = roughs[i], jaw = jaws[i], tongue = tongues[i];
		phase += pitches[i] * pace / Track::cRate;
		if (phase >= 1)														// No two beats are alike; rough ones leave out some
		{
			phase -= 1;
			++beat;
			pace = 1 + rough * 0.22f * (Random::Float() * 2 - 1);
			loud = 1 - rough * (beat % 3 == 0? 0 : 0.35f + 0.5f * Random::Float());
		}
		if (i % 16 == 0)
		{
			const float places[] = { 260 + 560 * jaw, 750 + 1350 * tongue * (1 - 0.3f * jaw) + 250 * jaw, 2350 + 450 * tongue, 3400, 4500 };
			for (int f = 0; f < 5; ++f) mouth[f].Set(places[f] / inThroat.size, places[f] / (90 + 50.0f * float(f) + 120 * rough));
		}
		const float air = (Random::Float() * 2 - 1) * breaths[i] * (0.35f + (phase < 0.56f? 0.65f : 0));
		const float push = GetPush(phase) * loud * (1 - 0.5f * std::min(breaths[i], 1.0f)) + air * 0.5f;
		float sample = 0;
		for (int f = 0; f < 5; ++f)
		{
			mouth[f].Push(push);
			sample += mouth[f].GetAround() * cLoud[f] * (f % 2 == 0? 1.0f : -1.0f);
		}
		for (std::vector<float> &channel : outTrack.m_Channels) channel[i] = sample;
	}
}

// ---- What is done to all of them

static void PutThroughFilter(const Course &inPlace, float inSharpness, bool inIsHigh, Track &ioTrack)
{
	if (inPlace.Get() <= 0) return;
	const std::vector<float> places = inPlace.Draw(ioTrack.GetLength());
	for (std::vector<float> &channel : ioTrack.m_Channels)
		PutThrough(channel, ioTrack.m_IsRound, [&, filter = Filter()](float inSample, size_t inAt) mutable
		{
			if (inAt % 16 == 0) filter.Set(std::max(places[inAt], 5.0f), inSharpness);
			filter.Push(inSample);
			return inIsHigh? filter.GetHigh() : filter.GetLow();
		});
}

void Shape(const SoundElement &inElement, Track &ioTrack)
{
	PutThroughFilter(inElement.low, 0.7f, true, ioTrack);
	PutThroughFilter(inElement.high, inElement.sharp, false, ioTrack);
	const size_t length = ioTrack.GetLength();
	const std::vector<float> louds = inElement.loud.Draw(length);
	const float fade = inElement.fade > 0? std::pow(0.001f, 1 / (inElement.fade * Track::cRate)) : 1;
	const float rise = inElement.rise * Track::cRate, end = inElement.end * Track::cRate;
	const bool isHeld = ioTrack.m_IsRound;									// It has neither beginning nor end
	for (std::vector<float> &channel : ioTrack.m_Channels)
	{
		float faded = 1;
		for (size_t i = 0; i < length; ++i, faded *= fade)
		{
			float loud = louds[i] * faded;
			if (!isHeld && float(i) < rise) loud *= 0.5f - 0.5f * std::cos(cPi * float(i) / rise);
			if (!isHeld && float(length - i) < end) loud *= 0.5f - 0.5f * std::cos(cPi * float(length - i) / end);
			if (inElement.drive > 0) channel[i] = std::tanh(channel[i] * inElement.drive);
			channel[i] *= loud;
		}
	}
}
