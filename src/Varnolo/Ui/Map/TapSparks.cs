/*
 * Polls the pointer every frame and reacts once to each new press on the map. A press counts as
 * new when its time differs from _lastPress, so holding the pointer down doesn't repeat the
 * effect.
 */
using Stagix;
using Varnolo.Art;
using Varnolo.Ui.Toolkit.Motion;

namespace Varnolo.Ui.Map;

/// <summary>Creates a few sparks when the player touches the map, and makes the decorations sway once.</summary>
internal sealed class TapSparks : Stagelet
{
    private static readonly ParticleStyle Sparks = new(EffectArt.Spark)
    {
        Life = new(.25f, .5f), Size = new(18, 44), Speed = new(160, 460), Drag = 4, Spin = new(-160, 160), Colors = [Palette.Sun, Color.White],
        AlphaOverLife = new(new(0, 1), new(.5f, 1), new(1, 0)), LeavesTrail = true,
    };

    private static readonly Curve PhaseOffset = Curve.Between(0, 1, 1, Curve.EaseOut);

    private readonly ParticleSystem _sparks = new(Sparks, 48) { Burst = 9 };
    private readonly Stagenode _spot;
    private double _lastPress;

    public TapSparks() => _spot = new("Spot", Rect.Around(0, 0, 30, 30)) { _sparks };

    public Stagenode Build() => new Stagenode("Touch") { this, _spot }.Fill();

    /// <summary>
    /// Adopts the latest press, so that one made while this was disabled doesn't set off sparks
    /// now.
    /// </summary>
    protected override void OnEnable() => _lastPress = Stage.Input.Pointer.PressTime;

    protected override void Update()
    {
        var pointer = Stage.Input.Pointer;
        if (pointer.PressTime == _lastPress) return;
        // Stored before the map check, so a press elsewhere is used up and can't spark later when
        // the pointer moves over the map.
        _lastPress = pointer.PressTime;
        if (pointer.Over?.GetAbove<MapDisplay>() is not { } map) return;
        _spot.WorldPosition = pointer.PressPosition;
        _sparks.Play();
        foreach (var decoration in map.Node.AllBelow<DecorationPlacer>()) decoration.Node.Get<Pulser>()?.Nudge(PhaseOffset);
    }
}
