using System.Numerics;
using Stagix;

namespace Varnolo.Ui.Parts;

/// <summary>
/// Players often tap on while the screen changes. So that they don't hit something that costs gems or can't be undone, this covers the place of their last tap
/// until they have noticed the change. Taps at other places are meant.
/// </summary>
internal sealed class TapCatcher(Vector2 place, float maxDistance) : Stagelet
{
    /// <summary>The longest time between the taps of somebody who taps on, in seconds.</summary>
    private const float MaxInterval = .9f;

    /// <summary>How long the place stays covered. The maximum is for players who tap on, because some of them want to tap fast.</summary>
    private const float MinSeconds = .5f, MaxSeconds = 2;

    private double _since;
    private bool _isTappingOn = true;

    /// <param name="screen">The screen to protect, whose node must be in the middle of the canvas. Null for all screens.</param>
    /// <param name="maxDistance">The longest distance between the taps of somebody who taps on, in canvas pixels.</param>
    public static void Cover(Stagenode? screen = null, float maxDistance = 70)
    {
        var stage = Stage.Current;
        var place = stage.Input.Pointer.PressPosition * Canvas.PixelsPerUnit;
        var area = Rect.Around(place, new(2 * maxDistance));
        var cover = new Stagenode("Cover", area) { new Picture { CatchesInput = true }, new TapCatcher(place, maxDistance) };
        if (screen != null) screen.Add(cover);
        else
        {
            // Stay behind dialogs, which have their own covers.
            cover.Order = Dialog.Layer - 1;
            stage.Scenes.Persistent.Add(cover);
        }
    }

    protected override void OnEnable() => _since = Stage.Clock.UnscaledTime;

    protected override void Update()
    {
        var tap = Stage.Input.Pointer;
        var now = Stage.Clock.UnscaledTime;
        // Players who have stopped tapping mean their next taps, even if the first of them was too early.
        _isTappingOn &= now - tap.PressTime < MaxInterval && Vector2.Distance(tap.PressPosition * Canvas.PixelsPerUnit, place) < maxDistance;
        if (now - _since >= (_isTappingOn ? MaxSeconds : MinSeconds)) Node.Destroy();
    }
}
