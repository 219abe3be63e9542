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

        /// <summary>Takes away everything that the player has of a ware. The passed amount doesn't matter.</summary>
        /// <param name="removeIfEmpty">
        /// Whether to remove the ware's entry, which is then empty, and notify listeners of the whole inventory. Otherwise, it stays with an amount of 0.
        /// </param>
        public void RemoveMultiWareOfAnyAmount(MultiWare multiWare, bool removeIfEmpty = false)
        {
            var items = inventory.MultiItems;
            if (removeIfEmpty)
            {
                var wasRemoved = items.RemoveAll(item => item.Ware == multiWare.Ware) > 0;
                if (wasRemoved) inventory.RaiseUpdated();
            }
            else
            {
                for (var i = 0; i < items.Count; i++)
                    if (items[i].Ware == multiWare.Ware) items[i] = items[i] with { Amount = 0 };
            }
            inventory.RaiseAmountChanged(multiWare with { Amount = 0 });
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
