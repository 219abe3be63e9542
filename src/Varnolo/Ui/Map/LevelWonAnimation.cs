using System.Numerics;
using Stagix;
using Varnolo.Art;
using Varnolo.Match.Session.Flow;
using Varnolo.Players.Profiles;
using Varnolo.Sound;
using Varnolo.Ui.Results.Stars;
using Varnolo.Ui.Widgets.Touchables;

namespace Varnolo.Ui.Map;

/// <summary>
/// Animates the map after a win: the stars pop up and fly away, the road lights up, the player's face hops to the next island, and the next stone and its
/// button appear. The progress is already saved. Any touch ends the animation.
/// </summary>
internal sealed class LevelWonAnimation(MapDisplay map) : Graphic
{
    /// <param name="From">The level that was won, or its chest. The road lights up from there.</param>
    /// <param name="HasNewGoal">False if the player has replayed an earlier level.</param>
    private sealed record Progress(NextGoal From, int OldStars, int NewStars, bool HasNewGoal, NextGoal Next)
    {
        public int Level => From.Level;

        public bool HasStars => NewStars > OldStars;

        public bool OpensLevel => HasNewGoal && Next is { IsChest: false, IsPortal: false };

        /// <summary>When the road begins to light up, in seconds from the start of the animation.</summary>
        public float Departure => HasStars ? .35f : .1f;

        public float End => HasNewGoal ? Departure + ButtonAt + SpringSeconds : StarSeconds;
    }

    /// <summary>When the last star arrives, in seconds from the start of the animation.</summary>
    private const float StarSeconds = 1.2f;
    private const int PuffCount = 10, RoadNotes = 5;

    // Times in seconds, starting when the road begins to light up.
    private const float RoadSeconds = .6f, HopAt = .4f, HopSeconds = .5f, LandAt = HopAt + HopSeconds, StoneAt = .85f, ButtonAt = LockDisplay.SecondsToUnlock,
        SpringSeconds = .35f;

    // How long the effects of the landing last, in seconds.
    private const float SquashSeconds = .12f, DipSeconds = .26f, DustSeconds = .4f;

    // How high the face hops and how far the island dips, in canvas pixels.
    private const float HopHeight = 150, DipDepth = 10;

    private readonly StarAbsorbDisplay _stars = new()
    {
        RankDisplay = StarRow.BuildOnStone(),
        InstantiateRate = .1f,
        ShowStarEffect = StarRow.BuildPopSparks(),
    };
    private Progress? _progress;
    private float _time;
    private double _startTime;

    /// <summary>Returns the targets of the flying stars. Called when the stars start flying.</summary>
    public Func<IEnumerable<IStarReceiver?>> StarReceivers { get; set; } = static () => [];

    /// <summary>Called when the path to a new goal has been animated, with true if a touch cut the animation short.</summary>
    public Action<bool>? Finished { get; set; }

    public bool IsPlaying => _progress != null;

    /// <summary>Whether to stay on the first frame until the map is visible.</summary>
    public bool IsWaiting { get; set; }

    /// <summary>Animates a won level. The nodes already show the saved progress. Only stars that count towards the star chest fly.</summary>
    public void Play(LevelOutcome outcome)
    {
        // All stars that don't fly are on the stone from the start.
        var bestStars = Math.Max(outcome.StarsBefore, outcome.Stars);
        var starsOnStone = bestStars - outcome.ChestStars;
        Begin(new Progress(
            From: new NextGoal(outcome.Level, IsChest: false),
            OldStars: starsOnStone,
            NewStars: bestStars,
            HasNewGoal: outcome.IsNextLevelUnlocked,
            Next: NextGoal.Of(map.References.Progress)));
    }

    /// <summary>Animates the path from an opened chest to the next level.</summary>
    public void PlayFromChest(int bossLevel) => Begin(new Progress(
        From: new NextGoal(bossLevel, IsChest: true),
        OldStars: 0,
        NewStars: 0,
        HasNewGoal: true,
        Next: NextGoal.Of(map.References.Progress)));

