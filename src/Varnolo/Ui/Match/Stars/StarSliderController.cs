using Stagix;
using Varnolo.Art;
using Varnolo.Match.Session.Stars;

namespace Varnolo.Ui.Match.Stars;

/// <summary>One layer of the star bar. It fills from the bottom to the top while the points rise from one threshold to a later one.</summary>
/// <param name="minThresholdIndex">The threshold at which the layer begins to fill; -1 to begin at 0 points.</param>
internal sealed class StarSliderController(int minThresholdIndex, int maxThresholdIndex, ColorScheme colorScheme) : Stagelet
{
    private const float Rim = 6;

    private readonly Stagenode _bar = new("Bar") { new Picture(SlabArt.Slab(colorScheme, SlabArt.Pill, 0)) };
    private int _minPoints, _maxPoints;
    private float _targetValue;

    /// <summary>Converts the progress to the height of the layer. Null if they are the same.</summary>
    public Func<float, float>? GetHeight { get; set; }

    public bool IsAnimating => Math.Abs(_targetValue - CurrentProgress) > .001f;

    /// <summary>The progress shown, from 0 to 1.</summary>
    public float CurrentProgress { get; private set; }

    /// <summary>Reads the points at which the layer starts and ends. The layer stays empty if the level doesn't have these thresholds.</summary>
    public void Configure(IReadOnlyList<StarThreshold> thresholds)
    {
        var isUsed = maxThresholdIndex < thresholds.Count;
        _minPoints = isUsed && minThresholdIndex >= 0 ? thresholds[minThresholdIndex].PointsRequired : 0;
        _maxPoints = isUsed ? thresholds[maxThresholdIndex].PointsRequired : int.MaxValue;
        Reset();
    }

    public void Reset()
    {
        _targetValue = 0;
        Show(0);
    }

    public void SetTargetPoints(int points)
    {
        if (points < _minPoints) _targetValue = 0;
        else if (points >= _maxPoints) _targetValue = 1;
        else _targetValue = (points - _minPoints) / (float)(_maxPoints - _minPoints);
    }

    /// <param name="step">The maximum change in progress.</param>
    public void UpdateAnimation(float step)
    {
        if (!IsAnimating) return;
        var distance = _targetValue - CurrentProgress;
        Show(Math.Abs(distance) <= step ? _targetValue : CurrentProgress + step * Math.Sign(distance));
    }

    public void CompleteAnimation() => Show(_targetValue);

    private void Show(float value)
    {
        CurrentProgress = value;
        if (_bar.Parent == null) Node.Add(_bar);
        var width = Node.Size.X - 2 * Rim;
        var maxHeight = Node.Size.Y - 2 * Rim;
        var share = GetHeight?.Invoke(value) ?? value;
        // Even a short layer is as high as it is wide, so that its ends stay round.
        var height = width + (maxHeight - width) * share;
        _bar.Active = value > 0;
        _bar.Size = new(width, height);
        _bar.Position = new(0, (height - maxHeight) / 2);
    }
}
