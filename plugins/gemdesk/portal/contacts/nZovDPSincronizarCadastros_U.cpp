/*
 * Sends registered people or establishments to the portal, one contact per row of a query. Product
 * and module decide which parameters are shown, which query runs and how a row becomes a contact.
 * Each send goes through one reporting function that turns an exception into an entry of the
 * message tree, so a row that fails does not keep the following ones from being sent. For persons
 * a portal user may follow, but only once the contact itself has gone through.
 */
#include "nContatoPelvo.h"
#include "nDMPowerParam.h"
#include "nPrograma.h"
#include "nUtil.h"
#include "nUtilDB.h"
#include "nUtilInclusao.h"

using namespace nUtilPelvo;

namespace nZovDPSincronizarCadastros_U {
namespace {

// The values are compared with the entries of pTipoPessoa and with TIPOGRUPOPESSOA in the
// database, so they can't be renumbered.
enum { Proprietario = 1, Inquilino = 2 };

// Takes the company's latest Simples option first; when it is in force the ECF option is not read
// at all. Otherwise the establishment's latest ECF option decides. When neither applies, Regime
// and DataRegime stay as PessoaDoEstab left them.
void LerRegime(pessoa &estab)
{
    const Variant simples = PegarValorCampo("OPCAOSSIMPLESFEDERAL", "APURASSIMPLESFEDERAL, DATASSIMPLESFEDERAL",
                                            "CODIGOEMPRESA = :EMPRESA and DATASSIMPLESFEDERAL = "
                                            "(select max(DATASSIMPLESFEDERAL) from OPCAOSSIMPLESFEDERAL where CODIGOEMPRESA = :EMPRESA)",
                                            {estab.CodigoEmpresa});
    if (simples[0].AsBoolean()) {
        estab.Regime = 1;
        estab.DataRegime = simples[1].AsDateTime();
        return;
    }
    const Variant ecf = PegarValorCampo("OPCAOECF", "APURAECF, DATAECF, FORMATRIBUTLUCRO",
                                        "CODIGOEMPRESA = :EMPRESA and CODIGOESTAB = :ESTAB and DATAECF = "
                                        "(select max(DATAECF) from OPCAOECF where CODIGOEMPRESA = :EMPRESA and CODIGOESTAB = :ESTAB)",
                                        {estab.CodigoEmpresa, estab.CodigoEstab});
    if (!ecf[0].AsBoolean())
        return;
    // Maps the stored form to the portal's number, for example 5 to 3. A form that is not listed
    // gives 0, yet the date is still set.
    static const QHash<int64_t, int> PorForma{{1, 2}, {5, 3}, {9, 4}};
    estab.Regime = PorForma.value(ecf[2].AsInteger());
    estab.DataRegime = ecf[1].AsDateTime();
}

pessoa DoEstab(const TnClientDataSet &linha)
{
    pessoa estab = PessoaDoEstab(linha);
    LerRegime(estab);
    return estab;
}

// Builds a contact from a person's row. For "(47) 99999-8888" the parenthesis is at 0, so the area
// code is the two characters from 1, "47", filled up on the left to three places, and the number
// is what follows from 4. Without a parenthesis the whole text is the number.
pessoa DaPessoa(const TnClientDataSet &linha)
{
    // A column that the query doesn't have reads as blank: EMAIL, for one, is selected only for
    // the financial module.
    const auto texto = [&](const char *coluna) { return linha.FindField(coluna) ? linha[coluna].AsString() : QString(); };
    const QString telefone = texto("TELEFONE"); // "(47) 99999-8888", or the number alone
    const qsizetype abre = telefone.indexOf(u'(');
    // These initialisers must keep the order in which pessoa declares its members. The queries
    // bring no former inscription, so the current one also fills the old one.
    return {.Nome = texto("NOME"),
            .TipoInscr = texto("TIPOINSCFEDERAL"),
            .InscFederal = texto("INSCFEDERAL"),
            .Ddd = PreencherEsquerda(abre < 0 ? QString() : telefone.mid(abre + 1, 2), 3),
            .Fone = LimparStrToInteger(abre < 0 ? telefone : telefone.mid(abre + 4)),
            .Endereco = texto("NOMELOGRADORO"),
            .Numero = texto("NRENDERECO"),
            .Complemento = texto("COMPLEMENTO"),
            .Bairro = texto("NOMEBAIRRO"),
            .Estado = texto("SIGLAESTADO"),
            .Municipio = texto("NOMEMUNIC"),
            .Email = texto("EMAIL"),
            .InscFederalOld = texto("INSCFEDERAL"),
            .TipoInscrOld = texto("TIPOINSCFEDERAL")};
}

}

/// Tells the portal of establishments, of owners and tenants, or of the financial module's persons, as the program is.
class TnZovDPSincronizarCadastros : public TnDMPowerParam {
public:
    void DataModuleCreate() override
    {
        MsgTreeExibir = true;
        const bool estabs = !Imobiliario() && !Financeiro(), locacao = Imobiliario() && !Financeiro();
        // The reseller parameter also needs the column in USUARIO, which not every database has.
        for (const auto &[alias, visivel] : {std::pair{"CodigoEmpresa", estabs},
                                             {"CodigoEstab", estabs},
                                             {"pTipoPessoa", locacao},
                                             {"pCodigoProprietario", locacao},
                                             {"pCodigoInquilino", locacao},
                                             {"pTipoPessoaFinEnviar", Financeiro()},
                                             {"pCodigoPessoaFin", Financeiro()},
                                             {"pCodigoRevenda", Financeiro() && TabelaCampoExiste("USUARIO", "CODIGOREVENDA")}}) {
            EdVisibleField(alias, visivel);
            // A hidden parameter must not be demanded. The &= only takes the requirement away, so
            // an optional parameter doesn't become required by being shown.
            Campo(alias).Required &= visivel;
        }
    }

