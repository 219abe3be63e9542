using System.Numerics;
using Stagix;
using Varnolo.Art;
using Varnolo.Match.Session.Flow;
using Varnolo.Sound;
using Varnolo.Ui.Widgets.Touchables;

namespace Varnolo.Ui.Map;

/// <summary>
/// The map after a win: the stars pop and fly away, the road lights up dot by dot, the face hops on, the next stone and
/// its button spring up. All that is true already; this only tells how it came about, and any touch ends the tale.
/// </summary>
public sealed class ComingHome(MapDisplay map) : Graphic
{
    /// <summary>Something new on a won stone: a star, or the emblem of who was better than three.</summary>
    /// <param name="Place">On the stone.</param>
    /// <param name="Pop">How large it is for a moment.</param>
    private readonly record struct Honour(Sprite Sprite, Rect Place, float Pop);

    /// <param name="From">The level that was won, or its chest: the road leads on from there.</param>
    /// <param name="LeadsOn">False when an old level was played again.</param>
    private sealed record Tale(NextThing From, int StarsBefore, Honour[] Honours, bool LeadsOn, NextThing Next)
    {
        public int Level => From.Level;

        public bool OpensLevel => LeadsOn && !Next.IsChest;

        /// <summary>When the road begins to light up.</summary>
        public float Departure => Honours.Length > 0 ? FirstFlight : .1f;

        public float End => LeadsOn ? Departure + ButtonAt + SpringSeconds : FirstFlight + 2 * FlightGap + FlightSeconds;
    }

    private const float FirstPop = .05f, PopGap = .08f, PopSeconds = .26f, FirstFlight = .35f, FlightGap = .1f, FlightSeconds = .6f;
    private const int Sparks = 6, Dust = 10;

    // Counted from the departure.
    private const float RoadSeconds = .6f, HopAt = .4f, HopSeconds = .5f, LandAt = HopAt + HopSeconds, StoneAt = .85f, ButtonAt = LockDisplay.SecondsToUnlock, SpringSeconds = .35f;

    // Counted from the landing.
    private const float SquashSeconds = .12f, DipSeconds = .26f, DustSeconds = .4f, Dip = 10;

    /// <summary>Out to its largest, and back to its own size, as shares of the largest.</summary>
    private static readonly Curve Pop = new(new(0, 0, 5, 5), new(.45f, 1), new(1, 0));

    private Tale? _tale;
    private float _time;
    private double _begun;

    /// <summary>Where each star flies to, in the world, and what is told when it arrives there.</summary>
    public IReadOnlyList<(Func<Vector2> Place, Action? Arrived)> StarGoals { get; set; } = [(static () => new Vector2(224, 880) / Canvas.PixelsPerUnit, null)];

    /// <summary>All has been told, or a touch has ended it.</summary>
    public Action<bool>? Told { get; set; }

    public bool IsTelling => _tale != null;

    /// <summary>Waits with the first picture until the map has come.</summary>
    public bool IsWaiting { get; set; }

    /// <summary>Tells of a won level. The nodes follow the saved progress already.</summary>
    public void Play(LevelOutcome outcome) =>
        Begin(new(new(outcome.Level, false), outcome.StarsBefore, [.. FindHonours(outcome)], outcome.IsNextLevelUnlocked, NextThing.Of(map.References.Progress)));

    /// <summary>Tells of the way from an opened chest to the next level.</summary>
    public void PlayFromChest(int bossLevel) => Begin(new(new(bossLevel, true), 0, [], true, NextThing.Of(map.References.Progress)));

    /// <summary>Shows how everything is.</summary>
    public void Finish() => Finish(isTouched: false);

    private void Finish(bool isTouched)
    {
        if (_tale is not { } tale) return;
        for (var i = 0; i < tale.Honours.Length; i++)
            if (_time < FirstFlight + FlightGap * i + FlightSeconds) TellArrived();
        _tale = null;
        Land(-1);
        map.ShowPresent();
        if (tale.LeadsOn) Told?.Invoke(isTouched);
    }

