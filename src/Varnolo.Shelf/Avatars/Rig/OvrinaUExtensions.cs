using System.Numerics;
using Stagix;
using Varnolo.Core.Utilities;

namespace Varnolo.Avatars.Rig;

/// <summary>Helper functions for avatar editors.</summary>
internal static class OvrinaUExtensions
{
    extension(OvrinaU)
    {
        /// <summary>Returns the nearest component of a type on the component's own node or above it.</summary>
        public static T? GetComponentInParents<T>(Stagelet component) where T : class => component.Node.GetAbove<T>();

        /// <summary>Returns all components of a type on the node and above it, nearest first.</summary>
        public static List<T> GetComponentsInParents<T>(Stagenode node) where T : class => node.GetComponentsInParents<T>();

        /// <inheritdoc cref="GetComponentsInParents{T}(Stagenode)"/>
        /// <param name="upto">The search stops before this component's node.</param>
        public static List<T> GetComponentsInParents<T>(Stagelet component, Stagelet? upto = null) where T : class => component.GetComponentsInParents<T>(upto);

        public static List<Stagenode> GetChildren(Stagenode parent) => [.. parent.Children];

        public static Vector3 Divide(Vector3 a, Vector3 b) => a / b;

        public static T[] CastArray<T>(Array objects) => [.. objects.Cast<T>()];
    }
}
