#include "nContatoPelvo.h"
#include "nDMPowerParam.h"
#include "nPrograma.h"
#include "nUtil.h"
#include "nUtilDB.h"
#include "nUtilInclusao.h"

using namespace nUtilPelvo;

namespace nZovDPSincronizarCadastros_U {
namespace {

enum { Proprietario = 1, Inquilino = 2 };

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

pessoa DaPessoa(const TnClientDataSet &linha)
{
    const auto texto = [&](const char *coluna) { return linha.FindField(coluna) ? linha[coluna].AsString() : QString(); };
    const QString telefone = texto("TELEFONE"); // "(47) 99999-8888", or the number alone
    const qsizetype abre = telefone.indexOf(u'(');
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
        for (const auto &[alias, visivel] : {std::pair{"CodigoEmpresa", estabs},
                                             {"CodigoEstab", estabs},
                                             {"pTipoPessoa", locacao},
                                             {"pCodigoProprietario", locacao},
                                             {"pCodigoInquilino", locacao},
                                             {"pTipoPessoaFinEnviar", Financeiro()},
                                             {"pCodigoPessoaFin", Financeiro()},
                                             {"pCodigoRevenda", Financeiro() && TabelaCampoExiste("USUARIO", "CODIGOREVENDA")}}) {
            EdVisibleField(alias, visivel);
            Campo(alias).Required &= visivel;
        }
    }

    void ConfigurarCampo(TField *campo) override
    {
        TnDMPowerParam::ConfigurarCampo(campo);
        if (!Trata(campo, "pTipoPessoa"))
            return;
        EdRequiredField("pCodigoProprietario", EdEnabledField("pCodigoProprietario", Marcado(Proprietario)));
        EdRequiredField("pCodigoInquilino", EdEnabledField("pCodigoInquilino", Marcado(Inquilino)));
    }

    void Executar() override
    {
        const auto linhas = ExecutarSQL(Imobiliario() ? SQLLocacao() : Financeiro() ? SQLFinanceiro() : SQLEstabs());
        Progresso().ConfigurarProgressoTotal(*linhas, "Sincronizando cadastros...");
        bool algum = false;
        for (; !linhas->Eof(); linhas->Next()) {
            algum |= Enviar(*linhas);
            Progresso().IncProgressoTotal();
        }
        if (!algum)
            Msg(ntMsgAviso, "Nenhum contato foi integrado");
    }

private:
    static bool Imobiliario() { return PegarProduto() == 2; }
    static bool Financeiro() { return PegarModuloAtual() == npmnFin; }
    bool Marcado(int tipo) const { return SepararNomes(Param("pTipoPessoa").AsString()).contains(QString::number(tipo)); }
    QString Filtro(const char *coluna, const char *alias) const { return FiltroInclusion(coluna, Param(alias).AsString()); }

    QString SQLEstabs() const
    {
        return "select A.*, M.NOMEMUNIC, E.NOMEEMPRESA from ESTAB A join EMPRESA E on E.CODIGOEMPRESA = A.CODIGOEMPRESA "
               "join MUNICIPIO M on M.SIGLAESTADO = A.SIGLAESTADO and M.CODIGOMUNIC = A.CODIGOMUNIC where 1 = 1"
            + Filtro("A.CODIGOEMPRESA", "CodigoEmpresa") + Filtro("A.CODIGOESTAB", "CodigoEstab") + " order by A.APELIDOESTAB";
    }

