using System.Reflection;
using Stagix;

namespace Varnolo.Debug.Qa;

/// <summary>A component's method that testers can call from a list.</summary>
/// <param name="Name">The name in the list.</param>
internal sealed record ProbexMethod(string Name, MethodInfo Method, Stagelet Component)
{
    public ProbexMethod(string name, Delegate method) : this(name, method.Method, (Stagelet)method.Target!) { }
}

/// <summary>
/// A component that only exists for manual tests. The game's own components don't implement this: <see cref="MarkedMembers"/> has a list of their members.
/// </summary>
internal interface ITestComponent
{
    /// <summary>The methods that testers can call.</summary>
    IEnumerable<ProbexMethod> Methods { get; }

    /// <summary>The names of the properties that testers often change.</summary>
    IEnumerable<string> Fields => [];
}
