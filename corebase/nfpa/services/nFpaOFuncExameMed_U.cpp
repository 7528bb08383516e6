/*
 * Keeps the medical exams of a contract: it plans the next one, removes those it replaces and
 * offers to register a toxicological exam. The object's members form the key of the rows that the
 * checks and deletions touch, so DataExame and CodigoExameMed decide what is hit.
 * GerarNovoHistorico and RemoverExameMedicoPorDataETipo change these members as they go, which
 * makes the order of their steps matter.
 */
#include "nFpaOFuncExameMed_U.h"
#include "nConfirma.h"
#include "nDMClientDataSet.h"
#include "nDateUtil.h"
#include "nDialogos.h"
#include "nFpaSFuncoes_U.h"
#include "nPrograma.h"
#include "nTransacao.h"
#include "nUtilDB.h"

namespace nFpaOFuncExameMed_U {
namespace {

constexpr int Admissional = 1, Periodico = 2;
// The code that a new record gets; the search for an existing one accepts 7 too.
constexpr int ExameToxicologico = 6;

// The four placeholders are filled from Chave() and have to keep its order. Only the comparison of
// the date varies: ">" finds later exams, "=" the same day.
QString ComData(const QString &comparacao)
{
    return "CODIGOEMPRESA = ? and CODIGOFUNCCONTR = ? and CODIGOEXAMEMED = ? and DATAEXAME " + comparacao + " ?";
}

}

void TnFpaOFuncExameMed::GerarNovoHistorico()
{
    // After an admission exam comes a periodic one. This has to precede the date below, which uses
    // the renewal months loaded here.
    if (TipoExameMed == Admissional && Atualizando) {
        TipoExameMed = Periodico;
        CarregarDoExameMedicoPeloTipo();
    }
    // Taken before DataExame is overwritten, since the age may be measured on that date.
    const int idade = GetIdadeColaborador();
    // Counts from the day the exam was done, or else from the planned one. Ages 18 to 45, both
    // included, use the normal interval: with 24 months normally and 12 by exception, someone aged
    // 50 is due after 12. From here on the members mean the new exam.
    DataExame =
        IncMonth(DataRealizado ? DataRealizado : DataExame, idade >= 18 && idade <= 45 ? MesesRenov : ObterQtdeMesesRenovacaoExcecao());
    if (VerificarHistoricoMesmaData())
        return;
    // Asked before the transaction starts, so that no message box holds it open. A refusal only
    // spares the later rows; the new exam is still inserted.
    const bool limpar = PodeLimpar();
    TnTransacao transacao;
    if (limpar)
        RemoverExameMedicoSuperior();
    // Without an exam code nothing is inserted, yet the deletion above is still committed. An
    // outside company of 0 is stored as null.
    if (CodigoExameMed > 0)
        InsertRegistro("FUNCEXAMEMED", "CODIGOEMPRESA, CODIGOFUNCCONTR, CODIGOEXAMEMED, DATAEXAME, CODIGOOUTEMPEMP",
                       {CodigoEmpresa, CodigoFuncContr, CodigoExameMed, DataExame, CodigoOutEmp ? Variant(CodigoOutEmp) : Variant()});
    transacao.Commit();
}

bool TnFpaOFuncExameMed::PodeLimpar() const
{
    // Only later exams that were actually done stand in the way; planned ones may go.
    if (!VerificaHistoricoPosterior())
        return true;
    nShowMessage("Existe histórico em data superior para o mesmo exame médico. Verifique!");
    return false;
}

void TnFpaOFuncExameMed::LimparHistoricosSuperior() const
{
    if (PodeLimpar())
        RemoverExameMedicoSuperior();
}

// True means that the caller can go on, because there was nothing or it has been removed; false
// means that the rows are still there.
bool TnFpaOFuncExameMed::RemoverExameMedicoPorDataETipo()
{
    const auto exames = ExecutarSQL("select F.CODIGOEXAMEMED, F.DATAREALIZADO, E.DESCREXAMEMED from FUNCEXAMEMED F "
                                    "join EXAMEMEDICO E on E.CODIGOEXAMEMED = F.CODIGOEXAMEMED "
                                    "where F.CODIGOEMPRESA = ? and F.CODIGOFUNCCONTR = ? and F.DATAEXAME = ? and E.TIPOEXAMEMED = ?",
                                    {CodigoEmpresa, CodigoFuncContr, DataExame, TipoExameMed});
    if (exames->IsEmpty())
        return true;
    if (exames->RecordCount() > 1) {
        nShowMessage("Foi encontrado mais de um exame médico do tipo " + PegarDescrTipoExameMed()
                     + " nesta data.\r\n Faça manualmente a manutenção.");
        return false;
    }
    // A planned exam is removed without a question; one already done needs the user's consent.
    if (!(*exames)["DATAREALIZADO"].IsNull()
        && !ConfirmaSemVolta("Exame Médico: " + (*exames)["DESCREXAMEMED"].AsString()
                             + " já realizado.\r\nDeseja excluir e recriar o histórico do exame?"))
        return false;
    // The deletion below uses this member as part of its key, so it has to name the exam found.
    CodigoExameMed = (*exames)["CODIGOEXAMEMED"].AsInteger();
    RemoverExameMedicoNaData();
    return true;
}

void TnFpaOFuncExameMed::Remover(const QString &comparacao) const { LimpaRegistro("FUNCEXAMEMED", ComData(comparacao), Chave()); }

bool TnFpaOFuncExameMed::VerificaHistoricoPosterior() const
{
    return PegarTemRegistro("FUNCEXAMEMED", ComData(">") + " and DATAREALIZADO is not null", Chave());
}

bool TnFpaOFuncExameMed::VerificarHistoricoMesmaData() const { return PegarTemRegistro("FUNCEXAMEMED", ComData("="), Chave()); }

void TnFpaOFuncExameMed::CarregarDoExameMedicoPeloTipo()
{
    const auto exames = ExecutarSQL("select CODIGOEXAMEMED, MESESRENOV from EXAMEMEDICO where TIPOEXAMEMED = ? order by 1", {TipoExameMed});
    // Takes the lowest code of the type. If there is none, the previous exam and its interval
    // stay.
    if (const int64_t codigo = (*exames)["CODIGOEXAMEMED"].AsInteger(); codigo > 0) {
        CodigoExameMed = codigo;
        MesesRenov = int((*exames)["MESESRENOV"].AsInteger());
    }
}

int TnFpaOFuncExameMed::ObterQtdeMesesRenovacaoExcecao() const
{
    return int(PegarValorCampo("EXAMEMEDICO", "MESESRENOVEXCECAO", "CODIGOEXAMEMED = ?", {CodigoExameMed}).AsInteger());
}

int TnFpaOFuncExameMed::GetIdadeColaborador() const
{
    const TDateTime nascimento =
        PegarValorCampo("FUNCIONARIO", "DATANASC", "CODIGOEMPRESA = ? and CODIGOFUNCCONTR = ?", {CodigoEmpresa, CodigoFuncContr})
            .AsDateTime();
    // Divides by the mean length of a year and cuts the fraction off: 6574 days give 17 and 6575
    // give 18.
    return int(DaysBetween(nascimento, DataRealizado ? DataRealizado : DataExame) / 365.2425);
}

QString TnFpaOFuncExameMed::PegarDescrTipoExameMed() const
{
    // Types count from 1 and the list from 0; a type outside it gets the fallback text.
    return QStringList{"Admissional", "Periódico", "Retorno ao Trabalho", "Mudança de Função", "Demissional"}.value(TipoExameMed - 1,
                                                                                                                    "Não encontrado");
}

void TnFpaOFuncExameMedToxicologico::ProcessarCadastroExameMedToxicologico() const
{
    // The question stands last, so the user is asked only if the job requires the exam and none is
    // registered. On the web nothing is offered.
    if (EhWebOrWebExe()
        || !nFpaSFuncoes_U::CboObrigadoAoExameToxicologicoMotorista(PegarValorCampo("CARGO", "CBO", "CODIGOCARGO = ?", {Cargo}).AsString())
        || PegarTemRegistro("FUNCEXAMEMED", "CODIGOEMPRESA = ? and CODIGOFUNCCONTR = ? and CODIGOEXAMEMED in (6, 7)",
                            {CodigoEmpresa, CodigoFuncContr})
        || !Confirma("Funcionário com cargo de Motorista profissional, deseja cadastrar exame toxicológico?"))
        return;
    const auto cadastro = ExigirDMNovo<TnDMClientDataSet>("TnFpaDMFuncExameMed");
    cadastro->CriarForm();
    if (!cadastro->nClientDataSet.Active())
        cadastro->nClientDataSetOpen();
    cadastro->nClientDataSet.Append();
    // Set after Append, so that the values go into the new row. Nothing is posted here.
    cadastro->SetarValor("CODIGOEMPRESA", CodigoEmpresa);
    cadastro->SetarValor("CODIGOFUNCCONTR", CodigoFuncContr);
    cadastro->SetarValor("CODIGOEXAMEMED", ExameToxicologico);
    ShowModal(*cadastro);
}

}
