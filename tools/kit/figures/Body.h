#pragma once
#include "tools/kit/shapes/ModelRecipe.h"

/// What a motion says about one node at one moment
struct NodeValues
{
	Vec3				m_Turn, m_Move;										///< Against how the figure was built
	Vec3				m_Place;											///< Of a foot or hand that reaches for something, in the figure's space
	float				m_Pitch = 0, m_Yaw = 0;								///< Of a foot that stands
	float				m_Reach = 0;										///< 0: it hangs where the turns above bring it; 1: it is at its place

	NodeValues			operator * (float inF) const						{ return { m_Turn * inF, m_Move * inF, m_Place * inF, m_Pitch * inF, m_Yaw * inF, m_Reach * inF }; }
	NodeValues			operator + (const NodeValues &inV) const			{ return { m_Turn + inV.m_Turn, m_Move + inV.m_Move, m_Place + inV.m_Place, m_Pitch + inV.m_Pitch, m_Yaw + inV.m_Yaw, m_Reach + inV.m_Reach }; }
};

/// The bones of a figure. It finds how legs and arms bend to bring feet and hands where they shall be, and keeps all above the floor.
/// A limb is what ends in a node called Foot... or Hand..., with the two nodes above it
class Body
{
public:
	explicit			Body(const ModelRecipe &inRecipe);
	int					Find(std::string_view inName) const;				///< -1 when there is none
	bool				IsFoot(int inNode) const							{ return m_Nodes[inNode].m_Name.starts_with("Foot"); }
	bool				IsHand(int inNode) const							{ return m_Nodes[inNode].m_Name.starts_with("Hand"); }

	std::vector<Pose>	Solve(const std::vector<NodeValues> &inValues) const;	///< Places of all nodes under their parents

	struct Node
	{
		std::string		m_Name;
		int				m_Parent;
		Pose			m_Rest;
		std::vector<Vec3> m_Hull;											///< Corners that stick out farthest
		int				m_Limb = -1;										///< The foot or hand of the limb that it belongs to
	};
	std::vector<Node>	m_Nodes;

private:
	struct Standing { Vec3 m_Ankle; Quat m_Turn; };
	Standing			Stand(int inFoot, const NodeValues &inValues, float inPitch) const;
	void				Place(std::vector<Pose> &ioWorld, const std::vector<Pose> &inLocal, int inFrom) const;	///< A node and all that hangs on it
	float				GetLowest(const std::vector<Pose> &inWorld, int inNode) const;
	float				GetLength(int inEnd) const;
	void				PlaceLeg(std::vector<Pose> &ioWorld, std::vector<Pose> &ioLocal, int inFoot, const NodeValues &inValues) const;
	void				PlaceArm(std::vector<Pose> &ioWorld, std::vector<Pose> &ioLocal, int inHand, const Vec3 &inPlace) const;
	void				SetWorldTurn(std::vector<Pose> &ioWorld, std::vector<Pose> &ioLocal, int inNode, const Quat &inTurn) const;
};
