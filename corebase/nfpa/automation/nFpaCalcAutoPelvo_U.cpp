/*
 * Keeps a configuration's generated files in a client dataset, stores them by month in
 * CALCAUTOARQPELVO and sends the waiting ones one at a time. The current row of CursorArquivos is
 * the state that title, tax, due date and attributes are derived from, so a list must be loaded
 * and stand on the right row before they are asked for. CursorFuncionarios holds the employees of
 * one calculation period and is searched by e-mail. Sending goes from enviarRelatorioPelvo to
 * EnviarAtual, which loads those employees and then collects the data of the row.
 */
#include "nFpaCalcAutoPelvo_U.h"
#include "nAviso.h"
#include "nBlockCommand.h"
#include "nDateUtil.h"
#include "nFpaConstSqlAutomatizacao_U.h"
#include "nSQLTexto.h"
#include "nTransacao.h"
#include "nUtil.h"
#include "nUtilPelvo.h"
#include "nUtilitarios.h"
#include <QJsonDocument>
#include <QJsonObject>

using SQL = nFpaConstSqlAutomatizacao_U::TnFpaConstSqlAutomatizacaoPelvo;

namespace nFpaCalcAutoPelvo_U {

TnFpaCalcAutoPelvo &ControleArquivosCalcAutoPelvo() { return TnSingleton<TnFpaCalcAutoPelvo>::GetInstance(); }
void ControleArquivosCalcAutoPelvoDestroy() { TnSingleton<TnFpaCalcAutoPelvo>::ReleaseInstance(); }

// ---- the list

TnClientDataSet &TnFpaCalcAutoPelvo::BuscarResultados()
{
    // Forgotten before the query, so that a load that fails does not pass for a loaded list; the
    // next inserirArquivo then reads again.
    carregada.reset();
    // FindKey in inserirArquivo gives its values in the order of these index fields, so the two
    // must change together.
    CarregarSQL(CursorArquivos, SQL::GetSelectArquivos(), {CodigoConfig})
        .SetIndexFieldNames("CODIGOCONFIG;CODIGOEMPRESA;CODIGOESTAB;COMPETENCIA;ETAPA;EMAILFUNC");
    carregada = CodigoConfig;
    CursorArquivos->First();
    return *CursorArquivos;
}

void TnFpaCalcAutoPelvo::inserirArquivo(const QString &status, int etapa, int enviaAut, int64_t empresa, int64_t codigoEstab,
                                        const QString &nomeEmpresa, const QString &guia, const QString &arquivo, const QString &tipo,
                                        const QString &cnpj, bool ehDorvik, const QString &funcionario, int64_t codigoPerCalculo,
                                        TDateTime competencia, const QString &nomeRelatorio)
{
    // Reads the list only when it belongs to another configuration: with 7 loaded and CodigoConfig
    // 8 it reads, with 7 and 7 it does not. Reading each time would drop the rows that were added
    // but not yet stored.
    TnClientDataSet &linhas = carregada == CodigoConfig ? *CursorArquivos : BuscarResultados();
    const auto achar = [&](const Variant &email) {
        return linhas.FindKey({CodigoConfig, empresa, codigoEstab, competencia.Data(), etapa, email});
    };
    // A file without an employee may be stored with a null e-mail, so an empty one is searched for
    // a second time as null. The search leaves the cursor on the row it finds, and that is the row
    // edited.
    TnEdicao edicao(linhas, achar(funcionario) || (funcionario.isEmpty() && achar({})) ? TnEdicao::Atual : TnEdicao::Nova);
    // All of these columns are written on a replacement too, the status included, so a file that
    // was already sent takes the status given here.
    const std::pair<const char *, Variant> valores[] = {{"CODIGOCONFIG", CodigoConfig},
                                                        {"CODIGOEMPRESA", empresa},
                                                        {"CODIGOESTAB", codigoEstab},
                                                        {"COMPETENCIA", competencia.Data()},
                                                        {"ETAPA", etapa},
                                                        {"EMAILFUNC", funcionario},
                                                        {"STATUS", status},
                                                        {"ENVIAAUT", enviaAut},
                                                        {"NOMEEMPRESA", nomeEmpresa},
                                                        {"GUIA", guia},
                                                        {"ARQUIVO", arquivo},
                                                        {"TIPO", tipo},
                                                        {"CNPJ", cnpj},
                                                        {"DORVIK", int(ehDorvik)},
                                                        {"CODIGOPERCALCULO", codigoPerCalculo},
                                                        {"NOMERELATORIO", nomeRelatorio}};
    for (const auto &[coluna, valor] : valores)
        linhas[coluna] = valor;
    edicao.Post();
}

void TnFpaCalcAutoPelvo::Gravar(TDateTime competencia)
{
    // Without a loaded list of this configuration, the code below would delete the stored month
    // with no rows to put in its place.
    if (carregada != CodigoConfig)
        return;
    TnClientDataSet &linhas = *CursorArquivos;
    // The insert takes its columns from the loaded dataset, so a column added to GetSelectArquivos
    // is also written and must exist in the table.
    QStringList colunas;
    for (int i = 0; i < linhas.FieldCount(); ++i)
        colunas << linhas.Fields(i).FieldName;
    TCommandInsert arquivos("CALCAUTOARQPELVO", colunas);
    linhas.EmTodas([&] {
        if (GetCompet() != competencia.Data())
            return;
        VariantList valores;
        for (const QString &coluna : colunas)
            valores.push_back(linhas[coluna].AsVariant());
        arquivos.AddValues(valores);
    });
    // The rows are gathered before this point, so the transaction covers just the delete and the
    // insert. The delete goes first, as it would otherwise remove the new rows as well.
    TnTransacao transacao;
    DeletarArquivos(competencia);
    arquivos.ExecutarComTransacao();
    transacao.Commit();
}

// Clears the table only. Rows of that month that are still in memory would be written again by the
// next Gravar.
void TnFpaCalcAutoPelvo::DeletarArquivos(TDateTime competencia)
{
    LimpaRegistro("CALCAUTOARQPELVO", "CODIGOCONFIG = ? and COMPETENCIA = ?", {CodigoConfig, competencia.Data()});
}

// ---- sending

void TnFpaCalcAutoPelvo::EnviarAtual()
{
    TnClientDataSet &linha = *CursorArquivos;
    // Must come before the sending: title, attributes and recipient look up the employee in this
    // cursor, and the calculation period can differ from file to file.
    CarregarFuncionarios(linha["CODIGOPERCALCULO"].AsInteger(), linha["CODIGOEMPRESA"].AsInteger());
    // The arguments are worked out before the call, so an exception in one of them, such as an
    // e-mail that belongs to nobody, means that nothing is sent.
    nUtilPelvo::EnviarPelvo(Texto("CNPJ"), GetTituloPelvo(), {}, {}, {}, Texto("ARQUIVO"), Now(), Texto("TIPO"), GetAtributosPelvo(),
                            ParaDorvik(), GetFuncsHolerite());
    // Marked only after the sending, so a file that raised is still waiting in the next run.
    // STATUS is not in the index, so the edit does not move the row under the loop of
    // enviarRelatorioPelvo.
    TnEdicao edicao(linha);
    linha["STATUS"] = Sincronizado;
    edicao.Post();
    // At once: a run stores its own month only, and this file may be of an earlier one.
    UpDateValorCampo("CALCAUTOARQPELVO", "STATUS", Sincronizado,
                     "CODIGOCONFIG = ? and CODIGOEMPRESA = ? and CODIGOESTAB = ? and COMPETENCIA = ? and ETAPA = ? and "
                     "coalesce(EMAILFUNC, '') = ?",
                     {CodigoConfig, linha["CODIGOEMPRESA"].AsVariant(), linha["CODIGOESTAB"].AsVariant(), GetCompet(),
                      linha["ETAPA"].AsVariant(), Texto("EMAILFUNC")});
}

bool TnFpaCalcAutoPelvo::enviarRelatorioPelvo(bool envioAutomatico, nAviso::TnAviso *aviso)
{
    bool todos = true;
    // The list is read from the table, which discards rows that Gravar has not stored; they are
    // neither sent nor kept in memory.
    for (TnClientDataSet &linhas = BuscarResultados(); !linhas.Eof(); linhas.Next()) {
        // ENVIAAUT counts only in an automatic run: a waiting file with 0 is skipped there, but
        // goes out when a person starts the sending.
        if (Texto("STATUS") != NaoSincronizado || (envioAutomatico && linhas["ENVIAAUT"].AsInteger() != 1))
            continue;
        const QString qual =
            GetNomeGuia() + " Empresa " + (Texto("EMPRESA").isEmpty() ? GetEmpresa() : Texto("EMPRESA")) + " - " + Texto("NOMEEMPRESA");
        try {
            EnviarAtual();
        } catch (const Exception &erro) {
            // One failure does not stop the files after it. Without an aviso the result is the
            // only sign of it.
            todos = false;
            if (aviso)
                aviso->AddErro("Não foi possivel enviar o arquivo ao Pelvo / Dorvik: " + qual + "\r\n" + erro.Message());
            continue;
        }
        if (aviso)
            aviso->AddConfirmacao("Arquivo enviado para o Pelvo / Dorvik: " + qual);
    }
    return todos;
}

// ---- employees and establishments

void TnFpaCalcAutoPelvo::CarregarFuncionarios(int64_t codigoPerCalculo, int64_t codigoEmpresa)
{
    // A filter left by an earlier search would hide employees of the new period.
    CarregarSQL(CursorFuncionarios, SQL::GetSelectFuncionarios(), {codigoEmpresa, codigoPerCalculo}).SetFiltered(false);
}

// Returns the shared cursor itself with the filter left on, so a result holds only until the next
// search or load.
TnClientDataSet &TnFpaCalcAutoPelvo::FiltrarFuncionarios(const QString &filtro)
{
    if (!CursorFuncionarios)
        throw Exception("Os funcionários do período de cálculo não foram carregados.");
    CursorFuncionarios->SetFilter(filtro);
    CursorFuncionarios->SetFiltered(true);
    CursorFuncionarios->First();
    return *CursorFuncionarios;
}

TnClientDataSet &TnFpaCalcAutoPelvo::BuscarFuncionarios(const QString &empresa)
{
    return FiltrarFuncionarios("CODIGOEMPRESA=" + ValorParaFiltro(empresa, ftInteger));
}

QString TnFpaCalcAutoPelvo::BuscarValorFuncionario(const QString &email, const QString &campo)
{
    // Leaves before the cursor is touched, so a file without an employee gets an empty value even
    // when no employees are loaded.
    if (email.isEmpty() || campo.isEmpty())
        return {};
    const TnClientDataSet &achados = FiltrarFuncionarios("ENDERELETR=" + ValorParaFiltro(email));
    // With a shared address it would be chance whose name and pay went out with the payslip.
    if (achados.RecordCount() > 1)
        throw Exception(QString("O e-mail %1 é de mais de um funcionário.").arg(email));
    return achados[campo].AsString();
}

std::vector<nFpaRecords_U::TnDadosEstab> TnFpaCalcAutoPelvo::BuscarEstab(int64_t codigoEmpresa, TDateTime competIni, TDateTime competFim)
{
    // A null closing date and the open-end date both mean still active. For 01/03/2024 to
    // 31/03/2024, one closed on 10/03 is included, while one closed on 28/02 or opened on 01/04 is
    // not.
    const auto linhas = ExecutarSQL("select CodigoEstab, NomeEstab, InscrFederal from Estab where CodigoEmpresa = :pCodigoEmpresa "
                                    "and DataInicioAtiv <= :pDataFinal "
                                    "and (DataEncerAtiv >= :pDataInicial or coalesce(DataEncerAtiv, :pDataMax) = :pDataMax) order by 1",
                                    {codigoEmpresa, competFim.Data(), competIni.Data(), DataFinalAberta()});
    std::vector<nFpaRecords_U::TnDadosEstab> estabs;
    linhas->ForEach([&] { estabs.push_back({linhas->Fields(0).AsInteger(), linhas->Fields(1).AsString(), linhas->Fields(2).AsString()}); });
    return estabs;
}

// ---- the current file

TDateTime TnFpaCalcAutoPelvo::GetDataFinalCompet() const { return EndOfTheMonth(GetCompet()).Data(); }
// inserirArquivo writes 1 or 0; the text True is accepted too, and anything else counts as no.
bool TnFpaCalcAutoPelvo::ParaDorvik() const { return InStrArray(Texto("DORVIK"), {"1", "True"}); }

Variant TnFpaCalcAutoPelvo::DoDebito(const char *coluna) const
{
    // GPS has a table of its own and needs no tax condition. What is neither GPS nor PIS is looked
    // up with 561 and 588.
    const char *imposto = Eh("GPS") ? "" : Eh("PIS") ? " and CODIGOIMPOSTO = 8301" : " and CODIGOIMPOSTO in (561, 588)";
    // The debit must lie within the month: for 03/2024, entered from 01/03/2024 on and ending by
    // 31/03/2024.
    return PegarValorCampo(Eh("GPS") ? "DEBITOGPS" : "DEBITOFEDERAL", coluna,
                           QString("DATALCTOCTR >= ? and DATAFINAL <= ? and CODIGOEMPRESA = ?") + imposto,
                           {GetCompet(), GetDataFinalCompet(), GetEmpresa()});
}

QString TnFpaCalcAutoPelvo::GetNomeImposto() const
{
    return PegarValorCampo("IMPOSTO", "DESCRIMPOSTO", "CODIGOIMPOSTO = ? and VARIACAOIMPOSTO = ?",
                           {DoDebito("CODIGOIMPOSTO"), DoDebito("VARIACAOIMPOSTO")})
        .AsString();
}

TDateTime TnFpaCalcAutoPelvo::GetVencimentoGuia() const
{
    // These guides take the date from their debit; any other GUIA falls through to the payment day
    // of its calculation period.
    if (Eh("GPS") || Eh("IRRF") || Eh("PIS"))
        return DoDebito("DATAVENCIMENTO").AsDateTime();
    return PegarValorCampo("FUNCPERCALCULO", "DATAPGTOFOLHA", "CODIGOEMPRESA = ? and CODIGOPERCALCULO = ?",
                           {GetEmpresa(), (*CursorArquivos)["CODIGOPERCALCULO"].AsVariant()})
        .AsDateTime();
}

QString TnFpaCalcAutoPelvo::GetTituloPelvo()
{
    // For 03/2024 an IRRF guide with code 561 gives "GUIA IRRF", the tax name and "IMPOSTO 561
    // 03/2024"; a payslip gives "ENVELOPE DE PAGAMENTO MENSAL 03/2024", or the employee's name and
    // the month for Dorvik.
    const QString titulo = !Eh("Holerite") ? "GUIA " + GetNomeGuia() + u' ' + GetNomeImposto() + " IMPOSTO " + GetCodigoImposto()
        : ParaDorvik()                     ? GetNomeFuncionario()
                                           : "Envelope de Pagamento Mensal";
    return (titulo + u' ' + FormatDateTime("mm/yyyy", GetCompet())).toUpper();
}

QString TnFpaCalcAutoPelvo::Atributo(const QString &nome)
{
    static const std::map<QString, const char *> doFuncionario{
        {"Colaborador", "NOMEFUNC"}, {"Valor", "VALORSAL"}, {"TipoCalculo", "DESCRTIPOCALC"}};
    if (doFuncionario.contains(nome))
        return DoFuncionario(doFuncionario.at(nome));
    if (nome == "CodigoImposto")
        return GetCodigoImposto();
    // Any name not handled above gets the month, which is meant for DataInicial and
    // DataCompetencia. A new attribute needs its own branch, or it would silently become that
    // date.
    return Variant(nome == "DataVencimento" ? GetVencimentoGuia() : nome == "DataFinal" ? GetDataFinalCompet() : GetCompet()).AsString();
}

QString TnFpaCalcAutoPelvo::GetAtributosPelvo()
{
    // The first entry that applies wins, so the order matters. The last one is always true: it
    // takes the Dorvik payslips and makes sure that the search finds something.
    const std::tuple<bool, const char *, QString> documentos[] = {
        {Eh("GPS"), "CodigoImposto;DataInicial;DataFinal;DataCompetencia;DataVencimento;NomeInterno", "nZovRRGPSGrafico"},
        {Eh("IRRF"), "CodigoImposto;DataInicial;DataFinal;DataVencimento;DataCompetencia;NomeInterno", "nZovRRDarfGrafico"},
        {Eh("PIS"), "CodigoImposto;DataInicial;DataFinal;DataVencimento;NomeInterno", "nCtrRRDebitoFederal"},
        {Eh("Holerite") && !ParaDorvik(), "DataCompetencia;DataVencimento;Valor;NomeInterno;Colaborador;TipoCalculo", GetNomeRelatorio()},
        {true, "Colaborador;Valor;DataCompetencia;DataVencimento;NomeInterno", "nfpaRREnvelPgtoGrafico"}};
    const auto &[serve, nomes, relatorio] = *std::ranges::find_if(documentos, [](const auto &documento) { return std::get<0>(documento); });
    // Member by member, since an object would sort them.
    QByteArrayList membros;
    // Each pair is made as an object of its own, for the escaping, and loses its braces:
    // {"Valor":"1500"} becomes "Valor":"1500". The pairs are then joined inside one outer pair of
    // braces.
    for (const QString &nome : SepararNomes(nomes))
        membros << QJsonDocument(QJsonObject{{nome, nome == "NomeInterno" ? relatorio : Atributo(nome)}})
                       .toJson(QJsonDocument::Compact)
                       .mid(1)
                       .chopped(1);
    return QString::fromUtf8('{' + membros.join(',') + '}');
}

QString TnFpaCalcAutoPelvo::GetFuncsHolerite()
{
    if (!ParaDorvik())
        return {};
    // Read from the employees and not from the row, so an empty answer shows that nobody in the
    // period has the address. The exception then keeps the file waiting.
    const QString email = DoFuncionario("ENDERELETR");
    if (email.isEmpty())
        throw Exception(QString("Nenhum funcionário do período de cálculo tem o e-mail \"%1\".").arg(GetEmailFunc()));
    return GetNomeFuncionario() + u';' + email;
}

}
