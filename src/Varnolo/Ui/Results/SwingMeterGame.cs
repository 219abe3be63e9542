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

    /// <summary>The height of the circle's centre in the ring's node, which contains only the upper half of the circle.</summary>
    private const float CentreY = -Radius / 2;

    /// <summary>The room below the ring for the end of the needle.</summary>
    private const float BottomMargin = 40;

    private readonly MiniGameData _data;
    private readonly SwingMeter _meter;
    private readonly Stagenode _needle = new("Needle", Rect.Around(0, CentreY, 68, Radius * .82f)) { new Picture(MeterArt.Needle) };
    private readonly List<ClipPlayer> _highlights = [];
    private readonly Noise _tick = new(UiSounds.Count), _stop = new(UiSounds.Reached);
    private int _zoneIndex = -1;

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

    public override Vector2 PreferredSize => new(2 * Radius, Radius + BottomMargin);

    /// <summary>Starts the needle from the beginning, even if it is still moving.</summary>
    public void EnterState(int gems)
    {
        Gems = gems;
        _zoneIndex = -1;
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
        var bottom = BottomMargin - Node.Size.Y / 2;
        var ring = new Stagenode("Ring", Rect.Around(0, bottom + Radius / 2, 2 * Radius, Radius)) { new Picture(BuildRing()) };
        for (var i = 0; i < _data.MultiplierZones.Count; i++) ring.Add(BuildLabel(i));
        _needle.Pivot = new(.5f, .13f);
        _needle.Position = new(0, CentreY + 10);
        ring.Add(_needle);
        Node.Add(ring);
    }

    /// <summary>Returns the picture of the ring. The colour of each zone shows how high its multiplier is, compared with the others.</summary>
    private Sprite BuildRing()
    {
        var zones = _data.MultiplierZones;
        float[] multipliers = [.. zones.Select(static zone => zone.Multiplier).Distinct().Order()];
        var highestIndex = Math.Max(1f, multipliers.Length - 1);
        return MeterArt.Ring(
            starts: [.. zones.Select(static zone => zone.ZoneStartValue)],
            values: [.. zones.Select(zone => Array.IndexOf(multipliers, zone.Multiplier) / highestIndex)]);
    }

    /// <summary>Returns the label with a zone's multiplier, in the middle of the zone.</summary>
    private Stagenode BuildLabel(int index)
    {
        var zones = _data.MultiplierZones;
        var zone = zones[index];
        var zoneEnd = index + 1 < zones.Count ? zones[index + 1].ZoneStartValue : 1;
        var middle = (zone.ZoneStartValue + zoneEnd) / 2;
        var (sin, cos) = MathF.SinCos(MeterArt.Angle(middle) * MathF.PI / 180);
        var highlight = new ClipPlayer(Motions.Bump);
        _highlights.Add(highlight);
        return new("Zone", Rect.Around(sin * LabelRadius, CentreY + cos * LabelRadius, 96, 64))
        {
            new Label(Numbers.Times((decimal)zone.Multiplier), Typography.Bold(FontSize.Line)),
            highlight,
        };
    }

    protected override void Update()
    {
        if (IsSwinging) Swing(Stage.Clock.Delta);
    }

    private void Swing(float seconds)
    {
        _meter.UpdateMeter(seconds, out var position, out _);
        _needle.Rotation = -MeterArt.Angle(position);
        var multiplier = SwingMeter.GetZoneValue(_data.MultiplierZones, position, out var zoneIndex);
        if (zoneIndex == _zoneIndex) return;
        _zoneIndex = zoneIndex;
        MultipliedValue = SwingMeterService.Multiply(Gems, multiplier);
        if (zoneIndex >= 0 && zoneIndex < _highlights.Count) _highlights[zoneIndex].Play();
        _tick.Pitch = Notes.Climb((int)multiplier);
        _tick.Play();
        Changed?.Invoke();
    }
}
