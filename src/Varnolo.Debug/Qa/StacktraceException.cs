namespace Varnolo.Debug.Qa;

/// <summary>Carries a stack trace that was captured elsewhere, for errors that were logged but not thrown.</summary>
internal sealed class StacktraceException(string message, string stackTrace) : Exception(message)
{
    public override string StackTrace => stackTrace;
}
