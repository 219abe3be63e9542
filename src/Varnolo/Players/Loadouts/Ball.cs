using Stagix;
using Varnolo.Players.Mercantile;

namespace Varnolo.Players.Loadouts;

/// <summary>A kind of stone to play with.</summary>
public class Ball(string id) : Stagelet, Ware.Content
{
    public string ID { get; } = id;

    public string GetTag() => "Ball";
}
