using System.Numerics;
using Stagix;
using Varnolo.Art;
using Varnolo.Economy.Minigames;
using Varnolo.Sound;
using Varnolo.Ui.Widgets;

namespace Varnolo.Ui.Results;

/// <summary>
/// A dial of multipliers with a swinging needle. The player can stop the needle and watch an advert to multiply the gems of a level, or take the base amount.
/// The owner of this widget must pay the gems.
/// </summary>
internal sealed class SwingMeterGame : Widget
{
    private const float Radius = 310, LabelRadius = Radius * .83f;

    private readonly MiniGameData _data;
    private readonly SwingMeter _meter;
    private readonly Stagenode _needle = new("Needle", Rect.Around(0, -Radius / 2, 68, Radius * .82f)) { new Picture(MeterArt.Needle) };
    private readonly List<ClipPlayer> _highlights = [];
    private readonly Noise _tick = new(UiSounds.Count), _stop = new(UiSounds.Reached);
    private int _index = -1;

    public SwingMeterGame(MiniGameData data)
    {
        _data = data;
        _meter = new(data);
    }

    /// <summary>The number of gems after applying the multiplier under the needle.</summary>
    public int MultipliedValue { get; private set; }

    public bool IsSwinging { get; private set; }

    /// <summary>The number of gems before they are multiplied.</summary>
    public int Gems { get; private set; }

    /// <summary>Called whenever the needle reaches another multiplier.</summary>
    public Action? Changed { get; set; }

    public override Vector2 PreferredSize => new(2 * Radius, Radius + 40);

    /// <summary>Starts the needle from the beginning, even if it is still moving.</summary>
    public void EnterState(int gems)
    {
        Gems = gems;
        _index = -1;
        IsSwinging = true;
        _meter.Reset();
        Swing(0);
    }

    /// <summary>Stops the needle. Returns whether it was still moving.</summary>
    public bool Stop()
    {
        if (!IsSwinging) return false;
        IsSwinging = false;
        _stop.Play();
        return true;
    }

    protected override void Build()
    {
        var zones = _data.MultiplierZones;
        float[] values = [.. zones.Select(static zone => zone.Multiplier).Distinct().Order()];
        var bottom = 40 - Node.Size.Y / 2;
        var ring = new Stagenode("Ring", Rect.Around(0, bottom + Radius / 2, 2 * Radius, Radius))
        {
            new Picture(MeterArt.Ring(
                [.. zones.Select(static zone => zone.ZoneStartValue)],
                [.. zones.Select(zone => GetRelativeValue(zone.Multiplier))])),
        };
        for (var i = 0; i < zones.Count; i++)
        {
            var zoneEnd = i + 1 < zones.Count ? zones[i + 1].ZoneStartValue : 1;
            var middle = (zones[i].ZoneStartValue + zoneEnd) / 2;
            var (sin, cos) = MathF.SinCos(MeterArt.Angle(middle) * MathF.PI / 180);
            var bump = new ClipPlayer(Motions.Bump);
            _highlights.Add(bump);
            ring.Add(new Stagenode("Zone", Rect.Around(sin * LabelRadius, cos * LabelRadius - Radius / 2, 96, 64))
            {
                new Label(Numbers.Times((decimal)zones[i].Multiplier), Typography.Bold(FontSize.Line)),
                bump,
            });
        }
        _needle.Pivot = new(.5f, .13f);
        _needle.Position = new(0, -Radius / 2 + 10);
        ring.Add(_needle);
        Node.Add(ring);

        // From 0 for the smallest multiplier to 1 for the largest.
        float GetRelativeValue(float multiplier) => Array.IndexOf(values, multiplier) / Math.Max(1f, values.Length - 1);
    }

    protected override void Update()
    {
        if (IsSwinging) Swing(Stage.Clock.Delta);
    }

    private void Swing(float seconds)
    {
        _meter.UpdateMeter(seconds, out var position, out var multiplier);
        _needle.Rotation = -MeterArt.Angle(position);
        SwingMeter.GetZoneValue(_data.MultiplierZones, position, out var index);
        if (index == _index) return;
        _index = index;
        MultipliedValue = SwingMeterService.Multiply(Gems, multiplier);
        if (index >= 0 && index < _highlights.Count) _highlights[index].Play();
        _tick.Pitch = Notes.Climb((int)multiplier);
        _tick.Play();
        Changed?.Invoke();
    }
}
