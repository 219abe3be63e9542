namespace Varnolo.Avatars.Rig;

/// <summary>Tells avatar editors that a blender's clip must be interpolated instead of jumping from key to key.</summary>
internal sealed class KeepSmoothOverStep : RigStagelet;

/// <summary>Tells avatar editors that a node contains targets.</summary>
internal sealed class TargetSet : RigStagelet
{
    public static bool ShowTargets { get; set; }
}
