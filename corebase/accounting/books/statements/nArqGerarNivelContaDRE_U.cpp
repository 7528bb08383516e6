/*
 * Gives each line of an income statement a level, a parent and a total or detail mark, and
 * collects them in the caller's list. Executar first indexes the lines by classification, then
 * runs the passes of the derived class and clears the index. Net result lines are placed first;
 * the detail variant then follows the calculation details downwards, and what remains is placed by
 * classification. An entry that is already in the list keeps its place, so the order of the passes
 * decides the outcome.
 */
#include "nArqGerarNivelContaDRE_U.h"
#include "nMensagens.h"
#include "nUtil.h"
#include "nUtilDB.h"
#include "nUtilCtbDemonstContabil.h"
#include "nUtilMascara.h"

using namespace nUtilCtbDemonstContabil;

namespace nArqGerarNivelContaDRE_U {

namespace {

constexpr int ResultadoLiquido = 4;

// The origin is part of the key, so lines with the same number but different origins remain
// separate entries.
QString Chave(int origem, int64_t conta) { return QString("%1|%2").arg(origem).arg(conta); }

QString Chave(const TnDadosContaNiveis &linha) { return Chave(linha.OrigemConta, linha.Conta); }

}

void TnGerarNivelContaDREBase::Executar()
{
    AntesProcessar();
    ProcessarNivel();
    DepoisProcessar();
}

// Level and parent are still unset here; the passes fill them in before the line goes into the
// list.
TnDadosContaNiveis TnGerarNivelContaDREBase::LinhaAtual() const
{
    const auto &linha = CdsDemonstCont->PegarMapper<TnMapDemonstContabil>();
    return {.Conta = linha.CONTADRE.AsInteger(),
            .OrigemConta = int(linha.ORIGEMCONTA.AsInteger()),
            .ClassifConta = linha.CLASSIFCONTADRE.AsString(),
            .TipoClassifDRE = linha.TIPOCLASSIFDRE.AsString(),
            .Indicador = "D",
            .ClassifDescrDRE = linha.CLASSIFDESCRICAO.AsString(),
            .TipoContaDRE = int(linha.TIPOCONTADRE.AsInteger())};
}

void TnGerarNivelContaDREBase::AntesProcessar()
{
    linhas.clear();
    CdsDemonstCont->ForEach([&] {
        const TnDadosContaNiveis linha = LinhaAtual();
        // Of two lines with the same classification the first stays in the index. The list itself
        // isn't cleared, so entries that the caller left in it count as placed.
        linhas.try_emplace(linha.ClassifConta, linha);
    });
}

// Does nothing when the key exists: the first placement wins. AtualizarContaTotalizadora, by
// contrast, overwrites the entry.
void TnGerarNivelContaDREBase::Incluir(const TnDadosContaNiveis &linha) { LstContaNivel->try_emplace(Chave(linha), linha); }

void TnGerarNivelContaDREBase::AtualizarContaTotalizadora(TnDadosContaNiveis linha)
{
    linha.Indicador = "T";
    (*LstContaNivel)[Chave(linha)] = linha;
}

const TnDadosContaNiveis *TnGerarNivelContaDREBase::Superior(const QString &classificacao) const
{
    // For "3.01.02" it tries "3.01" and then "3", never the classification itself. The pointer
    // leads into the index and is valid until DepoisProcessar clears it.
    for (QString acima = classificacao; !(acima = RetirarUltimoNivelClassificacao(acima)).isEmpty();)
        if (const auto linha = linhas.find(acima); linha != linhas.end())
            return &linha->second;
    return nullptr;
}

void TnGerarNivelContaDREBase::ProcessarNivelResultadoLiquido()
{
    CdsDemonstCont->ForEach([&] {
        if (TnDadosContaNiveis linha = LinhaAtual(); linha.TipoContaDRE == ResultadoLiquido) {
            linha.Nivel = 1;
            linha.Indicador = GetIndicadorContaResultadoLiquido(linha.ClassifConta);
            Incluir(linha);
        }
    });
}

void TnGerarNivelContaDREBase::ProcessarNivelClassificacao()
{
    // Within a type this puts "3" ahead of "3.01". The detail variant depends on it, because it
    // can hang a line only below a parent that is already in the list.
    CdsDemonstCont->SetIndexFieldNames("TIPOCONTADRE;CLASSIFCONTADRE");
    CdsDemonstCont->ForEach([&] {
        if (const TnDadosContaNiveis linha = LinhaAtual(); !LstContaNivel->contains(Chave(linha)))
            GerarNivelClassificacao(linha);
    });
}

// ---- by classification

void TnGerarNivelContaDREClassificacao::ProcessarNivel()
{
    ProcessarNivelResultadoLiquido();
    ProcessarNivelClassificacao();
}

QString TnGerarNivelContaDREClassificacao::GetIndicadorContaResultadoLiquido(const QString &classificacao) const
{
    // In text order "." comes before the digits, so a line's children follow it directly: "1.1",
    // "1.1.01", "1.10". Looking at the next entry is therefore enough to tell whether something
    // stands below.
    const auto seguinte = linhas.upper_bound(classificacao);
    return seguinte != linhas.end() && PertenceAoGrupo(seguinte->first, classificacao) ? "T" : "D";
}

void TnGerarNivelContaDREClassificacao::GerarNivelClassificacao(TnDadosContaNiveis linha)
{
    const int tipo = linha.TipoContaDRE;
    // Types 2 and 4 stand at the top, and types 1 and 3 one deeper than their classification: two
    // levels give level 3. Other types get a fixed 2.
    linha.Nivel = tipo == 2 || tipo == 4 ? 1 : tipo == 1 || tipo == 3 ? QtdNiveis(linha.ClassifConta) + 1 : 2;
    // Level 2 records no parent. That includes a line of type 1 or 3 whose classification has a
    // single level.
    if (const TnDadosContaNiveis *pai = Superior(linha.ClassifConta); pai && linha.Nivel != 2)
        linha.ClassifContaPai = pai->ClassifConta;
    linha.Indicador = GetIndicadorContaResultadoLiquido(linha.ClassifConta);
    Incluir(linha);
}

// ---- by calculation details

QString TnGerarNivelContaDRERepository::GetSqlDadosDetalhe()
{
    // D is the line that sums, C the line that is summed. The join to C leaves out lines without
    // details. Classification, description and type come from C, but TIPOCLASSIFDRE comes from D.
    return "select D.CODIGODRE, D.CONTADRE, D.CLASSIFCONTADRE, D.TIPOCLASSIFDRE, E.CONTADRECALC, "
           "C.CLASSIFCONTADRE CLASSIFCONTADRECALC, {concat(C.CLASSIFCONTADRE, '-', C.DESCRCONTADRE)} CLASSIFDESCRICAO, "
           "C.TIPOCONTADRE from DRE D left join DREDETALHE E on E.CODIGODRE = D.CODIGODRE and E.CONTADRE = D.CONTADRE "
           "join DRE C on C.CODIGODRE = E.CODIGODRE and C.CONTADRE = E.CONTADRECALC where D.CODIGODRE = :pCodigoDRE "
           "order by D.CONTADRE, E.CONTADRECALC";
}

std::unique_ptr<TnClientDataSet> TnGerarNivelContaDRERepository::CarregarPlanoContaDREDet(int64_t codigoDRE)
{
    return ExecutarSQL(GetSqlDadosDetalhe(), {codigoDRE});
}

void TnGerarNivelContaDREDetalhe::ProcessarNivel()
{
    ProcessarNivelResultadoLiquido();
    ProcessarNivelDetalhe();
    ProcessarNivelClassificacao();
}

void TnGerarNivelContaDREDetalhe::ProcessarNivelDetalhe()
{
    const auto detalhes = repo->CarregarPlanoContaDREDet((*CdsDemonstCont)["CODIGODRE"].AsInteger());
    std::vector<int64_t> contas;
    for (const auto &[chave, linha] : *LstContaNivel)
        contas.push_back(linha.Conta);
    // Goes down one generation each round. If 30 sums 10 and 20, and 10 sums 5, the rounds are
    // {30}, {10, 20}, {5}. A line is handed on only when it is new to the list, so details that
    // form a circle end too.
    while (!contas.empty())
        contas = GerarNivelDetalhe(*detalhes, contas);
}

std::vector<int64_t> TnGerarNivelContaDREDetalhe::GerarNivelDetalhe(TnClientDataSet &detalhe, const std::vector<int64_t> &somadoras)
{
    std::vector<int64_t> somadas;
    for (detalhe.First(); !detalhe.Eof(); detalhe.Next()) {
        const int64_t conta = detalhe["CONTADRE"].AsInteger(), somada = detalhe["CONTADRECALC"].AsInteger();
        // Details refer to lines of origin 1; a parent of another origin isn't found and its
        // details are skipped.
        const auto pai = LstContaNivel->find(Chave(1, conta));
        if (pai == LstContaNivel->end() || !InIntArray(conta, somadoras))
            continue;
        // Has to come before IncluirAbaixo, which adds the line: asked afterwards, nothing would
        // look new and the descent would stop after one round.
        if (!LstContaNivel->contains(Chave(1, somada)))
            somadas.push_back(somada);
        IncluirAbaixo(pai->second,
                      {.Conta = somada,
                       .OrigemConta = 1,
                       .ClassifConta = detalhe["CLASSIFCONTADRECALC"].AsString(),
                       .TipoClassifDRE = detalhe["TIPOCLASSIFDRE"].AsString(),
                       .Indicador = "D",
                       .ClassifDescrDRE = detalhe["CLASSIFDESCRICAO"].AsString(),
                       .TipoContaDRE = int(detalhe["TIPOCONTADRE"].AsInteger())});
    }
    return somadas;
}

void TnGerarNivelContaDREDetalhe::IncluirAbaixo(TnDadosContaNiveis pai, TnDadosContaNiveis linha)
{
    // The parent becomes a total even if the line below it was placed earlier and keeps its former
    // parent.
    AtualizarContaTotalizadora(pai);
    linha.Nivel = pai.Nivel + 1;
    linha.NivelContaPai = QString::number(pai.Nivel);
    linha.ClassifContaPai = pai.ClassifConta;
    Incluir(linha);
}

QString TnGerarNivelContaDREDetalhe::GetKeyContaDRESup(const QString &classificacao) const
{
    const TnDadosContaNiveis *pai = Superior(classificacao);
    // "0" lacks the "|" of a real key, so the caller's search fails and it falls back to the fixed
    // level.
    return pai ? Chave(*pai) : QString("0");
}

void TnGerarNivelContaDREDetalhe::GerarNivelClassificacao(TnDadosContaNiveis linha)
{
    if (const auto pai = LstContaNivel->find(GetKeyContaDRESup(linha.ClassifConta)); pai != LstContaNivel->end())
        return IncluirAbaixo(pai->second, linha);
    // Reached when no line stands above, or when that line isn't placed yet. The warning depends
    // on the conditions here, the fixed level 2 doesn't.
    if (MsgTreeLista && linha.TipoContaDRE != 5
        && TnUtilDemonstContabil::ListarRegistroDemonstContabil(CdsDemonstCont->PegarMapper<TnMapDemonstContabil>()))
        AdicionarMensagemAvisoNivelFixo();
    linha.Nivel = 2;
    linha.NivelContaPai = "1";
    Incluir(linha);
}

void TnGerarNivelContaDREDetalhe::AdicionarMensagemAvisoNivelFixo()
{
    // Names the line on which the statement stands, so it must be called while the pass is still
    // on that line.
    const TnClientDataSet &linha = *CdsDemonstCont;
    const QString texto = Format("J150 - Não foi possível gerar o nível de aglutinação da conta %s. Será gerado um nível fixo "
                                 "para a conta de acordo com a classificação. Necessário configurar os detalhes no cadastro "
                                 "\"Plano Demonstrações Contábeis\".",
                                 {linha["CONTADRE"].AsString() + " - " + linha["DESCRCONTADRE"].AsString()});
    MsgTreeLista->Add(ntMsgAviso, texto, MsgItemEmpresa).AddLinkDM("TnCtbDMDRE");
}

}
