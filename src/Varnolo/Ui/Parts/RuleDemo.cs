using System.Collections;
using System.Numerics;
using Stagix;
using Varnolo.Art;
using Varnolo.Match.Engine;
using Varnolo.Sound;

namespace Varnolo.Ui.Parts;

/// <summary>A small board on which a rule or a boost plays itself, over and over. The left pits are the player's and lead down into the store.</summary>
internal sealed class RuleDemo : Stagelet
{
    private const int Store = 3, Pits = 3;
    private const float HopSeconds = .24f, SettleSeconds = .45f, StoneSize = 50;

    public static readonly Vector2 Size = new(392, 528);

    /// <summary>Pits of the player from the top, the store, the pits across.</summary>
    private static readonly Vector2[] Places = [new(-88, 176), new(-88, 52), new(-88, -72), new(0, -198), new(88, 176), new(88, 52), new(88, -72)];

    private static readonly Vector2[] Heap = [new(0, 2), new(-30, 14), new(28, 16), new(-26, -18), new(30, -16), new(4, 30), new(58, 4), new(-58, -2), new(84, -14), new(-84, 12), new(112, 8), new(-112, -8)];

    private static readonly Clip Shine = new(new(ClipProperty.Opacity, new(new(0, 0), new(.15f, 1), new(.5f, 1), new(.9f, 0))), new(ClipProperty.Scale, Curve.Between(.96f, 1.04f, .9f)));

    private readonly Noise _hop = new(BoardSounds.StoneLanding, .006f);
    private readonly Stagenode _stones = new("Stones");
    private readonly List<Stagenode>[] _piles = [.. Places.Select(static _ => new List<Stagenode>())];
    private readonly ClipPlayer[] _lights = [.. Places.Select(static _ => new ClipPlayer(Shine))];

    /// <summary>The key of the rule, or the type of the boost.</summary>
    public string Rule { get; set; } = "";

    /// <summary>Only the first turn is heard.</summary>
    private bool IsSilent { get; set; }

    public static bool CanPlay(string? rule) => rule is "Sow" or "ExtraTurn" or "Capture";

    protected override void Awake()
    {
        Node.Add(new Stagenode("Board") { new Picture(BoardLook.Wood.Slab) }.Fill());
        for (var i = 0; i < Places.Length; i++)
        {
            var size = i == Store ? new Vector2(340, 112) : new(152, 108);
            Node.Add(new Stagenode("Pit", Rect.Around(Places[i], size)) { new Picture(BoardLook.Wood.Hollow), new Stagenode("Light") { new Picture(HaloArt.Edge) { Color = ((Color)Palette.Sun) with { A = 0 } }, _lights[i] }.Fill() });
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
        while (true)
        {
            switch (Rule)
            {
                case "Sow":
                    Lay(4, 1, 1, 3, 2, 1, 3);
                    yield return Wait.Seconds(.9f);
                    yield return Sow(0);
                    break;
                case "Capture":
                    Lay(1, 0, 2, 2, 2, 4, 1);
                    yield return Wait.Seconds(.9f);
                    yield return Sow(0);
                    yield return Wait.Seconds(.3f);
                    _lights[1].Play();
                    _lights[5].Play();
                    yield return Wait.Seconds(.45f);
                    yield return Bring(1);
                    yield return Bring(5);
                    _lights[Store].Play();
                    break;
                case BoostType.Swap:
                    Lay(2, 1, 3, 4, 1, 5, 2);
                    yield return Wait.Seconds(.9f);
                    yield return Choose(1);
                    (_piles[1], _piles[5]) = (_piles[5], _piles[1]);
                    yield return Settle(1, 5);
                    break;
                case BoostType.BackOne:
                    Lay(1, 4, 2, 3, 2, 2, 3);
                    yield return Wait.Seconds(.9f);
                    yield return Choose(1);
                    _piles[0].AddRange(_piles[1]);
                    _piles[1].Clear();
                    yield return Settle(0);
                    break;
                case BoostType.Incinerate:
                    Lay(2, 1, 3, 4, 2, 6, 1);
                    yield return Wait.Seconds(.9f);
                    yield return Choose(5);
                    yield return Burn(5);
                    break;
                case BoostType.TakeOne:
                    Lay(2, 3, 1, 4, 1, 4, 2);
                    yield return Wait.Seconds(.9f);
                    yield return Choose(5);
                    var taken = _piles[5][^1];
                    _piles[5].Remove(taken);
                    yield return Hop(taken, Store);
                    _lights[Store].Play();
                    break;
                default:
                    Lay(1, 2, 0, 3, 2, 1, 3);
                    yield return Wait.Seconds(.9f);
                    yield return Sow(1);
                    _lights[Store].Play();
                    yield return Wait.Seconds(.9f);
                    yield return Sow(2);
                    _lights[Store].Play();
                    break;
            }
            yield return Wait.Seconds(1.6f);
            IsSilent = true;
        }
    }

    private void Lay(params ReadOnlySpan<int> counts)
    {
        foreach (var pile in _piles) pile.Clear();
        foreach (var stone in _stones.Children.ToArray()) stone.DestroyNow();
        var colour = 0;
        for (var pit = 0; pit < counts.Length; pit++)
            for (var i = 0; i < counts[pit]; i++)
            {
                var stone = new Stagenode("Stone", Rect.Around(Places[pit] + Heap[i], new(StoneSize))) { new Picture(StoneArt.Glass[colour++ % StoneArt.Glass.Length]) };
                _stones.Add(stone);
                _piles[pit].Add(stone);
            }
    }

    private IEnumerator Choose(int pit)
    {
        _lights[pit].Play();
        yield return Wait.Seconds(.5f);
    }

    /// <summary>One stone into each of the next places.</summary>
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

    /// <summary>All stones fly at once to the pits to which they belong now.</summary>
    private IEnumerator Settle(params int[] pits)
    {
        var flights = pits.SelectMany(pit => _piles[pit].Select((stone, i) => (Stone: stone, From: stone.AnchoredPosition, To: Places[pit] + Heap[i % Heap.Length]))).ToArray();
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
        var (from, to) = (stone.AnchoredPosition, Places[pit] + Heap[_piles[pit].Count % Heap.Length]);
        _piles[pit].Add(stone);
        // What flies is above what lies.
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
