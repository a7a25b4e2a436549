#pragma once
#include "engine/core/Event.h"
#include "engine/core/Task.h"
#include <memory>

/// A request to control something that has one owner at a time, such as the time scales or the cameras. The manager
/// (ProfileManagerBase.h) activates the requested profile with the lowest priority number. The manager shares ownership of each profile, since a profile may
/// still be ending when its owner is gone
class IProfile : public std::enable_shared_from_this<IProfile>
{
public:
	CLASS_ENUM(State, Disabling, Disabled, Enabling, Enabled, Suspending, Suspended, Resuming)
	CLASS_ENUM(RequestedState, Disabled, Enabled, Suspended)

						IProfile(int inPriority, std::string inName)		: m_Priority(inPriority), m_Name(std::move(inName)) { }
	virtual				~IProfile() = default;

	// ---- Changes of the profile's state. Each task ends when its change is complete. A later change replaces an earlier one
	Task				Start()												{ return Change(shared_from_this(), State::Enabling); }
	Task				Stop()												{ return Change(shared_from_this(), State::Disabling); }
	Task				Resume()											{ return Change(shared_from_this(), State::Resuming); }
	Task				Suspend()											{ return Change(shared_from_this(), State::Suspending); }
	bool				operator < (const IProfile &inProfile) const		{ return m_Priority < inProfile.m_Priority; }
	bool				operator > (const IProfile &inProfile) const		{ return inProfile < *this; }
	void				Cancel();											///< Ends the profile at once, without raising events
	virtual bool		IsSuspendable() const = 0;

	Event<void (IProfile &)> OnStarted, OnStopped, OnResumed, OnSuspended;
	int					m_Priority;											///< The requested profile with the lowest number wins
	std::string			m_Name;												///< For messages
	State				m_ActualState = State::Disabled;
	RequestedState		m_RequestedState = RequestedState::Disabled;		///< Only the manager writes this

protected:
	virtual Wait		Act(State inChange) = 0;							///< Starts a change, which is complete when the returned wait is over
	virtual void		ActCancel() = 0;

private:
	static Task			Change(std::shared_ptr<IProfile> inSelf, State inChange);
};

/// A profile that calls a function of its owner, a component, when it starts, stops, resumes or is suspended. If the owner is gone or switched off, the change
/// is complete at once
template <class T>
class ActionProfile : public IProfile
{
public:
	struct Actions
	{
		Task			(T::*m_Start)();
		Task			(T::*m_Stop)();
		Task			(T::*m_Resume)();
		Task			(T::*m_Suspend)();									///< If null, the profile is cancelled instead of suspended
		void			(T::*m_Cancel)();
	};

						ActionProfile(T *inOwner, const Actions &inActions, int inPriority, std::string inName)	: IProfile(inPriority, std::move(inName)),
							m_Owner(inOwner), m_Actions(inActions) { }
	T *					Owner() const										{ return m_Owner.Get(); }
	bool				IsSuspendable() const override						{ return m_Actions.m_Suspend != nullptr; }

private:
	Wait				Act(State inChange) override;
	void				ActCancel() override								{ if (T *const owner = Owner()) (owner->*m_Actions.m_Cancel)(); }

	Ref<T>				m_Owner;
	Actions				m_Actions;
};

template <class T> Wait ActionProfile<T>::Act(State inChange)
{
	TaskID task;
	T *const owner = Owner();
	const auto action = inChange == State::Enabling? m_Actions.m_Start : inChange == State::Disabling? m_Actions.m_Stop
		: inChange == State::Resuming? m_Actions.m_Resume : m_Actions.m_Suspend;
	if (owner != nullptr && owner->GetObject().IsActive()) task.Start(owner, (owner->*action)());
	return task;
}

/// A profile that switches components on and off; its changes take no time
template <class T>
class BehaviourProfile : public IProfile
{
public:
	using List = std::vector<Ref<T>>;

						BehaviourProfile(List inOn, List inOff, int inPriority, std::string inName)	: IProfile(inPriority, std::move(inName)),
							m_BehavioursOn(std::move(inOn)), m_BehavioursOff(std::move(inOff)) { }
	bool				IsSuspendable() const override						{ return true; }

	List				m_BehavioursOn, m_BehavioursOff;

private:
	static void			Switch(const List &inList, bool inOn)
	{
		for (const Ref<T> &one : List(inList))
			if (one) one->SetEnabled(inOn);
	}
	void				ActCancel() override								{ Switch(m_BehavioursOn, false); }
	Wait				Act(State inChange) override
	{
		const bool isOn = inChange == State::Enabling || inChange == State::Resuming;
		Switch(m_BehavioursOn, isOn);
		Switch(m_BehavioursOff, !isOn);
		return { EWait::End };
	}
};
