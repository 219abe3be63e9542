namespace Varnolo.Core.Utilities;

/// <summary>
/// A modifier: a temporary change to a value, such as a lower price. Independent sources add their modifiers to a shared <see cref="Set"/>, and remove them
/// when their effect ends.
/// </summary>
/// <param name="value">The operand, such as the number to add.</param>
public sealed class Affect<T>(T? value, Affect<T>.Operation operation)
{
    /// <summary>Returns the changed value.</summary>
    /// <param name="value">The value before the change.</param>
    /// <param name="affect">The modifier, which contains the operand.</param>
    public delegate T? Operation(T? value, Affect<T> affect);

    public static readonly Operation Override = static (_, affect) => affect.Value;

    /// <summary>Adds the operand. Only works for floats: the result for any other type is its default value.</summary>
    public static readonly Operation Add = static (value, affect) => Calculate(value, affect.Value, static (a, b) => a + b);

    /// <summary>Multiplies by the operand. Only works for floats, like <see cref="Add"/>.</summary>
    public static readonly Operation Multiply = static (value, affect) => Calculate(value, affect.Value, static (a, b) => a * b);

    /// <summary>Creates a modifier whose operation doesn't need an operand.</summary>
    public Affect(Operation operation) : this(default, operation) { }

    public T? Value { get; set; } = value;

    /// <summary>A sort key for callers that order modifiers themselves. A <see cref="Set"/> ignores it.</summary>
    public int Order { get; set; }

    public static Affect<T> Create(T? value, Operation operation) => new(value, operation);

    private T? ApplyTo(T? value) => operation(value, this);

    private static T? Calculate(T? value, T? operand, Func<float, float, float> calculate)
    {
        if (value is not float a || operand is not float b) return default;
        // T is float here, but the compiler doesn't know that.
        object result = calculate(a, b);
        return (T)result;
    }

    /// <summary>Modifiers, applied in the order in which they were added.</summary>
    public sealed class Set(params IEnumerable<Affect<T>> affects)
    {
        private readonly List<Affect<T>> _affects = [.. affects];

        public bool HasAffects => _affects.Count > 0;

        public void AddAffect(Affect<T> affect) => _affects.Add(affect);

        public void RemoveAffect(Affect<T> affect) => _affects.Remove(affect);

        public void Clear() => _affects.Clear();

        /// <summary>Returns the value after all modifiers have changed it.</summary>
        public T? Pass(T? value)
        {
            // Don't use foreach, because an operation may add or remove modifiers.
            for (var i = 0; i < _affects.Count; i++) value = _affects[i].ApplyTo(value);
            return value;
        }
    }
}
