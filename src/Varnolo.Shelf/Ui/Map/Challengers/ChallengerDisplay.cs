using Stagix;
using Varnolo.Core.Services;
using Varnolo.Match.Session;
using Varnolo.Match.Session.Sagas;
using Varnolo.Players.Profiles;
using Varnolo.Ui.Results.Stars;
using Varnolo.Ui.Toolkit;

namespace Varnolo.Ui.Map.Challengers;

/// <summary>An opponent on a map of individual nodes, with their level and the player's best rank against them.</summary>
internal partial class ChallengerDisplay : MapNodeDisplay
{
    private const float SecondsBeforeOpening = .8f;

    [Injected] private partial IPreMatchService PreMatchService { get; }

    /// <summary>Implemented by a component on an ancestor node, which assigns levels to its challengers.</summary>
    public interface LevelProvider
    {
        int GetLevel(ChallengerDisplay challenger);
    }

    public CharacterNodeManager? NodeManager { get; init; }

    public IReadOnlyList<Label> LevelTexts { get; init; } = [];

    public RankDisplay? RankDisplay { get; init; }

    public bool ShouldUpdateOnEnable { get; set; } = true;

    /// <summary>The opponent's level, or 0 on a map without levels.</summary>
    public int Level
    {
        get
        {
            // Remember the level, because finding it searches the map.
            if (field <= 0) field = Node.GetAbove<LevelProvider>()?.GetLevel(this) ?? 0;
            return field;
        }
    }

    /// <summary>Called with the opponent's level when the player opens the node.</summary>
    public Action<int>? Opened { get; init; }

    /// <summary>Shows this opponent instead of the one at the node's level. Only boss nodes can do that; others do nothing.</summary>
    public virtual void Display(CharacterProfile characterProfile, bool completed, bool available, Rank? rank) { }

    protected override bool IsAvailable() => NodeManager?.IsUnlocked(Level) == true;

    protected override bool IsCompleted() => BestRank != Rank.None;

    protected override void OnOpenNode() => Opened?.Invoke(Level);

    protected override void OnUpdateDisplay()
    {
        foreach (var text in LevelTexts) text.Phrase = CombinedText.Number(Level);
        if (IsCompleted()) RankDisplay?.DisplayRank(BestRank);
    }

    protected override void OnUnlockDisplay()
    {
        // After a victory, the node of the next level opens by itself, but only once. ExpandOnUnlock is that level, or 0.
        var opensItself = NodeManager?.ExpandOnUnlock == Level && PreMatchService.CanShowPreMatchPopup(Level);
        if (!opensItself) return;
        NodeManager!.ExpandOnUnlock = 0;
        Callback.After(SecondsBeforeOpening).Then(OnOpenNode);
    }

    protected override void OnEnable()
    {
        base.OnEnable();
        if (ShouldUpdateOnEnable && IsCompleted()) RankDisplay?.DisplayRank(BestRank);
    }

    private Rank BestRank => (Rank)(NodeManager?.GetChallengerBestRank(Level) ?? 0);
}

/// <summary>A boss on a map of individual nodes.</summary>
internal sealed class MainChallengerDisplay : ChallengerDisplay
{
    public IReadOnlyList<Picture> ChallengerImages { get; init; } = [];

    /// <summary>Shows another boss. The profile must be a boss's, and the player's progress doesn't matter.</summary>
    public override void Display(CharacterProfile characterProfile, bool completed, bool available, Rank? rank) => Show((MainCharacterProfile)characterProfile);

    protected override void OnUpdateDisplay()
    {
        base.OnUpdateDisplay();
        if (NodeManager?.GetCharacterAtLevel(Level) is MainCharacterProfile boss) Show(boss);
        else Log.Error($"Character Profile at Level {Level} is not a Boss");
    }

    private void Show(MainCharacterProfile boss)
    {
        foreach (var image in ChallengerImages) image.Sprite = boss.Image;
    }
}
