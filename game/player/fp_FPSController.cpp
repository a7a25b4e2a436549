// Not written yet: what has an empty body does nothing
#pragma clang diagnostic ignored "-Wunused-private-field"
#include "game/player/fp_FPSController.h"
#include "engine/core/World.h"

COMPONENT(fp_FPSController);

bool fp_FPSController::Jump() { return { }; }
void fp_FPSController::Stop() { }
Vec3 fp_FPSController::Velocity() const { return { }; }
void fp_FPSController::OnCreated() { }
void fp_FPSController::OnFrame() { }
void fp_FPSController::OnControllerTouched(const ControllerTouch &) { }
void fp_FPSController::UpdateMoves() { }
void fp_FPSController::FixedMove() { }
float fp_FPSController::GetSlopeMultiplier() const { return { }; }
void fp_FPSController::AbsorbHorisontalForce(const Vec3 &) { }
void fp_FPSController::AbsorbUpForce(float) { }
