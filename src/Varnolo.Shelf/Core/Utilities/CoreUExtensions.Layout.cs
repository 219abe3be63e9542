using System.Numerics;
using Stagix;

namespace Varnolo.Core.Utilities;

/// <summary>Shortcuts for finding, placing and destroying nodes. The game doesn't use them.</summary>
internal static partial class CoreUExtensions
{
    extension(CoreU)
    {
        /// <summary>Another name for <see cref="Stagenode.Destroy"/>.</summary>
        public static void Kill(Stagenode node) => node.Destroy();

        /// <summary>Returns all components of this type in the active scene.</summary>
        public static List<T> GetAllComponentsInScene<T>(bool includeInactive = false) where T : class =>
            [.. CoreU.ActiveRoots.SelectMany(root => root.AllBelow<T>(onlyActive: !includeInactive))];

        /// <summary>Converts a world position to a pixel of the window, counted from the upper left corner.</summary>
        public static Vector2 WorldPositionToGUIPosition(Vector2 position) => Stage.Current.View.ToPixel(position);

        /// <summary>Another name for <see cref="Rect.Around"/>.</summary>
        public static Rect RectFromCenter(Vector2 center, Vector2 size) => Rect.Around(center, size);

        /// <summary>Anchors the child to these fractions of its parent, so that it follows when the parent is resized.</summary>
        public static void ApplyRangeWithinRectTransform(Stagenode child, Rect range)
        {
            child.AnchorMin = new(range.XMin, range.YMin);
            child.AnchorMax = new(range.XMax, range.YMax);
            child.AnchoredPosition = Vector2.Zero;
            child.SizeDelta = Vector2.Zero;
        }

        private static IReadOnlyList<Stagenode> ActiveRoots => Stage.Current.Scenes.Active?.Roots ?? [];
    }
}
