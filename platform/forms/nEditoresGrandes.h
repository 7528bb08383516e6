#pragma once
#include "nEditores.h"

std::unique_ptr<TnEditor> CriarEditorMemo(TnFraControle &dono);
/// The source of a page or style sheet.
std::unique_ptr<TnEditor> CriarEditorHtml(TnFraControle &dono);
/// Formatted text, kept as HTML.
std::unique_ptr<TnEditor> CriarEditorRico(TnFraControle &dono);
/// A picture; the field holds the bytes of its file.
std::unique_ptr<TnEditor> CriarEditorImagem(TnFraControle &dono);
