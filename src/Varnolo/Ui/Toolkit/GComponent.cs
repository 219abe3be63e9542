using Stagix;

namespace Varnolo.Ui.Toolkit;

/// <summary>Lets code find all toolkit components of a node, such as its books and animations, by a single type.</summary>
public abstract class GComponent : Stagelet;