    private void TellArrived()
    {
        foreach (var (_, arrived) in StarGoals) arrived?.Invoke();
    }

    protected override void OnDisable() => Finish();

    protected override void Update()
    {
        if (_tale is not { } tale) return;
        if (Stage.Input.Pointer.PressTime > _begun)
        {
            Finish(isTouched: true);
            return;
        }
        var before = _time;
        if (!IsWaiting) _time += Stage.Clock.UnscaledDelta;
        Pass(tale, before, _time);
        if (_time >= tale.End) Finish();
        else Pose(tale, _time);
    }

    /// <summary>Only what flies: everything else is the map's own.</summary>
    protected override void Draw(DrawList list)
    {
        if (_tale is not { } tale) return;
        Vector2[] goals = [.. StarGoals.Select(goal => Node.ToLocal(goal.Place()))];
        for (var i = 0; i < tale.Honours.Length; i++)
        {
            var honour = tale.Honours[i];
            var home = Node.ToLocal(map.WorldOf(MapPlaces.IslandOf(tale.Level) + (MapPlaces.IsBoss(tale.Level) ? MapPlaces.BossOffset - new Vector2(0, 11) : default) + honour.Place.Center));
            var since = _time - FirstPop - PopGap * i;
            if (since >= 0) DrawPop(list, honour, home, since / PopSeconds);

            var way = (_time - FirstFlight - FlightGap * i) / FlightSeconds;
            if (way is <= 0 or >= 1) continue;
            // It swings out to the side, grows, and is small again when it slips behind the counter.
            var eased = way * way * (3 - 2 * way);
            var bend = new Vector2(180 - 60 * i, 40) * MathF.Sin(way * MathF.PI);
            foreach (var goal in goals) list.Sprite(honour.Sprite, new(72, 72), Vector2.Lerp(home, goal, eased) + bend, 360 * way, new(.6f + .6f * MathF.Sin(way * MathF.PI)), Color.White);
        }
        if (tale.LeadsOn) DrawDust(list, (_time - tale.Departure - LandAt) / DustSeconds, Node.ToLocal(map.WorldOf(MapPlaces.FaceOf(tale.Next) - new Vector2(0, 62))));
    }

    private static IEnumerable<Honour> FindHonours(LevelOutcome outcome)
    {
        if (outcome.Stars <= outcome.StarsBefore) yield break;
        if (outcome.Stars > 3) yield return new(LevelArt.Emblem(outcome.Stars), LevelArt.EmblemPlace, 136);
        else for (var star = outcome.StarsBefore; star < outcome.Stars; star++) yield return new(TreasureArt.Star, LevelArt.StarPlace(star), 96);
    }

    private static void DrawPop(DrawList list, in Honour honour, Vector2 home, float share)
    {
        // It is painted at its largest and scaled down, until it rests as sharp as the stone.
        var size = honour.Place.Width;
        if (share >= 1) list.Sprite(honour.Sprite, honour.Place.Size, home, 0, Vector2.One, Color.White);
        else list.Sprite(honour.Sprite, new(honour.Pop), home, 0, new((share < .45f ? Pop.Evaluate(share) : float.Lerp(size / honour.Pop, 1, Pop.Evaluate(share)))), Color.White);
        if (share is < .2f or >= 1.6f) return;
        var away = (share - .2f) / 1.4f;
        for (var i = 0; i < Sparks; i++)
            list.Sprite(EffectArt.Spark, new(36), home + Around((i + .5f) / Sparks) * honour.Pop * (.4f + .6f * (1 - (1 - away) * (1 - away))), 60 * away, new(1 - away * .7f), (Color)Palette.Sun with { A = 1 - away * away });
    }

    private static void DrawDust(DrawList list, float share, Vector2 foot)
    {
        if (share is <= 0 or >= 1) return;
        var spread = 1 - (1 - share) * (1 - share);
        for (var i = 0; i < Dust; i++)
            list.Sprite(EffectArt.Puff, new(34), foot + Around(i / (float)Dust) * new Vector2(36 + 46 * spread, 8 + 12 * spread), 0, new(.6f + .4f * spread), (Color)Palette.Cream with { A = .8f * (1 - share) });
    }

