namespace Varnolo.Core.Utilities;

/// <summary>Members of <see cref="CoreU"/> that the game doesn't use.</summary>
internal static partial class CoreUExtensions
{
    extension(CoreU)
    {
        /// <summary>Counts from one number to the other: returns all integers between them in ascending order, including both.</summary>
        public static List<int> Count(int from, int to) => CoreU.Generate(Math.Min(from, to), Math.Abs(to - from) + 1);

        /// <summary>Returns this many integers, from 0 upwards.</summary>
        public static List<int> Generate(int length) => CoreU.Generate(start: 0, length);

        /// <summary>Returns this many integers, from the start upwards.</summary>
        public static List<int> Generate(int start, int length) => CoreU.Generate(length, index => start + index);

        public static List<T> Duplicate<T>(T item, int amount) => CoreU.Generate(amount, _ => item);

        /// <summary>Converts an array to another element type. Throws if an element doesn't fit.</summary>
        public static T[] CastArray<T>(Array array) => [.. array.Cast<T>()];
    }
}
