#include "engine/picture/IdleInhibitor.h"
#include <SDL.h>
#include <SDL_syswm.h>
#include <cstring>
#include <utility>
#include <wayland-client.h>

// The protocol idle-inhibit-unstable-v1, as wayland-scanner would write it
static constexpr uint32_t cDestroy = 0, cCreateInhibitor = 1;
static const wl_message cInhibitorRequests[] = { { "destroy", "", nullptr } };
static const wl_interface cInhibitorInterface{ "zwp_idle_inhibitor_v1", 1, 1, cInhibitorRequests, 0, nullptr };
static const wl_interface *cCreateTypes[] = { &cInhibitorInterface, &wl_surface_interface };
static const wl_message cManagerRequests[] = { { "destroy", "", nullptr }, { "create_inhibitor", "no", cCreateTypes } };
static const wl_interface cManagerInterface{ "zwp_idle_inhibit_manager_v1", 1, 2, cManagerRequests, 0, nullptr };

static void Destroy(wl_proxy *inProxy) { wl_proxy_marshal_flags(inProxy, cDestroy, nullptr, 1, WL_MARSHAL_FLAG_DESTROY); }

static bool GetWayland(SDL_Window *inWindow, SDL_SysWMinfo &outInfo)
{
	SDL_VERSION(&outInfo.version);
	return SDL_GetWindowWMInfo(inWindow, &outInfo) == SDL_TRUE && outInfo.subsystem == SDL_SYSWM_WAYLAND;
}

static void TakeGlobal(void *outManager, wl_registry *inRegistry, uint32_t inName, const char *inInterface, uint32_t)
{
	if (std::strcmp(inInterface, cManagerInterface.name) != 0) return;
	*static_cast<wl_proxy **>(outManager) = static_cast<wl_proxy *>(wl_registry_bind(inRegistry, inName, &cManagerInterface, 1));
}

void IdleInhibitor::Open(SDL_Window *inWindow)
{
	static constexpr wl_registry_listener cListener{ &TakeGlobal, [](void *, wl_registry *, uint32_t) { } };
	SDL_SysWMinfo info;
	if (!GetWayland(inWindow, info)) return;
	m_Window = inWindow;
	wl_display *const display = info.info.wl.display;
	wl_event_queue *const queue = wl_display_create_queue(display);			// SDL's own events stay in theirs
	void *const wrapper = wl_proxy_create_wrapper(display);
	wl_proxy_set_queue(static_cast<wl_proxy *>(wrapper), queue);
	wl_registry *const registry = wl_display_get_registry(static_cast<wl_display *>(wrapper));
	wl_proxy_wrapper_destroy(wrapper);
	wl_registry_add_listener(registry, &cListener, &m_Manager);
	wl_display_roundtrip_queue(display, queue);
	wl_registry_destroy(registry);
	if (m_Manager != nullptr) wl_proxy_set_queue(m_Manager, nullptr);
	wl_event_queue_destroy(queue);
}

void IdleInhibitor::Close()
{
	Set(false);
	if (m_Manager != nullptr) Destroy(std::exchange(m_Manager, nullptr));
}

void IdleInhibitor::Set(bool inIsOn)
{
	SDL_SysWMinfo info;
	if (inIsOn == IsOn() || !IsThere()) return;
	if (!inIsOn) Destroy(std::exchange(m_Inhibitor, nullptr));
	else if (GetWayland(m_Window, info))
		m_Inhibitor = wl_proxy_marshal_flags(m_Manager, cCreateInhibitor, &cInhibitorInterface, 1, 0, nullptr, info.info.wl.surface);
}
