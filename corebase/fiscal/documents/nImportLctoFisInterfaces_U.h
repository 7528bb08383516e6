#pragma once
#include <memory>
#include <vector>

// The parts that an importer of fiscal entries can play. Importers derive their own interfaces from these, with the operations that
// they need, and recognise each other's objects with dynamic_cast.
namespace nImportLctoFisInterfaces_U {

struct InImportacaoLctoFisDP {
    virtual ~InImportacaoLctoFisDP() = default;
};
struct InImportacaoLctoFisTabelaXML {
    virtual ~InImportacaoLctoFisTabelaXML() = default;
};
struct InImportacaoImpLctoFisTabela {
    virtual ~InImportacaoImpLctoFisTabela() = default;
};
struct InImportacaoImpLctoFisObjeto {
    virtual ~InImportacaoImpLctoFisObjeto() = default;
};
struct InImportacaoLctoFisDPImporterFile {
    virtual ~InImportacaoLctoFisDPImporterFile() = default;
};
struct InImportacaoImporterFile {
    virtual ~InImportacaoImporterFile() = default;
};

/// The XML tables of an import, in the order in which they came. A position that it doesn't have raises.
struct InImportacaoLctoFisTabelaXMLList {
    using TnItem = std::shared_ptr<InImportacaoLctoFisTabelaXML>;
    virtual ~InImportacaoLctoFisTabelaXMLList() = default;

    virtual void Add(TnItem item) = 0;
    virtual int Count() const = 0;
    virtual TnItem GetItem(int posicao) const = 0;
    virtual void SetItem(int posicao, TnItem item) = 0;
    /// Its first occurrence, if it has any.
    virtual void Remove(const TnItem &item) = 0;
    /// The items as they are now, for a loop.
    virtual std::vector<TnItem> GetEnumerator() const = 0;
};

}
