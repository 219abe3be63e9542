using System.Numerics;
using Stagix;
using Varnolo.Art;
using Varnolo.Ui.Widgets;

namespace Varnolo.Ui.Results;

/// <summary>The parts that the screens after a match share. Positions are relative to the centre of the panel.</summary>
internal static class ResultPanel
{
    public const float Width = 860, Height = 860;

    public static readonly Rect Headline = Rect.Around(0, 222, Width - 96, 132);
    public static readonly Rect Level = Rect.Around(0, 116, Width - 96, 64);
    public static readonly Rect Main = Rect.Around(0, -Height / 2 - 10, 580, 152);

    // In wide windows, the panel is broad, and its two parts stand side by side.
    private static readonly Rect BroadPanel = Rect.Around(0, 0, 2100, 740);
    private static readonly Rect LeftHalf = Rect.Around(-509, 32, 970, 576);
    private static readonly Rect RightHalf = Rect.Around(509, 32, 920, 576);

    /// <summary>Makes a button wiggle twice, a few seconds after it has appeared.</summary>
    private static readonly Clip Wiggle = new(new ClipTrack(
        ClipProperty.Scale,
        new(new(0, 1), new(2.6f, 1), new(2.75f, 1.06f), new(2.95f, .98f), new(3.1f, 1), new(6, 1), new(6.15f, 1.06f), new(6.35f, .98f), new(6.5f, 1))));

    /// <param name="result">The upper part or, in wide windows, the left half: who has won.</param>
    /// <param name="details">The lower part or the right half, such as what the player has won or lost.</param>
    /// <param name="buttons">The buttons on the panel's lower edge.</param>
    /// <param name="streak">Shown below the panel if the match has changed the player's streak.</param>
    public static Stagenode Build(ClipPlayer arrival, float height, PanelPart result, PanelPart details, Stagenode buttons, StreakDisplay? streak = null)
    {
        var panel = new Stagenode("Panel", Rect.Around(0, 0, Width, height))
        {
            new ResizesInWideWindows(static _ => BroadPanel), new RtlLayout(), new Group(), arrival, new Picture(SlabArt.Slab(ColorScheme.Panel, 64, 16)),
            result.BuildIn(LeftHalf),
            details.BuildIn(RightHalf),
            AtFoot(height, buttons),
        };
        panel.SnapsToPixels = true;
        var results = new Stagenode("Results", BroadPanel) { new PopupPlace(Measure), panel };
        if (streak != null) results.Add(AtFoot(height, streak.In(StreakDisplay.Place)));
        return results;

        // The stars reach beyond the panel's upper edge. The second button or the streak is below the lower one.
        (float Above, float Below) Measure() => (BroadPanel.YMax + 100, -BroadPanel.YMin + (streak is { IsPrepared: true } ? 380 : 150));
    }

    /// <summary>Keeps a node at the same distance from the panel's lower edge in wide windows.</summary>
    /// <param name="height">The height of the upright panel.</param>
    private static Stagenode AtFoot(float height, Stagenode node) => new Stagenode("Foot")
    {
        new MovesInWideWindows(from: Rect.Around(0, -height / 2, 1, 1), to: Rect.Around(0, -BroadPanel.Height / 2, 1, 1)), node,
    }.Fill();

    /// <summary>Makes a part of the panel pop up.</summary>
    /// <param name="arrival">The clip player on the node.</param>
    public static void Appear(Stagenode node, ClipPlayer arrival, bool wiggles = false)
    {
        node.Active = true;
        arrival.Play(Motions.Pop);
        if (wiggles) arrival.Enqueue(Wiggle);
    }

    public static Stagenode BuildRays() => new("Rays") { new FillsWindow(), new Picture(BackdropArt.Rays) { Color = new(1, 1, 1, .7f) } };
}