    /// <summary>Ends the animation and shows the current state.</summary>
    public void Finish() => Finish(isTouched: false);

    private void Finish(bool isTouched)
    {
        if (_progress is not { } progress) return;
        _progress = null;
        _stars.Clear();
        ShowImpact(squash: 0, dip: 0);
        map.ShowCurrentState();
        if (progress.HasNewGoal) Finished?.Invoke(isTouched);
    }

    protected override void Awake() => Node.Add(new Stagenode("Stars") { _stars, _stars.RankDisplay.In(default) });

    protected override void OnDisable() => Finish();

    protected override void Update()
    {
        if (_progress is not { } progress) return;
        if (Stage.Input.Pointer.PressTime > _startTime)
        {
            Finish(isTouched: true);
            return;
        }
        var previousTime = _time;
        if (!IsWaiting) _time += Stage.Clock.UnscaledDelta;
        TriggerEvents(progress, previousTime, _time);
        if (_time >= progress.End) Finish();
        else Pose(progress, _time);
    }

    /// <summary>Keeps the stars on their stone while the map scrolls.</summary>
    protected override void LateUpdate()
    {
        if (_progress is not { HasStars: true } progress) return;
        var stone = MapPositions.IslandOf(progress.Level);
        // The stars of a boss are slightly lower.
        if (MapPositions.IsBoss(progress.Level)) stone += MapPositions.BossOffset - new Vector2(0, 11);
        _stars.RankDisplay.Node.WorldPosition = map.WorldOf(stone);
    }

    protected override void Draw(DrawList list)
    {
        if (_progress is not { HasNewGoal: true } progress) return;
        var sinceLanding = _time - progress.Departure - LandAt;
        var chin = MapPositions.FaceOf(progress.Next) - new Vector2(0, 62);
        DrawDust(list, sinceLanding / DustSeconds, Node.ToLocal(map.WorldOf(chin)));
    }

    /// <summary>Draws the ring of dust around the face that has landed.</summary>
    /// <param name="fraction">How much of the animation is over. Nothing is drawn unless it is between 0 and 1.</param>
    private static void DrawDust(DrawList list, float fraction, Vector2 center)
    {
        if (fraction is <= 0 or >= 1) return;
        var spread = 1 - (1 - fraction) * (1 - fraction);
        // The ring is flat, because it lies on the ground, and gets larger.
        var ringRadius = new Vector2(36 + 46 * spread, 8 + 12 * spread);
        for (var i = 0; i < PuffCount; i++)
            list.Sprite(
                EffectArt.Puff,
                size: new(34),
                center + PointOnCircle(i / (float)PuffCount) * ringRadius,
                degrees: 0,
                scale: new(.6f + .4f * spread),
                (Color)Palette.Cream with { A = .8f * (1 - fraction) });
    }

    private static Vector2 PointOnCircle(float turn) => new(MathF.Cos(turn * MathF.Tau), MathF.Sin(turn * MathF.Tau));

    private void Begin(Progress progress)
    {
        Finish();
        if (progress is { HasNewGoal: false, HasStars: false }) return;
        _progress = progress;
        _time = 0;
        _startTime = Stage.Clock.UnscaledTime;
        Pose(progress, 0);
        // The next level is already unlocked, but its padlock only opens during the animation.
        if (progress.OpensLevel) map.Marker.Lock.SetLocked(true);
        if (progress.HasNewGoal) map.SmoothScrollToCurrentMapNode(delay: progress.Departure + HopAt);
    }

    /// <summary>Shows the map as it is at this time of the animation. Nodes whose "previous look" is set show that instead of the saved progress.</summary>
    private void Pose(Progress progress, float time)
    {
        // The stone keeps its old stars until the end. Set them in every frame, because the stone may only now scroll into view.
        if (!progress.From.IsChest) map.NodeOn(progress.Level)?.Graphics.PreviousLook = (NodeLook.Completed, progress.OldStars);
        if (!progress.HasNewGoal) return;
        var sinceDeparture = time - progress.Departure;
        PoseNextGoal(progress.Next, sinceDeparture);
        PoseFace(progress, sinceDeparture);
    }

