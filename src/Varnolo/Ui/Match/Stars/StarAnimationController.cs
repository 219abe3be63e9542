using Stagix;
using Varnolo.Match.Session.Stars;

namespace Varnolo.Ui.Match.Stars;

/// <summary>
/// The three stars along the bar. Each turns gold when the points reach it. The third
/// then replaces the other two, and changes again at each of the two higher thresholds.
/// </summary>
internal sealed class StarAnimationController : Stagelet
{
    /// <summary>The indices of the thresholds. The third star is at the top of the bar, and the last two are beyond it.</summary>
    private const int Second = 1, Third = 2, Superb = 3, Perfect = 4;

    private readonly StarAnimator[] _stars = [new(), new(), new()];
    private IReadOnlyList<StarThreshold> _thresholds = [];

    /// <summary>The number of thresholds that have been celebrated.</summary>
    private int _reached;

    /// <summary>Whether there are thresholds for all three stars. Logs an error if there aren't.</summary>
    public static bool AreValid(IReadOnlyList<StarThreshold> thresholds)
    {
        if (thresholds.Count > Third && thresholds[Third].PointsRequired > 0) return true;
        Log.Error("[StarAnimationController] Invalid star thresholds provided");
        return false;
    }

    /// <summary>Places the empty stars along the bar. The bar ends at the points for the third star.</summary>
    public void Configure(IReadOnlyList<StarThreshold> thresholds)
    {
        _thresholds = thresholds;
        _reached = 0;
        for (var i = 0; i < _stars.Length; i++)
        {
            var star = _stars[i];
            if (star.Place.Parent == null) Node.Add(star.Place);
            var height = GetHeight(thresholds, thresholds[i].PointsRequired / (float)thresholds[Third].PointsRequired);
            star.Place.Position = new(0, Node.Size.Y * (height - .5f));
            star.PlayShowAnimation();
        }
    }

    /// <summary>
    /// Returns the height on the bar, from 0 to 1, for a fraction of the third star's points. If the second star comes shortly before the third, the part
    /// between them is stretched, so that the stars don't overlap.
    /// </summary>
    public static float GetHeight(IReadOnlyList<StarThreshold> thresholds, float share)
    {
        const float maxSecondHeight = .84f;
        var secondShare = thresholds[Second].PointsRequired / (float)thresholds[Third].PointsRequired;
        if (secondShare <= maxSecondHeight) return share;
        if (share <= secondShare) return share / secondShare * maxSecondHeight;
        var progressToThird = (share - secondShare) / (1 - secondShare);
        return maxSecondHeight + progressToThird * (1 - maxSecondHeight);
    }

    public void ResetAllStars()
    {
        _thresholds = [];
        _reached = 0;
        foreach (var star in _stars) star.PlayOffAnimation();
    }

    /// <summary>Celebrates the stars that the bar has reached. Stars are never taken away again.</summary>
    /// <param name="isShown">Returns whether the bar has reached the threshold with this index.</param>
    public void UpdateStars(int points, Predicate<int> isShown)
    {
        while (_reached < _thresholds.Count && points >= _thresholds[_reached].PointsRequired && isShown(_reached))
        {
            Celebrate(_reached);
            _reached++;
        }
    }

    private void Celebrate(int threshold)
    {
        switch (threshold)
        {
            case < Third:
                _stars[threshold].PlayYellowAnimation();
                break;
            case Third:
                _stars[Third].PlayTripleAnimation();
                foreach (var star in _stars[..Third]) star.PlayHideAnimation();
                break;
            case Superb:
                _stars[Third].PlayBlueAnimation();
                break;
            case Perfect:
                _stars[Third].PlayPinkAnimation();
                break;
        }
    }
}
