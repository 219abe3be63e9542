namespace Varnolo.Players.SaveGame;

/// <summary>Members of <see cref="SaveGameManager"/> that the game doesn't use.</summary>
internal static class SaveGameManagerExtensions
{
    extension(SaveGameManager manager)
    {
        public string GetMainSagaProgressionsData() => manager.MainSagaProgression.Serialize();

        /// <summary>Returns the time when the cloud last accepted a save or this run of the game started, whichever is later.</summary>
        public DateTime GetLastTimeSaved() => manager.OlderGameStateService.SaveManager.LastSaveTime;

        /// <summary>Adds the profile's boosts, perks and shards to the wallet. Those that the wallet has ever had stay unchanged.</summary>
        public void ConvertBoostData()
        {
            foreach (var item in manager.Player.MultiWareInventory.MultiItems)
            {
                var id = item.Ware?.ID;
                if (string.IsNullOrEmpty(id) || item.Amount <= 0) continue;
                if (!manager.Wallet.HasWalletItem(id)) manager.Wallet.AddAmountDeferred(id, item.Amount);
            }
        }
    }
}
