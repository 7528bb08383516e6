#include "nDMClientDataSet.h"
#include "nDMPowerParam.h"
#include "nDialogos.h"
#include "nPrograma.h"
#include "nTransacao.h"
#include "nUtil.h"
#include "nUtilAviso.h"
#include "nUtilDB.h"
#include "nUtilInclusao.h"

namespace nZovDMAviso_U {
namespace {

// The dates belong to the key: none is stored as day zero, which no parameter can carry.
const QString Dia = "coalesce(cast(? as date), DATE '1899-12-30')";
const QString Chave = "CODIGOMODULO, CODIGOOBJETO, QUANDOAVISAR, CODIGO1, CODIGO2, DATAINICIAL, DATAFINAL";

using TnAviso = std::function<Variant(const QString &coluna)>;

VariantList Valores(const TnAviso &aviso, const QString &colunas)
{
    VariantList valores;
    for (const QString &coluna : colunas.split(", "))
        valores.push_back(aviso(coluna));
    return valores;
}

const QString DaChave = "CODIGOMODULO = ? and CODIGOOBJETO = ? and QUANDOAVISAR = ? and CODIGO1 = ? and CODIGO2 = ? and DATAINICIAL = "
    + Dia + " and DATAFINAL = " + Dia;

void Incluir(const TnAviso &aviso)
{
    ExecutarSQLDireto(QString("insert into AVISO (%1, MENSAGENS) values (?, ?, ?, ?, ?, %2, %2, ?)").arg(Chave, Dia),
                      Valores(aviso, Chave + ", MENSAGENS"));
}

/// False when there is none with its key.
bool Alterar(const TnAviso &aviso)
{
    return ExecutarSQLDireto("update AVISO set MENSAGENS = ? where " + DaChave, Valores(aviso, "MENSAGENS, " + Chave)) > 0;
}

}

/// The notices of the running module.
class TnZovDCAviso : public TnDMClientDataSet {
public:
    void ConfigurarTabela() override
    {
        TnUtilAviso::ConfigurarCodigos(Campo("CODIGO1"), Campo("CODIGO2"));
        PegarDefinicao("QUANDOAVISAR").NomesValores = TnUtilAviso::PontosDeAviso();
    }

    void DoMontarFiltro(QString &condicao) const override
    {
        if (!Importacao())
            condicao = TemDados("(", condicao, ") and ") + QString("t_t.CODIGOMODULO = %1").arg(TnUtilAviso::Modulo());
    }

    void SincroInserirOuAlterar(TnDMClientDataSet &) override { Refresh(); } // no statement finds a row by a missing date
};

class TnZovDMAviso : public TnZovDCAviso {
public:
    void DataModuleCreate() override
    {
        SetIgnorarLookup(true);                                                              // code 0 is nobody's
        nClientDataSet.KeyFields = "CODIGOMODULO;CODIGOOBJETO;QUANDOAVISAR;CODIGO1;CODIGO2"; // to the dataset the dates are expressions
        PegarDefinicao("CODIGOOBJETO").OnButtonClick = [this](TField &objeto) { EscolherObjeto(objeto); };
    }

    QStringList ListaAvisos() const override
    {
        if (PegarValorCampo("OPCAOSISTEMA", "USAAVISOS").AsBoolean())
            return {};
        return {
            "Para funcionar os aviso é necessário configurar com Sim o campo Usa avisos do Cadastro Opções Gerais no menu Configurações."};
    }

    void ConfigurarCampo(TField *campo) override
    {
        TnZovDCAviso::ConfigurarCampo(campo);
        if (Trata(campo, "CODIGOOBJETO"))
            DescreverObjeto();
        if (Trata(campo, "QUANDOAVISAR"))
            ConfigurarDatas();
    }

