using System.Numerics;
using Stagix;

namespace Varnolo.Avatars.Rig;

/// <summary>Members of <see cref="OvrinaU"/> that the game doesn't use.</summary>
internal static partial class OvrinaUExtensions
{
    extension(OvrinaU)
    {
        /// <summary>Returns the nearest component of a type on the component's own node or above it.</summary>
        public static T? GetComponentInParents<T>(Stagelet component) where T : class => component.Node.GetAbove<T>();

        public static List<Stagenode> GetChildren(Stagenode parent) => [.. parent.Children];

        public static Vector3 Divide(Vector3 a, Vector3 b) => a / b;

        public static T[] CastArray<T>(Array objects) => [.. objects.Cast<T>()];

        /// <summary>Does nothing. It's meant to put a node into a wrapper (a "house") before it's attached, but nodes don't need one.</summary>
        public static void House<T>(Stagenode node) { }
    }
}
