using System.Numerics;

namespace Varnolo.Art.Avatars;

/// <summary>The positions of the joints that other parts of the avatar follow.</summary>
static class Joints
{
    public static readonly IReadOnlyDictionary<string, Vector2> Places = new Dictionary<string, Vector2> { ["Torso"] = new(0, 1.5f), ["Head"] = new(0, .4f) };
}
