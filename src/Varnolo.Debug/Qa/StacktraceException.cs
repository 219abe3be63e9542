namespace Varnolo.Debug.Qa;

/// <summary>Carries a stack trace that was taken elsewhere, for what was only logged.</summary>
internal sealed class StacktraceException(string message, string stackTrace) : Exception(message)
{
    public override string StackTrace => stackTrace;
}
