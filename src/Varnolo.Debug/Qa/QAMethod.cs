using System.Numerics;
using Stagix;

namespace Varnolo.Debug.Qa;

/// <summary>A small button beside something in the game.</summary>
/// <param name="ButtonName">Its caption.</param>
/// <param name="Method">The name by which visits know it.</param>
/// <param name="Probexable">The script whose node it stands beside.</param>
/// <param name="AbsoluteOffset">From the node's middle, in pixels of a screen of 720 × 1280, with y downward.</param>
/// <param name="RelativeOffset">The same in shares of the screen.</param>
internal sealed record QAMethod(
    string ButtonName, string Method, Stagelet Probexable, Action Run, Vector2 AbsoluteOffset = default, Vector2 RelativeOffset = default)
{
    /// <summary>Whether it is there now; without a condition it always is.</summary>
    public Func<bool>? ShouldShow { get; init; }
}

/// <summary>Told of every QA button that is pressed.</summary>
internal interface IQAMethodCalledListener
{
    void OnQAMethodCalled(QAMethod method);
}
