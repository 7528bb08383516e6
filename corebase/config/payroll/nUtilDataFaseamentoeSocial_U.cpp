/*
 * Answers from which date a phase applies to a kind of eSocial event in an environment.
 * PegarFaseamento reads the whole table into a map at the first question, and Data picks one of
 * the two dates of an entry. Saving the table drops the map, so the next question reads it anew.
 */
#include "nUtilDataFaseamentoeSocial_U.h"
#include "nDialogos.h"
#include "nUtil.h"
#include "nUtilDB.h"
#include "nUtilitarios.h"

namespace nUtilDataFaseamentoeSocial_U {

TnUtilDataFaseamentoeSocial &ControleDataFaseamentoeSocial() { return TnSingleton<TnUtilDataFaseamentoeSocial>::GetInstance(); }
void ControleDataFaseamentoeSocialDestroy() { TnSingleton<TnUtilDataFaseamentoeSocial>::ReleaseInstance(); }

TnUtilDataFaseamentoeSocial::TFases TnUtilDataFaseamentoeSocial::CarregarFaseamento()
{
    TFases lidas;
    TnSQLPreparado linhas =
        nDMConexao.Preparar("select TIPOAMBIENTE, CODIGOFASEAMENTO, TIPOEVENTO, DATA, DATAENVIO from ESOCIALFASEAMENTO");
    for (linhas.Abrir(); linhas.Buscar();) {
        const int64_t ambiente = linhas.Valor(0).AsInteger(), fase = linhas.Valor(1).AsInteger(), evento = linhas.Valor(2).AsInteger();
        // A repeated key raises instead of letting one row win unnoticed; the map stays unset, and
        // the next question reads again.
        if (!lidas.insert({{ambiente, fase, evento}, {linhas.Valor(3).AsDateTime(), linhas.Valor(4).AsDateTime()}}).second)
            throw Exception(Format("O faseamento %d|%d|%d do eSocial está repetido.", {ambiente, fase, evento}));
    }
    return lidas;
}

const TnUtilDataFaseamentoeSocial::TnDatas *TnUtilDataFaseamentoeSocial::PegarFaseamento(int ambiente, int fase, int evento)
{
    if (!fases)
        fases = CarregarFaseamento();
    const auto datas = fases->find({ambiente, fase, evento});
    // The pointer leads into the map and holds only until the map is dropped.
    return datas == fases->end() ? nullptr : &datas->second;
}

TDateTime TnUtilDataFaseamentoeSocial::Data(TDateTime TnDatas::*qual, int ambiente, int fase, int evento)
{
    const TnDatas *datas = PegarFaseamento(ambiente, fase, evento);
    const TDateTime data = datas ? datas->*qual : TDateTime();
    // In these two environments a missing date is returned without a message. Elsewhere a missing
    // row and an empty date give the same warning.
    const bool semAviso = ambiente == 4 || ambiente == 7;
    if (!data && !semAviso)
        nMessageDlg("O campo Faseamento nas configurações do eSocial está nulo. Favor verificar.", mtWarning);
    return data;
}

}
