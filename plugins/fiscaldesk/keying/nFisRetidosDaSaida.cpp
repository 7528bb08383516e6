/*
 * Computes from the CFOPs of an exit's stored lines which taxes a customer withholds, and carries
 * a change of those lines over to the row in LCTOFISSAIRETIDO. TnAcompanharLinhas takes the sums
 * before the change through PelasLinhas; Executar takes them again and rewrites just the amounts
 * that still equal the earlier sums. Where no amount is to change, TextoBaseMaior may still have
 * something to tell. Both sums are read from the database, so the object must exist before the
 * line is stored and run after.
 */
#include "nFisRetidosDaSaida.h"
#include "nConfirma.h"
#include "nDialogos.h"
#include "nFisDMDigitacaoCFOP_U.h"
#include "nUtil.h"
#include "nUtilDB.h"

namespace nFisRetidosDaSaida {
namespace {

constexpr char Classe[] = "TnFisDMLctoFisSaiRetido", DaSaida[] = "CODIGOEMPRESA = :EMPRESA and CHAVELCTOFISSAI = :CHAVE";

}

std::map<QString, double> PelasLinhas(int64_t empresa, int64_t estab, int64_t saida)
{
    auto &opcoes = nFisDMDigitacaoCFOP_U::ControleCFOP();
    std::map<QString, double> somas;
    ParaCadaLinha(QString("select CODIGOCFOP, VALORCONTABILIMPOSTO from LCTOFISSAICFOP where ") + DaSaida, {empresa, saida},
                  [&](TnSQLPreparado &linha) {
                      const int64_t cfop = linha.Valor(0).AsInteger();
                      const double valor = linha.Valor(1).AsFloat();
                      for (const QString imposto : Impostos) {
                          // PIS, COFINS and CSLL share the switch APURAPISCOFINSCSLLRET but keep a
                          // rate each; the other taxes have a switch of their own. A line of 6000
                          // at 0,65 % gives a PIS of 39.
                          const bool dosTres = InStrArray(imposto, {"PIS", "COFINS", "CSLL"});
                          const double aliquota = VarToFloatDef(opcoes.AsVariant(empresa, estab, cfop, "ALIQ" + imposto + "RET"));
                          if (aliquota <= 0
                              || !opcoes.AsBoolean(empresa, estab, cfop, "APURA" + (dosTres ? "PISCOFINSCSLL" : imposto) + "RET"))
                              continue;
                          somas["BASECALCULO" + imposto] += valor;
                          somas["VALOR" + imposto] += valor * aliquota / 100;
                      }
                  });
    // Rounded once, after the lines are added. Executar compares these maps and their amounts with
    // ==, so both must come out of the same rounding.
    for (auto &[coluna, soma] : somas)
        soma = RoundValor(soma);
    return somas;
}

QString TextoBaseMaior(int64_t empresa, int64_t saida)
{
    QStringList bases;
    // A base counts only beside an amount above zero: an INSS base of 9000 with an amount of 0 is
    // passed over, and an IRRF base of 5000 remains the largest.
    for (const QString imposto : Impostos)
        bases << QString("iif(VALOR%1 > 0, coalesce(BASECALCULO%1, 0), 0)").arg(imposto);
    const double base = PegarValorCampo("LCTOFISSAIRETIDO", "max(maxvalue(" + bases.join(", ") + "))", DaSaida, {empresa, saida}).AsFloat();
    if (base == 0)
        return {};
    const double total = PegarValorCampo("LCTOFISSAI", "VALORCONTABIL", DaSaida, {empresa, saida}).AsFloat(),
                 soma = PegarValorCampo("LCTOFISSAICFOP", "sum(VALORCONTABILIMPOSTO)", DaSaida, {empresa, saida}).AsFloat();
    // With lines of 5000 and an exit of 3000 it stays silent; once the lines add up to 3000 too, a
    // base of 5000 is told.
    return RoundValor(soma - total) != 0 || RoundValor(base - total) <= 0
        ? QString()
        : QString("Os impostos retidos têm a base de %1, e a saída é de %2.").arg(Dinheiro(base), Dinheiro(total));
}

TnAcompanharLinhas::TnAcompanharLinhas(TnDMClientDataSet &linhas)
    : linhas(linhas), empresa(linhas.Campo("CODIGOEMPRESA").AsInteger()), estab(linhas.Campo("CODIGOESTAB").AsInteger()),
      saida(linhas.Campo("CHAVELCTOFISSAI").AsInteger()), antes(PelasLinhas(empresa, estab, saida))
{}

void TnAcompanharLinhas::Executar(bool semPerguntar) const
{
    const auto avisar = [this] {
        if (const QString texto = TextoBaseMaior(empresa, saida); !texto.isEmpty())
            nShowMessage(texto);
    };
    const auto agora = PelasLinhas(empresa, estab, saida);
    if (agora == antes)
        return avisar();
    // Those that the person sees beside the lines, where these aren't in a window of their own.
    TnDMClientDataSet *retidos = nullptr;
    for (int i = 0; linhas.DmMaster() && i < linhas.DmMaster()->DetalheCount(); ++i)
        if (linhas.DmMaster()->GetDetalhes(i)->ClassName() == Classe)
            retidos = linhas.DmMaster()->GetDetalhes(i);
    TnDMPtr<TnDMClientDataSet> outros;
    // No open window holds the row, so it is loaded into a module of its own, which outros keeps
    // alive to the end of the method.
    if (!retidos) {
        if (!PegarTemRegistro("LCTOFISSAIRETIDO", DaSaida, {empresa, saida}))
            return;
        outros = ExigirDMNovo<TnDMClientDataSet>(Classe);
        outros->Filtrar = QString("CODIGOEMPRESA = %1 and CHAVELCTOFISSAI = %2").arg(empresa).arg(saida);
        outros->nClientDataSetOpen();
        retidos = outros.get();
    }
    TnClientDataSet &linha = retidos->nClientDataSet;
    const bool digitando = linha.Editando(), nova = linha.State() == dsInsert;
    if (linha.IsEmpty() && !nova)
        return;
    const auto valor = [](const std::map<QString, double> &valores, const QString &coluna) {
        const auto achado = valores.find(coluna);
        return achado == valores.end() ? 0 : achado->second;
    };
    // True while the row still holds, to the cent, what the lines gave before; a column without a
    // sum counts as 0.
    const auto segue = [&](const QString &coluna) { return RoundValor(linha[coluna].AsFloat() - valor(antes, coluna)) == 0; };
    std::map<QString, double> novos;
    double de = 0, para = 0;
    for (const QString imposto : Impostos) {
        const QString coluna = "VALOR" + imposto, base = "BASECALCULO" + imposto;
        // An empty one says that nothing was withheld; a 0 has followed a line that was deleted to be keyed anew.
        if (linha[coluna].IsNull() || valor(antes, coluna) == valor(agora, coluna) || !segue(coluna))
            continue;
        novos[coluna] = valor(agora, coluna);
        // A base that was typed stays, though its amount goes along with the lines.
        if (segue(base))
            novos[base] = valor(agora, base);
        de += valor(antes, coluna);
        para += valor(agora, coluna);
    }
    if (novos.empty())
        return avisar();
    // A row being inserted takes the new amounts unasked, as nothing of it is stored yet. The two
    // totals cover just the taxes that would change.
    if (!semPerguntar && !nova
        && !Confirma(
            QString("Pelas naturezas, os impostos retidos passam de %1 para %2. Calcular de novo?").arg(Dinheiro(de), Dinheiro(para))))
        return;
    linha.Edit();
    for (const auto &[coluna, novo] : novos)
        linha[coluna] = novo;
    if (!digitando) // else it is stored when the person has done with it
        linha.Post();
}

}
