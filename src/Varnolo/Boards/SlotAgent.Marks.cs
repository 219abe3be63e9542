using Stagix;

namespace Varnolo.Boards;

/// <summary>What lights up at a slot.</summary>
public sealed partial class SlotAgent
{
    private BlinkingImageHelper? _bestMoveBlinking;

    /// <summary>This pit can be sown.</summary>
    public Stagenode? SowHint { get; init; }

    /// <summary>This pit earns another move.</summary>
    public Stagenode? ExtraMoveHint { get; init; }

    /// <summary>This pit captures.</summary>
    public Stagenode? CaptureHint { get; init; }

    /// <summary>The selected boost can be used here.</summary>
    public Stagenode? BoostEligibleHint { get; init; }

    /// <summary>The selected boost cannot touch this slot.</summary>
    public Stagenode? OutOfReachShade { get; init; }

    /// <summary>What the selected boost would leave here.</summary>
    public Stagenode? Forecast { get; init; }
    public Label? ForecastText { get; init; }

    /// <summary>The pit that has just been sown.</summary>
    public Stagenode? SowTapAnimation { get; init; }

    /// <summary>A tap that came too early waits here for its turn.</summary>
    public Stagenode? KeptTap { get; init; }

    /// <summary>A store that has just earned another move. It plays once.</summary>
    public Stagenode? StoreHighlight { get; init; }

    /// <summary>The pointer rests on a pit of one's own.</summary>
    public Stagenode? HoverLight { get; init; }

    public Picture? BestMoveHint { get; init; }
    public ClipPlayer? EmptySlotAnimation { get; init; }
    public ClipPlayer? CaptureOutlineAnimation { get; init; }

    /// <summary>The same outline where a capturing sow only passes.</summary>
    public Clip? PassingOutline { get; init; }

    /// <summary>The answer to a tap in vain.</summary>
    public ClipPlayer? RefusalAnimation { get; init; }

    /// <summary>"Tap here."</summary>
    public ClipPlayer? InvitationAnimation { get; init; }

    public bool IsEmptySlotAnimationPlaying => EmptySlotAnimation?.IsPlaying == true;

    public bool IsCaptureOutlineAnimationPlaying => CaptureOutlineAnimation?.IsPlaying == true;

    public void ShowSowHint() => Show(SowHint);
    public void ShowExtraMoveHint() => Show(ExtraMoveHint);
    public void ResetExtraMoveHints() => Hide(ExtraMoveHint);
    public void ShowCaptureHint() => Show(CaptureHint);
    public void ResetCaptureHints() => Hide(CaptureHint);
    public void ShowBoostEligibleHint() => Show(BoostEligibleHint);
    public void HideBoostEligibleHint() => Hide(BoostEligibleHint);
    public void ShowOutOfReach() => Show(OutOfReachShade);
    public void HideOutOfReach() => Hide(OutOfReachShade);

    public void ShowForecast(string text)
    {
        ForecastText?.Says = CombinedText.Untranslated(text);
        Show(Forecast);
    }

    public void HideForecast() => Hide(Forecast);
    public void ShowSowTapAnimation() => Show(SowTapAnimation);
    public void HideSowTapAnimation() => Hide(SowTapAnimation);
    public void ShowKeptTap() => Show(KeptTap);
    public void HideKeptTap() => Hide(KeptTap);

    public void ShowStoreHighlight()
    {
        HideStoreHighlight();
        Show(StoreHighlight);
    }

    public void HideStoreHighlight() => Hide(StoreHighlight);
    public void ShowYNWAHint() => _bestMoveBlinking?.StartBlinking();
    public void ResetYNWAHints() => _bestMoveBlinking?.StopBlinking();

    public void ResetHints()
    {
        Hide(SowHint);
        ResetExtraMoveHints();
        ResetCaptureHints();
        ResetYNWAHints();
        HideBoostEligibleHint();
        HideOutOfReach();
        HideForecast();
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

    private static void Show(Stagenode? mark)
    {
        if (mark != null) mark.Active = true;
    }

    private static void Hide(Stagenode? mark)
    {
        if (mark != null) mark.Active = false;
    }
}
