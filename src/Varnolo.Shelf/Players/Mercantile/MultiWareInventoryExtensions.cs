namespace Varnolo.Players.Mercantile;

/// <summary>Members of <see cref="MultiWareInventory"/> that the game doesn't use.</summary>
internal static class MultiWareInventoryExtensions
{
    extension(MultiWareInventory inventory)
    {
        public void AddInventory(MultiWareInventory other)
        {
            foreach (var item in other.MultiItems.ToArray()) inventory.AddMultiWare(item);
        }

        public void RemoveMultiWaresOfAnyAmount(IEnumerable<MultiWare> multiWares, bool removeIfEmpty = false)
        {
            foreach (var multiWare in multiWares) inventory.RemoveMultiWareOfAnyAmount(multiWare, removeIfEmpty);
        }

        /// <summary>Removes all entries with an amount of 0.</summary>
        public void Trim() => inventory.MultiItems.RemoveAll(static item => item.Amount == 0);

        public int GetMultiWareIndexWithContent<T>(T content) where T : class => inventory.MultiItems.FindIndex(item => item.Ware?.GetContent<T>() == content);
    }
}