    /// <summary>Lights up the road to the next goal. Then its stone appears, and finally the button.</summary>
    private void PoseNextGoal(NextGoal next, float sinceDeparture)
    {
        var stoneScale = Spring(sinceDeparture - StoneAt);
        if (!next.IsChest)
        {
            var hasStone = stoneScale > 0;
            // The level is already unlocked, but looks locked until its stone appears.
            map.NodeOn(next.Level)?.Graphics.PreviousLook = hasStone ? null : (NodeLook.Locked, 0);
            // A fully lit road also changes the look of the island at its end. Keep the share below 1 until the stone appears there.
            var litShare = hasStone ? 1 : Math.Clamp(sinceDeparture / RoadSeconds, 0, .99f);
            map.Pool.Light(new LitRoad(next.Level, litShare));
        }
        map.Marker.Appear(stoneScale, Spring(sinceDeparture - ButtonAt));
    }

    /// <summary>Moves the player's face in an arc to the next goal, where it lands.</summary>
    private void PoseFace(Progress progress, float sinceDeparture)
    {
        var hop = Math.Clamp((sinceDeparture - HopAt) / HopSeconds, 0, 1);
        var smoothHop = hop * hop * (3 - 2 * hop);
        var height = HopHeight * MathF.Sin(hop * MathF.PI);
        map.Face.AnchoredPosition =
            Vector2.Lerp(MapPositions.FaceOf(progress.From), MapPositions.FaceOf(progress.Next), smoothHop) + new Vector2(0, height);
        var sinceLanding = sinceDeparture - LandAt;
        ShowImpact(squash: Swing(sinceLanding, SquashSeconds), dip: Swing(sinceLanding, DipSeconds));
    }

    /// <summary>Returns a value that rises from 0 to 1 and falls back to 0 within a time. Before and after that, it is 0.</summary>
    private static float Swing(float since, float seconds) => since <= 0 || since >= seconds ? 0 : MathF.Sin(since / seconds * MathF.PI);

    /// <summary>Shows the impact of the landing on the face and the island.</summary>
    /// <param name="squash">How much the face is squashed, from 0 to 1.</param>
    /// <param name="dip">How far the island is lowered, from 0 to 1.</param>
    private void ShowImpact(float squash, float dip)
    {
        map.Face.Scale = new(1 + .15f * squash, 1 - .15f * squash);
        map.Face.DrawOffset = new Vector2(0, -.075f * squash * map.Face.Size.Y) / Canvas.PixelsPerUnit;
        map.Dip(DipDepth * dip);
    }

    private static float Spring(float since) => since <= 0 ? 0 : Curve.Settle.Evaluate(since / SpringSeconds);

    /// <summary>Starts everything that begins between two frames: the flight of the stars, the sounds and the opening of the padlock.</summary>
    private void TriggerEvents(Progress progress, float previousTime, float time)
    {
        if (previousTime == 0 && time > 0 && progress.HasStars)
            _stars.ShowAndFlyStars((Rank)progress.NewStars, [.. StarReceivers().OfType<IStarReceiver>()], oldRank: (Rank)progress.OldStars);
        if (!progress.HasNewGoal) return;
        if (!progress.Next.IsChest)
        {
            for (var note = 0; note < RoadNotes; note++)
            {
                if (Passes(progress.Departure + RoadSeconds * note / RoadNotes)) PlaySound(UiSounds.Count, Notes.Climb(note));
            }
        }
        if (progress.OpensLevel && Passes(progress.Departure)) map.Marker.Lock.Unlock();
        if (Passes(progress.Departure + LandAt)) PlaySound(UiSounds.Tab);
        if (Passes(progress.Departure + StoneAt)) PlaySound(UiSounds.Reached);

        bool Passes(float moment) => previousTime < moment && time >= moment;

        static void PlaySound(AudioClip clip, float pitch = 1) => new Noise(clip) { Pitch = pitch }.Play();
    }
}
