using System.Collections;
using Stagix;
using Varnolo.Art;
using Varnolo.Players.Profiles;
using Varnolo.Sound;
using Varnolo.Ui.Toolkit;
using Varnolo.Ui.Toolkit.Effects;
using Varnolo.Ui.Toolkit.Motion;

namespace Varnolo.Ui.Results.Stars;

/// <summary>A target for stars that the player has won, such as the star chest.</summary>
public interface IStarReceiver
{
    /// <summary>The node to which the stars fly.</summary>
    Stagenode GetTransform();

    /// <summary>Whether the receiver accepts stars now.</summary>
    bool IsAvailable { get; }

    /// <summary>Called when a star has arrived. Each star flies to every receiver, so this may be called several times for one star.</summary>
    void AddStar(Star star);

    /// <summary>Called before the stars take off, with all stars that will arrive.</summary>
    void SetUpStars(IReadOnlyList<Star> stars);
}

/// <summary>Shows the stars won in a level. They pop up one after another, rest for a moment, and fly to every receiver.</summary>
public sealed class StarAbsorbDisplay : Stagelet, Mover.MoveComplete
{
    private const float FirstStarDelay = .05f, RestSeconds = .3f, FlightSeconds = .6f;

    /// <summary>How far a flying star is beside the straight line to its target: it moves away from the line, and back to it.</summary>
    private static readonly Curve Bend = new(CurveKey.At(0, 0, slope: 3), new(.5f, 1), CurveKey.At(1, 0, slope: -3));

    /// <summary>The paths of the flying stars. Each one bends less than the one before.</summary>
    private static readonly CurveMovement[] Arcs = [BuildArc(strength: 1.8f), BuildArc(strength: 1.2f), BuildArc(strength: .6f)];

    /// <summary>Spins a flying star. It grows at first, then shrinks until it disappears behind its target.</summary>
    private static readonly Clip Whirl = new(
        new(ClipProperty.Rotation, Curve.Between(0, 360, FlightSeconds, Curve.Linear)),
        new(ClipProperty.Scale, new(CurveKey.At(0, .6f, slope: 3), new(FlightSeconds / 2, 1.2f), CurveKey.At(FlightSeconds, .6f, slope: -3))));

    private IStarReceiver[] _receivers = [];

    /// <summary>The stars in flight. Each star is there once for every receiver.</summary>
    private readonly Dictionary<Mover, Star> _flyingCopies = [];

    /// <summary>The stars that no receiver has got yet.</summary>
    private readonly List<Star> _pendingStars = [];

    public required RankDisplay RankDisplay { get; init; }

    /// <summary>The interval between two stars, in seconds.</summary>
    public float InstantiateRate { get; init; } = .15f;

    /// <summary>Builds a flying star.</summary>
    public Func<Star, Stagenode> FlyingStar { get; init; } = static star => new("Flying star", Rect.Around(0, 0, 72, 72))
    {
        new Picture(star.IsSpecial ? LevelArt.Emblem((int)star.Rank) : TreasureArt.Star), new ClipPlayer(Whirl) { PlaysOnEnable = true },
    };

    public Effect? ShowStarEffect { get; init; }

    /// <summary>Shows the newly earned stars and sends them flying to the receivers. The returned callback is called when the last star has arrived.</summary>
    /// <param name="oldRank">The previous rank of the level.</param>
    public Callback ShowAndFlyStars(Rank rank, IReadOnlyList<IStarReceiver> starReceivers, Rank oldRank)
    {
        RankDisplay.DisplayRank(oldRank);
        // Complete animations that were cut short last time.
        foreach (var star in RankDisplay.Stars) star.Filled.Get<ClipPlayer>()?.Pose(atEnd: true);
        _receivers = [.. starReceivers.Where(static receiver => receiver.IsAvailable)];
        Star[] stars = [.. RankDisplay.Stars.Where(star => star.Rank > oldRank && star.ShouldShow(rank))];
        _pendingStars.AddRange(stars);
        foreach (var receiver in _receivers) receiver.SetUpStars(stars);
        for (var i = 0; i < stars.Length; i++) StartRoutine(Fly(stars[i], i));
        var takeOffSeconds = FirstStarDelay + RestSeconds + InstantiateRate * stars.Length;
        return Callback.After(_receivers.Length > 0 ? takeOffSeconds + FlightSeconds : takeOffSeconds);
    }

    /// <summary>Ends the flight. Stars that are still on their way count as arrived.</summary>
    public void Clear()
    {
        StopRoutines();
        foreach (var mover in _flyingCopies.Keys) mover.Node.Destroy();
        _flyingCopies.Clear();
        foreach (var star in _pendingStars) NotifyReceivers(star);
        _pendingStars.Clear();
        RankDisplay.Clear();
    }

    public void OnMoveComplete(Mover mover)
    {
        if (!_flyingCopies.Remove(mover, out var star)) return;
        var isFirstCopy = _pendingStars.Remove(star);
        if (isFirstCopy) Play(UiSounds.Count, star);
        // All receivers get the star with its first copy, wherever that arrives. They ignore the further calls for the other copies.
        NotifyReceivers(star);
        mover.RemoveMoverListener(this);
        mover.Node.Destroy();
    }

    private void NotifyReceivers(Star star)
    {
        foreach (var receiver in _receivers) receiver.AddStar(star);
    }

    private IEnumerator Fly(Star star, int index)
    {
        yield return Wait.Seconds(FirstStarDelay + InstantiateRate * index);
        ShowStarEffect?.ShowAndDieAt(star.Node.WorldPosition, Node);
        if (star.IsSpecial) RankDisplay.DisplayRank(star.Rank);
        else star.DisplayRank(star.Rank);
        star.Filled.Get<ClipPlayer>()?.Play();
        Play(UiSounds.Reward, star);
        yield return Wait.Seconds(RestSeconds);
        foreach (var receiver in _receivers) Send(star, receiver, Arcs[index % Arcs.Length]);
    }

    private void Send(Star star, IStarReceiver receiver, Movement movement)
    {
        var flyingStar = FlyingStar(star);
        var mover = flyingStar.Get<Mover>() ?? flyingStar.Add<Mover>();
        mover.Movement ??= movement;
        (Node.Parent ?? Node).Add(flyingStar);
        mover.AddMoveCompleteListener(this);
        _flyingCopies[mover] = star;
        mover.SetOrigin(star.Node, TransformStateAffect.Location);
        mover.MoveTo(receiver.GetTransform(), TransformStateAffect.Location);
    }

    private static CurveMovement BuildArc(float strength) => new()
    {
        Time = FlightSeconds,
        Displacement = Curve.EaseInOut,
        LocalOffset = new(X: Bend, Multiplier: strength),
    };

    private static void Play(AudioClip clip, Star star) => new Noise(clip) { Pitch = Notes.Climb((int)star.Rank - 1) }.Play();
}
