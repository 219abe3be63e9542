using Stagix;

namespace Varnolo.Avatars.Rig;

/// <summary>Identifies a <see cref="Target"/> by its node's name, such as "Head", and the space of its component, such as "Body".</summary>
public readonly record struct TargetAddress(string Name, string Space);

/// <summary>A point in a component that other nodes can follow.</summary>
public sealed class Target : RigStagelet
{
    public TargetAddress Address => new(Node.Name, GetAvatarComponent()?.Space ?? "");

    /// <summary>Returns the component that contains this target.</summary>
    public AvatarComponent? GetAvatarComponent() => Node.GetAbove<AvatarComponent>();
}
