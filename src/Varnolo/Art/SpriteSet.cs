using System.Collections.Concurrent;
using Stagix;

namespace Varnolo.Art;

/// <summary>Sprites made on demand, one for each look: whoever asks for the same look again gets the sprite that is painted already.</summary>
sealed class SpriteSet<TLook>(Func<TLook, Sprite> make) where TLook : notnull
{
    private readonly ConcurrentDictionary<TLook, Sprite> _sprites = new();

    public Sprite this[TLook look] => _sprites.GetOrAdd(look, make);
}