    void ConfigurarCampo(TField *campo) override
    {
        TnDMPowerParam::ConfigurarCampo(campo);
        if (!Trata(campo, "pTipoPessoa"))
            return;
        // What EdEnabledField returns is passed on as the required flag, so that each code list is
        // open and demanded together, while its kind is marked.
        EdRequiredField("pCodigoProprietario", EdEnabledField("pCodigoProprietario", Marcado(Proprietario)));
        EdRequiredField("pCodigoInquilino", EdEnabledField("pCodigoInquilino", Marcado(Inquilino)));
    }

    void Executar() override
    {
        const auto linhas = ExecutarSQL(Imobiliario() ? SQLLocacao() : Financeiro() ? SQLFinanceiro() : SQLEstabs());
        Progresso().ConfigurarProgressoTotal(*linhas, "Sincronizando cadastros...");
        bool algum = false;
        for (; !linhas->Eof(); linhas->Next()) {
            // With |= the call is made for each row; a short-circuiting || would stop sending
            // after the first success.
            algum |= Enviar(*linhas);
            Progresso().IncProgressoTotal();
        }
        // Also shown when the query found no rows.
        if (!algum)
            Msg(ntMsgAviso, "Nenhum contato foi integrado");
    }

private:
    static bool Imobiliario() { return PegarProduto() == 2; }
    static bool Financeiro() { return PegarModuloAtual() == npmnFin; }
    // Compares whole entries of the list, so that 1 is not found in 12.
    bool Marcado(int tipo) const { return SepararNomes(Param("pTipoPessoa").AsString()).contains(QString::number(tipo)); }
    QString Filtro(const char *coluna, const char *alias) const { return FiltroInclusion(coluna, Param(alias).AsString()); }

    QString SQLEstabs() const
    {
        // "1 = 1" gives the filters something to follow, as each begins with its own "and".
        return "select A.*, M.NOMEMUNIC, E.NOMEEMPRESA from ESTAB A join EMPRESA E on E.CODIGOEMPRESA = A.CODIGOEMPRESA "
               "join MUNICIPIO M on M.SIGLAESTADO = A.SIGLAESTADO and M.CODIGOMUNIC = A.CODIGOMUNIC where 1 = 1"
            + Filtro("A.CODIGOEMPRESA", "CodigoEmpresa") + Filtro("A.CODIGOESTAB", "CodigoEstab") + " order by A.APELIDOESTAB";
    }

