/*
 * Keeps a calculation's explanation as a tree in one in-memory dataset, where each row points to
 * its parent through IDP. AddItem returns the ID under which children are added, and PegarLinhasID
 * walks down through Itens to make indented text.
 */
#include "nDMMemoriaCalculo.h"
#include "nUtil.h"

TnDMMemoriaCalculo::TnDMMemoriaCalculo()
{
    cdsMemoria.FieldDefs = {{"ID", ftLargeint},     {"IDP", ftLargeint},  {"DS", ftString},      {"VLR", ftString},
                            {"CODIGO", ftLargeint}, {"TIPO", ftLargeint}, {"FILTRO", ftLargeint}};
    cdsMemoria.nLogChanges = false;
    cdsMemoria.SetIndexFieldNames("IDP;ID");
    cdsMemoria.CreateDataSet();
}

int64_t TnDMMemoriaCalculo::AddItem(int64_t pai, const TnItem &item)
{
    // Unique only while rows are appended or all emptied together: after 3 rows comes ID 4, after
    // emptying 1 again.
    const int64_t id = cdsMemoria.RecordCount() + 1;
    cdsMemoria.AppendRecord({id, pai, item.DS, item.VLR, item.Codigo, item.Tipo, item.Filtro});
    return id;
}

std::vector<TnDMMemoriaCalculo::TnItem> TnDMMemoriaCalculo::Itens(int64_t pai)
{
    TnClientDataSet linha;
    // The range is set on a clone, leaving the filtering of cdsMemoria itself alone.
    linha.CloneCursor(cdsMemoria);
    linha.SetIndexFieldNames("IDP;ID");
    std::vector<TnItem> itens;
    for (linha.SetRange({pai}); !linha.Eof(); linha.Next())
        itens.push_back({linha["DS"].AsString(), linha["VLR"].AsString(), linha["CODIGO"].AsInteger(), linha["TIPO"].AsInteger(),
                         linha["FILTRO"].AsInteger(), linha["ID"].AsInteger()});
    return itens;
}

int64_t TnDMMemoriaCalculo::GetIDByCodigo(int64_t codigo, int64_t tipo)
{
    return VarToIntDef(cdsMemoria.Lookup("CODIGO;TIPO", VariantList{codigo, tipo}, "ID"), Nenhum);
}

QStringList TnDMMemoriaCalculo::PegarLinhasID(int64_t id, int nivel, int64_t filtro)
{
    QStringList linhas;
    // A left-out item takes its whole branch with it, even children whose own Filtro would match.
    for (const TnItem &item : Itens(id))
        if (filtro == 0 || item.Filtro == 0 || item.Filtro == filtro)
            linhas << QString(2 * nivel, u' ') + item.DS + TemDados(" : ", item.VLR) << PegarLinhasID(item.ID, nivel + 1, filtro);
    return linhas;
}