    void ValidarDado() override
    {
        Campo("CODIGOMODULO") = TnUtilAviso::Modulo();
        for (const char *nome : {"CODIGO1", "CODIGO2"})
            if (TField &codigo = Campo(nome); codigo.IsNull())
                codigo = 0;
            else if (const TnLinkCampo link(codigo); codigo.AsInteger() != 0 && link.Consulta && link.Ler({}).IsNull())
                throw EnField(codigo, QString("O código %1 do campo \"%2\" não está cadastrado.").arg(codigo.AsString(), codigo.Caption()));
        ConfigurarDatas();
        if (!Campo("DATAFINAL").IsNull() && Campo("DATAFINAL").AsDateTime() < Campo("DATAINICIAL").AsDateTime())
            throw EnField("DATAINICIAL", "Data inicial não pode ser maior que a final.");
        TnZovDCAviso::ValidarDado();
    }

protected:
    void nDataSetProviderBeforeUpdateRecord(TnDelta &linha, bool &aplicado) override
    {
        const TnAviso antigo = [&](const QString &coluna) { return linha.OldValue(coluna); };
        if (linha.Kind != ukInsert && LimpaRegistro("AVISO", DaChave, Valores(antigo, Chave)) == 0)
            throw Exception("Outra estação excluiu este aviso. Atualize os dados e tente novamente.");
        if (linha.Kind != ukDelete)
            Incluir([&](const QString &coluna) { return linha.NewValue(coluna); });
        aplicado = true;
    }

private:
    static QString Linha(const TnAction &acao) { return acao.Caminho().join(u'\\'); }

    void DescreverObjeto()
    {
        const TField &objeto = Campo("CODIGOOBJETO");
        const auto &acoes = MenuActions().Itens();
        const auto acao = std::ranges::find(acoes, objeto.AsInteger(), &TnAction::CodigoObjeto);
        const bool achada = acao != acoes.end() && ProcurarClasse((*acao)->Classe);
        if (Form())
            Form()->Anotar(objeto.FieldName,
                           objeto.IsNull() ? QString()
                               : achada    ? QString("%1 - [%2]").arg(Linha(**acao), (*acao)->Classe)
                                           : " *** não encontrado ***");
    }

    /// The menu's entries first: a window that only others open may have a name like one of theirs.
    void EscolherObjeto(TField &objeto)
    {
        std::map<std::pair<bool, QString>, int64_t> porNome;
        for (const auto &acao : MenuActions().Itens())
            if (!acao->Classe.isEmpty())
                porNome.emplace(std::pair(!acao->CriarMenu, Linha(*acao)), acao->CodigoObjeto());
        QStringList linhas;
        std::vector<int64_t> codigos;
        int atual = -1;
        for (const auto &[nome, codigo] : porNome) {
            if (codigo == objeto.AsInteger())
                atual = int(linhas.size());
            linhas << nome.second + (nome.first ? " (fora do menu)" : "");
            codigos.push_back(codigo);
        }
        if (const int escolhida = linhas.isEmpty() ? -1 : nInputQueryListBox("Selecione um objeto:", linhas, atual); escolhida >= 0) {
            nClientDataSet.Edit();
            objeto = codigos[size_t(escolhida)];
        }
    }

    void ConfigurarDatas()
    {
        const bool emUso = Campo("QUANDOAVISAR").AsString() != TnUtilAviso::Sempre;
        for (const char *nome : {"DATAINICIAL", "DATAFINAL"}) {
            EdRequiredField(nome, emUso);
            EdVisibleField(nome, emUso);
            if (!emUso)
                EdClearField(nome);
        }
    }
};

class TnZovDPDuplicarAviso : public TnDMPowerParam {
public:
    void ConfigurarTabela() override
    {
        MsgTreeExibir = true;
        SetIgnorarLookup(true);
        TnUtilAviso::ConfigurarCodigos(Campo("pCodigoEmpOrig"), Campo("pCodigoEstabOrig"));
        TnUtilAviso::ConfigurarCodigos(Campo("pCodigoEmpDest"), Campo("pCodigoEstabDest"));
        // Several companies have no one list of establishments.
        TnFieldDefinicao &segundo = PegarDefinicao("pCodigoEstabDest");
        segundo.LinkLookupDataSetNome = segundo.LinkLookupCadastro = {};
        segundo.TipoControle = ntcPadrao;
    }

