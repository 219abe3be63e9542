namespace Varnolo.Ui.Toolkit.Utilities;

public static class InterceptExtensions
{
    public static bool IsIntercepted(this Intercept? intercept, params object?[] arguments) => intercept?.TryToIntercept(arguments) == true;
}
