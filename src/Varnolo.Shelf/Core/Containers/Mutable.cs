namespace Varnolo.Core.Containers;

/// <summary>A value that several objects share, so that all of them see changes.</summary>
internal sealed class Mutable<T>(T? value = default)
{
    public T? Value { get; set; } = value;

    public static implicit operator Mutable<T>(T? value) => new(value);

    public static implicit operator T?(Mutable<T> box) => box.Value;

    public override string ToString() => $"Mutable({Value})";
}
