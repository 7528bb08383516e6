#pragma once

/// For importers: they serve a run of the download service.
inline bool FEhImportacaoDrelm = false;
/// The text file that was imported last still has lines that were not taken.
inline bool FPodeReimportar = false;
