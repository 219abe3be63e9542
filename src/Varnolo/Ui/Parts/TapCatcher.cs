using Stagix;

namespace Varnolo.Ui.Parts;

/// <summary>
/// Players often tap on while the screen changes. So that they don't hit something that costs gems or can't be undone, this covers the place of their last tap
/// until they have noticed the change. Taps at other places are meant.
/// </summary>
internal sealed class TapCatcher(float minSeconds) : Stagelet
{
    /// <summary>Players who pause for this many seconds have stopped tapping.</summary>
    private const float MaxInterval = .9f;

    /// <summary>The width and height of the covered place, in canvas pixels. Players who tap on rarely hit exactly the same point.</summary>
    private const float PlaceSize = 140;

    /// <summary>How long the place stays covered. The maximum is for players who tap on, because some of them want to tap fast.</summary>
    private const float MinSeconds = .5f, MinSecondsAfterSurprise = 1.5f, MaxSeconds = 2;

    private double _since;
    private bool _isTappingOn = true;

    /// <param name="screen">The screen to protect, whose node must be in the middle of the canvas. Null for all screens, if one in front closes.</param>
    /// <param name="area">The area to cover, for players who tap on at several places. Null for the place of the last tap.</param>
    /// <param name="isSurprise">Whether the player needs time to see what appears, because they were tapping through the cards of a chest, for example.</param>
    public static void Cover(Stagenode? screen = null, Rect? area = null, bool isSurprise = false)
    {
        var stage = Stage.Current;
        var pointer = stage.Input.Pointer;
        // An advert can close by itself just when the player is about to skip it, far from their last tap.
        var place = (screen == null ? pointer.Position : pointer.PressPosition) * Canvas.PixelsPerUnit;
        var cover = new Stagenode("Cover", area ?? Rect.Around(place, new(PlaceSize)))
        {
            new Picture { CatchesInput = true },
            new TapCatcher(isSurprise ? MinSecondsAfterSurprise : MinSeconds),
        };
        if (screen != null) screen.Add(cover);
        else
        {
            // Stay behind dialogs, which add a cover themselves if they need one.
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
        _isTappingOn &= now - tap.PressTime < MaxInterval && Node.Rect.Contains(Node.ToLocal(tap.PressPosition));
        if (now - _since >= (_isTappingOn ? MaxSeconds : minSeconds)) Node.Destroy();
    }
}
