using System.Collections;
using System.Numerics;
using Stagix;
using Varnolo.Art;
using Varnolo.Players.Powerups;
using Varnolo.Sound;

namespace Varnolo.Ui.Parts;

/// <summary>
/// A small board that demonstrates a rule or boost in a loop. The player's pits are on the left or, if the board of a match lies sideways, at the bottom.
/// </summary>
internal sealed class RuleDemo : Stagelet, IPreferredSize
{
    private const int Store = 3;

    /// <summary>How often the loop runs while the player doesn't move the pointer. Then it rests until they do, so that the game can idle.</summary>
    private const int MaxUnattendedRuns = 4;

    private const float HopSeconds = .24f, HopHeight = 34, SettleSeconds = .45f, StoneSize = 50;

    /// <summary>The height of the middle between all slots of an upright board. On a sideways board, it's also the board's own middle.</summary>
    private const float Middle = -12;

    public static readonly Vector2 Size = new(392, 528);

    private static readonly Vector2 SidewaysSize = new(552, 428);

    /// <summary>The positions of the player's pits from top to bottom, of the store, and of the opponent's pits, relative to the middle between them.</summary>
    private static readonly Vector2[] Positions = [new(-88, 188), new(-88, 64), new(-88, -60), new(0, -186), new(88, 188), new(88, 64), new(88, -60)];

    private static readonly Vector2[] StoneOffsets =
    [
        new(0, 2), new(-30, 14), new(28, 16), new(-26, -18), new(30, -16), new(4, 30), new(58, 4), new(-58, -2), new(84, -14), new(-84, 12), new(112, 8),
        new(-112, -8),
    ];

    private static readonly Clip Shine = new(
        new ClipTrack(ClipProperty.Opacity, new Curve(new(0, 0), new(.15f, 1), new(.5f, 1), new(.9f, 0))),
        new ClipTrack(ClipProperty.Scale, Curve.Between(.96f, 1.04f, .9f)));

    private enum Step
    {
        /// <summary>Lights up a pit in gold. Warn does the same in the opponent's colour.</summary>
        Shine, Warn,

        Sow, Swap, Push,

        /// <summary>Moves all stones of a pit to the store. TakeOne moves one.</summary>
        Capture, TakeOne,

        /// <summary>Moves one of the opponent's stones to the next pit.</summary>
        Advance,

        /// <summary>Makes all stones of a pit disappear.</summary>
        Burn,
    }

    /// <param name="Pit">The index of the pit, or of the store.</param>
    /// <param name="Pause">How long to wait after the step, in seconds.</param>
    private sealed record TimedStep(Step Step, int Pit, float Pause = 0);

    /// <summary>A demonstration: the number of stones in each pit and in the store, and the steps to play.</summary>
    private sealed record Scene(int[] Stones, TimedStep[] Steps);

    private static readonly Dictionary<string, Scene> Scenes = new()
    {
        ["slide_sow"] = new([3, 1, 1, 0, 2, 1, 3], [new(Step.Sow, 0), new(Step.Shine, Store)]),
        ["slide_sow_home"] = new([1, 2, 1, 3, 4, 2, 1], [new(Step.Sow, 2), new(Step.Shine, Store, Pause: 1.2f), new(Step.Shine, Store)]),
        ["slide_extra_turn"] = new(
            [1, 2, 1, 3, 2, 1, 3], [new(Step.Sow, 2), new(Step.Shine, Store, Pause: .9f), new(Step.Sow, 1), new(Step.Shine, Store)]),
        ["slide_extra_turn_count"] = new(
            [3, 0, 2, 2, 1, 3, 2],
            [
                new(Step.Shine, 1, Pause: .4f), new(Step.Shine, 2, Pause: .4f), new(Step.Shine, Store, Pause: .9f),
                new(Step.Sow, 0), new(Step.Shine, Store),
            ]),
        ["slide_capture"] = new(
            [1, 0, 2, 2, 2, 4, 1],
            [
                new(Step.Sow, 0, Pause: .3f), new(Step.Shine, 1), new(Step.Shine, 5, Pause: .5f),
                new(Step.Capture, 1), new(Step.Capture, 5), new(Step.Shine, Store),
            ]),
        ["slide_capture_threat"] = new(
            [1, 5, 2, 2, 2, 0, 1],
            [new(Step.Advance, 6, Pause: .3f), new(Step.Warn, 5), new(Step.Warn, 1, Pause: .5f), new(Step.Burn, 1), new(Step.Burn, 5)]),
        ["slide_empty_side"] = new(
            [0, 0, 1, 5, 1, 0, 2],
            [new(Step.Sow, 2, Pause: .3f), new(Step.Warn, 0), new(Step.Warn, 1), new(Step.Warn, 2, Pause: .9f), new(Step.Shine, Store)]),
        ["slide_take_one"] = new(
            [1, 1, 2, 3, 1, 4, 2],
            [new(Step.Shine, 2, Pause: .5f), new(Step.TakeOne, 2), new(Step.Shine, Store, Pause: .7f), new(Step.Sow, 2), new(Step.Shine, Store)]),
        ["slide_incinerate"] = new([2, 1, 3, 4, 2, 6, 1], [new(Step.Shine, 5, Pause: .5f), new(Step.Burn, 5)]),
        ["slide_swap"] = new([2, 1, 3, 4, 1, 5, 2], [new(Step.Swap, 1)]),
        ["slide_back_one"] = new([1, 0, 2, 3, 2, 2, 3], [new(Step.Push, 2, Pause: .7f), new(Step.Sow, 1), new(Step.Shine, Store)]),
    };

