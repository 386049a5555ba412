// The usual movements of the UI. Each starts from the value at the time when it starts.
#pragma once
