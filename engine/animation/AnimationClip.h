#pragma once
#include "engine/core/Enum.h"
#include "engine/core/Math.h"
#include "engine/core/Resource.h"

ENUM(EWrapMode, Default, Once, Loop, PingPong, ClampForever)				///< Default is the clip's own, which is Once when it says nothing

/// A movement of nodes, and of components' fields, over time: from a glTF file ("Models/Worker#Walk") or a short text (.clip, see
/// docs/animation.md). It may be no more than a name and a length
class AnimationClip final : public Resource
{
public:
	RESOURCE_CLASS(AnimationClip);
	void				Load(const std::string &inFile) override;
	/// As they stand in a .clip file. An error names the place and the line
	void				AddLines(std::string_view inText, std::string_view inPlace);

	template <class T> struct Curve											///< Straight from key to key. Outside of its keys the first or the last one holds
	{
		T				Get(float inTime) const;							///< The curve must have keys

		std::vector<float> m_Times;
		std::vector<T>	m_Values;
		bool			m_IsStepped = false;								///< Each value holds until the next key
	};
	struct NodeTrack														///< Empty curves leave the node's own values
	{
		std::string		m_Node;												///< Path from the animated object
		Curve<Vec3>		m_Positions, m_Scales;
		Curve<Quat>		m_Rotations;
	};
	/// Values of one field. Numbers, vectors and colours are all kept as colours
	struct FieldTrack { std::string m_Node, m_Component, m_Field; Curve<Color> m_Values; };
	struct Marks { std::string m_Place, m_Focus; };							///< Names of scene objects: where a camera is, and what it looks at
	/// Calls an operation of a component on the animated object, or on the nearest object above that has it
	struct Call { float m_Time; std::string m_Operation; std::string m_Text; };

	std::string			GetName() const;									///< m_Name, or else the end of its path
	float				GetEnd() const;										///< The last moment at which anything happens

	std::string			m_Name;
	float				m_Length = 0;
	float				m_Pace = 0;											///< Metres a second over the ground at which the feet of a walk don't slide
	EWrapMode			m_WrapMode = EWrapMode::Default;
	std::vector<NodeTrack> m_Nodes;
	std::vector<FieldTrack> m_Fields;
	std::vector<Call>	m_Calls;
	std::vector<Curve<Marks>> m_Shots;										///< Only a cut-scene's camera follows them
};

/// Weights with which two keys, and the slopes of a smooth curve at them, count at a moment between them
struct SmoothWeights
{
						SmoothWeights(float inPart, float inSeconds)
	{
		const float square = inPart * inPart, cube = square * inPart;
		m_To = 3 * square - 2 * cube;
		m_From = 1 - m_To;
		m_SlopeOut = (cube - 2 * square + inPart) * inSeconds;
		m_SlopeIn = (cube - square) * inSeconds;
	}
	float				m_From, m_SlopeOut, m_SlopeIn, m_To;
};
inline constexpr int	cSmoothSteps = 30;									///< Smooth curves are kept as this many straight pieces a second

inline Quat BlendKeys(const Quat &inFrom, const Quat &inTo, float inPart)
{
	const float dot = inFrom.Dot(inTo);
	if (std::abs(dot) < 0.97f) return Slerp(inFrom, inTo, inPart);
	const float to = dot < 0? -inPart : inPart, from = 1 - inPart;			// Within 28 degrees mixing the numbers is as good as turning evenly, and cheaper
	return Quat{ inFrom.x * from + inTo.x * to, inFrom.y * from + inTo.y * to, inFrom.z * from + inTo.z * to, inFrom.w * from + inTo.w * to }.GetNormalized();
}
template <class T> T BlendKeys(const T &inFrom, const T &inTo, float inPart)	{ return Lerp(inFrom, inTo, inPart); }

template <class T> T AnimationClip::Curve<T>::Get(float inTime) const
{
	const float first = m_Times.front(), last = m_Times.back();
	if (!(inTime > first)) return m_Values.front();
	if (inTime >= last) return m_Values.back();
	size_t at = size_t((inTime - first) / (last - first) * float(m_Times.size() - 1));	// Keys mostly lie evenly, so this first guess is mostly right
	while (m_Times[at] > inTime) --at;
	while (m_Times[at + 1] <= inTime) ++at;
	return m_IsStepped? m_Values[at] : BlendKeys(m_Values[at], m_Values[at + 1], (inTime - m_Times[at]) / (m_Times[at + 1] - m_Times[at]));
}
