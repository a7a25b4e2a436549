#pragma once
#include "engine/core/Event.h"
#include "game/core/CustomEvent.h"

// Graphs add these components to the objects that they listen to, and share them

/// Raises each of its events once, in its first frame
class Flow_GraphStart final : public Component
{
public:
	Event<void ()>		OnStart, OnLateStart;

private:
	void				OnFrame() override;
	void				OnLate() override;

	bool				m_HasStarted = false;
};

class Flow_EachFrame final : public Component
{
public:
	Event<void ()>		OnUpdate, OnLateUpdate, OnFixedUpdate;

private:
	void				OnFrame() override									{ OnUpdate.Raise(); }
	void				OnLate() override									{ OnLateUpdate.Raise(); }
	void				OnPhysicsStep() override							{ OnFixedUpdate.Raise(); }
};

/// Passes on the messages that reach its object, whatever their names
class Flow_CustomEvents final : public Component
{
public:
	Event<void (const CustomEvent &)> OnCustomEvent;						///< Raised for events without a value
	Event<void (const CustomEvent &)> OnCustomEventObject;					///< Raised for events that carry an object

	void				Receive(const CustomEvent &inEvent)					{ (inEvent.m_Value? OnCustomEventObject : OnCustomEvent).Raise(inEvent); }
};

/// Raises its event in each frame in which a key or button is held, and once more afterwards
class Flow_KeyInput final : public Component
{
public:
	Event<void ()>		OnKeyInput;

private:
	void				OnFrame() override;

	bool				m_WasHeld = false;
};
