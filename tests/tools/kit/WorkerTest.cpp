#include "engine/animation/Animation.h"
#include "engine/physics/Collider.h"
#include "engine/picture/Renderer.h"
#include "engine/core/Text.h"
#include "tests/support/WorldTest.h"

/// The workers of all builds carry what the game looks for by name
struct WorkerTest : WorldTest, testing::WithParamInterface<const char *>
{
	void					SetUp() override
	{
		WorldTest::SetUp();
		Scene(Text("<use template='Enemies/", GetParam(), "' name='Enemy'/>"));
		m_Enemy = World::Find("/Enemy");
		m_Animation = m_Enemy->GetBelow<Animation>();
	}
	SceneObject &			Get(const char *inName) const						{ return *m_Animation->GetObject().FindBelow(inName); }
	void					Pose(const char *inClip, double inTime) const
	{
		AnimationState &state = *m_Animation->Find(inClip);
		m_Animation->Play(inClip);
		state.m_Speed = 0;
		state.m_Time = inTime;
		m_Animation->Sample();
	}

	/// Name of the bone that reaches deepest, when that is in the floor
	std::string				FindSunken() const
	{
		const SkinnedRenderer &skin = *m_Enemy->GetBelow<SkinnedRenderer>();
		const Mesh &mesh = *skin.m_Mesh;
		float lowest = -0.03f;
		std::string sunken;
		for (size_t i = 0; i < mesh.m_Positions.size(); ++i)
		{
			SceneObject &bone = *skin.m_Bones[mesh.m_Bones[i]];
			if (const float y = (bone.GetPose() * (mesh.m_BindPoses[mesh.m_Bones[i]] * mesh.m_Positions[i])).y; y < lowest)
			{
				lowest = y;
				sunken = Text(bone.GetName(), " by ", -y);
			}
		}
		return sunken;
	}

	SceneObject *			m_Enemy = nullptr;
	Animation *				m_Animation = nullptr;
};
INSTANTIATE_TEST_SUITE_P(Builds, WorkerTest, testing::Values("Worker", "WorkerBroad", "WorkerLean"));

TEST_P(WorkerTest, HasEveryClipAndPart)
{
	for (const char *clip : { "mo_normal-idle_a", "mo_normal-idle_b", "mo_normal-walk_a", "mo_normal-walk_b", "mo_normal-run_a", "mo_normal-turnleft_a", "mo_normal-turnright_a",
		"sp_attack-normal_a", "sp_attack-normal_b", "sp_attack-normal_c", "sp_hitarmleft-normal_a", "sp_hitarmright-normal_a", "sp_spasm-normal_a", "sp_jump-normal_a", "sp_scream-normal_a",
		"mo_prone-idle_a", "mo_prone-walk_a", "sp_attack-prone_a", "sp_normal#prone", "sp_prone#normal", "sp_normal#deadfront", "sp_normal#deadback", "sp_normal#deadfrontLeft", "sp_normal#deadfrontRight",
		"sp_prone#deadfront", "sp_prone#deadback", "sp_deadfront#normal", "sp_deadback#normal" })
		EXPECT_NE(m_Animation->Find(clip), nullptr) << clip;
	std::map<std::string, int> tags;
	for (Collider *part : m_Animation->GetObject().GetAllBelow<Collider>()) ++tags[part->GetObject().GetTag()];
	for (const char *tag : { "body_head", "body_arm_left", "body_arm_right", "body_leg_left", "body_leg_right", "body_chest" }) EXPECT_GT(tags[tag], 0) << tag;

	const std::vector<Renderer *> renderers = m_Enemy->GetAllBelow<Renderer>();
	ASSERT_EQ(renderers.size(), 1u) << "one draw call";
	const float height = renderers[0]->GetBounds().m_Max.y;
	Get("head").GetParent()->SetLocalScale({ });
	EXPECT_LT(renderers[0]->GetBounds().m_Max.y, height - 0.05f) << "the head comes off";
}

/// At a walk's own pace, a foot on the ground stays where it is
TEST_P(WorkerTest, FeetDontSlide)
{
	for (const char *walk : { "mo_normal-walk_a", "mo_normal-walk_b", "mo_normal-run_a" })
	{
		const AnimationClip &clip = *m_Animation->Find(walk)->m_Clip;
		ASSERT_GT(clip.m_Pace, 0.3f) << walk;
		std::map<const char *, Vec3> stands;
		for (float time = 0; time < clip.m_Length * 2; time += 1 / 60.0f)
		{
			m_Enemy->SetPosition({ 0, 0, clip.m_Pace * time });
			Pose(walk, time);
			for (const char *foot : { "FootLeft", "FootRight" })
			{
				const ::Pose place = Get(foot).GetPose();
				const Vec3 toes = place * Vec3{ 0, -0.086f, 0.17f };
				EXPECT_GT(toes.y, -0.02f) << walk << ' ' << foot << " is in the floor at " << time;
				if (toes.y > 0.002f) stands.erase(foot);
				else if (const auto [stood, isNew] = stands.try_emplace(foot, toes); !isNew) EXPECT_LT(GetDistance(toes, stood->second), 0.012f + clip.m_Pace * 0.006f) << walk << ' ' << foot << " slides at " << time;
			}
		}
	}
}

TEST_P(WorkerTest, LoopsHaveNoJumpAndTheDeadLieOnTheFloor)
{
	for (const auto &state : m_Animation->GetStates())
	{
		const AnimationClip &clip = *state->m_Clip;
		if (clip.m_WrapMode == EWrapMode::Loop)
			for (const AnimationClip::NodeTrack &track : clip.m_Nodes) EXPECT_LT(GetAngle(track.m_Rotations.m_Values.front(), track.m_Rotations.m_Values.back()), 0.1f) << clip.GetName() << ' ' << track.m_Node;
		else if (clip.GetName().find("#dead") != std::string::npos)
		{
			Pose(clip.GetName().c_str(), clip.m_Length);
			EXPECT_LT(Get("Head").GetPosition().y, 0.4f) << clip.GetName();
			EXPECT_LT(Get("Hips").GetPosition().y, 0.4f) << clip.GetName();
			EXPECT_EQ(FindSunken(), "") << clip.GetName();
		}
	}
}
