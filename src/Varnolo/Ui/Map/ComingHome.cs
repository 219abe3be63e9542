using System.Numerics;
using Stagix;
using Varnolo.Art;
using Varnolo.Match.Session.Flow;
using Varnolo.Sound;

namespace Varnolo.Ui.Map;

/// <summary>
/// The map after a win: the stars pop and fly away, the road lights up dot by dot, the face hops on, the next stone and
/// its button spring up. All that is true already; this only tells how it came about, and any touch ends the tale.
/// </summary>
public sealed class ComingHome(MapDisplay map) : Graphic
{
    /// <param name="From">The level that was won, or its chest: the road leads on from there.</param>
    /// <param name="LeadsOn">False when an old level was played again.</param>
    private sealed record Tale(NextThing From, int Stars, int StarsBefore, bool LeadsOn, NextThing Next)
    {
        public int Level => From.Level;

        public int NewStars => Math.Clamp(Math.Min(Stars, 3) - StarsBefore, 0, 3);

        /// <summary>When the road begins to light up.</summary>
        public float Departure => NewStars > 0 ? .6f : .1f;

        public float End => LeadsOn ? Departure + 1.4f : FirstFlight + 2 * FlightGap + FlightSeconds;
    }

    private const float FirstPop = .12f, PopGap = .13f, PopSeconds = .3f, FirstFlight = .6f, FlightGap = .1f, FlightSeconds = .6f;

    // Counted from the departure.
    private const float RoadSeconds = .6f, HopAt = .4f, HopSeconds = .5f, StoneAt = .85f, ButtonAt = 1.05f, SpringSeconds = .35f;

    private Tale? _tale;
    private float _time;
    private double _begun;

    /// <summary>Where stars fly to, in the world.</summary>
    public Func<Vector2> StarGoal { get; set; } = static () => new Vector2(224, 880) / Canvas.PixelsPerUnit;

    /// <summary>One star has arrived there.</summary>
    public Action? StarArrived { get; set; }

    /// <summary>All has been told, or a touch has ended it.</summary>
    public Action<bool>? Told { get; set; }

    /// <summary>Waits with the first picture until the map has come.</summary>
    public bool IsWaiting { get; set; }

    /// <summary>Tells of a won level. The nodes follow the saved progress already.</summary>
    public void Play(LevelOutcome outcome) =>
        Begin(new(new(outcome.Level, false), outcome.Stars, outcome.StarsBefore, outcome.IsNextLevelUnlocked, NextThing.Of(map.References.Progress)));

    /// <summary>Tells of the way from an opened chest to the next level.</summary>
    public void PlayFromChest(int bossLevel) => Begin(new(new(bossLevel, true), 0, 0, true, NextThing.Of(map.References.Progress)));

    /// <summary>Shows how everything is.</summary>
    public void Finish() => Finish(isTouched: false);

    private void Finish(bool isTouched)
    {
        if (_tale is not { } tale) return;
        for (var star = 0; star < tale.NewStars; star++)
            if (_time < FirstFlight + FlightGap * star + FlightSeconds) StarArrived?.Invoke();
        _tale = null;
        map.ShowPresent();
        if (tale.LeadsOn) Told?.Invoke(isTouched);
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
        Sound(tale, before, _time);
        if (_time >= tale.End) Finish();
        else Pose(tale, _time);
    }

    /// <summary>Only the stars: everything else is the map's own.</summary>
    protected override void Draw(DrawList list)
    {
        if (_tale is not { } tale) return;
        var goal = Node.ToLocal(StarGoal());
        for (var i = 0; i < tale.NewStars; i++)
        {
            var pop = Curve.Settle.Evaluate((_time - FirstPop - PopGap * i) / PopSeconds);
            var place = LevelArt.StarPlace(i + tale.StarsBefore);
            var home = Node.ToLocal(map.WorldOf(MapPlaces.IslandOf(tale.Level) + (MapPlaces.IsBoss(tale.Level) ? MapPlaces.BossOffset - new Vector2(0, 11) : default) + place.Center));
            if (pop > 0 && _time >= FirstPop + PopGap * i) list.Sprite(TreasureArt.Star, place.Size, home, 0, new(pop), Color.White);

            var way = (_time - FirstFlight - FlightGap * i) / FlightSeconds;
            if (way is <= 0 or >= 1) continue;
            // It swings out to the side, grows, and is small again when it slips behind the counter.
            var eased = way * way * (3 - 2 * way);
            var bend = new Vector2(180 - 60 * i, 40) * MathF.Sin(way * MathF.PI);
            list.Sprite(TreasureArt.Star, new(72, 72), Vector2.Lerp(home, goal, eased) + bend, 360 * way, new(.6f + .6f * MathF.Sin(way * MathF.PI)), Color.White);
        }
    }

    private void Begin(Tale tale)
    {
        Finish();
        if (!tale.LeadsOn && tale.NewStars == 0) return;
        (_tale, _time, _begun) = (tale, 0, Stage.Clock.Time);
        Pose(tale, 0);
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
    }

    private static float Spring(float since) => since <= 0 ? 0 : Curve.Settle.Evaluate(since / SpringSeconds);

    private void Sound(Tale tale, float before, float now)
    {
        for (var i = 0; i < tale.NewStars; i++)
        {
            if (Passes(FirstPop + PopGap * i)) Play(UiSounds.Reward, Notes.Climb(i + tale.StarsBefore));
            if (!Passes(FirstFlight + FlightGap * i + FlightSeconds)) continue;
            StarArrived?.Invoke();
            Play(UiSounds.Count, Notes.Climb(i));
        }
        if (!tale.LeadsOn) return;
        for (var dot = 0; dot < 5; dot++)
            if (!tale.Next.IsChest && Passes(tale.Departure + RoadSeconds * dot / 5)) Play(UiSounds.Count, Notes.Climb(dot));
        if (Passes(tale.Departure + HopAt + HopSeconds)) Play(UiSounds.Tab, 1);
        if (Passes(tale.Departure + StoneAt)) Play(UiSounds.Reached, 1);

        bool Passes(float moment) => before < moment && now >= moment;

        static void Play(AudioClip clip, float pitch) => new Noise(clip) { Pitch = pitch }.Play();
    }
}
