#include "tools/kit/sounds/Source.h"
#include "engine/core/Random.h"
#include "tools/kit/sounds/Filter.h"
#include <utility>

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
	const float swing = inTone.vibratoRate * GetWhole(inTone.vibratoRate * outTrack.GetSeconds(), outTrack) / Track::cRate;
	double sum = 1;															// Swings in all
	if (outTrack.m_IsRound) for (auto [i, pitch] = std::pair(sum = 0, CourseRun(inTone.pitch, length)); i < double(length); ++i) sum += pitch.Next() / Track::cRate;
	const int voices = std::max(inTone.voices, 1);
	for (int voice = 0; voice < voices; ++voice)
	{
		const float side = voices > 1? float(voice) / float(voices - 1) * 2 - 1 : 0, apart = std::exp2(side * inTone.apart / 12);
		const float step = apart * GetWhole(float(sum) * apart, outTrack) / Track::cRate, bell = inTone.bell * GetWhole(float(sum) * apart * inTone.bell, outTrack);
		CourseRun pitch(inTone.pitch, length), depth(inTone.bellDepth, length);
		double phase = voices > 1? Random::Float() : 0, second = 0;
		const float left = std::sqrt((1 - side * 0.8f) / float(voices)), right = std::sqrt((1 + side * 0.8f) / float(voices)), one = 1 / std::sqrt(float(voices));
		for (size_t i = 0; i < length; ++i)
		{
			float forward = pitch.Next() * step;
			if (inTone.vibrato > 0) forward *= 1 + inTone.vibrato * 0.0595f * std::sin(2 * cPi * std::fmod(swing * float(i), 1.0f));
			phase += forward;
			phase -= std::floor(phase);
			float at = float(phase);
			if (inTone.bell > 0)
			{
				second += forward * bell;
				second -= std::floor(second);
				at += depth.Next() * std::sin(2 * cPi * float(second)) / (2 * cPi);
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
	for (const Vec3 &partial : inRing.partials)
	{
		const float fade = std::pow(0.001f, 1 / (std::max(partial.z, 0.001f) * Track::cRate));
		CourseRun pitch(inRing.pitch, outTrack.GetLength());
		double phase = 0;
		float loud = partial.y;
		for (size_t i = 0; i < outTrack.GetLength() && loud > partial.y * 0.0005f; ++i, loud *= fade)
		{
			const float forward = pitch.Next() * partial.x / Track::cRate;
			phase += forward;
			if (forward < 0.45f) outTrack.m_Channels[0][i] += loud * std::sin(2 * cPi * float(phase - std::floor(phase)));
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
	CourseRun pitch(inThroat.pitch, length), jaws(inThroat.jaw, length), tongues(inThroat.tongue, length), roughs(inThroat.rough, length), breaths(inThroat.breath, length);
	static constexpr float cLoud[] = { 1, 1.6f, 2.1f, 1.7f, 1.2f };					// The folds give little to the upper ones
	Filter mouth[5];
	float phase = 0, pace = 1, loud = 1;
	int beat = 0;
	for (size_t i = 0; i < length; ++i)
	{
		const float rough = roughs.Next(), jaw = jaws.Next(), tongue = tongues.Next(), breath = breaths.Next();
		phase += pitch.Next() * pace / Track::cRate;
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
		const float air = (Random::Float() * 2 - 1) * breath * (0.35f + (phase < 0.56f? 0.65f : 0));
		const float push = GetPush(phase) * loud * (1 - 0.5f * std::min(breath, 1.0f)) + air * 0.5f;
		float sample = 0;
		for (int f = 0; f < 5; ++f)
		{
			mouth[f].Push(push);
			sample += mouth[f].GetAround() * cLoud[f] * (f == 0? 1 : 0.3f + jaw) * (f % 2 == 0? 1.0f : -1.0f);	// An open mouth is bright
		}
		for (std::vector<float> &channel : outTrack.m_Channels) channel[i] = sample;
	}
}

// ---- What is done to all of them

static void PutThroughFilter(const Course &inPlace, float inSharpness, bool inIsHigh, Track &ioTrack)
{
	if (inPlace.Get() <= 0) return;
	for (std::vector<float> &channel : ioTrack.m_Channels)
		PutThrough(channel, ioTrack.m_IsRound, [&, filter = Filter(), place = CourseRun(inPlace, 0)](float inSample, size_t inAt) mutable
		{
			if (inAt == 0) place = { inPlace, ioTrack.GetLength() };
			const float now = place.Next();
			if (inAt == 0 || (inAt % 16 == 0 && !inPlace.IsConstant())) filter.Set(std::max(now, 5.0f), inSharpness);
			filter.Push(inSample);
			return inIsHigh? filter.GetHigh() : filter.GetLow();
		});
}

void Shape(const SoundElement &inElement, Track &ioTrack)
{
	PutThroughFilter(inElement.low, 0.7f, true, ioTrack);
	PutThroughFilter(inElement.high, inElement.sharp, false, ioTrack);
	const size_t length = ioTrack.GetLength();
	const float fade = inElement.fade > 0? std::pow(0.001f, 1 / (inElement.fade * Track::cRate)) : 1;
	const float rise = inElement.rise * Track::cRate, end = inElement.end * Track::cRate;
	const bool isHeld = ioTrack.m_IsRound;									// It has neither beginning nor end
	for (std::vector<float> &channel : ioTrack.m_Channels)
	{
		CourseRun louds(inElement.loud, length);
		float faded = 1;
		for (size_t i = 0; i < length; ++i, faded *= fade)
		{
			float loud = louds.Next() * faded;
			if (!isHeld && float(i) < rise) loud *= 0.5f - 0.5f * std::cos(cPi * float(i) / rise);
			if (!isHeld && float(length - i) < end) loud *= 0.5f - 0.5f * std::cos(cPi * float(length - i) / end);
			if (inElement.drive > 0) channel[i] = std::tanh(channel[i] * inElement.drive);
			channel[i] *= loud;
		}
	}
}
