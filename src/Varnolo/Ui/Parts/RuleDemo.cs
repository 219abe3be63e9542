using System.Collections;
using System.Numerics;
using Stagix;
using Varnolo.Art;
using Varnolo.Players.Powerups;
using Varnolo.Sound;

namespace Varnolo.Ui.Parts;

/// <summary>A small board that demonstrates a rule or boost in a loop. The left pits are the player's and lead to the store.</summary>
internal sealed class RuleDemo : Stagelet
{
    private const int Store = 3, Pits = 3;
    private const float HopSeconds = .24f, SettleSeconds = .45f, StoneSize = 50;

    public static readonly Vector2 Size = new(392, 528);

    /// <summary>The player's pits from the top, the store, then the opposite pits.</summary>
    private static readonly Vector2[] Places = [new(-88, 176), new(-88, 52), new(-88, -72), new(0, -198), new(88, 176), new(88, 52), new(88, -72)];

    private static readonly Vector2[] Heap =
    [
        new(0, 2), new(-30, 14), new(28, 16), new(-26, -18), new(30, -16), new(4, 30), new(58, 4), new(-58, -2), new(84, -14), new(-84, 12), new(112, 8),
        new(-112, -8),
    ];

    private static readonly Clip Shine = new(
        new(ClipProperty.Opacity, new(new(0, 0), new(.15f, 1), new(.5f, 1), new(.9f, 0))), new(ClipProperty.Scale, Curve.Between(.96f, 1.04f, .9f)));

    private enum Deed { Sow, Shine, Warn, Pause, Bring, Lose, Swap, Push, Burn, Take, Step }

    /// <summary>The stones in each place, then the steps to play, each with its place. A pause has tenths of a second instead.</summary>
    private sealed record Scene(string Stones, params (Deed Deed, int Pit)[] Deeds);

    private static readonly Dictionary<string, Scene> Plays = new()
    {
        ["slide_sow"] = new("3110213", (Deed.Sow, 0), (Deed.Shine, Store)),
        ["slide_sow_home"] = new("1213421", (Deed.Sow, 2), (Deed.Shine, Store), (Deed.Pause, 12), (Deed.Shine, Store)),
        ["slide_extra_turn"] = new("1213213", (Deed.Sow, 2), (Deed.Shine, Store), (Deed.Pause, 9), (Deed.Sow, 1), (Deed.Shine, Store)),
        ["slide_extra_turn_count"] = new(
            "3022132", (Deed.Shine, 1), (Deed.Pause, 4), (Deed.Shine, 2), (Deed.Pause, 4), (Deed.Shine, Store), (Deed.Pause, 9), (Deed.Sow, 0),
            (Deed.Shine, Store)),
        ["slide_capture"] = new(
            "1022241", (Deed.Sow, 0), (Deed.Pause, 3), (Deed.Shine, 1), (Deed.Shine, 5), (Deed.Pause, 5), (Deed.Bring, 1), (Deed.Bring, 5),
            (Deed.Shine, Store)),
        ["slide_capture_threat"] = new(
            "1522201", (Deed.Step, 6), (Deed.Pause, 3), (Deed.Warn, 5), (Deed.Warn, 1), (Deed.Pause, 5), (Deed.Lose, 1), (Deed.Lose, 5)),
        ["slide_empty_side"] = new(
            "0015102", (Deed.Sow, 2), (Deed.Pause, 3), (Deed.Warn, 0), (Deed.Warn, 1), (Deed.Warn, 2), (Deed.Pause, 9), (Deed.Shine, Store)),
        ["slide_take_one"] = new("1123142", (Deed.Take, 2), (Deed.Shine, Store), (Deed.Pause, 7), (Deed.Sow, 2), (Deed.Shine, Store)),
        ["slide_incinerate"] = new("2134261", (Deed.Burn, 5)),
        ["slide_swap"] = new("2134152", (Deed.Swap, 1)),
        ["slide_back_one"] = new("1023223", (Deed.Push, 2), (Deed.Pause, 7), (Deed.Sow, 1), (Deed.Shine, Store)),
    };

    private readonly Noise _hop = new(BoardSounds.StoneLanding, Noise.Slight);
    private readonly Stagenode _stones = new("Stones");
    private readonly List<Stagenode>[] _piles = [.. Places.Select(static _ => new List<Stagenode>())];
    private readonly ClipPlayer[] _lights = [.. Places.Select(static _ => new ClipPlayer(Shine))];

    /// <summary>The name by which slides refer to the demonstration.</summary>
    public string Board { get; set; } = "";

    /// <summary>Only the first round has sound.</summary>
    private bool IsSilent { get; set; }

    /// <summary>Returns a row for a popup's body that demonstrates a boost or perk.</summary>
    public static Stagenode RowOf(BoostKind kind) =>
        new("Play", Rect.Around(0, 0, Widgets.PopupFrame.ContentWidth, Size.Y + 56))
        {
            new Stagenode("Board", Rect.Around(new(0, 16), Size)) { new RuleDemo { Board = kind.Demo } },
        };

