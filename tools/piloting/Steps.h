#pragma once

namespace Piloting {

class Pilot;
class Step;

// Throws StepFailure.
void TakeStep(Pilot& pilot, Step& step);

}  // namespace Piloting
