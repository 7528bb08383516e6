/*
 * Lists the settled titles of a period, one row per transaction and person, and undoes the rows
 * that are marked. Propor fills the grid from a single query and packs the title numbers of a row
 * into its TITULOS field; Gravar unpacks them again, so that field is the link between the two.
 * Gravar works in one transaction with the office locked: it checks the marked rows, reverts their
 * integration, cancels the write-offs and gives the titles back to their receipts.
 */
#include "nLocDPRevisao_U.h"
#include "nLocEntidadeIntegracao.h"
#include "nLocServicoBaixaRecibo.h"
#include "nTransacao.h"
#include "nTravarEscritorio.h"
#include "nUtil.h"
#include "nUtilDB.h"
#include "nUtilInclusao.h"

using nLocEntidadeIntegracao::TnIntegracaoLocFpr;

namespace nLocDPEstornarBaixas_U {

namespace {

// "left": from each title to its cheque. A plain join may begin with all cheques, for each title.
constexpr char Integrados[] = R"(
    select distinct A.CODIGOACERTO, A.DATAACERTO, A.FINALIDADEACERTO, T.CODIGOPESSOAFIN, P.NOME, T.CODIGOTITULO, T.OPERACAO, V.CODIGORECIBO,
        (select sum(B.VLRPAGO) from TITULOSBAIXA B where B.CODIGOESCRIT = T.CODIGOESCRIT and B.CODIGOTITULO = T.CODIGOTITULO) VLRPAGO,
        (select min('Cheque ' || C.NUMEROCHEQUE) from TITULOSCHEQUE L
            left join FPRCHEQUE C on C.CODIGOESCRIT = L.CODIGOESCRIT and C.CODIGOCHEQUE = L.CODIGOCHEQUE
            where L.CODIGOESCRIT = T.CODIGOESCRIT and L.CODIGOTITULO = T.CODIGOTITULO) CHEQUE,
        (select min('Remessa ' || R.CODIGOREMESSA) from REMDETTITULOS R
            where R.CODIGOESCRIT = T.CODIGOESCRIT and R.CODIGOTITULO = T.CODIGOTITULO) REMESSA
    from FPRACERTO A
        left join FPRACERTOCXTT X on X.CODIGOESCRIT = A.CODIGOESCRIT and X.CODIGOACERTO = A.CODIGOACERTO
        left join TITULOS T on T.CODIGOESCRIT = X.CODIGOESCRIT and T.CODIGOTITULO = X.CODIGOTITULO
        left join RECIBOTITULOS V on V.CODIGOESCRIT = T.CODIGOESCRIT and V.CODIGOTITULO = T.CODIGOTITULO
        left join PESSOAFINANCEIRO P on P.CODIGOPESSOAFIN = T.CODIGOPESSOAFIN
    where A.CODIGOESCRIT = :ESCRIT and A.DATAACERTO between :DE and :ATE and T.CODIGOTITULO is not null)";

}

/// Takes settlements out of their financial transactions and opens their titles again. A row has all that one person paid or got
/// in one transaction, since one cheque stands for all of it.
class TnLocDPEstornarBaixas : public nLocDPRevisao_U::TnLocDPRevisao {
protected:
    void DataModuleCreate() override
    {
        TnLocDPRevisao::DataModuleCreate();
        // The period starts out as a single day, by the server's clock and not by the
        // workstation's.
        Param("pDataInicial") = Param("pDataFinal") = PegarDataServidor(true);
    }

