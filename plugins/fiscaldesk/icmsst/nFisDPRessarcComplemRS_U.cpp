/*
 * Fills seven in-memory datasets with a month's records, either computed afresh or read back from
 * storage, and shows each in its own tab. The repository that did the work is kept in mes, and
 * saving goes through that same object. Running begins by cancelling what was there before, and
 * the change flag tells whether the month on screen still has to be stored.
 */
#include "nClasses.h"
#include "nDMPowerParamGrid.h"
#include "nDateUtil.h"
#include "nFisNotasSemItens.h"
#include "nFisRepositorioRessarcComplemRS_U.h"

using namespace nFisRepositorioRessarcComplemRS_U;

namespace nFisDPRessarcComplemRS_U {

/// Computes a month of Rio Grande do Sul's restitution and complement, shows its records and stores them.
class TnFisDPRessarcComplemRS : public TnDMPowerParamTab {
public:
    TnFisDPRessarcComplemRS()
    {
        MsgExibir = ActionGravar = ActionCancelar = true;
        const std::pair<const char *, TnClientDataSet *> paginas[] = {
            {"Totais", &registros.Totais}, {"C180", &registros.C180},  {"C181", &registros.C181}, {"C185", &registros.C185},
            {"C186", &registros.C186},     {"1250", &registros.R1250}, {"1255", &registros.R1255}};
        // Each tab keeps a pointer to its grid, which is why the grids live in a list: its
        // elements stay where they are as it grows, while a vector would move them. Totais comes
        // first and is therefore tab 0.
        for (const auto &[nome, dados] : paginas)
            CriarTab(nome).Grade = &grades.emplace_back(TnGrade{.DataSet = dados, .Nome = nome});
    }

    void Executar() override
    {
        TnDMPowerParamTab::Executar();
        // Drops the previous month before anything can fail. A run that throws leaves mes null, so
        // that saving afterwards writes no records.
        actCancelarExecute();
        auto novo = std::make_unique<TnFisRepositorioRessarcComplemRS>(TnParamRessarcComplemRS{
            Param("pCodigoEmpresa").AsInteger(), Param("pCodigoEstab").AsInteger(), Param("pCompet").AsDate(), &Progresso()});
        const bool gravado = Param("pDadosGravados").AsBoolean();
        if (gravado) {
            novo->CarregarImportacao(registros.C180, registros.C181, registros.C185, registros.C186);
        } else {
            try {
                novo->Processar(registros.C180, registros.C181, registros.C185, registros.C186);
            } catch (const EnMotivoNaoConfigurado &) {
                // Lists the items without a reason before the exception goes on, so that the
                // person can settle them together instead of one per run.
                for (const QString &item : novo->ItensSemMotivo())
                    Msg(ntMsgErro, item);
                throw;
            }
        }
        // The order matters, because the totals take R1255, which this call fills.
        novo->CarregarCds125X(registros.R1250, registros.R1255);
        novo->CarregarTotalizadores(registros.Totais, registros.R1255);
        for (const QString &aviso : novo->Avisos())
            Msg(ntMsgAviso, aviso);
        // Said for stored months alone. A computed month may be empty without a notice.
        if (gravado && registros.C180.IsEmpty() && registros.C181.IsEmpty() && registros.C185.IsEmpty() && registros.C186.IsEmpty())
            Msg(ntMsgAviso, "Nada foi gravado para este mês.");
        AvisarNotasSemItens();
        mes = std::move(novo);
        // A computed month is still to be stored, while one read from storage has nothing new. The
        // repository is kept only now, when the steps above have gone through.
        SetTemAlteracao(!gravado);
    }

    void actGravarExecute() override
    {
        if (mes)
            mes->GravarRegistros();
        SetTemAlteracao(false);
    }

    void actCancelarExecute() override
    {
        mes.reset();
        for (const TnGrade &grade : grades)
            grade.DataSet->EmptyDataSet();
        SetTemAlteracao(false);
    }

private:
    /// Of goods with tax substitution, which the second digit of a CFOP tells.
    void AvisarNotasSemItens()
    {
        // This local date hides the member of the same name. A pCompet of 15/03/2024 gives a
        // period from 01/03/2024 to the end of 31/03/2024.
        const TDateTime mes = StartOfTheMonth(Param("pCompet").AsDate());
        // The side completes the table and key names, so SAI gives LCTOFISSAICFOP and
        // CHAVELCTOFISSAI. A CFOP of 5405 has 4 as its second digit and counts, while 5102 does
        // not.
        for (const char *lado : {"SAI", "ENT"})
            if (const QString aviso = nFisNotasSemItens::AvisoNotasSemItens(
                    lado, "PRODUTO",
                    QString(
                        "N.CODIGOEMPRESA = :EMPRESA and N.CODIGOESTAB = :ESTAB and N.DATALCTOFIS between :DE and :ATE and exists "
                        "(select 1 from LCTOFIS%1CFOP C where C.CODIGOEMPRESA = N.CODIGOEMPRESA and C.CHAVELCTOFIS%1 = N.CHAVELCTOFIS%1 "
                        "and substring(cast(C.CODIGOCFOP as varchar(10)) from 2 for 1) = '4')")
                        .arg(lado),
                    {Param("pCodigoEmpresa").AsInteger(), Param("pCodigoEstab").AsInteger(), mes, EndOfTheMonth(mes).Data()});
                !aviso.isEmpty())
                Msg(ntMsgAviso, aviso);
    }

    // Members are destroyed from the last to the first, so the grids go before the datasets they
    // point to. Keep the datasets declared first.
    TnRegistrosRS registros;
    std::list<TnGrade> grades;
    std::unique_ptr<TnFisRepositorioRessarcComplemRS> mes;
};

N_CLASSE(TnFisDPRessarcComplemRS);

}