    /// Each person once, with the first phone of that kind; E is the address. Who was written off is no longer a customer.
    static QString SQLPessoas(int fone, const QString &endereco, const QString &mais = {})
    {
        // The joins passed in endereco must define the alias E. Extra columns must begin with a
        // comma, as they follow P.NOME directly, and the text ends in a blank so that callers can
        // append their "where". The three-argument arg() replaces in one pass, so a percent sign
        // inside an inserted text is not taken for a placeholder.
        return QString("select P.CODIGOPESSOAFIN, P.TIPOINSCFEDERAL, P.INSCFEDERAL, %1 TELEFONE, V.NOMELOGRADORO, E.NRENDERECO, "
                       "E.COMPLEMENTO, V.NOMEBAIRRO, V.SIGLAESTADO, V.NOMEMUNIC, P.NOME%2 from PESSOAFINANCEIRO P %3 "
                       "left join VENDERECO V on V.CODIGOENDERECO = E.CODIGOENDERECO ")
            .arg(Contato(fone), mais, endereco);
    }
    static QString Contato(int tipo)
    {
        // Used as a column, the subquery may yield one row at most, hence the limit; a person
        // without such a contact gets null and still appears.
        return QString("(select F.VALOR from PESSOACONTATO F where F.CODIGOPESSOAFIN = P.CODIGOPESSOAFIN and F.TIPOCONTATO = %1 "
                       "order by F.CODIGOPESSOACONTATO {LIMIT(1)})")
            .arg(tipo);
    }
    /// The usual address, else the first one.
    static constexpr const char *DaPessoaMesma =
        "left join PESSOAENDERECO E on E.CODIGOPESSOAFIN = P.CODIGOPESSOAFIN and E.SEQ = (select A.SEQ from PESSOAENDERECO A "
        "where A.CODIGOPESSOAFIN = P.CODIGOPESSOAFIN order by coalesce(A.PADRAO, '0') desc, A.SEQ {LIMIT(1)})";
    /// Tenants live where the contract in force has them; without one, where the latest had them.
    static constexpr const char *DoContrato =
        "join (select C.CODIGOPESSOAFIN, C.CODIGOESCRIT, C.CODIGOIMOVEL, row_number() over (partition by C.CODIGOPESSOAFIN "
        "order by coalesce(C.BAIXADO, '0'), case when exists (select 1 from CONTRATOLOCACAO L where L.CODIGOESCRIT = C.CODIGOESCRIT "
        "and L.CODIGOCONTRATO = C.CODIGOCONTRATO and current_date between L.DTVIGINI and L.DTVIGFIM) then 0 else 1 end, "
        "C.CODIGOCONTRATO desc, C.CODIGOESCRIT) ORDEM from CONTRATO C) C on C.CODIGOPESSOAFIN = P.CODIGOPESSOAFIN and C.ORDEM = 1 "
        "join IMOVEL E on E.CODIGOIMOVEL = C.CODIGOIMOVEL and E.CODIGOESCRIT = C.CODIGOESCRIT";

    QString SQLLocacao() const
    {
        const auto grupo = [&](int tipo, const char *endereco, const char *alias) {
            // "is distinct from" keeps persons whose BAIXADO is null; a plain <> would drop them.
            return SQLPessoas(0, endereco)
                + QString("where P.BAIXADO is distinct from '1' and exists (select 1 from PESSOAGRUPO G "
                          "where G.CODIGOPESSOAFIN = P.CODIGOPESSOAFIN and G.TIPOGRUPOPESSOA = %1)")
                      .arg(tipo)
                + Filtro("P.CODIGOPESSOAFIN", alias);
        };
        QStringList grupos;
        if (Marcado(Proprietario))
            grupos << grupo(Proprietario, DaPessoaMesma, "pCodigoProprietario");
        // DoContrato is an inner join and yields nothing for a tenant without a contract. The
        // second query brings those with their own address, and its "not exists" keeps the tenants
        // of the first from coming twice.
        if (Marcado(Inquilino))
            grupos << grupo(Inquilino, DoContrato, "pCodigoInquilino")
                   << grupo(Inquilino, DaPessoaMesma, "pCodigoInquilino")
                    + " and not exists (select 1 from CONTRATO C join IMOVEL I on I.CODIGOIMOVEL = C.CODIGOIMOVEL and I.CODIGOESCRIT = "
                      "C.CODIGOESCRIT where C.CODIGOPESSOAFIN = P.CODIGOPESSOAFIN)";
        return grupos.join(" union all ");
    }

