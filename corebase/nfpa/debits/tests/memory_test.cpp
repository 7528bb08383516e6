/*
 * Builds a calculation memory as a tree, where AddItem takes the parent's key and returns the new
 * one, and checks the lines that PegarDescrEvento makes of it. The memory is one shared object, so
 * the test empties and destroys it at the end.
 */
#include "nFpaDMMemoriaCalculo_U.h"
#include <gtest/gtest.h>

using namespace nFpaDMMemoriaCalculo_U;

TEST(MemoriaCalculo, AnEventIsToldByItsBasesReferenceAndValue)
{
    TnFpaDMMemoriaCalculo &m = MemCalc();
    m.IDEvento = m.AddItem(0, {.DS = "Férias", .Codigo = 30, .Tipo = 1});
    // This branch is read only when 6 months are asked for, and then its total of 7 replaces the
    // real 34.
    const int64_t recusada = m.AddItem(m.IDEvento, {m.MontarDescricaoMemoriaNaoUtilizada(6)});
    m.AddItem(m.AddItem(recusada, {"Valor"}), {"Total", "7"});
    const int64_t bases = m.AddItem(m.IDEvento, {"Bases"});
    const int64_t valores = m.AddItem(bases, {"Valores (Tipo 1)", "30"});
    m.AddItem(valores, {.DS = "Janeiro", .VLR = "10", .Filtro = 1});
    m.AddItem(valores, {.DS = "Fevereiro", .VLR = "20", .Filtro = 2});
    m.AddItem(bases, {"Valores Fixos (Tipo 2)", "0"});
    const int64_t horas = m.AddItem(m.AddItem(bases, {"Médias (Tipo 3)"}), {"Horas"});
    m.AddItem(horas, {"Janeiro", "8"});
    // Of the hours, only this last calculation is shown, not the months.
    m.AddItem(horas, {"Último Cálculo", "8 / 2"});
    m.AddItem(m.IDEvento, {"Referência"});
    m.AddItem(m.AddItem(m.IDEvento, {"Valor"}), {"Total", "34"});

    const auto texto = [&](int evento, int filtro, int meses) { return m.PegarDescrEvento(evento, filtro, meses).join('|').toStdString(); };
    const std::string titulo = "Bases de Cálculo para Médias",
                      resto = "|  Fevereiro : 20|Médias|  Horas: Cálculo : 8 / 2|Valor Evento: |  Total : 34";
    EXPECT_EQ(texto(30, 0, 0), titulo + "|Valores: 30|  Janeiro : 10" + resto);
    // With a filter the total of 30 is left out, since only February's 20 is listed.
    EXPECT_EQ(texto(30, 2, 12), titulo + "|Valores" + resto);
    EXPECT_EQ(texto(30, 0, 6), titulo + "|Valor Evento: |  Total : 7");
    EXPECT_EQ(texto(31, 0, 0), titulo);

    m.MemCalcMedias[1] = 2;
    m.LimparMemCalculo();
    EXPECT_EQ(texto(30, 0, 0), titulo);
    EXPECT_TRUE(m.IDEvento == 0 && m.MemCalcMedias.empty());
    DestroyMemCalc();
}
