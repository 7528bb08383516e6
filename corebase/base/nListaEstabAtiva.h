#pragma once
#include "nClientDataSet.h"

/// The rows of ESTAB that were active on some day of the period, by company and establishment. Both are chosen by inclusion
/// lists ("1;3..5"); an empty one means all.
std::unique_ptr<TnClientDataSet> CriarListaEstabAtiva(const QString &empresas, const QString &estabs, TDateTime dataInicial,
                                                      TDateTime dataFinal);
/// The same whether they are active or not.
std::unique_ptr<TnClientDataSet> CriarListaEmpresaEstab(const QString &empresas, const QString &estabs,
                                                        const QString &ordem = "CODIGOEMPRESA, CODIGOESTAB");
/// The heading of an establishment's messages: "Empresa 1, filial 2 - Aurora Ltda".
QString CriarTextoItemEstab(int64_t empresa, int64_t estab);
/// The inclusion list of a group's companies, as far as the given list has them. Empty, which restricts nothing, for group 0;
/// "0", which no company has, when none is left.
QString EmpresasGrupoCalculo(int64_t grupo, const QString &empresas);
