#pragma once

/// From now on questions, messages and progress are shown in windows.
void InstalarDialogos();