    bool Propor() override
    {
        // The loop below closes a row as soon as the transaction or the person changes, so it
        // depends on this order: titles of one pair that weren't adjacent would end up in several
        // rows.
        const auto titulos = ExecutarSQL(Integrados + FiltroInclusion("T.CODIGOPESSOAFIN", Param("pCodigoPessoaFin").AsString())
                                             + " order by A.CODIGOACERTO, T.CODIGOPESSOAFIN, T.CODIGOTITULO",
                                         {Escritorio(), Param("pDataInicial").AsDate(), Param("pDataFinal").AsDate()});
        const TnClientDataSet &t = *titulos;
        const auto grupo = [&] { return std::pair(t["CODIGOACERTO"].AsInteger(), t["CODIGOPESSOAFIN"].AsInteger()); };
        while (!t.Eof()) {
            const int64_t finalidade = t["FINALIDADEACERTO"].AsInteger();
            TnEdicao edicao(nClientDataSet, TnEdicao::Nova);
            SincronizeDataSetValues(t, nClientDataSet);
            QStringList codigos, recibos;
            double valor = 0;
            // Read before the inner loop moves on, so the first title's cheque or remittance is
            // shown for the whole row.
            const QString forma = t["CHEQUE"].AsString() + t["REMESSA"].AsString(); // at most one of them
            // The key is taken once, where the group begins. Eof is tested before grupo(), so no
            // key is read past the end, and Next() leaves the cursor on the first title of the
            // next group, where the outer loop goes on.
            for (const auto atual = grupo(); !t.Eof() && grupo() == atual; titulos->Next()) {
                codigos << t["CODIGOTITULO"].AsString();
                recibos << t["CODIGORECIBO"].AsString();
                // Signed from the side of the transaction: when it pays, an OPERACAO of -1 with
                // 800.00 paid adds 800.00 and one of 1 with 50.00 takes 50.00 away, which leaves
                // 750.00. Otherwise OPERACAO counts as it stands.
                valor += (finalidade == nFprTipos::faPagar ? -1 : 1) * t["OPERACAO"].AsFloat() * t["VLRPAGO"].AsFloat();
            }
            nClientDataSet["FORMA"] = forma;
            nClientDataSet["FINALIDADE"] = nFprTipos::TFprListDescricao::DescricaoFinalidadeAcerto(finalidade, true);
            nClientDataSet["TITULOS"] = codigos.join(u';');
            nClientDataSet["RECIBOS"] = recibos.join(", ");
            nClientDataSet["VALOR"] = valor;
            edicao.Post();
        }
        // The cursor is at the end by now, so IsEmpty and not Eof tells whether anything was
        // found.
        return !t.IsEmpty();
    }

    void Gravar() override
    {
        TnTransacao transacao;
        // Taken before the first check, so that the checks and the changes run under the same
        // lock.
        TravarEscritorio(Escritorio());
        TnIntegracaoLocFpr integracao;
        ParaCadaMarcada([&] {
            // The list may be old by now, so a marked row is checked against the database again.
            // Its first title speaks for the whole row; if the link to the transaction is gone,
            // the exception leaves before the integration is reverted for any row.
            const QStringList titulos = nClientDataSet["TITULOS"].AsString().split(u';');
            const int64_t acerto = nClientDataSet["CODIGOACERTO"].AsInteger();
            // "+ 0": by the index of the title alone, not through all links of the transaction.
            if (!PegarTemRegistro("FPRACERTOCXTT", "CODIGOESCRIT = :ESCRIT and CODIGOACERTO + 0 = :ACERTO and CODIGOTITULO = :TITULO",
                                  {Escritorio(), acerto, titulos.front()}))
                throw Exception(QString("A transação nº %1 foi alterada por outra pessoa. Execute de novo.").arg(acerto));
            integracao.TitulosBaixa << titulos;
        });
        Integrar(integracao, &TnIntegracaoLocFpr::ReverterIntegracao);
        // Two passes: the write-offs of the whole selection are cancelled before the first title
        // goes back to its receipt.
        for (const QString &titulo : integracao.TitulosBaixa)
            nLocServicoBaixaRecibo::TTiulosBaixa::CancelarBaixas(Escritorio(), titulo.toLongLong());
        for (const QString &titulo : integracao.TitulosBaixa)
            nLocServicoBaixaRecibo::TTiulosBaixa::DevolverAoRecibo(Escritorio(), titulo.toLongLong());
        transacao.Commit();
        // Reached only after Commit, so a failure further up doesn't discard the proposal here.
        Descartar();
    }
};
N_CLASSE(TnLocDPEstornarBaixas);

}
