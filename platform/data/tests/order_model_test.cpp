/*
 * Random operations run side by side on the project's own containers and on plain standard ones,
 * and the results are compared as the run goes on. The generators have fixed seeds, so a failure
 * comes back at the same round. The first test checks a sequence against a vector; the second
 * drives a dataset through indexes, ranges, filters and its change log, with two maps and a set as
 * the model.
 */
#include "nClientDataSet.h"
#include <random>

TEST(Sequencia, IsAVectorWhateverIsDoneToIt)
{
    std::mt19937 sorte(1);
    TnSequencia sequencia;
    std::vector<uint32_t> modelo;
    for (uint32_t vez = 0; vez < 24'000; ++vez) {
        // The first 12,000 rounds insert seven times out of eight, which leaves about 9,000
        // elements; the later ones drain the model, then insert and remove by turns.
        if (vez < 12'000 ? sorte() % 8 > 0 : modelo.empty()) {
            const size_t posicao = vez % 3 ? sorte() % (modelo.size() + 1) : modelo.size();
            sequencia.Inserir(posicao, vez);
            modelo.insert(modelo.begin() + ptrdiff_t(posicao), vez);
        } else if (!modelo.empty()) {
            const size_t posicao = vez % 2 ? sorte() % modelo.size() : 0;
            ASSERT_EQ(sequencia[posicao], modelo[posicao]);
            sequencia.Remover(posicao);
            modelo.erase(modelo.begin() + ptrdiff_t(posicao));
        }
        if (vez % 1000 == 0)
            ASSERT_EQ(sequencia.Todas(), modelo);
    }
}

TEST(ClientDataSet, OrdersRangesFiltersAndTheLogAgreeWithAPlainList)
{
    struct TnLinha {
        int A, B, Id;
        bool operator==(const TnLinha &) const = default;
    };
    std::mt19937 sorte(7);
    const auto ate = [&](int limite) { return int(sorte() % unsigned(limite)); };
    TnClientDataSet cds;
    cds.FieldDefs = {{"A", ftInteger}, {"B", ftInteger}, {"ID", ftInteger}};
    cds.CreateDataSet();
    cds.SetFilter("B <> 2");
    cds.SetIndexFieldNames("A");
    std::map<int, TnLinha> atuais, gravadas;
    // Ids changed since the last merge. An id that was added and deleted again stays here, though
    // neither map holds it, so the count below leaves it out.
    std::set<int> tocadas;
    bool porA = true;
    int faixa = -1, proxima = 0;
    for (int vez = 0; vez < 4000; ++vez) {
        // Read before the step, because the step may move the cursor or delete the row.
        const int id = int(cds["ID"].AsInteger());
        // Steps from 9 to 13 need a current row, so an empty view gets an append instead.
        switch (const int passo = ate(14); cds.IsEmpty() && passo >= 9 ? 0 : passo) {
        case 4: cds.SetIndexFieldNames((porA = !porA) ? "A" : "B"), faixa = -1; break;
        case 5: cds.SetRange({faixa = ate(5)}); break;
        case 6: cds.CancelRange(), faixa = -1; break;
        case 7: cds.SetFiltered(!cds.Filtered()); break;
        case 8:
            if (ate(20) == 0)
                cds.MergeChangeLog(), gravadas = atuais, tocadas.clear();
            break;
        case 9: cds.Delete(), atuais.erase(id), tocadas.insert(id); break;
        case 10:
        case 11:
            cds.Edit();
            cds["A"] = atuais[id].A = (atuais[id].A + 1) % 5;
            cds["B"] = atuais[id].B = ate(5);
            cds.Post();
            tocadas.insert(id);
            break;
        case 12:
            cds.RevertRecord();
            tocadas.erase(id);
            gravadas.contains(id) ? void(atuais[id] = gravadas[id]) : void(atuais.erase(id));
            break;
        case 13: cds.SetRecNo(1 + ate(cds.RecordCount())); break;
        default:
            const TnLinha &nova = atuais[proxima] = {ate(5), ate(5), proxima};
            cds.AppendRecord({nova.A, nova.B, nova.Id});
            tocadas.insert(proxima++);
        }
        std::vector<TnLinha> visiveis;
        for (const auto &[numero, linha] : atuais)
            if ((faixa < 0 || (porA ? linha.A : linha.B) == faixa) && (!cds.Filtered() || linha.B != 2))
                visiveis.push_back(linha);
        ASSERT_EQ(cds.RecordCount(), int(visiveis.size())) << vez;
        ASSERT_EQ(cds.ChangeCount(), std::ranges::count_if(tocadas, [&](int t) { return atuais.contains(t) || gravadas.contains(t); }))
            << vez;
        if (vez % 8)
            continue;
        // The map runs by id, so a stable sort leaves equal keys in the order of their ids, as the
        // dataset is expected to.
        std::ranges::stable_sort(visiveis, {}, porA ? &TnLinha::A : &TnLinha::B);
        const int procurado = ate(5);
        const auto primeira = std::ranges::find(visiveis, procurado, &TnLinha::B);
        ASSERT_EQ(cds.Locate("B", procurado), primeira != visiveis.end()) << vez;
        if (primeira != visiveis.end()) {
            ASSERT_EQ(cds["ID"].AsInteger(), primeira->Id) << vez;
            ASSERT_EQ(cds.RecNo(), primeira - visiveis.begin() + 1) << vez;
        }
        // Lookup is expected to pass over filter, range and index: the answer is the lowest id
        // among the current rows.
        const auto maisVelha = std::ranges::find_if(atuais, [&](const auto &item) { return item.second.A == procurado; });
        ASSERT_EQ(cds.Lookup("A", procurado, "ID"), maisVelha == atuais.end() ? Variant() : Variant(maisVelha->first)) << vez;
    }
}
