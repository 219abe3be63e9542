using Stagix;
using Varnolo.Match.Session.Stars;

namespace Varnolo.Ui.Match.Stars;

/// <summary>
/// The stars along the bar. The first three turn gold as the points reach them; the third then takes the place of all,
/// and turns into a greater one for more.
/// </summary>
internal sealed class StarAnimationController : Stagelet
{
    /// <summary>The places of the last star that its bar's length shows, and of the two that go beyond.</summary>
    private const int Second = 1, Third = 2, Superb = 3, Perfect = 4;

    private readonly StarAnimator[] _stars = [new(), new(), new()];
    private IReadOnlyList<StarThreshold> _thresholds = [];

    /// <summary>How many thresholds have been celebrated.</summary>
    private int _reached;

    /// <summary>Puts the stars where their points lie on the way to the third, and shows them empty.</summary>
    public void Configure(IReadOnlyList<StarThreshold> thresholds)
    {
        _thresholds = thresholds;
        _reached = 0;
        for (var i = 0; i < _stars.Length; i++)
        {
            if (_stars[i].Place.Parent == null) Node.Add(_stars[i].Place);
            _stars[i].Place.Position = new(
                0, Node.Size.Y * (GetHeight(thresholds, thresholds[i].PointsRequired / (float)thresholds[Third].PointsRequired) - .5f));
            _stars[i].PlayShowAnimation();
        }
    }

    /// <summary>
    /// How high on the bar a share of the third star's points lies. Often the second star comes right before the third:
    /// the way between them is stretched then, so that neither covers the other.
    /// </summary>
    public static float GetHeight(IReadOnlyList<StarThreshold> thresholds, float share)
    {
        const float highestSecond = .84f;
        var second = thresholds[Second].PointsRequired / (float)thresholds[Third].PointsRequired;
        return second <= highestSecond ? share
            : share <= second ? share / second * highestSecond
            : highestSecond + (share - second) / (1 - second) * (1 - highestSecond);
    }

    public void ResetAllStars()
    {
        _thresholds = [];
        _reached = 0;
        foreach (var star in _stars) star.PlayOffAnimation();
    }

    /// <summary>Celebrates what the bar has reached. A star that was won stays won.</summary>
    /// <param name="isShown">Whether the bar shows the points of this threshold already.</param>
    public void UpdateStars(int points, Predicate<int> isShown)
    {
        while (_reached < _thresholds.Count && points >= _thresholds[_reached].PointsRequired && isShown(_reached)) Celebrate(_reached++);
    }

    private void Celebrate(int threshold)
    {
        switch (threshold)
        {
            case < Third:
                _stars[threshold].PlayYellowAnimation();
                break;
            case Third:
                _stars[Third].PlayYellowAnimation();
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