    private static Vector2 Around(float turn) => new(MathF.Cos(turn * MathF.Tau), MathF.Sin(turn * MathF.Tau));

    private void Begin(Tale tale)
    {
        Finish();
        if (!tale.LeadsOn && tale.Honours.Length == 0) return;
        (_tale, _time, _begun) = (tale, 0, Stage.Clock.Time);
        Pose(tale, 0);
        if (tale.OpensLevel) map.Mark.Lock.SetLocked(true);
        if (tale.LeadsOn) map.SmoothScrollToCurrentMapNode(delay: tale.Departure + HopAt);
    }

    private void Pose(Tale tale, float time)
    {
        if (!tale.From.IsChest) map.NodeOn(tale.Level)?.Graphics.Past = (NodeLook.Completed, tale.StarsBefore);
        if (!tale.LeadsOn) return;
        var since = time - tale.Departure;
        var stone = Spring(since - StoneAt);
        if (!tale.Next.IsChest)
        {
            map.NodeOn(tale.Next.Level)?.Graphics.Past = stone > 0 ? null : (NodeLook.Locked, 0);
            map.Pool.Light(stone > 0 ? new(tale.Next.Level) : new(tale.Next.Level, Math.Clamp(since / RoadSeconds, 0, .99f)));
        }
        map.Mark.Appear(stone, Spring(since - ButtonAt));

        var hop = Math.Clamp((since - HopAt) / HopSeconds, 0, 1);
        var (from, to) = (MapPlaces.FaceOf(tale.From), MapPlaces.FaceOf(tale.Next));
        map.Face.AnchoredPosition = Vector2.Lerp(from, to, hop * hop * (3 - 2 * hop)) + new Vector2(0, 150 * MathF.Sin(hop * MathF.PI));
        Land(since - LandAt);
    }

    /// <summary>The face is pressed flat on its feet for a moment, and the island gives way.</summary>
    /// <param name="since">Below 0 before the landing.</param>
    private void Land(float since)
    {
        var squash = since <= 0 || since >= SquashSeconds ? 0 : MathF.Sin(since / SquashSeconds * MathF.PI);
        (map.Face.Scale, map.Face.DrawOffset) = (new(1 + .15f * squash, 1 - .15f * squash), new Vector2(0, -.075f * squash * map.Face.Size.Y) / Canvas.PixelsPerUnit);
        map.Dip(since <= 0 || since >= DipSeconds ? 0 : Dip * MathF.Sin(since / DipSeconds * MathF.PI));
    }

    private static float Spring(float since) => since <= 0 ? 0 : Curve.Settle.Evaluate(since / SpringSeconds);

    private void Pass(Tale tale, float before, float now)
    {
        for (var i = 0; i < tale.Honours.Length; i++)
        {
            if (Passes(FirstPop + PopGap * i)) Play(UiSounds.Reward, Notes.Climb(i + tale.StarsBefore));
            if (!Passes(FirstFlight + FlightGap * i + FlightSeconds)) continue;
            TellArrived();
            Play(UiSounds.Count, Notes.Climb(i));
        }
        if (!tale.LeadsOn) return;
        for (var dot = 0; dot < 5; dot++)
            if (!tale.Next.IsChest && Passes(tale.Departure + RoadSeconds * dot / 5)) Play(UiSounds.Count, Notes.Climb(dot));
        if (tale.OpensLevel && Passes(tale.Departure)) map.Mark.Lock.Unlock();
        if (Passes(tale.Departure + LandAt)) Play(UiSounds.Tab, 1);
        if (Passes(tale.Departure + StoneAt)) Play(UiSounds.Reached, 1);

        bool Passes(float moment) => before < moment && now >= moment;

        static void Play(AudioClip clip, float pitch) => new Noise(clip) { Pitch = pitch }.Play();
    }
}
