#include "nBecosSemSaida.h"
#include "nDMClientDataSet.h"
#include "nDMPowerParamGrid.h"
#include "nDialogos.h"
#include "nExcecoes.h"
#include "nPrograma.h"
#include <QScopeGuard>

namespace {

struct TnPercurso {
    std::vector<const TnClasse *> Classes;
    QStringList Becos;

    void Alcancar(const QString &nome)
    {
        if (const TnClasse *classe = ProcurarClasse(nome); classe && std::ranges::find(Classes, classe) == Classes.end())
            Classes.push_back(classe);
    }
    void Olhar(const TnDM &modulo, const TnClientDataSet &dados)
    {
        for (int i = 0; i < dados.FieldCount(); ++i) {
            const TField &campo = dados.Fields(i);
            const TnFieldDefinicao &d = campo.Definicao;
            if (!campo.Visible || d.LinkLookupDataSetNome.isEmpty())
                continue;
            if (!ProcurarClasse(d.LinkLookupDataSetNome))
                Becos << QString("%1.%2 > %3").arg(modulo.ClassName(), campo.FieldName, d.LinkLookupDataSetNome);
            for (const QString &classe : {d.LinkLookupDataSetNome, d.LinkLookupCadastro, d.LinkDirecionaCadastro})
                Alcancar(classe);
        }
    }
    void Olhar(TnDM &modulo)
    {
        try {
            if (!modulo.Form())
                modulo.CriarForm();
        } catch (const Exception &) { // one that wants a service first still has its fields
        }
        if (const auto *campos = dynamic_cast<TnDMCampos *>(&modulo))
            Olhar(modulo, campos->Dados());
        if (const auto *grade = dynamic_cast<TnDMPowerParamGrid *>(&modulo))
            Olhar(modulo, grade->nClientDataSet);
        if (const auto *registro = dynamic_cast<TnDMClientDataSet *>(&modulo)) {
            Alcancar(registro->CadCons());
            for (int i = 0; i < registro->DetalheCount(); ++i)
                Olhar(*registro->GetDetalhes(i));
        }
    }
};

}

QStringList BecosSemSaida()
{
    const TnRespostas respostas;
    CriarINIProduto().Gravar("Enderecos", "CambioBCB", "https://127.0.0.1:1"); // one form asks the bank as it opens
    const auto repor = qScopeGuard([] { CriarINIProduto().Apagar("Enderecos", "CambioBCB"); });
    TnPercurso percurso;
    for (const auto &acao : MenuActions().Itens())
        percurso.Alcancar(acao->Classe);
    for (size_t i = 0; i < percurso.Classes.size(); ++i)
        percurso.Olhar(*CriarDMNovo(percurso.Classes[i]->Nome));
    percurso.Becos.removeDuplicates();
    return percurso.Becos;
}
