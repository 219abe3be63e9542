using System.Numerics;

namespace Varnolo.Art.Avatars;

/// <summary>Where in the figure the joints lie that everything follows.</summary>
static class Joints
{
    public static readonly IReadOnlyDictionary<string, Vector2> Places = new Dictionary<string, Vector2> { ["Torso"] = new(0, 1.5f), ["Head"] = new(0, .4f) };
}
