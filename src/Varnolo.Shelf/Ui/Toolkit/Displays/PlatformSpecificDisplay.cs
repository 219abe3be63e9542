using System.Runtime.InteropServices;
using Stagix;

namespace Varnolo.Ui.Toolkit.Displays;

/// <summary>Shows its node only on the given platforms or, with <see cref="Exclude"/>, on all others.</summary>
internal sealed class PlatformSpecificDisplay(params OSPlatform[] platforms) : Stagelet
{
    /// <summary>What a build tool does with a node that isn't for its platform: removes it from the package, or leaves it there to be hidden.</summary>
    public enum ExclusionType { RemoveOnBuild = 0, HideInRuntime = 1 }

    public bool Exclude { get; init; }

    /// <summary>For build tools. The running game hides the node in either case.</summary>
    public ExclusionType Exclusion { get; init; }

    protected override void Awake() => Node.Active = Array.Exists(platforms, RuntimeInformation.IsOSPlatform) != Exclude;
}