    /// Owners at their usual address, tenants at that of the property.
    QString SQLLocacao() const
    {
        const auto grupo = [&](int tipo, const char *endereco, const char *alias) {
            return QString(
                       "select distinct P.CODIGOPESSOAFIN, P.TIPOINSCFEDERAL, P.INSCFEDERAL, F.VALOR TELEFONE, V.NOMELOGRADORO, E.NRENDERECO, "
                       "E.COMPLEMENTO, V.NOMEBAIRRO, V.SIGLAESTADO, V.NOMEMUNIC, P.NOME from PESSOAFINANCEIRO P "
                       "join PESSOAGRUPO G on G.CODIGOPESSOAFIN = P.CODIGOPESSOAFIN %1 join VENDERECO V on V.CODIGOENDERECO = E.CODIGOENDERECO "
                       "left join PESSOACONTATO F on F.CODIGOPESSOAFIN = P.CODIGOPESSOAFIN and F.TIPOCONTATO = 0 where G.TIPOGRUPOPESSOA = %2")
                       .arg(endereco)
                       .arg(tipo)
                + Filtro("P.CODIGOPESSOAFIN", alias);
        };
        QStringList grupos;
        if (Marcado(Proprietario))
            grupos << grupo(Proprietario, "join PESSOAENDERECO E on E.CODIGOPESSOAFIN = P.CODIGOPESSOAFIN and E.PADRAO = '1'",
                            "pCodigoProprietario");
        if (Marcado(Inquilino))
            grupos << grupo(Inquilino,
                            "join CONTRATO C on C.CODIGOPESSOAFIN = P.CODIGOPESSOAFIN "
                            "join IMOVEL E on E.CODIGOIMOVEL = C.CODIGOIMOVEL and E.CODIGOESCRIT = C.CODIGOESCRIT",
                            "pCodigoInquilino");
        return grupos.join(" union all ");
    }

    QString SQLFinanceiro() const
    {
        QString sql = "select P.CODIGOPESSOAFIN, P.TIPOINSCFEDERAL, P.INSCFEDERAL, F.VALOR TELEFONE, V.NOMELOGRADORO, E.NRENDERECO, "
                      "E.COMPLEMENTO, V.NOMEBAIRRO, V.SIGLAESTADO, V.NOMEMUNIC, P.NOME, M.VALOR EMAIL, S.INSCRESTAD, S.INSCRMUNIC "
                      "from PESSOAFINANCEIRO P left join ESTAB S on S.CODIGOEMPRESA = P.CODIGOEMPRESA and S.CODIGOESTAB = P.CODIGOESTAB "
                      "left join PESSOACONTATO F on F.CODIGOPESSOAFIN = P.CODIGOPESSOAFIN and F.TIPOCONTATO = 3 "
                      "left join PESSOACONTATO M on M.CODIGOPESSOAFIN = P.CODIGOPESSOAFIN and M.TIPOCONTATO = 9 "
                      "join PESSOAENDERECO E on E.CODIGOPESSOAFIN = P.CODIGOPESSOAFIN and E.PADRAO = '1' "
                      "join VENDERECO V on V.CODIGOENDERECO = E.CODIGOENDERECO where P.BAIXADO is distinct from '1'"
            + Filtro("P.CODIGOPESSOAFIN", "pCodigoPessoaFin");
        if (Param("pTipoPessoaFinEnviar").AsBoolean())
            sql += " and exists (select 1 from PESSOAFINCLIENTE where CODIGOPESSOAFIN = P.CODIGOPESSOAFIN)";
        if (const QString revendas = Filtro("CODIGOREVENDA", "pCodigoRevenda"); Campo("pCodigoRevenda").Visible && !revendas.isEmpty())
            sql += " and exists (select 1 from PESSOAFINREVENDA where CODIGOPESSOAFIN = P.CODIGOPESSOAFIN" + revendas + u')';
        return sql;
    }

    bool Enviar(const TnClientDataSet &linha)
    {
        const bool ehPessoa = Imobiliario() || Financeiro();
        const QString chave =
            ehPessoa ? linha["CODIGOPESSOAFIN"].AsString() : linha["CODIGOEMPRESA"].AsString() + u';' + linha["CODIGOESTAB"].AsString();
        const QString rotulo = ehPessoa ? "Pessoa " + chave : "Empresa " + QString(chave).replace(";", " Filial ");
        pessoa contato;
        const bool integrou = Relatar("", "registro", rotulo, [&] {
            contato = ehPessoa ? DaPessoa(linha) : DoEstab(linha);
            if (!Imobiliario()) {
                contato.InscrMunic = linha["INSCRMUNIC"].AsString();
                contato.InscrEstad = linha["INSCRESTAD"].AsString();
            }
            IntegrarContato(contato, Imobiliario() ? "" : ehPessoa ? "CLIENTE" : "ESTAB", chave);
        });
        if (integrou && ehPessoa && PegarPelvo() == 1)
            Relatar("Usuarios", "usuário", rotulo, [&] {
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
