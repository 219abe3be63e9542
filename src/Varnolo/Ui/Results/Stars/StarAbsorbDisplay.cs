using System.Collections;
using Stagix;
using Varnolo.Art;
using Varnolo.Players.Profiles;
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

/// <summary>Shows the stars that a level has gained, one after another, and lets each fly to every receiver.</summary>
public sealed class StarAbsorbDisplay : Stagelet, Mover.MoveComplete
{
    private const float FirstAfter = .25f;

    private static readonly CurveMovement Arc = new()
    {
        Time = .55f, Displacement = Curve.EaseIn, Scale = Curve.EaseIn, LocalOffset = new(X: new(new(0, 0, 3, 3), new(.45f, 1), new(1, 0)), Multiplier: 1.2f),
    };

    private readonly Dictionary<Mover, Star> _starLookup = [];
    private IStarReceiver[] _receivers = [];

    public required RankDisplay RankDisplay { get; init; }

    /// <summary>Between two stars, in seconds.</summary>
    public float InstantiateRate { get; init; } = .15f;

    /// <summary>Builds a star that flies; it needs a <see cref="Mover"/>.</summary>
    public Func<Star, Stagenode> FlyingStar { get; init; } = static star => new("Flying star") { Size = star.Node.Size };

    public Effect? ShowStarEffect { get; init; }

    /// <summary>The answer fires when the last star has arrived.</summary>
    /// <param name="oldRank">What the level had before.</param>
    public Callback ShowAndFlyStars(Rank rank, IReadOnlyList<IStarReceiver> starReceivers, Rank oldRank)
    {
        RankDisplay.DisplayRank(oldRank);
        _receivers = [.. starReceivers.Where(static receiver => receiver.IsAvailable)];
        Star[] stars = [.. RankDisplay.Stars.Where(star => star.Rank > oldRank && star.Rank <= rank)];
        foreach (var receiver in _receivers) receiver.SetUpStars(stars);
        StartRoutine(Fly(stars));
        return Callback.After(InstantiateRate * (stars.Length + 1) + (_receivers.Length > 0 ? Arc.Time : 0));
    }

    public void Clear() => RankDisplay.Clear();

    public void OnMoveComplete(Mover mover)
    {
        if (!_starLookup.Remove(mover, out var star)) return;
        foreach (var receiver in _receivers) receiver.AddStar(star);
        mover.RemoveMoverListener(this);
        mover.Node.Destroy();
    }

    private IEnumerator Fly(Star[] stars)
    {
        yield return Wait.Seconds(FirstAfter);
        foreach (var star in stars)
        {
            ShowStarEffect?.ShowAndDieAt(star.Node.WorldPosition, Node);
            if (star.IsSpecial) RankDisplay.DisplayRank(star.Rank);
            else star.DisplayRank(star.Rank);
            foreach (var receiver in _receivers) Send(star, receiver);
            yield return Wait.Seconds(InstantiateRate);
        }
    }

    private void Send(Star star, IStarReceiver receiver)
    {
        var flying = FlyingStar(star);
        var mover = flying.Get<Mover>() ?? flying.Add<Mover>();
        if (flying.Get<Picture>() == null) flying.Add(new Picture(TreasureArt.Star));
        mover.Movement ??= Arc;
        (Node.Parent ?? Node).Add(flying);
        mover.AddMoveCompleteListener(this);
        _starLookup[mover] = star;
        mover.SetOrigin(star.Node, TransformStateAffect.Location);
        mover.MoveTo(receiver.GetTransform(), TransformStateAffect.Location);
    }
}
