namespace Stagix;

/// <summary>A template: a function that builds a node. Every instance is built anew.</summary>
public sealed class Stagemold(Func<Stagenode> build)
{
    public Stagenode Instantiate() => build();

    public Stagenode Instantiate(Stagenode parent)
    {
        var node = build();
        parent.Add(node);
        return node;
    }
}
