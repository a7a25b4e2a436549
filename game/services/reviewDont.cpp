#include "engine/core/Log.h"
#include "engine/core/World.h"
#include "engine/platform/Platform.h"
#include "game/services/NativeClasses.h"

/// Asks for a review at the first visit to the armory in a run of the game
class reviewDont : public Component
{
public:
	STATIC_FIELD(Ref<reviewDont>, review);									///< The instance that survives loads

	void				ShowPopUp()											{ StartTask(this, RateMe()); }

private:
	void				OnCreated() override;
	void OnEnabled() override
	{
		World::OnSceneLoaded.Add(this, &reviewDont::OnSceneLoaded, ELasts::WhileEnabled);
	}
	void				OnSceneLoaded(const SceneLoad &inLoad);
	Task				RateMe();

	int32_t				ShopMenuVisited = 0;
};

COMPONENT(reviewDont, .m_Operations = { OPERATION(reviewDont, ShowPopUp) });

void reviewDont::OnCreated()
{
	if (review) return World::Destroy(GetObject());
	review = this;
	GetObject().SetSurvivesLoads();
}

void reviewDont::OnSceneLoaded(const SceneLoad &inLoad)
{
	if (review != this || inLoad.m_HasFailed) return;						// A second instance destroys itself, but exists until the frame ends
	Log::Info("Current Scene Loaded:", inLoad.m_Scene);
	if (inLoad.m_Scene != "ShopMenu") return;
	Log::Info("Shopmenu count=", ++ShopMenuVisited);
	if (ShopMenuVisited > 1) return;
	Log::Info("Should show rate popup");
	ShowPopUp();
}

Task reviewDont::RateMe()
{
	Log::Info("inside Rate me func");
	const NativeRef client = Platform::FindClass(NativeClasses::cReview);
	if (client == nullptr) co_return;
	const NativeRef request = client->Call<NativeRef>("requestReviewFlow");
	while (!request->Call<bool>("isDone")) co_await NextFrame();
	if (!request->Call<bool>("isSuccessful")) co_return;
	const NativeRef launch = client->Call<NativeRef>("launchReviewFlow", { request->Invoke("getResult", { }) });
	while (!launch->Call<bool>("isDone")) co_await NextFrame();
}
