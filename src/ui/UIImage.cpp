#include "ui/UIImage.h"

namespace dorvo {

DORVO_CLASS(UIImage);

}  // namespace dorvo
