using Stagix;
using Varnolo.Config;
using Varnolo.Core.Services;
using Varnolo.Core.Timing;
using Varnolo.Players;

namespace Varnolo.Ui.Menus;

/// <summary>Covers a page with a panel while its feature is disabled.</summary>
internal sealed partial class PageFeatureLockDisplay : StageletServiceReceiver
{
    [Injected] private partial IFeaturesConfigProvider Features { get; }

    public required string FeatureName { get; init; }
    public required Stagenode Panel { get; init; }

    /// <summary>Set this to false to cover the page permanently, whatever the state of its feature.</summary>
    public bool ShouldBeTrue { get; init; } = true;

    protected override void OnEnable()
    {
        var isUnlocked = ShouldBeTrue && Features.GetFeatureState(FeatureName);
        Panel.Active = !isUnlocked;
    }
}

/// <summary>Covers a page until the player has reached a level.</summary>
internal sealed partial class PageLevelLockDisplay : StageletServiceReceiver
{
    [Injected] private partial IFeaturesConfigProvider Features { get; }
    [Injected] private partial PlayerState PlayerState { get; }

    public int MinLevel { get; init; }

    /// <summary>The feature whose level is used instead of <see cref="MinLevel"/>, if set.</summary>
    public string FeatureName { get; init; } = "";

    public required Stagenode Panel { get; init; }
    public Label? LevelText { get; init; }

    protected override void OnEnable() => Refresh().LogFailure($"[{nameof(PageLevelLockDisplay)}] Could not update the lock of '{FeatureName}'");

    private async Task Refresh()
    {
        await Features.Initialize();
        await PlayerState.Initialize();
        var level = FeatureName == "" ? MinLevel : Features.GetFeatureNumber(FeatureName);
        Panel.Active = PlayerState.NextLevel < level;
        if (LevelText != null) LevelText.Phrase = CombinedText.Number(level);
    }
}
