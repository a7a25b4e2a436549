#include "engine/core/Event.h"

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
	if (inListener->m_IsRemoved) return;
	inListener->m_IsRemoved = true;
	if (inListener->m_Owner != nullptr)
	{
		Listener **at = &inListener->m_Owner->m_Listeners;
		while (*at != inListener) at = &(*at)->m_NextOfOwner;
		*at = inListener->m_NextOfOwner;
	}
	--m_NumLiving;
	m_IsDirty = true;
	if (m_Depth == 0) Sweep();
}

void EventBase::RemoveOf(Component &inOwner, bool inOnlyWhileEnabled)
{
	for (Listener *at = inOwner.m_Listeners, *next; at != nullptr; at = next)
	{
		next = at->m_NextOfOwner;
		if (!inOnlyWhileEnabled || at->m_Lasts == ELasts::WhileEnabled) at->m_Event->Remove(at);
	}
}

void EventBase::Sweep()
{
	m_Last = nullptr;
	for (Listener **at = &m_First; *at != nullptr; )
		if (Listener *const listener = *at; listener->m_IsRemoved)
		{
			*at = listener->m_Next;
			listener->m_Delete(listener);
		}
		else
		{
			m_Last = listener;
			at = &listener->m_Next;
		}
	m_IsDirty = false;
}

void EventBase::Clear()
{
	++m_Depth;												// Nothing is freed before all are marked
	for (Listener *at = m_First; at != nullptr; at = at->m_Next) Remove(at);
	Leave();
}

EventBase::~EventBase() { Clear(); }
