#pragma once
#include "engine/core/Component.h"

/// Survives all loads. When a cloud copy arrives that is newer than the progress on this device, opens the scene that copies it into the preference store
class CloudWatcher : public Component
{
public:
	STATIC_FIELD(Ref<CloudWatcher>, m_THIS);

	static void			CreateInstance();
	static void			DestroyInstance();

private:
	void				OnFirstRun() override										{ RegisterAll(); }
	void				OnDestroyed() override										{ UnregisterAll(); }
	void				RegisterAll();
	void				UnregisterAll();
	void				OnSignInSucceeded();
	void				OnCloudLoad(int inStatusCode, int inSaveSlot);
};
