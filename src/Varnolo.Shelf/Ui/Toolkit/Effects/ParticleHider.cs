using Stagix;
using Varnolo.Core.Utilities;

namespace Varnolo.Ui.Toolkit.Effects;

/// <summary>Hides the particle systems below it that are outside the mask above it.</summary>
internal sealed class ParticleHider : GComponent
{
    private Mask? _mask;
    private ParticleSystem[] _particles = [];

    public void UpdateMask()
    {
        _mask = this.GetComponentInParents<Mask>();
        _particles = [.. Node.AllBelow<ParticleSystem>()];
    }

    /// <summary>Shows the particle systems that are inside the mask, and hides the others.</summary>
    public void CheckHidden()
    {
        var mask = _mask.IfAlive();
        if (mask == null) return;
        var area = mask.Node.GetWorldBounds();
        foreach (var system in _particles)
        {
            if (!system.IsDestroyed) system.Node.Active = area.Contains(system.Node.WorldPosition);
        }
    }

    protected override void OnEnable() => UpdateMask();

    protected override void Update() => CheckHidden();
}
