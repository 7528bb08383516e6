/*
 * Lists establishments with their certificates and the grants made by their companies, and runs
 * two batches: one grants many companies' powers of attorney to a certificate, the other copies a
 * certificate to many establishments. The listing fills two in-memory data sets, each shown in its
 * own tab. The batches check their parameters in ValidarDado and write straight to the tables in
 * Executar, with the outcome in the message tree. The main work of all three runs inside Tentar,
 * which puts the name of the operation before an error.
 */
#include "nZovDPEstabCertificadoDigital_U.h"
#include "nDateUtil.h"
#include "nObservadorTabelas.h"
#include "nSemControles.h"
#include "nUtil.h"
#include "nUtilDB.h"
#include "nUtilInclusao.h"
#include "nUtilOutorga_U.h"

namespace nZovDPEstabCertificadoDigital_U {

// The error is thrown anew as a plain Exception, so a more specific type is lost on the way. This
// is why the EnParam checks of the batches stand in ValidarDado, outside of it.
static void Tentar(const QString &falha, const std::function<void()> &trabalho)
{
    try {
        trabalho();
    } catch (const Exception &erro) {
        throw Exception(falha + erro.Message());
    }
}

// The defaults suit an integer column, which needs no more than its name and label. A Largura of 0
// leaves the display width as it is.
struct TnColuna {
    const char *Nome, *Label;
    TnFieldType Tipo = ftInteger;
    int Tamanho = 0, Largura = 0;
};

// The columns must include one called STATUS, because valido and invalido become the texts shown
// for its values 1 and -1. Fields are defined before CreateDataSet, which builds the data set from
// them. Changes are not logged, as these rows are for reading and are never sent back.
static void CriarLista(TnClientDataSet &lista, std::initializer_list<TnColuna> colunas, const char *valido, const char *invalido)
{
    lista.nLogChanges = false;
    for (const TnColuna &coluna : colunas) {
        TField &campo = lista.AddField(coluna.Nome, coluna.Tipo, coluna.Tamanho);
        campo.DisplayLabel = coluna.Label;
        if (coluna.Largura)
            campo.Definicao.DisplayWidth = coluna.Largura;
    }
    lista["STATUS"].Definicao.NomesValores = {{valido, "1"}, {invalido, "-1"}};
    lista.CreateDataSet();
}

TnZovDPEstabCertificadoDigital::TnZovDPEstabCertificadoDigital()
{
    CriarLista(Estab,
               {{"CODIGOEMPRESA", "Empresa"},
                {"CODIGOESTAB", "Filial"},
                {"NOMEESTAB", "Nome", ftString, 100, 40},
                {"INSCRFEDERAL", "CPF/CNPJ", ftString, 18},
                {"STATUS", "Situação", ftInteger, 0, 16},
                {"CERTIFICADO", "Certificado", ftString, 4000, 60}},
               "Configurado", "Sem certificado");
    CriarLista(Outorga,
               {{"CODIGOEMPRESA", "Empresa"},
                {"CODIGOESTAB", "Filial"},
                {"NOMEFILIAL", "Nome", ftString, 100, 40},
                {"CODIGOCERTIFICADOOUTORGA", "Certificado"},
                {"NOMEOUTORGADO", "Outorgado", ftString, 50, 30},
                {"INICIOVIGENCIA", "Início Vigência", ftDate},
                {"FINALVIGENCIA", "Final Vigência", ftDate},
                {"STATUS", "Situação", ftInteger, 0, 16}},
               "Vigente", "Fora da vigência");
    // The tabs keep pointers to members of this object, which in turn point to its two data sets.
    CriarTab("Filiais").Grade = &gradeEstab;
    CriarTab("Outorgas").Grade = &gradeOutorga;
}

void TnZovDPEstabCertificadoDigital::Executar()
{
    TnDMPowerParamTab::Executar();
    Tentar("Erro ao carregar processo Interno:nZovDPEstabCertificadoDigital | ", [&] {
        // The numbers in AsInteger are the defaults: 3 shows establishments with and without a
        // certificate, and 1 orders by company.
        const int64_t configurada = Param("pApresentaEmpresaConfigurada").AsInteger(3), ordem = Param("pOrdenar").AsInteger(1);
        // Both filters name the alias E and are appended right after a condition, so each query
        // needs the ESTAB table as E and a where clause that already has something in it.
        const QString escolhidos = FiltroInclusion("E.CODIGOEMPRESA", Param("pCodigoEmpresa").AsString())
            + FiltroInclusion("E.CODIGOESTAB", Param("pCodigoEstab").AsString()),
                      emOrdem = QString(" order by ")
            + (ordem == 3       ? "3, 1, 2"
                   : ordem == 2 ? "2, 1"
                                : "1, 2");
        const auto encher = [](TnClientDataSet &lista, const QString &sql, const VariantList &valores = {}) {
            // Lives until the end of the lambda, so the controls stay out of it while the rows are
            // emptied, copied and put back on the first one.
            const TnSemControles semControles(lista);
            lista.EmptyDataSet();
            CopyDataCDS(*ExecutarSQL(sql, valores), lista);
            lista.First();
        };
        encher(Estab,
               "select E.CODIGOEMPRESA, E.CODIGOESTAB, E.NOMEESTAB, E.INSCRFEDERAL, E.CERTIFICADO, "
               "case when E.CERTIFICADO is null then -1 else 1 end STATUS from ESTAB E where "
                   + QString(configurada == 1       ? "E.CERTIFICADO is not null"
                                 : configurada == 2 ? "E.CERTIFICADO is null"
                                                    : "1 = 1")
                   + escolhidos + emOrdem);
        // The grants belong to the company, so they repeat for each of its establishments: 3
        // establishments and 2 grants make 6 rows. Both ends of the period count as in force, and
        // a missing date gives -1, since the comparison is then not true. With
        // pApresentarCertificadosOutorga at 0 the condition reads 0 <> 0 and the list comes out
        // empty; with 1 it reads 0 <> 1 and lets the rows through.
        encher(
            Outorga,
            "select E.CODIGOEMPRESA, E.CODIGOESTAB, E.NOMEESTAB NOMEFILIAL, O.CODIGOCERTIFICADOOUTORGA, C.NOMEOUTORGADO, O.INICIOVIGENCIA, "
            "O.FINALVIGENCIA, case when O.INICIOVIGENCIA <= :HOJE and O.FINALVIGENCIA >= :HOJE then 1 else -1 end STATUS from ESTAB E "
            "join OUTORGADO O on O.CODIGOEMPRESA = E.CODIGOEMPRESA "
            "join CERTIFICADOOUTORGA C on C.CODIGOCERTIFICADOOUTORGA = O.CODIGOCERTIFICADOOUTORGA where 0 <> "
                + QString::number(Param("pApresentarCertificadosOutorga").AsInteger()) + escolhidos + emOrdem,
            {Date()});
        // One empty list is a normal result, so the warning needs both to be empty.
        if (Estab.IsEmpty() && Outorga.IsEmpty())
            Msg(ntMsgAviso, "Nada foi encontrado para estes parâmetros.");
    });
}

/// Many companies grant their power of attorney to one certificate.
class TnZovDPOutorgaLote : public TnDMPowerParam {
public:
    TnZovDPOutorgaLote() { MsgTreeExibir = true; }
    void ValidarDado() override
    {
        TnDMPowerParam::ValidarDado();
        if (Inicio() >= Final())
            throw EnParam("pFinalVigenciaOutorga", "O Final da Vigência não deve ser igual ou inferior a data de Início da Vigência!");
        // Now() carries the time and the final date begins at midnight, so today is refused for
        // the whole day and tomorrow is the earliest final date accepted.
        if (Now() >= Final())
            throw EnParam("pFinalVigenciaOutorga", "O Final da Vigência não deve ser igual ou inferior a data de Hoje");
    }
    void Executar() override
    {
        TnDMPowerParam::Executar();
        Tentar("Erro ao executar Outorga em Lote: ", [&] { Outorgar(); });
    }

private:
    TDateTime Inicio() const { return Param("pInicioVigenciaOutorga").AsDate(); }
    TDateTime Final() const { return Param("pFinalVigenciaOutorga").AsDate(); }
    void Outorgar()
    {
        const QString destino = Trim(Param("pCodigoEmpresaDestino").AsString());
        const int64_t certificado = Param("pCodigoCertificadoOutorga").AsInteger();
        const QString grupos = Param("pGruposOutorga").AsString();
        VariantList empresas = GetFieldRecordValues(
            *ExecutarSQL("select CODIGOEMPRESA from EMPRESA where " + FilterInterval("CODIGOEMPRESA", destino) + " order by 1"),
            "CODIGOEMPRESA");
        // Companies in conflict leave the list with a message of their own, and the others go on.
        // If 2 conflicts among 1, 2 and 3, then 1 and 3 are granted.
        std::erase_if(empresas, [&](const Variant &empresa) {
            const QString conflito = nUtilOutorga_U::ConflitoDeOutorga(empresa.AsInteger(), certificado, Inicio(), Final(), grupos);
            if (!conflito.isEmpty())
                MsgTree(ntMsgErro, QString("Empresa %1 não outorgada: %2").arg(empresa.AsString(), conflito));
            return !conflito.isEmpty();
        });
        if (empresas.empty()) {
            MsgTree(ntMsgInformacao, "Não houve Atualização").Add(ntMsgInformacao, "Empresas Destino: " + destino);
            return;
        }
        // With no matching clause, Firebird looks for the existing row by the primary key: a grant
        // with the same key gets the new values instead of failing as a duplicate.
        for (const Variant &empresa : empresas)
            ExecutarSQLDireto(
                "update or insert into OUTORGADO (CODIGOCERTIFICADOOUTORGA, CODIGOEMPRESA, INICIOVIGENCIA, FINALVIGENCIA, GRUPOS) "
                "values (:CERTIFICADO, :EMPRESA, :INICIO, :FIM, :GRUPOS)",
                {certificado, empresa, Inicio(), Final(), grupos});
        // One notice after the loop covers the whole batch. It isn't reached when no company is
        // left.
        AvisarTabelaGravada("OUTORGADO");
        TnTreeNode &titulo = MsgTree(ntMsgConfirmacao,
                                     Format("Emp Outorgada: Cód. Cert. Outorga: %d - Início Vigência: %s - Final Vigência: %s",
                                            {certificado, FormatDateTime("dd/mm/yyyy", Inicio()), FormatDateTime("dd/mm/yyyy", Final())}));
        for (const Variant &empresa : empresas)
            titulo.Add(ntMsgConfirmacao, empresa.AsString());
    }
};

/// Many establishments get the certificate of one.
class TnZovDPDuplicaEstabCertificadoDigitalLote : public TnDMPowerParam {
public:
    TnZovDPDuplicaEstabCertificadoDigitalLote() { MsgTreeExibir = true; }
    void ValidarDado() override
    {
        TnDMPowerParam::ValidarDado();
        // Checked before running, because otherwise the update would write null over the
        // certificates of the destinations.
        if (Certificado().IsNull())
            throw EnParam("pCodigoEstabOrigem", "Estabelecimento de origem não possui certificado informado!");
    }
    void Executar() override
    {
        TnDMPowerParam::Executar();
        Tentar("Erro ao executar Duplicação de Certificado: ", [&] {
            const QString empresas = Trim(Param("pCodigoEmpresaDestino").AsString()),
                          estabs = Trim(Param("pCodigoEstabDestino").AsString());
            const QString destinos = FiltroInclusion("CODIGOEMPRESA", empresas) + FiltroInclusion("CODIGOESTAB", estabs);
            // The origin is kept out of its own update, even when the destination filters include
            // it. The result is taken as true when some row was changed, and this chooses the
            // message below.
            const bool feito = UpDateValorCampo("ESTAB", "CERTIFICADO", Certificado(), "not (" + DaOrigem + ")" + destinos, Origem());
            const TnTipoMensagem tipo = feito ? ntMsgConfirmacao : ntMsgInformacao;
            MsgTree(tipo, feito ? "Processo de Duplicação Realizado!" : "Não houve Atualização")
                .Add(tipo, "Empresas Destino: " + empresas + " | Estabelecimento Destino: " + estabs);
        });
    }

private:
    // Used to read the certificate and, negated, to exclude the origin from the update. Origem
    // gives the values in the order of these two parameters, so they have to change together.
    static inline const QString DaOrigem = "CODIGOEMPRESA = :EMPRESA and CODIGOESTAB = :ESTAB";
    VariantList Origem() const { return {Param("pCodigoEmpresaOrigem").AsInteger(), Param("pCodigoEstabOrigem").AsInteger()}; }
    Variant Certificado() const { return PegarValorCampo("ESTAB", "CERTIFICADO", DaOrigem, Origem()); }
};

N_CLASSE(TnZovDPEstabCertificadoDigital);
N_CLASSE(TnZovDPOutorgaLote);
N_CLASSE(TnZovDPDuplicaEstabCertificadoDigitalLote);

}
