namespace Stagix;

/// <summary>A template: a function that builds a new node for every instance.</summary>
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
