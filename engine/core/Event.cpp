#include "engine/core/Event.h"
#include <utility>

void EventBase::Append(Listener *inListener, Component *inOwner, ELasts inLasts)
{
	inListener->m_Event = this;
	inListener->m_Number = ++m_Newest;
	inListener->m_Lasts = inLasts;
	inListener->m_Owner = inOwner;
	(m_Last != nullptr? m_Last->m_Next : m_First) = inListener;
	m_Last = inListener;
	++m_NumLiving;
	if (inOwner != nullptr)
	{
		inListener->m_NextOfOwner = inOwner->m_Listeners;
		inOwner->m_Listeners = inListener;
	}
}

Listener *EventBase::FindLast(const Component *inOwner, const char *inMethod) const
{
	Listener *last = nullptr;
	for (Listener *at = m_First; at != nullptr; at = at->m_Next)
		if (!at->m_IsRemoved && at->m_Owner == inOwner && std::memcmp(at->m_Method, inMethod, sizeof(at->m_Method)) == 0) last = at;
	return last;
}

void EventBase::Remove(Listener *inListener)
{
	Listener *removed = nullptr;
	Remove(*inListener, removed);
	Free(removed);
}

void EventBase::RemoveOf(Component &inOwner, bool inOnlyWhileEnabled)
{
	Listener *removed = nullptr;
	for (Listener *at = inOwner.m_Listeners, *next; at != nullptr; at = next)
	{
		next = at->m_NextOfOwner;
		if (!inOnlyWhileEnabled || at->m_Lasts == ELasts::WhileEnabled) at->m_Event->Remove(*at, removed);
	}
	Free(removed);
}

void EventBase::Remove(Listener &ioListener, Listener *&ioRemoved)
{
	if (ioListener.m_IsRemoved) return;
	ioListener.m_IsRemoved = true;
	if (ioListener.m_Owner != nullptr)
	{
		Listener **at = &ioListener.m_Owner->m_Listeners;
		while (*at != &ioListener) at = &(*at)->m_NextOfOwner;
		*at = ioListener.m_NextOfOwner;
	}
	--m_NumLiving;
	m_IsDirty = true;
	if (m_Raising == nullptr) Sweep(ioRemoved);
}

void EventBase::Sweep(Listener *&ioRemoved)
{
	m_Last = nullptr;
	for (Listener **at = &m_First; *at != nullptr; )
		if (Listener *const listener = *at; listener->m_IsRemoved)
		{
			*at = listener->m_Next;
			listener->m_Next = std::exchange(ioRemoved, listener);
		}
		else
		{
			m_Last = listener;
			at = &listener->m_Next;
		}
	m_IsDirty = false;
}

void EventBase::Free(Listener *inRemoved)
{
	while (Listener *const listener = inRemoved)
	{
		inRemoved = listener->m_Next;
		listener->m_Delete(listener);
	}
}

void EventBase::Raising::Tidy()
{
	if (m_Event != nullptr)
	{
		m_Event->m_Raising = m_Around;
		if (m_Around == nullptr) m_Event->Sweep(m_Left);
	}
	Free(m_Left);
}

void EventBase::Clear()
{
	const Raising raising(*this);							// Keeps the listeners in memory until all are marked as removed
	for (Listener *at = m_First; at != nullptr; at = at->m_Next) Remove(at);
}

EventBase::~EventBase()
{
	Clear();
	for (Raising *at = m_Raising; at != nullptr; at = at->m_Around)
	{
		at->m_Event = nullptr;
		if (at->m_Around == nullptr) at->m_Left = m_First;
	}
}