    protected override void Awake()
    {
        Node.Add(new Stagenode("Board") { new Picture(BoardLook.Wood.Slab) }.Fill());
        for (var i = 0; i < Places.Length; i++)
        {
            var size = i == Store ? new Vector2(340, 112) : new(152, 108);
            Node.Add(new Stagenode("Pit", Rect.Around(Places[i], size))
            {
                new Picture(BoardLook.Wood.Hollow),
                new Stagenode("Light") { new Picture(HaloArt.Edge) { Color = ((Color)Palette.Sun) with { A = 0 } }, _lights[i] }.Fill(),
            });
        }
        Node.Add(_stones);
    }

    protected override void OnEnable()
    {
        IsSilent = false;
        StartRoutine(Play());
    }

    private IEnumerator Play()
    {
        if (!Plays.TryGetValue(Board, out var play)) yield break;
        while (true)
        {
            Lay(play.Stones);
            yield return Wait.Seconds(.9f);
            foreach (var (deed, pit) in play.Deeds)
                switch (deed)
                {
                    case Deed.Sow: yield return Sow(pit); break;
                    case Deed.Shine: Light(pit, Palette.Sun); break;
                    case Deed.Warn: Light(pit, Palette.Opponent); break;
                    case Deed.Pause: yield return Wait.Seconds(pit / 10f); break;
                    case Deed.Bring: yield return Bring(pit); break;
                    case Deed.Lose: yield return Burn(pit); break;
                    case Deed.Swap:
                        yield return Choose(pit);
                        var across = pit + Store + 1;
                        (_piles[pit], _piles[across]) = (_piles[across], _piles[pit]);
                        yield return Settle(pit, across);
                        break;
                    case Deed.Push:
                        yield return Choose(pit);
                        _piles[pit - 1].AddRange(_piles[pit]);
                        _piles[pit].Clear();
                        yield return Settle(pit - 1);
                        break;
                    case Deed.Burn:
                        yield return Choose(pit);
                        yield return Burn(pit);
                        break;
                    case Deed.Take:
                        yield return Choose(pit);
                        var taken = _piles[pit][^1];
                        _piles[pit].Remove(taken);
                        yield return Hop(taken, Store);
                        break;
                    case Deed.Step:
                        // On the opposite side, stones move up.
                        var stone = _piles[pit][^1];
                        _piles[pit].Remove(stone);
                        yield return Hop(stone, pit - 1);
                        break;
                }
            yield return Wait.Seconds(1.6f);
            IsSilent = true;
        }
    }

    private void Lay(string counts)
    {
        foreach (var pile in _piles) pile.Clear();
        foreach (var stone in _stones.Children.ToArray()) stone.DestroyNow();
        var colour = 0;
        for (var pit = 0; pit < counts.Length; pit++)
            for (var i = 0; i < counts[pit] - '0'; i++)
            {
                var stone = new Stagenode("Stone", Rect.Around(Places[pit] + Heap[i], new(StoneSize)))
                {
                    new Picture(StoneArt.Glass[colour++ % StoneArt.Glass.Length]),
                };
                _stones.Add(stone);
                _piles[pit].Add(stone);
            }
    }

    private void Light(int pit, Color color)
    {
        _lights[pit].Node.Get<Picture>()!.Color = color with { A = 0 };
        _lights[pit].Play();
    }

    private IEnumerator Choose(int pit)
    {
        Light(pit, Palette.Sun);
        yield return Wait.Seconds(.5f);
    }

    /// <summary>Drops one stone into each of the next places.</summary>
    private IEnumerator Sow(int pit)
    {
        yield return Choose(pit);
        Stagenode[] stones = [.. _piles[pit]];
        _piles[pit].Clear();
        for (var i = 0; i < stones.Length; i++) yield return Hop(stones[i], Math.Min(pit + 1 + i, Pits));
    }

    private IEnumerator Bring(int pit)
    {
        Stagenode[] stones = [.. _piles[pit]];
        _piles[pit].Clear();
        foreach (var stone in stones) yield return Hop(stone, Store);
    }

    /// <summary>Moves all stones at once to the pits where they belong now.</summary>
    private IEnumerator Settle(params int[] pits)
    {
        var flights = pits.SelectMany(pit => _piles[pit].Select((stone, i) => (
            Stone: stone, From: stone.AnchoredPosition, To: Places[pit] + Heap[i % Heap.Length]))).ToArray();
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
        var to = Places[pit] + Heap[_piles[pit].Count % Heap.Length];
        _piles[pit].Add(stone);
        // A flying stone is in front of the others.
        stone.SiblingIndex = _stones.Children.Count - 1;
        for (var time = 0f; time < HopSeconds; time += Stage.Clock.Delta)
        {
            var way = time / HopSeconds;
            stone.AnchoredPosition = Vector2.Lerp(from, to, way) + new Vector2(0, 4 * 34 * way * (1 - way));
            yield return null;
        }
        stone.AnchoredPosition = to;
        if (!IsSilent) _hop.Play();
    }
}