    void Executar() override
    {
        const auto destinos = ExecutarSQL(SelecaoDeDestinos() + " order by 1, 2");
        if (destinos->IsEmpty())
            return Cancelar("Não foram encontradas Empresa/Filiais de destino.");
        const auto avisos =
            ExecutarSQL("select * from AVISO where CODIGOMODULO = :MODULO and CODIGO1 = :PRIMEIRO and CODIGO2 = :SEGUNDO"
                            + FiltroInclusion("CODIGOOBJETO", Texto("pCodigoObjeto")),
                        {TnUtilAviso::Modulo(), Param("pCodigoEmpOrig").AsInteger(), Param("pCodigoEstabOrig").AsInteger()});
        if (avisos->IsEmpty())
            return Cancelar("Não foram encontrados Avisos cadastrado na origem.");
        Progresso().ConfigurarProgressoTotal(*destinos);
        for (; !destinos->Eof(); destinos->Next())
            Copiar(*avisos, *destinos);
        AtualizarDM("TnZovDMAviso");
        MsgTree(ntMsgAviso, "Operação concluída!");
    }

private:
    QString Texto(const char *alias) const { return Param(alias).AsString().trimmed(); }
    void Cancelar(const char *motivo) { MsgTree(ntMsgErro, QString("Processo cancelado. ") + motivo); }

    /// Of CODIGO1, CODIGO2 and NOME.
    QString SelecaoDeDestinos() const
    {
        const QString segundos = Texto("pCodigoEstabDest");
        const int64_t primeiro = Param("pCodigoEmpOrig").AsInteger(), segundo = Param("pCodigoEstabOrig").AsInteger();
        const bool folha = PegarModuloAtual() == npmnFpa, escritorios = !folha && PegarProduto() == 2;
        const bool listados = !escritorios && !segundos.isEmpty() && segundos != "0";
        const bool semPeriodo = folha && segundos == "0" && Texto("pCodigoEstabOrig") != "0";
        const QString todos = folha ? QString("select distinct P.CODIGOEMPRESA as CODIGO1, %1 as CODIGO2, E.NOMEEMPRESA as NOME "
                                              "from PERIODOCALCULO P join EMPRESA E on E.CODIGOEMPRESA = P.CODIGOEMPRESA")
                                          .arg(semPeriodo ? "0" : "P.CODIGOPERCALCULO")
            : escritorios ? "select E.CODIGOESCRIT as CODIGO1, 0 as CODIGO2, P.NOME "
                            "from ESCRITORIO E join PESSOAFINANCEIRO P on P.CODIGOPESSOAFIN = E.CODIGOESCRIT"
                          : "select CODIGOEMPRESA as CODIGO1, CODIGOESTAB as CODIGO2, NOMEESTAB as NOME from ESTAB";
        const QString foraDaOrigem = listados || (folha && segundos.isEmpty())
            ? QString("not (CODIGO1 = %1 and CODIGO2 = %2)").arg(primeiro).arg(segundo)
            : QString("CODIGO1 <> %1").arg(primeiro);
        return QString("select CODIGO1, CODIGO2, NOME from (%1) D where %2").arg(todos, foraDaOrigem)
            + FiltroInclusion("CODIGO1", Texto("pCodigoEmpDest")) + (listados ? FiltroInclusion("CODIGO2", segundos) : QString());
    }

    /// One that fails doesn't stop the others.
    void Copiar(TnClientDataSet &avisos, const TnClientDataSet &destino)
    {
        const QString nome = FormatFloat("0000", destino["CODIGO1"].AsFloat()) + " - " + destino["NOME"].AsString();
        Progresso().IncProgressoTotal(nome);
        Progresso().ConfigurarProgressoParcial(avisos);
        TnTreeNode &no = MsgTree(ntMsgConfirmacao, nome);
        const TnAviso copia = [&](const QString &coluna) { return (destino.FindField(coluna) ? destino : avisos)[coluna].AsVariant(); };
        try {
            TnTransacao transacao;
            avisos.ForEach([&] {
                Progresso().IncProgressoParcial("Aviso: " + avisos["CODIGOOBJETO"].AsString());
                if (!Alterar(copia))
                    Incluir(copia);
            });
            transacao.Commit();
            no.Add(ntMsgInformacao, QString("Avisos atualizados: %1").arg(avisos.RecordCount()));
        } catch (const EAbort &) {
            throw;
        } catch (const Exception &erro) {
            no.ImageIndex = ntMsgErro;
            no.Add(ntMsgErro, erro.Message());
        }
    }
};

N_CLASSE(TnZovDCAviso);
N_CLASSE(TnZovDMAviso);
N_CLASSE(TnZovDPDuplicarAviso);

}
