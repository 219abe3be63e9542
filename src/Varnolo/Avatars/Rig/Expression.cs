using Stagix;
using Varnolo.Core.Containers;

namespace Varnolo.Avatars.Rig;

/// <summary>An expression of an avatar. It's requested by its type, such as "Think" or "Angry".</summary>
public sealed partial class Expression(string type)
{
    public string Type { get; } = type;

    /// <summary>How long the avatar takes to change to this expression, in seconds.</summary>
    public float FadeInTime { get; init; } = .5f;

    public Clip? AnimationClip { get; init; }

    /// <summary>Distinguishes expressions of the same type.</summary>
    public string? ClipName { get; init; }

    /// <summary>Objects that appear with the expression, such as steam.</summary>
    public IReadOnlyList<ExpressionComponent> ExpressionComponents { get; init; } = [];
}
