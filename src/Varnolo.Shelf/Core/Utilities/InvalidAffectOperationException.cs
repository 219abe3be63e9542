namespace Varnolo.Core.Utilities;

/// <summary>For operations of an <see cref="Affect{T}"/> that don't support the value's type. Those that it defines itself return the default value.</summary>
internal sealed class InvalidAffectOperationException(string message) : Exception(message);
