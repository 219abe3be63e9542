using System.Collections.Concurrent;
using Stagix;

namespace Varnolo.Art;

/// <summary>
/// Creates sprites on demand, one for each look. Requests for the same look return the same sprite, so it's painted only once.
/// </summary>
sealed class SpriteSet<TLook>(Func<TLook, Sprite> create) where TLook : notnull
{
    private readonly ConcurrentDictionary<TLook, Sprite> _sprites = new();

    public Sprite this[TLook look] => _sprites.GetOrAdd(look, create);
}
