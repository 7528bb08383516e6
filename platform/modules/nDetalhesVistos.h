#pragma once

class TnDMClientDataSet;

/// Refuses to delete a row whose details a colleague has added to or changed since they were shown: they would go with it. They
/// are shown as they are now.
void ExigirDetalhesVistos(const TnDMClientDataSet &mestre);
