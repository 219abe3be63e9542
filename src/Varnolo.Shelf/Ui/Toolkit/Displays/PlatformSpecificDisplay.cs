using System.Runtime.InteropServices;
using Stagix;

namespace Varnolo.Ui.Toolkit.Displays;

/// <summary>Shows its node only on the given platforms or, with <see cref="Exclude"/>, on all others.</summary>
internal sealed class PlatformSpecificDisplay(params OSPlatform[] platforms) : Stagelet
{
    public enum ExclusionType { RemoveOnBuild = 0, HideInRuntime = 1 }

    public bool Exclude { get; init; }

    /// <summary>How the node was meant to be excluded. Stored with the component, but not used while the game runs.</summary>
    public ExclusionType Exclusion { get; init; }

    protected override void Awake() => Node.Active = Array.Exists(platforms, RuntimeInformation.IsOSPlatform) != Exclude;
}

/// <summary>Opens a panel when it starts.</summary>
internal sealed class FirstTimeEditNameDisplay(Stagenode panel) : Stagelet
{
    protected override void Start() => panel.Active = true;
}
