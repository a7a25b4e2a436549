#include "engine/input/Input.h"
#include "tools/pilot/PilotDevice.h"

static constexpr const char *cKeyNames[] = { "Fire", "Reload", "SwitchWeapon", "SpecialAbility", "Explosion", "Panic", "Use", "Interaction", "C" };
static_assert(std::size(cKeyNames) == size_t(PilotDevice::EKey::Count));

static constexpr float cDegreesPerPixel = 0.1f;

namespace
{
	class KeysAndMouse final : public PilotDevice
	{
		void			Send(const Wishes &inWishes, double inFrameTime) override;
		void			LetGo() override									{ Send({ }, 0); }

		struct Key
		{
			void		Hold(const char *inName, bool inIsDown)
			{
				if (std::exchange(m_IsDown, inIsDown) != inIsDown) Input::Play::Hold(inName, inIsDown? 1 : 0);
			}

			bool		m_IsDown = false;
		};

		Key				m_Forward, m_Back, m_Left, m_Right;
		std::array<Key, size_t(EKey::Count)> m_Keys;
	};
}

/// Sends the keys. They allow eight directions for walking, of which the nearest is used
void KeysAndMouse::Send(const Wishes &inWishes, double)
{
	static constexpr float cHalfSector = 0.383f;							// The sine of 22.5 degrees
	m_Forward.Hold("W", inWishes.m_Walk.y > cHalfSector);
	m_Back.Hold("S", inWishes.m_Walk.y < -cHalfSector);
	m_Left.Hold("A", inWishes.m_Walk.x < -cHalfSector);
	m_Right.Hold("D", inWishes.m_Walk.x > cHalfSector);
	for (size_t i = 0; i < m_Keys.size(); ++i) m_Keys[i].Hold(cKeyNames[i], inWishes.m_Keys[i]);
	Input::Play::MoveMouse(inWishes.m_Turn * (1 / cDegreesPerPixel));
}

std::unique_ptr<PilotDevice> PilotDevice::MakeKeys() { return std::make_unique<KeysAndMouse>(); }

std::unique_ptr<PilotDevice> PilotDevice::Make(EKind inKind)
{
	switch (inKind)
	{
	case EKind::Touch:	return MakeThumbs();
	case EKind::Pad:	return MakePad();
	default:			return MakeKeys();
	}
}
