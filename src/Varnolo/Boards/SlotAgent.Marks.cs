using Stagix;
using Varnolo.Match.Engine;

namespace Varnolo.Boards;

/// <summary>The highlights and marks of a slot.</summary>
public sealed partial class SlotAgent
{
    private BlinkingImageHelper? _bestMoveBlinking;

    // The hints. They disappear together, with ResetHints.

    /// <summary>Marks a pit that can be sown.</summary>
    public Stagenode? SowHint { get; init; }

    /// <summary>Marks a pit that earns an extra move.</summary>
    public Stagenode? ExtraMoveHint { get; init; }

    /// <summary>Marks a pit that makes a capture.</summary>
    public Stagenode? CaptureHint { get; init; }

    /// <summary>Blinks on the best pit.</summary>
    public Picture? BestMoveHint { get; init; }

    /// <summary>Marks a slot where the selected boost can be used.</summary>
    public Stagenode? BoostEligibleHint { get; init; }

    /// <summary>Darkens a slot that the selected boost can't affect.</summary>
    public Stagenode? OutOfReachShade { get; init; }

    /// <summary>Shows what the selected boost would leave in the slot.</summary>
    public Stagenode? Forecast { get; init; }
    public Label? ForecastText { get; init; }

    // Other marks. Each is shown and hidden on its own.

    /// <summary>Marks the pit that has just been sown.</summary>
    public Stagenode? SowTapAnimation { get; init; }

    /// <summary>Marks a pit that was tapped too early. The tap is played when the turn begins.</summary>
    public Stagenode? EarlyTap { get; init; }

    /// <summary>Plays once when a stone in the store earns an extra move.</summary>
    public Stagenode? StoreHighlight { get; init; }

    /// <summary>Lights up the player's own pit under the pointer.</summary>
    public Stagenode? HoverLight { get; init; }

    // Animations.

    public ClipPlayer? EmptySlotAnimation { get; init; }
    public ClipPlayer? CaptureOutlineAnimation { get; init; }

    /// <summary>The clip that the outline plays in slots that a capturing sow only passes.</summary>
    public Clip? PassingOutline { get; init; }

    /// <summary>Plays after a tap that had no effect.</summary>
    public ClipPlayer? RefusalAnimation { get; init; }

    /// <summary>Invites the player to tap this slot.</summary>
    public ClipPlayer? InvitationAnimation { get; init; }

    public bool IsEmptySlotAnimationPlaying => EmptySlotAnimation?.IsPlaying == true;

    public void ShowSowHint() => Show(SowHint);
    public void ShowExtraMoveHint() => Show(ExtraMoveHint);
    public void ShowCaptureHint() => Show(CaptureHint);
    public void ShowBoostEligibleHint() => Show(BoostEligibleHint);
    public void HideBoostEligibleHint() => Hide(BoostEligibleHint);
    public void ShowOutOfReach() => Show(OutOfReachShade);
    public void HideOutOfReach() => Hide(OutOfReachShade);

    /// <summary>Previews a move. A pit shows how many stones would be left, and a store how many it would gain or lose.</summary>
    public void ShowForecast(int stonesBefore, int stonesAfter)
    {
        var gain = stonesAfter - stonesBefore;
        if (BoardStateOperations.IsPlayableSlot(SlotIndex)) ShowForecast($"{stonesAfter}");
        else ShowForecast(gain > 0 ? $"+{gain}" : $"−{-gain}");
    }

    public void ShowForecast(string text)
    {
        ForecastText?.Phrase = CombinedText.Untranslated(text);
        Show(Forecast);
    }

    public void HideForecast() => Hide(Forecast);
    public void ShowSowTapAnimation() => Show(SowTapAnimation);
    public void HideSowTapAnimation() => Hide(SowTapAnimation);
    public void ShowEarlyTap() => Show(EarlyTap);
    public void HideEarlyTap() => Hide(EarlyTap);

    public void ShowStoreHighlight()
    {
        HideStoreHighlight();
        Show(StoreHighlight);
    }

    public void HideStoreHighlight() => Hide(StoreHighlight);

    /// <summary>Makes the mark of the best pit blink.</summary>
    public void StartBlinking() => _bestMoveBlinking?.StartBlinking();
    public void StopBlinking() => _bestMoveBlinking?.StopBlinking();

    public void ResetHints()
    {
        Hide(SowHint);
        Hide(ExtraMoveHint);
        Hide(CaptureHint);
        StopBlinking();
        Hide(BoostEligibleHint);
        Hide(OutOfReachShade);
        Hide(Forecast);
    }

    public void PlayEmptySlotAnimation() => EmptySlotAnimation?.Play();
    public void PlayRefusal() => RefusalAnimation?.Play();
    public void PlayInvitation() => InvitationAnimation?.Play();
    public void PlayCaptureOutlineSlotAnimation(bool isPassing = false) => CaptureOutlineAnimation?.Play(isPassing ? PassingOutline : null);
    public void ResetEmptySlotAnimation() => EmptySlotAnimation?.Pose(atEnd: true);
    public void ResetCaptureOutlineSlotAnimation() => CaptureOutlineAnimation?.Pose(atEnd: true);

    protected override void Awake()
    {
        if (BestMoveHint != null) _bestMoveBlinking = new(BestMoveHint, cycleDuration: 2, maxAlpha: .5f);
    }

    private static void Show(Stagenode? mark) => mark?.Active = true;
    private static void Hide(Stagenode? mark) => mark?.Active = false;
}
