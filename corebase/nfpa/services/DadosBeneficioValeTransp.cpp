/*
 * Selects the transport vouchers that employees use in a period and writes one delimited record
 * for each contract. ExecutarArquivo leads the run: it selects, stops if cards are missing, asks
 * before replacing a file, and only then creates the generator. CriarRegistro hangs two callbacks
 * on the record, one that fills it from the current row and one that moves to the next. Both work
 * on the same dataset, which therefore has to live until the base class has finished writing.
 */
#include "DadosBeneficioValeTransp.h"
#include "nDateUtil.h"
#include "nDialogos.h"
#include "nFpaSFuncoes_U.h"
#include "nUtil.h"
#include "nUtilDB.h"
#include "nUtilInclusao.h"
#include <QDir>
#include <QScopeGuard>

namespace DadosBeneficioValeTransp {
namespace {

const QString Layout = "VT SPTransp";

// Gives one row per contract, sorted by name. Days are counted distinct because a day can have
// several lines: two lines with 2 passes of 5.00 each on 20 days make 20 days and 400.00. The
// workplace is the last one that began by the final date. The %s takes further conditions.
constexpr const char *SQLUsos =
    "select Q.CODIGOEMPRESA, Q.CODIGOFUNCCONTR, FC.NUMEROCARTAOVT NUMEROCARTAO, FP.NOMEFUNC NOMEEMPREGADO, Q.SALDOCARTAO, "
    "count(distinct QDET.DATA) QUANTIDADEDIAS, sum(QDET.QTDEPASSE * QDET.VALORPASSE) VALORREAIS from QTDEVTRANSP Q "
    "join QTDEVTRANSPDET QDET on QDET.CODIGOEMPRESA = Q.CODIGOEMPRESA and QDET.CODIGOFUNCCONTR = Q.CODIGOFUNCCONTR and QDET.COMPET = Q.COMPET "
    "join FUNCCONTRATO FC on FC.CODIGOEMPRESA = Q.CODIGOEMPRESA and FC.CODIGOFUNCCONTR = Q.CODIGOFUNCCONTR "
    "join FUNCPESSOA FP on FP.CODIGOFUNCPESSOA = FC.CODIGOFUNCPESSOA "
    "join FUNCLOCAL FL on FL.CODIGOEMPRESA = Q.CODIGOEMPRESA and FL.CODIGOFUNCCONTR = Q.CODIGOFUNCCONTR "
    "where QDET.DATA between :pDataInicial and :pDataFinal and FL.DATATRANSF = (select max(U.DATATRANSF) from FUNCLOCAL U "
    "where U.CODIGOEMPRESA = Q.CODIGOEMPRESA and U.CODIGOFUNCCONTR = Q.CODIGOFUNCCONTR and U.DATATRANSF <= :pDataFinal) "
    // No join: a line that two schedules of the contract have would be paid twice.
    "and exists (select 1 from FUNCESCALAVALETRANSP FEVT join ESCALAVTDET VTD on VTD.CODIGOESCVT = FEVT.CODIGOESCVT "
    "where FEVT.CODIGOEMPRESA = Q.CODIGOEMPRESA and FEVT.CODIGOFUNCCONTR = Q.CODIGOFUNCCONTR and VTD.CODIGOLINHAVT = QDET.CODIGOLINHAVT) "
    "%s group by Q.CODIGOEMPRESA, Q.CODIGOFUNCCONTR, FC.NUMEROCARTAOVT, FP.NOMEFUNC, Q.SALDOCARTAO order by 4";

// The check and the record share this, so a card that passes ExigirCartoes can't come out empty in
// the file.
QString Cartao(const TnClientDataSet &uso) { return LimparStrToInteger(uso["NUMEROCARTAO"].AsString()); }

}

void TnDadosBeneficioValeTransp::DepoisConfigurar(TnFormulario &form)
{
    MsgTreeExibir = true;
    TnDPGerarArquivoGenerator::DepoisConfigurar(form);
}

QString TnDadosBeneficioValeTransp::GetFileNameArquivo()
{
    // A single company code gives the company's name; a text that doesn't convert to a positive
    // number is used itself. With the day as the only other part, a second run on the same day for
    // the same selection meets its own file.
    const int64_t empresa = VarToIntDef(CodigoEmpresa);
    return LimparStrToAlphaNumeric(empresa > 0 ? nFpaSFuncoes_U::NomeEmpresa(empresa) : CodigoEmpresa) + FormatDateTime("yyyymmdd", Now())
        + ".dat";
}

QString TnDadosBeneficioValeTransp::EnderecoArquivo() { return QDir(Diretorio).filePath(GetFileNameArquivo()); }

void TnDadosBeneficioValeTransp::ConfirmarSubstituicao()
{
    if (!QFileInfo::exists(EnderecoArquivo()))
        return;
    const QString nome = GetFileNameArquivo();
    const int resposta =
        nMessageDlg(QString("O arquivo %1 já existe. Deseja substituí-lo?").arg(nome), mtConfirmation, {"Sim", "Sim para todos", "Não"}, 2);
    // Answers count from 0, so the first two buttons go on. Any other answer throws while the old
    // file is still untouched.
    if (resposta != 0 && resposta != 1)
        throw Exception(QString("A gravação do arquivo %1 foi cancelada.").arg(nome));
}

std::unique_ptr<TnClientDataSet> TnDadosBeneficioValeTransp::Selecionar() const
{
    // Another company has those that are shared out to it by then.
    const QString daOutra =
        TemDados("and exists (select 1 from FUNCRATEIO R where R.CODIGOEMPRESA = Q.CODIGOEMPRESA "
                 "and R.CODIGOFUNCCONTR = Q.CODIGOFUNCCONTR and R.DATAINICIAL = (select max(U.DATAINICIAL) from FUNCRATEIO U "
                 "where U.CODIGOEMPRESA = Q.CODIGOEMPRESA and U.CODIGOFUNCCONTR = Q.CODIGOFUNCCONTR "
                 "and U.DATAINICIAL <= :pDataFinal)",
                 FiltroInclusion("R.CodigoOutEmp", CodigoOutEmp), ") ");
    // This lands between the where and the group by of SQLUsos, so each part has to continue a
    // where clause.
    const QString listas = daOutra + FiltroInclusion("Q.CodigoEmpresa", CodigoEmpresa) + FiltroInclusion("FL.CodigoEstab", CodigoEstab)
        + FiltroInclusion("FC.CodigoFuncContr", CodigoFuncContr) + FiltroInclusion("Q.CodigoEscVT", CodigoEscVt);
    // Values follow the order in which the parameter names first appear; :pDataFinal is given
    // once, though it is used several times.
    return ExecutarSQL(Format(SQLUsos, {listas}), {DataInicial, DataFinal});
}

void TnDadosBeneficioValeTransp::ExigirCartoes(TnClientDataSet &usos)
{
    bool falta = false;
    usos.ForEach([&] {
        if (!Cartao(usos).isEmpty())
            return;
        falta = true;
        FAvisos.AddTituloMensagem("Funcionários não possuem número do cartão VT. Informar o número do cartão VT ou excluir funcionários da "
                                  "geração do arquivo.",
                                  ntMsgErro);
        FAvisos.AddErro(usos["NOMEEMPREGADO"].AsString(), {usos["CODIGOEMPRESA"].AsInteger(), usos["CODIGOFUNCCONTR"].AsInteger()});
    });
    // Aborts only after the whole walk, so that the user sees all employees without a card at
    // once.
    if (falta)
        Abort();
}

// Needs the generator to exist already, and keeps a reference to the dataset in both callbacks.
void TnDadosBeneficioValeTransp::CriarRegistro(TnClientDataSet &usos)
{
    TRecord &registro = GeneratorFile().Records.Add(Layout);
    // Pairs of field name and width, in the order in which the fields are created.
    for (const auto &[nome, tamanho] : {std::pair{"NUMEROCARTAO", 10}, {"QUANTIDADEDIAS", 2}, {"VALORREAIS", 8}, {"NOMEEMPREGADO", 40}})
        registro.CreateFieldToString(nome, tamanho);
    registro.OnProcessRecord = [&usos](TFilerFile &, TRecord &linha, bool &gravar) {
        gravar = !usos.IsEmpty();
        // A card that holds more than the month needs gets nothing.
        const double falta = std::max(usos["VALORREAIS"].AsFloat() - usos["SALDOCARTAO"].AsFloat(), 0.0);
        linha["NUMEROCARTAO"] = Cartao(usos);
        linha["QUANTIDADEDIAS"] = usos["QUANTIDADEDIAS"].AsString();
        // The missing amount is spread over the days: 400.00 of use less a balance of 100.00 over
        // 20 days gives 15.00. Days can't be zero, since the query joins the detail rows. The
        // value is rounded to three places first and then once more; dropping one step can change
        // the last digit.
        linha["VALORREAIS"] = Dinheiro(RoundValor(RoundValor(Dividir(falta, usos["QUANTIDADEDIAS"].AsFloat()), 3)));
        linha["NOMEEMPREGADO"] = usos["NOMEEMPREGADO"].AsString();
    };
    // The only place that advances the dataset while records are written; a second Next elsewhere
    // would skip employees.
    registro.OnMoreData = [&usos](TFilerFile &, TRecord &, bool &mais) {
        usos.Next();
        mais = !usos.Eof();
    };
}

void TnDadosBeneficioValeTransp::ExecutarArquivo()
{
    // Otherwise the notices of an earlier run would mix with those of this one.
    FAvisos.LimparTodosOsAvisos();

    const auto progresso = CriarProgresso();
    const QString texto = "Processando Arquivo " + Layout + ", Aguarde...";
    progresso->MostrarTexto(texto);
    const auto usos = Selecionar();
    if (usos->IsEmpty())
        throw Exception("Não há vale-transporte para esta seleção: nenhum arquivo foi gravado.");
    ExigirCartoes(*usos);
    // Asked after the checks, so that nobody confirms a replacement for a run that can't take
    // place.
    ConfirmarSubstituicao();
    progresso->ConfigurarProgressoTotal(*usos, texto);

    SetPastaDestino(Diretorio);
    SetDelimitador("|");
    CriarGeradorArquivo();
    // Destroys the generator even if a step below throws. Being declared after the progress and
    // the dataset, it runs before they are freed, while what the generator points to still exists.
    const QScopeGuard fim([this] { DestruirGeradorArquivo(); });
    ConfigurarGeradorArquivo();
    GeneratorFile().Progresso = progresso.get();
    CriarRegistro(*usos);
    TnDPGerarArquivoGenerator::ExecutarArquivo();
}

N_CLASSE(TnDadosBeneficioValeTransp);

}
