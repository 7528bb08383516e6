/*
 * Copies accounting setup rows from one company to another in a single transaction. Executar
 * requires a destination without a chart and a source with one, goes through Tabelas group by
 * group and lets Copiar build an insert from a select for each table. After the commit it reports
 * the tables as written, refreshes three data modules and tells how many accounts the destination
 * has.
 */
#include "nDMPowerParam.h"
#include "nObservadorTabelas.h"
#include "nProximoCodigo.h"
#include "nTransacao.h"
#include "nUtilDB.h"

namespace nCtbDPCopiarPlano_U {

/// Sets a new company up like another one: the chart with its groups, and the tables by which documents, taxes and assets are
/// posted. Accounts of single persons stay behind, and so does what belongs to an establishment that the new company lacks.
class TnCtbDPCopiarPlano : public TnDMPowerParam {
public:
    void Executar() override
    {
        TnDMPowerParam::Executar();
        const int64_t origem = Param("CodigoEmpresa").AsInteger(), destino = Param("CodigoEmpresaDest").AsInteger();
        TnTransacao transacao;
        TravarEmpresaCtb(destino);
        if (PegarTemRegistro("PLANOESPEC", DaEmpresa, {destino}))
            throw EnParam("CodigoEmpresaDest", "A empresa destino já tem plano de contas.");
        if (!PegarTemRegistro("PLANOESPEC", DaEmpresa, {origem}))
            throw EnParam("CodigoEmpresa", "A empresa origem não tem plano de contas.");
        // The first table speaks for its group: if the company has rows in CFOP, then CFGCFOP and
        // the others of that group are left alone too.
        for (const auto &grupo : Tabelas)
            if (!PegarTemRegistro(grupo[0], DaEmpresa, {destino})) // what the company has already stays
                for (const char *tabela : grupo)
                    Copiar(tabela, origem, destino);
        transacao.Commit();
        // Told after the commit, so that whoever reloads on the news finds the copied rows.
        for (const auto &grupo : Tabelas)
            for (const char *tabela : grupo)
                AvisarTabelaGravada(tabela);
        for (const char *classe : {"TnCtbDMPlanoEspec", "TnFisDMTabelaCtbFis", "TnFisDMCFOP"})
            AtualizarDM(classe);
        Msg(ntMsgConfirmacao, QString("Contas copiadas: %1.").arg(PegarQtdRegistro("PLANOESPEC", DaEmpresa, {destino})));
    }

private:
    static void Copiar(const QString &tabela, int64_t origem, int64_t destino)
    {
        // Serves for its column names, so a column added to a table is copied without a change
        // here.
        const auto modelo = ExecutarSQL("select * from " + tabela + " where CODIGOEMPRESA is null");
        QStringList colunas, valores;
        for (int i = 0; i < modelo->FieldCount(); ++i) {
            colunas << modelo->Fields(i).FieldName;
            // The company is the one value replaced. It needs the cast because a bare parameter in
            // a select list has no type of its own.
            valores << (colunas.back() == "CODIGOEMPRESA" ? "cast(:DESTINO as integer)" : colunas.back());
        }
        QString condicao = "CODIGOEMPRESA = :ORIGEM";
        if (tabela == "PLANOESPEC")
            condicao += " and not exists (select 1 from PESSOACONTACTB P where P.CODIGOEMPRESA = PLANOESPEC.CODIGOEMPRESA "
                        "and PLANOESPEC.CONTACTB in (P.CONTACTBCLI, P.CONTACTBFOR))";
        if (tabela.contains("CFOP"))
            condicao += " and CODIGOESTAB in (select CODIGOESTAB from ESTAB where CODIGOEMPRESA = :DESTINO)";
        // The values follow the order in which the names first appear: :DESTINO stands in the
        // select list, ahead of :ORIGEM in the condition.
        ExecutarSQLDireto(
            QString("insert into %1 (%2) select %3 from %1 where %4").arg(tabela, colunas.join(", "), valores.join(", "), condicao),
            {destino, origem});
    }

    static constexpr auto DaEmpresa = "CODIGOEMPRESA = :EMPRESA";
    /// Each before those that hang on it.
    inline static const std::vector<std::vector<const char *>> Tabelas = {{"CFGPLANOESPEC"},
                                                                          {"PLANOESPEC"},
                                                                          {"TABELACTBFIS", "TABELACTBFISLCTOCTB"},
                                                                          {"CFOP", "CFGCFOP", "CFOPCOMPL", "CFOPREGRA"},
                                                                          {"TABELACTBCTR", "TABELACTBCTRLCTOCTB"},
                                                                          {"PATTABELACTB", "PATTABELACTBLCTO"}};
};
N_CLASSE(TnCtbDPCopiarPlano);

}
