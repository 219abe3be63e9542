using System.Collections;
using Stagix;
using Varnolo.Art;
using Varnolo.Players.Profiles;
using Varnolo.Sound;
using Varnolo.Ui.Toolkit;
using Varnolo.Ui.Toolkit.Effects;
using Varnolo.Ui.Toolkit.Motion;

namespace Varnolo.Ui.Results.Stars;

/// <summary>Where stars that were won fly to, such as the star chest.</summary>
public interface IStarReceiver
{
    Stagenode GetTransform();

    /// <summary>It takes stars now.</summary>
    bool IsAvailable { get; }

    /// <summary>One has arrived. It may come more than once, since each flies to every receiver.</summary>
    void AddStar(Star star);

    /// <summary>These will come.</summary>
    void SetUpStars(IReadOnlyList<Star> stars);
}

/// <summary>Shows the stars that a level has gained: they pop up one after another, rest for a moment, and each flies to every receiver.</summary>
public sealed class StarAbsorbDisplay : Stagelet, Mover.MoveComplete
{
    private const float FirstAfter = .05f, Rest = .3f, FlightSeconds = .6f;

    /// <summary>One after the other they swing out less far, in scene units.</summary>
    private static readonly CurveMovement[] Arcs =
    [
        .. new[] { 1.8f, 1.2f, .6f }
            .Select(static bend => new CurveMovement
            {
                Time = FlightSeconds,
                Displacement = Curve.EaseInOut,
                LocalOffset = new(X: new(new(0, 0, 3, 3), new(.5f, 1), new(1, 0, -3, -3)), Multiplier: bend),
            }),
    ];

    /// <summary>It is small again when it slips behind the counter.</summary>
    private static readonly Clip Whirl = new(
        new(ClipProperty.Rotation, Curve.Between(0, 360, FlightSeconds, Curve.Linear)),
        new(ClipProperty.Scale, new(new(0, .6f, 3, 3), new(FlightSeconds / 2, 1.2f), new(FlightSeconds, .6f, -3, -3))));

    private readonly Dictionary<Mover, Star> _starLookup = [];
    private readonly List<Star> _due = [];
    private IStarReceiver[] _receivers = [];

    public required RankDisplay RankDisplay { get; init; }

    /// <summary>Between two stars, in seconds.</summary>
    public float InstantiateRate { get; init; } = .15f;

    /// <summary>Builds a star that flies.</summary>
    public Func<Star, Stagenode> FlyingStar { get; init; } = static star => new("Flying star", Rect.Around(0, 0, 72, 72))
    {
        new Picture(star.IsSpecial ? LevelArt.Emblem((int)star.Rank) : TreasureArt.Star), new ClipPlayer(Whirl) { PlaysOnEnable = true },
    };

    public Effect? ShowStarEffect { get; init; }

    /// <summary>The answer fires when the last star has arrived.</summary>
    /// <param name="oldRank">What the level had before.</param>
    public Callback ShowAndFlyStars(Rank rank, IReadOnlyList<IStarReceiver> starReceivers, Rank oldRank)
    {
        RankDisplay.DisplayRank(oldRank);
        // What was cut short the last time rests now.
        foreach (var star in RankDisplay.Stars) star.Filled.Get<ClipPlayer>()?.Pose(atEnd: true);
        _receivers = [.. starReceivers.Where(static receiver => receiver.IsAvailable)];
        Star[] stars = [.. RankDisplay.Stars.Where(star => star.Rank > oldRank && star.ShouldShow(rank))];
        _due.AddRange(stars);
        foreach (var receiver in _receivers) receiver.SetUpStars(stars);
        for (var i = 0; i < stars.Length; i++) StartRoutine(Fly(stars[i], i));
        return Callback.After(FirstAfter + Rest + InstantiateRate * stars.Length + (_receivers.Length > 0 ? FlightSeconds : 0));
    }

    /// <summary>Ends the flight: whatever is still on its way has arrived.</summary>
    public void Clear()
    {
        StopRoutines();
        foreach (var mover in _starLookup.Keys) mover.Node.Destroy();
        _starLookup.Clear();
        foreach (var star in _due) Arrive(star);
        _due.Clear();
        RankDisplay.Clear();
    }

    public void OnMoveComplete(Mover mover)
    {
        if (!_starLookup.Remove(mover, out var star)) return;
        if (_due.Remove(star)) Play(UiSounds.Count, star);
        Arrive(star);
        mover.RemoveMoverListener(this);
        mover.Node.Destroy();
    }

    private void Arrive(Star star)
    {
        foreach (var receiver in _receivers) receiver.AddStar(star);
    }

    private IEnumerator Fly(Star star, int number)
    {
        yield return Wait.Seconds(FirstAfter + InstantiateRate * number);
        ShowStarEffect?.ShowAndDieAt(star.Node.WorldPosition, Node);
        if (star.IsSpecial) RankDisplay.DisplayRank(star.Rank);
        else star.DisplayRank(star.Rank);
        star.Filled.Get<ClipPlayer>()?.Play();
        Play(UiSounds.Reward, star);
        yield return Wait.Seconds(Rest);
        foreach (var receiver in _receivers) Send(star, receiver, Arcs[number % Arcs.Length]);
    }

    private void Send(Star star, IStarReceiver receiver, Movement movement)
    {
        var flying = FlyingStar(star);
        var mover = flying.Get<Mover>() ?? flying.Add<Mover>();
        mover.Movement ??= movement;
        (Node.Parent ?? Node).Add(flying);
        mover.AddMoveCompleteListener(this);
        _starLookup[mover] = star;
        mover.SetOrigin(star.Node, TransformStateAffect.Location);
        mover.MoveTo(receiver.GetTransform(), TransformStateAffect.Location);
    }

    private static void Play(AudioClip clip, Star star) => new Noise(clip) { Pitch = Notes.Climb((int)star.Rank - 1) }.Play();
}