    QString SQLFinanceiro() const
    {
        // ESTAB is joined for INSCRESTAD and INSCRMUNIC, which Enviar reads by name from the row
        // outside the rental product, so both columns must stay in the list.
        QString sql =
            SQLPessoas(3,
                       QString(DaPessoaMesma) + " left join ESTAB S on S.CODIGOEMPRESA = P.CODIGOEMPRESA and S.CODIGOESTAB = P.CODIGOESTAB",
                       ", " + Contato(9) + " EMAIL, S.INSCRESTAD, S.INSCRMUNIC")
            + "where P.BAIXADO is distinct from '1'" + Filtro("P.CODIGOPESSOAFIN", "pCodigoPessoaFin");
        if (Param("pTipoPessoaFinEnviar").AsBoolean())
            sql += " and exists (select 1 from PESSOAFINCLIENTE where CODIGOPESSOAFIN = P.CODIGOPESSOAFIN)";
        // The filter brings its own "and" and goes inside the parenthesis, where CODIGOREVENDA
        // belongs to PESSOAFINREVENDA. A hidden parameter is ignored, as its column may not exist.
        if (const QString revendas = Filtro("CODIGOREVENDA", "pCodigoRevenda"); Campo("pCodigoRevenda").Visible && !revendas.isEmpty())
            sql += " and exists (select 1 from PESSOAFINREVENDA where CODIGOPESSOAFIN = P.CODIGOPESSOAFIN" + revendas + u')';
        return sql;
    }

    // Sends one row and tells whether the contact went through; the outcome of the user step
    // doesn't change the answer.
    bool Enviar(const TnClientDataSet &linha)
    {
        const bool ehPessoa = Imobiliario() || Financeiro();
        // A person's key is its code. An establishment's joins two: company 3, establishment 2
        // gives "3;2", shown as "Empresa 3 Filial 2". The label is made from a copy, because
        // replace() changes the text in place.
        const QString chave =
            ehPessoa ? linha["CODIGOPESSOAFIN"].AsString() : linha["CODIGOEMPRESA"].AsString() + u';' + linha["CODIGOESTAB"].AsString();
        const QString rotulo = ehPessoa ? "Pessoa " + chave : "Empresa " + QString(chave).replace(";", " Filial ");
        // Declared outside the send because the user step and the warning below need it
        // afterwards.
        pessoa contato;
        const bool integrou = Relatar("", "registro", rotulo, [&] {
            contato = ehPessoa ? DaPessoa(linha) : DoEstab(linha);
            if (!Imobiliario()) {
                contato.InscrMunic = linha["INSCRMUNIC"].AsString();
                contato.InscrEstad = linha["INSCRESTAD"].AsString();
            }
            IntegrarContato(contato, Imobiliario() ? "" : ehPessoa ? "CLIENTE" : "ESTAB", chave);
        });
        // A step of its own, so that a user who can't be created is listed under users while the
        // contact still counts as sent.
        if (integrou && ehPessoa && PegarPelvo() == 1)
            Relatar("Usuarios", "usuário", rotulo, [&] {
                // Of the contacts marked for the portal, the one with the lowest code becomes the
                // user.
                const auto usuarios =
                    ExecutarSQL("select VALOR from PESSOACONTATO where CODIGOPESSOAFIN = :PESSOA and TIPOCONTATO in (7, 8, 9) "
                                "and PELVO = '1' order by CODIGOPESSOACONTATO",
                                {chave});
                if (!usuarios->IsEmpty())
                    EnviarUsuario(contato, contato.Nome, usuarios->Fields(0).AsString());
            });
        if (const QString aviso = AvisoInscricaoAlterada(contato); !aviso.isEmpty())
            Msg(ntMsgAviso, aviso);
        return integrou;
    }

    /// Lists the row among those that went or among those that failed.
    bool Relatar(const QString &grupo, const char *oQue, const QString &rotulo, const std::function<void()> &envio)
    try {
        // Success and failure are grouped by "success" or "errors" plus grupo, so "Usuarios" has
        // headings apart from the contacts'. arg() fills only %1 and leaves {qtde} in the heading
        // for the message tree. simplified() brings an error of several lines onto one.
        envio();
        MsgTree(ntMsgConfirmacao, rotulo,
                &Mensagens.Grupo("success" + grupo, ntMsgInformacao, QString("{qtde} %1(s) sincronizado(s) com sucesso").arg(oQue)));
        return true;
    } catch (const Exception &erro) {
        MsgTree(ntMsgErro, rotulo + ": " + erro.Message().simplified(),
                &Mensagens.Grupo("errors" + grupo, ntMsgInformacao, QString("Ocorreram erros ao sincronizar {qtde} %1(s)").arg(oQue)));
        return false;
    }
};

N_CLASSE(TnZovDPSincronizarCadastros);

}
