#pragma once

class TnClientDataSet;

/// A process whose form shows rows as a tree above the parameters. It names their fields in the form's Arvore.
class IArvoreNoForm {
public:
    virtual ~IArvoreNoForm() = default;
    virtual TnClientDataSet &DadosDaArvore() = 0;
};
