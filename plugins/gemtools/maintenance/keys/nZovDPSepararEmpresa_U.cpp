#include "nDateUtil.h"
#include "nTransferirRemotoEmpresa.h"
#include "nUtil.h"
#include "nUtilDB.h"
#include "nZovManutencao.h"

namespace nZovDPSepararEmpresa_U {

/// By the kind of separation.
constexpr const char *Perguntas[] = {
    "Esta opção de exportação não permite Importação dos dados posteriormente. Confirma?",
    "Esta opção, depois de exportado, irá limpar os dados de algumas tabelas não utilizados pelas Empresas exportadas. Confirma?",
    "Esta opção de exportação não permite Importação dos dados posteriormente e irá anonimizar as informações. Confirma?"};

class TnZovDPSepararEmpresa : public TnDMPowerParam {
public:
    void DataModuleCreate() override { MsgExibir = true; }
    QStringList ListaAvisos() const override
    {
        return {
            "FIREBIRD: Esta rotina só funciona no firebird 2.5 ou superior. \r\nEla criará uma base na mesma pasta da base onde o sistema esta conectado."};
    }

    void Executar() override
    {
        const QString nome = Trim(Param("pNomeBaseDestino").AsString());
        if (LimparStrToAlphaNumeric(nome) != nome)
            throw EnParam("pNomeBaseDestino", "O nome da base não pode conter espaços ou caracteres de acentuação.");
        const int64_t tipo = Param("pTipoSeparacao").AsInteger();
        if (tipo < 0 || tipo >= std::ssize(Perguntas))
            throw EnParam("pTipoSeparacao", "Informe o tipo da separação dos dados.");
        const int64_t pessoas = tipo == TnTransferirRemotoEmpresa::Anonimizada ? 0 : PegarQtdRegistro("PESSOAFINANCEIRO");
        const QString inteiros =
            QString("O que não é de uma empresa vai por completo, também o módulo imobiliário: nome, CPF/CNPJ, telefones e "
                    "e-mails de %1 pessoa(s), com seus contratos.\r\n\r\n")
                .arg(pessoas);
        if (!nZovManutencao::Confirma((pessoas > 0 ? inteiros : QString()) + Perguntas[tipo]))
            throw Exception("Cancelado pelo usuário");

        const TnTempo inicio = TempoInicio();
        QStringList completas;
        TnTransferirRemotoEmpresa transferir;
        transferir.Empresas = Param("pCodigoEmpresa").AsString();
        transferir.NomeBase = nome;
        transferir.Tipo = TnTransferirRemotoEmpresa::TnTipo(tipo);
        transferir.DesabilitarUsuariosChatOnline = Param("pDesabilitarUsuariosChatOnline").AsBoolean();
        transferir.Progresso = &Progresso();
        transferir.OnTabelaCompleta = [&](const QString &tabela) { completas << tabela; };
        Progresso().SetEhCircular(true);
        transferir.CriarBase();
        transferir.Transferir();

        completas.sort();
        if (!completas.isEmpty())
            Msg(ntMsgAviso, "Tabelas que foram importadas por completo:");
        for (const QString &tabela : completas)
            Msg(ntMsgAviso, tabela);
        Msg(ntMsgConfirmacao, TempoFinal(inicio) + " Base criada em: " + transferir.HostNomeBase());
    }
};
N_CLASSE(TnZovDPSepararEmpresa);

}
