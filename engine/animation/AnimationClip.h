#pragma once
#include "engine/core/Enum.h"
#include "engine/core/Math.h"
#include "engine/core/Resource.h"

ENUM(EWrapMode, Default, Once, Loop, PingPong, ClampForever)				///< Default is the clip's own, which is Once when it says nothing

/// A movement of nodes, and of components' fields, over time: from a glTF file or a short text (.clip). It may be no more than a name and a length
class AnimationClip final : public Resource
{
public:
	RESOURCE_CLASS(AnimationClip);
	void				Load(const std::string &inFile) override;

	template <class T> struct Curve
	{
		std::vector<float> m_Times;
		std::vector<T>	m_Values;
		bool			m_IsStepped = false;
	};
	struct NodeTrack														///< Empty curves leave the node's own values
	{
		std::string		m_Node;												///< Path from the animated object
		Curve<Vec3>		m_Positions, m_Scales;
		Curve<Quat>		m_Rotations;
	};
	struct FieldTrack { std::string m_Node, m_Component, m_Field; Curve<Color> m_Values; };	///< Numbers, vectors and colours alike
	struct Call { float m_Time; std::string m_Operation; std::string m_Text; };				///< Of any component on the animated object

	std::string			m_Name;
	float				m_Length = 0;
	EWrapMode			m_WrapMode = EWrapMode::Default;
	std::vector<NodeTrack> m_Nodes;
	std::vector<FieldTrack> m_Fields;
	std::vector<Call>	m_Calls;
};
