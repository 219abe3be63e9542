using Stagix;

namespace Varnolo.Ui.Toolkit;

/// <summary>What the toolkit's components have in common: their name.</summary>
public abstract class GComponent : Stagelet;
