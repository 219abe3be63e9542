namespace Varnolo.Online.Kinnet;

/// <summary>A house without a type, for code that only needs the basic fields.</summary>
internal class SimpleHouse : House
{
    public override string? Type => null;
}
