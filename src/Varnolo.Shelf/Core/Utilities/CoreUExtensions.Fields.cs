namespace Varnolo.Core.Utilities;

/// <summary>Members of <see cref="CoreU"/> that the game doesn't use.</summary>
internal static partial class CoreUExtensions
{
    extension(CoreU)
    {
        /// <summary>Returns the first type that passes the test, from the type itself up to its last base type.</summary>
        public static Type? GetBase(Type type, Func<Type, bool> test)
        {
            for (var current = type; current != null; current = current.BaseType)
                if (test(current)) return current;
            return null;
        }
    }
}
