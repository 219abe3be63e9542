/*
 * Answers queries about boosts by reading the handler, and stores nothing itself.
 */
namespace Varnolo.Ui.Match.Boosts;

internal static class BoostInventoryHandlerExtensions
{
    extension(BoostInventoryHandler inventory)
    {
        // Looks up the boost's state again on each call.
        public int GetInventoryCount(string boostId) => inventory.GetBoostState(boostId).InventoryCount;

        public IReadOnlyList<BoostTouchable> GetAllBoostTouchables() => inventory.Buttons;
    }
}
