// Old months of fiscal documents go to the dead archive, come back from it, or are written from it to files.
#include "nControleMensagem.h"
#include "nDateUtil.h"
#include "nDialogos.h"
#include "nFisSfuncoesTabelas_U.h"
#include "nServicoArquivoMorto.h"
#include "nTransacao.h"
#include "nUtil.h"
#include "nUtilDB.h"
#include "nZovManutencao.h"
#include <QFileInfo>

namespace nZovDPArquivoMorto_U {

using namespace nZovManutencao;
using nControleMensagem::ControleMensagem;

QString Mes(TDateTime mes) { return FormatDateTime("mm/yyyy", mes); }

/// Each table, followed by its children.
std::vector<TTabelaArquivoMorto> ComAsFilhas(const std::vector<TTabelaArquivoMorto> &tabelas)
{
    std::vector<TTabelaArquivoMorto> todas;
    for (const TTabelaArquivoMorto &tabela : tabelas) {
        todas.push_back(tabela);
        todas.insert(todas.end(), tabela.Filhas.begin(), tabela.Filhas.end());
    }
    return todas;
}

/// Goes through companies and months, all in one transaction.
class TnZovDPArquivoMortoBase : public TnDMPowerParam {
public:
    void DataModuleCreate() override { MsgTreeExibir = true; }

    void ValidarDado() override
    {
        TnDMPowerParam::ValidarDado();
        tabelas = TFabricaArquivoMorto::CriarListaTabelas();
        QStringList faltam = nFisSfuncoes_U::GetListaTabelasDependentes("LCTOFISSAI");
        faltam.removeIf(TFabricaArquivoMorto::FicaDeFora);
        for (const TTabelaArquivoMorto &tabela : ComAsFilhas(tabelas))
            faltam.removeAll(tabela.Tabela);
        if (!faltam.isEmpty())
            throw Exception("Algumas tabelas não estão incluídas no processo, o mesmo pode estar desatualizado ou a estrutura da base está "
                            "incorreta, contate o suporte. Tabelas não encontradas: "
                            + faltam.join(", "));
    }

    void Executar() override
    {
        if (!Confirma(
                "AVISO: A execução deste processo pode diminuir consideravelmente o desempenho do Servidor.\r\n"
                "IMPORTANTE: Durante o processamento não devemos utilizar o módulo fiscal nas empresas em questão e é recomendados manter \r\n"
                "um backup da base em separado antes de compactar os dados.\r\n\r\nDeseja realmente continuar?"))
            throw Exception("Cancelado pelo Usuário!");
        ControleMensagem().SetFraListaMensagemTree(&Mensagens);
        const auto empresas = LerEmpresas(Param("pCodigoEmpresa").AsString());
        Progresso().MostrarMultiplo();
        Progresso().ConfigurarProgressoTotal(*empresas);
        TnTransacao transacao;
        for (; !empresas->Eof(); empresas->Next()) {
            empresa = empresas->Fields(0).AsInteger();
            const QString titulo = QString("Empresa: %1 - %2").arg(empresa).arg(empresas->Fields(1).AsString());
            Progresso().IncProgressoTotal(titulo);
            ControleMensagem().AddConfirmacao(titulo, "", NodeEmpresa());
            ProcessarEmpresa();
        }
        transacao.Commit();
        Progresso().SetProgressoVisivel(0);
        nShowMessage("Processo concluído. É altamente recomendável fazer um backup/restore da base de dados.");
    }

protected:
    virtual void FinalizarEmpresa() = 0;
    virtual void ProcessarTabela(const TTabelaArquivoMorto &, TDateTime /*mes*/) {}
    virtual bool EmpresaPossuiMovimento() const { return true; }
    virtual bool PodeProcessarPeriodo(TDateTime /*mes*/) const { return true; }

    TDateTime PeriodoInicial() const { return StartOfTheMonth(Param("pPeriodoInicial").AsDate()); }
    TDateTime PeriodoFinal() const { return StartOfTheMonth(Param("pPeriodoFinal").AsDate()); }
    /// Whether the month is as the work needs it; else the reason is told.
    bool Exigir(bool compactado, TDateTime mes, const char *motivo) const
    {
        if (ServicoArquivoMorto().PeriodoCompactado(empresa, mes) == compactado)
            return true;
        ControleMensagem().AddInformacao("Período: " + Mes(mes) + motivo, NodeEmpresa());
        return false;
    }
    void Mostrar(const char *acao, const TTabelaArquivoMorto &tabela, TDateTime mes)
    {
        Progresso().ConfigurarProgressoParcial(0, 0, QString("%1 tabela %2, período %3").arg(acao, tabela.Tabela, Mes(mes)));
    }

    std::vector<TTabelaArquivoMorto> tabelas;
    int64_t empresa = 0;

private:
    QString NodeEmpresa() const { return QString::number(empresa); }