    private readonly Noise _hop = new(BoardSounds.StoneLanding, Noise.SlightVariation);
    private readonly Stagenode _board = new("Board"), _stones = new("Stones");
    private readonly List<Stagenode>[] _piles = [.. Positions.Select(static _ => new List<Stagenode>())];
    private readonly ClipPlayer[] _lights = [.. Positions.Select(static _ => new ClipPlayer(Shine))];

    /// <summary>The name of the demonstration, as used in slides.</summary>
    public string Board { get; set; } = "";

    /// <summary>The width of the board while it lies sideways.</summary>
    public float SidewaysWidth { get; init; } = 480;

    public Vector2 PreferredSize => BoardPose.Current.IsSideways ? SidewaysSize * SidewaysScale : Size;

    private float SidewaysScale => SidewaysWidth / SidewaysSize.X;

    /// <summary>Whether sounds are muted. They only play during the first run of the loop.</summary>
    private bool IsSilent { get; set; }

    /// <summary>Returns a row for a popup's body that demonstrates a boost or perk.</summary>
    public static Stagenode RowOf(BoostKind kind) =>
        new("Play", Rect.Around(0, 0, Widgets.PopupFrame.ContentWidth, 0))
        {
            new VerticalGroup { Padding = new(0, 12, 0, 44) }, new Stagenode("Board") { new RuleDemo { Board = kind.Demo, SidewaysWidth = 600 } },
        };

    protected override void Awake()
    {
        _board.Add(new BoardScale(SidewaysScale));
        _board.Add(new Stagenode("Slab", Rect.Around(default, Size)) { new TurnsWithBoard(Rect.Around(default, SidewaysSize)), new Picture(BoardLook.Wood.Slab) });
        var middle = new Stagenode("Middle", Rect.Around(0, Middle, 0, 0)) { new TurnsWithBoard(Rect.Around(0, 0, 0, 0)) };
        for (var i = 0; i < Positions.Length; i++) middle.Add(BuildPit(Rect.Around(Positions[i], i == Store ? new(340, 112) : new(152, 108)), _lights[i]));
        middle.Add(_stones);
        _board.Add(middle);
        _board.Add(new BoardTurn(Restart));
        Node.Add(_board);
    }

    private static Stagenode BuildPit(Rect place, ClipPlayer light) => new("Pit", place)
    {
        new TurnsWithBoard(BoardPose.TurnSideways(place)),
        new Picture(BoardLook.Wood.Hollow),
        new Stagenode("Light") { new Picture(HaloArt.Edge) { Color = ((Color)Palette.Sun) with { A = 0 } }, light }.Fill(),
    };

    protected override void OnEnable()
    {
        IsSilent = false;
        Restart();
    }

    private void Restart()
    {
        StopRoutines();
        if (IsRunning) StartRoutine(Play());
        // The stones of an earlier demonstration would stay where the pits were before the board turned.
        else PlaceStones([]);
    }

    private IEnumerator Play()
    {
        if (!Scenes.TryGetValue(Board, out var scene)) yield break;
        var pointer = Stage.Input.Pointer;
        var unattendedRuns = 0;
        while (true)
        {
            var pointerPosition = pointer.Position;
            PlaceStones(scene.Stones);
            yield return Wait.Seconds(.9f);
            foreach (var (step, pit, pause) in scene.Steps)
            {
                yield return Demonstrate(step, pit);
                if (pause > 0) yield return Wait.Seconds(pause);
            }
            yield return Wait.Seconds(1.6f);
            IsSilent = true;
            unattendedRuns++;
            while (unattendedRuns >= MaxUnattendedRuns && pointer.Position == pointerPosition) yield return null;
            if (pointer.Position != pointerPosition) unattendedRuns = 0;
        }
    }

    private IEnumerator Demonstrate(Step step, int pit)
    {
        switch (step)
        {
            case Step.Shine: Light(pit, Palette.Sun); break;
            case Step.Warn: Light(pit, Palette.Opponent); break;
            case Step.Sow: yield return Sow(pit); break;
            case Step.Swap: yield return Swap(pit); break;
            case Step.Push: yield return Push(pit); break;
            case Step.Capture: yield return MoveToStore(pit); break;
            case Step.TakeOne: yield return MoveLastStone(pit, Store); break;
            // On the opponent's side, stones move up, to the pit with the next lower index.
            case Step.Advance: yield return MoveLastStone(pit, pit - 1); break;
            case Step.Burn: yield return Burn(pit); break;
        }
    }

