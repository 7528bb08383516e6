/*
 * Builds the SQL text that counts what users entered in each area; nothing is run here, and the
 * caller binds the dates. Most queries go through Contar, which groups by company, establishment,
 * user and origin, with Periodo for the dates and Listas for the chosen companies, establishments
 * and users. Since joined tables share column names, TnDonos says which alias each of those
 * columns is taken from. The payroll, tax and fiscal helpers wrap Contar with the joins or unions
 * of their area.
 */
#include "nOrgApontamentoSQL_U.h"
#include "nDateUtil.h"
#include "nSQLTexto.h"
#include "nUtilInclusao.h"
#include <QStringList>

namespace nOrgApontamentoSQL_U {
namespace {

QString DoContrato(const char *tabela, const char *outra)
{
    return QString("%1.CODIGOEMPRESA = %2.CODIGOEMPRESA and %1.CODIGOFUNCCONTR = %2.CODIGOFUNCCONTR").arg(tabela, outra);
}

}

QString TnApontamentoSQL::Periodo(const QString &digitacao, const QString &data) const
{
    // By time of entry the end is exclusive, so for January pDataFinal has to be 1 February; by
    // date both ends count and it is 31 January. The two columns are passed together and the
    // setting picks one.
    return PorDigitacao ? QString("%1 >= :pDataInicial and %1 < :pDataFinal").arg(digitacao)
                        : QString("%1 between :pDataInicial and :pDataFinal").arg(data);
}

QString TnApontamentoSQL::Listas(const TnDonos &donos) const
{
    // The prefixes include their dot, as in "F.". The filters are joined on without a connector,
    // so this text must follow a condition that is already there.
    return FiltroInclusion(donos.Empresa + "CODIGOEMPRESA", InclusionEmpresa) + FiltroInclusion(donos.Estab + "CODIGOESTAB", InclusionEstab)
        + FiltroInclusion(donos.Usuario + "CODIGOUSUARIO", InclusionUsuario);
}

QString TnApontamentoSQL::Contar(const QString &fonte, const QString &condicao, const TnDonos &donos) const
{
    const QString colunas = QString("%1CODIGOEMPRESA, %2CODIGOESTAB, %3CODIGOUSUARIO, %4ORIGEMDADO")
                                .arg(donos.Empresa, donos.Estab, donos.Usuario, donos.Origem);
    // The same list stands in the select and in the group by, as SQL asks of columns that aren't
    // aggregated. The condition can't be empty, because the lists are appended right behind it.
    return QString("select %1, count(*) QTD from %2 where %3%4 group by %1").arg(colunas, fonte, condicao, Listas(donos));
}

// ---- accounting and inventory

QString TnApontamentoSQL::PegarSQLCTBLctoCtb() const
{
    // Gives the entries themselves and not a count. They come sorted by company and user, with the
    // establishment between them only when it is detailed, so a reader can break groups in one
    // pass; the key settles ties.
    return "select CODIGOEMPRESA, CODIGOESTAB, DATALCTOCTB, CONTACTBDEB, CONTACTBCRED, ORIGEMDADO, CODIGOUSUARIO, CODIGOORIGLCTOCTB "
           "from LCTOCTB where "
        + Periodo("DATAHORALCTOCTB", "DATALCTOCTB") + Listas({})
        + QString(" order by CODIGOEMPRESA, %1CODIGOUSUARIO, DATALCTOCTB, ORIGEMDADO, CHAVELCTOCTB")
              .arg(DetalharEstab ? "CODIGOESTAB, " : "");
}

QString TnApontamentoSQL::PegarSQLCTBLctoGer() const
{
    // The origin and the date are those of LCTOGER; the owner and the time of entry come from the
    // accounting entry it belongs to.
    return Contar("LCTOGER LG join LCTOCTB LC on LG.CODIGOEMPRESA = LC.CODIGOEMPRESA and LG.CHAVELCTOCTB = LC.CHAVELCTOCTB",
                  Periodo("LC.DATAHORALCTOCTB", "LG.DATALCTOCTB"), {.Empresa = "LC.", .Estab = "LC.", .Usuario = "LC.", .Origem = "LG."});
}

QString TnApontamentoSQL::PegarSQLINV() const
{
    return Contar("LCTOINV", Periodo("DATAHORALCTOINV", "DATAINVENT") + " and MOTIVOINVENTARIO = 1");
}

// ---- payroll

/// An employee belongs to the establishment of the last transfer until the end of the month; who begins later, to the first one.
QString TnApontamentoSQL::Folha(const QString &fonte, const QString &condicao, const TnDonos &donos) const
{
    // The source must call FUNCIONARIO F. With DataFinal on 20 March the limit is 31 March, so of
    // transfers on 5 January and 25 March the latter counts. If the only one is on 3 April, the
    // max is null and coalesce takes the min. The limit goes in as a literal, so DataFinal must be
    // set before the text is built.
    return Contar(fonte + " join FUNCLOCAL FL on " + DoContrato("FL", "F")
                      + QString(" and FL.DATATRANSF = (select coalesce(max(case when FL1.DATATRANSF <= %1 then FL1.DATATRANSF end), "
                                "min(FL1.DATATRANSF)) from FUNCLOCAL FL1 where %2)")
                            .arg(ValorParaSQL(EndOfTheMonth(DataFinal).Data(), ftDate), DoContrato("FL1", "FL")),
                  condicao + FiltroInclusion("F.CODIGOTIPOCONTR", CodigoTipoContr), donos);
}

QString TnApontamentoSQL::PegarSQLFPAAtivos() const
{
    // Whoever leaves on the first day still counts. The comparison with the end follows Periodo:
    // exclusive by time of entry, inclusive by date.
    return Folha("FUNCIONARIO F",
                 QString("(F.DATADEM >= :pDataInicial or F.DATADEM is null) and F.DATAADM %1 :pDataFinal").arg(PorDigitacao ? "<" : "<="),
                 {"F.", "FL.", "F."});
}

QString TnApontamentoSQL::PegarSQLFPAAdmissao() const
{
    return Folha("FUNCIONARIO F", Periodo("F.DATAHORALCTO", "F.DATAADM"), {"F.", "FL.", "F."});
}

QString TnApontamentoSQL::Rescisoes(const char *tipo, const char *data) const
{
    // The type is a condition on R placed in the join; the user is the one of the termination, not
    // of the employee's record.
    return Folha("FUNCIONARIO F join RESCISAO R on " + DoContrato("R", "F") + " and " + tipo, Periodo("R.DATAHORALCTO", data),
                 {"F.", "FL.", "R."});
}

QString TnApontamentoSQL::PegarSQLFPAFerias() const
{
    return Folha("RECIBOFERIAS R join FUNCIONARIO F on " + DoContrato("R", "F"),
                 Periodo("R.DATAHORALCTO", "R.DATAINICIALFERIAS") + " and R.TIPORECIBO <> 3", {"R.", "FL.", "R."});
}

QString TnApontamentoSQL::PegarSQLFPAProcessados() const
{
    const auto parte = [this](const char *tipo, const char *data) {
        // The calculation keeps the date of its own transfer, so the establishment is found by
        // that date and not by the month-end rule of Folha.
        return Contar("FUNCPERCALCULO FPC join PERIODOCALCULO PC on FPC.CODIGOEMPRESA = PC.CODIGOEMPRESA and "
                      "FPC.CODIGOPERCALCULO = PC.CODIGOPERCALCULO join FUNCLOCAL FL on "
                          + DoContrato("FPC", "FL") + " and FPC.DATALOCAL = FL.DATATRANSF join FUNCIONARIO F on " + DoContrato("FPC", "F"),
                      Periodo("FPC.DATAHORALCTO", data) + " and PC.CODIGOTIPOCALC " + tipo
                          + FiltroInclusion("PC.CODIGOTIPOCALC", CodigoTipoCalc) + FiltroInclusion("F.CODIGOTIPOCONTR", CodigoTipoContr),
                      {"FPC.", "FL.", "FPC."});
    };
    // The two halves exclude each other by type, so no calculation is counted twice, yet one owner
    // can have a row in each and the reader has to add them. The date columns matter only when the
    // period isn't by time of entry.
    return parte("<> 7", PorCompetencia ? "PC.COMPET" : "cast(FPC.DATAHORALCTO as date)") + " union all "
        + parte("= 7", "FPC.DATAPGTOFOLHA");
}

// ---- tax payments

QString TnApontamentoSQL::Tributos(const QString &tipo, const char *data) const
{
    // The table name is the type plus the sphere, and the time column is DATAHORA plus the type.
    // Plain union would merge equal rows of two tables and lose counts, so it is union all, and an
    // owner may come up to six times.
    QStringList partes;
    for (const char *esfera : {"FEDERAL", "ESTADUAL", "MUNICIPAL", "SINDICAL", "GPS", "FGTS"})
        partes << Contar(tipo + esfera, Periodo("DATAHORA" + tipo, data));
    return partes.join(" union all ");
}

// ---- fixed assets

QString TnApontamentoSQL::PegarSQLPATItem() const { return Contar("PATRIMONIOOBJCTB", Periodo("DATAHORAUSUARIO", "DATALCTOPAT")); }

QString TnApontamentoSQL::PegarSQLPATBaixa() const
{
    // The establishment is that of the asset; the company and the user are those of the write-off.
    return Contar("PATRIMONIOOBJBAIXA PB join PATRIMONIOOBJCTB P on P.CODIGOEMPRESA = PB.CODIGOEMPRESA and "
                  "P.CODIGOPATRIMONIOOBJCTB = PB.CODIGOPATRIMONIOOBJCTB",
                  Periodo("PB.DATAHORAUSUARIO", "PB.DATABAIXA"), {"PB.", "P.", "PB."});
}

QString TnApontamentoSQL::PegarSQLPATPeriodoApurado() const
{
    // Lists the periods one by one and has no establishment to filter by.
    return "select CODIGOEMPRESA, CODIGOUSUARIO, DATAINICIAL from PERIODOAPURADOPAT where " + Periodo("DATAHORAUSUARIO", "DATAINICIAL")
        + FiltroInclusion("CODIGOEMPRESA", InclusionEmpresa) + FiltroInclusion("CODIGOUSUARIO", InclusionUsuario);
}

QString TnApontamentoSQL::PegarSQLPATEncargo() const
{
    // Works for a single company and one exact start date, both bound as parameters, so neither
    // the list of companies nor the choice of period type has an effect here.
    return "select P.CODIGOESTAB, count(*) QTD from PATRIMONIOENCCTB PB join PATRIMONIOOBJCTB P on P.CODIGOEMPRESA = PB.CODIGOEMPRESA and "
           "P.CODIGOPATRIMONIOOBJCTB = PB.CODIGOPATRIMONIOOBJCTB where PB.DATAINICIAL = :pDataInicial and PB.CODIGOEMPRESA = :pCodigoEmpresa"
        + FiltroInclusion("P.CODIGOESTAB", InclusionEstab) + " group by P.CODIGOESTAB";
}

// ---- protocols

QString TnApontamentoSQL::PegarSQLPROProtocolo() const { return Contar("PROTOCOLO", Periodo("DATAHORACADASTRO", "DATALCTOPRO")); }

QString TnApontamentoSQL::PegarSQLPROProtocoloItem() const
{
    // An item takes company and establishment from its protocol, but keeps its own user, who may
    // be another.
    return Contar("PROTOCOLOITEM I join PROTOCOLO P on I.CODIGOPROTOCOLO = P.CODIGOPROTOCOLO",
                  Periodo("I.DATAHORACADASTRO", "I.DATALCTOPRO"), {"P.", "P.", "I."});
}

QString TnApontamentoSQL::PegarSQLPROProtocoloMovimento() const
{
    return Contar("PROTOCOLODOCMOVIMENTO PM join PROTOCOLO P on P.CODIGOPROTOCOLO = PM.CODIGOPROTOCOLO",
                  Periodo("PM.DATAHORA", "PM.DATALCTOPRO"), {"P.", "P.", "PM."});
}

// ---- fiscal entries

QString TnApontamentoSQL::DoisLados(const QString &sql)
{
    // Each @ becomes the side, so LCTOFIS@ is read as LCTOFISENT and then as LCTOFISSAI. The text
    // may hold no other @. The copies are needed because replace changes the string it is called
    // on.
    return QString(sql).replace('@', "ENT") + " union all " + QString(sql).replace('@', "SAI");
}

QString TnApontamentoSQL::Fiscal(const QString &tabela, const char *data) const { return Contar(tabela, Periodo("DATAHORALCTOFIS", data)); }

/// Rows LR under a document L, whose user they have; the establishment and the date are those of either.
QString TnApontamentoSQL::DoDocumento(const QString &filha, const QString &datada) const
{
    // The alias in datada, L or LR, supplies both establishment and date, while the time of entry
    // is always the document's. The result still has its @ marks and must pass through DoisLados
    // before it can run.
    return Contar("LCTOFIS@" + filha + " LR join LCTOFIS@ L on L.CODIGOEMPRESA = LR.CODIGOEMPRESA and L.CHAVELCTOFIS@ = LR.CHAVELCTOFIS@",
                  Periodo("L.DATAHORALCTOFIS", datada + ".DATALCTOFIS"), {datada + '.', datada + '.', "L."});
}

}
