using Stagix;

namespace Varnolo.Ui.Toolkit.Utilities;

/// <summary>Prevents drags from reaching anything behind it, by receiving them itself.</summary>
internal sealed class SwipeOperator : Stagelet, IPointerDrag
{
    public void OnDrag(Pointer pointer) { }
}
