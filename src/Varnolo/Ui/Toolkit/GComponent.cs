using Stagix;

namespace Varnolo.Ui.Toolkit;

/// <summary>The base class of the toolkit's components. It adds no members.</summary>
public abstract class GComponent : Stagelet;
