#include "engine/animation/Animation.h"
#include "game/weapons/inventory/WeaponDefs.h"
#include "tests/support/WorldTest.h"

struct WeaponContentTest : WorldTest
{
	/// Of all below, by path: clips may leave nothing behind
	static std::map<std::string, Pose> GetPoses(const SceneObject &inObject)
	{
		std::map<std::string, Pose> poses{ { inObject.GetPath(), inObject.GetLocalPose() } };
		for (const SceneObject *child : inObject.GetChildren())
			if (child->GetName() != "Arm" && child->GetName() != "Shell") poses.merge(GetPoses(*child));	// Forearms follow by themselves; rounds come from out of sight
		return poses;
	}
	static std::string	Compare(const SceneObject &inObject, const std::map<std::string, Pose> &inBefore)
	{
		std::string moved;
		for (const auto &[path, pose] : GetPoses(inObject))
			if (const Pose &before = inBefore.at(path); GetDistance(pose.m_Position, before.m_Position) > 1e-4f || std::abs(pose.m_Rotation.Dot(before.m_Rotation)) < 0.9999f) moved += path + " ";
		return moved;
	}
};

/// What a shooter looks for, and each clip begins and ends with the weapon as it is held; a reload of single rounds ends so after its last part
TEST_F(WeaponContentTest, ClipsBeginAndEndWhereTheWeaponRests)
{
	const struct { WeaponDefs::WeaponID m_Weapon; const char *m_Character; std::vector<std::vector<const char *>> m_Clips; } cWeapons[] =
	{
		{ WeaponDefs::WeaponID::Hands, "ZezovaRevav", { { "Idle" } } },
		{ WeaponDefs::WeaponID::Hands, "DezoVuvo", { { "Idle" } } },
		{ WeaponDefs::WeaponID::Paralyzer, "ZezovaRevav", { { "Idle" }, { "Shoot" } } },
		{ WeaponDefs::WeaponID::Bow, "DezoVuvo", { { "Idle" }, { "Nock", "Draw", "Shoot" } } },
		{ WeaponDefs::WeaponID::Crossbow, "DezoVuvo", { { "Idle" }, { "Reload", "Shoot" } } },
		{ WeaponDefs::WeaponID::M1912Future, "ZezovaRevav", { { "Idle" }, { "Shoot" }, { "Shoot_empty" }, { "Reload" } } },
		{ WeaponDefs::WeaponID::AK48, "ZezovaRevav", { { "Idle" }, { "Shoot" }, { "Shoot_empty" }, { "Reload" } } },
		{ WeaponDefs::WeaponID::RemShotGun, "DezoVuvo", { { "Idle" }, { "Shoot" }, { "Shoot_empty" }, { "Reload_in", "Reload", "Reload", "Reload_out" } } },
		{ WeaponDefs::WeaponID::SmashWeston, "DezoVuvo", { { "Idle" }, { "Shoot" }, { "Shoot_empty" }, { "Reload" } } },
		{ WeaponDefs::WeaponID::Gaussian, "ZezovaRevav", { { "Idle" }, { "Shoot" }, { "Shoot_empty" }, { "Reload" } } },
		{ WeaponDefs::WeaponID::Gaussian, "DezoVuvo", { { "Idle" }, { "Shoot" }, { "Shoot_empty" }, { "Reload" } } },
		{ WeaponDefs::WeaponID::Commando, "ZezovaRevav", { { "Idle" }, { "Shoot" }, { "Shoot_empty" }, { "Reload" } } },
		{ WeaponDefs::WeaponID::Karabina, "ZezovaRevav", { { "Idle" }, { "Shoot" }, { "Shoot_empty" }, { "Reload" } } },
		{ WeaponDefs::WeaponID::Hammershot, "DezoVuvo", { { "Idle" }, { "Shoot" }, { "Shoot_empty" }, { "Reload" } } },
		{ WeaponDefs::WeaponID::Spassitel, "DezoVuvo", { { "Idle" }, { "Shoot" }, { "Shoot_empty" }, { "Reload" } } },
		{ WeaponDefs::WeaponID::MiniGun, "DezoVuvo", { { "Idle" }, { "Shoot" }, { "Reload" } } },
		{ WeaponDefs::WeaponID::Rarira, "ZezovaRevav", { { "Idle" }, { "Shoot" }, { "Reload" } } },
		{ WeaponDefs::WeaponID::ChainSaw, "DezoVuvo", { { "Idle" }, { "FireIn", "FireOut" } } },
		{ WeaponDefs::WeaponID::FragGrenade, "ZezovaRevav", { { "Idle" }, { "Shoot" } } },
		{ WeaponDefs::WeaponID::ShockGrenade, "DezoVuvo", { { "Idle" }, { "Shoot" } } },
		{ WeaponDefs::WeaponID::TripMine, "ZezovaRevav", { { "Idle" }, { "Shoot" }, { "Reload" } } },
	};
	for (const auto &weapon : cWeapons)
	{
		const std::string name = Text("WEAPON_", ToName(weapon.m_Weapon), "_", weapon.m_Character);
		Scene(Text("<use template='Weapons/", name, "'/>"));
		SceneObject &object = *World::Find(Text("/", name));
		ASSERT_EQ(object.GetAllBelow<Animation>().size(), 1u) << name;
		Animation &animation = *object.GetBelow<Animation>();
		animation.Stop();
		const std::map<std::string, Pose> rest = GetPoses(object);
		for (const std::vector<const char *> &clips : weapon.m_Clips)
		{
			std::map<std::string, Pose> last = rest;
			for (const char *clip : clips)
			{
				ASSERT_TRUE(animation.Play(clip)) << name << " has no clip " << clip;
				AnimationState &state = *animation.Find(clip);
				animation.Sample();
				if (std::string_view(clip) != "Shoot") EXPECT_EQ(Compare(object, last), "") << name << " jumps as it begins " << clip;	// A shot may
				state.SetNormalizedTime(0.9999f);
				animation.Sample();
				last = GetPoses(object);
				animation.Stop();
			}
			EXPECT_EQ(Compare(object, rest), "") << name << " doesn't come to rest after " << clips.back();
		}
	}
}
