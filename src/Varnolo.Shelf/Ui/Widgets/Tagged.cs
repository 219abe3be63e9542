using Stagix;

namespace Varnolo.Ui.Widgets;

/// <summary>Marks its node, so that other code can find it.</summary>
internal sealed class Tagged : Stagelet;
