namespace Varnolo.Players.Mercantile;

/// <summary>Members of <see cref="MercU"/> that the game doesn't use.</summary>
internal static class MercUExtensions
{
    extension(MercU)
    {
        /// <summary>Returns the items of the first list that are also in the second.</summary>
        public static List<T> Intersect<T>(List<T> list1, List<T> list2) => list1.FindAll(list2.Contains);

        /// <summary>Returns an array with the same items, which must all be of type <typeparamref name="T"/>.</summary>
        public static T[] CastArray<T>(object?[] array) => [.. array.Cast<T>()];
    }
}
