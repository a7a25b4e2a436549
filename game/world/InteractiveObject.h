#pragma once
#include "engine/core/Task.h"
#include "engine/sound/AudioClip.h"
#include "game/player/controls/ControllerManager.h"

/// Something to walk up to. It is used as soon as the player is near: boxes, money, loot
class InteractiveObject : public Component
{
public:
	FIELD(float, m_Distance_X, 1);											///< Metres
	FIELD(Res<AudioClip>, m_PickUpSound);
	FIELD(float, m_PlayerOffsetY, 0.5f);									///< Above his feet: from there it is measured

	virtual bool		OnUse();											///< True when it was used: it is switched off then

protected:
	void				OnCreated() override;
	void				OnEnabled() override;
	void				OnDisabled() override;
	virtual Task		GetHandlingCourutine();								///< What watches for the player
	Task				UpdateSelfNoActionRequired();
	void				GetDistanceNoY2(const Vec3 &inObjectPos, const Vec3 &inPlayerPos, float &outDistance2, float &outDistance2NoY) const;
	bool				IsInRange(float inDistance2, float inDistance2NoY) const	{ return inDistance2 <= m_Distance2 && inDistance2NoY < m_Distance2NoY; }
	static Wait			WaitForNextLook(float inDistance2);					///< The farther away he is, the longer
	void				PlayPickUpSound() const;

	Ref<SceneObject>	m_PlayerTransform;
	float				m_Distance2 = 0, m_Distance2NoY = 0;				///< Squared: in space, and seen from above
	Vec3				m_CachedPosition;									///< What moves by itself keeps it right
	TaskID				m_WatchID;
};

/// Something that is used by the use button, when the player stands before it and looks there
class InteractiveUsableObject : public InteractiveObject
{
public:
	FIELD(std::string, m_Verb, "USE");										///< In the prompt

	bool				OnUse() override;									///< It stays there

protected:
	void				OnDisabled() override;
	void				RekeaseButton();									///< It is no longer watched for, and the button is free
	Task				GetHandlingCourutine() override						{ return UpdateSelfActionRequired(); }
	virtual bool		GetIsEnabled() const								{ return true; }	///< A press would work now: else the button is red
	virtual bool		GetIsVisible() const								{ return true; }

private:
	Task				UpdateSelfActionRequired();
	static bool			CheckCorrectDirection(const Vec3 &inObjectPos, const SceneObject &inPlayer);
	void				Offer(bool inIsOffered);
	void				OnButtonPressed(const ControllerManager::ButtonStateInfo &inButtonState);

	bool				m_IsInValidRangeAndAngle = false;
};
