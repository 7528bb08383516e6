#pragma once
#include "nClasses.h"

class TField;
class TnClientDataSet;

// What both kinds of ISS fields, those of the database and those that come with the program, do with their forms.
namespace nFisCamposISS {

/// Switches fields, joined by ";", of the module that shows this one. Those that it hasn't are skipped.
void Habilitar(const TField &campo, const QString &nomes, bool sim);
/// Runs the rules that choices have for being entered, so that a form opens with the right fields closed.
void AplicarRegras(const TnClientDataSet &dados);
/// Of another field of its row; empty where there is none of that name.
QString TextoDe(const TField &campo, const QString &nome);
/// A column of the row that the person picks; missing when he or she gives up.
Variant Escolher(const QString &consulta, const QString &coluna);

/// Links find their rows by a class. This enters one that looks like a declared consultation but has rows of its own, in the
/// place of an earlier one of this suffix. Nothing happens where the consultation isn't there.
void DerivarConsulta(const QString &consulta, const QString &sufixo, const std::function<void(TnClasse &)> &ajustar);
/// Makes the field a code of that consultation.
void Ligar(TField &campo, const QString &consulta, const QString &chave, const QString &descricao);
/// The condition on SERVICOMUNICIPAL for a kind of service; the general ones where it has none.
QString ServicosDoTipo(int64_t tipo);
/// Gives a code of the municipal services those of the condition only. The kinds share their codes, so that the description beside
/// a code must come from the same rows as the search.
void FiltrarServicos(TField &campo, const QString &condicao);

}
