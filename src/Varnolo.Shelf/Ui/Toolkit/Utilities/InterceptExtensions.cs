/*
 * A null intercept counts as not intercepted, so callers need no null check.
 */
namespace Varnolo.Ui.Toolkit.Utilities;

internal static class InterceptExtensions
{
    public static bool IsIntercepted(this Intercept? intercept, params object?[] arguments) => intercept?.TryToIntercept(arguments) == true;
}
