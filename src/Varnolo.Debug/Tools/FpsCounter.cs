using Stagix;

namespace Varnolo.Debug.Tools;

/// <summary>Measures the frames per second over the last complete interval.</summary>
internal sealed class FpsCounter(float intervalTime = 1)
{
    private float _lastTime;
    private int _frameCount;

    public float Value { get; private set; }

    /// <summary>Must be called once per frame. Returns true when an interval has ended.</summary>
    public bool UpdateFrame() => UpdateFrame((float)Stage.Current.Clock.RealTime);

    internal bool UpdateFrame(float timeNow)
    {
        var elapsed = Math.Abs(_lastTime - timeNow);
        if (elapsed < intervalTime)
        {
            _frameCount++;
            return false;
        }
        Value = _frameCount / elapsed;
        _lastTime = timeNow;
        // This frame is the first one of the next interval.
        _frameCount = 1;
        return true;
    }
}
