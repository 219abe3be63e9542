using System.Collections;
using System.Diagnostics.CodeAnalysis;

namespace Varnolo.Core.Utilities;

/// <summary>Writes values to the log. Each method returns its argument, so it can be used inside any expression.</summary>
public static partial class CoreExtensions
{
    public static T Log<T>(this T obj, Func<T, string> logger)
    {
        Stagix.Log.Info(logger(obj));
        return obj;
    }

    public static T Print<T>(this T enumerable, bool perLine = false) where T : IEnumerable =>
        enumerable.Log(value => value.PrintVal(perLine));

    /// <summary>Formats a sequence as readable text, including nested sequences: <c>[[1,2],[a: 3]]</c>.</summary>
    public static string PrintVal(this IEnumerable enumerable, bool perLine = false)
    {
        if (enumerable is string text) return text;
        var elements = enumerable.Cast<object?>().Select(GetPrintValue);
        return $"[{string.Join(perLine ? ",\n" : ",", elements)}]";
    }

    private static string? GetPrintValue(object? element) => element switch
    {
        null => "null",
        IEnumerable inner => inner.PrintVal(),
        _ when AsPair(element) is { } pair => $"{pair.Key}: {GetPrintValue(pair.Value)}",
        _ => element.ToString(),
    };

    /// <summary>Returns the key and value if the element is a pair of a dictionary, otherwise null.</summary>
    [DynamicDependency(DynamicallyAccessedMemberTypes.PublicProperties, typeof(KeyValuePair<,>))]
    private static (object Key, object? Value)? AsPair(object element)
    {
        var type = element.GetType();
        if (!type.IsGenericType || type.GetGenericTypeDefinition() != typeof(KeyValuePair<,>)) return null;
        return (type.GetProperty("Key")!.GetValue(element)!, type.GetProperty("Value")!.GetValue(element));
    }
}
