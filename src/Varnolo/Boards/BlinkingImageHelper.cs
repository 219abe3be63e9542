using Stagix;

namespace Varnolo.Boards;

/// <summary>Makes a picture fade in and out repeatedly. The picture is hidden while it isn't blinking.</summary>
internal sealed class BlinkingImageHelper
{
    private readonly Picture _targetImage;
    private readonly float _cycleDuration, _maxAlpha;
    private readonly Color _originalColor;
    private float _blinkTimer;

    /// <param name="cycleDuration">Seconds from one blink to the next.</param>
    public BlinkingImageHelper(Picture targetImage, float cycleDuration, float maxAlpha)
    {
        _targetImage = targetImage;
        _cycleDuration = cycleDuration;
        _maxAlpha = maxAlpha;
        _originalColor = targetImage.Color;
        StopBlinking();
    }

    public bool IsBlinking => _targetImage.Enabled;

    public void StartBlinking()
    {
        _blinkTimer = 0;
        _targetImage.Enabled = true;
        Update(0);
    }

    public void StopBlinking() => _targetImage.Enabled = false;

    public void Update(float seconds)
    {
        if (!IsBlinking) return;
        _blinkTimer += seconds;
        var phase = _blinkTimer % _cycleDuration / _cycleDuration;
        _targetImage.Color = _originalColor with { A = _maxAlpha * (1 - MathF.Abs(2 * phase - 1)) };
    }
}
