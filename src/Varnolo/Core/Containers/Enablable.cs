namespace Varnolo.Core.Containers;

/// <summary>A value that can be switched on. It's off by default.</summary>
public abstract class Enablable
{
    public bool IsEnabled { get; init; }

    public abstract Type Type { get; }
}

public sealed class Enablable<T>(T? value = default) : Enablable
{
    public override Type Type => typeof(T);

    public T? Value { get; } = value;

    /// <summary>Sets a value without switching it on.</summary>
    public static implicit operator Enablable<T>(T? value) => new(value);
}
