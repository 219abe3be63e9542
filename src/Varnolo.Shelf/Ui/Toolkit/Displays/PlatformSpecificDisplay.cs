using System.Runtime.InteropServices;
using Stagix;

namespace Varnolo.Ui.Toolkit.Displays;

/// <summary>Shows its node on some systems only, or everywhere but there.</summary>
internal sealed class PlatformSpecificDisplay(params OSPlatform[] platforms) : Stagelet
{
    public enum ExclusionType { RemoveOnBuild = 0, HideInRuntime = 1 }

    public bool Exclude { get; init; }

    /// <summary>What the build does with it; a running game hides it either way.</summary>
    public ExclusionType Exclusion { get; init; }

    protected override void Awake() => Node.Active = Array.Exists(platforms, RuntimeInformation.IsOSPlatform) != Exclude;
}

/// <summary>Opens a panel as soon as it starts.</summary>
internal sealed class FirstTimeEditNameDisplay(Stagenode panel) : Stagelet
{
    protected override void Start() => panel.Active = true;
}
