/*
 * Finds persons stored as companies (TIPOINSCR 2) whose inscription is really a CPF, offers them
 * in a grid and rewrites those the user marks. Listar fills nClientDataSet with the "Alterar" flag
 * at 0, the space bar toggles it, and Gravar turns each marked row into an update. Marcada is what
 * the drawing, the key handler and Gravar all read. Executar lists on its first call and writes on
 * later ones, and the F4 button writes too.
 */
#include "nZovDPCorrecaoCPFComoCNPJ_U.h"
#include "nBlockCommand.h"
#include "nUtil.h"
#include "nUtilInscr.h"
#include "nUtilPessoa_U.h"
#include "nZovManutencao.h"

namespace nZovDPCorrecaoCPFComoCNPJ_U {

void TnZovDPCorrecaoCPFComoCNPJ::DataModuleCreate()
{
    nClientDataSet.nLogChanges = false;
    nDBGrid.OnDrawColumnCell = [this](const TField &, TnEstiloCelula &estilo) {
        constexpr int Vermelho = 255;
        if (Marcada())
            estilo = {.Texto = Vermelho, .Negrito = true};
    };
    // Answers true only when the flag was toggled; other keys, and any key on an empty list,
    // answer false.
    nDBGrid.OnKeyDown = [this](const QString &tecla) {
        if (tecla != "Space" || nClientDataSet.IsEmpty())
            return false;
        nClientDataSet.Edit();
        nClientDataSet["Alterar"] = Marcada() ? "0" : "1";
        nClientDataSet.Post();
        return true;
    };
}

void TnZovDPCorrecaoCPFComoCNPJ::DepoisConfigurar(TnFormulario &form)
{
    TnDMPowerParamGrid::DepoisConfigurar(form);
    form.CriarToolButton(
        "Gravar Alterações", "Altera no banco de dados os registros selecionados para corrigir o CPF lançado como CNPJ", "F4",
        [this] { Gravar(); }, "gravar");
}

void TnZovDPCorrecaoCPFComoCNPJ::Listar()
{
    constexpr int DigitosDoCPF = 11;
    auto &controle = nUtilPessoa_U::ControlePessoa();
    controle.LimparControle();
    QSet<QString> oferecidos; // only one person may get a CPF
    for (const auto pessoas = ExecutarSQL("select CODIGOPESSOA, NOMEPESSOA, INSCRFEDERAL from PESSOA where TIPOINSCR = 2 order by 1");
         !pessoas->Eof(); pessoas->Next()) {
        const QString inscricao = pessoas->Fields(2).AsString(), digitos = LimparStrToInteger(inscricao);
        // A CPF of 11 digits kept in the 14 of a CNPJ has zeros in front: 00012345678909 gives
        // 12345678909. The test below wants at most 11 digits after those zeros, so nothing but
        // zeros is cut off here.
        const QString cpf = FormatarInscrFederal(nifCPF, digitos.right(DigitosDoCPF));
        // What has letters or is valid as it stands is a CNPJ, however many zeros it begins with.
        if (LimparStrToAlphaNumeric(inscricao) == digitos && !ValidarCNPJ(inscricao)
            && RemoverZerosAEsquerda(digitos).size() <= DigitosDoCPF && ValidarCPF(cpf) && !controle.EncontrarPessoaPorInscrFed(cpf)
            && !oferecidos.contains(cpf)) {
            oferecidos << cpf;
            nClientDataSet.AppendRecord({pessoas->Fields(0).AsVariant(),
                                         QString("%1 - %2").arg(pessoas->Fields(0).AsInteger()).arg(pessoas->Fields(1).AsString()),
                                         inscricao, cpf, "0"});
        }
    }
    nClientDataSet.First();
}

void TnZovDPCorrecaoCPFComoCNPJ::Gravar()
{
    TBlockCommand comandos;
    nClientDataSet.ForEach([&] {
        if (Marcada())
            comandos.Add("update PESSOA set INSCRFEDERAL = :CPF, TIPOINSCR = 1 where CODIGOPESSOA = :PESSOA",
                         {nClientDataSet["CPF"].AsString(), nClientDataSet["CodigoPessoa"].AsInteger()});
    });
    // With nothing marked it returns without asking, and the window stays open.
    if (comandos.Count() == 0
        || !nZovManutencao::Confirma(
            "Este processamento irá alterar a Inscrição Federal e o Tipo da Inscrição para as pessoas selecionadas na lista. \r"
            "Depois de executar este procedimento não haverá como restaurar as configurações anteriores sem uma cópia de segurança do Banco de Dados.\r"
            "Certifique-se que você tem uma ou mais cópias de segurança do Banco de Dados.\r\rDeseja realmente continuar o processamento?"))
        return;
    const auto progresso = CriarProgresso();
    progresso->MostrarTexto("Gravando dados no banco de dados...");
    // Kept in a public field because the caller reads the count after the window has closed.
    Alterados = int(comandos.ExecutarComTransacao());
    nZovManutencao::PessoasMudaram();
    if (Form())
        Form()->Fechar();
}

N_CLASSE(TnZovDPCorrecaoCPFComoCNPJ);

}
