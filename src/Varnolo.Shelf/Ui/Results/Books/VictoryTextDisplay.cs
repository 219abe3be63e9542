using Stagix;
using Varnolo.Art;
using Varnolo.Players.Profiles;
using Varnolo.Ui.Toolkit;
using Varnolo.Ui.Widgets;

namespace Varnolo.Ui.Results.Books;

/// <summary>Shows the title of a victory, which depends on the rank.</summary>
internal sealed class VictoryTextDisplay : Stagelet
{
    /// <summary>The title for one rank. It is hidden until <see cref="Show"/> is called.</summary>
    private sealed class VictoryText(Rank rank, CombinedText title)
    {
        private readonly Animatable _animation = new(Motions.Pop);

        public Rank Rank => rank;

        public Stagenode Node => field ??= new Stagenode("Words", ResultPanel.Headline)
        {
            _animation,
            new Label(title, Typography.Bold(FontSize.Headline)) { Fit = TextFit.Shrink },
        };

        public Callback Show()
        {
            Node.Active = true;
            return _animation.Play();
        }

        public void Clear() => Node.Active = false;
    }

    private readonly VictoryText[] _victoryTexts =
    [
        new(Rank.Three, Phrases.VictoryTitle),
        new(Rank.Superb, Phrases.VictorySuperb),
        new(Rank.Perfect, Phrases.VictoryPerfect),
    ];

    public bool ClearOnDisable { get; init; } = true;

    public Stagenode Build() => new("Victory text") { this, _victoryTexts.Select(static text => text.Node) };

    /// <param name="rank">Ranks below three stars have the same title as three stars.</param>
    public Callback ShowVictory(Rank rank)
    {
        var titleRank = rank < Rank.Three ? Rank.Three : rank;
        var text = Array.Find(_victoryTexts, text => text.Rank == titleRank);
        return text?.Show() ?? Callback.Instant;
    }

    public void Clear()
    {
        foreach (var text in _victoryTexts) text.Clear();
    }

    protected override void Awake() => Clear();

    protected override void OnDisable()
    {
        if (ClearOnDisable) Clear();
    }
}
