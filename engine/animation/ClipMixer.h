#pragma once
#include "engine/animation/AnimationClip.h"
#include "engine/core/SceneObject.h"

/// Places of a clip's tracks among all that its object's clips move; -1 where it has none
struct ClipTracks
{
	std::vector<int16_t> m_Nodes, m_Fields;
};

/// A clip's part in a pose
struct ClipShare
{
	const AnimationClip *m_Clip;
	const ClipTracks *	m_Tracks;
	int					m_Layer;
	float				m_Weight;
	float				m_Time;
};

/// Writes what the playing clips of one object say together into the nodes and fields that they move
class ClipMixer
{
public:
	explicit			ClipMixer(SceneObject &inObject)					: m_Object(inObject) { }
	ClipTracks			Bind(const AnimationClip &inClip);
	void				FindTargets();									///< Looks for nodes and fields that were missing so far. Runs whenever a clip starts
	void				Mix(const std::vector<ClipShare> &inShares);		///< The shares must be sorted: higher layers first

	void				FadeFromPose(float inSeconds);						///< The present pose gives way to what the clips say
	void				SmoothBreak(float inSeconds);						///< A jump that the next mix would make is spread over this time
	void				Advance(float inSeconds);

private:
	struct Node
	{
		std::string		m_Path;
		Ref<SceneObject> m_Object;
		bool			m_IsFound = false;									///< It was looked for and found once; it may be destroyed since
		Pose			m_Pose;												///< The old pose, which gives way during a fade
		Pose			m_Offset;											///< What is left of a smoothed jump: it is added to what the clips say
	};
	using Write = void (void *outField, const Color &inValue);
	struct FieldTarget
	{
		std::string		m_Node, m_Component, m_Field;
		Ref<Component>	m_Owner;
		void *			m_Value = nullptr;									///< Inside the owner
		Write *			m_Write = nullptr;
	};
	void				Find(FieldTarget &ioTarget);

	SceneObject &		m_Object;
	std::vector<Node>	m_Nodes;
	std::vector<FieldTarget> m_Fields;
	bool				m_HasNew = false, m_MissesTargets = false;
	bool				m_HasPosed = false;
	float				m_PoseWeight = 0, m_PoseFade = 0;
	float				m_OffsetWeight = 0, m_OffsetFade = 0;
	bool				m_HasBreak = false;									///< The next mix measures the offsets that SmoothBreak spreads
};
