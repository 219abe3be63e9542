using System.Numerics;
using Stagix;
using Varnolo.Match.Online.Ranks;
using Varnolo.Ui.Widgets;

namespace Varnolo.Ui.Online.Ranks;

/// <summary>A display that raises an event when it is tapped.</summary>
internal abstract class TappableDisplay : Widget
{
    public event Action<TappableDisplay>? OnDisplayTapped;

    public void OnTapDisplay() => OnDisplayTapped?.Invoke(this);

    protected override void Build() => Node.Add(new Button(OnTapDisplay));
}

/// <summary>A particular league step, such as the player's current one. It is updated whenever it appears.</summary>
internal abstract class SpecificDuelRankDisplay(DuelRankManager ranks, CombinedText? caption = null) : TappableDisplay
{
    protected DuelRankManager Ranks => ranks;

    /// <summary>The player's trophies. They decide which step the player is on.</summary>
    protected int Trophies => ranks.Trophies;

    public DuelRankDisplay DuelRankDisplay { get; } = new(caption);

    public override Vector2 PreferredSize => DuelRankDisplay.PreferredSize;

    protected override void Build()
    {
        base.Build();
        Node.Add(DuelRankDisplay.In(Rect.Around(default, Node.Size)));
    }
}

/// <summary>The player's current league step.</summary>
internal sealed class CurrentDuelRankDisplay(DuelRankManager ranks) : SpecificDuelRankDisplay(ranks)
{
    protected override void OnEnable() => DuelRankDisplay.Display(Ranks.DuelRankList, Trophies);
}

/// <summary>The next league step, and how many trophies the player still needs for it. Hidden if they have reached the last one.</summary>
internal sealed class NextTierDuelRankDisplay(DuelRankManager ranks) : SpecificDuelRankDisplay(ranks)
{
    protected override void OnEnable()
    {
        var next = Ranks.DuelRankList.GetNextDuelSubRank(Ranks.GetDuelSubRank());
        DuelRankDisplay.Node.Active = next.SubRank != null;
        if (next.SubRank == null) return;
        var missingTrophies = next.SubRank.MinTrophies - Trophies;
        DuelRankDisplay.Display(next, Phrases.DuelGain(missingTrophies));
    }
}