    void ProcessarEmpresa()
    {
        if (!EmpresaPossuiMovimento()) {
            ControleMensagem().AddInformacao("Período informado não possúi Movimento", NodeEmpresa());
            return;
        }
        for (TDateTime mes = PeriodoInicial(); mes <= PeriodoFinal(); mes = IncMonth(mes)) {
            if (!PodeProcessarPeriodo(mes))
                continue;
            try {
                for (const TTabelaArquivoMorto &tabela : tabelas)
                    ProcessarTabela(tabela, mes);
            } catch (const Exception &erro) {
                ControleMensagem().AddErro("Período: " + Mes(mes) + " Erro: " + erro.Message(), NodeEmpresa());
                throw;
            }
            ControleMensagem().AddConfirmacao("Período: " + Mes(mes) + " Concluído", NodeEmpresa(),
                                              NodeEmpresa() + ';' + Variant(mes).AsString());
        }
        FinalizarEmpresa();
    }
};

class TnZovDPArquivoMortoCompactar : public TnZovDPArquivoMortoBase {
    bool EmpresaPossuiMovimento() const override
    {
        return std::ranges::any_of(tabelas, [this](const TTabelaArquivoMorto &tabela) {
            return PegarTemRegistro(tabela.Tabela, "CODIGOEMPRESA = :EMPRESA and DATALCTOFIS between :DE and :ATE",
                                    {empresa, PeriodoInicial(), EndOfTheMonth(PeriodoFinal()).Data()});
        });
    }
    bool PodeProcessarPeriodo(TDateTime mes) const override { return Exigir(false, mes, " Já compactado anteriormente."); }
    void ProcessarTabela(const TTabelaArquivoMorto &tabela, TDateTime mes) override
    {
        Mostrar("Compactando", tabela, mes);
        ServicoArquivoMorto().CompactarDados(tabela, empresa, mes);
    }
    void FinalizarEmpresa() override
    {
        for (const TTabelaArquivoMorto &tabela : tabelas)
            for (TDateTime mes = PeriodoInicial(); mes <= PeriodoFinal(); mes = IncMonth(mes))
                ServicoArquivoMorto().DeletarDadosOriginais(tabela, empresa, mes);
    }
};
N_CLASSE(TnZovDPArquivoMortoCompactar);

class TnZovDPArquivoMortoDescompactar : public TnZovDPArquivoMortoBase {
    bool PodeProcessarPeriodo(TDateTime mes) const override { return Exigir(true, mes, " Não compactado."); }
    void ProcessarTabela(const TTabelaArquivoMorto &tabela, TDateTime mes) override
    {
        Mostrar("Descompactando", tabela, mes);
        ServicoArquivoMorto().DescompactarDados(tabela, empresa, mes);
    }
    void FinalizarEmpresa() override {}
};
N_CLASSE(TnZovDPArquivoMortoDescompactar);

class TnZovDPExportarTabelaArquivoMorto : public TnDMPowerParam {
public:
    void DataModuleCreate() override
    {
        MsgTreeExibir = true;
        tabelas = TFabricaArquivoMorto::CriarListaTabelas();
        auto &escolhas = PegarDefinicao("pTabela").NomesValores;
        for (const TTabelaArquivoMorto &tabela : tabelas)
            escolhas.emplace_back(tabela.Caption, tabela.Tabela);
        for (const TTabelaArquivoMorto &tabela : tabelas)
            for (const TTabelaArquivoMorto &filha : tabela.Filhas)
                escolhas.emplace_back(filha.Caption, filha.Tabela);
    }

    void ValidarDado() override
    {
        TnDMPowerParam::ValidarDado();
        if (!QFileInfo(Param("pDiretorio").AsString()).isDir())
            throw EnParam("pDiretorio", "O diretório informado não existe!");
        if (!ServicoArquivoMorto().PeriodoCompactado(Param("pCodigoEmpresa").AsInteger(), Param("pPeriodo").AsDate()))
            throw EnParam("pPeriodo", "O período informado ainda não foi compactado.");
    }

    void Executar() override
    {
        static const std::map<int, std::pair<TnTipoMensagem, const char *>> Respostas = {
            {TServicoArquivoMorto::Gravada, {ntMsgConfirmacao, " descompactada"}},
            {TServicoArquivoMorto::NaoGravada, {ntMsgErro, " não descompactada"}},
            {TServicoArquivoMorto::SemMovimento, {ntMsgInformacao, " Sem movimento"}}};
        const QStringList escolhidas = SepararNomes(Param("pTabela").AsString());
        Progresso().SetEhCircular(true);
        TnTreeNode &node = MsgTree(ntMsgConfirmacao, "Tabelas");
        for (const TTabelaArquivoMorto &tabela : ComAsFilhas(tabelas)) {
            Progresso().SetTextoTotal("Descompactando tabelas...");
            if (!escolhidas.contains(tabela.Tabela))
                continue;
            const auto &[tipo, texto] = Respostas.at(ServicoArquivoMorto().DescompactarParaArquivo(
                tabela, Param("pCodigoEmpresa").AsInteger(), Param("pPeriodo").AsDate(), Param("pDiretorio").AsString()));
            MsgTree(tipo, "Tabela " + tabela.Tabela + texto, &node);
        }
        MsgTree(ntMsgConfirmacao, "Concluído");
    }

private:
    std::vector<TTabelaArquivoMorto> tabelas;
};
N_CLASSE(TnZovDPExportarTabelaArquivoMorto);

}