    private void PlaceStones(int[] counts)
    {
        foreach (var pile in _piles) pile.Clear();
        foreach (var stone in _stones.Children.ToArray()) stone.DestroyNow();
        var colourIndex = 0;
        for (var pit = 0; pit < counts.Length; pit++)
            for (var i = 0; i < counts[pit]; i++)
            {
                var stone = new Stagenode("Stone", Rect.Around(GetPlace(pit, i), new(StoneSize)))
                {
                    new Picture(StoneArt.Glass[colourIndex % StoneArt.Glass.Length]),
                };
                colourIndex++;
                _stones.Add(stone);
                _piles[pit].Add(stone);
            }
    }

    /// <param name="index">The number of stones that were in the pit before this one.</param>
    private Vector2 GetPlace(int pit, int index) => BoardPose.Current.Turn(Positions[pit] + StoneOffsets[index % StoneOffsets.Length]);

    private void Light(int pit, Color color)
    {
        _lights[pit].Node.Get<Picture>()!.Color = color with { A = 0 };
        _lights[pit].Play();
    }

    private IEnumerator Highlight(int pit)
    {
        Light(pit, Palette.Sun);
        yield return Wait.Seconds(.5f);
    }

    /// <summary>Drops one stone into each of the next pits. Any stones left over go into the store.</summary>
    private IEnumerator Sow(int pit)
    {
        yield return Highlight(pit);
        Stagenode[] stones = [.. _piles[pit]];
        _piles[pit].Clear();
        for (var i = 0; i < stones.Length; i++) yield return Hop(stones[i], Math.Min(pit + 1 + i, Store));
    }

    /// <summary>Swaps the stones with those in the opposite pit.</summary>
    private IEnumerator Swap(int pit)
    {
        yield return Highlight(pit);
        var oppositePit = pit + Store + 1;
        (_piles[pit], _piles[oppositePit]) = (_piles[oppositePit], _piles[pit]);
        yield return Settle(pit, oppositePit);
    }

    /// <summary>Moves the stones to the pit before this one.</summary>
    private IEnumerator Push(int pit)
    {
        yield return Highlight(pit);
        _piles[pit - 1].AddRange(_piles[pit]);
        _piles[pit].Clear();
        yield return Settle(pit - 1);
    }

    private IEnumerator MoveLastStone(int pit, int target)
    {
        var stone = _piles[pit][^1];
        _piles[pit].Remove(stone);
        yield return Hop(stone, target);
    }

    private IEnumerator MoveToStore(int pit)
    {
        Stagenode[] stones = [.. _piles[pit]];
        _piles[pit].Clear();
        foreach (var stone in stones) yield return Hop(stone, Store);
    }

    /// <summary>Moves all stones at the same time to the pits that now contain them.</summary>
    private IEnumerator Settle(params int[] pits)
    {
        var flights = pits.SelectMany(pit => _piles[pit].Select((stone, i) => (
            Stone: stone, From: stone.AnchoredPosition, To: GetPlace(pit, i)))).ToArray();
        for (var time = 0f; time < SettleSeconds; time += Stage.Clock.Delta)
        {
            foreach (var (stone, from, to) in flights) stone.AnchoredPosition = Vector2.Lerp(from, to, Curve.Settle.Evaluate(time / SettleSeconds));
            yield return null;
        }
        foreach (var (stone, _, to) in flights) stone.AnchoredPosition = to;
        if (!IsSilent) _hop.Play();
    }

    private IEnumerator Burn(int pit)
    {
        for (var time = 0f; time < SettleSeconds; time += Stage.Clock.Delta)
        {
            foreach (var stone in _piles[pit]) stone.Scale = new(1 - time / SettleSeconds);
            yield return null;
        }
        foreach (var stone in _piles[pit]) stone.DestroyNow();
        _piles[pit].Clear();
    }

    private IEnumerator Hop(Stagenode stone, int pit)
    {
        var from = stone.AnchoredPosition;
        var to = GetPlace(pit, _piles[pit].Count);
        _piles[pit].Add(stone);
        // Draw the flying stone in front of the others.
        stone.SiblingIndex = _stones.Children.Count - 1;
        for (var time = 0f; time < HopSeconds; time += Stage.Clock.Delta)
        {
            var progress = time / HopSeconds;
            // A parabola that reaches the hop's height halfway.
            var height = 4 * HopHeight * progress * (1 - progress);
            stone.AnchoredPosition = Vector2.Lerp(from, to, progress) + new Vector2(0, height);
            yield return null;
        }
        stone.AnchoredPosition = to;
        if (!IsSilent) _hop.Play();
    }
}
