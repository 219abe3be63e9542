/*
 * Show and Hide set only a target alpha and switch input at once; Update then moves the group's
 * alpha there frame by frame and deactivates the table when it reaches zero.
 */
using Stagix;
using Varnolo.Match.Session.Games;
using Varnolo.Ui.Toolkit;

namespace Varnolo.LegacyBoard.Scene;

/// <summary>Fades the older board in and out.</summary>
internal sealed class TableTop(Stagenode table, Group group) : Stagelet, ITableTop
{
    private const float FadeSeconds = .3f;

    private float _targetAlpha;

    public void Show()
    {
        table.Active = true;
        _targetAlpha = 1;
        group.CatchesInput = true;
    }

    public Callback Hide()
    {
        _targetAlpha = 0;
        group.CatchesInput = false;
        return Callback.After(FadeSeconds);
    }

    protected override void Awake()
    {
        group.Alpha = 0;
        table.Active = false;
    }

    protected override void Update()
    {
        if (group.Alpha == _targetAlpha) return;
        var change = Stage.Clock.Delta / FadeSeconds;
        // A 0.03 s frame changes alpha by 0.1. Clamping lands exactly on 0 or 1, so the equality
        // check above can end the fade.
        group.Alpha = _targetAlpha > group.Alpha ? Math.Min(1, group.Alpha + change) : Math.Max(0, group.Alpha - change);
        if (group.Alpha == 0) table.Active = false;
    }
}
