namespace Varnolo.Core.Utilities;

/// <summary>
/// For new operations of an <see cref="Affect{T}"/> to throw if they don't support the value's type. The existing operations return a default value instead.
/// </summary>
internal sealed class InvalidAffectOperationException(string message) : Exception(message);
