/*
 * Tells whether a company has an ECD option in force on a day, and keeps the option found with its
 * establishments. A question is the company, day and kind set in the public fields; if they equal
 * those of the last one, the stored answer is returned, otherwise Procurar walks the options from
 * the latest back and fills dados. A separate class looks for an account or one of its ancestors
 * among the synthetic accounts of a nature.
 */
#include "nUtilSPEDContabil_U.h"
#include "nLerRegistro.h"
#include "nUtilMascara.h"
#include <algorithm>

namespace nUtilSPEDContabil_U {

// ---- an option

int TOpcaoSPED::GetItem(int64_t codigoEstab) const
{
    const auto item = std::ranges::find(LstOpcaoSPEDDet, codigoEstab, &TOpcaoSPEDDet::CodigoEstab);
    return item == LstOpcaoSPEDDet.end() ? -1 : int(item - LstOpcaoSPEDDet.begin());
}

TOpcaoSPEDDet *TOpcaoSPED::GetItemDet(int64_t codigoEstab)
{
    const int item = GetItem(codigoEstab);
    return item < 0 ? nullptr : &LstOpcaoSPEDDet[size_t(item)];
}

void TOpcaoSPED::Update(TOpcaoSPEDDetRec detalhe)
{
    // Through the base type, the assignment below replaces the record's columns but leaves the
    // CodigoEmpresa and DataOpcao of the list entry.
    TOpcaoSPEDDetRec *atual = GetItemDet(detalhe.CodigoEstab);
    if (!atual)
        return;
    detalhe.HouveMudancaPlanoConta = atual->HouveMudancaPlanoConta;
    detalhe.FormaGeracaoDRE = atual->FormaGeracaoDRE;
    detalhe.FormaGeracaoPlanoConta = atual->FormaGeracaoPlanoConta;
    *atual = std::move(detalhe);
}

void TOpcaoSPED::Delete(int64_t codigoEstab)
{
    if (const int item = GetItem(codigoEstab); item >= 0)
        LstOpcaoSPEDDet.erase(LstOpcaoSPEDDet.begin() + item);
}

// ---- the cache

TnUtilSPEDContabil &ControleSPEDContabil() { return TnSingleton<TnUtilSPEDContabil>::GetInstance(); }

bool TnUtilSPEDContabil::EhOptanteSPEDContabil()
{
    const std::tuple pergunta(CodigoEmpresa, DataFinal.Data(), TipoEscrituracao);
    if (respondida != pergunta) {
        // Forgotten before the search and noted after it, so a search that throws is repeated by
        // the next question.
        respondida.reset();
        Procurar();
        respondida = pergunta;
    }
    return optante;
}

void TnUtilSPEDContabil::Procurar()
{
    optante = false;
    // Assigned in place: a reference taken from DadosOpcao stays good and shows the new answer.
    dados = {-1, TDateTime::DeDias(-1), -1, {}};
    if (opcoes.Carregar(CodigoEmpresa))
        detalhes.LimparChave();
    const TField &data = opcoes["DATAOPCAO"], &tipo = opcoes["TIPOESCRITURACAO"];
    const auto serve = [&] {
        return data.AsDateTime() <= DataFinal && (TipoEscrituracao == teAmbos || tipo.AsInteger() == TipoEscrituracao);
    };
    // With kind 1 from 2015 and kind 2 from 2019, asking for kind 1 in 2019 passes over the later
    // row and stops at 2015.
    for (opcoes.Last(); !opcoes.Bof() && !serve();)
        opcoes.Prior();
    // The walk may also stop at the first row without a match, so the row is tested once more.
    if (opcoes.IsEmpty() || !serve())
        return;

    detalhes.Carregar(CodigoEmpresa);
    optante = true;
    dados = {CodigoEmpresa, data.AsDateTime(), int(tipo.AsInteger()), {}};
    for (detalhes.First(); !detalhes.Eof(); detalhes.Next())
        if (detalhes["DATAOPCAO"].AsDateTime() == dados.DataOpcao) {
            TOpcaoSPEDDetRec detalhe;
            nUtilCache_U::LerRegistro(detalhes, detalhe);
            dados.Add(detalhe);
        }
}

void TnUtilSPEDContabil::LimparChaveOld()
{
    // Both must go: respondida alone would still give the old answer.
    respondida.reset();
    opcoes.LimparChave();
}

bool TnContasPorNatureza::TemClassifAncestral(QString classificacao)
{
    contas.Carregar(empresa, natureza);
    for (; !classificacao.isEmpty(); classificacao = RetirarUltimoNivelClassificacao(classificacao))
        if (contas.Locate("CLASSIFCONTA", classificacao))
            return true;
    return false;
}

}
