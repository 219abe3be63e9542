namespace Varnolo.Core.Utilities;

/// <summary>For other operations, if they don't support the value's type. Those above return the default value instead.</summary>
internal sealed class InvalidAffectOperationException(string message) : Exception(message);