/// <summary>A part of the panel that fills one of its halves in wide windows.</summary>
/// <param name="Area">The area of the upright panel that fills the half. Contents outside it reach beyond the half.</param>
internal sealed record PanelPart(Rect Area, params IReadOnlyList<Stagenode> Contents)
{
    public Stagenode BuildIn(Rect half) => new Stagenode("Part") { new MovesInWideWindows(Area, half), Contents }.Fill();
}

/// <summary>The faces and scores of both players in one line, for screens with little room.</summary>
internal sealed class ScoreLine(ResultAvatars resultAvatars) : Widget
{
    private readonly Label _player = new(Typography.Bold(FontSize.Title)), _opponent = new(Typography.Bold(FontSize.Title));

    public override Vector2 PreferredSize => new(480, 84);

    public void Show(FinalScore score)
    {
        _player.SetNumber(score.Player);
        _opponent.SetNumber(score.Opponent);
    }

    protected override void Build()
    {
        Node.Add(new Picture(SlabArt.Groove));
        Node.Add(ScoreBoard.BuildLine(48));
        Node.Add([new("Player", Rect.Around(-84, 0, 120, 72)) { _player }, new("Opponent", Rect.Around(84, 0, 120, 72)) { _opponent }]);
        Node.Add(resultAvatars.In(Rect.Around(-204, 0, 112, 112), Rect.Around(204, 0, 112, 112)));
    }
}

/// <summary>The scores of both players, side by side.</summary>
internal sealed class ScoreBoard : Widget
{
    private readonly Label _player = new(Typography.Bold(88)), _opponent = new(Typography.Bold(88));
    private readonly Label _name = new(Typography.Plain with { Color = Palette.Opponent }) { Fit = TextFit.Shrink };
    private readonly Stagenode _left = new("Player", Rect.Around(0, 0, 240, 200)), _right = new("Opponent", Rect.Around(0, 0, 240, 200));

    public override Vector2 PreferredSize => new(680, 208);

    /// <summary>The faces beside the scores, for screens that don't show them elsewhere.</summary>
    public ResultAvatars? ResultAvatars { get; init; }

    /// <param name="hasFaces">Whether to show the players' faces beside the scores.</param>
    public void Show(FinalScore score, bool hasFaces = false)
    {
        _player.SetNumber(score.Player);
        _opponent.SetNumber(score.Opponent);
        _name.Phrase = score.OpponentName;
        ResultAvatars?.IsShown = hasFaces;
        var distance = hasFaces ? 86 : 200;
        var width = hasFaces ? 140 : 240;
        _left.Position = new(-distance, 0);
        _left.Size = new(width, 200);
        _right.Position = new(distance, 0);
        _right.Size = new(width, 200);
    }

    protected override void Build()
    {
        Node.Add(new Picture(SlabArt.Socket));
        Node.Add(BuildLine(128));
        Fill(_left, new(Phrases.ScoreYou, Typography.Plain with { Color = Palette.Player }) { Fit = TextFit.Shrink }, _player);
        Fill(_right, _name, _opponent);
        if (ResultAvatars != null) Node.Add(ResultAvatars.In(Rect.Around(-246, 0, 156, 156), Rect.Around(246, 0, 156, 156)));
    }

    /// <summary>Returns the line between the two scores.</summary>
    internal static Stagenode BuildLine(float height) =>
        new("Line", Rect.Around(0, 0, 6, height)) { new Picture(SlabArt.Slab(ColorScheme.Lilac, SlabArt.Pill, 0)) { Color = new(1, 1, 1, .6f) } };

    private void Fill(Stagenode side, Label title, Label number)
    {
        Stagenode[] lines = [new("Name", Rect.Around(0, 52, 0, 56)) { title }, new("Number", Rect.Around(0, -28, 0, 112)) { number }];
        foreach (var line in lines)
        {
            line.AnchorMin = new(0, .5f);
            line.AnchorMax = new(1, .5f);
        }
        side.Add(lines);
        Node.Add(side);
    }
}
