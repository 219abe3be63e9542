using Stagix;
using Varnolo.Core.Utilities;

namespace Varnolo.Ui.Toolkit.Displays;

// With three images, two cycles, and a pause that is as long as four images, one period looks like this:
//   1 1 1 1   1 2 3   1 2 3
//   pause     cycle   cycle

/// <summary>
/// Plays a series of images in a loop, with pauses. They are either sprites or the cells of a sheet on a <see cref="RawPicture"/>, row by row from the top.
/// </summary>
internal sealed class SpriteSheet : Stagelet
{
    private float _secondsPlayed;

    /// <summary>The period after which to stop, or null to play on.</summary>
    private int? _lastPeriod;

    /// <summary>The image with which each cycle begins. −2 means the same as 2.</summary>
    public int StartIndex { get; set => field = Math.Abs(value); }

    /// <summary>How long each image is shown, in seconds.</summary>
    public float ImageTime { get; set; } = .05f;

    /// <summary>The duration of a pause, in seconds.</summary>
    public float Delay { get; set; } = 1;

    /// <summary>The number of cycles between two pauses.</summary>
    public int Cycles { get; set; } = 1;
    public bool Playing { get; private set; } = true;

    public IReadOnlyList<Sprite> Sprites { get; init; } = [];

    /// <summary>The layout of the sheet. If set, the sheet is shown instead of the sprites.</summary>
    public (int Rows, int Columns, int Count)? Sheet { get; init; }

    /// <summary>The number of images.</summary>
    public int MaxCount => Sheet?.Count ?? Sprites.Count;

    private float CycleTime => ImageTime * MaxCount;

    private float PeriodTime => Delay + CycleTime * Cycles;

    /// <summary>The number of the current period, from 0.</summary>
    private int Period => PeriodTime > 0 ? (int)(_secondsPlayed / PeriodTime) : 0;

    public void Play() => Playing = true;

    public void Pause() => Playing = false;

    /// <summary>Goes back to the beginning of the first period.</summary>
    public void Clear() => _secondsPlayed = 0;

    /// <summary>Stops when the current period is over, even if that has several cycles.</summary>
    public void PauseAfterCurrentCycle() => _lastPeriod = Period;

    public int GetCurrentIndex()
    {
        if (MaxCount == 0) return 0;
        var start = StartIndex % MaxCount;
        var periodPosition = PeriodTime > 0 ? _secondsPlayed % PeriodTime : 0;
        var isPausing = periodPosition < Delay;
        if (isPausing || CycleTime <= 0) return start;
        var cyclePosition = (periodPosition - Delay) % CycleTime;
        var imagesShown = (int)(cyclePosition / ImageTime);
        return (start + imagesShown).Cycle(MaxCount);
    }

    public Sprite? GetCurrentSprite() => Sprites.Count == 0 ? null : Sprites[GetCurrentIndex()];

    /// <summary>Returns the current cell's part of the sheet. The origin is at the lower left.</summary>
    public Rect GetCurrentUVRect()
    {
        var (rows, columns, _) = Sheet ?? (1, 1, 1);
        var (row, column) = Math.DivRem(GetCurrentIndex(), columns);
        return new((float)column / columns, (rows - 1f - row) / rows, 1f / columns, 1f / rows);
    }

    protected override void Update()
    {
        if (!Playing) return;
        _secondsPlayed += Stage.Clock.Delta;
        var isLastPeriodOver = _lastPeriod != null && _lastPeriod != Period;
        if (isLastPeriodOver)
        {
            _lastPeriod = null;
            Playing = false;
        }
        if (Sheet == null && Node.Get<Picture>() is { } picture) picture.Sprite = GetCurrentSprite();
        if (Sheet != null && Node.Get<RawPicture>() is { } rawPicture) rawPicture.Part = GetCurrentUVRect();
    }

    /// <summary>Another name for <see cref="ImageTime"/>. The higher the number, the slower the images change.</summary>
    public float Speed { get => ImageTime; set => ImageTime = value; }
}
