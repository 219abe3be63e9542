using Stagix;
using Varnolo.Match.Session.Games;
using Varnolo.Ui.Toolkit;

namespace Varnolo.LegacyBoard.Scene;

/// <summary>Fades the older board in and out.</summary>
internal sealed class TableTop(Stagenode table, Group look) : Stagelet, ITableTop
{
    private const float Seconds = .3f;

    private float _alpha;

    public void Show()
    {
        table.Active = true;
        _alpha = 1;
        look.CatchesInput = true;
    }

    public Callback Hide()
    {
        _alpha = 0;
        look.CatchesInput = false;
        return Callback.After(Seconds);
    }

    protected override void Awake()
    {
        look.Alpha = 0;
        table.Active = false;
    }

    protected override void Update()
    {
        if (look.Alpha == _alpha) return;
        look.Alpha = _alpha > look.Alpha ? Math.Min(1, look.Alpha + Stage.Clock.Delta / Seconds) : Math.Max(0, look.Alpha - Stage.Clock.Delta / Seconds);
        if (look.Alpha == 0) table.Active = false;
    }
}
